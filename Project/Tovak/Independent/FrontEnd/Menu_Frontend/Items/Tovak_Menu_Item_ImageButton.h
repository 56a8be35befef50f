#pragma once

// A picture button with a caption, which is centred in a box of its own. The pointer finds it in both.

#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Cell.h"
#include "Menus/Mireo_Menu_Item_Button.h"

class Tovak_Menu_Item_ImageButton : public Mireo_Menu_Item_SpriteButton
{
public:
    using Mireo_Menu_Item_SpriteButton::Mireo_Menu_Item_SpriteButton;

    void SetCaption( const Mireo_UnicodeChar* wszCaption ) { m_xCaption.Set( wszCaption ); } // copied
    void SetCaptionBox( const Mireo_ScreenRectangle& xBox ) { m_xCaptionBox = xBox; }
    void SetCaptionSize( float fSize ) { m_fCaptionSize = fSize; } // times the text scale
    void SetCaptionColours( uint32_t uNormal, uint32_t uHighlighted, uint32_t uDisabled, uint32_t uFlash );
    void SetCaptionFlashing( bool bFlashing, bool bSmooth, float fPeriod ) { m_xCaptionFlash.Set( bFlashing, bSmooth, fPeriod ); }

    // Texture coordinates: while it is highlighted and enabled, and otherwise.
    void SetTiles( const Mireo_ScreenRectangle& xHighlighted, const Mireo_ScreenRectangle& xNormal );

    void Render() override;
    Mireo_ScreenRectangle GetExtents() const override;

private:
    Tovak_Menu_Cell m_xCaption;
    Mireo_ScreenRectangle m_xCaptionBox;
    float m_fCaptionSize = 1.0f;
    Mireo_Menu_Colours m_xCaptionColours;
    uint32_t m_uDisabledColour = 0xFFFFFFFF;
    Mireo_Menu_Flash m_xCaptionFlash;
    Mireo_ScreenRectangle m_xHighlightedTile = Mireo_Menu_Screen::WHOLE_TEXTURE;
    Mireo_ScreenRectangle m_xNormalTile = Mireo_Menu_Screen::WHOLE_TEXTURE;
};
