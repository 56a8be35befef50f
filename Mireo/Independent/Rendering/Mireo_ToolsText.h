#pragma once

// The text of the tool interface, placed in cells of 10 x 14 pixels. It is drawn from a texture of 16 x 16 characters, or in the
// tools font. While neither is loaded, each character shows as a plain block.

#include <cstdint>

enum Mireo_ToolsTextFlags : int
{
    MIREO_TOOLSTEXT_RIGHT = 1,
    MIREO_TOOLSTEXT_CENTRE = 2,
    MIREO_TOOLSTEXT_USE_FONT = 4, // when the tools font is loaded; it is the current font afterwards
};

class Mireo_ToolsText
{
public:
    static constexpr float fCELL_WIDTH = 10.0f;
    static constexpr float fCELL_HEIGHT = 14.0f;

    static void LoadToolsFontTexture();
    static bool IsToolsFontTextureLoaded();
    static void LoadToolsFont();

    static void PixelsToCells( float& fX, float& fY );
    static int GetFormattedLength( const char* szFormat, ... );  // with the terminator
    static float GetTextWidth( const char* szText, int iFlags ); // in cells
    static void Print( float fX, float fY, uint32_t uColour, int iFlags, const char* szFormat, ... );
};
