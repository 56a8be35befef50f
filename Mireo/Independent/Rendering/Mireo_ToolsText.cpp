/*
 * Places tool text by cells and draws it on the screen in pixels. Draw shifts the position by the
 * measured width for right or centred text, rounds it to whole pixels, then prints in the tools
 * font or draws a textured quad for each character. GetTextWidth and Draw both ask
 * SelectToolsFont, so they agree on which of the two is used. The two load calls set the handles
 * that all this relies on.
 */
#include "Rendering/Mireo_ToolsText.h"

#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Rendering/Mireo_Font_System.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_RenderStates.h"
#include "Rendering/Mireo_TextureManagement.h"

#include <cmath>
#include <cstring>

namespace
{
constexpr char TOOLS_FONT_TEXTURE[] = "\\tools\\font.dds";
constexpr char TOOLS_FONT_NAME[] = "\\fonts\\Arial_9";
constexpr char TOOLS_FONT_FILE[] = "Fonts\\Tools\\ToolsFont.mro";

// The texture is a grid of characters by their codes; in each square the cell starts one texel in.
constexpr int TOOLS_GRID_COLUMNS = 16;
constexpr int TOOLS_GRID_STEP = 16; // texels
constexpr float TOOLS_TEXEL = 1.0f / ( TOOLS_GRID_COLUMNS * TOOLS_GRID_STEP );

int s_iToolsFontTexture = MIREO_TEXTURE_NONE;
int s_iToolsFont = MIREO_INVALID_HANDLE;

// Makes the tools font current if it is wanted and there.
bool SelectToolsFont( int iFlags )
{
    if ( !( iFlags & MIREO_TOOLSTEXT_USE_FONT ) || s_iToolsFont == MIREO_INVALID_HANDLE )
        return false;
    Mireo_Font_System::SelectFont( s_iToolsFont );
    return true;
}

void DrawToolsCells( const char* szText, float fLeft, float fTop, uint32_t uColour )
{
    // Wireframe would turn the quads into outlines. It isn't put back afterwards.
    Mireo_RenderStates::SetWireframe( false );

    Mireo_ScreenQuad xQuad;
    xQuad.m_iTextureID = s_iToolsFontTexture;
    xQuad.SetColour( uColour );
    for ( ; *szText; ++szText, fLeft += Mireo_ToolsText::fCELL_WIDTH )
    {
        // Where char is signed, a code above 127 would be negative without the cast, and so would
        // its column and row.
        const int iCode = static_cast<unsigned char>( *szText );
        // The loop still moves on by a cell, so a space keeps its width.
        if ( iCode == ' ' )
            continue;
        // 'A' is code 65, so column 1 and row 4: its cell starts at texel 17, 65 of 256, which is
        // 0.066, 0.254.
        xQuad.SetTextureCoordinates( static_cast<float>( iCode % TOOLS_GRID_COLUMNS * TOOLS_GRID_STEP + 1 ) * TOOLS_TEXEL,
                                     static_cast<float>( iCode / TOOLS_GRID_COLUMNS * TOOLS_GRID_STEP + 1 ) * TOOLS_TEXEL,
                                     Mireo_ToolsText::fCELL_WIDTH * TOOLS_TEXEL, Mireo_ToolsText::fCELL_HEIGHT * TOOLS_TEXEL );
        // Texel on pixel.
        xQuad.SetRectangle( fLeft - 0.5f, fTop - 0.5f, Mireo_ToolsText::fCELL_WIDTH, Mireo_ToolsText::fCELL_HEIGHT );
        Mireo_PlatformRender::DrawScreenQuad( xQuad );
    }
}
}

void Mireo_ToolsText::LoadToolsFontTexture()
{
    s_iToolsFontTexture =
        Mireo_TextureManagement::FindOrAddTexture( TOOLS_FONT_TEXTURE, Mireo_TextureManagement::GetLoadGroup() );
}

bool Mireo_ToolsText::IsToolsFontTextureLoaded()
{
    return s_iToolsFontTexture != MIREO_TEXTURE_NONE;
}

void Mireo_ToolsText::LoadToolsFont()
{
    if ( !Mireo_Font_System::IsFontLoaded( TOOLS_FONT_NAME ) )
        Mireo_Chunk_Loaders::LoadFile( TOOLS_FONT_FILE );
    s_iToolsFont = Mireo_Font_System::GetFontHandle( TOOLS_FONT_NAME );
}

void Mireo_ToolsText::PixelsToCells( float& fX, float& fY )
{
    fX /= fCELL_WIDTH;
    fY /= fCELL_HEIGHT;
}

float Mireo_ToolsText::GetTextWidth( const char* szText, int iFlags )
{
    if ( !szText )
        return 0.0f;
    // The font's width is divided by that of a cell, so that both ways answer in cells.
    if ( SelectToolsFont( iFlags ) )
        return Mireo_Font_System::GetWidthOfString( szText, 1.0f ) / fCELL_WIDTH;
    return static_cast<float>( std::strlen( szText ) );
}

void Mireo_ToolsText::Draw( float fX, float fY, uint32_t uColour, int iFlags, const char* szText )
{
    // Right wins if both flags are set. Three characters of the grid, centred at 10, start at 8.5
    // cells, which is pixel 85.
    if ( iFlags & MIREO_TOOLSTEXT_RIGHT )
        fX -= GetTextWidth( szText, iFlags );
    else if ( iFlags & MIREO_TOOLSTEXT_CENTRE )
        fX -= GetTextWidth( szText, iFlags ) / 2.0f;

    const float fLeft = std::rint( fX * fCELL_WIDTH );
    const float fTop = std::rint( fY * fCELL_HEIGHT );
    if ( SelectToolsFont( iFlags ) )
        Mireo_Font_System::PrintUnscaled( fLeft, fTop, uColour, 0, szText );
    else
        DrawToolsCells( szText, fLeft, fTop, uColour );
}
