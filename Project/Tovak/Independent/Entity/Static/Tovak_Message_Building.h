/*
 * Lays out a building's records: an update holds the states of its parts, and the create record
 * puts orientation and position before that same update.
 */
#pragma once

// What the server half of a building tells its client halves.

#include "Core/Mireo_Maths.h"
#include "Entity/Static/Tovak_BuildingParts.h"

class Mireo_NetMsg;
class Tovak_ServerEntity_Building;

// MIREO_MSG_CLIENTUPDATE
struct Tovak_Message_Building
{
    static Tovak_Message_Building Pack( const Tovak_ServerEntity_Building& xBuilding );

    static constexpr uint32_t GetNumFields() { return TOVAK_NUMBER_OF_BUILDING_PARTS; }
    static void RegisterFields( Mireo_NetMsg& xType );

    Tovak_BuildingStates m_aucStates = {};
};

// TOVAK_MSG_CLIENTCREATE
struct Tovak_Message_Building_Create
{
    Mireo_Quat m_xOrientation = MIREO_IDENTITY_QUAT;
    Mireo_Vector_3 m_xPosition = {};
    Tovak_Message_Building m_xUpdate;
};
// 16 bytes of orientation and 12 of position leave 4 for the states.
static_assert( sizeof( Tovak_Message_Building_Create ) == 32 );
