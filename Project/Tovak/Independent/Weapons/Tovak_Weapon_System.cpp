#include "Weapons/Tovak_Weapon_System.h"

#include "Core/Mireo_Assert.h"

void Tovak_Weapon_System::Reset()
{
    MIREO_PENDING( "reset" );
}

void Tovak_Weapon_System::Fields( Mireo_RecordCursor& )
{
    MIREO_PENDING( "fields" );
}

void Tovak_Weapon_System::SetTarget( uint32_t )
{
    MIREO_PENDING( "set target" );
}

void Tovak_Weapon_System::SetTargetPosition( const Mireo_Vector_3& )
{
    MIREO_PENDING( "set target position" );
}

void Tovak_Weapon_System::RequestPrimaryFire()
{
    MIREO_PENDING( "request primary fire" );
}

void Tovak_Weapon_System::RequestSecondaryFire()
{
    MIREO_PENDING( "request secondary fire" );
}

void Tovak_Weapon_System::RequestReload()
{
    MIREO_PENDING( "request reload" );
}

void Tovak_Weapon_System::ClearRequests()
{
    MIREO_PENDING( "clear requests" );
}

void Tovak_Weapon_System::Update()
{
    MIREO_PENDING( "update" );
}

void Tovak_Weapon_System::SelectItem( Type, bool )
{
    MIREO_PENDING( "select item" );
}

void Tovak_Weapon_System::SetPointerSlot( Tovak_Item_List, Type )
{
    MIREO_PENDING( "set pointer slot" );
}

void Tovak_Weapon_System::CycleSlungWeapon( Tovak_Item_List, bool )
{
    MIREO_PENDING( "cycle slung weapon" );
}

void Tovak_Weapon_System::AddItems( Type, uint32_t, Tovak_Item_Placement, int )
{
    MIREO_PENDING( "add items" );
}

void Tovak_Weapon_System::RemoveItems( Type, uint32_t, Tovak_Item_Action )
{
    MIREO_PENDING( "remove items" );
}

void Tovak_Weapon_System::CreateWeaponPickup( Type )
{
    MIREO_PENDING( "create weapon pickup" );
}

void Tovak_Weapon_System::DropEquippedWeapon()
{
    MIREO_PENDING( "drop equipped weapon" );
}

void Tovak_Weapon_System::Fire()
{
    MIREO_PENDING( "fire" );
}

int Tovak_Weapon_System::GetNumberAvailable( Type ) const
{
    return MIREO_PENDING( "get number available" );
}

Tovak_Weapon* Tovak_Weapon_System::FindWeapon( Type ) const
{
    return MIREO_PENDING( "find weapon" );
}

Tovak_Weapon* Tovak_Weapon_System::GetFiringWeapon() const
{
    return MIREO_PENDING( "get firing weapon" );
}

Tovak_Item_Type Tovak_Weapon_System::GetHeldItemType() const
{
    return MIREO_PENDING( "get held item type" );
}

Tovak_Item_Type Tovak_Weapon_System::GetSwitchTargetType() const
{
    return MIREO_PENDING( "get switch target type" );
}

Tovak_Item_Type Tovak_Weapon_System::FindBestWeaponWithAmmo() const
{
    return MIREO_PENDING( "find best weapon with ammo" );
}

bool Tovak_Weapon_System::HasAmmoFor( Type ) const
{
    return MIREO_PENDING( "has ammo for" );
}

int Tovak_Weapon_System::GetLoadedRoundsOf( Type ) const
{
    return MIREO_PENDING( "get loaded rounds of" );
}

bool Tovak_Weapon_System::IsEquippedWeaponReloading() const
{
    return MIREO_PENDING( "is equipped weapon reloading" );
}

bool Tovak_Weapon_System::IsEquippedWeaponFiring() const
{
    return MIREO_PENDING( "is equipped weapon firing" );
}

bool Tovak_Weapon_System::CanPutDownEquipped() const
{
    return MIREO_PENDING( "can put down equipped" );
}

bool Tovak_Weapon_System::IsExplosiveNeededForObjective() const
{
    return MIREO_PENDING( "is explosive needed for objective" );
}

float Tovak_Weapon_System::ModifyAccuracy( float ) const
{
    return MIREO_PENDING( "modify accuracy" );
}

void Tovak_Weapon_System::MarkAutomaticFire()
{
    MIREO_PENDING( "mark automatic fire" );
}

void Tovak_Weapon_System::ChooseInList( Type )
{
    MIREO_PENDING( "choose in list" );
}

bool Tovak_Weapon_System::UpdateEquippedWeapon()
{
    return MIREO_PENDING( "update equipped weapon" );
}

std::optional<float> Tovak_Weapon_System::ApplyAccuracy( Mireo_Vector_3&, const Tovak_Weapon& ) const
{
    MIREO_PENDING( "apply accuracy" );
    return {};
}

std::optional<float> Tovak_Weapon_System::AimThrow( Mireo_Vector_3&, const Tovak_Weapon&, float ) const
{
    MIREO_PENDING( "aim throw" );
    return {};
}

float Tovak_Weapon_System::GetRocketLob( const Tovak_Weapon& ) const
{
    return MIREO_PENDING( "get rocket lob" );
}
