/*
 * Draws what a player carries: the chosen item with its number, its neighbours in the menu, its
 * name, the dial of an armed bomb's fuse, and the things just picked up. HudInventory_GetChosen
 * decides for the icon, the name and the dial alike, so they agree on what is chosen. An icon's
 * IsVisible has to pass before its Draw, because it tests the weapon system that Draw,
 * GetNeighbour and DrawCount then use without a test.
 */
#include "Hud/Tovak_HUD_Inventory.h"

#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Hud/Tovak_WeaponPickupCache.h"
#include "Interface/Tovak_Inventory_Mode.h"
#include "Weapons/Tovak_Inventory_Item.h"
#include "Weapons/Tovak_Weapon_System_Client.h"

namespace
{
constexpr int HUD_INVENTORY_GREATEST_COUNT = 9; // more count as plenty
constexpr Tovak_HUD_Rect HUD_INVENTORY_COUNT_PLACE = { 1.0f, 0.7f };
constexpr float HUD_INVENTORY_PICKUP_ICON_X = 0.3f;

bool HudInventory_IsHoldingBinoculars( const Tovak_Weapon_System& xWeapons )
{
    return xWeapons.GetEquippedType() == TOVAK_ITEM_BINOCULARS && xWeapons.GetHeldItemType() == TOVAK_ITEM_BINOCULARS;
}

// TOVAK_ITEM_NULL while none is to be shown.
Tovak_Item_Type HudInventory_GetChosen( const Tovak_PlayerEntity& xPlayer )
{
    const Tovak_Weapon_System* const pxWeapons = xPlayer.GetWeaponSystem();
    if ( !pxWeapons )
        return TOVAK_ITEM_NULL;
    // An open inventory goes before the binoculars: the item at its pointer is chosen, whatever
    // the player holds.
    if ( xPlayer.GetInventoryMode().IsOpen() )
        return pxWeapons->GetInventory().GetPointerItemType( TOVAK_PTR_ITEM );
    return HudInventory_IsHoldingBinoculars( *pxWeapons ) ? TOVAK_ITEM_BINOCULARS : TOVAK_ITEM_NULL;
}
}

bool Tovak_HUD_InventoryIcon::IsVisible() const
{
    const Tovak_Weapon_System* const pxWeapons = GetPlayer().GetWeaponSystem();
    if ( !pxWeapons )
        return false;
    if ( m_ePosition != CURRENT )
        return GetNeighbour() != TOVAK_ITEM_NULL;
    return GetPlayer().GetInventoryMode().IsOpen() || HudInventory_IsHoldingBinoculars( *pxWeapons );
}

Tovak_Item_Type Tovak_HUD_InventoryIcon::GetNeighbour() const
{
    if ( !GetPlayer().GetInventoryMode().IsMenuOpen() )
        return TOVAK_ITEM_NULL;
    const Tovak_Inventory_Item* const pxItem = GetPlayer().GetWeaponSystem()->GetInventory().PeekNextItem( m_ePosition == NEXT );
    // A neighbour of the chosen type counts as none, so that the same picture doesn't stand twice
    // side by side.
    return pxItem && pxItem->GetType() != HudInventory_GetChosen( GetPlayer() ) ? pxItem->GetType() : TOVAK_ITEM_NULL;
}

bool Tovak_HUD_InventoryIcon::Draw()
{
    const Tovak_Item_Type eType = m_ePosition == CURRENT ? HudInventory_GetChosen( GetPlayer() ) : GetNeighbour();
    if ( eType == TOVAK_ITEM_NULL )
        return false;
    if ( m_ePosition == CURRENT )
        DrawCount( eType );
    m_xRegion = Tovak_HUD_Sheets::GetItem( eType );
    return Tovak_HUD_Item::Draw();
}

void Tovak_HUD_InventoryIcon::DrawCount( Tovak_Item_Type eType )
{
    const int iCount = GetPlayer().GetWeaponSystem()->GetNumber( eType );
    const bool bArmedBomb = eType == TOVAK_ITEM_BOMB && GetPlayer().GetInventoryMode().IsArmed();
    // Ten or more get no number, nor does a single item whose type doesn't ask for one; 2 to 9 do.
    // An armed bomb shows its number in any case.
    if ( !bArmedBomb &&
         ( iCount > HUD_INVENTORY_GREATEST_COUNT || ( iCount == 1 && !Tovak_Inventory::ShowsCountOnHud( eType ) ) ) )
        return;

    m_xCount.FormatText( u"%d", iCount );
    RenderMember( m_xCount, HUD_INVENTORY_COUNT_PLACE );
}

void Tovak_HUD_ItemNameText::Update()
{
    const Tovak_Item_Type eType = HudInventory_GetChosen( GetPlayer() );
    SetText( eType != TOVAK_ITEM_NULL ? Tovak_Inventory::GetItemName( eType ) : u" " );
}

void Tovak_HUD_BombTimer::Update()
{
    const float fMinutes = GetPlayer().GetInventoryMode().GetFuseTime() / 60.0f;
    const auto iMinutes = static_cast<int>( fMinutes );
    // A full turn is 60 minutes: a fuse of 90 seconds is 1.5 minutes and turns the hand by 9
    // degrees, while the text drops the fraction and says "1 min". Both children must have been
    // set before the first Update.
    m_pxHand->m_fAngle = fMinutes * Mireo_Maths::Deg360 / 60.0f;
    m_pxMinutes->FormatText( iMinutes >= 2 ? u"%d mins" : u"%d min", iMinutes );
}

bool Tovak_HUD_BombTimer::IsVisible() const
{
    // The chosen item is a bomb only if there is a weapon system, so this order lets the last test
    // use it.
    return GetPlayer().GetInventoryMode().IsArmed() && HudInventory_GetChosen( GetPlayer() ) == TOVAK_ITEM_BOMB &&
           GetPlayer().GetWeaponSystem()->GetHeldItemType() == TOVAK_ITEM_BOMB;
}

bool Tovak_HUD_PickupList::Draw()
{
    // Counts the entries shown, not the slots, so an empty or hidden one leaves no gap. One row is
    // the height of the list's own rectangle.
    float fRow = 0.0f;
    for ( const auto& xEntry : GetPlayer().GetPickupCache().GetSlots() )
    {
        if ( !xEntry || xEntry->IsHidden() )
            continue;

        const Tovak_HUD_Picture xPicture = Tovak_HUD_Sheets::GetPickup( xEntry->m_eType );
        const auto iAlpha = static_cast<int>( xEntry->GetFraction() * 255.0f );
        m_xIcon.m_iTexture = GetContext().m_aiSheets[xPicture.m_eSheet];
        m_xIcon.m_xRegion = xPicture.m_xRegion;
        m_xIcon.SetAlpha( iAlpha );
        RenderMember( m_xIcon, { HUD_INVENTORY_PICKUP_ICON_X, -fRow, xPicture.m_fWidth, xPicture.m_fHeight } );

        m_xCount.FormatText( u"%d", xEntry->m_iCount );
        m_xCount.SetAlpha( iAlpha );
        RenderMember( m_xCount, { 0.0f, -fRow } );
        ++fRow;
    }
    // The members went through their own Render, so the list has no quad of its own to flush.
    return false;
}
