#include "Network/Mireo_NetworkedObject.h"

#include "Entity/Mireo_Entity_System.h"
#include "Network/Mireo_Network.h"

Mireo_NetworkedObject::Mireo_NetworkedObject() : Mireo_Entity( Mireo_Network::AddPlayer( MIREO_LOCAL_MACHINE ) )
{
    Mireo_Entity_System::AddEntity( Mireo_Entity_System::s_xNetworkedObjects, this );
    if ( Mireo_Message* const pxMessage = Mireo_Network::CreateMessage( MIREO_MSG_PLAYER_CREATED, GetGuid() ) )
    {
        pxMessage->m_uTo = MIREO_DEST_SERVER;
        pxMessage->m_bReliable = true; // it is said only once, and the server counts its players by it
        Mireo_Network::SendMessage( pxMessage );
    }
}

Mireo_NetworkedObject::~Mireo_NetworkedObject()
{
    Mireo_Entity_System::RemoveEntity( Mireo_Entity_System::s_xNetworkedObjects, this );
}
