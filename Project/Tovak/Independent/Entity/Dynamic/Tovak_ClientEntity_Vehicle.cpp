#include "Entity/Dynamic/Tovak_ClientEntity_Vehicle.h"

bool Tovak_ClientEntity_Vehicle::LineCheckSeat( int, const Mireo_LOS_InputData&, Mireo_LOS_OutputData& ) const
{
    return MIREO_PENDING( "a ray against a passenger" );
}
