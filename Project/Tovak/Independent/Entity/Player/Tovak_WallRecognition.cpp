#include "Entity/Player/Tovak_WallRecognition.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LOS.h"

#include <algorithm>
#include <array>
#include <span>

namespace
{
constexpr float WALL_STRAIGHT_COSINE = 0.95f; // between two edges of one wall
constexpr float WALL_LEAST_LENGTH_SQUARED = 0.001f;
constexpr int WALL_HUGS_A_SIDE = 3;

using Wall_Result = std::optional<Tovak_WallSegment>;

// Keeps the nearest of the segments that it is shown.
struct Wall_Search
{
    void Offer( const Mireo_Vector_3& xStart, const Mireo_Vector_3& xEnd )
    {
        const Mireo_Vector_3 xAlong = ( xEnd - xStart ).Normalised();
        const float fDistance = Mireo_Vector_3::CrossProduct( m_xPoint - xStart, xAlong ).Magnitude();
        if ( xAlong != Mireo_Vector_3{} && ( !m_xNearest || fDistance < m_xNearest->m_fDistance ) )
            m_xNearest = { xStart, xEnd, fDistance };
    }

    // The hits of neighbouring rays: each straight stretch of them is a wall.
    void OfferRun( std::span<const Mireo_Vector_3> axHits )
    {
        if ( axHits.size() == 2 )
            return Offer( axHits[0], axHits[1] );

        Mireo_Vector_3 xMiddles = {}, xDirections = {}, xLastDirection = {};
        int iEdges = 0;
        const auto fnEndStretch = [&] {
            const Mireo_Vector_3 xCentre = xMiddles / static_cast<float>( std::max( iEdges, 1 ) );
            if ( xDirections.MagnitudeSquared() >= WALL_LEAST_LENGTH_SQUARED )
                Offer( xCentre - xDirections, xCentre + xDirections );
            xMiddles = xDirections = {};
            iEdges = 0;
        };
        for ( size_t uHit = 1; uHit < axHits.size(); ++uHit )
        {
            const Mireo_Vector_3 xDirection = ( axHits[uHit] - axHits[uHit - 1] ).Normalised();
            if ( xDirection == Mireo_Vector_3{} )
                continue;
            if ( Mireo_Vector_3::DotProduct( xDirection, xLastDirection ) < WALL_STRAIGHT_COSINE )
                fnEndStretch();
            xMiddles += ( axHits[uHit] + axHits[uHit - 1] ) / 2;
            xDirections += xDirection;
            xLastDirection = xDirection;
            ++iEdges;
        }
        fnEndStretch();
    }

    Mireo_Vector_3 m_xPoint;
    Wall_Result m_xNearest = {};
};
}

Wall_Result Tovak_WallRecognition::RecogniseWall( const Mireo_Vector_3& xPoint, uint32_t uIgnore, float fRayLength, int iRays )
{
    if ( !MIREO_VERIFY( iRays > 0 && iRays <= MAX_RAYS, "can't look for a wall with %d rays", iRays ) )
        return std::nullopt;

    std::array<std::optional<Mireo_Vector_3>, MAX_RAYS> axHits;
    int iLastMiss = -1;
    for ( int iRay = 0; iRay < iRays; ++iRay )
    {
        const float fAngle = iRay * Mireo_Maths::Deg360 / iRays;
        const Mireo_LOS_InputData xRay = { xPoint, { std::cos( fAngle ), 0.0f, std::sin( fAngle ) }, uIgnore, fRayLength };
        if ( const Mireo_LOS_OutputData& xHit = Mireo_LOS::TestStaticLOS( xRay ); xHit.m_bHitWorld )
            axHits[iRay] = xRay.GetPointAt( xHit.m_fDistanceToIntersection );
        else
            iLastMiss = iRay;
    }

    // Once round, from behind a miss, so that no run is cut in two.
    Wall_Search xSearch = { xPoint };
    std::array<Mireo_Vector_3, MAX_RAYS> axRun;
    size_t uRunLength = 0;
    for ( int iStep = 1; iStep <= iRays; ++iStep )
    {
        const std::optional<Mireo_Vector_3>& xHit = axHits[( iLastMiss + iStep ) % iRays];
        if ( xHit )
            axRun[uRunLength++] = *xHit;
        if ( !xHit || iStep == iRays )
            xSearch.OfferRun( std::span( axRun ).first( std::exchange( uRunLength, 0 ) ) );
    }
    return xSearch.m_xNearest;
}

float Tovak_WallRecognition::GetWallAngle( const Mireo_Vector_3& xPoint, const Mireo_Vector_3& xForward,
                                           const Tovak_WallSegment& xWall )
{
    Mireo_Vector_3 xNormal = { xWall.m_xStart.z - xWall.m_xEnd.z, 0.0f, xWall.m_xEnd.x - xWall.m_xStart.x };
    if ( Mireo_Vector_3::DotProduct( xPoint - xWall.m_xStart, xNormal ) < 0.0f )
        xNormal = -xNormal;
    return std::atan2( xNormal.z * xForward.x - xForward.z * xNormal.x, Mireo_Vector_3::DotProduct( xNormal, xForward ) );
}

TovakWallHug Tovak_WallRecognition::GetStandingHug( float fWallAngle )
{
    constexpr float EIGHTH_TURN = Mireo_Maths::Pi / 4;
    if ( fWallAngle < -3 * EIGHTH_TURN || fWallAngle >= 3 * EIGHTH_TURN )
        return TovakWallHug_None;
    return fWallAngle < -EIGHTH_TURN ? TovakWallHug_Left : fWallAngle < EIGHTH_TURN ? TovakWallHug_Behind : TovakWallHug_Right;
}

TovakWallHug Tovak_WallRecognition::GetStandingHug( TovakWallHug eHug )
{
    return eHug == TovakWallHug_None ? eHug : static_cast<TovakWallHug>( eHug - ( eHug - TovakWallHug_Left ) % WALL_HUGS_A_SIDE );
}

TovakWallHug Tovak_WallRecognition::GetMovingHug( TovakWallHug eHug, const Mireo_Vector_3& xVelocity,
                                                  const Mireo_Matrix_3x3& xOrientation )
{
    const bool bForwards = Mireo_Vector_3::DotProduct( xVelocity, xOrientation.GetColumn( 2 ).Horizontal() ) > 0.0f;
    const bool bLeftwards = Mireo_Vector_3::DotProduct( xVelocity, xOrientation.GetColumn( 0 ).Horizontal() ) < 0.0f;
    switch ( GetStandingHug( eHug ) )
    {
    case TovakWallHug_Left: return bForwards ? TovakWallHug_LeftForwards : TovakWallHug_LeftBackwards;
    case TovakWallHug_Right: return bForwards ? TovakWallHug_RightForwards : TovakWallHug_RightBackwards;
    case TovakWallHug_Behind: return bLeftwards ? TovakWallHug_BehindLeftwards : TovakWallHug_BehindRightwards;
    default: return TovakWallHug_None;
    }
}

TovakWallHug Tovak_WallRecognition::GetReversedHug( TovakWallHug eMovingHug )
{
    const int iStanding = GetStandingHug( eMovingHug );
    return static_cast<TovakWallHug>( iStanding + ( WALL_HUGS_A_SIDE - ( eMovingHug - iStanding ) ) % WALL_HUGS_A_SIDE );
}
