#pragma once

// The data of the messages between the weapon systems of a player, and of those that tell others of a shot. Reading checks only
// the form: what the numbers mean is for the receiver to check.

#include "Core/Mireo_RecordCursor.h"
#include "Los/Tovak_LOS.h"
#include "Weapons/Tovak_Inventory_Item.h"

// What becomes of added items. Sent to peers.
enum Tovak_Item_Placement : int32_t
{
    TOVAK_PLACEMENT_NONE = -1,
    TOVAK_PLACEMENT_PICKED_UP = 3, // the owner's HUD shows it
    TOVAK_PLACEMENT_EQUIP = 4,
    TOVAK_PLACEMENT_SLUNG = 5 // the chosen one of its list
};

// Why items are removed. Sent to peers.
enum Tovak_Item_Action : uint32_t
{
    TOVAK_ITEM_ACTION_USE,
    TOVAK_ITEM_ACTION_DROP,   // or fired, or loaded: an unlimited supply gives them back
    TOVAK_ITEM_ACTION_REMOVE, // for good
    NUM_TOVAK_ITEM_ACTIONS = 6
};

// TOVAK_MSG_FIRE: a player's shot, as his own machine has traced it.
struct Tovak_Weapon_Message
{
    static constexpr uint16_t FLAG_SCOPED = 0x1;

    void Fields( Mireo_RecordCursor& xRecord );

    bool IsScoped() const { return m_usFlags & FLAG_SCOPED; }
    std::span<const Tovak_LOS_BulletHit> GetHits() const { return std::span( m_axHits ).first( m_ucNumHits ); }
    const Tovak_LOS_BulletHit& GetHit( int iHit ) const; // a bad index is reported, and gives the first
    Mireo_Vector_3 GetHitPosition( int iHit ) const;     // the same, and gives zero
    void AddHit( const Tovak_LOS_BulletHit& xHit );

    Mireo_Vector_3 m_xOrigin = {};
    Mireo_Vector_3 m_xDirection = {}; // of a projectile: its velocity
    uint16_t m_usFlags = 0;
    Tovak_Item_Type m_eWeaponType = TOVAK_ITEM_NULL;
    uint8_t m_ucNumHits = 0;
    std::array<Tovak_LOS_BulletHit, TOVAK_LOS_MAX_BULLET_HITS> m_axHits = {};
};

// TOVAK_MSG_FIRE_NOTIFY
struct Tovak_Message_FireNotify
{
    void Fields( Mireo_RecordCursor& xRecord )
    {
        xRecord.FieldAs<uint8_t>( m_eWeaponType );
        xRecord.Field( m_ucMuzzleIndex );
    }

    Tovak_Item_Type m_eWeaponType = TOVAK_ITEM_NULL;
    uint8_t m_ucMuzzleIndex = 0;
};

// TOVAK_MSG_FIRE_NOTIFY_TRACER
struct Tovak_Message_FireNotifyTracer
{
    void Fields( Mireo_RecordCursor& xRecord )
    {
        xRecord.Field( m_xShot );
        xRecord.Skip( 2 );
        xRecord.Field( m_xAimPoint );
    }

    Tovak_Message_FireNotify m_xShot;
    Mireo_Vector_3 m_xAimPoint = {};
};

// TOVAK_MSG_DROP_ITEM
struct Tovak_Message_DropItem
{
    void Fields( Mireo_RecordCursor& xRecord ) { xRecord.Field( m_xPosition, m_xOrientation, m_eType, m_iLoadedRounds ); }

    Mireo_Vector_3 m_xPosition = {};
    Mireo_Quat m_xOrientation = MIREO_IDENTITY_QUAT;
    Tovak_Item_Type m_eType = TOVAK_ITEM_NULL;
    int32_t m_iLoadedRounds = 0;
};

// TOVAK_MSG_INVENTORY_ADD
struct Tovak_Message_InventoryAdd
{
    void Fields( Mireo_RecordCursor& xRecord ) { xRecord.Field( m_eType, m_ePlacement, m_uNumber, m_iLoadedRounds ); }

    Tovak_Item_Type m_eType = TOVAK_ITEM_NULL;
    Tovak_Item_Placement m_ePlacement = TOVAK_PLACEMENT_NONE;
    uint32_t m_uNumber = 0;
    int32_t m_iLoadedRounds = 0;
};

// TOVAK_MSG_INVENTORY_ITEM
struct Tovak_Message_InventoryItem
{
    void Fields( Mireo_RecordCursor& xRecord ) { xRecord.Field( m_ePlacement, m_xItem ); }

    Tovak_Item_Placement m_ePlacement = TOVAK_PLACEMENT_NONE;
    Tovak_ItemRecord m_xItem;
};

// TOVAK_MSG_ITEM_ACTION
struct Tovak_Message_ItemAction
{
    void Fields( Mireo_RecordCursor& xRecord ) { xRecord.Field( m_eType, m_eAction, m_uNumber ); }

    Tovak_Item_Type m_eType = TOVAK_ITEM_NULL;
    Tovak_Item_Action m_eAction = TOVAK_ITEM_ACTION_USE;
    uint32_t m_uNumber = 0;
};
