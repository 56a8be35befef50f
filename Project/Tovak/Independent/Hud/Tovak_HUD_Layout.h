/*
 * Tabulates the starting values of the HUD's items: rectangle, camera modes, drawing order, sheet,
 * region and opacity. A row holds data only and matches the fields of Tovak_HUD_Item, whose Layout
 * turns the fractions into pixels and whose IsShown tests the modes. Rows are filled by position,
 * so a new field belongs at the end of Tovak_HUD_Row. Where an item's place depends on the kind of
 * game or on a split screen, a second row or a separate height stands beside the usual one.
 */
#pragma once

// Where each item of the HUD starts out, what it shows and when. Rectangles are fractions of the item's parent; a text has only
// a place, and some items give themselves a rectangle in every frame. For Tovak_HUD.cpp.

#include "Hud/Tovak_HUD_Item.h"

struct Tovak_HUD_Row
{
    enum Flag : uint8_t
    {
        // The counterpart of m_bRescale. Below a rescaled parent it matters only when the item
        // places itself, because Rescale stops at the topmost rescaled item of a branch.
        RESCALED = 1,
        // Drawn after the parent and so over it; without this flag the item is drawn first and the
        // parent covers it.
        ABOVE_PARENT = 2
    };

    Tovak_HUD_Rect m_xRelative;
    // Bits of Tovak_HUD_Mode; one match with the camera's mode is enough.
    uint8_t m_uModes;
    uint8_t m_uFlags;
    // From here on a row may stop early. One that sets only the opacity must still write an empty
    // region, as NEXT_ITEM does.
    Tovak_HUD_Sheet m_eSheet = TOVAK_SHEET_NONE;
    Tovak_HUD_Rect m_xRegion = {};
    uint8_t m_ucAlpha = 255;
};

