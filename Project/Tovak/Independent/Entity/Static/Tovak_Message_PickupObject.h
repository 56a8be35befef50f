#pragma once

// What the server half of a pickup tells its client halves.

#include "Entity/Object/Mireo_PhysicalObjectRecords.h"

class Mireo_NetMsg;
class Tovak_ClientEntity_PickupObject;
class Tovak_ServerEntity_PickupObject;

// MIREO_MSG_CLIENTUPDATE
struct Tovak_Message_PickupObject
{
    static constexpr uint32_t GetNumFields() { return 1; }
    static void RegisterFields( Mireo_NetMsg& xType );

    uint8_t m_ucInactive = 0;
};

// TOVAK_MSG_CLIENTCREATE, also of dropped and planted objects.
struct Tovak_Message_PickupObject_Create
{
    static Tovak_Message_PickupObject_Create Pack( const Tovak_ServerEntity_PickupObject& xPickup );
    void Apply( Tovak_ClientEntity_PickupObject& xPickup, float fTime ) const;

    Mireo_Message_PhysicalObject_Update m_xObject;
    uint32_t m_uItem = 0;
    uint8_t m_ucInactive = 0;
    uint8_t m_ucTeam = 0;
    uint8_t m_aucUnused[2] = {};
    uint32_t m_uOwnerGuid = 0;
};
static_assert( sizeof( Tovak_Message_PickupObject_Create ) == 64 );
