#include "Entity/Dynamic/Human/Tovak_ServerEntity_Human.h"

#include "Ai/Mireo_AI_Navigation_System.h"
#include "Animation/Tovak_Animation_Table.h"
#include "Core/Mireo_Timers.h"
#include "Director/Tovak_Director.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"
#include "Network/Mireo_Network.h"
#include "Weapons/Tovak_Attachment_Server.h"
#include "Weapons/Tovak_Weapon_System.h"

namespace
{
constexpr float HUMAN_NPC_POSTURE_SECONDS = 2.0f; // that an AI keeps a posture at least
constexpr float HUMAN_STEPPING_UP_SECONDS = 0.8f; // from one stair to the next he still counts as climbing
constexpr float HUMAN_LYING_TARGET_HEIGHT = 0.1f; // metres
constexpr float HUMAN_TOUCH = 0.03f;              // metres: so near is no obstacle
constexpr int HUMAN_NUM_EYE_COLOURS = Tovak_Attachment::NO_EYE + 1;

constexpr struct
{
    float m_fTurnRate;
    float m_fChestHeight;
} s_axHumanPostures[TOVAK_NUM_HUMAN_POSTURES] = {
    // radians a second, metres
    { Mireo_Maths::Deg270, 1.5f },
    { Mireo_Maths::Deg270, 0.7f },
    { Mireo_Maths::Deg90, 0.3f }
};

static_assert( Tovak_ServerEntity_Human::NO_WAYPOINT == MIREO_AI_NO_WAYPOINT );

// Among those one or two links away.
int FindWaypointNear( int iWaypoint, const Mireo_Vector_3& xPosition )
{
    using Navigation = Mireo_AI_Navigation_System;
    for ( const Mireo_AI_Connection& xFirst : Navigation::GetConnections( iWaypoint ) )
    {
        if ( Navigation::IsPointInWaypoint( xPosition, xFirst.m_usWaypoint ) )
            return xFirst.m_usWaypoint;
        for ( const Mireo_AI_Connection& xSecond : Navigation::GetConnections( xFirst.m_usWaypoint ) )
        {
            if ( xSecond.m_usWaypoint != iWaypoint && Navigation::IsPointInWaypoint( xPosition, xSecond.m_usWaypoint ) )
                return xSecond.m_usWaypoint;
        }
    }
    return MIREO_AI_NO_WAYPOINT;
}
}

// ---- Life ----

Tovak_ServerEntity_Human::Tovak_ServerEntity_Human() : m_pxAttachment( std::make_unique<Tovak_Attachment_Server>( m_uGuid ) )
{
    SetObjectFlag( OBJECT_HUMAN, true );
    SetObjectFlag( OBJECT_SOLID, true );
    if ( m_pxDynamicObject )
        m_pxDynamicObject->m_bCanStep = true;
    SetExtentsIndex( TOVAK_BOX_STANDING );
    s_xHumanList.Add( this );
}

Tovak_ServerEntity_Human::~Tovak_ServerEntity_Human()
{
    s_xHumanList.Remove( this );
}

bool Tovak_ServerEntity_Human::Respawn( const Mireo_Vector_3& xPosition, const Mireo_Vector_3& xDirection, int ePosture )
{
    DropDogtag();
    ResetHealth( 1.0f );
    EndCarrying();
    if ( m_bPlayingLandAnim )
        EndLandAnim();

    ResetEquipment();
    SetPositionAndDirection( xPosition, xDirection );
    if ( m_pxDynamicObject )
        m_pxDynamicObject->SetVelocity( {} );
    ForcePosture( ePosture );
    UpdateSolidity();
    GiveDogtag();
    return true;
}

void Tovak_ServerEntity_Human::ResetHealth( float fFraction )
{
    SetHealth( fFraction * FULL_HEALTH );
    SetLinkedGuid( MIREO_GUID_UNREGISTERED );
    m_eDeathAnimToPlay = TOVAK_ANIM_NULL;
    m_bRagdollChecked = false;
    m_pxAttachment->ClearGorePoints();
}

