#pragma once

// A line of text in the HUD's font, at the top left corner of its rectangle. Longer texts are cut; an empty one draws nothing.

#include "Core/Mireo_String.h"
#include "Hud/Tovak_HUD_Item.h"
#include "Rendering/Mireo_Font_System.h"

class Tovak_HUD_TextItem : public Tovak_HUD_Item
{
public:
    static constexpr int ALIGN_LEFT = MIREO_TEXTFORMAT_RELATIVEPOSITION;
    static constexpr int ALIGN_CENTRE = ALIGN_LEFT | MIREO_TEXTFORMAT_CENTRE;
    static constexpr int ALIGN_RIGHT = ALIGN_LEFT | MIREO_TEXTFORMAT_RIGHT;
    static constexpr float USUAL_SCALE = 0.5318182f;

    explicit Tovak_HUD_TextItem( int iFormat = ALIGN_CENTRE, float fScale = USUAL_SCALE )
        : m_iFormat( iFormat ), m_fScale( fScale )
    {
    }

    void SetText( const Mireo_UnicodeChar* wszText ) { Mireo_String::Copy( m_awcText, wszText ? wszText : u"" ); }
    template <class... Args> void FormatText( const Mireo_UnicodeChar* wszFormat, Args&&... axArguments )
    {
        Mireo_String::Format( m_awcText, wszFormat, axArguments... );
    }
    const Mireo_UnicodeChar* GetText() const { return m_awcText.data(); }

protected:
    bool Draw() override;

private:
    std::array<Mireo_UnicodeChar, 40> m_awcText = {};
    const int m_iFormat;
    const float m_fScale; // on the reference screen
};
