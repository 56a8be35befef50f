/*
 * Collects pickups into timed slots for the HUD. Add first turns a firearm into its rounds, then
 * joins a young entry of that type or takes a slot, while Update ages the entries and empties the
 * expired slots.
 */
#include "Hud/Tovak_WeaponPickupCache.h"

#include "Core/Mireo_Timers.h"
#include "Sound/Tovak_Sound.h"
#include "Weapons/Tovak_Inventory.h"

#include <algorithm>

static constexpr float PICKUP_SOUND_COOLDOWN = 0.2f; // seconds

void Tovak_WeaponPickupCache::Update()
{
    const float fSeconds = Mireo_Timers::GetGameFrameTime();
    for ( std::optional<Tovak_WeaponPickupCache_Entry>& xSlot : m_axSlots )
    {
        if ( !xSlot )
            continue;
        xSlot->m_fTimeLeft -= fSeconds;
        if ( xSlot->IsExpired() )
            xSlot.reset();
    }
    // Stops at exactly zero, which Add compares against.
    m_fSoundCooldown = std::max( m_fSoundCooldown - fSeconds, 0.0f );
}

void Tovak_WeaponPickupCache::Add( Tovak_Item_Type eType, int iCount, int iLoadedRounds )
{
    Tovak_WeaponPickupCache_Entry xEntry = { eType, iCount };
    if ( Tovak_Inventory::IsFirearm( eType ) )
    {
        xEntry.m_eType = Tovak_Inventory::GetAmmoType( eType );
        xEntry.m_iCount =
            iLoadedRounds == TOVAK_FULL_MAGAZINE ? Tovak_Inventory::GetMagazineSize( eType ) : std::max( iLoadedRounds, 0 );
    }

    for ( std::optional<Tovak_WeaponPickupCache_Entry>& xSlot : m_axSlots )
    {
        if ( xSlot && xSlot->IsHidden() && xSlot->m_eType == xEntry.m_eType )
        {
            // The sum is made in 64 bits so that it can't overflow before the clamp. The entry's
            // time isn't renewed, so later arrivals don't prolong its hidden phase.
            xSlot->m_iCount =
                static_cast<int>( std::clamp<int64_t>( int64_t{ xSlot->m_iCount } + xEntry.m_iCount, 0, INT32_MAX ) );
            return;
        }
    }

    if ( m_fSoundCooldown == 0.0f && Tovak_Sound::PlayPickupSound( eType ) )
        m_fSoundCooldown = PICKUP_SOUND_COOLDOWN;
    ChooseSlot() = xEntry;
}

std::optional<Tovak_WeaponPickupCache_Entry>& Tovak_WeaponPickupCache::ChooseSlot()
{
    const auto IsFree = []( const auto& xSlot ) { return !xSlot; };
    const size_t uUsed = m_axSlots.size() - std::ranges::count_if( m_axSlots, IsFree );
    if ( uUsed == m_axSlots.size() )
        return *std::ranges::min_element( m_axSlots, {}, []( const auto& xSlot ) { return xSlot->m_fTimeLeft; } );
    // Entries normally fill the slots in order, so the number in use points at the next one. With
    // slots 0 to 2 used that is 3. If 0 has expired and 1 and 2 remain, it points at 2, which is
    // taken, and the first free slot serves instead.
    return m_axSlots[uUsed] ? *std::ranges::find_if( m_axSlots, IsFree ) : m_axSlots[uUsed];
}