// Both sides of it, whichever he is.
void Tovak_ServerEntity_Human::EndCarrying()
{
    if ( Tovak_ServerEntity_Human* const pxLoad = FindByGuid( m_uCarriedCorpseGuid );
         pxLoad && pxLoad->m_uCarriedByGuid == m_uGuid )
        pxLoad->LeaveCarrier();
    m_uCarriedCorpseGuid = MIREO_GUID_UNREGISTERED;
    LeaveCarrier();
}

void Tovak_ServerEntity_Human::LeaveCarrier()
{
    if ( Tovak_ServerEntity_Human* const pxCarrier = FindByGuid( m_uCarriedByGuid );
         pxCarrier && pxCarrier->m_uCarriedCorpseGuid == m_uGuid )
        pxCarrier->m_uCarriedCorpseGuid = MIREO_GUID_UNREGISTERED;
    m_uCarriedByGuid = MIREO_GUID_UNREGISTERED;
    m_bInVehicle = false;

    // Else he would hang over a shoulder that is no longer there.
    if ( Tovak_Animation_Table::IsCorpseAnim( m_eDeathAnimToPlay ) )
        m_eDeathAnimToPlay = TOVAK_ANIM_SPECIAL_CORPSE_DOWN;
}

void Tovak_ServerEntity_Human::SetEyeColour( int iColour )
{
    if ( !MIREO_VERIFY( iColour >= 0 && iColour < HUMAN_NUM_EYE_COLOURS, "Invalid eye colour" ) )
        return;
    for ( int iEye = 0; iEye < Tovak_Attachment::NUM_EYES; ++iEye )
        m_pxAttachment->SetEyeColour( iEye, iColour );
}

// ---- Frame ----

void Tovak_ServerEntity_Human::Process()
{
    // For a player these go on during a cutscene, too.
    const float fSeconds = Mireo_Timers::GetGameFrameTime();
    UpdateWounded( fSeconds );
    UpdateFalling();
    UpdateSteppingUp( fSeconds );
    UpdateBleedMessages();
    if ( !CanUpdate() )
        return;

    // First all that moves him, for the actor takes his speed from where he then is.
    UpdateFadeOut( fSeconds );
    FollowRagdoll();
    FollowDirector();
    FollowCarrier();
    m_pxAttachment->UpdateWeaponAttachments( *this );
    Tovak_ServerEntity_Actor::Process();

    UpdateSolidity(); // before the rest, which asks whether a body has come to lie
    UpdateCollisionRules();
    UpdateDeathAnim();
    MoveWithFlinch();
    CheckRagdoll();
    if ( IsDestroyed() && m_pxDynamicObject && m_pxDynamicObject->m_bIgnore )
        DropDogtag();

    if ( !IsInactive() )
        TrackWaypoint();
    m_fTimeSincePostureChange += fSeconds;
}

void Tovak_ServerEntity_Human::UpdateSteppingUp( float fSeconds )
{
    const bool bClimbs = m_pxDynamicObject && m_pxDynamicObject->m_bSteppingUp;
    m_fTimeSinceStep = bClimbs ? 0.0f : m_fTimeSinceStep + fSeconds;
    m_bSteppingUp = bClimbs || ( m_bSteppingUp && m_fTimeSinceStep <= HUMAN_STEPPING_UP_SECONDS );
}

void Tovak_ServerEntity_Human::FollowRagdoll()
{
    if ( !IsDestroyed() || !m_pxDynamicObject || Mireo_Network::IsExternalNetworkActive() )
        return;

    const Tovak_ClientEntity_Human* const pxClient = GetClientHuman();
    if ( Mireo_Vector_3 xPosition; pxClient && pxClient->GetRagdollPosition( xPosition ) )
        m_pxDynamicObject->SetPosition( xPosition );
}

void Tovak_ServerEntity_Human::FollowCarrier()
{
    if ( m_uCarriedCorpseGuid != MIREO_GUID_UNREGISTERED && !FindByGuid( m_uCarriedCorpseGuid ) )
        m_uCarriedCorpseGuid = MIREO_GUID_UNREGISTERED;
    if ( !IsCarried() || IsInactive() || !m_pxDynamicObject )
        return;

    const Tovak_ServerEntity_Actor* const pxCarrier = Tovak_ServerEntity_Actor::FindByGuid( m_uCarriedByGuid );
    if ( !pxCarrier )
        return LeaveCarrier();

    MoveByHand( pxCarrier->GetPosition() );
    if ( !m_bInVehicle )
        m_pxDynamicObject->SetOrientation( pxCarrier->GetOrientation() );
}

