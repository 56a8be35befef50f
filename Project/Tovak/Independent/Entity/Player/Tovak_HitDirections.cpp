#include "Entity/Player/Tovak_HitDirections.h"

#include <algorithm>

namespace
{
constexpr float HITS_SAME_DIRECTION_RADIANS = 0.1f;
}

void Tovak_HitDirections::Add( const Mireo_Vector_3& xShotDirection )
{
    const float fHeading = std::atan2( -xShotDirection.x, -xShotDirection.z );
    const auto xSame = std::ranges::find_if( m_axMarkers, [fHeading]( const Marker& xMarker ) {
        return xMarker.IsShown() &&
               std::abs( std::remainder( xMarker.m_fHeading - fHeading, Mireo_Maths::Deg360 ) ) < HITS_SAME_DIRECTION_RADIANS;
    } );
    if ( xSame != m_axMarkers.end() )
        xSame->m_fTimeLeft = MARKER_SECONDS;
    else
        *std::ranges::min_element( m_axMarkers, {}, &Marker::m_fTimeLeft ) = { MARKER_SECONDS, fHeading };
}

void Tovak_HitDirections::Update( float fSeconds )
{
    for ( Marker& xMarker : m_axMarkers )
        xMarker.m_fTimeLeft = std::max( xMarker.m_fTimeLeft - fSeconds, 0.0f );
}
