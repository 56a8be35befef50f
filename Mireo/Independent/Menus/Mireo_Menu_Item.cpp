#include "Menus/Mireo_Menu_Item.h"

#include "Core/Mireo_Assert.h"

void Mireo_Menu_Item::SetLinks( Mireo_Menu_Item* pxUp, Mireo_Menu_Item* pxDown, Mireo_Menu_Item* pxLeft,
                                Mireo_Menu_Item* pxRight )
{
    m_pxUp = pxUp;
    m_pxDown = pxDown;
    m_pxLeft = pxLeft;
    m_pxRight = pxRight;
}

void Mireo_Menu_Item::SetHighlighted( bool bHighlighted )
{
    if ( bHighlighted == m_bHighlighted )
        return;

    m_bHighlighted = bHighlighted;
    if ( bHighlighted )
    {
        MIREO_ASSERT( m_bSelectable, "This item shouldn't be selectable" );
        m_xHighlightCallback.Invoke();
        OnHighlight();
    }
    else
    {
        m_xUnhighlightCallback.Invoke();
        OnUnhighlight();
    }
}

Mireo_ScreenRectangle Mireo_Menu_Item::GetExtents() const
{
    return Mireo_Menu_Screen::Box( m_xPosition, { GetWidth(), GetHeight() } );
}
