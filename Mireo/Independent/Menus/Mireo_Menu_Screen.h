#pragma once

// The screen as menus see it. Every position, size and rectangle of a menu is in fractions of the screen, from its top left, and
// every text size is a multiple of the text scale. They become pixels only here, so a page needs no care when the screen changes.

#include "Core/Mireo_Maths.h"
#include "Rendering/Mireo_ScreenQuad.h"

class Mireo_Menu_Screen
{
public:
    static constexpr Mireo_ScreenRectangle WHOLE_SCREEN = { 0.0f, 0.0f, 1.0f, 1.0f };
    static constexpr Mireo_ScreenRectangle WHOLE_TEXTURE = { 0.0f, 0.0f, 1.0f, 1.0f };

    static Mireo_Vector_2 GetSize(); // pixels
    static float GetTextScale();     // 0.5 at 1024 by 768

    // Of the current font, as fractions of the screen.
    static float GetLineHeight( float fTextSize );
    static float GetTextWidth( const Mireo_UnicodeChar* wszText, float fTextSize, int iMaxCharacters = INT32_MAX ); // null: 0

    // Queues a quad. Its edges snap to whole pixels, so that neighbours meet without a seam; a thin one keeps one pixel.
    static void DrawRectangle( const Mireo_ScreenRectangle& xPlace, uint32_t uColour, int iTextureID = MIREO_TEXTURE_NONE,
                               const Mireo_ScreenRectangle& xCoordinates = WHOLE_TEXTURE, int iQuarterTurnsClockwise = 0 );

    static constexpr Mireo_ScreenRectangle Box( const Mireo_Vector_2& xTopLeft, const Mireo_Vector_2& xSize )
    {
        return { xTopLeft.x, xTopLeft.y, xTopLeft.x + xSize.x, xTopLeft.y + xSize.y };
    }

    static constexpr Mireo_ScreenRectangle Moved( const Mireo_ScreenRectangle& xBox, const Mireo_Vector_2& xBy )
    {
        return { xBox.m_fLeft + xBy.x, xBox.m_fTop + xBy.y, xBox.m_fRight + xBy.x, xBox.m_fBottom + xBy.y };
    }

    static constexpr bool Contains( const Mireo_ScreenRectangle& xBox, const Mireo_Vector_2& xPoint ) // edges included
    {
        return xPoint.x >= xBox.m_fLeft && xPoint.x <= xBox.m_fRight && xPoint.y >= xBox.m_fTop && xPoint.y <= xBox.m_fBottom;
    }
};
