/*
 * Leads the carrier of a tripwire through setting the charge, walking off with the wire and
 * staking its end. The first and last steps end with their animations, but the walk has no tasks
 * and lasts until ActionStep accepts the place where he stands. Meanwhile Watch ties the loose end
 * of the wire to his hand. Wire_CanEndAt judges the place twice, before the staking animation and
 * after it.
 */
#include "Director/Tovak_Director_Tripwire.h"

#include "Core/Mireo_LOS.h"
#include "Director/Tovak_Director_Planted.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Static/Tovak_ServerEntity_Tripwire.h"

namespace
{
using Wire = Tovak_ServerEntity_Tripwire;

constexpr float WIRE_SHORTEST = 1.0f; // metres
// Negative y is up, so this lifts a point on the ground to the height of the wire.
constexpr Mireo_Vector_3 WIRE_LIFT = { 0.0f, -Wire::WIRE_HEIGHT, 0.0f };

bool Wire_CanEndAt( const Wire& xWire, const Mireo_Vector_3& xFoot )
{
    const Mireo_LOS_InputData xWay = Mireo_LOS_InputData::Between( xWire.GetWireStart(), xFoot + WIRE_LIFT, xWire.GetGuid() );
    // A foot 0.9 m away is too near, and one at 3 m is refused if the ray is stopped at 2 m.
    return xWay.m_fMaxLength >= WIRE_SHORTEST && Mireo_LOS::TestStaticLOS( xWay ).m_fDistanceToIntersection >= xWay.m_fMaxLength;
}
}

bool Tovak_Director_Tripwire::Accepts( const Human& xActor ) const
{
    return xActor.IsPlayer() && FindWire() && FindWire()->GetCarrierGuid() == xActor.GetGuid();
}

PuppetStruct Tovak_Director_Tripwire::GetInstructions( const Human& xActor ) const
{
    switch ( GetStep() )
    {
    case STEP_CHARGE: return MakePerformance( Tovak_Director_Planted::GetPlantingAnim( xActor ) );
    case STEP_WALK:
        return { .m_uFlags = TOVAK_PUPPET_ALLOW_POSITION_CONTROL | TOVAK_PUPPET_LAYING_WIRE | TOVAK_PUPPET_NO_ITEM_OFFERS };
    default:
        return MakePerformance( xActor.GetPosture() == TOVAK_HUMAN_POSTURE_PRONE ? TOVAK_ANIM_SPECIAL_TRIPWIRE_PRONE_PLANT_STAKE
                                                                                 : TOVAK_ANIM_SPECIAL_TRIPWIRE_PLANT_STAKE );
    }
}

void Tovak_Director_Tripwire::OnStepDone( Human& )
{
    Wire* const pxWire = FindWire();
    // The walk has no tasks, so this is called in each of its frames and must not move on.
    if ( !pxWire || GetStep() == STEP_WALK )
        return;

    Tovak_ServerEntity_Player& xPlayer = *FindPlayer();
    const Mireo_Vector_3 xGround = Tovak_Director_Planted::FindGround( xPlayer );
    if ( GetStep() == STEP_CHARGE )
    {
        pxWire->SetFirstPost( xGround );
        return BeginStep( STEP_WALK );
    }

    // His hand is nearer to the grenade than it was when he chose the place, and he may have been pushed since.
    const Mireo_Vector_3 xFoot = Wire_CanEndAt( *pxWire, xGround ) ? xGround : xPlayer.GetPosition();
    // The place no longer serves, so he walks on with the wire instead of losing it.
    if ( !Wire_CanEndAt( *pxWire, xFoot ) )
        return BeginStep( STEP_WALK );

    pxWire->SetWireEnd( xFoot + WIRE_LIFT );
    pxWire->Arm();
    xPlayer.SendDirectorActionDone( true, TOVAK_ITEM_TRIPWIRE_GRENADE );
    // BreakOff would cancel the tripwire that has just been armed.
    Release();
}

void Tovak_Director_Tripwire::Watch( Human& xActor )
{
    const Tovak_ClientEntity_Human* const pxShown = xActor.GetClientHuman();
    Mireo_Vector_3 xHand;
    // While the charge is being set the wire has no first post yet, so its end isn't moved.
    if ( GetStep() != STEP_CHARGE && FindWire() && pxShown &&
         pxShown->GetMarkerPosition( Mireo_CalculateHashID( "gun" ), xHand ) )
        FindWire()->SetWireEnd( xHand );
}

void Tovak_Director_Tripwire::ActionStep( uint32_t uPlayerGuid, int )
{
    const Human* const pxActor = FindActor();
    // The test uses his feet, the place that OnStepDone falls back on if the ground below his hand
    // won't do.
    if ( IsLeading( uPlayerGuid ) && GetStep() == STEP_WALK && pxActor && FindWire() &&
         Wire_CanEndAt( *FindWire(), pxActor->GetPosition() ) )
        BeginStep( STEP_STAKE );
}

void Tovak_Director_Tripwire::OnBrokenOff()
{
    if ( Wire* const pxWire = FindWire() )
        pxWire->Cancel();
    if ( Tovak_ServerEntity_Player* const pxPlayer = FindPlayer() )
        pxPlayer->SendDirectorActionDone( false );
}

Tovak_ServerEntity_Tripwire* Tovak_Director_Tripwire::FindWire() const
{
    return Wire::FindByGuid( m_uOwnerGuid );
}