void Tovak_ServerEntity_Human::MoveWithFlinch()
{
    if ( IsDying() || IsPlayer() )
        return;

    const Tovak_ClientEntity_Human* const pxClient = GetClientHuman();
    if ( pxClient && Tovak_Animation_Table::IsFlinchAnim( pxClient->GetPrimaryAnim() ) )
        ApplyRootMotion( *pxClient );
}

void Tovak_ServerEntity_Human::ApplyRootMotion( const Tovak_ClientEntity_Human& xClient )
{
    Mireo_Vector_3 xVelocity;
    if ( IsMovedByDynamics() && !xClient.IsPrimaryAnimFinished() && xClient.GetAnimVelocity( xVelocity ) )
        ApplyToDynamicObject( GetOrientation() * xVelocity );
    else
        StopBody();
}

void Tovak_ServerEntity_Human::TrackWaypoint()
{
    if ( m_bInVehicle )
        ForgetWaypoint();
    if ( !m_bTrackingWaypoint || Mireo_AI_Navigation_System::IsPointInWaypoint( GetPosition(), m_iCurrentWaypoint ) )
        return;
    if ( !MIREO_VERIFY( Mireo_AI_Navigation_System::GetWaypoint( m_iCurrentWaypoint ), "No Corresponding Waypoint?!" ) )
        return ForgetWaypoint();

    m_iCurrentWaypoint = FindWaypointNear( m_iCurrentWaypoint, GetPosition() );
    if ( m_iCurrentWaypoint == NO_WAYPOINT && !IsPlayer() )
        m_iCurrentWaypoint = Mireo_AI_Navigation_System::FindWaypoint( GetPosition() );
    m_bTrackingWaypoint = m_iCurrentWaypoint != NO_WAYPOINT;
}

void Tovak_ServerEntity_Human::StartTrackingWaypoint()
{
    if ( !Mireo_AI_Navigation_System::IsPointInWaypoint( GetPosition(), m_iCurrentWaypoint ) )
        m_iCurrentWaypoint = Mireo_AI_Navigation_System::FindWaypoint( GetPosition() );
    m_bTrackingWaypoint = m_iCurrentWaypoint != NO_WAYPOINT;
}

void Tovak_ServerEntity_Human::ForgetWaypoint()
{
    m_bTrackingWaypoint = false;
    m_iCurrentWaypoint = NO_WAYPOINT;
}

// ---- Events ----

void Tovak_ServerEntity_Human::SetPosture( int ePosture, bool bCheck )
{
    if ( ePosture == m_ePosture )
        return;
    if ( m_eRequestedAnim == TOVAK_ANIM_SPECIAL_STAND_COWER )
        ePosture = TOVAK_HUMAN_POSTURE_CROUCH;
    if ( m_abAIFlag[TOVAK_AIFLAG_PRONE_LOCK] )
        ePosture = TOVAK_HUMAN_POSTURE_PRONE;

    if ( ePosture == m_ePosture || ( IsNPC() && m_fTimeSincePostureChange < HUMAN_NPC_POSTURE_SECONDS ) )
        return;
    if ( bCheck )
    {
        MakeRoomToRise( ePosture );
        if ( !CanTakePosture( ePosture ) )
            return;
    }

    if ( IsNPC() && Tovak_Animation_Table::IsFidgetAnim( m_eRequestedAnim ) )
        m_eRequestedAnim = TOVAK_ANIM_NULL;
    ForcePosture( ePosture );
    m_fTimeSincePostureChange = 0.0f;
}

