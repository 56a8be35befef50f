#include "Entity/Dynamic/Tovak_ServerEntity_Vehicle.h"

Tovak_ServerEntity_Vehicle::~Tovak_ServerEntity_Vehicle() = default;

void Tovak_ServerEntity_Vehicle::SetBurning()
{
    MIREO_PENDING( "set the vehicle burning" );
}

Tovak_Vehicle_Type Tovak_ServerEntity_Vehicle::GetVehicleType() const
{
    return MIREO_PENDING( "the vehicle's type" );
}

uint32_t Tovak_ServerEntity_Vehicle::GetSeatOccupant( int ) const
{
    MIREO_PENDING( "who sits in a seat" );
    return MIREO_GUID_UNREGISTERED;
}
