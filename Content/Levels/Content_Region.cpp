/*
 * Turns places of a region into world points and back, finds the corners of its squares, and
 * measures how far a place is from its roads, paving and water.
 */
#include "Levels/Content_Region.h"

static float Region_GetDistance( std::span<const Content_Course> axCourses, Mireo_Vector_2 xPlace )
{
    float fNearest = Mireo_Maths::LargeFloat;
    for ( const auto& [axPlaces, fHalfWidth] : axCourses )
    {
        // Squares are compared, so each course needs a single root. One with fewer than two places
        // stays very far off.
        float fSquared = Mireo_Maths::LargeFloat;
        for ( size_t u = 0; u + 1 < axPlaces.size(); ++u )
        {
            const Mireo_Vector_2 xAlong = axPlaces[u + 1] - axPlaces[u], xOffset = xPlace - axPlaces[u];
            // The share is held to the stretch, so beyond an end the distance is to that end.
            // Successive places must differ, as their squared length divides.
            const float fShare = Content_Saturate( Mireo_Vector_2::DotProduct( xOffset, xAlong ) / xAlong.MagnitudeSquared() );
            fSquared = std::min( fSquared, ( xOffset - xAlong * fShare ).MagnitudeSquared() );
        }
        // Widths differ, so the edges are compared: 5 m from the middle of a road with half-width
        // 3 gives 2, and 1 m gives -2.
        fNearest = std::min( fNearest, std::sqrt( fSquared ) - fHalfWidth );
    }
    return fNearest;
}

Mireo_Vector_3 Content_Region::GetWorldPoint( Mireo_Vector_2 xPlace, float fHeight ) const
{
    // World y grows downwards.
    return m_xOrigin + Mireo_Vector_3{ xPlace.x, -fHeight, xPlace.y };
}

Mireo_Vector_2 Content_Region::GetPlace( const Mireo_Vector_3& xWorldPoint ) const
{
    return { xWorldPoint.x - m_xOrigin.x, xWorldPoint.z - m_xOrigin.z };
}

Mireo_Vector_2 Content_Region::GetSquareCorner( int iSquare ) const
{
    // With 4 squares across, square 6 is in column 2 of row 1.
    return Mireo_Vector_2{ float( iSquare % GetSquaresAcross() ), float( iSquare / GetSquaresAcross() ) } * m_fSquareSize +
           Mireo_Vector_2{ m_xGround.m_fLeft, m_xGround.m_fBottom };
}

float Content_Region::GetDistanceToRoad( Mireo_Vector_2 xPlace ) const
{
    return Region_GetDistance( m_axRoads, xPlace );
}

float Content_Region::GetDistanceToPaving( Mireo_Vector_2 xPlace ) const
{
    float fNearest = Mireo_Maths::LargeFloat;
    for ( const Content_Rectangle& xArea : m_axPavedAreas )
        fNearest = std::min( fNearest, xArea.GetDistance( xPlace ) );
    return fNearest;
}

float Content_Region::GetDistanceToWater( Mireo_Vector_2 xPlace ) const
{
    return Region_GetDistance( m_axWaters, xPlace );
}
