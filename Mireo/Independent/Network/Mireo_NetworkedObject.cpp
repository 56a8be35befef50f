#include "Network/Mireo_NetworkedObject.h"

#include "Entity/Mireo_Entity_System.h"
#include "Network/Mireo_Network.h"

Mireo_NetworkedObject::Mireo_NetworkedObject() : Mireo_Entity( Mireo_Network::AddPlayer( MIREO_LOCAL_MACHINE ) )
{
    Mireo_Entity_System::AddEntity( Mireo_Entity_System::s_xNetworkedObjects, this );

    // It is said only once, and the server counts its players by it.
    Mireo_Network::SendReliably( Mireo_Network::CreateMessage( MIREO_MSG_PLAYER_CREATED, GetGuid() ), MIREO_DEST_SERVER,
                                 MIREO_GUID_UNREGISTERED );
}

Mireo_NetworkedObject::~Mireo_NetworkedObject()
{
    Mireo_Entity_System::RemoveEntity( Mireo_Entity_System::s_xNetworkedObjects, this );
}
