#pragma once

// What the server half of a rat tells its client halves.

#include "Entity/Tovak_Message_PhysicalObject.h"

// Saved, and sent to peers.
enum Tovak_Rat_Behaviour : uint32_t
{
    TOVAK_RAT_RESTS,
    TOVAK_RAT_RUNS,
    TOVAK_RAT_FIDGETS,
    TOVAK_NUM_RAT_BEHAVIOURS
};

// MIREO_MSG_CLIENTUPDATE
struct Tovak_Message_Rat
{
    static constexpr uint32_t GetNumFields() { return Tovak_Message_PhysicalObject::GetNumFields() + 1; }
    static void RegisterFields( Mireo_NetMsg& xType );

    Tovak_Message_PhysicalObject m_xObject;
    uint32_t m_uBehaviour = TOVAK_RAT_RESTS;
};
static_assert( sizeof( Tovak_Message_Rat ) == 60 );
