/*
 * Runs one menu page: it owns the items, remembers which one is selected, and updates, draws and
 * activates them. The selection starts at the default item and then changes by following the links
 * between items or by pointing at one. Sounds and the record of pages belong to Mireo_Menu_System.
 */
#include "Menus/Mireo_Menu.h"

#include "Core/Mireo_Assert.h"
#include "Menus/Mireo_Menu_System.h"
#include "Rendering/Mireo_PlatformRender.h"

#include <algorithm>

Mireo_Menu::~Mireo_Menu()
{
    // Done while the items still exist, as members are destroyed after this body.
    Mireo_Menu_System::ForgetMenu( this );
}

void Mireo_Menu::AddItem( std::unique_ptr<Mireo_Menu_Item> pxItem )
{
    if ( MIREO_VERIFY( pxItem, "invalid item?" ) )
        m_apxItems.push_back( std::move( pxItem ) );
}

void Mireo_Menu::SetDefaultItem( Mireo_Menu_Item* pxItem )
{
    // An item must have been added to this page before it can be its default. Null is never found,
    // so it can't clear the default.
    if ( std::ranges::find( m_apxItems, pxItem, &Items::value_type::get ) == m_apxItems.end() )
        return;

    m_pxDefaultItem = pxItem;
    // An open page moves its selection at once; a closed one does so in Activate.
    if ( m_bActive )
        m_pxSelectedItem = pxItem;
}

void Mireo_Menu::Activate()
{
    m_bActive = true;
    m_pxSelectedItem = GetDefaultItem();
}

// By index, for an item's callback may add items.
void Mireo_Menu::UpdateItems()
{
    // The size is read once, so items added by a callback wait for the next update. The reference
    // below stays good when the vector grows, for only the pointers move.
    for ( size_t i = m_apxItems.size(); i-- > 0; )
    {
        Mireo_Menu_Item& xItem = *m_apxItems[i];
        xItem.SetHighlighted( &xItem == m_pxSelectedItem && xItem.m_bSelectable );
        xItem.Update();
    }
}

void Mireo_Menu::Render()
{
    RenderItems( &Mireo_Menu_Item::Render );
}

void Mireo_Menu::RenderOverlay()
{
    RenderItems( &Mireo_Menu_Item::RenderOverlay );
}

// Quads are drawn by texture and not in their order, so only a flush keeps an item in front of the one before it.
void Mireo_Menu::RenderItems( void ( Mireo_Menu_Item::*pfnRender )() )
{
    // Draws what was queued before this page, so that it stays behind the items. The last item is
    // drawn first and the first one ends in front.
    Mireo_PlatformRender::FlushScreenQuads();
    for ( size_t i = m_apxItems.size(); i-- > 0; )
    {
        Mireo_Menu_Item& xItem = *m_apxItems[i];
        if ( xItem.m_bHidden )
            continue;
        ( xItem.*pfnRender )();
        Mireo_PlatformRender::FlushScreenQuads();
    }
}

// The link to follow is given as a pointer to a member, so one function serves all directions.
// Items that aren't eligible are passed over: if A leads to B and B to C, and B is not eligible, C
// is selected. If the way ends or comes back to the start, the selection stays and there is no
// sound.
void Mireo_Menu::Move( Mireo_Menu_Item* Mireo_Menu_Item::*ppxLink )
{
    // The links may lead into a ring that doesn't come back here; no honest way is longer than the page has items.
    Mireo_Menu_Item* pxItem = m_pxSelectedItem;
    for ( size_t uSteps = 0; pxItem && uSteps < m_apxItems.size(); ++uSteps )
    {
        pxItem = pxItem->*ppxLink;
        if ( pxItem == m_pxSelectedItem )
            return;
        if ( pxItem && pxItem->IsEligible() )
        {
            Mireo_Menu_System::PlayMoveSound();
            m_pxSelectedItem = pxItem;
            return;
        }
    }
}

bool Mireo_Menu::SelectItemAt( const Mireo_Vector_2& xPoint )
{
    // Items on top are tried first, so one of them wins over any other item under the point. A
    // miss keeps the old selection.
    for ( const bool bOnTop : { true, false } )
    {
        if ( Mireo_Menu_Item* pxItem = FindItemAt( xPoint, bOnTop ) )
        {
            m_pxSelectedItem = pxItem;
            return true;
        }
    }
    return false;
}

void Mireo_Menu::ActivateSelected()
{
    if ( !m_pxSelectedItem )
        return;
    m_pxSelectedItem->Activate();
    Mireo_Menu_System::PlaySelectSound();
}

Mireo_Menu_Item* Mireo_Menu::GetDefaultItem() const
{
    // On an empty page this is null, since a default must be one of the items.
    if ( m_pxDefaultItem || m_apxItems.empty() )
        return m_pxDefaultItem;
    const auto xEligible = std::ranges::find_if( m_apxItems, &Mireo_Menu_Item::IsEligible );
    // If no item is eligible the first one is taken all the same, so a page with items always has
    // a selection after Activate.
    return ( xEligible != m_apxItems.end() ? *xEligible : m_apxItems.front() ).get();
}

Mireo_Menu_Item* Mireo_Menu::FindItemAt( const Mireo_Vector_2& xPoint, bool bOnTop ) const
{
    for ( size_t i = m_apxItems.size(); i-- > 0; )
    {
        Mireo_Menu_Item& xItem = *m_apxItems[i];
        if ( xItem.m_bSelectable && !xItem.m_bHidden && xItem.IsOnTop() == bOnTop &&
             Mireo_Menu_Screen::Contains( xItem.GetExtents(), xPoint ) )
            return &xItem;
    }
    return nullptr;
}
