// Climbing low ledges. A walker rises as fast as he was walking, over as many frames as that takes; other bodies are up at once.

#include "Dynamics/Mireo_Dynamics_System.h"

#include "Core/Mireo_Assert.h"

namespace
{
constexpr float STEP_LOWEST = 0.001f;
constexpr float STEP_HIGHEST = 0.5f;
constexpr float STEP_CLEARANCE = 0.05f;
constexpr float STEP_INSTANT_ADVANCE = 0.1f;
constexpr float STEP_WALKER_ADVANCE = 0.2f;

constexpr float STEP_FACE_NORMAL_Y = 0.5f;        // a face that leans further is a floor or a ceiling
constexpr float STEP_LEAST_APPROACH = 0.01f;      // cosine between the motion and the way into the face
constexpr float STEP_LEAST_SIDE_APPROACH = 0.2f;  // the same for the second try
constexpr float STEP_SIDE_LEAN = 0.5f;            // tangent of that try's angle to the way into the face
constexpr float STEP_LEADING_POINT_WEIGHT = 0.9f; // the rest is the position's: a point just inside the box's front

// Into the ledge, and a little away from the side that the motion leans to: what blocks the straight way is mostly a wall there.
// With a negative lean, to that side.
std::optional<Mireo_Vector_3> Step_GetSidewaysDirection( const Mireo_Vector_3& xStepNormal, const Mireo_Vector_3& xMoveDirection,
                                                         float fSideLean )
{
    const Mireo_Vector_3 xInto = -xStepNormal.Horizontal().Normalised();
    const Mireo_Vector_3 xMotion = xMoveDirection.Horizontal().Normalised();
    if ( Mireo_Vector_3::DotProduct( xInto, xMotion ) < STEP_LEAST_SIDE_APPROACH )
        return std::nullopt;

    // Of unit length and along the edge, or zero for a motion that is square to it.
    const Mireo_Vector_3 xAlongEdge = { xInto.z, 0.0f, -xInto.x };
    const float fLean = Mireo_Vector_3::DotProduct( xAlongEdge, xMotion );
    const float fSide = static_cast<float>( ( fLean > 0.0f ) - ( fLean < 0.0f ) );
    const Mireo_Vector_3 xSideways = ( xInto - xAlongEdge * ( fSide * fSideLean ) ).Normalised();
    if ( Mireo_Vector_3::DotProduct( xSideways, xMotion ) <= 0.0f )
        return std::nullopt;
    return xSideways;
}
}

// After a sweep that met something: true when that was a ledge, and the body is on it or on its way.
bool Mireo_Dynamics_System::TryToClimb( Body& xBody )
{
    const float fRise = xBody.m_bCanStep && !xBody.m_bSteppingUp ? FindHighestLedge( xBody ) : 0.0f;
    if ( fRise == 0.0f )
        return false;

    s_fStepHeight = fRise + STEP_CLEARANCE;
    if ( !xBody.m_bWalker )
        return TryInstantStep( xBody );

    StartStepUp( xBody );
    return xBody.m_bSteppingUp;
}

// How far the top of the highest climbable face that was met lies above the body's feet; 0 without one.
float Mireo_Dynamics_System::FindHighestLedge( Body& xBody )
{
    const Mireo_Vector_3 xFront =
        xBody.GetPosition() * ( 1.0f - STEP_LEADING_POINT_WEIGHT ) + GetLeadingPoint( xBody ) * STEP_LEADING_POINT_WEIGHT;
    const std::span<const Mireo_CollisionTriangle> axMet = GetInterference();
    float fHighest = 0.0f;
    for ( auto pxFace = axMet.rbegin(); pxFace != axMet.rend(); ++pxFace )
    {
        const Mireo_Vector_3& xNormal = pxFace->m_xNormal;
        const bool bFacesMotion = Mireo_Vector_3::DotProduct( s_xMoveDirection.Horizontal(), xNormal ) < -STEP_LEAST_APPROACH;
        const bool bAhead = !xBody.m_bWalker || pxFace->GetDistanceInFront( xFront ) > 0.0f;
        const float fRise = xBody.GetWorldBox().MaxY - pxFace->GetTopY();
        if ( bFacesMotion && bAhead && std::abs( xNormal.y ) < STEP_FACE_NORMAL_Y && fRise > std::max( STEP_LOWEST, fHighest ) &&
             fRise < STEP_HIGHEST )
        {
            fHighest = fRise;
            xBody.m_xStepNormal = xNormal;
            xBody.m_bStepDone = false;
        }
    }
    return fHighest;
}

bool Mireo_Dynamics_System::TryInstantStep( Mireo_DynamicBlock_Dynamic& xBody )
{
    const Mireo_Vector_3 xTarget = GetStepTarget( xBody, s_xMoveDirection * STEP_INSTANT_ADVANCE );
    if ( !IsStepPlaceFree( xBody, xBody.GetWorldBoxAt( xTarget ) ) )
        return false;

    xBody.SetPosition( xTarget );
    return true;
}

