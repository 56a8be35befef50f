// The pass of each frame: first the movers with what they carry, then gravity, rest and friction for every body.

#include "Dynamics/Mireo_Dynamics_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"

namespace
{
constexpr float UPDATE_STEPPER_GRAVITY = 2.0f;      // times gravity: people who fall at the true rate seem to float
constexpr float UPDATE_FRICTION = 4.0f;             // times gravity: how fast a free body slows down on flat ground
constexpr float UPDATE_REST_DRIVE_SQUARED = 0.01f;  // slower than this is standing still
constexpr float UPDATE_REST_RISING_SPEED = -0.001f; // a body that rises faster is leaving the ground
constexpr float UPDATE_REST_REACH = 0.03f;          // how far below a resting body its support may be
constexpr float UPDATE_MOVER_RIDER_REACH = 0.1f;    // what is this near above a sinking mover rides down with it
constexpr float UPDATE_MOVER_RIDER_CLEARANCE = 0.001f;
constexpr float UPDATE_MOVER_RIDER_DEPTH = 0.5f;      // who stands lower beside a rising mover's top is not on it

bool Update_IsSteeperThan45Degrees( const Mireo_Vector_3& xDirection )
{
    return xDirection.y * xDirection.y > xDirection.Horizontal().MagnitudeSquared();
}

// Keeps a walker on his slope, and from walking up one that is too steep.
void Update_ApplyGravityOnSlope( Mireo_DynamicBlock_Dynamic& xBody, float fGain )
{
    const Mireo_Vector_3& xNormal = xBody.m_xContactNormal;
    if ( xNormal.y > 0.0f || xNormal.Horizontal().MagnitudeSquared() > xNormal.y * xNormal.y )
    {
        xBody.m_xVelocity.y += UPDATE_STEPPER_GRAVITY * fGain;
        return;
    }

    const float fVelocityOff = Mireo_Vector_3::DotProduct( xNormal, xBody.m_xVelocity );
    const float fDriveOff = Mireo_Vector_3::DotProduct( xNormal, xBody.m_xDriveVelocity );
    const Mireo_Vector_3 xVelocityAlong = xBody.m_xVelocity - xNormal * fVelocityOff;
    const Mireo_Vector_3 xDriveAlong = xBody.m_xDriveVelocity - xNormal * fDriveOff;
    const Mireo_Vector_3 xAlong = xVelocityAlong + xDriveAlong;
    if ( xAlong.y > 0.0f )
    {
        xBody.m_xVelocity.y += fGain;
    }
    else if ( Update_IsSteeperThan45Degrees( xAlong ) )
    {
        xBody.m_xDriveVelocity = xBody.m_xVelocity = {};
    }
    else
    {
        if ( fVelocityOff < 0.0f )
            xBody.m_xVelocity = xVelocityAlong;
        else
            xBody.m_xVelocity.y += UPDATE_STEPPER_GRAVITY * fGain;
        if ( fDriveOff < 0.0f )
            xBody.m_xDriveVelocity = xDriveAlong;
    }
}

// fGain is the speed that gravity adds in this frame.
void Update_ApplyGravity( Mireo_DynamicBlock_Dynamic& xBody, float fGain )
{
    if ( xBody.m_bSteppingUp )
        return;

    if ( xBody.m_bWalker && ( xBody.m_bOnGround || xBody.m_bOnFlatGround ) )
        Update_ApplyGravityOnSlope( xBody, fGain );
    else
        xBody.m_xVelocity.y += xBody.m_bCanStep ? UPDATE_STEPPER_GRAVITY * fGain : fGain;
}

void Update_ApplyFriction( Mireo_DynamicBlock_Dynamic& xBody, float fLoss )
{
    const float fSpeed = xBody.m_xVelocity.Horizontal().Magnitude();
    const float fKept = fLoss < fSpeed ? ( fSpeed - fLoss ) / fSpeed : 0.0f;
    xBody.m_xVelocity.x *= fKept;
    xBody.m_xVelocity.z *= fKept;
}

// A loose thing does once friction has stopped it. Else each frame's gravity would push it down its slope, the farther the longer
// the frame is.
bool Update_StandsStill( const Mireo_DynamicBlock_Dynamic& xBody )
{
    const bool bHeld = xBody.m_bFreeBody ? xBody.m_bOnFlatGround && xBody.m_xVelocity.Horizontal() == Mireo_Vector_3{}
                                         : xBody.m_bOnGround && !xBody.m_bBlockedByWall;
    return bHeld && xBody.m_xDriveVelocity.Horizontal().MagnitudeSquared() < UPDATE_REST_DRIVE_SQUARED &&
           xBody.m_xVelocity.y > UPDATE_REST_RISING_SPEED;
}
}

