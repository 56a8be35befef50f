/*
 * Gives gadgets their common behaviour: flags, links, sounds, highlight and the tests of what is
 * selected. The flag setters share one loop over the array from GetAllItems, where an absent item
 * is null. On entering a page the value is written first, then the arrows take over the links of
 * the gadget's item. A change is kept in m_bChanged until Update turns it into a sound.
 */
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget.h"

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Text.h"
#include "Menus/Mireo_Menu_System.h"

#include <algorithm>

static constexpr uint32_t SELECTED_LABEL_COLOUR = 0xFFFFFFFF;

static void SetFlagOfItems( std::span<Mireo_Menu_Item* const> apxItems, bool Mireo_Menu_Item::*pbFlag, bool bValue )
{
    for ( Mireo_Menu_Item* const pxItem : apxItems )
    {
        if ( pxItem )
            pxItem->*pbFlag = bValue;
    }
}

static void OverrideColour( Mireo_Menu_Item* pxItem, uint32_t uColour )
{
    // The cast gives null for a null item and for one that isn't text, so both are passed over.
    if ( auto* const pxText = dynamic_cast<Mireo_Menu_Item_Text*>( pxItem ) )
        pxText->SetOverrideColour( uColour );
}

Mireo_Menu_Item* Tovak_Menu_Element::GetItem() const
{
    // Resolved at the time of the call: a gadget that gets its value item later doesn't alter
    // links already made to it.
    return m_pxGadget ? m_pxGadget->GetItem() : m_pxItem;
}

void Tovak_Menu_Gadget::SetLinks( Tovak_Menu_Element xUp, Tovak_Menu_Element xDown, Tovak_Menu_Element xLeft,
                                  Tovak_Menu_Element xRight )
{
    if ( Mireo_Menu_Item* const pxItem = GetItem() )
        pxItem->SetLinks( xUp.GetItem(), xDown.GetItem(), xLeft.GetItem(), xRight.GetItem() );
}

void Tovak_Menu_Gadget::SetHidden( bool bHidden )
{
    SetFlagOfItems( GetAllItems(), &Mireo_Menu_Item::m_bHidden, bHidden );
}

void Tovak_Menu_Gadget::SetSelectable( bool bSelectable )
{
    SetFlagOfItems( GetAllItems(), &Mireo_Menu_Item::m_bSelectable, bSelectable );
}

void Tovak_Menu_Gadget::SetEnabled( bool bEnabled )
{
    SetFlagOfItems( GetAllItems(), &Mireo_Menu_Item::m_bEnabled, bEnabled );
    SetFlagOfItems( m_apxArrows, &Mireo_Menu_Item::m_bHidden, !bEnabled );
}

void Tovak_Menu_Gadget::PlaceArrows()
{
    // Copies the links that the item has now. After another SetLinks the arrows keep the old ones
    // until this runs again.
    const Mireo_Menu_Item* const pxItem = GetItem();
    for ( int iDirection = 0; pxItem && iDirection < TOVAK_MENU_DIRECTION_COUNT; ++iDirection )
    {
        Mireo_Menu_Item* const pxArrow = m_apxArrows[iDirection];
        if ( !pxArrow )
            continue;

        // The keys along the arrow's own axis change the value.
        if ( iDirection == TOVAK_MENU_DIRECTION_UP || iDirection == TOVAK_MENU_DIRECTION_DOWN )
            pxArrow->SetLinks( nullptr, nullptr, pxItem->m_pxLeft, pxItem->m_pxRight );
        else
            pxArrow->SetLinks( pxItem->m_pxUp, pxItem->m_pxDown, nullptr, nullptr );
    }
}

void Tovak_Menu_Gadget::OnMenuEnter()
{
    Refresh();
    PlaceArrows();
}

void Tovak_Menu_Gadget::Update()
{
    // Cleared as it is read, so several changes between two updates make one sound.
    if ( std::exchange( m_bChanged, false ) )
        Mireo_Menu_System::PlaySelectSound();

    // The selection rests on the label, but it is the value that flashes.
    if ( m_bHighlightLabel && m_pxValueItem && IsSelected() )
    {
        OverrideColour( m_pxItem, m_pxValueItem->GetColour() );
        OverrideColour( m_pxValueItem, SELECTED_LABEL_COLOUR );
    }
}

// The answer of HandleData is dropped here, so an override has to set m_bChanged itself if the key
// is to sound.
void Tovak_Menu_Gadget::HandleLeftAndRight( uint32_t uAction )
{
    if ( uAction == MIREO_MENU_INPUT_LEFT )
        HandleData( DATA_PREVIOUS );
    else if ( uAction == MIREO_MENU_INPUT_RIGHT )
        HandleData( DATA_NEXT );
}

bool Tovak_Menu_Gadget::IsPressed( uint32_t uAction ) const
{
    const Mireo_Menu* const pxMenu = Mireo_Menu_System::GetCurrentMenu();
    return ( uAction == MIREO_MENU_INPUT_SELECT || uAction == MIREO_MENU_INPUT_CLICK ) && pxMenu &&
           std::ranges::count( m_apxArrows, pxMenu->GetSelectedItem() ) == 0;
}

bool Tovak_Menu_Gadget::IsSelected() const
{
    const Mireo_Menu* const pxMenu = Mireo_Menu_System::GetCurrentMenu();
    const Mireo_Menu_Item* const pxSelected = pxMenu ? pxMenu->GetSelectedItem() : nullptr;
    // Null is ruled out first: it would match the empty places of the array, and a page without a
    // selection would seem to have this gadget selected.
    return pxSelected && std::ranges::count( GetAllItems(), pxSelected ) > 0;
}

int Tovak_Menu_Gadget::GetSoundId() const
{
    return TOVAK_MENU_SOUND_MOVE;
}

std::array<Mireo_Menu_Item*, 2 + TOVAK_MENU_DIRECTION_COUNT> Tovak_Menu_Gadget::GetAllItems() const
{
    return { m_pxItem, m_pxValueItem, m_apxArrows[0], m_apxArrows[1], m_apxArrows[2], m_apxArrows[3] };
}
