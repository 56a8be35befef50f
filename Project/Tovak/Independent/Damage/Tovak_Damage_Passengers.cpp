/*
 * Passes a hit on a vehicle on to the people in it. TakeHit splits the cases: a blast is shared
 * out among the seats by distance, while any other hit concerns only the seat that its attachment
 * names. Both find the passenger through the seat's GUID, move the hit from the vehicle to his
 * body and give it to the damage system as a hit of his own.
 */
#include "Damage/Tovak_Damage_Passengers.h"

#include "Animation/Tovak_Animation.h"
#include "Damage/Tovak_Damage_System.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_Human.h"
#include "Entity/Dynamic/Vehicle/Tovak_ClientEntity_Vehicle.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_Vehicle.h"
#include "Los/Tovak_LOS_BulletHit.h"

namespace
{
constexpr float PASSENGER_BLAST_REACH = 5.0f;  // metres from where it meets the vehicle
constexpr float PASSENGER_ARMOUR_SCALE = 0.4f; // in an armoured car

const Tovak_ServerEntity_Human* FindPassenger( const Tovak_ServerEntity_Vehicle& xVehicle, int iSeat )
{
    const uint32_t uGuid = xVehicle.GetSeatOccupant( iSeat );
    if ( uGuid == MIREO_GUID_UNREGISTERED )
        return nullptr;
    const Tovak_ServerEntity_Human* const pxHuman = Tovak_ServerEntity_Human::FindByGuid( uGuid );
    // A seat that names somebody who can't be found is reported and then treated like an empty
    // one, as is a passenger who isn't solid or is inactive.
    return MIREO_VERIFY( pxHuman, "Couldn't find passenger" ) && pxHuman->IsSolid() && !pxHuman->IsInactive() ? pxHuman : nullptr;
}

// The bone and attachment of the incoming hit belong to the vehicle, so they are replaced with the
// middle of the body. The parameter is a copy, and the caller's hit stays as it was.
Tovak_ImpactData OnTheBody( Tovak_ImpactData xImpact )
{
    xImpact.m_sBone = TOVAK_BONE_MIDDLE_SPINE;
    xImpact.m_eAttachment = TOVAK_ATTACHMENT_NULL;
    return xImpact;
}

void ApplyPassengerBlast( const Tovak_DamageBlock& xBlock, const Tovak_ImpactData& xImpact,
                          const Tovak_ServerEntity_Vehicle& xVehicle, const Mireo_Vector_3& xSource )
{
    Tovak_ImpactData xHit = OnTheBody( xImpact );
    xHit.m_ucMaterial = Tovak_Damage_System::MATERIAL_OF_BODIES;
    for ( int iSeat = 0; iSeat < Tovak_ServerEntity_Vehicle::NUM_SEATS; ++iSeat )
    {
        const Tovak_ServerEntity_Human* const pxHuman = FindPassenger( xVehicle, iSeat );
        // Falls evenly from full at the point of impact to nothing at 5 m. At 2 m the share is
        // 0.6, or 0.24 in an armoured car, so an impact of 60 becomes 36 or 14.4. Beyond 5 m it is
        // negative and, like the 0 of an empty seat, skipped below.
        const float fShare =
            pxHuman ? 1.0f - ( pxHuman->GetTargetPosition() - xImpact.m_xPosition ).Magnitude() / PASSENGER_BLAST_REACH : 0.0f;
        if ( fShare > 0.0f )
            Tovak_Damage_System::ApplyDamage( xBlock * ( xVehicle.IsArmouredCar() ? fShare * PASSENGER_ARMOUR_SCALE : fShare ),
                                              xHit, pxHuman->GetGuid(), xSource );
    }
}

bool ApplySeatShot( const Tovak_DamageBlock& xBlock, const Tovak_ImpactData& xImpact, const Tovak_ServerEntity_Vehicle& xVehicle,
                    const Mireo_Vector_3& xSource )
{
    // Attachments that aren't seats fall outside 0 to NUM_SEATS - 1, and the range test must come
    // before the seat is looked up.
    const int iSeat = xImpact.m_eAttachment - TOVAK_HIT_FIRST_SEAT;
    const Tovak_ServerEntity_Human* const pxHuman =
        iSeat >= 0 && iSeat < Tovak_ServerEntity_Vehicle::NUM_SEATS ? FindPassenger( xVehicle, iSeat ) : nullptr;
    if ( !pxHuman || pxHuman->IsDestroyed() )
        return false;

    // Only a scoped shot is worth a look at where exactly it hits him.
    Tovak_ImpactData xHit = OnTheBody( xImpact );
    const Tovak_ClientEntity_Vehicle* const pxShown = Tovak_ClientEntity_Vehicle::FindByGuid( xVehicle.GetGuid() );
    Mireo_LOS_OutputData xFound;
    // The line is checked against the vehicle as the client shows it. Without that vehicle, or if
    // the line misses him, the hit stays on the spine and still counts.
    if ( xImpact.HasFlag( TOVAK_IMPACT_SCOPED ) && pxShown &&
         pxShown->LineCheckSeat( iSeat, { xSource, xImpact.m_xDirection }, xFound ) )
    {
        xHit.m_sBone = static_cast<int16_t>( xFound.m_iHitBoneID );
        xHit.m_eAttachment = Tovak_LOS_BulletHit{}.SetFromOutput( xFound ).GetAttachmentType();
        // Only this finer check can turn a seat shot into a head shot here, and it then kills
        // outright.
        if ( Tovak_Animation::GetBoneBodyRegion( xHit.m_sBone ) == TOVAK_BODY_REGION_HEAD )
            xHit.m_usFlags |= TOVAK_IMPACT_HEAD_SHOT | TOVAK_IMPACT_KILL_OUTRIGHT;
    }
    Tovak_Damage_System::ApplyDamage( xBlock, xHit, pxHuman->GetGuid(), xSource );
    return true;
}
}

bool Tovak_Damage_Passengers::TakeHit( const Tovak_DamageBlock& xBlock, const Tovak_ImpactData& xImpact, uint32_t uVehicle,
                                       const Mireo_Vector_3& xSource )
{
    const Tovak_ServerEntity_Vehicle* const pxVehicle = Tovak_ServerEntity_Vehicle::FindByGuid( uVehicle );
    if ( !pxVehicle )
        return false;
    // True tells the caller that a passenger took the shot. A blast gives false even when it has
    // hurt people, and so does a shot at an empty seat or a destroyed passenger.
    if ( !xImpact.HasFlag( TOVAK_IMPACT_AREA ) )
        return ApplySeatShot( xBlock, xImpact, *pxVehicle, xSource );

    // The crew of a tank is spared the blast altogether.
    if ( !pxVehicle->IsTank() )
        ApplyPassengerBlast( xBlock, xImpact, *pxVehicle, xSource );
    return false;
}
