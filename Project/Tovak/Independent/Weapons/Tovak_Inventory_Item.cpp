/*
 * Makes the object that gives a held type its behaviour, and answers simple questions about it
 * from the type's table row. The class column alone picks the C++ class, so a new item of a known
 * kind needs a row but no new case here. The count isn't kept in the object: WriteState asks the
 * weapon system for it each time.
 */
#include "Weapons/Tovak_Inventory_Item.h"

#include "Weapons/Tovak_Inventory_Healing.h"
#include "Weapons/Tovak_Weapon_EmptyHands.h"
#include "Weapons/Tovak_Weapon_Gun.h"
#include "Weapons/Tovak_Weapon_Knife.h"
#include "Weapons/Tovak_Weapon_Projectile.h"
#include "Weapons/Tovak_Weapon_Slingable.h"
#include "Weapons/Tovak_Weapon_System.h"

void Tovak_ItemRecord::Fields( Mireo_RecordCursor& xRecord )
{
    // Order and widths are the stored form, shared by saves and messages: 4 + 4 + 2 + 1 + 1 bytes
    // make up SIZE.
    xRecord.Field( m_fTimer, m_uState, m_usCount );
    xRecord.FieldAs<uint8_t>( m_eType );
    xRecord.Field( m_ucLoadedRounds );
}

std::unique_ptr<Tovak_Inventory_Item> Tovak_Inventory_Item::Create( Tovak_Item_Type eType, Tovak_Weapon_System& xParent )
{
    switch ( Tovak_Inventory::GetInfo( eType ).m_eClass )
    {
    case Tovak_Item_Info::CLASS_NONE: break;
    case Tovak_Item_Info::CLASS_PLAIN: return std::make_unique<Tovak_Inventory_Item>( eType, xParent );
    case Tovak_Item_Info::CLASS_HEALING: return std::make_unique<Tovak_Inventory_Healing>( eType, xParent );
    case Tovak_Item_Info::CLASS_GUN: return std::make_unique<Tovak_Weapon_Gun>( eType, xParent );
    case Tovak_Item_Info::CLASS_KNIFE: return std::make_unique<Tovak_Weapon_Knife>( eType, xParent );
    case Tovak_Item_Info::CLASS_PROJECTILE: return std::make_unique<Tovak_Weapon_Projectile>( eType, xParent );
    case Tovak_Item_Info::CLASS_SLINGABLE: return std::make_unique<Tovak_Weapon_Slingable>( eType, xParent );
    case Tovak_Item_Info::CLASS_EMPTY: return std::make_unique<Tovak_Weapon_EmptyHands>( eType, xParent );
    }
    // Reached for CLASS_NONE, which is also what a type that isn't valid gets, from the row of
    // TOVAK_ITEM_NULL.
    return nullptr;
}

void Tovak_Inventory_Item::WriteState( Tovak_ItemRecord& xRecord ) const
{
    // Assigning a whole record sets the timer, state and loaded rounds to 0, whatever xRecord held
    // before.
    xRecord = { .m_usCount = static_cast<uint16_t>( m_xParent.GetNumber( m_eType ) ), .m_eType = m_eType };
}

bool Tovak_Inventory_Item::IsMiscItem() const
{
    return Tovak_Inventory::GetInfo( m_eType ).m_eList == TOVAK_LIST_ITEMS && !IsHealingItem();
}

bool Tovak_Inventory_Item::IsHealingItem() const
{
    return Tovak_Inventory::GetInfo( m_eType ).m_eClass == Tovak_Item_Info::CLASS_HEALING;
}

bool Tovak_Inventory_Item::IsThrowable() const
{
    return Tovak_Inventory::IsThrownFromHand( m_eType ) || m_eType == TOVAK_ITEM_ROCK;
}

bool Tovak_Inventory_Item::HasAttachmentModel() const
{
    return Tovak_Inventory::GetInfo( m_eType ).m_eAttachmentType != TOVAK_ATTACHMENT_NULL;
}
