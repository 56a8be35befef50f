#pragma once

// What is seen of a pickup; its create message makes it. The map and the dog-tag arrows read the list.

#include "Entity/Object/Mireo_ClientEntity_PickupObject.h"
#include "Entity/Tovak_ClientEntity_PhysicalObject.h"
#include "Weapons/Tovak_Item_Type.h"

class Tovak_ClientEntity_PickupObject : public Mireo_ClientEntity_PickupObject, public Tovak_ClientEntity_PhysicalObject
{
public:
    Tovak_ClientEntity_PickupObject();
    ~Tovak_ClientEntity_PickupObject() override;
    static void Create( const Mireo_Message* pxMessage ) { ( new Tovak_ClientEntity_PickupObject )->HandleMessage( pxMessage ); }

    static inline Mireo_HashedList<Tovak_ClientEntity_PickupObject> s_xPickupList;

    bool HandleMessage( const Mireo_Message* pxMessage ) override;
    bool LineCheck( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput ) override;
    void SetOwnerGuid( uint32_t uGuid ) { m_uOwnerGuid = uGuid; }
    void Refresh(); // once it knows its item and its place

    Tovak_Item_Type GetItemType() const; // TOVAK_ITEM_NULL for any that isn't known
    uint32_t GetOwnerGuid() const { return m_uOwnerGuid; }
    int GetExtentsIndex() const override { return TOVAK_BOX_PICKUP; }

private:
    uint32_t m_uOwnerGuid = MIREO_GUID_UNREGISTERED;
};

class Tovak_ClientEntity_RuntimePickup : public Tovak_ClientEntity_PickupObject
{
public:
    Tovak_ClientEntity_RuntimePickup();
    static void Create( const Mireo_Message* pxMessage ) { ( new Tovak_ClientEntity_RuntimePickup )->HandleMessage( pxMessage ); }
};

class Tovak_ClientEntity_PlantedObject : public Tovak_ClientEntity_PickupObject
{
public:
    Tovak_ClientEntity_PlantedObject();
    static void Create( const Mireo_Message* pxMessage ) { ( new Tovak_ClientEntity_PlantedObject )->HandleMessage( pxMessage ); }
};
