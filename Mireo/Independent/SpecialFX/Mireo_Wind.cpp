/*
 * Converts the wind of the level's sources, in miles an hour, to metres a second or to a strength.
 */
#include "SpecialFX/Mireo_Wind.h"

#include "Entity/Object/Mireo_ClientEntity_WindSource.h"

namespace
{
// The sources speak in miles an hour.
constexpr float WIND_METRES_A_SECOND = 0.44704f;
constexpr float WIND_FULL_STRENGTH = 100.0f;
}

Mireo_Vector_3 Mireo_Wind::GetLocalWindSpeed( const Mireo_Vector_3& xPoint )
{
    return Mireo_ClientEntity_WindSource::GetTotalWind( xPoint ) * WIND_METRES_A_SECOND;
}

Mireo_Vector_3 Mireo_Wind::GetGlobalWindSpeed()
{
    return Mireo_ClientEntity_DirectionalWindSource::GetDirectionalWind() * WIND_METRES_A_SECOND;
}

Mireo_Vector_3 Mireo_Wind::GetLocalWindStrength( const Mireo_Vector_3& xPoint )
{
    const Mireo_Vector_3 xWind = Mireo_ClientEntity_WindSource::GetTotalWind( xPoint );
    // Keeps the direction: 50 miles an hour gives 0.5, and from 100 upwards the length is 1. The
    // divisor is at least 100, so calm air is no special case.
    return xWind / std::max( xWind.Magnitude(), WIND_FULL_STRENGTH );
}
