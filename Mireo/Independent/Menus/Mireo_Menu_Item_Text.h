#pragma once

// A line of text, aligned on its position by its format. The text is not copied: it has to outlive the item, and a change to it
// shows at once.

#include "Menus/Mireo_Menu_Flash.h"
#include "Menus/Mireo_Menu_Item.h"
#include "Rendering/Mireo_Font_System.h"

#include <optional>
#include <string>

class Mireo_Menu_Item_Text : public Mireo_Menu_Item
{
public:
    void SetText( const Mireo_UnicodeChar* wszText ) { m_pwszText = wszText; } // null shows nothing
    void SetFont( const char* szFileName ) { m_xFont = szFileName ? szFileName : ""; }
    void SetTextSize( float fSize ) { m_fTextSize = fSize; } // times Mireo_Menu_Screen::GetTextScale, when it is drawn
    virtual void SetTextFormat( int iFormat );               // Mireo_TextFormat; 0 is a relative position and nothing else
    void SetColours( uint32_t uNormal, uint32_t uHighlighted, uint32_t uFlash )
    {
        m_xColours = { uNormal, uHighlighted, uFlash };
    }
    void SetOverrideColour( uint32_t uColour ) { m_xOverrideColour = uColour; } // for the next drawing only
    void SetShadow( bool bShadow, uint32_t uColour = 0, float fOffsetX = 0.0f, float fOffsetY = 0.0f );
    void SetFlashing( bool bFlashing, bool bSmooth, float fPeriod ) { m_xFlash.Set( bFlashing, bSmooth, fPeriod ); }
    void SetExtents( const Mireo_ScreenRectangle& xExtents ) override; // they stay when the item or its text changes
    void SetExtentsItem( const Mireo_Menu_Item* pxItem );              // its extents are always that item's

    void Render() override;

    const Mireo_UnicodeChar* GetText() const { return m_pwszText; }
    float GetTextSize() const { return m_fTextSize; }
    int GetTextFormat() const { return m_iTextFormat; }
    Mireo_Vector_2 GetAlignment() const; // the share of its width and height that lies before its position
    float GetWidth() const override;     // both with the shadow
    float GetHeight() const override;
    Mireo_ScreenRectangle GetExtents() const override;
    uint32_t GetColour() const override;
    uint32_t GetInverseColour() const; // white, darkened by as much as the item is brighter than normal now

    float m_fCharacterSpacing = 0.0f; // pixels after every character

protected:
    // The item's font and character spacing are in effect while one lives.
    class FontScope
    {
    public:
        explicit FontScope( const Mireo_Menu_Item_Text& xItem );
        ~FontScope() { Mireo_Font_System::s_fExtraCharacterSpacing = m_fEarlierSpacing; }

    private:
        float m_fEarlierSpacing = Mireo_Font_System::s_fExtraCharacterSpacing;
    };

    // Render calls it for the shadow, and then for the text.
    virtual void DrawText( const Mireo_Vector_2& xOffset, uint32_t uColour ) const;

    virtual const Mireo_UnicodeChar* GetShownText() const { return m_pwszText; }
    float GetFontScale() const { return m_fTextSize * Mireo_Menu_Screen::GetTextScale(); }

    Mireo_Menu_Colours m_xColours = { .m_uNormal = 0xFFCFCF00 };
    Mireo_Menu_Flash m_xFlash;
    std::optional<Mireo_ScreenRectangle> m_xExplicitExtents;

private:
    const Mireo_UnicodeChar* m_pwszText = nullptr;
    std::string m_xFont; // empty: the default font
    float m_fTextSize = 1.0f;
    int m_iTextFormat = MIREO_TEXTFORMAT_RELATIVEPOSITION | MIREO_TEXTFORMAT_RIGHT;
    std::optional<uint32_t> m_xOverrideColour;
    const Mireo_Menu_Item* m_pxExtentsItem = nullptr;

    bool m_bShadow = false;
    uint32_t m_uShadowColour = 0;
    Mireo_Vector_2 m_xShadowOffset{}; // zero without a shadow
};