void Mireo_Dynamics_System::Update()
{
    BuildStaticObjectTree();
    s_bStaticBlocksClosed |= !s_xStaticTree.IsEmpty();

    UpdateMovers();
    s_xDynamicPool.ForEach( []( Body& xBody ) {
        if ( !xBody.m_bIgnore && !xBody.m_bIsInternetPlayer )
            UpdateDynamicObject( xBody, Mireo_Timers::GetGameFrameTime() );
    } );
    EmptyObjectLists();
}

void Mireo_Dynamics_System::UpdateMovers()
{
    s_xMoverPool.ForEach( []( Mireo_DynamicBlock_Mover& xMover ) {
        if ( !xMover.m_bIgnore && xMover.GetDriveVelocity() != Mireo_Vector_3{} )
            UpdateMover( xMover );
    } );
}

void Mireo_Dynamics_System::UpdateMover( Mireo_DynamicBlock_Mover& xMover )
{
    const Mireo_Vector_3 xTarget = xMover.GetPosition() + xMover.GetDriveVelocity();
    const bool bSinks = xMover.GetDriveVelocity().y > 0.0f;
    Mireo_AABB xSweptBox = xMover.GetWorldBox();
    xSweptBox.Extend( xMover.GetWorldBoxAt( xTarget ) );
    if ( bSinks )
        xSweptBox.MinY -= UPDATE_MOVER_RIDER_REACH;

    const auto fnForEachNear = [&]( auto&& fnVisit ) {
        const auto fnIfNear = [&]( Mireo_Dynamic_Object& xOther ) {
            return !xOther.GetWorldBox().Overlaps( xSweptBox ) || fnVisit( xOther );
        };
        return ForEachDynamic( xMover, fnIfNear ) && ForEachExternal( xMover, fnIfNear );
    };

    // It crushes nothing: as it sinks, whatever is beside or under it stops it; as it slides, whatever it would enter.
    const Mireo_AABB xBox = xMover.GetWorldBox(), xNextBox = xMover.GetWorldBoxAt( xTarget );
    const bool bSlides = xMover.GetDriveVelocity().Horizontal() != Mireo_Vector_3{};
    xMover.m_bCollided = ( bSinks || bSlides ) && !fnForEachNear( [&]( const Mireo_Dynamic_Object& xOther ) {
                             const Mireo_AABB& xOthers = xOther.GetWorldBox();
                             const bool bInItsWay = bSinks || ( xOthers.Overlaps( xNextBox ) && !xOthers.Overlaps( xBox ) );
                             return xOthers.MaxY <= xBox.MinY || !bInItsWay;
                         } );
    if ( xMover.m_bCollided )
        return;

    fnForEachNear( [&]( Mireo_Dynamic_Object& xRider ) {
        CarryBlock( xRider, xMover, xSweptBox );
        return true;
    } );
    xMover.SetPosition( xTarget );
}

