#include "Interface/Mireo_Cursor.h"

#include "Core/Mireo_Assert.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_ScreenQuad.h"
#include "Rendering/Mireo_TextureManagement.h"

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

Mireo_CursorPicture s_axCursorPictures[MireoCursor_Count] = {
    { "\\tools\\cursor.dds", { 15.5f, 15.5f } },
    { "\\tools\\arrow.dds", { 4.5f, 3.5f } },
};
Mireo_CursorShape s_eCursorShape = MireoCursor_Crosshair;
Mireo_Vector_2 s_xCursorPosition = CURSOR_START;
}

void Mireo_Cursor::Initialise()
{
    s_xCursorPosition = CURSOR_START;
    for ( Mireo_CursorPicture& xPicture : s_axCursorPictures )
    {
        xPicture.m_iTextureID =
            Mireo_TextureManagement::FindOrAddTexture( xPicture.m_szTexture, Mireo_TextureManagement::GetLoadGroup() );
    }
    Mireo_TextureManagement::LoadTextures();
}

void Mireo_Cursor::MoveBy( float fCountsX, float fCountsY )
{
    s_xCursorPosition.x = std::clamp( s_xCursorPosition.x + fCountsX / COUNTS_ACROSS_SCREEN, 0.0f, 1.0f );
    s_xCursorPosition.y = std::clamp( s_xCursorPosition.y + fCountsY / COUNTS_ACROSS_SCREEN, 0.0f, 1.0f );
}

void Mireo_Cursor::SetShape( Mireo_CursorShape eShape )
{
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
    iX = static_cast<int>( std::lrint( static_cast<float>( Mireo_PlatformRender::GetScreenWidth() ) * s_xCursorPosition.x ) );
    iY = static_cast<int>( std::lrint( static_cast<float>( Mireo_PlatformRender::GetScreenHeight() ) * s_xCursorPosition.y ) );
}
