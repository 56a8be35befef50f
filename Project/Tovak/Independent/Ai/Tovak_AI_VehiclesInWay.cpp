#include "Ai/Tovak_AI_VehiclesInWay.h"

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
    Mireo_Vector_3 xDirection = xTo - xFrom;
    const float fLength = xDirection.Normalise();
    return std::ranges::any_of(
        std::span( s_xVehiclesInWay.m_axBoxes, s_xVehiclesInWay.m_uCount ), [&]( const Mireo_AABB& xBox ) {
            float fDistance = fLength;
            return Mireo_LOS::IntersectSegmentBox( xBox, xFrom, xDirection, &fDistance ) && fDistance <= fLength;
        } );
}
