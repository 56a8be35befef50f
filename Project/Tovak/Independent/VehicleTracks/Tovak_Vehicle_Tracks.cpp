#include "VehicleTracks/Tovak_Vehicle_Tracks.h"

#include "Core/Mireo_Assert.h"

void Tovak_Vehicle_Tracks::FreeTrackData()
{
    MIREO_PENDING( "free the nodes and their connections" );
}
