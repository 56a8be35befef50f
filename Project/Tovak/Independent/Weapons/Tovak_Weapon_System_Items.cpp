#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_Human.h"
#include "Weapons/Tovak_Weapon_System.h"

// What is found in a gun that a soldier has dropped has nothing to do with what he had left, but for a launcher.
static int DrawRoundsOfLostGun( Tovak_Item_Type eType, int iLoadedRounds )
{
    if ( Tovak_Inventory::IsAutomaticGun( eType ) )
        return Mireo_Maths::RandomIntInRange( 2, 10 );
    return Tovak_Inventory::IsSingleShotGun( eType ) ? Mireo_Maths::RandomIntInRange( 1, 4 ) : iLoadedRounds;
}

void Tovak_Weapon_System::AddItems( Type eType, uint32_t uNumber, Tovak_Item_Placement ePlacement, int iLoadedRounds )
{
    m_xInventory.AddItems( eType, uNumber, iLoadedRounds );
    if ( ePlacement == TOVAK_PLACEMENT_EQUIP )
        SelectItem( eType, false );
}

void Tovak_Weapon_System::RemoveItems( Type eType, uint32_t uNumber, Tovak_Item_Action eAction )
{
    m_xInventory.RemoveItems( eType, uNumber, eAction == TOVAK_ITEM_ACTION_REMOVE );
}

void Tovak_Weapon_System::CreateWeaponPickup( Type eType )
{
    const Type eCarried = eType == TOVAK_ITEM_USED_LAUNCHER ? TOVAK_ITEM_ONESHOT_LAUNCHER : eType;
    if ( eType == TOVAK_ITEM_EMPTYHANDS || !MIREO_VERIFY( m_xInventory.FindItem( eCarried ), "Failed to make weapon pickup." ) )
        return;

    // It falls out of his hand; where he stands, if it isn't in there, or if he is killed before he has been shown at all.
    Mireo_Vector_3 xPosition;
    Mireo_Matrix_3x3 xOrientation;
    const Tovak_ClientEntity_Human* const pxBody = Tovak_ClientEntity_Human::FindByGuid( m_uOwner );
    if ( !pxBody || pxBody->GetEquippedWeapon() != eCarried || !pxBody->GetGun() ||
         !pxBody->GetWeaponDropPoint( xPosition, xOrientation ) )
    {
        const Tovak_ServerEntity_Human* const pxHuman = pxBody ? nullptr : Tovak_ServerEntity_Human::FindByGuid( m_uOwner );
        if ( !MIREO_VERIFY( pxBody || pxHuman, "Couldn't find human to make weapon pickup." ) )
            return;
        xPosition = pxBody ? pxBody->GetPosition() : pxHuman->GetPosition();
        xOrientation = pxBody ? pxBody->GetOrientation() : pxHuman->GetOrientation();
    }

    const int iRounds = GetLoadedRoundsOf( eCarried );
    DropItem( eType, IsPlayer() ? iRounds : DrawRoundsOfLostGun( eType, iRounds ), xPosition, xOrientation );
}

void Tovak_Weapon_System::DropEquippedWeapon()
{
    const Type eEquipped = GetEquippedType();
    if ( eEquipped == TOVAK_ITEM_NULL || eEquipped == TOVAK_ITEM_EMPTYHANDS || GetNumber( eEquipped ) == 0 )
        return;

    m_eItemToDrop = eEquipped;
    DropPendingItem();
    if ( GetNumber( TOVAK_ITEM_EMPTYHANDS ) == 0 )
        AddItems( TOVAK_ITEM_EMPTYHANDS, 1 );
    SelectItem( TOVAK_ITEM_EMPTYHANDS, true );
}
