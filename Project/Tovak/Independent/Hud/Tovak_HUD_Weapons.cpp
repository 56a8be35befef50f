/*
 * Keeps the weapon corner of the HUD in step with the local player. Each Update reads the held
 * item type afresh from his weapon system, then sets a picture, a text or a rectangle from it. The
 * helpers above the classes turn a missing weapon system into the null item, so the items need no
 * check of their own before they ask for the type.
 */
#include "Hud/Tovak_HUD_Weapons.h"

#include "Camera/Tovak_Camera_System.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Game/Tovak_Game_Mode.h"
#include "Weapons/Tovak_Weapon.h"
#include "Weapons/Tovak_Weapon_System_Client.h"

namespace
{
constexpr float WEAPONS_ICON_ENLARGEMENT = 1.2f;
constexpr Tovak_HUD_Rect WEAPONS_AMMO_PANEL = { 0.923125f, 0.8275f, 0.046875f, 0.0625f };
constexpr float WEAPONS_COOP_AMMO_PANEL_Y = 0.7575f;

// The magnification at the least and the greatest zoom; the text rounds it.
constexpr std::pair<float, float> WEAPONS_MAGNIFICATIONS[] = { { 1.0f, 2.0f }, { 2.0f, 6.0f }, { 1.5f, 4.0f } };
// GetMagnification uses a rifle's index as the row, so the rows must follow the order of the
// rifles. Only their number is checked here.
static_assert( std::size( WEAPONS_MAGNIFICATIONS ) == Tovak_HUD_Sheets::RIFLES.size() );

Tovak_Item_Type Weapons_GetHeldType( const Tovak_PlayerEntity& xPlayer )
{
    return xPlayer.GetWeaponSystem() ? xPlayer.GetWeaponSystem()->GetHeldItemType() : TOVAK_ITEM_NULL;
}

const Tovak_Weapon* Weapons_GetHeld( const Tovak_PlayerEntity& xPlayer )
{
    const Tovak_Item_Type eType = Weapons_GetHeldType( xPlayer );
    // A type other than null proves that there is a weapon system.
    return eType != TOVAK_ITEM_NULL ? xPlayer.GetWeaponSystem()->FindWeapon( eType ) : nullptr;
}
}

void Tovak_HUD_WeaponIcon::Update()
{
    // In a mission the charge is an item of the menu, and is shown as one.
    const Tovak_Item_Type eHeld = Weapons_GetHeldType( GetPlayer() );
    const bool bItem = eHeld == TOVAK_ITEM_TNT && !Tovak_Game_Mode::IsGameNetworked();
    const Tovak_HUD_Picture xPicture = Tovak_HUD_Sheets::GetWeapon( bItem ? TOVAK_ITEM_NULL : eHeld );
    SetPicture( xPicture );

    const Tovak_HUD_Rect xBefore = m_xRelative;
    m_xRelative.w = xPicture.m_fWidth * WEAPONS_ICON_ENLARGEMENT;
    m_xRelative.h = xPicture.m_fHeight * WEAPONS_ICON_ENLARGEMENT;
    // Before the first render the tree's own rescale is still to come, and scaling here as well
    // would apply it twice.
    const bool bRescaled = GetContext().m_iRenderCount > 0;
    if ( bRescaled )
        Rescale( false );
    // The rectangle is placed by its top left corner. If the width grows by 0.06, the corner moves
    // 0.06 to the left, and half the growth in height goes upwards.
    m_xRelative.x -= m_xRelative.w - xBefore.w;
    m_xRelative.y -= ( m_xRelative.h - xBefore.h ) / 2;

    // The tree's rescale changed the width but left the right edge displaced. Dividing by the
    // scale gives back the old width: 0.09 at a scale of 0.75 was 0.12, so x gains 0.03, once.
    if ( bRescaled && !std::exchange( m_bEdgeRestored, true ) )
        m_xRelative.x += xBefore.w / GetContext().m_fScale - xBefore.w;
}

