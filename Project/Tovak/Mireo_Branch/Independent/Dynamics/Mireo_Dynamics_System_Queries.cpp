// The collision questions that the rest of the program asks.

#include "Dynamics/Mireo_Dynamics_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LOS.h"
#include "Core/Mireo_Timers.h"

namespace
{
constexpr float QUERY_RAISE_STEP = 0.1f;
constexpr float QUERY_RAISE_ROUNDING = 1e-4f; // so that a height of 0.3 includes the third step

constexpr int QUERY_PUSH_TRIES = 8;
constexpr float QUERY_PUSH_OVERSHOOT = 1.2f;
constexpr float QUERY_PUSH_LEAST_LIFT = 0.01f; // off the ground, which the body would otherwise be pushed into
constexpr float QUERY_PUSH_LONGEST = 0.45f;

// The first two are fractions of a pass.
constexpr float QUERY_POINT_STOP_SHORT = 0.01f;
constexpr float QUERY_POINT_FAR_ENOUGH = 0.9f;
constexpr float QUERY_POINT_PUSH_OFF = 0.01f; // of its motion into a surface, given back on top
constexpr int QUERY_POINT_PASSES = 2;

constexpr float QUERY_DYNAMIC_HIT_STOP_SHORT = 0.1f; // units of path
constexpr float QUERY_NO_IMPACT = -1.0f;

// The shortest way out through one of the triangles that meet the box, on the side of the obstacle that the box is on.
Mireo_Vector_3 Query_FindPush( const Mireo_AABB& xBox, const Mireo_Vector_3& xObstacleCentre )
{
    Mireo_Vector_3 xPush = {};
    float fLeastDepth = Mireo_Maths::LargeFloat;
    for ( const Mireo_CollisionTriangle& xTriangle : Mireo_Dynamics_System::GetGatheredTriangles() )
    {
        const float fSide = Mireo_Vector_3::DotProduct( xTriangle.m_xNormal, xBox.GetCentre() - xObstacleCentre );
        if ( fSide == 0.0f || !Mireo_Dynamics_System::TriangleMeetsBox( xTriangle, xBox ) )
            continue;

        const float fOutwards = std::copysign( 1.0f, fSide );
        float fDepth = -Mireo_Maths::LargeFloat;
        for ( int iCorner = 0; iCorner < 8; ++iCorner )
            fDepth = std::max( fDepth, -fOutwards * xTriangle.GetDistanceInFront( xBox.GetCorner( iCorner ) ) );
        if ( fDepth < fLeastDepth )
        {
            fLeastDepth = fDepth;
            xPush = xTriangle.m_xNormal * ( fOutwards * fDepth * QUERY_PUSH_OVERSHOOT );
        }
    }
    xPush.y = std::min( xPush.y, -QUERY_PUSH_LEAST_LIFT );
    return xPush;
}

// The first of the level's triangles that faces a point on its way, and the fraction of the way that lies before it.
const Mireo_CollisionTriangle* Query_TracePoint( const Mireo_Vector_3& xPoint, const Mireo_Vector_3& xWay, float& fFraction )
{
    Mireo_AABB xPath = Mireo_AABB::FromMinMax( xPoint, xPoint );
    xPath.AddPoint( xPoint + xWay );
    Mireo_Dynamics_System::GetLevelTrianglesInBox( xPath );

    // A unit direction: the triangle test takes a very short one for parallel.
    Mireo_Vector_3 xDirection = xWay;
    const float fLength = xDirection.Normalise();
    float fNearest = fLength;
    const Mireo_CollisionTriangle* pxHit = nullptr;
    for ( const Mireo_CollisionTriangle& xTriangle : Mireo_Dynamics_System::GetGatheredTriangles() )
    {
        if ( Mireo_Vector_3::DotProduct( xTriangle.m_xNormal, xDirection ) >= 0.0f )
            continue;

        const auto& [xA, xB, xC] = xTriangle.m_axVertex;
        const float fDistance = Mireo_LOS::IntersectRayTriangle( xPoint, xDirection, xA, xB, xC );
        if ( fDistance >= 0.0f && fDistance < fNearest )
        {
            fNearest = fDistance;
            pxHit = &xTriangle;
        }
    }
    fFraction = pxHit ? fNearest / fLength : 1.0f;
    return pxHit;
}

// Against the motion, on the axis along which the boxes lie furthest apart.
Mireo_Vector_3 Query_GetImpactNormal( const Mireo_AABB& xMoving, const Mireo_AABB& xOther, const Mireo_Vector_3& xMotion )
{
    const auto fnGetGap = [&]( int iAxis ) {
        return std::max( xOther.GetMin()[iAxis] - xMoving.GetMax()[iAxis], xMoving.GetMin()[iAxis] - xOther.GetMax()[iAxis] );
    };
    const int iAxis = std::ranges::max( { 0, 1, 2 }, {}, fnGetGap );
    Mireo_Vector_3 xNormal = {};
    xNormal[iAxis] = xMotion[iAxis] > 0.0f ? -1.0f : 1.0f;
    return xNormal;
}
}

