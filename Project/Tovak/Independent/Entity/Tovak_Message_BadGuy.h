/*
 * Declares two nested records: a soldier's begins with an NPC's, which in turn begins with a
 * human's. Each adds one field, so a change in an inner record moves everything behind it.
 */
#pragma once

// What the server half of a soldier tells his client halves.

#include "Entity/Tovak_Message_Human.h"

class Tovak_ClientEntity_BadGuy;
class Tovak_ClientEntity_NPC;
class Tovak_ServerEntity_BadGuy;
class Tovak_ServerEntity_NPC;

struct Tovak_Message_NPC
{
    static Tovak_Message_NPC Pack( const Tovak_ServerEntity_NPC& xNPC );
    void Apply( Tovak_ClientEntity_NPC& xNPC, float fTime ) const;

    // Must grow with each field added in RegisterFields.
    static constexpr uint32_t GetNumFields() { return Tovak_Message_Human::GetNumFields() + 1; }
    static void RegisterFields( Mireo_NetMsg& xType );

    Tovak_Message_Human m_xHuman;
    Mireo_Vector_3 m_xLookTarget = {};
};
// The human's 84 bytes and 12 for the vector.
static_assert( sizeof( Tovak_Message_NPC ) == 96 );

// MIREO_MSG_CLIENTUPDATE and TOVAK_MSG_CLIENTCREATE
struct Tovak_Message_BadGuy
{
    static Tovak_Message_BadGuy Pack( const Tovak_ServerEntity_BadGuy& xBadGuy );
    void Apply( Tovak_ClientEntity_BadGuy& xBadGuy, float fTime ) const;

    static constexpr uint32_t GetNumFields() { return Tovak_Message_NPC::GetNumFields() + 1; }
    static void RegisterFields( Mireo_NetMsg& xType );

    Tovak_Message_NPC m_xNPC;
    uint8_t m_ucHasTarget = 0;
    // Round the flag up to four bytes: 96 + 1 + 3 = 100.
    uint8_t m_aucUnused[3] = {};
};
static_assert( sizeof( Tovak_Message_BadGuy ) == 100 );
