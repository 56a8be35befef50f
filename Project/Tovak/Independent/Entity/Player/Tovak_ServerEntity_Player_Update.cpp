#include "Entity/Player/Tovak_ServerEntity_Player.h"

#include "Core/Mireo_LOS.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_BuildingVolume.h"
#include "Entity/Player/Tovak_WallRecognition.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Mission_System.h"
#include "Interface/Tovak_Action_Manager.h"
#include "Interface/Tovak_Auto_Targeting_System.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_Message_Player.h"
#include "Weapons/Tovak_Weapon_System_ServerPlayer.h"

namespace
{
constexpr float PLAYER_UPDATE_LONGEST_SILENCE = 5.0f; // seconds
constexpr float PLAYER_FACING_TIMEOUT = 2.0f;
constexpr float PLAYER_STILL_SPEED = 1.0f;

constexpr float PLAYER_SCOPE_CONE_SHARE = 0.25f; // of his field of view
constexpr float PLAYER_UNZOOMED_SCOPE_RANGE = 40.0f;

constexpr int PLAYER_HUG_RAYS = 8;
constexpr float PLAYER_OBSTACLE_RANGE = 2.5f;
constexpr float PLAYER_LEAN_COVER = 0.7f;
constexpr float PLAYER_OCTANT = Mireo_Maths::Deg360 / Tovak_ServerEntity_Player::NUM_OCTANTS;

constexpr float PLAYER_REVIVED_HEALTH_SHARE = 0.25f;
constexpr Mireo_Vector_3 PLAYER_REVIVE_ROOM = { 1.0f, 2.0f, 1.0f }; // to either side

// Nothing that is thrown, planted or launched is aimed for him.
bool Player_TakesAimHelp( Tovak_Item_Type eItem )
{
    return eItem != TOVAK_ITEM_EMPTYHANDS && !Tovak_Inventory::IsRocketLauncher( eItem ) &&
           !Tovak_Inventory::IsThrownFromHand( eItem ) && !Tovak_Inventory::IsPlantable( eItem );
}
}

void Tovak_ServerEntity_Player::Process()
{
    m_bPuppetFlagLatched = false;
    UpdateCommon();
    if ( Tovak_Game_Mode::IsGameNetworked() )
        UpdateMultiplayerState();
}

// A body that moves by packages has nothing new to tell between them.
void Tovak_ServerEntity_Player::Update()
{
    if ( m_pxRemoteTrack && !m_bUpdateDue )
        return;

    m_bUpdateDue = false;
    m_fTimeSinceUpdate = 0.0f;
    SendClientUpdate(
        Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, Tovak_Message_Player::Pack( *this ), m_usClassification ) );
}

void Tovak_ServerEntity_Player::UpdateCommon()
{
    const float fSeconds = Mireo_Timers::GetGameFrameTime();
    m_bFirstUpdateDone = true;
    m_bInBuilding = Tovak_ServerEntity_BuildingVolume::IsPointInside( GetPosition() );
    m_fIndoorFactor = Tovak_MoveRules::RampIndoorFactor( m_fIndoorFactor, m_bInBuilding, fSeconds );
    if ( Tovak_Game_Mode::IsGameNetworked() )
        UpdateSpawnProtection( fSeconds );

    m_fTimeSinceUpdate += Mireo_Timers::GetFrameTime();
    m_bUpdateDue |= !m_bInputReceived || m_fTimeSinceUpdate > PLAYER_UPDATE_LONGEST_SILENCE;

    m_pxWeaponSystem->Update();
    m_pxActionManager->Update();
    UpdateVisibility( fSeconds );
    UpdateStillness( fSeconds );
    UpdateAutoTargeting();
    UpdateWallHugState();
    ProbeForObstacle();
    if ( m_bReviveRequested && IsDestroyed() && Tovak_Game_Mode::IsGameCoop() )
        UpdateRevive();
    m_bFacingPending &= Mireo_Timers::GetTotalGameTime() - m_fFacingSentTime <= PLAYER_FACING_TIMEOUT;

    // What he was planting has been blown up, or has not survived a load. His machine still waits for the end of it.
    if ( IsLocked() && !GetLeadingDirector() )
        SendDirectorActionDone( false );

    Tovak_ServerEntity_Human::Process();
    if ( IsDestroyed() && Tovak_Game_Mode::IsGameCoop() )
        SetPosture( TOVAK_HUMAN_POSTURE_PRONE, false ); // so that he comes back lying
}