// Who lies at a fence, a crate or a bench is a little way under its edge, and comes out from there as he rises. The edge of a
// board that reached into him, however little, would hold him for good.
void Tovak_ServerEntity_Human::MakeRoomToRise( int ePosture )
{
    constexpr float TOUCH = 0.002f;
    if ( ePosture >= GetPosture() || IsLocked() || !IsMovedByDynamics() || HasRoomToRise( ePosture, GetPosition(), TOUCH ) )
        return;

    const Mireo_Vector_3 xBack = -GetOrientation().GetColumn( 2 ).Horizontal().Normalised();
    const Mireo_Vector_3 xSide = { xBack.z, 0.0f, -xBack.x };
    for ( const float fMetres : { 0.15f, 0.3f, 0.45f } )
    {
        for ( const Mireo_Vector_3& xWay : { xBack, xSide, -xSide, -xBack } )
        {
            Mireo_Vector_3 xPlace;
            Mireo_Dynamics_System::TestMove( *m_pxDynamicObject->GetCollisionObject(), GetPosition(), xWay * fMetres, xPlace,
                                             m_pxDynamicObject->GetId() );
            if ( HasRoomToRise( ePosture, xPlace, TOUCH ) )
                return MoveByHand( xPlace );
        }
    }
}

bool Tovak_ServerEntity_Human::CanTakePosture( int ePosture ) const
{
    if ( ePosture < m_ePosture && m_pxDynamicObject && !HasRoomToRise( ePosture, GetPosition(), HUMAN_TOUCH ) )
        return false;
    if ( ePosture != TOVAK_HUMAN_POSTURE_PRONE && m_ePosture != TOVAK_HUMAN_POSTURE_PRONE )
        return true;

    const Tovak_Weapon* const pxWeapon = GetWeaponSystem() ? GetWeaponSystem()->GetEquippedWeapon() : nullptr;
    return !pxWeapon || !( pxWeapon->IsSlinging() || pxWeapon->IsUnslinging() || pxWeapon->IsPuttingDownOnly() );
}

// Only what he doesn't fill yet is tested: his feet touch the slope that he is on, and his side the wall that he leans against.
// What reaches into him by less than fTouch is no obstacle.
bool Tovak_ServerEntity_Human::HasRoomToRise( int ePosture, const Mireo_Vector_3& xPlace, float fTouch ) const
{
    Mireo_AABB xRoom = Tovak_Extents::GetBoxExtents( Tovak_Extents::GetPostureBoxIndex( ePosture ) ).Grown( -fTouch );
    xRoom.MaxY = Tovak_Extents::GetBoxExtents( Tovak_Extents::GetPostureBoxIndex( m_ePosture ) ).MinY;
    return Mireo_Dynamics_System::CanPlaceCollisionObjectAt( xPlace, Mireo_Collision_Box( xRoom ), m_pxDynamicObject->GetId() );
}

void Tovak_ServerEntity_Human::ForcePosture( int ePosture )
{
    if ( !MIREO_VERIFY( ePosture >= 0 && ePosture < TOVAK_NUM_HUMAN_POSTURES, "Unknown Posture" ) )
        ePosture = TOVAK_HUMAN_POSTURE_STAND;
    m_ePosture = m_abAIFlag[TOVAK_AIFLAG_PRONE_LOCK] ? TOVAK_HUMAN_POSTURE_PRONE : Tovak_Human_Posture{ ePosture };
    SetExtentsIndex( Tovak_Extents::GetPostureBoxIndex( m_ePosture ) );
}

void Tovak_ServerEntity_Human::SetFace( Tovak_BehaviourFlag eFace )
{
    for ( int iFlag = TOVAK_BEHAVIOUR_FACE_ANGRY; iFlag <= TOVAK_BEHAVIOUR_FACE_PAIN; ++iFlag )
        m_abBehaviourFlag[iFlag] = iFlag == eFace;
}

bool Tovak_ServerEntity_Human::StopMovement()
{
    for ( int iFlag = TOVAK_BEHAVIOUR_WEAPON_RAISED; iFlag <= TOVAK_BEHAVIOUR_HANDS_UP; ++iFlag )
        m_abBehaviourFlag[iFlag] = false;
    return false;
}

void Tovak_ServerEntity_Human::SetPosition( const Mireo_Vector_3& xPosition )
{
    MoveByHand( xPosition );
    Tovak_ServerEntity_Actor::SetPosition( xPosition );
    m_xFall = {};
    ForgetWaypoint();
}

