/*
 * Draws and measures a short text in a box. Both paths skip a box without room, select the menu
 * font first, and use the same scaled size and format, so that the lines counted are those that
 * get drawn.
 */
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Cell.h"

#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Look.h"

#include <algorithm>

namespace
{
constexpr int CELL_FORMAT = MIREO_TEXTFORMAT_RELATIVEPOSITION | MIREO_TEXTFORMAT_RECTANGLE;

// False also for a box turned inside out, whose width or height is negative.
bool HasRoomForCell( const Mireo_ScreenRectangle& xBox )
{
    return xBox.GetWidth() > 0.0f && xBox.GetHeight() > 0.0f;
}
}

void Tovak_Menu_Cell::Draw( const Mireo_ScreenRectangle& xBox, const Style& xStyle, uint32_t uColour ) const
{
    if ( !HasRoomForCell( xBox ) )
        return;

    Mireo_Font_System::SelectFontByName( TOVAK_MENU_FONT );
    const auto fnDraw = [&]( const Mireo_ScreenRectangle& xPlace, uint32_t uInk ) {
        Mireo_Font_System::DrawTextInRectangle( Get(), &xPlace, 0.0f, 0.0f, 1.0f,
                                                xStyle.m_fSize * Mireo_Menu_Screen::GetTextScale(), uInk,
                                                xStyle.m_iFormat | CELL_FORMAT );
    };
    // The shadow is drawn first, to lie under the text.
    if ( xStyle.m_xShadowOffset != Mireo_Vector_2{} )
        fnDraw( Mireo_Menu_Screen::Moved( xBox, xStyle.m_xShadowOffset ), TOVAK_MENU_COLOUR_BLACK );
    fnDraw( xBox, uColour );
}

int Tovak_Menu_Cell::GetLineCount( const Mireo_ScreenRectangle& xBox, const Style& xStyle ) const
{
    const float fLineHeight = GetLineHeight( xStyle.m_fSize ); // selects the font
    // The second test keeps the division below from a line height of zero.
    if ( !HasRoomForCell( xBox ) || fLineHeight <= 0.0f )
        return 1;

    const float fHeight = Mireo_Font_System::GetTextHeightInRectangle(
        Get(), &xBox, 1.0f, xStyle.m_fSize * Mireo_Menu_Screen::GetTextScale(), xStyle.m_iFormat | CELL_FORMAT );
    // Rounds to the nearest, as a height may fall just short of whole lines: 0.098 over 0.05 is
    // 1.96 and counts as 2, where cutting off would give 1.
    return std::max( static_cast<int>( std::lrint( fHeight / fLineHeight ) ), 1 );
}

float Tovak_Menu_Cell::GetLineHeight( float fSize )
{
    // The font stays selected afterwards, which GetLineCount needs for its own measuring.
    Mireo_Font_System::SelectFontByName( TOVAK_MENU_FONT );
    return Mireo_Menu_Screen::GetLineHeight( fSize );
}