// Only up and down.
void Mireo_Dynamics_System::CarryBlock( Mireo_Dynamic_Object& xRider, const Mireo_Dynamic_Object& xMover,
                                        const Mireo_AABB& xSweptBox )
{
    const float fFeetY = xRider.GetWorldBox().MaxY;
    Mireo_Vector_3 xMove = { 0.0f, xMover.GetDriveVelocity().y, 0.0f };
    if ( xMove.y < 0.0f )
    {
        if ( fFeetY > xMover.GetWorldBox().MinY + UPDATE_MOVER_RIDER_DEPTH )
            return;
        xMove.y = xSweptBox.MinY - fFeetY - UPDATE_MOVER_RIDER_CLEARANCE;
    }
    else if ( fFeetY >= xMover.GetWorldBox().MinY )
    {
        return;
    }
    else if ( xRider.GetType() == MIREO_DYNAMIC_BLOCK_DYNAMIC )
    {
        // It stays behind on any floor that the mover sinks through.
        xMove.y -= UPDATE_MOVER_RIDER_CLEARANCE;
        Mireo_AABB xPath = xRider.GetWorldBox();
        xPath.MaxY += xMove.y;
        GetLevelTrianglesInBox( xPath );
        if ( xMove.y == 0.0f || AnyTriangleInBox( xPath ) )
            return;
    }

    xRider.SetPosition( xRider.GetPosition() + xMove );
    xRider.m_bOnGround = true;
}

void Mireo_Dynamics_System::UpdateDynamicObject( Mireo_Dynamic_Object& xDynamic, float fSeconds )
{
    Body* pxBody = AsBody( xDynamic );
    if ( !pxBody || !MIREO_VERIFY( !xDynamic.m_bIgnore, "UpdateDynamicObject passed object to ignore" ) )
        return;

    Body& xBody = *pxBody;
    Update_ApplyGravity( xBody, s_fGravity * fSeconds );
    ZeroUnlessFinite( xBody.m_xVelocity ); // after gravity, for the time may be a peer's too
    ZeroUnlessFinite( xBody.m_xDriveVelocity );

    if ( xBody.m_bFreeBody && xBody.m_bOnFlatGround && s_fGravity > 0.0f )
        Update_ApplyFriction( xBody, UPDATE_FRICTION * s_fGravity * fSeconds );
    if ( Update_StandsStill( xBody ) && IsSupported( xBody ) )
    {
        xBody.m_xDriveVelocity = xBody.m_xVelocity = {};
        return;
    }

    xBody.m_xDisplacement = ( xBody.m_xDriveVelocity + xBody.m_xVelocity ) * fSeconds;
    MoveDynamicObject( xBody );
}

void Mireo_Dynamics_System::UpdateInternetPlayer( Mireo_Dynamic_Object& xDynamic, float fSeconds )
{
    MIREO_ASSERT( xDynamic.m_bIsInternetPlayer, "not an internet player" );
    if ( !xDynamic.m_bIgnore )
        UpdateDynamicObject( xDynamic, fSeconds );
}

// Another body counts only when it lies below: two that touch side by side would hold each other up in the air.
bool Mireo_Dynamics_System::IsSupported( const Body& xBody )
{
    if ( !xBody.GetCollisionObject() )
        return true;

    const Mireo_Vector_3 xLower = xBody.GetPosition() + Mireo_Vector_3{ 0.0f, UPDATE_REST_REACH, 0.0f };
    const Body xProbe = MakeProbe( xLower, *xBody.GetCollisionObject(), xBody.GetId() );
    s_pxCurrentObject = &xBody;
    const bool bOnObstacle = MeetsObstacles( xProbe );
    s_pxCurrentObject = nullptr;

    return bOnObstacle || !ForEachDynamic( xProbe, [&]( const Mireo_Dynamic_Object& xOther ) {
               const Mireo_AABB& xOtherBox = xOther.GetWorldBox();
               return !xOtherBox.Overlaps( xProbe.GetWorldBox() ) ||
                      xOtherBox.MinY < xBody.GetWorldBox().MaxY - UPDATE_REST_REACH;
           } );
}