void Tovak_ServerEntity_Human::MoveByHand( const Mireo_Vector_3& xPosition )
{
    if ( !m_pxDynamicObject )
        return;

    // What he touched at the old place says nothing of the new one.
    Mireo_Dynamic_Object& xBlock = *m_pxDynamicObject;
    xBlock.SetPosition( xPosition );
    xBlock.m_bCollided = xBlock.m_bOnGround = xBlock.m_bWasOnGround = xBlock.m_bOnFlatGround = xBlock.m_bBlockedByWall = false;
    m_bRagdollChecked = false;
}

void Tovak_ServerEntity_Human::SetInactive( bool bInactive )
{
    if ( Tovak_Director* const pxDirector = GetLeadingDirector(); pxDirector && bInactive && !IsInactive() )
        pxDirector->OnActorInactive( m_uGuid );
    Tovak_ServerEntity_Actor::SetInactive( bInactive );
}

// ---- Questions ----

float Tovak_ServerEntity_Human::GetMaxTurnRate() const
{
    return s_axHumanPostures[m_ePosture].m_fTurnRate;
}

Mireo_Vector_3 Tovak_ServerEntity_Human::GetTargetPosition() const
{
    if ( const Tovak_ClientEntity_Human* const pxClient = GetClientHuman() )
        return pxClient->GetTargetPoint();
    return GetPointAbove( IsDying() ? HUMAN_LYING_TARGET_HEIGHT : s_axHumanPostures[m_ePosture].m_fChestHeight );
}

int Tovak_ServerEntity_Human::GetNavigationNode() const
{
    if ( m_bTrackingWaypoint || ( m_iCurrentWaypoint != NO_WAYPOINT && !IsPlayer() ) )
        return m_iCurrentWaypoint;
    return Mireo_AI_Navigation_System::FindWaypoint( GetPosition() );
}

bool Tovak_ServerEntity_Human::HasContact() const
{
    const Mireo_Dynamic_Object& xBlock = *m_pxDynamicObject;
    return xBlock.m_bCollided || xBlock.m_bOnGround || xBlock.m_bWasOnGround || xBlock.m_bOnFlatGround || xBlock.m_bBlockedByWall;
}

bool Tovak_ServerEntity_Human::IsFalling() const
{
    constexpr float FALLING_SPEED = 4.0f;
    const bool bInFreeFall = IsMovedByDynamics() && !HasContact() && m_pxDynamicObject->GetVelocity().y > FALLING_SPEED;
    return !IsDestroyed() && ( bInFreeFall || m_xFall.m_bFallingFar );
}

bool Tovak_ServerEntity_Human::IsMovedByDynamics() const
{
    return m_pxDynamicObject && !m_pxDynamicObject->m_bIgnore && !m_pxDynamicObject->m_bIsInternetPlayer;
}

Tovak_Attachment* Tovak_ServerEntity_Human::GetAttachment()
{
    return m_pxAttachment.get();
}

const Tovak_Attachment* Tovak_ServerEntity_Human::GetAttachment() const
{
    return m_pxAttachment.get();
}

Tovak_ClientEntity_Human* Tovak_ServerEntity_Human::GetClientHuman() const
{
    return Tovak_ClientEntity_Human::FindByGuid( m_uGuid );
}

Tovak_Item_Type Tovak_ServerEntity_Human::GetEquippedItemType() const
{
    return GetWeaponSystem() ? GetWeaponSystem()->GetEquippedType() : TOVAK_ITEM_NULL;
}

int Tovak_ServerEntity_Human::GetHumanAnim( int iAnimType, uint32_t uRequestFlags, int ePosture ) const
{
    if ( !GetWeaponSystem() )
        return TOVAK_ANIM_NULL;
    return Tovak_Animation_Table::SelectHumanAnim( iAnimType, ePosture == TOVAK_HUMAN_POSTURE_NONE ? m_ePosture : ePosture,
                                                   GetEquippedItemType(), uRequestFlags );
}

uint32_t Tovak_ServerEntity_Human::ConvertAnimToHash( int iAnim ) const
{
    return Tovak_Animation_Table::GetAnimHash( iAnim );
}

int Tovak_ServerEntity_Human::ConvertHashToAnim( uint32_t uHash ) const
{
    return uHash == MIREO_HASH_ID_UNSET ? TOVAK_ANIM_NULL : Tovak_Animation_Table::GetAnimFromHash( uHash );
}
