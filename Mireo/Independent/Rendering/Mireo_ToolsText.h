#pragma once

// The text of the tool interface, placed in cells of 10 x 14 pixels. It is drawn from a texture of 16 x 16 characters, or in the
// tools font. While neither is loaded, each character shows as a plain block.

#include "Core/Mireo_String.h"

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
    static float GetTextWidth( const char* szText, int iFlags ); // in cells

    // With the terminator. Here and in Print a text is cut after 255 characters.
    template <class... Args> static int GetFormattedLength( const char* szFormat, Args&&... axArguments )
    {
        char szText[uBUFFER_SIZE];
        return Mireo_String::Format( szText, szFormat, axArguments... ) + 1;
    }

    template <class... Args>
    static void Print( float fX, float fY, uint32_t uColour, int iFlags, const char* szFormat, Args&&... axArguments )
    {
        char szText[uBUFFER_SIZE] = "";
        Mireo_String::Format( szText, szFormat, axArguments... );
        Draw( fX, fY, uColour, iFlags, szText );
    }

private:
    static constexpr size_t uBUFFER_SIZE = 256;

    static void Draw( float fX, float fY, uint32_t uColour, int iFlags, const char* szText );
};
