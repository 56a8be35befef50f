/*
 * Turns the screen fractions of menus into pixel quads, and font measures into screen fractions.
 * Nothing is kept between calls: each one asks GetSize anew, so a new resolution counts from the
 * next call on. Text and rectangles share that size, which keeps them in step.
 */
#include "Menus/Mireo_Menu_Screen.h"

#include "Rendering/Mireo_Font_System.h"
#include "Rendering/Mireo_PlatformRender.h"

#include <algorithm>

namespace
{
constexpr Mireo_Vector_2 REFERENCE_SCREEN = { 1024.0f, 768.0f };
constexpr float PIXEL_CENTRE_TO_EDGE = -0.5f;
}

Mireo_Vector_2 Mireo_Menu_Screen::GetSize()
{
    return { static_cast<float>( Mireo_PlatformRender::GetScreenWidth() ),
             static_cast<float>( Mireo_PlatformRender::GetScreenHeight() ) };
}

float Mireo_Menu_Screen::GetTextScale()
{
    const Mireo_Vector_2 xSize = GetSize();
    // Half the root mean square of both ratios: 2048 by 1536 gives sqrt( ( 4 + 4 ) / 8 ) = 1.
    return std::sqrt( Mireo_Vector_2{ xSize.x / REFERENCE_SCREEN.x, xSize.y / REFERENCE_SCREEN.y }.MagnitudeSquared() / 8.0f );
}

float Mireo_Menu_Screen::GetLineHeight( float fTextSize )
{
    return Mireo_Font_System::GetFontHeight() * fTextSize * GetTextScale() / GetSize().y;
}

float Mireo_Menu_Screen::GetTextWidth( const Mireo_UnicodeChar* wszText, float fTextSize, int iMaxCharacters )
{
    return wszText ? Mireo_Font_System::GetWidthOfString( wszText, fTextSize * GetTextScale(), iMaxCharacters ) / GetSize().x
                   : 0.0f;
}

void Mireo_Menu_Screen::DrawRectangle( const Mireo_ScreenRectangle& xPlace, uint32_t uColour, int iTextureID,
                                       const Mireo_ScreenRectangle& xCoordinates, int iQuarterTurnsClockwise )
{
    // Must come before the one-pixel minimum below, which would make an empty or inverted
    // rectangle visible.
    if ( xPlace.GetWidth() <= 0.0f || xPlace.GetHeight() <= 0.0f )
        return;

    const Mireo_Vector_2 xScreen = GetSize();
    const float fLeft = std::round( xPlace.m_fLeft * xScreen.x );
    const float fTop = std::round( xPlace.m_fTop * xScreen.y );

    Mireo_ScreenQuad xQuad;
    xQuad.m_iTextureID = iTextureID;
    xQuad.SetColour( uColour );
    // The size comes from two rounded edges: 10.4 and 20.6 become 10 and 21, so 11 wide, and a
    // neighbour from 20.6 starts at 21 too.
    xQuad.SetRectangle( fLeft + PIXEL_CENTRE_TO_EDGE, fTop + PIXEL_CENTRE_TO_EDGE,
                        std::max( std::round( xPlace.m_fRight * xScreen.x ) - fLeft, 1.0f ),
                        std::max( std::round( xPlace.m_fBottom * xScreen.y ) - fTop, 1.0f ) );
    xQuad.SetTextureCoordinates( xCoordinates.m_fLeft, xCoordinates.m_fTop, xCoordinates.GetWidth(), xCoordinates.GetHeight() );

    // The corners run clockwise, so a turn hands each one's coordinates to the next.
    const int iFirstCorner = -iQuarterTurnsClockwise & ( Mireo_ScreenQuad::iCORNERS - 1 );
    // With four corners, one turn gives -1 & 3 = 3, and rotating left by three moves each entry
    // one corner on. Negative turns work as well.
    std::ranges::rotate( xQuad.m_afU, xQuad.m_afU + iFirstCorner );
    std::ranges::rotate( xQuad.m_afV, xQuad.m_afV + iFirstCorner );
    Mireo_PlatformRender::DrawScreenQuad( xQuad );
}
