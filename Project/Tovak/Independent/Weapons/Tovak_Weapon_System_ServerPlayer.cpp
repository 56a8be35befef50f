#include "Weapons/Tovak_Weapon_System_ServerPlayer.h"

#include "Core/Mireo_Assert.h"

void Tovak_Weapon_System_ServerPlayer::Reset()
{
    MIREO_PENDING( "reset" );
}

void Tovak_Weapon_System_ServerPlayer::Update()
{
    MIREO_PENDING( "update" );
}

void Tovak_Weapon_System_ServerPlayer::AddItems( Type, uint32_t, Tovak_Item_Placement, int )
{
    MIREO_PENDING( "add items" );
}

void Tovak_Weapon_System_ServerPlayer::SendDogtagPickup() const
{
    MIREO_PENDING( "send dogtag pickup" );
}

void Tovak_Weapon_System_ServerPlayer::Reserve( Type )
{
    MIREO_PENDING( "reserve" );
}

void Tovak_Weapon_System_ServerPlayer::HandleFireMessage( const Mireo_Message* )
{
    MIREO_PENDING( "handle fire message" );
}

void Tovak_Weapon_System_ServerPlayer::HandleDropMessage( const Mireo_Message* )
{
    MIREO_PENDING( "handle drop message" );
}

void Tovak_Weapon_System_ServerPlayer::HandleItemActionMessage( const Mireo_Message* )
{
    MIREO_PENDING( "handle item action message" );
}

bool Tovak_Weapon_System_ServerPlayer::IsTriggerHeld() const
{
    return MIREO_PENDING( "is trigger held" );
}

bool Tovak_Weapon_System_ServerPlayer::IsReserved( Type ) const
{
    return MIREO_PENDING( "is reserved" );
}

void Tovak_Weapon_System_ServerPlayer::OnBurstEnded()
{
    MIREO_PENDING( "on burst ended" );
}

bool Tovak_Weapon_System_ServerPlayer::CanSwapSlung() const
{
    return MIREO_PENDING( "can swap slung" );
}

void Tovak_Weapon_System_ServerPlayer::UpdateSwapTimer( bool )
{
    MIREO_PENDING( "update swap timer" );
}

void Tovak_Weapon_System_ServerPlayer::SendInventory() const
{
    MIREO_PENDING( "send inventory" );
}

bool Tovak_Weapon_System_ServerPlayer::TakeDropPermit( Type )
{
    return MIREO_PENDING( "take drop permit" );
}

Tovak_Weapon* Tovak_Weapon_System_ServerPlayer::TakeWeaponForShot( Type )
{
    return MIREO_PENDING( "take weapon for shot" );
}

bool Tovak_Weapon_System_ServerPlayer::CountShotForClients( Type )
{
    return MIREO_PENDING( "count shot for clients" );
}

void Tovak_Weapon_System_ServerPlayer::ApplyHits( const Tovak_Weapon_Message&, const Tovak_Weapon&, Tovak_ServerEntity_Player& )
{
    MIREO_PENDING( "apply hits" );
}

void Tovak_Weapon_System_ServerPlayer::SendNearMissNotice( const Tovak_Weapon_Message& ) const
{
    MIREO_PENDING( "send near miss notice" );
}