void Tovak_ServerEntity_Player::UpdateSpawnProtection( float fSeconds )
{
    m_fSpawnProtection = IsDestroyed() ? 0.0f : std::max( m_fSpawnProtection - fSeconds, 0.0f );
    const bool bVulnerable = m_fSpawnProtection <= 0.0f;
    m_bUpdateDue |= bVulnerable != HasObjectFlag( OBJECT_SOLID );
    SetObjectFlag( OBJECT_SOLID, bVulnerable );
}

void Tovak_ServerEntity_Player::UpdateVisibility( float fSeconds )
{
    m_xPerceivedPosition.Update( GetPosition(), fSeconds );
    m_xVisibility.Update( { .m_fSpeed = GetVelocity().Magnitude(),
                            .m_ePosture = static_cast<TovakPosture>( GetPosture() ),
                            .m_fShadow = m_fShadowAmount,
                            .m_bHuggingWall = IsHeldAgainstWall(),
                            .m_bLightingMission = Tovak_Mission_System::IsCurrentMissionFlag400() },
                          fSeconds );
    m_fConcealment = 1.0f - m_xVisibility.GetExposureTowards( GetLeanCoverFactor( GetOrientation().GetColumn( 2 ) ) );
}

void Tovak_ServerEntity_Player::UpdateStillness( float fSeconds )
{
    const bool bStill = GetVelocity().Magnitude() < PLAYER_STILL_SPEED;
    const bool bLyingLow = bStill && GetPosture() == TOVAK_HUMAN_POSTURE_PRONE && Tovak_Mission_System::IsCurrentMissionFlag400();
    m_fStillTime = bStill ? m_fStillTime + fSeconds : 0.0f;
    m_fProneStillTime = bLyingLow ? m_fProneStillTime + fSeconds : 0.0f;
    m_fIdleTime = m_bActionKey ? 0.0f : m_fIdleTime + fSeconds;
}

void Tovak_ServerEntity_Player::UpdateAutoTargeting()
{
    const bool bSuspended = !Player_TakesAimHelp( GetEquippedItemType() ) || m_abBehaviourFlag[TOVAK_BEHAVIOUR_ROCK_RAISED];
    m_pxAimHelp->Update( GetOrientation().GetColumn( 2 ), bSuspended );
    m_pxWeaponSystem->SetTarget( m_pxAimHelp->GetTarget() );
    m_abBehaviourFlag[TOVAK_BEHAVIOUR_LOOK_AT_TARGET] = m_pxAimHelp->IsLocked();
    if ( !Tovak_Game_Mode::IsAutoTargetingAllowed( GetGuid() ) )
        return;

    // Along the barrel: the body stays upright, and so narrow a cone around its facing misses whoever is above or below him.
    m_pxScopeTargetFinder->m_fCone = m_fFieldOfView * PLAYER_SCOPE_CONE_SHARE;
    m_pxScopeTargetFinder->m_fRange = Tovak_Game_Core::GetFieldOfView() / m_fFieldOfView * PLAYER_UNZOOMED_SCOPE_RANGE;
    m_pxScopeTargetFinder->Update( m_pxWeaponSystem->GetMuzzleOrientation().GetColumn( 2 ), bSuspended );
    m_uAimedTarget = GetTargetGuid() != MIREO_GUID_UNREGISTERED ? GetTargetGuid() : m_pxScopeTargetFinder->GetTarget();
}

