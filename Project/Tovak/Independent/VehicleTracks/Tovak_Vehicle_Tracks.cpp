#include "VehicleTracks/Tovak_Vehicle_Tracks.h"

#include "Core/Mireo_Assert.h"

bool Tovak_Vehicle_Tracks::AllocateTrackData( int )
{
    return MIREO_PENDING( "make room for the nodes" );
}

int Tovak_Vehicle_Tracks::AddNode( const Mireo_Vector_3&, uint32_t, uint32_t )
{
    return MIREO_PENDING( "add a node" );
}

void Tovak_Vehicle_Tracks::AddNodeConnection( int, int )
{
    MIREO_PENDING( "connect two nodes" );
}

void Tovak_Vehicle_Tracks::CreateNetworks()
{
    MIREO_PENDING( "number the groups of nodes" );
}

void Tovak_Vehicle_Tracks::FreeTrackData()
{
    MIREO_PENDING( "free the nodes and their connections" );
}