void Tovak_HUD_AmmoText::Update()
{
    const Tovak_Weapon* const pxWeapon = Weapons_GetHeld( GetPlayer() );
    if ( !pxWeapon || pxWeapon->GetType() == TOVAK_ITEM_EMPTYHANDS || pxWeapon->GetType() == TOVAK_ITEM_BINOCULARS )
        return SetText( u" " );

    const int iCarried = GetPlayer().GetWeaponSystem()->GetNumber( Tovak_Inventory::GetAmmoType( pxWeapon->GetType() ) );
    if ( pxWeapon->IsNotBulletWeapon() )
        FormatText( u"%d", iCarried );
    else
        FormatText( u"%d/%d", pxWeapon->GetLoadedRounds(), iCarried );
}

void Tovak_HUD_ZoomText::Update()
{
    const Tovak_PlayerEntity& xPlayer = GetPlayer();
    const Tovak_Item_Type eType = Weapons_GetHeldType( xPlayer );
    // The text stays as it was while he is in the scope without a scoped rifle in hand.
    if ( xPlayer.IsInScopeMode() && !Tovak_Inventory::IsScopedRifle( eType ) )
        return;

    const bool bNamed = eType != TOVAK_ITEM_NULL && eType != TOVAK_ITEM_BINOCULARS;
    const Mireo_UnicodeChar* const wszName = bNamed ? Tovak_Inventory::GetItemName( eType ) : nullptr;
    if ( wszName && xPlayer.IsInScopeMode() )
        FormatText( u"X%d %s", GetMagnification( eType, xPlayer.GetZoomFactor(), xPlayer.GetCameraSystem()->GetZoomLimits() ),
                    wszName );
    else
        SetText( wszName );
}

int Tovak_HUD_ZoomText::GetMagnification( Tovak_Item_Type eRifle, float fZoom, const Tovak_ZoomLimits& xLimits )
{
    const float fRange = xLimits.m_fMaximum - xLimits.m_fMinimum;
    if ( fRange <= 0.0f )
        return 0;
    const int iRifle = Tovak_HUD_Sheets::GetRifleIndex( eRifle );
    if ( iRifle == Tovak_HUD_Sheets::NO_RIFLE )
        return 1;
    const auto [fLow, fHigh] = WEAPONS_MAGNIFICATIONS[iRifle];
    // Linear between the row's two ends: with limits 1 and 5, a zoom of 2 is a quarter of the way,
    // and the row from 2 to 6 gives 3. The zoom isn't clamped, so one beyond the limits gives a
    // number beyond the row.
    return static_cast<int>( std::lrint( fLow + ( fZoom - xLimits.m_fMinimum ) / fRange * ( fHigh - fLow ) ) );
}

void Tovak_HUD_RifleAmmoPanel::Update()
{
    // Starts from the constant each time, because rescaling the last result would shrink or
    // stretch it further with every update.
    m_xRelative = WEAPONS_AMMO_PANEL;
    if ( Tovak_Game_Mode::IsGameCoop() )
        m_xRelative.y = WEAPONS_COOP_AMMO_PANEL_Y;
    Rescale( true );
    Tovak_HUD_Item::Update();
}

bool Tovak_HUD_RifleAmmoPanel::IsVisible() const
{
    return Tovak_HUD_Item::IsVisible() && Tovak_Inventory::IsRifle( Weapons_GetHeldType( GetPlayer() ) );
}

void Tovak_HUD_RifleRounds::Update()
{
    const Tovak_Weapon* const pxWeapon = Weapons_GetHeld( GetPlayer() );
    m_xRegion = Tovak_HUD_Sheets::GetRounds( pxWeapon && !pxWeapon->IsNotBulletWeapon() ? pxWeapon->GetLoadedRounds() : 0 );
    // The height is the region's share of the whole magazine's, so the rounds keep their
    // proportion to it.
    m_xRelative.h = m_xRegion.h / Tovak_HUD_Sheets::MAGAZINE.h;
}
