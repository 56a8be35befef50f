#include "Ai/Tovak_AI_VehiclesInWay.h"

#include "Ai/Mireo_AI_Navigation_System.h"
#include "Ai/Tovak_AI_Tuning.h"
#include "Core/Mireo_LOS.h"
#include "Dynamics/Mireo_Dynamic_Object.h"
#include "Entity/Dynamic/Tovak_ServerEntity_Actor.h"

namespace
{
struct VehiclesInWay
{
    Mireo_AABB m_axBoxes[32];
    size_t m_uCount = 0;
};
VehiclesInWay s_xVehiclesInWay;

std::span<const Mireo_AABB> GetVehiclesInWay()
{
    return std::span( s_xVehiclesInWay.m_axBoxes, s_xVehiclesInWay.m_uCount );
}

bool IsBetween( const Mireo_AABB& xBox, const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo )
{
    Mireo_Vector_3 xDirection = xTo - xFrom;
    const float fLength = xDirection.Normalise();
    float fDistance = fLength;
    return Mireo_LOS::IntersectSegmentBox( xBox, xFrom, xDirection, &fDistance ) && fDistance <= fLength;
}
}

void Tovak_AI_VehiclesInWay::Note()
{
    VehiclesInWay& xVehicles = s_xVehiclesInWay;
    xVehicles.m_uCount = 0;
    Tovak_ServerEntity_Actor::s_xGameActorList.ForEach( [&]( const Tovak_ServerEntity_Actor& xActor ) {
        if ( !xActor.IsHuman() && xActor.IsVehicle() && !xActor.IsNonSolid() && xActor.GetDynamicObject() &&
             xVehicles.m_uCount < std::size( xVehicles.m_axBoxes ) )
            xVehicles.m_axBoxes[xVehicles.m_uCount++] =
                xActor.GetDynamicObject()->GetWorldBox().Grown( Tovak_AI_Tuning::BODY_WIDTH );
    } );
}

bool Tovak_AI_VehiclesInWay::IsAnyBetween( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo )
{
    return std::ranges::any_of( GetVehiclesInWay(), [&]( const Mireo_AABB& xBox ) { return IsBetween( xBox, xFrom, xTo ); } );
}

bool Tovak_AI_VehiclesInWay::IsAnyAt( const Mireo_Vector_3& xPoint )
{
    return std::ranges::any_of( GetVehiclesInWay(), [&]( const Mireo_AABB& xBox ) { return xBox.ContainsPoint( xPoint ); } );
}

std::optional<Mireo_Vector_3> Tovak_AI_VehiclesInWay::FindCorner( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo )
{
    constexpr float MARGIN = 0.15f, ACROSS_VEHICLE = 100.0f; // metres
    const std::span axBoxes = GetVehiclesInWay();
    const auto pxBox = std::ranges::find_if( axBoxes, [&]( const Mireo_AABB& xBox ) { return IsBetween( xBox, xFrom, xTo ); } );
    if ( pxBox == axBoxes.end() )
        return std::nullopt;

    const Mireo_AABB xRound = pxBox->Grown( MARGIN ), xBody = pxBox->Grown( -Tovak_AI_Tuning::BODY_WIDTH );
    std::optional<Mireo_Vector_3> xBest;
    float fShortest = Mireo_Maths::LargeFloat;
    for ( const float fX : { xRound.MinX, xRound.MaxX } )
    {
        for ( const float fZ : { xRound.MinZ, xRound.MaxZ } )
        {
            const Mireo_Vector_3 xCorner = { fX, xFrom.y, fZ };
            const float fWay = ( xCorner - xFrom ).Magnitude() + ( xTo - xCorner ).Magnitude() +
                               ( IsBetween( xBody, xFrom, xCorner ) ? ACROSS_VEHICLE : 0.0f );
            if ( fWay < fShortest && Mireo_AI_Navigation_System::IsInsideWaypoint( xCorner ) )
            {
                fShortest = fWay;
                xBest = xCorner;
            }
        }
    }
    return xBest;
}
