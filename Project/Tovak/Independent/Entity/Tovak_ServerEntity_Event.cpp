#include "Entity/Tovak_ServerEntity_Event.h"

#include "Entity/Tovak_EntityRecord.h"
#include "Network/Mireo_Message.h"

Tovak_ServerEntity_Event::Tovak_ServerEntity_Event( bool bActive ) : Mireo_ServerEntity_Trigger( bActive )
{
    s_xEventList.Add( this );
}

Tovak_ServerEntity_Event::~Tovak_ServerEntity_Event()
{
    s_xEventList.Remove( this );
}

void Tovak_ServerEntity_Event::Fields( Mireo_RecordCursor& xRecord )
{
    Mireo_ServerEntity_Trigger::Fields( xRecord );
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    xRecord.Field( m_xPosition );
    Tovak_FlagWord( xRecord, { &m_bOneShot, &m_bHasFired } );
}

void Tovak_ServerEntity_Event::UpdateAll()
{
    s_xEventList.ForEach( []( Tovak_ServerEntity_Event& xEvent ) {
        if ( !xEvent.IsMarkedForDeletion() && xEvent.WantsUpdate() )
            xEvent.Update();
    } );
}

bool Tovak_ServerEntity_Event::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !pxMessage || pxMessage->GetMsgID() != MIREO_MSG_RESET_TRIGGER )
        return Mireo_ServerEntity_Trigger::HandleMessage( pxMessage );

    m_bHasFired = false;
    m_bActive = true;
    OnActivated(); // activating it could not do that any more: it is active
    return true;
}

// The block comes last: its receivers see the finished state, and a chain that leads back here finds a one-shot event spent.
void Tovak_ServerEntity_Event::OnTriggered()
{
    if ( !Fire() )
        return;

    m_bHasFired = true;
    if ( m_bOneShot )
        m_bActive = false;
    Mireo_ServerEntity_Trigger::OnTriggered();
}