// A hug begins with a command; here it follows how he moves, and ends.
void Tovak_ServerEntity_Player::UpdateWallHugState()
{
    using Walls = Tovak_WallRecognition;
    const Mireo_Vector_3 xLastVelocity = std::exchange( m_xLastVelocity, GetVelocity() );
    TovakWallHug& eHug = m_xMove.m_eWallHug;
    if ( eHug == TovakWallHug_None )
        return;

    const Mireo_Vector_3 xPoint = GetPosition() - Mireo_Vector_3{ 0.0f, Walls::REACH_HEIGHT, 0.0f };
    const std::optional<Tovak_WallSegment> xWall = Walls::RecogniseWall( xPoint, GetGuid(), Walls::REACH, PLAYER_HUG_RAYS );
    const TovakWallHug eSide =
        xWall && GetPosture() != TOVAK_HUMAN_POSTURE_PRONE
            ? Walls::GetStandingHug( Walls::GetWallAngle( xPoint, GetOrientation().GetColumn( 2 ), *xWall ) )
            : TovakWallHug_None;

    if ( GetVelocity().Magnitude() < Walls::MOVING_SPEED )
        eHug = eSide;
    else if ( eHug == eSide || Walls::GetStandingHug( eHug ) != eSide )
        eHug = Walls::GetMovingHug( eSide, GetVelocity(), GetOrientation() );
    else if ( Mireo_Vector_3::DotProduct( GetVelocity(), xLastVelocity ) < 0.0f )
        eHug = Walls::GetReversedHug( eHug );
}

// One direction a frame.
void Tovak_ServerEntity_Player::ProbeForObstacle()
{
    const float fAngle = m_iNextObstacleProbe * PLAYER_OCTANT;
    const Mireo_LOS_InputData xRay = {
        GetTargetPosition(), { std::cos( fAngle ), 0.0f, std::sin( fAngle ) }, GetGuid(), PLAYER_OBSTACLE_RANGE
    };
    m_xObstacles[m_iNextObstacleProbe] = Mireo_LOS::TestLOS( xRay ).m_fDistanceToIntersection < PLAYER_OBSTACLE_RANGE;
    m_iNextObstacleProbe = ( m_iNextObstacleProbe + 1 ) % NUM_OCTANTS;
}

void Tovak_ServerEntity_Player::UpdateRevive()
{
    if ( !MIREO_VERIFY( !IsAnybodyInTheWay(), "Unable to respawn - wait for actor to leave respawn position." ) ||
         !IsAnyPlayerAlive() )
        return;

    ResetHealth( PLAYER_REVIVED_HEALTH_SHARE );
    LieStill();
}

bool Tovak_ServerEntity_Player::IsAnybodyInTheWay() const
{
    const Mireo_AABB xRoom = Mireo_AABB::FromCentre( GetPosition(), PLAYER_REVIVE_ROOM );
    bool bAny = false;
    s_xGameActorList.ForEach( [&]( const Tovak_ServerEntity_Actor& xActor ) {
        bAny |= &xActor != this && !xActor.IsDestroyed() && !xActor.IsInactive() && xActor.IsSolid() &&
                xRoom.ContainsPoint( xActor.GetPosition() );
    } );
    return bAny;
}

void Tovak_ServerEntity_Player::LieStill()
{
    StopMovement();
    m_fStillTime = m_fProneStillTime = 0.0f;
}

float Tovak_ServerEntity_Player::GetVisibilityFrom( const Mireo_Vector_3& xPosition ) const
{
    return m_xVisibility.GetVisibilityTowards( GetLeanCoverFactor( xPosition - GetPosition() ) );
}

// He is covered by what stands at either edge of that octant, or just beyond it on the side that he leans away from.
float Tovak_ServerEntity_Player::GetLeanCoverFactor( const Mireo_Vector_3& xDirection ) const
{
    if ( !m_xLean.IsLeaning() || !xDirection.IsFinite() )
        return 0.0f;

    const int iOctant = static_cast<int>( std::floor( std::atan2( xDirection.z, xDirection.x ) / PLAYER_OCTANT ) ) + NUM_OCTANTS;
    const auto fnIsCovered = [&]( int iOffset ) { return m_xObstacles[( iOctant + iOffset ) % NUM_OCTANTS]; };
    return fnIsCovered( 0 ) || fnIsCovered( 1 ) || fnIsCovered( m_xLean.IsRight() ? 2 : -1 ) ? PLAYER_LEAN_COVER : 0.0f;
}
