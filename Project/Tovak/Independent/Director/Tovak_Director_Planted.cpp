/*
 * Has a player play the planting animation of his posture, then puts the charge on the ground and
 * arms it. Success ends in Release; anything else goes through BreakOff, whose hook cancels the
 * charge and reports the failure to the player. The animation and ground helpers are static,
 * because the tripwire's director uses them too.
 */
#include "Director/Tovak_Director_Planted.h"

#include "Core/Mireo_LOS.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Static/Tovak_ServerEntity_PlantedObject.h"

namespace
{
// The y axis points down, so this starts the ray 0.3 m above his feet.
constexpr Mireo_Vector_3 PLANTED_PROBE_LIFT = { 0.0f, -0.3f, 0.0f };
}

bool Tovak_Director_Planted::Accepts( const Human& xActor ) const
{
    const Tovak_ServerEntity_PlantedObject* const pxCharge = Tovak_ServerEntity_PlantedObject::FindByGuid( m_uOwnerGuid );
    return xActor.IsPlayer() && pxCharge && !pxCharge->IsArmed();
}

PuppetStruct Tovak_Director_Planted::GetInstructions( const Human& xActor ) const
{
    return MakePerformance( GetPlantingAnim( xActor ) );
}

void Tovak_Director_Planted::OnStepDone( Human& xActor )
{
    Tovak_ServerEntity_PlantedObject* const pxCharge = Tovak_ServerEntity_PlantedObject::FindByGuid( m_uOwnerGuid );
    if ( !pxCharge )
        return BreakOff();

    Tovak_ServerEntity_Player& xPlayer = *FindPlayer();
    pxCharge->SetPositionAndDirection( FindGround( xPlayer ), xActor.GetOrientation().GetColumn( 2 ) );
    pxCharge->Arm();
    xPlayer.SendDirectorActionDone( true, pxCharge->GetItemType() );
    // BreakOff would cancel the charge that has just been armed.
    Release();
}

void Tovak_Director_Planted::OnBrokenOff()
{
    if ( Tovak_ServerEntity_PlantedObject* const pxCharge = Tovak_ServerEntity_PlantedObject::FindByGuid( m_uOwnerGuid ) )
        pxCharge->Cancel();
    if ( Tovak_ServerEntity_Player* const pxPlayer = FindPlayer() )
        pxPlayer->SendDirectorActionDone( false );
}

int Tovak_Director_Planted::GetPlantingAnim( const Human& xActor )
{
    switch ( xActor.GetPosture() )
    {
    case TOVAK_HUMAN_POSTURE_PRONE: return TOVAK_ANIM_SPECIAL_TRIPWIRE_PRONE_PLANT_BOMB;
    case TOVAK_HUMAN_POSTURE_CROUCH: return TOVAK_ANIM_SPECIAL_TRIPWIRE_CROUCH_PLANT_BOMB;
    default: return TOVAK_ANIM_SPECIAL_TRIPWIRE_PLANT_BOMB;
    }
}

// His hand may reach through a wall that he faces.
Mireo_Vector_3 Tovak_Director_Planted::FindGround( const Tovak_ServerEntity_Player& xPlayer )
{
    Mireo_Vector_3 xGround;
    if ( !xPlayer.GetGroundBelowGun( xGround ) )
        return xPlayer.GetPosition();

    Mireo_Vector_3 xWay = xGround - xPlayer.GetPosition();
    const float fDistance = xWay.Normalise();
    const Mireo_LOS_InputData xRay = { xPlayer.GetPosition() + PLANTED_PROBE_LIFT, xWay, xPlayer.GetGuid(), fDistance };
    // With the ground point 0.6 m away and a wall at 0.4 m, the ray stops short and the charge
    // goes to his feet. A point right at his feet gives no direction to test, and falls back to
    // his place as well.
    return std::isnormal( fDistance ) && Mireo_LOS::TestStaticLOS( xRay ).m_fDistanceToIntersection >= fDistance
               ? xGround
               : xPlayer.GetPosition();
}