bool Mireo_Dynamics_System::CanPlaceCollisionObjectAt( const Mireo_Vector_3& xPosition, const Mireo_Collision_Object& xShape,
                                                       int iIgnoreId )
{
    return CanPlaceDynamicObjectAt( MakeProbe( xPosition, xShape, iIgnoreId ), xPosition, xShape );
}

bool Mireo_Dynamics_System::CanPlaceDynamicObjectAt( const Mireo_Dynamic_Object& xDynamic, const Mireo_Vector_3& xPosition,
                                                     const Mireo_Collision_Object& xShape )
{
    if ( !MIREO_VERIFY( xDynamic.GetType() == MIREO_DYNAMIC_BLOCK_DYNAMIC,
                        "CanPlaceDynamicObjectAt called with non-dynamic object" ) )
        return false;

    Body xProbe = static_cast<const Body&>( xDynamic );
    xProbe.SetPosition( xPosition );
    xProbe.SetCollisionObject( &xShape );
    return !OverlapsBody( xProbe, xProbe.GetWorldBox() ) && !MeetsObstacles( xProbe );
}

bool Mireo_Dynamics_System::GetCollisionsAt( const Mireo_Vector_3& xPosition, const Mireo_Collision_Object& xShape,
                                             bool bSkipFlaggedPolys, Mireo_Dynamics_CollisionInfo* pxInfo )
{
    Body xProbe = MakeProbe( xPosition, xShape );
    xProbe.m_bSkipFlaggedPolys = bSkipFlaggedPolys;
    s_pxCurrentObject = &xProbe;
    GatherFixedTrianglesAt( xProbe );
    s_pxCurrentObject = nullptr;
    return !( pxInfo ? CollectTrianglesInBox( xProbe.GetWorldBox(), *pxInfo ) : AnyTriangleInBox( xProbe.GetWorldBox() ) );
}

bool Mireo_Dynamics_System::RaiseToFreePlace( Mireo_Vector_3& xPosition, float fHeight, const Mireo_Collision_Object& xShape )
{
    const Body xProbe = MakeProbe( xPosition, xShape );
    s_xQueryBox = xProbe.GetWorldBox();
    s_xQueryBox.MinY -= fHeight;
    EmptyObjectLists();
    FillStaticList( xProbe );

    for ( int iStep = 0; fHeight >= 0.0f && iStep * QUERY_RAISE_STEP <= fHeight + QUERY_RAISE_ROUNDING; ++iStep )
    {
        const Mireo_Vector_3 xRaised = xPosition - Mireo_Vector_3{ 0.0f, iStep * QUERY_RAISE_STEP, 0.0f };
        s_xQueryBox = xProbe.GetWorldBoxAt( xRaised );
        GatherFixedTriangles();
        if ( !AnyTriangleInBox( s_xQueryBox ) )
        {
            xPosition = xRaised;
            return true;
        }
    }
    return false;
}

