#include "Weapons/Tovak_Weapon_System_Client.h"

#include "Core/Mireo_Assert.h"

void Tovak_Weapon_System_Client::Update()
{
    MIREO_PENDING( "update" );
}

void Tovak_Weapon_System_Client::AddItems( Type, uint32_t, Tovak_Item_Placement, int )
{
    MIREO_PENDING( "add items" );
}

void Tovak_Weapon_System_Client::HandleInventoryItemState( Tovak_Item_Placement, const Tovak_ItemRecord& )
{
    MIREO_PENDING( "handle inventory item state" );
}

void Tovak_Weapon_System_Client::SendItemAction( Type, uint32_t, Tovak_Item_Action )
{
    MIREO_PENDING( "send item action" );
}

void Tovak_Weapon_System_Client::RequestDropSlungWeapon( Type )
{
    MIREO_PENDING( "request drop slung weapon" );
}

void Tovak_Weapon_System_Client::DropItemsToEmptyHands()
{
    MIREO_PENDING( "drop items to empty hands" );
}

void Tovak_Weapon_System_Client::Fire()
{
    MIREO_PENDING( "fire" );
}

float Tovak_Weapon_System_Client::ModifyAccuracy( float ) const
{
    return MIREO_PENDING( "modify accuracy" );
}

float Tovak_Weapon_System_Client::GetThrowSpeedFactor() const
{
    return MIREO_PENDING( "get throw speed factor" );
}

float Tovak_Weapon_System_Client::GetMovementPenalty() const
{
    return MIREO_PENDING( "get movement penalty" );
}

float Tovak_Weapon_System_Client::GetRecoilFactor() const
{
    return MIREO_PENDING( "get recoil factor" );
}

void Tovak_Weapon_System_Client::FireBullet( const Mireo_Vector_3&, const Mireo_Vector_3& )
{
    MIREO_PENDING( "fire bullet" );
}

void Tovak_Weapon_System_Client::Melee( const Mireo_Vector_3&, const Mireo_Vector_3& )
{
    MIREO_PENDING( "melee" );
}

void Tovak_Weapon_System_Client::LaunchProjectile( const Mireo_Vector_3&, const Mireo_Vector_3&, float, uint16_t )
{
    MIREO_PENDING( "launch projectile" );
}

void Tovak_Weapon_System_Client::OnBurstEnded()
{
    MIREO_PENDING( "on burst ended" );
}

void Tovak_Weapon_System_Client::DropPendingItem()
{
    MIREO_PENDING( "drop pending item" );
}

void Tovak_Weapon_System_Client::DropItem( Type, int, const Mireo_Vector_3&, const Mireo_Matrix_3x3& )
{
    MIREO_PENDING( "drop item" );
}

void Tovak_Weapon_System_Client::UpdateRecoil()
{
    MIREO_PENDING( "update recoil" );
}

void Tovak_Weapon_System_Client::UpdateMovementPenalty()
{
    MIREO_PENDING( "update movement penalty" );
}

bool Tovak_Weapon_System_Client::IsLookingThroughScope() const
{
    return MIREO_PENDING( "is looking through scope" );
}

float Tovak_Weapon_System_Client::GetCrosswind( const Mireo_Vector_3& ) const
{
    return MIREO_PENDING( "get crosswind" );
}

void Tovak_Weapon_System_Client::SendFireMessage( Tovak_Weapon_Message& )
{
    MIREO_PENDING( "send fire message" );
}
