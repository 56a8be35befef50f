/*
 * Draws a random time, counts it down by the game's frame time and fires when nothing is left.
 * m_bRunning tells whether a time is drawn; activation, a reset and firing clear it, so that the
 * next IsTriggered draws again.
 */
#include "Entity/Event/Tovak_ServerEntity_RandomTrigger.h"

#include "Core/Mireo_Timers.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Network/Mireo_Message.h"

#include <utility>

Tovak_ServerEntity_RandomTrigger::Tovak_ServerEntity_RandomTrigger( uint32_t uGuid, bool bRepeats, bool bActive )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_Trigger( bActive )
{
    // bRepeats is kept nowhere else: IsTriggered reads it back from the classification.
    m_usClassification = bRepeats ? TovakEntityClass_SecondRandomTrigger : TovakEntityClass_RandomTrigger;
}

void Tovak_ServerEntity_RandomTrigger::Fields( Mireo_RecordCursor& xRecord )
{
    Mireo_ServerEntity_Trigger::Fields( xRecord );
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    Tovak_NonNegativeField( xRecord, m_fMinSeconds );
    // The minimum must be read first, for it is the lower limit here.
    Tovak_CheckedField( xRecord, m_fMaxSeconds, m_fMinSeconds, Mireo_Maths::LargeFloat );
    xRecord.Field( m_fSecondsLeft );
    Tovak_FlagWord( xRecord, { &m_bRunning } );
}

bool Tovak_ServerEntity_RandomTrigger::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !pxMessage || pxMessage->GetMsgID() != MIREO_MSG_RESET_TRIGGER )
        return Mireo_ServerEntity_Trigger::HandleMessage( pxMessage );

    m_bRunning = false;
    m_bActive = true;
    return true;
}

bool Tovak_ServerEntity_RandomTrigger::IsTriggered()
{
    // Only the first call after a start draws. This frame's time is taken off at once, so a drawn
    // 0 fires in the same call.
    if ( !std::exchange( m_bRunning, true ) )
        m_fSecondsLeft = Mireo_Maths::RandomFloatInRange( m_fMinSeconds, m_fMaxSeconds );

    m_fSecondsLeft -= Mireo_Timers::GetGameFrameTime();
    if ( m_fSecondsLeft > 0.0f )
        return false;

    m_bRunning = false;
    // A repeating trigger stays active and draws anew in the next call. What the last frame
    // overshot isn't carried over.
    m_bActive = m_usClassification == TovakEntityClass_SecondRandomTrigger;
    return true;
}
