/*
 * Keeps a table of the solid vehicles' boxes and tells from it whether a straight walk or a place
 * meets one, and by which corner to go round. Note fills the table anew; the queries take the
 * vehicles from nowhere else, so their answers hold for the moment of the last Note. World points
 * are first brought into a vehicle's own frame, where its box is upright.
 */
#include "Ai/Tovak_AI_VehiclesInWay.h"

#include "Ai/Mireo_AI_Navigation_System.h"
#include "Ai/Tovak_AI_Tuning.h"
#include "Core/Mireo_LOS.h"
#include "Dynamics/Mireo_Collision_Object.h"
#include "Dynamics/Mireo_Dynamic_Object.h"
#include "Entity/Dynamic/Tovak_ServerEntity_Actor.h"

namespace
{
// Its body, with room for a walker on each side, in its own frame: the upright box round one that stands aslant would hold those
// who are beside it.
struct VehicleInWay
{
    Mireo_Vector_3 GetInside( const Mireo_Vector_3& xPoint ) const
    {
        return m_xOrientation.InverseRotate( xPoint - m_xPosition );
    }
    bool IsBetween( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo, float fNarrower = 0.0f ) const;

    // Already grown by BODY_WIDTH and laid in the vehicle's frame: test it against what GetInside
    // returns, not against world points.
    Mireo_AABB m_xBox;
    Mireo_Vector_3 m_xPosition;
    Mireo_Matrix_3x3 m_xOrientation;
};

struct VehiclesInWay
{
    VehicleInWay m_axVehicles[32];
    size_t m_uCount = 0;
};
VehiclesInWay s_xVehiclesInWay;

// Entries past the count may be left from an earlier Note, so the span ends before them.
std::span<const VehicleInWay> GetVehiclesInWay()
{
    return std::span( s_xVehiclesInWay.m_axVehicles, s_xVehiclesInWay.m_uCount );
}

bool VehicleInWay::IsBetween( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo, float fNarrower ) const
{
    const Mireo_Vector_3 xStart = GetInside( xFrom ), xEnd = GetInside( xTo );
    Mireo_Vector_3 xDirection = xEnd - xStart;
    const float fLength = xDirection.Normalise();
    float fDistance = fLength;

    // Whoever stands close beside it may walk away from it. To a place beside it, a door, he goes round its corners.
    if ( m_xBox.ContainsPoint( xStart ) && !m_xBox.ContainsPoint( xEnd ) )
        fNarrower = Tovak_AI_Tuning::BODY_WIDTH;
    // Less BODY_WIDTH, the box is back at the size it had before Note grew it. A box that is met
    // beyond the end of the walk doesn't count.
    return Mireo_LOS::IntersectSegmentBox( m_xBox.Grown( -fNarrower ), xStart, xDirection, &fDistance ) && fDistance <= fLength;
}
}

void Tovak_AI_VehiclesInWay::Note()
{
    VehiclesInWay& xVehicles = s_xVehiclesInWay;
    xVehicles.m_uCount = 0;
    Tovak_ServerEntity_Actor::s_xGameActorList.ForEach( [&]( const Tovak_ServerEntity_Actor& xActor ) {
        const Mireo_Dynamic_Object* const pxBody = xActor.GetDynamicObject();
        // The body is tested before its collision object is asked for, and the count before the
        // write: a 33rd vehicle is left out.
        if ( !xActor.IsHuman() && xActor.IsVehicle() && !xActor.IsNonSolid() && pxBody && pxBody->GetCollisionObject() &&
             xVehicles.m_uCount < std::size( xVehicles.m_axVehicles ) )
            xVehicles.m_axVehicles[xVehicles.m_uCount++] = { pxBody->GetCollisionObject()->m_xAABB.Grown(
                                                                 Tovak_AI_Tuning::BODY_WIDTH ),
                                                             xActor.GetPosition(), xActor.GetOrientation() };
    } );
}

bool Tovak_AI_VehiclesInWay::IsAnyBetween( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo )
{
    return std::ranges::any_of( GetVehiclesInWay(), [&]( const VehicleInWay& x ) { return x.IsBetween( xFrom, xTo ); } );
}

bool Tovak_AI_VehiclesInWay::IsAnyAt( const Mireo_Vector_3& xPoint )
{
    return std::ranges::any_of( GetVehiclesInWay(),
                                [&]( const VehicleInWay& x ) { return x.m_xBox.ContainsPoint( x.GetInside( xPoint ) ); } );
}

std::optional<Mireo_Vector_3> Tovak_AI_VehiclesInWay::FindCorner( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo )
{
    // The margin keeps the corner off the edge of the box. The 100 metres are a penalty: a way of
    // 12 metres that begins across the vehicle counts as 112 and loses to a free one of 15.
    constexpr float MARGIN = 0.15f, ACROSS_VEHICLE = 100.0f; // metres
    const std::span axVehicles = GetVehiclesInWay();
    const auto pxVehicle = std::ranges::find_if( axVehicles, [&]( const VehicleInWay& x ) { return x.IsBetween( xFrom, xTo ); } );
    if ( pxVehicle == axVehicles.end() )
        return std::nullopt;

    const Mireo_AABB xRound = pxVehicle->m_xBox.Grown( MARGIN );
    std::optional<Mireo_Vector_3> xBest;
    float fShortest = Mireo_Maths::LargeFloat;
    for ( const float fX : { xRound.MinX, xRound.MaxX } )
    {
        for ( const float fZ : { xRound.MinZ, xRound.MaxZ } )
        {
            Mireo_Vector_3 xCorner = pxVehicle->m_xPosition + pxVehicle->m_xOrientation * Mireo_Vector_3{ fX, 0.0f, fZ };
            // On a vehicle that stands aslant the corner would lie above or below the walker, so
            // his own height is used.
            xCorner.y = xFrom.y;
            const float fWay = ( xCorner - xFrom ).Magnitude() + ( xTo - xCorner ).Magnitude() +
                               ( pxVehicle->IsBetween( xFrom, xCorner, Tovak_AI_Tuning::BODY_WIDTH ) ? ACROSS_VEHICLE : 0.0f );
            // Navigation is asked only about a corner that would be the best so far. If none
            // passes, the result stays empty.
            if ( fWay < fShortest && Mireo_AI_Navigation_System::IsInsideWaypoint( xCorner ) )
            {
                fShortest = fWay;
                xBest = xCorner;
            }
        }
    }
    return xBest;
}
