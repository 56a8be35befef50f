#pragma once

// A short text that is kept by who shows it, and drawn in the menu font, aligned in a box and cut to it: a column of a list's
// row, a caption.

#include "Core/Mireo_String.h"
#include "Menus/Mireo_Menu_Screen.h"

#include <array>

class Tovak_Menu_Cell
{
public:
    static constexpr size_t MAX_LENGTH = 80; // a longer text is cut

    struct Style
    {
        int m_iFormat;                    // Mireo_TextFormat; that it is in a box goes without saying
        float m_fSize;                    // times the text scale
        Mireo_Vector_2 m_xShadowOffset{}; // zero: no shadow
    };

    void Set( const Mireo_UnicodeChar* wszText ) { Mireo_String::Copy( m_awcText, wszText ? wszText : u"" ); }
    template <class... Args> void Print( const Mireo_UnicodeChar* wszFormat, Args&&... axArguments )
    {
        Mireo_String::Format( m_awcText, wszFormat, axArguments... );
    }

    void Draw( const Mireo_ScreenRectangle& xBox, const Style& xStyle, uint32_t uColour ) const;

    const Mireo_UnicodeChar* Get() const { return m_awcText.data(); }
    int GetLineCount( const Mireo_ScreenRectangle& xBox, const Style& xStyle ) const; // at least 1
    static float GetLineHeight( float fSize );

private:
    std::array<Mireo_UnicodeChar, MAX_LENGTH + 1> m_awcText{};
};
