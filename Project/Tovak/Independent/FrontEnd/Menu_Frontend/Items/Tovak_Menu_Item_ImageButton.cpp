/*
 * Draws a picture and its caption from the same enabled and highlighted state, and widens the
 * button's extents to hold both.
 */
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_ImageButton.h"

#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Look.h"

#include <algorithm>

void Tovak_Menu_Item_ImageButton::SetCaptionColours( uint32_t uNormal, uint32_t uHighlighted, uint32_t uDisabled,
                                                     uint32_t uFlash )
{
    m_xCaptionColours = { uNormal, uHighlighted, uFlash };
    m_uDisabledColour = uDisabled;
}

void Tovak_Menu_Item_ImageButton::SetTiles( const Mireo_ScreenRectangle& xHighlighted, const Mireo_ScreenRectangle& xNormal )
{
    m_xHighlightedTile = xHighlighted;
    m_xNormalTile = xNormal;
}

void Tovak_Menu_Item_ImageButton::Render()
{
    // Set before the base class draws the picture. A disabled button takes the normal tile even
    // while highlighted, and its caption one fixed colour and no shadow.
    SetTextureCoordinates( m_bHighlighted && m_bEnabled ? m_xHighlightedTile : m_xNormalTile );
    Mireo_Menu_Item_SpriteButton::Render();

    const Tovak_Menu_Cell::Style xStyle = { TOVAK_MENU_FORMAT_CENTRE | MIREO_TEXTFORMAT_WORDWRAP, m_fCaptionSize,
                                            m_bEnabled ? TOVAK_MENU_SHADOW_OFFSET : Mireo_Vector_2{} };
    m_xCaption.Draw( m_xCaptionBox, xStyle,
                     m_bEnabled ? m_xCaptionColours.Get( m_bHighlighted, m_xCaptionFlash ) : m_uDisabledColour );
}

Mireo_ScreenRectangle Tovak_Menu_Item_ImageButton::GetExtents() const
{
    const Mireo_ScreenRectangle xPicture = Mireo_Menu_Item_SpriteButton::GetExtents();
    // A box without width is left out, or its corner would stretch the extents.
    if ( m_xCaptionBox.GetWidth() <= 0.0f )
        return xPicture;
    // The smallest rectangle round both, with any gap between them: a picture from 0.1 to 0.3 and
    // a box from 0.4 to 0.6 give 0.1 to 0.6.
    return { std::min( xPicture.m_fLeft, m_xCaptionBox.m_fLeft ), std::min( xPicture.m_fTop, m_xCaptionBox.m_fTop ),
             std::max( xPicture.m_fRight, m_xCaptionBox.m_fRight ), std::max( xPicture.m_fBottom, m_xCaptionBox.m_fBottom ) };
}