namespace Tovak_HUD_Layout
{
using Row = Tovak_HUD_Row;
using Sheets = Tovak_HUD_Sheets;

// The camera's mode has either the first or the third person bit, so BOTH lets an item through in
// every mode.
inline constexpr uint8_t FIRST = TOVAK_HUD_FIRST_PERSON, THIRD = TOVAK_HUD_THIRD_PERSON, BOTH = FIRST | THIRD;
inline constexpr uint8_t BELOW = Row::RESCALED, ABOVE = Row::RESCALED | Row::ABOVE_PARENT;
// For items that keep their fractions in a split screen or a small HUD. Rescale still goes on to
// their children.
inline constexpr uint8_t FIXED_BELOW = 0, FIXED_ABOVE = Row::ABOVE_PARENT;
inline constexpr Tovak_HUD_Sheet PANELS = TOVAK_SHEET_PANELS, GUNS = TOVAK_SHEET_GUNS, ITEMS = TOVAK_SHEET_ITEMS;

// clang-format off
//                                            x           y           width       height        modes  order
inline constexpr Row SCOPE            = { Sheets::WHOLE,                       TOVAK_HUD_SCOPE,        FIXED_BELOW };
inline constexpr Row WIND_CELL        = { {},                                                   FIRST, FIXED_ABOVE };
// Needs its own bit, as FIRST would show it in the scope too.
inline constexpr Row BINOCULARS       = { Sheets::WHOLE,                       TOVAK_HUD_BINOCULARS,   FIXED_BELOW, TOVAK_SHEET_BINOCULARS };

inline constexpr Row WEAPON           = { {  0.69f,       0.8f,       0.2273438f, 0.071875f  }, THIRD, ABOVE };
inline constexpr Row WEAPON_NAME      = { {  0.79f,       0.884f                             }, BOTH,  BELOW };
inline constexpr Row AMMO_TEXT        = { {  0.93f,       0.884f                             }, BOTH,  BELOW };
inline constexpr Row AMMO_PANEL       = { {},                                                   BOTH,  ABOVE };
inline constexpr Row MAGAZINE         = { Sheets::WHOLE,                                        BOTH,  ABOVE, GUNS,   Sheets::MAGAZINE };

// 156 by 156 pixels on the reference screen of 1024 by 768. The fractions differ because the
// screen isn't square.
inline constexpr Row COMPASS_DISC     = { {  0.06f,       0.746875f,  0.1523438f, 0.203125f  }, BOTH,  ABOVE, PANELS, Sheets::COMPASS_DISC };
inline constexpr Row COMPASS_ROSE     = { Sheets::WHOLE,                                        BOTH,  ABOVE, PANELS, Sheets::COMPASS_ROSE };
inline constexpr Row CLOCK            = { Sheets::WHOLE,                                        BOTH,  ABOVE };
// The three hands differ in length but end at the same height: 0.2 + 0.3, 0.22 + 0.28 and 0.3 +
// 0.2 are all 0.5, half the parent's height.
inline constexpr Row SECONDS_HAND     = { {  0.5f,        0.2f,       0.03f,      0.3f       }, BOTH,  ABOVE, PANELS, Sheets::SECONDS_HAND };
inline constexpr Row MINUTES_HAND     = { {  0.5f,        0.22f,      0.04f,      0.28f      }, BOTH,  BELOW, PANELS, Sheets::MINUTES_HAND };
inline constexpr Row HOURS_HAND       = { {  0.5f,        0.3f,       0.04f,      0.2f       }, BOTH,  BELOW, PANELS, Sheets::HOURS_HAND };
// Opacity 143 of 255 lets what lies behind show through at a little under half.
inline constexpr Row HEALTH_BAR       = { {  0.23f,       0.28f,      0.18f,      0.41f      }, BOTH,  FIXED_BELOW, PANELS, {}, 143 };
inline constexpr Row HITS             = { {  0.5f,        0.5f,       0.5f,       0.5f       }, BOTH,  ABOVE, PANELS, Sheets::HIT_MARKER };
inline constexpr Row NEAR_MISSES      = { {  0.5f,        0.5f,       0.5f,       0.5f       }, BOTH,  ABOVE, PANELS, Sheets::NEAR_MISS_MARKER };
// A negative y starts above the parent: the pointer reaches from -0.094 to 0.177 and so straddles
// the upper edge.
inline constexpr Row FIRST_POINTER    = { {  0.3796993f, -0.093985f,  0.2330827f, 0.2706767f }, BOTH,  ABOVE, PANELS, Sheets::FIRST_POINTER };
// Takes the rectangle of the row above, which must therefore be declared first; moving one pointer
// moves both.
inline constexpr Row SECOND_POINTER   = { FIRST_POINTER.m_xRelative,                            BOTH,  ABOVE, PANELS, Sheets::SECOND_POINTER };

// In the scope only. As an item needs all its ancestors to be drawn, anything placed in this panel
// is limited to the scope as well, even with FIRST.
inline constexpr Row HEART_PANEL      = { {},                                  TOVAK_HUD_SCOPE,        ABOVE, PANELS, Sheets::HEART_PANEL };
// No modes, so it stays hidden until SetMode gives it one. The margins are even: 0.04 at both
// sides, 0.07 above and below.
inline constexpr Row TEAM_BADGE       = { {  0.04f,       0.07f,      0.92f,      0.86f      }, 0,     ABOVE, PANELS };
// Reaches down to 1.66, well past the parent's lower edge; nothing in Layout cuts a child off at
// its parent.
inline constexpr Row HEART_GRAPH      = { {  0.06f,       0.56f,      0.7f,       1.1f       }, FIRST, ABOVE };
inline constexpr Row HEART_PEN        = { {  0.95f,       0.49f,      0.25f,      0.03f      }, FIRST, ABOVE, PANELS, Sheets::HEART_PEN };
inline constexpr Row BREATH           = { {  0.758f,      0.035f,     0.1648352f, 0.4347826f }, FIRST, ABOVE };

inline constexpr Row BOMB_DIAL        = { {  0.68f,       0.27f,      0.2421875f, 0.4791667f }, BOTH,  ABOVE, PANELS, Sheets::BOMB_DIAL };
// Smaller than the dial above and further to the right, but with nearly the same proportions.
inline constexpr Row SPLIT_BOMB_DIAL  = { {  0.81f,       0.2f,       0.1748047f, 0.3476563f }, BOTH,  ABOVE, PANELS, Sheets::BOMB_DIAL };
inline constexpr Row BOMB_HAND        = { {  0.5475f,     0.3370659f, 0.03f,      0.13f      }, BOTH,  ABOVE, PANELS, Sheets::BOMB_HAND };
inline constexpr Row BOMB_MINUTES     = { {  0.825f,      0.86f                              }, BOTH,  BELOW };

inline constexpr Row CROSSHAIR        = { {},                                                   THIRD, ABOVE };

// A square of 100 reference pixels.
inline constexpr Row CHOSEN_ITEM      = { {  0.7561719f,  0.7497917f, 0.0976563f, 0.1302083f }, THIRD, ABOVE, ITEMS };
// The neighbours stand outside their parent with the same gap: this one starts 0.2 beyond the
// right edge, and the previous one ends at -0.9 + 0.7 = -0.2. Opacity 127 is about half.
inline constexpr Row NEXT_ITEM        = { {  1.2f,        0.14f,      0.7f,       0.7f       }, THIRD, ABOVE, ITEMS,  {}, 127 };
inline constexpr Row PREVIOUS_ITEM    = { { -0.9f,        0.14f,      0.7f,       0.7f       }, THIRD, ABOVE, ITEMS,  {}, 127 };
inline constexpr Row ITEM_NAME        = { {  0.805f,      0.885f                             }, THIRD, ABOVE };
// The size of one row. Further rows go up by its height, so before rescaling the third stands at
// 0.6 - 2 * 0.0625 = 0.475.
inline constexpr Row PICKUPS          = { {  0.05f,       0.6f,       0.1339286f, 0.0625f    }, THIRD, ABOVE };

inline constexpr Row STANCE           = { {  0.23f,       0.85f                              }, BOTH,  ABOVE };
inline constexpr Row CONCEALMENT      = { {  0.22f,       0.83f,      0.0810547f, 0.0820313f }, THIRD, ABOVE, ITEMS };
inline constexpr Row CAMERA_DISTANCE  = { {  0.9f,        0.2f,       0.0898438f, 0.09375f   }, THIRD, ABOVE, GUNS,   Sheets::CAMERA_DISTANCE };
inline constexpr Row ORDER            = { {  0.05f,       0.65f                              }, BOTH,  ABOVE, PANELS };
inline constexpr Row LEVELS_ICON      = { {  0.45f,       0.85f,      0.125f,     0.1666667f }, BOTH,  ABOVE, ITEMS,  Sheets::HEAD };
inline constexpr Row THROW_ARC        = { {},                                                   BOTH,  ABOVE };

inline constexpr Row NAME_TAGS        = { Sheets::WHOLE,                                        BOTH,  FIXED_BELOW };

// Network games only.
inline constexpr Row SCORE            = { {  0.25f,       0.884f                             }, THIRD, ABOVE };
// Has the mode that SCORE lacks, so just one of the two places is in use at a time.
inline constexpr Row SCORE_BY_STANCE  = { {  0.33f,       0.884f                             }, FIRST, ABOVE };
inline constexpr Row MATCH_GROUP      = { Sheets::WHOLE,                                        BOTH,  FIXED_BELOW };
inline constexpr Row MATCH_NAME_TAGS  = { Sheets::WHOLE,                                        BOTH,  FIXED_ABOVE };
// Centred, as 0.4414063 plus half the width is 0.5, and KeepShapeOnWideScreen then takes the same
// amount from both sides.
inline constexpr Row BAD_CONNECTION   = { {  0.4414063f,  0.15f,      0.1171875f, 0.15625f   }, BOTH,  FIXED_ABOVE, TOVAK_SHEET_RADAR, Sheets::BAD_CONNECTION };
inline constexpr Row MAP              = { Sheets::WHOLE,                                        BOTH,  FIXED_ABOVE };
inline constexpr Row LIVES_COUNT      = { {  0.0898438f,  0.703125f                          }, THIRD, ABOVE };
// A square of 64 reference pixels that ends at x = 96; the number starts at 92, just inside it.
inline constexpr Row LIVES_ICON       = { {  0.03125f,    0.6770833f, 0.0625f,    0.0833333f }, THIRD, ABOVE, ITEMS,  Sheets::HEAD };

// In a co-operative game these stand higher.
inline constexpr float COOP_WEAPON_Y      = 0.7f;
// The steps aren't all alike: the weapon rises by 0.1, its name by 0.084, the ammunition, items
// and pickups by 0.08, the concealment by only 0.04. A change to a usual height has to be repeated
// here.
inline constexpr float COOP_WEAPON_NAME_Y = 0.8f;
inline constexpr float COOP_AMMO_TEXT_Y   = 0.804f;
inline constexpr float COOP_CHOSEN_ITEM_Y = 0.6697917f;
inline constexpr float COOP_ITEM_NAME_Y   = 0.805f;
inline constexpr float COOP_PICKUPS_Y     = 0.52f;
inline constexpr float COOP_STANCE_Y      = 0.76f;
inline constexpr float COOP_CONCEALMENT_Y = 0.79f;
// clang-format on
}
