/*
 * Works two doors in turn. Fire chooses the door to open and closes the other; Process waits until
 * that other is shut, counts the hold time and opens the chosen one. m_iDoorToOpen carries the
 * state between them and is NO_DOOR at rest.
 */
#include "Entity/Event/Volume/Tovak_ServerEntity_Event_AirLock.h"

#include "Core/Mireo_Timers.h"
#include "Entity/Static/Tovak_ServerEntity_AirLockDoor.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"

Tovak_ServerEntity_Event_AirLock::Tovak_ServerEntity_Event_AirLock( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_Event( bActive )
{
    m_usClassification = TovakEntityClass_AirLock;
}

void Tovak_ServerEntity_Event_AirLock::Fields( Mireo_RecordCursor& xRecord )
{
    Tovak_ServerEntity_Event::Fields( xRecord );
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    xRecord.Field( m_auDoorGuids );
    Tovak_NonNegativeField( xRecord, m_fHoldSeconds );
    // Besides NO_DOOR only 0 and 1 may pass, since the value and 1 minus it are used as indices
    // into the pair of doors.
    Tovak_CheckedField( xRecord, m_iDoorToOpen, NO_DOOR, 1 );
}

bool Tovak_ServerEntity_Event_AirLock::Fire()
{
    // Somebody may stand in the way of the one that closes. A trigger lost meanwhile would leave the level a step behind for
    // good.
    const bool bUnderWay = m_iDoorToOpen != NO_DOOR;
    // Under way, the choice flips between 0 and 1. At rest, door 0 is chosen if it is shut; if it
    // is open, door 1 is chosen and door 0 gets closed.
    m_iDoorToOpen = bUnderWay ? 1 - m_iDoorToOpen : IsShut( 0 ) ? 0 : 1;
    m_fSecondsHeld = 0.0f;
    if ( auto* const pxOther = Tovak_ServerEntity_AirLockDoor::FindByGuid( m_auDoorGuids[1 - m_iDoorToOpen] ) )
        pxOther->Close();
    return true;
}

// Also while inactive: what it has begun, it finishes.
void Tovak_ServerEntity_Event_AirLock::Process()
{
    if ( m_iDoorToOpen == NO_DOOR || !IsShut( 1 - m_iDoorToOpen ) )
        return;

    m_fSecondsHeld += Mireo_Timers::GetGameFrameTime();
    if ( m_fSecondsHeld < m_fHoldSeconds )
        return;

    if ( auto* const pxDoor = Tovak_ServerEntity_AirLockDoor::FindByGuid( m_auDoorGuids[m_iDoorToOpen] ) )
        pxDoor->Open();
    // Back to rest even if the door is gone, so that the next trigger chooses afresh.
    m_iDoorToOpen = NO_DOOR;
}

bool Tovak_ServerEntity_Event_AirLock::IsShut( int iDoor ) const
{
    const auto* const pxDoor = Tovak_ServerEntity_AirLockDoor::FindByGuid( m_auDoorGuids[iDoor] );
    // If a missing door did not count as shut, Process would wait for it for ever.
    return !pxDoor || pxDoor->IsShut();
}
