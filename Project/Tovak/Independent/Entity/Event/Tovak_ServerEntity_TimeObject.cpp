/*
 * Adds up the game's frame time and sends the block of each step that has come due, once. When all
 * are sent, the object switches itself off and reports that it has triggered. The elapsed time and
 * the sent marks stand in the record, so a loaded time line goes on where it was.
 */
#include "Entity/Event/Tovak_ServerEntity_TimeObject.h"

#include "Core/Mireo_Timers.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Network/Mireo_Message.h"

#include <utility>

void Tovak_ServerEntity_TimeObject::Step::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_fTime, m_usBlockID );
    xRecord.FieldAs<uint16_t>( m_bSent );
}

Tovak_ServerEntity_TimeObject::Tovak_ServerEntity_TimeObject( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_Trigger( bActive )
{
    m_usClassification = TovakEntityClass_TimeObject;
}

void Tovak_ServerEntity_TimeObject::Fields( Mireo_RecordCursor& xRecord )
{
    Mireo_ServerEntity_Trigger::Fields( xRecord );
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    const uint32_t uSteps = xRecord.Count( m_axSteps.size(), 1 );
    xRecord.Field( m_fElapsed );
    xRecord.Array( m_axSteps, uSteps );
}

bool Tovak_ServerEntity_TimeObject::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !pxMessage || pxMessage->GetMsgID() != MIREO_MSG_RESET_TRIGGER )
        return Mireo_ServerEntity_Trigger::HandleMessage( pxMessage );

    m_bActive = true;
    // Setting m_bActive directly rewinds nothing, so the reset must do it here.
    OnActivated();
    return true;
}

void Tovak_ServerEntity_TimeObject::OnActivated()
{
    m_fElapsed = 0.0f;
    for ( Step& xStep : m_axSteps )
        xStep.m_bSent = false;
}

// A block may stop the time line, or start it again.
bool Tovak_ServerEntity_TimeObject::IsTriggered()
{
    m_fElapsed += Mireo_Timers::GetGameFrameTime();
    for ( Step& xStep : m_axSteps )
    {
        // The step is marked before its block goes out: if the block restarts the time line,
        // OnActivated clears the mark, and marking afterwards would lose the step. m_bActive is
        // asked again for each step, so a block that stops the line also holds back later steps
        // due in this frame.
        if ( m_bActive && xStep.m_fTime <= m_fElapsed && !std::exchange( xStep.m_bSent, true ) )
            SendBlock( xStep.m_usBlockID );
    }
    // Without steps this is true in the first call. If the last block has switched the object off,
    // the exchange gives false and nothing is triggered.
    return std::ranges::all_of( m_axSteps, &Step::m_bSent ) && std::exchange( m_bActive, false );
}
