#pragma once

// The behaviour of an item type while it is held; this class itself has none, as a helmet. Only the inventory makes them.

#include "Weapons/Tovak_Item_Type.h"

#include <memory>

class Mireo_RecordCursor;
class Tovak_Weapon;
class Tovak_Weapon_System;

// One held type, in a save and in TOVAK_MSG_INVENTORY_ITEM. All but count and type are a weapon's.
struct Tovak_ItemRecord
{
    static constexpr uint32_t SIZE = 12;

    void Fields( Mireo_RecordCursor& xRecord );

    float m_fTimer = 0.0f;
    uint32_t m_uState = 0; // as its class numbers them
    uint16_t m_usCount = 0;
    Tovak_Item_Type m_eType = TOVAK_ITEM_NULL;
    uint8_t m_ucLoadedRounds = 0;
};

class Tovak_Inventory_Item
{
public:
    // Null for what is only a count.
    static std::unique_ptr<Tovak_Inventory_Item> Create( Tovak_Item_Type eType, Tovak_Weapon_System& xParent );

    Tovak_Inventory_Item( Tovak_Item_Type eType, Tovak_Weapon_System& xParent ) : m_eType( eType ), m_xParent( xParent ) {}
    Tovak_Inventory_Item( const Tovak_Inventory_Item& ) = delete;
    virtual ~Tovak_Inventory_Item() = default;

    virtual void OnAdded() {} // it is as new
    virtual void WriteState( Tovak_ItemRecord& xRecord ) const;
    virtual void ReadState( const Tovak_ItemRecord& /*xRecord*/ ) {}

    virtual void Update() {}
    virtual bool Use() { return false; } // on the server; true when it is used up

    Tovak_Item_Type GetType() const { return m_eType; }
    Tovak_Weapon_System& GetParentSystem() const { return m_xParent; }
    virtual Tovak_Weapon* GetWeapon() { return nullptr; }
    const Tovak_Weapon* GetWeapon() const { return const_cast<Tovak_Inventory_Item*>( this )->GetWeapon(); }
    virtual bool IsDeletionDelayed() const { return false; } // it stays listed after the last is gone, to finish its motion

    bool IsMiscItem() const;
    bool IsHealingItem() const;
    bool IsThrowable() const; // the rock too
    bool HasAttachmentModel() const;

protected:
    const Tovak_Item_Type m_eType;
    Tovak_Weapon_System& m_xParent;
};