bool Mireo_Dynamics_System::PushObjectOutOf( Mireo_Dynamic_Object& xBody, const Mireo_Dynamic_Object& xObstacle,
                                             Mireo_Vector_3& xPush )
{
    xPush = {};
    if ( !ObjectIntersectsBox( xBody.GetWorldBox(), xObstacle ) ) // leaves the obstacle's triangles gathered
        return true;

    Mireo_Vector_3 xTotal = {};
    Mireo_AABB xBox = xBody.GetWorldBox();
    for ( int iTry = 0; iTry < QUERY_PUSH_TRIES; ++iTry )
    {
        const Mireo_Vector_3 xStep = Query_FindPush( xBox, xObstacle.GetWorldBox().GetCentre() );
        if ( xStep.Magnitude() > QUERY_PUSH_LONGEST )
            return false;

        xTotal += xStep;
        const Mireo_Vector_3 xPosition = xBody.GetPosition() + xTotal;
        xBox = xBody.GetWorldBoxAt( xPosition );
        if ( xBox.Overlaps( xObstacle.GetWorldBox() ) && AnyTriangleInBox( xBox ) )
            continue;
        if ( !CanPlaceCollisionObjectAt( xPosition, *xBody.GetCollisionObject(), xBody.GetId() ) )
            return false;

        xBody.SetPosition( xPosition );
        xPush = xTotal;
        return true;
    }
    return false;
}

bool Mireo_Dynamics_System::MovePoint( Mireo_Vector_3& xPoint, Mireo_Vector_3& xVelocity, float fSeconds, float fBounce )
{
    Mireo_Vector_3 xWay = xVelocity * fSeconds;
    ZeroUnlessFinite( xWay );

    bool bHit = false;
    for ( int iPass = 0; iPass < QUERY_POINT_PASSES; ++iPass )
    {
        float fFraction;
        const Mireo_CollisionTriangle* pxHit = Query_TracePoint( xPoint, xWay, fFraction );
        if ( !pxHit )
        {
            xPoint += xWay;
            break;
        }

        bHit = true;
        const Mireo_Vector_3& xNormal = pxHit->m_xNormal;
        xVelocity -= xNormal * Mireo_Vector_3::DotProduct( xNormal, xVelocity ) * ( 1.0f + fBounce );
        fFraction = std::max( 0.0f, fFraction - QUERY_POINT_STOP_SHORT );
        xPoint += xWay * fFraction;
        if ( fFraction > QUERY_POINT_FAR_ENOUGH )
            break;
        xWay -= xNormal * Mireo_Vector_3::DotProduct( xNormal, xWay ) * ( 1.0f + QUERY_POINT_PUSH_OFF );
    }
    return bHit;
}

bool Mireo_Dynamics_System::MovePointWithBounce( Mireo_Vector_3& xPoint, Mireo_Vector_3& xVelocity, float fSeconds,
                                                 float fBounce )
{
    return MovePoint( xPoint, xVelocity, fSeconds == USE_FRAME_TIME ? Mireo_Timers::GetGameFrameTime() : fSeconds,
                      fBounce + QUERY_POINT_PUSH_OFF );
}

bool Mireo_Dynamics_System::MovePointThisFrame( Mireo_Vector_3& xPoint, Mireo_Vector_3& xVelocity, float fBounce )
{
    return MovePoint( xPoint, xVelocity, Mireo_Timers::GetGameFrameTime(), fBounce );
}

// Solves fLevelDrop * tan^2 - fDistance * tan + fLevelDrop - fDrop = 0. The tests are written so that "not a number" fails.
bool Mireo_Dynamics_System::GetLaunchElevation( float& fElevation, float fDistance, float fDrop, float fSpeed )
{
    const float fLevelDrop = s_fGravity * fDistance * fDistance / ( 2.0f * fSpeed * fSpeed ); // of a level throw, on that way
    const float fDiscriminant = fDistance * fDistance - 4.0f * fLevelDrop * ( fLevelDrop - fDrop );
    if ( !( fLevelDrop > 0.0f && fDiscriminant >= 0.0f ) )
        return false;

    fElevation = std::atan( ( fDistance - std::sqrt( fDiscriminant ) ) / ( 2.0f * fLevelDrop ) );
    MIREO_ASSERT( fElevation > -Mireo_Maths::Deg90 && fElevation < Mireo_Maths::Deg90, "Invalid angle" );
    return true;
}

