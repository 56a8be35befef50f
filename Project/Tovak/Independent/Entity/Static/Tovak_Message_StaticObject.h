/*
 * Defines one record for both messages: the engine's physical update with a byte of flags behind
 * it. Pack fills it on the server side and Apply reads it on the client side.
 */
#pragma once

// MIREO_MSG_CLIENTUPDATE and TOVAK_MSG_CLIENTCREATE of static objects, craters, doors and assassination targets.

#include "Entity/Object/Mireo_PhysicalObjectRecords.h"

class Mireo_NetMsg;
class Tovak_ClientEntity_PhysicalObject;
class Tovak_ServerEntity_PhysicalObject;

struct Tovak_Message_StaticObject
{
    static Tovak_Message_StaticObject Pack( const Tovak_ServerEntity_PhysicalObject& xObject );
    void Apply( Tovak_ClientEntity_PhysicalObject& xObject, float fTime ) const;

    static constexpr uint32_t GetNumFields() { return Mireo_Message_PhysicalObject_Update::NUM_FIELDS + 1; }
    static void RegisterFields( Mireo_NetMsg& xType );

    Mireo_Message_PhysicalObject_Update m_xObject;
    uint8_t m_ucState = 0; // inactive, director busy
    uint8_t m_aucUnused[3] = {};
};
// 52 bytes of engine update, 1 of state and 3 unused.
static_assert( sizeof( Tovak_Message_StaticObject ) == 56 );
