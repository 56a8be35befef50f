/*
 * Sends one change of AI settings to every listed soldier that can still be found when the event
 * fires. Both the change and the list come from the level record.
 */
#include "Entity/Event/Tovak_ServerEntity_Event_Angrifier.h"

#include "Entity/Dynamic/Tovak_ServerEntity_Actor.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"

Tovak_ServerEntity_Event_Angrifier::Tovak_ServerEntity_Event_Angrifier( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_Event( bActive )
{
    m_usClassification = TovakEntityClass_Angrifier;
}

void Tovak_ServerEntity_Event_Angrifier::Fields( Mireo_RecordCursor& xRecord )
{
    Tovak_ServerEntity_Event::Fields( xRecord );
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    // The count stands before the change and the guids after it, so these three reads must keep
    // their order.
    const uint32_t uActors = xRecord.Count( m_auActorGuids.size(), sizeof( uint32_t ) );
    xRecord.Field( m_xChange );
    xRecord.Array( m_auActorGuids, uActors );
}

bool Tovak_ServerEntity_Event_Angrifier::Fire()
{
    for ( const uint32_t uActor : m_auActorGuids )
    {
        // A guid that finds no actor is passed over, and the others still get the change.
        if ( Tovak_ServerEntity_Actor::FindByGuid( uActor ) )
            SendMessage( Mireo_Network::CreateMessage( TOVAK_MSG_MODIFY_AI, m_xChange ), uActor );
    }
    return true;
}