float Mireo_Dynamics_System::SweptBoxTimeOfImpact( const Mireo_AABB& xMoving, const Mireo_AABB& xOther,
                                                   const Mireo_Vector_3& xVelocity, float fMaxTime )
{
    if ( xMoving.Overlaps( xOther ) )
        return Mireo_Vector_3::DotProduct( xVelocity, xOther.GetCentre() - xMoving.GetCentre() ) > 0.0f ? 0.0f : QUERY_NO_IMPACT;

    float fEntry = 0.0f;
    float fExit = fMaxTime;
    for ( int iAxis = 0; iAxis < 3; ++iAxis )
    {
        // The boxes overlap on this axis while the way covered lies between the two.
        const float fLeast = xOther.GetMin()[iAxis] - xMoving.GetMax()[iAxis];
        const float fMost = xOther.GetMax()[iAxis] - xMoving.GetMin()[iAxis];
        const float fSpeed = xVelocity[iAxis];
        if ( fSpeed != 0.0f )
        {
            fEntry = std::max( fEntry, std::min( fLeast / fSpeed, fMost / fSpeed ) );
            fExit = std::min( fExit, std::max( fLeast / fSpeed, fMost / fSpeed ) );
        }
        else if ( fLeast > 0.0f || fMost < 0.0f )
        {
            return QUERY_NO_IMPACT;
        }
    }
    return fEntry <= fExit ? fEntry : QUERY_NO_IMPACT;
}

bool Mireo_Dynamics_System::FindFirstDynamicHit( const Mireo_Dynamic_Object& xDynamic, float& fTime, Mireo_Vector_3& xNormal )
{
    const Mireo_Vector_3& xWay = xDynamic.GetDisplacement();
    const Mireo_Dynamic_Object* pxFirst = nullptr;
    float fFirst = Mireo_Maths::LargeFloat;
    ForEachDynamic( xDynamic, [&]( const Mireo_Dynamic_Object& xOther ) {
        const float fImpact = SweptBoxTimeOfImpact( xDynamic.GetWorldBox(), xOther.GetWorldBox(), xWay, 1.0f );
        if ( fImpact >= 0.0f && fImpact < fFirst )
        {
            fFirst = fImpact;
            pxFirst = &xOther;
        }
        return true;
    } );
    if ( !pxFirst )
        return false;

    fFirst = std::max( 0.0f, fFirst - QUERY_DYNAMIC_HIT_STOP_SHORT / xWay.Magnitude() );
    if ( fFirst >= fTime )
        return false;

    fTime = fFirst;
    xNormal = Query_GetImpactNormal( xDynamic.GetWorldBox(), pxFirst->GetWorldBox(), xWay );
    return true;
}

bool Mireo_Dynamics_System::OverlapsMover( const Mireo_Dynamic_Object& xBlock, const Mireo_AABB& xBox )
{
    return !ForEachMover( xBlock, [&]( const Mireo_Dynamic_Object& xOther ) { return !xOther.GetWorldBox().Overlaps( xBox ); } );
}

bool Mireo_Dynamics_System::OverlapsBody( const Mireo_Dynamic_Object& xBlock, const Mireo_AABB& xBox )
{
    return !ForEachDynamic( xBlock,
                            [&]( const Mireo_Dynamic_Object& xOther ) { return !xOther.GetWorldBox().Overlaps( xBox ); } );
}

// Anything but dynamic blocks.
bool Mireo_Dynamics_System::MeetsObstacles( const Body& xProbe )
{
    if ( OverlapsMover( xProbe, xProbe.GetWorldBox() ) )
        return true;

    GatherFixedTrianglesAt( xProbe );
    GatherMoverTriangles();
    return AnyTriangleInBox( xProbe.GetWorldBox() );
}

void Mireo_Dynamics_System::GatherFixedTrianglesAt( const Body& xProbe )
{
    s_xQueryBox = xProbe.GetWorldBox();
    FillStaticList( xProbe );
    FillExternalList( xProbe );
    GatherFixedTriangles();
    EmptyObjectLists();
}
