#include "Entity/Event/Mireo_ServerEntity_Activatable.h"

#include "Core/Mireo_Assert.h"
#include "Entity/Mireo_StaticMessage_System.h"
#include "Network/Mireo_Message.h"

#include <utility>

namespace
{
constexpr uint32_t MIREO_SERVERENTITY_ACTIVATABLE_VERSION_NUMBER = 2;
constexpr uint32_t ACTIVATABLE_VERSION_WITHOUT_HEADER = 1; // that word is already the version of the derived class
}

Mireo_ServerEntity_Activatable::Mireo_ServerEntity_Activatable( bool bActive ) : m_bActive( bActive )
{
    RemoveFromUpdateList();
}

Mireo_ServerEntity_Activatable::~Mireo_ServerEntity_Activatable() = default;

void Mireo_ServerEntity_Activatable::Fields( Mireo_RecordCursor& xRecord )
{
    if ( xRecord.IsReading() && xRecord.Peek<uint32_t>() == ACTIVATABLE_VERSION_WITHOUT_HEADER )
    {
        m_bActive = true; // a level of that age has no message that would switch it on
        return;
    }

    const uint32_t uVersion = xRecord.Version( MIREO_SERVERENTITY_ACTIVATABLE_VERSION_NUMBER );
    MIREO_ASSERT( uVersion == MIREO_SERVERENTITY_ACTIVATABLE_VERSION_NUMBER || xRecord.HasFailed(),
                  "iVersion == MIREO_SERVERENTITY_ACTIVATABLE_VERSION_NUMBER" );
    xRecord.Flag( m_bActive );
}

bool Mireo_ServerEntity_Activatable::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( IsMarkedForDeletion() )
        return true;
    if ( !pxMessage )
        return false;

    switch ( pxMessage->GetMsgID() )
    {
    case MIREO_MSG_DESTRUCT:
        OnDestruct();
        m_bActive = false;
        return true;
    case MIREO_MSG_ACTIVATE:
        if ( !std::exchange( m_bActive, true ) )
            Activate();
        return true;
    case MIREO_MSG_DEACTIVATE:
        if ( std::exchange( m_bActive, false ) )
            Deactivate();
        return true;
    case MIREO_MSG_TRIGGERED:
        if ( m_bActive )
            OnTriggered();
        return true;
    case MIREO_MSG_UNTRIGGERED:
        if ( m_bActive )
            OnUntriggered();
        return true;
    default: MIREO_FAIL( "Unhandled message!" ); return false;
    }
}

void Mireo_ServerEntity_Activatable::OnDestruct()
{
    MarkForDeletion();
    m_bActive = false;
}

void Mireo_ServerEntity_Activatable::SendBlock( uint16_t usBlockID ) const
{
    if ( usBlockID != MIREO_STATICMESSAGE_EMPTYBLOCK )
        Mireo_StaticMessage_System::SendBlock( usBlockID, GetGuid() );
}