void Mireo_Dynamics_System::StartStepUp( Mireo_DynamicBlock_Dynamic& xBody )
{
    const auto fnTryTowards = [&]( const Mireo_Vector_3& xDirection, float fMargin ) {
        const Mireo_Vector_3 xTarget = GetStepTarget( xBody, xDirection * STEP_WALKER_ADVANCE );
        if ( !IsStepPlaceFree( xBody, xBody.GetWorldBoxAt( xTarget ).Grown( fMargin ) ) )
            return false;

        xBody.m_xStepTarget = xTarget;
        xBody.m_bSteppingUp = true;
        return true;
    };
    if ( fnTryTowards( s_xMoveDirection, 2.0f * SMALLEST_MOVE ) )
        return;

    // Who has slid along the wall leans slightly off it.
    for ( const float fSideLean : { STEP_SIDE_LEAN, -STEP_SIDE_LEAN } )
    {
        const auto xSideways = Step_GetSidewaysDirection( xBody.m_xStepNormal, s_xMoveDirection, fSideLean );
        if ( xSideways && fnTryTowards( *xSideways, SMALLEST_MOVE ) )
            return;
    }
}

// Backs off the face, rises, and closes in again: that way the body gets past a lip, and never rubs along the face. It backs off
// square to the face: the way that it came could lead it back under a ceiling's edge.
bool Mireo_Dynamics_System::ContinueStepUp( Mireo_Dynamic_Object& xDynamic )
{
    Body* pxBody = AsBody( xDynamic );
    if ( !pxBody || !MIREO_VERIFY( xDynamic.m_bSteppingUp, "Dynamic Object not stepping up" ) )
        return false;

    Body& xBody = *pxBody;
    const Mireo_Vector_3 xDisplacement = xBody.m_xDisplacement;
    const float fLength = xBody.m_fMoveLength;
    const Mireo_Vector_3 xToTarget = ( xBody.m_xStepTarget - xBody.GetPosition() ).Horizontal();
    if ( fLength == 0.0f || !( Mireo_Vector_3::DotProduct( xDisplacement, xToTarget ) > 0.0f ) )
        return xBody.m_bSteppingUp = false;

    const float fClimbLeft = std::max( 0.0f, xBody.GetPosition().y - xBody.m_xStepTarget.y );
    const float fRise = std::min( { fLength, GetSweepStep( xBody ), fClimbLeft } );
    const float fBackOff = 0.5f * GetSweepStep( xBody );
    const float fDistance = xToTarget.Magnitude();
    const Mireo_Vector_3 xForward = xToTarget.Normalised();

    SweepBy( xBody, xBody.m_xStepNormal.Horizontal().Normalised() * fBackOff );
    const float fBacked = fBackOff - xBody.m_fMoveLength;
    if ( fRise > 0.0f && SweepBy( xBody, { 0.0f, -fRise, 0.0f } ) )
        return xBody.m_bSteppingUp = false;

    float fUsed = fRise;
    if ( fRise < fClimbLeft )
    {
        SweepBy( xBody, xForward * std::min( fDistance, fBackOff + fBacked ) );
    }
    else
    {
        const bool bBlocked = SweepBy( xBody, xToTarget );
        xBody.m_bSteppingUp = false;
        xBody.m_bStepDone = true;
        if ( bBlocked )
        {
            xBody.m_fMoveLength = 0.0f;
            return false;
        }
        fUsed += std::max( 0.0f, fDistance - fBacked );
    }

    fUsed = std::min( fUsed, fLength );
    xBody.m_xDisplacement = xDisplacement * ( 1.0f - fUsed / fLength );
    xBody.m_fMoveLength = fLength - fUsed;
    return true;
}

// One sweep without a response; true when it met something.
bool Mireo_Dynamics_System::SweepBy( Body& xBody, const Mireo_Vector_3& xOffset )
{
    xBody.m_xDisplacement = xOffset;
    xBody.m_fMoveLength = xOffset.Magnitude();
    GatherForMove( xBody );
    return MoveObject( xBody, false );
}

Mireo_Vector_3 Mireo_Dynamics_System::GetStepTarget( const Body& xBody, const Mireo_Vector_3& xAdvance )
{
    return xBody.GetPosition() + Mireo_Vector_3{ xAdvance.x, -s_fStepHeight, xAdvance.z };
}

// The place lies off the swept path, so the triangles gathered for that say nothing about it.
bool Mireo_Dynamics_System::IsStepPlaceFree( const Body& xBody, const Mireo_AABB& xBox )
{
    if ( OverlapsMover( xBody, xBox ) || ( !xBody.m_bNoDynamicCollision && OverlapsBody( xBody, xBox ) ) )
        return false;

    s_xQueryBox = xBox;
    GatherFixedTriangles();
    GatherMoverTriangles();
    return !AnyTriangleInBox( xBox );
}
