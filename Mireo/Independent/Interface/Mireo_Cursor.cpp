/*
 * Keeps the cursor's place as a fraction of the screen, 0 to 1 on each axis, and draws the chosen
 * picture there. Moves end in MoveTo, which clamps them. Pixels and text cells are worked out from
 * the fraction when asked for, with the screen size of that moment. LatchMove turns what has
 * happened since its last call into the move that GetTextMove reports until the next one.
 */
#include "Interface/Mireo_Cursor.h"

#include "Core/Mireo_Assert.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_ScreenQuad.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "Rendering/Mireo_ToolsText.h"

#include <algorithm>

namespace
{
constexpr float CURSOR_PIXELS = 32.0f;
constexpr Mireo_Vector_2 CURSOR_START = { 0.5f, 0.5f };

struct Mireo_CursorPicture
{
    const char* m_szTexture;
    Mireo_Vector_2 m_xHotSpot; // pixels from the top left corner
    int m_iTextureID = MIREO_TEXTURE_NONE;
};

// Indexed by Mireo_CursorShape, so the rows must keep the order of that enum.
Mireo_CursorPicture s_axCursorPictures[MireoCursor_Count] = {
    { "\\tools\\cursor.dds", { 15.5f, 15.5f } },
    { "\\tools\\arrow.dds", { 4.5f, 3.5f } },
};
Mireo_CursorShape s_eCursorShape = MireoCursor_Crosshair;
Mireo_Vector_2 s_xCursorPosition = CURSOR_START;
Mireo_Vector_2 s_xCursorLatched = CURSOR_START; // where it was at the last LatchMove
Mireo_Vector_2 s_xCursorLastMove = {};

Mireo_Vector_2 Cursor_ToCells( Mireo_Vector_2 xOnScreen )
{
    xOnScreen.x *= static_cast<float>( Mireo_PlatformRender::GetScreenWidth() );
    xOnScreen.y *= static_cast<float>( Mireo_PlatformRender::GetScreenHeight() );
    Mireo_ToolsText::PixelsToCells( xOnScreen.x, xOnScreen.y );
    return xOnScreen;
}
}

void Mireo_Cursor::Initialise()
{
    // Both are set together, so that the first LatchMove doesn't report a jump.
    s_xCursorPosition = s_xCursorLatched = CURSOR_START;
    s_xCursorLastMove = {};
    for ( Mireo_CursorPicture& xPicture : s_axCursorPictures )
    {
        xPicture.m_iTextureID =
            Mireo_TextureManagement::FindOrAddTexture( xPicture.m_szTexture, Mireo_TextureManagement::GetLoadGroup() );
    }
    Mireo_TextureManagement::LoadTextures();
}

void Mireo_Cursor::MoveBy( float fCountsX, float fCountsY )
{
    MoveTo( s_xCursorPosition + Mireo_Vector_2{ fCountsX, fCountsY } / COUNTS_ACROSS_SCREEN );
}

void Mireo_Cursor::MoveTo( const Mireo_Vector_2& xPosition )
{
    // What goes past an edge is dropped, not saved up, so a move back shows at once.
    s_xCursorPosition = { std::clamp( xPosition.x, 0.0f, 1.0f ), std::clamp( xPosition.y, 0.0f, 1.0f ) };
}

void Mireo_Cursor::SetShape( Mireo_CursorShape eShape )
{
    // An unknown shape leaves the old one in place, which keeps the index in Draw within the
    // table.
    if ( MIREO_VERIFY( eShape >= 0 && eShape < MireoCursor_Count, "unknown cursor shape" ) )
        s_eCursorShape = eShape;
}

void Mireo_Cursor::Draw()
{
    const Mireo_CursorPicture& xPicture = s_axCursorPictures[s_eCursorShape];
    int iX, iY;
    GetPixelPosition( iX, iY );

    Mireo_ScreenQuad xQuad;
    xQuad.m_iTextureID = xPicture.m_iTextureID;
    xQuad.SetTextureCoordinates( 0.0f, 0.0f, 1.0f, 1.0f );
    // The hot spot, not the corner, lies on the position: at pixel 640 the crosshair's left edge
    // is at 640 - 15.5 = 624.5.
    xQuad.SetRectangle( static_cast<float>( iX ) - xPicture.m_xHotSpot.x, static_cast<float>( iY ) - xPicture.m_xHotSpot.y,
                        CURSOR_PIXELS, CURSOR_PIXELS );
    Mireo_PlatformRender::FlushScreenQuads();
    Mireo_PlatformRender::DrawScreenQuad( xQuad );
    Mireo_PlatformRender::FlushScreenQuads();
}

Mireo_Vector_2 Mireo_Cursor::GetPosition()
{
    return s_xCursorPosition;
}

void Mireo_Cursor::GetPixelPosition( int& iX, int& iY )
{
    // Rounds to the nearest pixel. The far edge gives the full size: 1280 for 1.0 on a screen 1280
    // wide.
    iX = static_cast<int>( std::lrint( static_cast<float>( Mireo_PlatformRender::GetScreenWidth() ) * s_xCursorPosition.x ) );
    iY = static_cast<int>( std::lrint( static_cast<float>( Mireo_PlatformRender::GetScreenHeight() ) * s_xCursorPosition.y ) );
}

void Mireo_Cursor::LatchMove()
{
    // The difference must be taken before the latch is renewed. Several moves between two calls
    // add up to one, and none gives zero.
    s_xCursorLastMove = s_xCursorPosition - s_xCursorLatched;
    s_xCursorLatched = s_xCursorPosition;
}

Mireo_Vector_2 Mireo_Cursor::GetTextPosition()
{
    return Cursor_ToCells( s_xCursorPosition );
}

Mireo_Vector_2 Mireo_Cursor::GetTextMove()
{
    return Cursor_ToCells( s_xCursorLastMove );
}

bool Mireo_Cursor::IsInTextRect( Mireo_Vector_2 xOrigin, float fWidth, float fHeight )
{
    const Mireo_Vector_2 xAt = GetTextPosition();
    // The edges count as inside, so two rectangles that touch both contain a cursor on their
    // common edge.
    return xAt.x >= xOrigin.x && xAt.x <= xOrigin.x + fWidth && xAt.y >= xOrigin.y && xAt.y <= xOrigin.y + fHeight;
}
