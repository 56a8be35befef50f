#include "Director/Tovak_Director_Planted.h"

#include "Core/Mireo_LOS.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Static/Tovak_ServerEntity_PlantedObject.h"
#include "Entity/Tovak_ServerEntity_VolumeTrigger.h"

namespace
{
constexpr Mireo_Vector_3 PLANTED_PROBE_LIFT = { 0.0f, -0.3f, 0.0f };
constexpr float PLANTED_REACH = 1.25f; // metres from his hand, which is further ahead when he lies

bool Planted_CanReach( const Tovak_ServerEntity_Player& xPlayer, const Mireo_Vector_3& xGround )
{
    Mireo_Vector_3 xWay = xGround - xPlayer.GetPosition();
    const float fDistance = xWay.Normalise();
    const Mireo_LOS_InputData xRay = { xPlayer.GetPosition() + PLANTED_PROBE_LIFT, xWay, xPlayer.GetGuid(), fDistance };
    return std::isnormal( fDistance ) && Mireo_LOS::TestStaticLOS( xRay ).m_fDistanceToIntersection >= fDistance;
}

// Where a mission waits for a charge, it lies in view of who will shoot at it. There he lays it, though he may look another way.
Mireo_Vector_3 Planted_FindPlace( const Tovak_ServerEntity_Player& xPlayer, Tovak_Item_Type eItem )
{
    const Mireo_Vector_3 xGround = Tovak_Director_Planted::FindGround( xPlayer );
    const auto xWanted = Tovak_ServerEntity_VolumeTrigger::FindPlaceForCharge( eItem, xGround, PLANTED_REACH );
    Mireo_Vector_3 xThere;
    return xWanted && xPlayer.GetGroundBelow( *xWanted, xThere ) && Planted_CanReach( xPlayer, xThere ) ? xThere : xGround;
}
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
    pxCharge->SetPositionAndDirection( Planted_FindPlace( xPlayer, pxCharge->GetItemType() ),
                                       xActor.GetOrientation().GetColumn( 2 ) );
    pxCharge->Arm();
    xPlayer.SendDirectorActionDone( true, pxCharge->GetItemType() );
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
    return xPlayer.GetGroundBelowGun( xGround ) && Planted_CanReach( xPlayer, xGround ) ? xGround : xPlayer.GetPosition();
}
