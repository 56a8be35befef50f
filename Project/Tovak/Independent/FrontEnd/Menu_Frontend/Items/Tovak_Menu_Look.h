#pragma once

// What gives all pages one look. Places are fractions of the screen, text sizes multiples of the text scale, colours ARGB.

#include "Core/Mireo_Maths.h"
#include "Rendering/Mireo_Font_System.h"

inline constexpr const char* TOVAK_MENU_FONT = "\\fonts\\vantar2_36_Bold";

inline constexpr uint32_t TOVAK_MENU_COLOUR_NORMAL = 0xFF999999;
inline constexpr uint32_t TOVAK_MENU_COLOUR_HIGHLIGHTED = 0xFF666666; // pulses from this to white
inline constexpr uint32_t TOVAK_MENU_COLOUR_DEAD_END = 0xFF4C4C4C;
inline constexpr uint32_t TOVAK_MENU_COLOUR_WHITE = 0xFFFFFFFF;
inline constexpr uint32_t TOVAK_MENU_COLOUR_BLACK = 0xFF000000;
inline constexpr uint32_t TOVAK_MENU_COLOUR_HEADING = 0xFFC8A45C; // between rows, where white would look selected
inline constexpr uint32_t TOVAK_MENU_COLOUR_PANEL = 0xAF000000;
inline constexpr uint32_t TOVAK_MENU_COLOUR_UNSELECTABLE_ROW = 0x4FCFCF00;

// For the light paper in the pictures of some pages.
inline constexpr uint32_t TOVAK_MENU_COLOUR_INK = 0xFF2F2920;
inline constexpr uint32_t TOVAK_MENU_COLOUR_FADED_INK = 0xFF6B6255;
inline constexpr uint32_t TOVAK_MENU_COLOUR_RED_INK = 0xFFB02818;

inline constexpr Mireo_Vector_2 TOVAK_MENU_SHADOW_OFFSET = { 0.003f, 0.002f };
inline constexpr float TOVAK_MENU_FLASH_SECONDS = 0.35f;

inline constexpr float TOVAK_MENU_TEXT_SIZE_TITLE = 1.5f;
inline constexpr float TOVAK_MENU_TEXT_SIZE_BUTTON = 1.3f;
inline constexpr float TOVAK_MENU_TEXT_SIZE_COMPACT = 1.1f;
inline constexpr float TOVAK_MENU_TEXT_SIZE_SMALL = 0.9f;
inline constexpr float TOVAK_MENU_TEXT_SIZE_LIST = 0.8f;

// How a text lies on its position: with the first three its middle is at y, with the others its top.
inline constexpr int TOVAK_MENU_FORMAT_LEFT = MIREO_TEXTFORMAT_RELATIVEPOSITION | MIREO_TEXTFORMAT_VERTICALCENTRE;
inline constexpr int TOVAK_MENU_FORMAT_CENTRE = TOVAK_MENU_FORMAT_LEFT | MIREO_TEXTFORMAT_CENTRE;
inline constexpr int TOVAK_MENU_FORMAT_RIGHT = TOVAK_MENU_FORMAT_LEFT | MIREO_TEXTFORMAT_RIGHT;
inline constexpr int TOVAK_MENU_FORMAT_TOP_LEFT = MIREO_TEXTFORMAT_RELATIVEPOSITION;
inline constexpr int TOVAK_MENU_FORMAT_TOP_CENTRE = TOVAK_MENU_FORMAT_TOP_LEFT | MIREO_TEXTFORMAT_CENTRE;
inline constexpr int TOVAK_MENU_FORMAT_TOP_RIGHT = TOVAK_MENU_FORMAT_TOP_LEFT | MIREO_TEXTFORMAT_RIGHT;

// One column is centred; of two, the labels begin at the left and the values end at the right.
inline constexpr float TOVAK_MENU_COLUMN_CENTRE = 0.5f;
inline constexpr float TOVAK_MENU_COLUMN_LABELS = 0.2f;
inline constexpr float TOVAK_MENU_COLUMN_VALUES = 0.8f;

// The ways of a row; a bit each.
enum Tovak_Menu_Style : unsigned int
{
    STYLE_PLAIN = 0,
    STYLE_COMPACT = 1 << 0,    // smaller, and on the closer grid
    STYLE_SMALL = 1 << 1,      // smaller still, and without a shadow
    STYLE_WHITE = 1 << 2,      // small and white
    STYLE_FRAME = 1 << 3,      // a text gets a bar; a gadget's label takes the pointer across both columns
    STYLE_TWO_COLUMNS = 1 << 4 // a gadget gets a label
};

enum Tovak_Menu_BarKind : int
{
    TOVAK_MENU_BAR_COLUMN, // as wide as the widest text that any such bar of the page has had
    TOVAK_MENU_BAR_FITTED, // as wide as the widest text that it has had itself
    TOVAK_MENU_BAR_FIXED   // keeps the size that it is given
};

// Rows count from 1.
constexpr float Tovak_Menu_GetRowY( int iRow, bool bCompact = false )
{
    const float fRowsAbove = static_cast<float>( iRow - 1 );
    return bCompact ? 0.2f + 0.05f * fRowsAbove : 0.217f + 0.072f * fRowsAbove;
}
