/*
 * Passes the wind records through a record cursor field by field, and works out the wind a source
 * gives at a point. That is zero when the source is off or the point is out of its reach.
 */
#include "Entity/Object/Mireo_WindRecords.h"

namespace
{
constexpr float POINT_WIND_LEAST_RADIUS_SQUARED = 0.00001f;
}

void Mireo_Message_DirectionalWind::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_fStrength );
    xRecord.Flag( m_bActive );
    xRecord.Field( m_xPosition, m_xDirection );
}

Mireo_Vector_3 Mireo_Message_DirectionalWind::GetWind( const Mireo_Vector_3& ) const
{
    return m_bActive ? m_xDirection * m_fStrength : Mireo_Vector_3{};
}

Mireo_Vector_3 Mireo_Message_WindVolume::GetWind( const Mireo_Vector_3& xPoint ) const
{
    return m_xBox.ContainsPoint( xPoint ) ? m_xWind.GetWind( xPoint ) : Mireo_Vector_3{};
}

void Mireo_Message_PointWind::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_fStrength );
    xRecord.Flag( m_bActive );
    xRecord.Field( m_xCentre, m_fRadius );
}

Mireo_Vector_3 Mireo_Message_PointWind::GetWind( const Mireo_Vector_3& xPoint ) const
{
    const Mireo_Vector_3 xAway = xPoint - m_xCentre;
    // The share falls with the square of the distance: 5 from the centre with radius 10 gives 1 -
    // 25 / 100 = 0.75. The least value keeps a radius of 0 from dividing by zero.
    const float fShare = 1.0f - xAway.MagnitudeSquared() / std::max( m_fRadius * m_fRadius, POINT_WIND_LEAST_RADIUS_SQUARED );
    return m_bActive && fShare > 0.0f ? xAway.Normalised() * ( fShare * m_fStrength ) : Mireo_Vector_3{};
}
