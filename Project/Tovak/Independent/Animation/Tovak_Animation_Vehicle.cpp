#include "Animation/Tovak_Animation_Vehicle.h"

#include "Core/Mireo_Assert.h"

void Tovak_Animation_Vehicle::BuildVehicleAnimTables()
{
    MIREO_PENDING( "hash the names of the vehicles' animations" );
}
