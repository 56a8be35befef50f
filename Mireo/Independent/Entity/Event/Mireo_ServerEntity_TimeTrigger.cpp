/*
 * Counts game time down while the trigger is active, and reports it as triggered once nothing is
 * left. Process takes off the frame's time before it runs the base pass, which asks IsTriggered. A
 * yes also switches the trigger off and refills the count, so that it can be used again.
 */
#include "Entity/Event/Mireo_ServerEntity_TimeTrigger.h"

#include "Core/Mireo_Timers.h"
#include "Network/Mireo_Message.h"

namespace
{
constexpr uint32_t TIMETRIGGER_VERSION = 1; // 0 has no time left
}

Mireo_ServerEntity_TimeTrigger::Mireo_ServerEntity_TimeTrigger( uint32_t uGuid, bool bActive, float fDuration )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_Trigger( bActive ), m_fDuration( fDuration ), m_fTimeLeft( fDuration )
{
    m_usClassification = MireoEntityClass_TimeTrigger;
}

void Mireo_ServerEntity_TimeTrigger::Fields( Mireo_RecordCursor& xRecord )
{
    Mireo_ServerEntity_Trigger::Fields( xRecord );

    const uint32_t uVersion = xRecord.Version( TIMETRIGGER_VERSION );
    xRecord.Field( m_fDuration );
    // A version 0 record starts with its full time: a duration of 5 leaves 5 to go.
    if ( uVersion == 0 )
        m_fTimeLeft = m_fDuration;
    else
        xRecord.Field( m_fTimeLeft );
}

void Mireo_ServerEntity_TimeTrigger::Process()
{
    if ( m_bActive )
        m_fTimeLeft -= Mireo_Timers::GetGameFrameTime();
    Mireo_ServerEntity_Trigger::Process();
}

bool Mireo_ServerEntity_TimeTrigger::IsTriggered()
{
    if ( m_fTimeLeft > 0.0f )
        return false;

    m_bActive = false;
    m_fTimeLeft = m_fDuration;
    return true;
}

bool Mireo_ServerEntity_TimeTrigger::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !pxMessage || pxMessage->GetMsgID() != MIREO_MSG_RESET_TRIGGER )
        return Mireo_ServerEntity_Trigger::HandleMessage( pxMessage );

    // Refills the count without going through Activate, so the activation block isn't sent.
    OnActivated();
    m_bActive = true;
    return true;
}
