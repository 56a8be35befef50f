/*
 * Carries an objective in 20 bytes: 12 of position, 4 of order, and 4 that hold kind and flags
 * together.
 */
#pragma once

// MIREO_MSG_CLIENTUPDATE of an objective.

#include "Core/Mireo_Maths.h"

class Mireo_NetMsg;
class Tovak_ClientEntity_EventGame;
class Tovak_ServerEntity_Event_Game;

struct Tovak_Message_EventGame
{
    static Tovak_Message_EventGame Pack( const Tovak_ServerEntity_Event_Game& xEvent );
    void Apply( Tovak_ClientEntity_EventGame& xEvent, float fTime ) const;

    // Counts the Register calls in RegisterFields, so the two change together.
    static constexpr uint32_t GetNumFields() { return 3; }
    static void RegisterFields( Mireo_NetMsg& xType );

    Mireo_Vector_3 m_xPosition = {};
    int32_t m_iOrder = 0;
    uint32_t m_uKindAndFlags = 0;
};
static_assert( sizeof( Tovak_Message_EventGame ) == 20 );
