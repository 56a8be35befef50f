/*
 * Holds the HUD's layout as compile-time constants, with functions for the regions that depend on
 * an item, a frame or a count. Several arrays are tied together by position: a sheet's value picks
 * its file, and a rifle's index picks both its files and its lens. An entry added to one of them
 * therefore needs its counterpart in the others. Most constants are bare regions, so the code that
 * uses one must also choose the right sheet.
 */
#pragma once

// The HUD's pictures, and where each thing lies on them. Regions are fractions of their sheet, which may have any size.

#include "Weapons/Tovak_Item_Type.h"

#include <array>
#include <cstdint>

// The unit depends on the use: a region is in fractions of a sheet, a lens in fractions of a
// screen. A negative width or height reads a region backwards, which mirrors the picture.
struct Tovak_HUD_Rect
{
    float x = 0.0f, y = 0.0f, w = 0.0f, h = 0.0f;
};

// The values index FILES, so both must keep the same order. A new value without a file would leave
// a null pointer at the end of that array.
enum Tovak_HUD_Sheet : uint8_t
{
    TOVAK_SHEET_NONE,
    TOVAK_SHEET_PANELS,
    TOVAK_SHEET_GUNS,
    TOVAK_SHEET_ITEMS,
    TOVAK_SHEET_BINOCULARS,
    TOVAK_SHEET_BINOCULAR_MASK,
    TOVAK_SHEET_RADAR, // network games only
    TOVAK_NUMBER_OF_SHEETS
};

// The default, without a sheet or a size, stands for nothing to show.
struct Tovak_HUD_Picture
{
    Tovak_HUD_Sheet m_eSheet = TOVAK_SHEET_NONE;
    Tovak_HUD_Rect m_xRegion;
    float m_fWidth = 0.0f, m_fHeight = 0.0f; // at which it is drawn, in fractions of its item's parent
};

struct Tovak_HUD_RifleFiles
{
    const char* m_szPicture;
    const char* m_szSplitScreenPicture;
    const char* m_szBlurMask;
};

class Tovak_HUD_Sheets
{
public:
    using Rect = Tovak_HUD_Rect;

    static constexpr int NO_RIFLE = -1;
    static constexpr int RIFLE_WITH_HEART_FRAME = 1; // its picture has the heart monitor's panel on it
    // Must equal the number of rows in SHEETS_RADAR_CELLS, which a static assertion checks.
    static constexpr int RADAR_ICONS = 29;
    static constexpr int RADAR_TARGET = 4, RADAR_PLAYER = 5, RADAR_CHARGE = 23, RADAR_OTHER = 28;

    // clang-format off
    static constexpr std::array<const char*, TOVAK_NUMBER_OF_SHEETS> FILES = { nullptr,
        "\\HUD\\hud.tga", "\\HUD\\gunhud.tga", "\\HUD\\itemicon.tga", "\\HUD\\binos.tga", "\\HUD\\binosm.tga", "\\HUD\\radarhud.tga" };

    // In the order of GetRifleIndex, like LENSES and the reticle's tick lengths.
    static constexpr std::array<Tovak_HUD_RifleFiles, 3> RIFLES = { {
        { "\\HUD\\springpc.tga", "\\HUD\\springmp.tga", "\\HUD\\springm.tga" },
        { "\\HUD\\naganpc.tga",  "\\HUD\\naganmp.tga",  "\\HUD\\naganm.tga" },
        { "\\HUD\\mauserpc.tga", "\\HUD\\mausermp.tga", "\\HUD\\mauserm.tga" } } };

    static constexpr Rect WHOLE             = { 0.0f,       0.0f,       1.0f,       1.0f };

