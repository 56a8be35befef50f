#include "Damage/Tovak_Damage_Passengers.h"

#include "Animation/Tovak_Animation.h"
#include "Damage/Tovak_Damage_System.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_Human.h"
#include "Entity/Dynamic/Vehicle/Tovak_ClientEntity_Vehicle.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_Vehicle.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Mode.h"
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
    return MIREO_VERIFY( pxHuman, "Couldn't find passenger" ) && pxHuman->IsSolid() && !pxHuman->IsInactive() ? pxHuman : nullptr;
}

Tovak_ImpactData OnTheBody( Tovak_ImpactData xImpact )
{
    xImpact.m_sBone = TOVAK_BONE_MIDDLE_SPINE;
    xImpact.m_eAttachment = TOVAK_ATTACHMENT_NULL;
    return xImpact;
}

bool IsPlayersInCampaign( const Tovak_ImpactData& xImpact )
{
    return !Tovak_Game_Mode::IsGameNetworked() && Tovak_ServerEntity_Player::FindByGuid( xImpact.m_uAttacker );
}

void ApplyPassengerBlast( const Tovak_DamageBlock& xBlock, const Tovak_ImpactData& xImpact,
                          const Tovak_ServerEntity_Vehicle& xVehicle, const Mireo_Vector_3& xSource )
{
    Tovak_ImpactData xHit = OnTheBody( xImpact );
    xHit.m_ucMaterial = Tovak_Damage_System::MATERIAL_OF_BODIES;
    for ( int iSeat = 0; iSeat < Tovak_ServerEntity_Vehicle::NUM_SEATS; ++iSeat )
    {
        const Tovak_ServerEntity_Human* const pxHuman = FindPassenger( xVehicle, iSeat );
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
    const int iSeat = xImpact.m_eAttachment - TOVAK_HIT_FIRST_SEAT;
    const Tovak_ServerEntity_Human* const pxHuman =
        iSeat >= 0 && iSeat < Tovak_ServerEntity_Vehicle::NUM_SEATS ? FindPassenger( xVehicle, iSeat ) : nullptr;
    if ( !pxHuman || pxHuman->IsDestroyed() )
        return false;

    // Of other shots only a player's in the head counts as such, as it does outside.
    Tovak_ImpactData xHit = OnTheBody( xImpact );
    const bool bScoped = xImpact.HasFlag( TOVAK_IMPACT_SCOPED );
    const Tovak_ClientEntity_Vehicle* const pxShown = Tovak_ClientEntity_Vehicle::FindByGuid( xVehicle.GetGuid() );
    Mireo_LOS_OutputData xFound;
    if ( ( bScoped || IsPlayersInCampaign( xImpact ) ) && pxShown &&
         pxShown->LineCheckSeat( iSeat, { xSource, xImpact.m_xDirection }, xFound ) )
    {
        const Tovak_Attachment_Type eThing = Tovak_LOS_BulletHit{}.SetFromOutput( xFound ).GetAttachmentType();
        if ( Tovak_Animation::GetBoneBodyRegion( xFound.m_iHitBoneID ) == TOVAK_BODY_REGION_HEAD &&
             eThing != TOVAK_ATTACHMENT_YIELDS_TO_BODY )
            xHit.m_usFlags |= TOVAK_IMPACT_KILL_OUTRIGHT | ( bScoped ? TOVAK_IMPACT_HEAD_SHOT : 0 );
        if ( bScoped )
        {
            xHit.m_sBone = static_cast<int16_t>( xFound.m_iHitBoneID );
            xHit.m_eAttachment = eThing;
        }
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
    if ( !xImpact.HasFlag( TOVAK_IMPACT_AREA ) )
        return ApplySeatShot( xBlock, xImpact, *pxVehicle, xSource );

    if ( !pxVehicle->IsTank() )
        ApplyPassengerBlast( xBlock, xImpact, *pxVehicle, xSource );
    return false;
}
