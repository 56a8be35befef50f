#include "Network/Mireo_NetMsg_System.h"

#include "Core/Mireo_Assert.h"

void Mireo_NetMsg_System::Initialise()
{
    MIREO_PENDING( "set up the update package" );
}

void Mireo_NetMsg_System::Shutdown()
{
    MIREO_PENDING( "forget the update package and its types" );
}

void Mireo_NetMsg_System::BeginPackage()
{
    MIREO_PENDING( "open the update package" );
}

bool Mireo_NetMsg_System::AddUpdateMessage( const Mireo_Message* )
{
    return MIREO_PENDING( "put the changed fields into the update package" );
}

void Mireo_NetMsg_System::SendPackage()
{
    MIREO_PENDING( "send the update package" );
}

void Mireo_NetMsg_System::ProcessPacketOnClient( std::span<const uint8_t>, float )
{
    MIREO_PENDING( "apply an update package" );
}

void Mireo_NetMsg_System::RemoveEntity( uint32_t )
{
    MIREO_PENDING( "drop the replication records of an entity" );
}

void Mireo_NetMsg_System::SetPlayerEntityClassForProject( uint16_t /*usClassification*/ )
{
    MIREO_PENDING( "remember which entities are players" );
}
