/*
 * Counts triggers down and lets one through to the base class only when m_iCountLeft has got to 0
 * or below. OnTriggered takes one off and then asks IsTriggered, which also switches the entity
 * off when the count is used up. A reset message puts back both the count and the active state.
 */
#include "Entity/Event/Mireo_ServerEntity_CountedTrigger.h"

#include "Core/Mireo_Assert.h"
#include "Network/Mireo_Message.h"

#include <limits>

namespace
{
constexpr uint32_t COUNTEDTRIGGER_VERSION = 1; // 0 has no count left
}

Mireo_ServerEntity_CountedTrigger::Mireo_ServerEntity_CountedTrigger( uint32_t uGuid, bool bActive, int iCount )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_Trigger( bActive ), m_iCount( iCount ), m_iCountLeft( iCount )
{
    m_usClassification = MireoEntityClass_CountedTrigger;
}

void Mireo_ServerEntity_CountedTrigger::Fields( Mireo_RecordCursor& xRecord )
{
    Mireo_ServerEntity_Trigger::Fields( xRecord );

    const uint32_t uVersion = xRecord.Version( COUNTEDTRIGGER_VERSION );
    MIREO_ASSERT( uVersion <= COUNTEDTRIGGER_VERSION, "unknown counted trigger version number" );
    xRecord.Field( m_iCount );
    if ( uVersion == 0 )
        m_iCountLeft = m_iCount;
    else
        xRecord.Field( m_iCountLeft );
}

bool Mireo_ServerEntity_CountedTrigger::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !pxMessage || pxMessage->GetMsgID() != MIREO_MSG_RESET_TRIGGER )
        return Mireo_ServerEntity_Trigger::HandleMessage( pxMessage );

    m_iCountLeft = m_iCount;
    m_bActive = true;
    return true;
}

void Mireo_ServerEntity_CountedTrigger::OnTriggered()
{
    if ( m_iCountLeft > std::numeric_limits<int>::min() ) // a record may hold any number
        --m_iCountLeft;
    // With a count of 3 the first two triggers leave 2 and 1 and stop here; the third leaves 0 and
    // goes on.
    if ( IsTriggered() )
        Mireo_ServerEntity_Trigger::OnTriggered();
}

bool Mireo_ServerEntity_CountedTrigger::IsTriggered()
{
    // Asking has an effect: a true answer also clears m_bActive.
    if ( m_iCountLeft > 0 )
        return false;

    m_bActive = false;
    return true;
}
