/*
 * Turns a condition that is asked again and again into single events. Derived classes call Watch
 * from Process while IsWatching holds; it compares the answer with m_bOccupied and acts only on a
 * change.
 */
#include "Entity/Event/Tovak_ServerEntity_WatchingTrigger.h"

#include "Game/Tovak_Record_Parts.h"
#include "Network/Mireo_Message.h"

// A pure virtual destructor still needs a body, for those of derived classes call it.
Tovak_ServerEntity_WatchingTrigger::~Tovak_ServerEntity_WatchingTrigger() = default;

void Tovak_ServerEntity_WatchingTrigger::FlagFields( Mireo_RecordCursor& xRecord )
{
    Tovak_FlagWord( xRecord, { &m_bStaysActive, &m_bOccupied } );
}

void Tovak_ServerEntity_WatchingTrigger::Watch( bool bConditionHolds )
{
    if ( bConditionHolds == m_bOccupied )
        return;

    // Must precede OnTriggered, which may clear it again.
    m_bOccupied = bConditionHolds;
    if ( bConditionHolds )
        OnTriggered();
    else
        OnUntriggered();
}

bool Tovak_ServerEntity_WatchingTrigger::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !pxMessage || pxMessage->GetMsgID() != MIREO_MSG_RESET_TRIGGER )
        return Mireo_ServerEntity_Trigger::HandleMessage( pxMessage );

    m_bOccupied = false;
    m_bActive = true;
    return true;
}

void Tovak_ServerEntity_WatchingTrigger::Deactivate()
{
    // Cleared without OnUntriggered, so no untriggered block is sent from here. If the condition
    // still holds at the next activation, the trigger fires again.
    m_bOccupied = false;
    Mireo_ServerEntity_Trigger::Deactivate();
}

// The block comes last, for it may switch the trigger on again.
void Tovak_ServerEntity_WatchingTrigger::OnTriggered()
{
    if ( !m_bStaysActive )
        m_bActive = m_bOccupied = false;
    Mireo_ServerEntity_Trigger::OnTriggered();
}
