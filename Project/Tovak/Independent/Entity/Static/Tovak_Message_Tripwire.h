/*
 * Defines the tripwire's record: the static object's record, then both ends of the wire, team,
 * carrier and state bits.
 */
#pragma once

// MIREO_MSG_CLIENTUPDATE and TOVAK_MSG_CLIENTCREATE of a tripwire.

#include "Entity/Static/Tovak_Message_StaticObject.h"

class Tovak_ServerEntity_Tripwire;

struct Tovak_Message_Tripwire
{
    static constexpr uint32_t STATE_WITHDRAWN = 0x1; // it is hidden, and nothing else counts
    // Both bits may be set at once, which gives 0x3.
    static constexpr uint32_t STATE_SET_OFF = 0x2;

    static Tovak_Message_Tripwire Pack( const Tovak_ServerEntity_Tripwire& xWire );

    static constexpr uint32_t GetNumFields() { return Mireo_Message_PhysicalObject_Update::NUM_FIELDS + 4; }
    static void RegisterFields( Mireo_NetMsg& xType );

    Tovak_Message_StaticObject m_xStatic;
    Mireo_Vector_3 m_xStakeEnd = {};
    Mireo_Vector_3 m_xGrenadeEnd = {};
    uint32_t m_uTeam = 0;
    uint32_t m_uCarrierGuid = 0;
    uint32_t m_uState = 0;
};
// 56 bytes of static record, two ends of 12 and three numbers of 4 make 92.
static_assert( sizeof( Tovak_Message_Tripwire ) == 92 );