    // Panels
    static constexpr Rect COMPASS_DISC      = { 0.2539063f, 0.3769531f, 0.2460938f, 0.2460938f };
    // A square turned by 45 degrees reaches 1.414 times as far from its centre: here about 0.18
    // instead of 0.127, which still just fits on the sheet.
    static constexpr Rect COMPASS_ROSE      = { 0.0546875f, 0.0546875f, 0.2539063f, 0.2539063f }; // clear all round: it is turned
    static constexpr Rect SECONDS_HAND      = { 0.0683594f, 0.4140625f, 0.0097656f, 0.078125f };
    static constexpr Rect MINUTES_HAND      = { 0.109375f,  0.4140625f, 0.0117188f, 0.078125f };
    static constexpr Rect HOURS_HAND        = { 0.0878906f, 0.4140625f, 0.0117188f, 0.078125f };
    // About one texel of a sheet 512 wide, so it gives nearly a single colour at whatever size it
    // is drawn.
    static constexpr Rect HEALTH_LOST       = { 0.6800392f, 0.0381605f, 1.0f / 511, 1.0f / 511 };
    static constexpr Rect HEALTH_LEFT       = { 0.8620352f, 0.0166341f, 1.0f / 511, 1.0f / 511 };
    static constexpr Rect HIT_MARKER        = { 0.0078278f, 0.6634051f, 0.1291585f, 0.1291585f };
    static constexpr Rect NEAR_MISS_MARKER  = { 0.0078278f, 0.5244619f, 0.1291585f, 0.1291585f };
    static constexpr Rect FIRST_POINTER     = { 0.1621094f, 0.7460938f, 0.0605469f, 0.0703125f };
    static constexpr Rect SECOND_POINTER    = { 0.2617188f, 0.7460938f, 0.0605469f, 0.0703125f };
    static constexpr Rect HEART_PANEL       = { 0.6445313f, 0.1914063f, 0.2734375f, 0.1347656f };
    static constexpr Rect HEART_PEN         = { 0.7436399f, 0.0156556f, 0.0880626f, 0.0039139f };
    static constexpr Rect GERMAN_BADGE      = { 0.5f,       0.0625f,    0.2460938f, 0.109375f };
    static constexpr Rect RUSSIAN_BADGE     = { 0.75f,      0.0625f,    0.2460938f, 0.109375f };
    static constexpr Rect BOMB_DIAL         = { 0.5625f,    0.3476563f, 0.4375f,    0.6523438f }; // lies on its right side
    static constexpr Rect BOMB_HAND         = { 0.375f,     0.1914063f, 0.015625f,  0.0683594f };
    static constexpr Rect CROSSHAIR_DOT     = { 0.477f,     0.834f,     0.011f,     0.011f };
    // The four strips are the edges of one square, 34/512 to a side, with CROSSHAIR_DOT at its
    // centre. They are 10/512 thick and overlap at the corners.
    static constexpr Rect CROSSHAIR_TOP     = { 0.4492188f, 0.8066406f, 0.0664063f, 0.0195313f };
    static constexpr Rect CROSSHAIR_BOTTOM  = { 0.4492188f, 0.8535156f, 0.0664063f, 0.0195313f };
    static constexpr Rect CROSSHAIR_LEFT    = { 0.4492188f, 0.8066406f, 0.0195313f, 0.0664063f };
    static constexpr Rect CROSSHAIR_RIGHT   = { 0.4960938f, 0.8066406f, 0.0195313f, 0.0664063f };
    // The two orders adjoin: this one is 60/512 wide and the next starts at 267/512.
    static constexpr Rect ORDER_TO_FOLLOW   = { 207.0f/512, 0.1914063f, 0.1171875f, 0.1171875f };
    static constexpr Rect ORDER_TO_WAIT     = { 267.0f/512, 0.1914063f, 0.1171875f, 0.1171875f };

    // Guns
    static constexpr Rect MAGAZINE          = { 0.140625f,  0.0351563f, 0.09375f,   0.09375f };
    static constexpr Rect CAMERA_DISTANCE   = { 0.53125f,   0.0117188f, 0.0898438f, 0.0703125f };
    static constexpr Tovak_HUD_Picture WALL_HUG =
          { TOVAK_SHEET_GUNS, { 0.4921875f, 0.234375f,  0.109375f,  0.125f }, 0.0820313f, 0.125f };
    // Indexed by TovakPosture, so the order must follow that enumeration.
    static constexpr std::array<Tovak_HUD_Picture, 3> POSTURES = { {
          { TOVAK_SHEET_GUNS, { 0.0078125f, 0.1445313f, 0.1015625f, 0.125f }, 0.0878906f, 0.125f },
          { TOVAK_SHEET_GUNS, { 0.1132813f, 0.1445313f, 0.109375f,  0.125f }, 0.0957031f, 0.125f },
          { TOVAK_SHEET_GUNS, { 0.2226563f, 0.1445313f, 0.1953125f, 0.125f }, 0.1464844f, 0.125f } } };

    // Items
    static constexpr Rect HEAD              = { 0.25f,      0.5f,       0.25f,      0.25f }; // a life; and the level's own icon

    // Radar
    static constexpr Rect BAD_CONNECTION    = { 0.75f,      0.875f,     0.125f,     0.125f };

    // The lens of each rifle, in fractions of a 4:3 screen.
    static constexpr std::array<Rect, 3> LENSES = { {
        { 0.2624f, 0.1849f, 0.471f,  0.6276f },
        { 0.291f,  0.2201f, 0.417f,  0.5572f },
        { 0.2471f, 0.1732f, 0.5039f, 0.6627f } } };
    static constexpr Rect HEART_FRAME       = { 0.2080078f, 0.0885417f, 0.1367188f, 0.0898438f }; // likewise
    // clang-format on

    static constexpr Rect GetRounds( int iLoaded ) // hanging from the top of MAGAZINE, and to its scale
    {
        // A base of 8/512 and 6/512 more for each round: five rounds give 38/512, and none still
        // leaves the base.
        return { 0.0273438f, 0.0351563f, 0.09375f, static_cast<float>( 6 * iLoaded + 8 ) / 512 };
    }
    static constexpr Rect GetConcealment( int iLevel )
    {
        // The levels are 90/512 apart and 63/512 high. Level 4 ends at 446/512, while a level 5
        // would run off the sheet.
        return { 0.8261719f, static_cast<float>( 90 * iLevel + 23 ) / 512, 0.1621094f, 0.1230469f };
    }

    // On a rifle's picture, which is half as high for a split screen.
    static constexpr int LAST_WIND_FRAME = 16;
    static Rect GetWindDirection( int iFrame, bool bSplitScreen );
    static Rect GetWindStrength( int iFrame, bool bSplitScreen );

    static int GetRifleIndex( Tovak_Item_Type eType );
    static Tovak_HUD_Picture GetWeapon( Tovak_Item_Type eType ); // without a sheet for what shows nothing
    // Unlike GetWeapon, this gives a sheet for an unlisted type too.
    static Tovak_HUD_Picture GetPickup( Tovak_Item_Type eType );
    static Rect GetItem( Tovak_Item_Type eType );
    static Rect GetRadarIcon( int iIcon );
    static int GetPickupRadarIcon( Tovak_Item_Type eType );
};
