/*
 * Shows a player from two sources. Update messages pass through OnUpdateMessage, which drops old
 * ones and applies the rest; a prediction instead moves a block of his own between BeginPrediction
 * and EndPrediction, and ShowPrediction passes its place to the interpolator after each step. Both
 * ways go through CalmTremble for a local player. The aim bend is worked out apart from the place,
 * from the local player's pitch or from the last two pitches received.
 */
#include "Entity/Player/Tovak_ClientEntity_Player.h"

#include "Core/Mireo_Approach.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Core/Mireo_Timers.h"
#include "Damage/Tovak_Damage_Message.h"
#include "Dynamics/Mireo_Dynamic_Object.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Entity/Tovak_EntityClass.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_Message_Player.h"
#include "Network/Tovak_MsgID.h"
#include "Weapons/Tovak_Inventory.h"

#include <utility>

namespace
{
constexpr float CLIENT_PLAYER_SLOWEST_FACING_TIME_SCALE = 0.5f;
constexpr float CLIENT_PLAYER_FULL_SHADE = 1.02f; // a little over 1, so that it is reached
constexpr float CLIENT_PLAYER_SHADE_RATE = 0.1f;
constexpr float CLIENT_PLAYER_AIM_DISTANCE = 200.0f;

constexpr float CLIENT_PLAYER_TREMBLE = 0.06f; // metres to either side
constexpr int CLIENT_PLAYER_TREMBLE_TURNS = 2; // from update to update; who only turns round does so once

// Radians, and radians a second.
constexpr float BEND_MOST_FIRST_PITCH = Mireo_Maths::Pi / 3;
constexpr float BEND_RELAX_RATE = Mireo_Maths::Pi;
constexpr float BEND_BODY_RATE = 1.5f;
constexpr float BEND_SPINE_RATE = 3.0f;
constexpr float BEND_BODY_SHARE = 0.95f;
constexpr float BEND_PRONE_DOWNWARDS_SHARE = 0.2f; // the ground is in the way
constexpr float s_afBendPostureScales[TovakPosture_Count] = { 1.0f, 0.8f, 0.5f };

// clang-format off
constexpr struct
{
    Tovak_AnimType m_eType;
    uint32_t m_uDirection;
} s_axWallHugAnims[] =
{
    { TOVAK_ANIMTYPE_HUG_LEFT,  0 }, { TOVAK_ANIMTYPE_HUG_LEFT,  TOVAK_ANIMFLAG_FORWARD }, { TOVAK_ANIMTYPE_HUG_LEFT,  TOVAK_ANIMFLAG_BACK },
    { TOVAK_ANIMTYPE_HUG_OUT,   0 }, { TOVAK_ANIMTYPE_HUG_OUT,   TOVAK_ANIMFLAG_LEFT },    { TOVAK_ANIMTYPE_HUG_OUT,   TOVAK_ANIMFLAG_RIGHT },
    { TOVAK_ANIMTYPE_HUG_RIGHT, 0 }, { TOVAK_ANIMTYPE_HUG_RIGHT, TOVAK_ANIMFLAG_FORWARD }, { TOVAK_ANIMTYPE_HUG_RIGHT, TOVAK_ANIMFLAG_BACK },
};
// clang-format on
static_assert( std::size( s_axWallHugAnims ) == TovakWallHug_Count - TovakWallHug_Left );

float Bend_Towards( float fAngle, float fTarget, float fRate )
{
    const float fMostStep = fRate * Mireo_Timers::GetGameFrameTime();
    return fAngle + std::clamp( fTarget - fAngle, -fMostStep, fMostStep );
}
}

// ---- Life ----

Tovak_ClientEntity_Player* Tovak_ClientEntity_Player::CreateFromMessage( const Mireo_Message* pxMessage )
{
    Tovak_Message_Player xRecord;
    // The message is checked and read before the player is made, so a bad one leaves no half-built
    // body behind. It must not be null.
    if ( !MIREO_VERIFY( pxMessage->GetMsgID() == TOVAK_MSG_CLIENTCREATE, "wrong message for a new player" ) ||
         !ReadUpdate( *pxMessage, xRecord ) )
        return nullptr;

    const Mireo_Message_PhysicalObject_Update& xPlace = xRecord.m_xHuman.m_xActor.m_xObject.m_xObject;
    Tovak_ClientEntity_Player* const pxPlayer = new Tovak_ClientEntity_Player;
    pxPlayer->SetPositionAndOrientation( xPlace.m_xPosition, xPlace.m_xOrientation.ToMatrix() );
    xRecord.Apply( *pxPlayer, pxMessage->m_fSentTime );
    pxPlayer->CreatePlayersBlock( MIREO_DYNAMIC_BLOCK_EXTERNAL );
    if ( pxPlayer->IsDead() )
        pxPlayer->InstantDeath();
    // Told last, when the body has its place, its state and its block.
    if ( Tovak_PlayerEntity* const pxLocalPlayer = pxPlayer->GetLocalPlayer() )
        pxLocalPlayer->OnBodyCreated( *pxPlayer );
    return pxPlayer;
}

Tovak_ClientEntity_Player::Tovak_ClientEntity_Player()
{
    m_usClassification = TovakEntityClass_Player;
    s_xPlayerList.Add( this );
    if ( Mireo_Network::IsPlayingOnInternet() && !GetLocalPlayer() )
        m_xPosAndOriInterpolator->EnableSpline();
}

Tovak_ClientEntity_Player::~Tovak_ClientEntity_Player()
{
    s_xPlayerList.Remove( this );
}

Mireo_Dynamic_Object* Tovak_ClientEntity_Player::CreatePlayersBlock( MIREO_DYNAMIC_BLOCK_TYPE eType )
{
    CreateDynamics( eType );
    Mireo_Dynamic_Object* const pxBlock = GetDynamicObject();
    // There may be no block; null is then handed on, and BeginPrediction gives up before it has
    // changed the prediction.
    if ( pxBlock )
        pxBlock->m_bCollisionLayer = pxBlock->m_bWalker = true;
    return pxBlock;
}

// ---- Prediction ----

Mireo_Dynamic_Object* Tovak_ClientEntity_Player::BeginPrediction()
{
    if ( m_xPrediction )
    {
        // The block goes on from where it is. Its shape is exchanged just when his extents have
        // become another object.
        Mireo_Dynamic_Object* const pxBlock = GetDynamicObject();
        if ( pxBlock->GetCollisionObject() != GetExtents() )
            pxBlock->SetCollisionObject( GetExtents() );
        return pxBlock;
    }

    Mireo_Dynamic_Object* const pxBlock = CreatePlayersBlock( MIREO_DYNAMIC_BLOCK_DYNAMIC );
    if ( !pxBlock )
        return nullptr;
    pxBlock->m_bCanStep = pxBlock->m_bIsInternetPlayer = true;
    pxBlock->SetPosition( GetLastReportedPosition() );
    pxBlock->SetVelocity( {} );
    pxBlock->SetDriveVelocity( {} );
    // From here on HasOwnDynamics is true. He is due at the block's place now, with no velocity,
    // until ShowPrediction gives him a way to go.
    m_xPrediction = { pxBlock->GetPosition(), {}, Mireo_Timers::GetNetworkTime() };
    SetTimeLagType( MIREO_TIME_LAG_NONE );
    return pxBlock;
}

void Tovak_ClientEntity_Player::EndPrediction()
{
    // May be called when no prediction is running, as Teleport does without asking.
    m_xPrediction.reset();
    SetTimeLagType( MIREO_TIME_LAG_NORMAL );
}

// His picture is on the way to where he is for as long as a step takes, and waits there for the next: did it run on, a machine that
// draws slowly or unevenly would show him ever further off. Shown there at once, it would leap to and fro with him in a corner.
void Tovak_ClientEntity_Player::ShowPrediction( float fSeconds )
{
    const Mireo_Vector_3 xPlace = CalmTremble( GetDynamicObject()->GetPosition() );
    // The velocity covers what is left from the place where he is drawn now, so an error in the
    // last step is made good in this one. From 0.3 metres off, with a step of 0.05 seconds, it is
    // 6 metres a second. The seconds must be more than 0, and BeginPrediction must have returned a
    // block.
    m_xPrediction = { xPlace, ( xPlace - GetPosition() ) / fSeconds, Mireo_Timers::GetNetworkTime() + fSeconds };
    FollowPrediction();
}

void Tovak_ClientEntity_Player::FollowPrediction()
{
    // The interpolator's delay is taken off the time, so that he arrives when the step ends and
    // not that much later.
    AddInterpolationSample( m_xPrediction->m_xPosition, Mireo_Quat::FromMatrix( GetDynamicObject()->GetOrientation() ),
                            m_xPrediction->m_xVelocity,
                            m_xPrediction->m_fArrivalTime - Mireo_PosAndOriInterpolator::DELAY_SECONDS );
}

void Tovak_ClientEntity_Player::Teleport( Mireo_Vector_3 xPosition, Mireo_Matrix_3x3 xOrientation )
{
    // Did the prediction survive the jump, the next update would call FollowPrediction and draw
    // him back to the old place.
    EndPrediction();
    SetPositionAndOrientation( xPosition, xOrientation );
}

// ---- Frame ----

void Tovak_ClientEntity_Player::SetFacingFromCamera( const Mireo_Matrix_3x3& xCameraOrientation )
{
    if ( GetAnimRequestFlag() || GetStatus().m_bLimitedTurn || GetWallHugState() != TovakWallHug_None ||
         Mireo_Timers::GetTimeScale() < CLIENT_PLAYER_SLOWEST_FACING_TIME_SCALE )
    {
        return;
    }
    // Only the heading is taken from the camera, or the whole body would tilt when it looks up or
    // down.
    SetOrientationForThisFrame( Mireo_Euler_3{ 0.0f, Mireo_Euler_3::FromMatrix( xCameraOrientation ).y, 0.0f }.ToMatrix() );
}

void Tovak_ClientEntity_Player::Render()
{
    // The target is 1.02 less his concealment: 0.62 for 0.4. Fully seen, he gets nearer to 1.02,
    // and the clamp holds him at 1.
    m_fRenderShade = std::clamp( Mireo_Approach( m_fRenderShade, CLIENT_PLAYER_FULL_SHADE - GetStatus().m_fConcealment,
                                                 CLIENT_PLAYER_SHADE_RATE, Mireo_Timers::GetGameFrameTime() ),
                                 0.0f, 1.0f );
    Tovak_ClientEntity_Human::Render();
}

// The upper body takes its share of the pitch, and the head the rest.
void Tovak_ClientEntity_Player::UpdateAimBend( bool bRelax )
{
    if ( bRelax )
    {
        // Half a turn a second: a head bent by a quarter turn is straight after half a second. The
        // aim angles and the applied pitch are left alone meanwhile.
        m_xLookAngles = { Bend_Towards( m_xLookAngles.x, 0.0f, BEND_RELAX_RATE ),
                          Bend_Towards( m_xLookAngles.y, 0.0f, BEND_RELAX_RATE ), 0.0f };
        return ApplyLookAngles();
    }

    const Tovak_PlayerEntity* const pxLocalPlayer = GetLocalPlayer();
    constexpr float MAX_PITCH = Tovak_Msg_Player_Commands::MAX_PITCH;
    // Kept before the posture scales it down, because GetViewPitch and GetAimPoint need the real
    // aim and not the bend of the body.
    m_fAppliedPitch = std::clamp( pxLocalPlayer ? pxLocalPlayer->GetAimPitch() : GetReplicatedPitch(), -MAX_PITCH, MAX_PITCH );
    const float fPitch = m_fAppliedPitch * s_afBendPostureScales[GetPosture()];

    if ( pxLocalPlayer ? pxLocalPlayer->IsInFirstPersonMode() : m_bFirstPerson )
    {
        const bool bIntoGround = GetPosture() == TovakPosture_Prone && fPitch < 0.0f;
        // For an fPitch of 0.4 the body aims for 0.38. Lying down with -0.3 it aims for -0.057
        // instead of -0.285, and the head is left with the rest. The turn starts from the share of
        // the last frame.
        m_xAimAngles.x = Bend_Towards(
            m_fBodyPitch, fPitch * BEND_BODY_SHARE * ( bIntoGround ? BEND_PRONE_DOWNWARDS_SHARE : 1.0f ), BEND_BODY_RATE );
        ApplyAimAngles();
    }
    m_fBodyPitch = m_xAimAngles.x;
    // The head makes up for what the body has actually reached, not for its target. It turns twice
    // as fast, so it carries most of a sudden change at first and gives it back as the body
    // follows.
    m_xLookAngles = { Bend_Towards( m_xLookAngles.x, fPitch - m_fBodyPitch, BEND_SPINE_RATE ), 0.0f, 0.0f };
    ApplyLookAngles();
}

float Tovak_ClientEntity_Player::GetReplicatedPitch() const
{
    // There is no interval after the first sample, or between two of the same time. The latest
    // pitch then counts at once, and nothing is divided by zero.
    const float fInterval = m_xLatestPitch.m_fTime - m_xPreviousPitch.m_fTime;
    if ( fInterval <= 0.0f )
        return m_xLatestPitch.m_fPitch;

    // The way from the previous pitch to the latest starts when the latest arrives and takes as
    // long as lay between their sendings. From 0.1 to 0.3, sent 0.1 seconds apart, it shows 0.2
    // after 0.05 seconds. When the next is late it waits at the latest and does not run on.
    const float fShare = std::clamp( ( Mireo_Timers::GetTotalGameTime() - m_fPitchArrivalTime ) / fInterval, 0.0f, 1.0f );
    return Mireo_Maths::Lerp( m_xPreviousPitch.m_fPitch, m_xLatestPitch.m_fPitch, fShare );
}

bool Tovak_ClientEntity_Player::PlayWallHugAnim()
{
    if ( GetWallHugState() == TovakWallHug_None )
        return false;

    // The rows must stand in the order of the TovakWallHug values from TovakWallHug_Left on. The
    // static_assert checks their number, not their order.
    const auto& [eType, uDirection] = s_axWallHugAnims[GetWallHugState() - TovakWallHug_Left];
    const int eState = SelectAnimState( eType, uDirection );
    // An animation that is playing already is left to run, or it would start again at each call.
    if ( MIREO_VERIFY( eState != TOVAK_ANIM_NULL, "Couldn't find wall hugging anim" ) && eState != GetPrimaryAnim() )
        PlayPrimaryAnim( eState, true );
    return true;
}

// ---- Events ----

bool Tovak_ClientEntity_Player::HandleMessage( const Mireo_Message* pxMessage )
{
    const uint16_t usMsgID = pxMessage ? pxMessage->GetMsgID() : uint16_t{ MIREO_MSG_NONE };
    if ( ( usMsgID == MIREO_MSG_CLIENTUPDATE || usMsgID == TOVAK_MSG_RESPAWN_RESET ) && Tovak_Game_Mode::IsGameNetworked() )
        HoldFade();

    switch ( usMsgID )
    {
    case MIREO_MSG_CLIENTUPDATE:
    case TOVAK_MSG_CLIENTCREATE: OnUpdateMessage( *pxMessage ); return true;
    case TOVAK_MSG_RESPAWN_RESET: return true;
    case TOVAK_MSG_PLAYER_POSTURE:
        // The posture picks a scale out of s_afBendPostureScales, so one beyond the table must not
        // get through.
        if ( TovakPosture ePosture;
             MIREO_VERIFY( pxMessage->Read( ePosture ) && ePosture < TovakPosture_Count, "Invalid posture" ) )
            SetPosture( ePosture, pxMessage->m_fSentTime );
        return true;
    case TOVAK_MSG_TELEPORT:
        // A teleport that is older than the place he has already does not stop the prediction. The
        // base class gets the message either way.
        if ( !HasNewerPlace( pxMessage->m_fSentTime ) )
            EndPrediction();
        [[fallthrough]];
    default: return Tovak_ClientEntity_Human::HandleMessage( pxMessage );
    }
}

void Tovak_ClientEntity_Player::OnUpdateMessage( const Mireo_Message& xMessage )
{
    Tovak_Message_Player xRecord;
    if ( !ReadUpdate( xMessage, xRecord ) )
        return;
    // What is sent again until it arrives may be old news by then: he has moved on since, or is there already.
    const float fOldest = xMessage.GetMsgID() == TOVAK_MSG_CLIENTCREATE ? 0.0f : Tovak_Game_Client::s_fOldUpdateTolerance;
    // With a tolerance of 0.1 and a latest pitch of 5.0, an update sent at 4.95 is still taken,
    // while a create message of that time is dropped.
    if ( xMessage.m_fSentTime < m_xLatestPitch.m_fTime - fOldest )
        return;

    // During a prediction ShowPrediction calms his place itself. A second call here would compare
    // the steps of two different sources and spoil the count.
    if ( GetLocalPlayer() && !m_xPrediction )
    {
        Mireo_Vector_3& xPlace = xRecord.m_xHuman.m_xActor.m_xObject.m_xObject.m_xPosition;
        xPlace = CalmTremble( xPlace );
    }
    xRecord.Apply( *this, xMessage.m_fSentTime );
    // Asked after Apply, so that the state this record brings counts already.
    if ( IsDead() || IsHidden() )
        EndPrediction();
    if ( m_xPrediction )
        FollowPrediction(); // the place in the record is one that he has long left
}

// Who pushes against a corner is thrown to and fro by it in every frame, and his legs and the camera would shake with him. He is
// shown standing meanwhile, and is drawn along only by what leads further than that, until he lets go or really gets away.
Mireo_Vector_3 Tovak_ClientEntity_Player::CalmTremble( const Mireo_Vector_3& xPlace )
{
    const Mireo_Vector_3 xShown = GetLastReportedPosition();
    const Mireo_Vector_3 xStep = xPlace - xShown;
    const float fStep = xStep.Magnitude();
    // A negative product means that he turned by more than a right angle since the last step. The
    // exchange stores the new step as it hands out the old one, so this must run once for each new
    // place.
    const bool bTurnsBack = Mireo_Vector_3::DotProduct( xStep, std::exchange( m_xLastStep, xStep ) ) < 0.0f;
    // Letting go, or a step of more than 0.12 metres, ends the calm. Below that, two turns back in
    // a row start it, and a step onwards before the second clears the count. Once the count is
    // full, smaller steps no longer change it.
    if ( GetSpeed() == 0.0f || fStep > 2.0f * CLIENT_PLAYER_TREMBLE )
        m_iTurnsBack = 0;
    else if ( m_iTurnsBack < CLIENT_PLAYER_TREMBLE_TURNS )
        m_iTurnsBack = bTurnsBack ? m_iTurnsBack + 1 : 0;

    if ( m_iTurnsBack < CLIENT_PLAYER_TREMBLE_TURNS )
        return xPlace;
    // A step of 0.05 leaves him where he is. One of 0.1 moves him by 0.04, so that he trails 0.06
    // behind the real place. The division is reached with a step above 0.06, so not with zero.
    return fStep > CLIENT_PLAYER_TREMBLE ? xPlace - xStep * ( CLIENT_PLAYER_TREMBLE / fStep ) : xShown;
}

void Tovak_ClientEntity_Player::OnDamage( const Tovak_ImpactData& xImpact )
{
    Tovak_ClientEntity_Human::OnDamage( xImpact );
    Tovak_PlayerEntity* const pxLocalPlayer = GetLocalPlayer();
    if ( !pxLocalPlayer )
        return;

    // A partner is another player whose body is known on this machine. His hits go without an
    // indicator when the damage scale is 0.
    const bool bFromPartner =
        Tovak_Game_Mode::IsGameCoop() && xImpact.m_uAttacker != GetGuid() && FindByGuid( xImpact.m_uAttacker );
    const bool bIndicate = !bFromPartner || Tovak_Game_Mode::GetDamageScale() != 0.0f;
    // A shot that missed gets its indicator and sound, but does not shake the view.
    if ( xImpact.HasFlag( TOVAK_IMPACT_MISSED ) )
        return pxLocalPlayer->AddHitIndicatorAndSound( xImpact, Tovak_Inventory::IsScopedRifle( xImpact.m_eWeaponType ),
                                                       bIndicate );

    pxLocalPlayer->ShakeFromHit( xImpact );
    if ( !xImpact.HasFlag( TOVAK_IMPACT_NO_FRIENDLY_SCALE ) )
        pxLocalPlayer->AddHitIndicator( xImpact, bIndicate );
}

void Tovak_ClientEntity_Player::SetStatus( const Status& xStatus, float fTime )
{
    Tovak_PlayerEntity* const pxLocalPlayer = GetLocalPlayer();
    // Set stands first so that the status is stored for players of other machines too; the rest
    // concerns the local player's display.
    if ( !m_xStatus.Set( xStatus, fTime ) || !pxLocalPlayer )
        return;

    pxLocalPlayer->SetHudIcon( xStatus.m_bHudIcon, xStatus.m_bHudIconBlinks );
    if ( Tovak_Game_Mode::IsGameNetworked() )
        pxLocalPlayer->SetMultiplayerState( xStatus.m_eMultiplayerState );
}

void Tovak_ClientEntity_Player::SetPitch( float fPitch, bool bFirstPerson, float fTime )
{
    if ( fTime < m_xLatestPitch.m_fTime )
        return;

    const bool bFirst = m_xLatestPitch.m_fTime <= 0.0f;
    // Without this he would be seen to bend from level to his real pitch when he first appears.
    // The start is held to 60 degrees either way.
    if ( bFirst )
        m_fAppliedPitch = m_fBodyPitch = std::clamp( fPitch, -BEND_MOST_FIRST_PITCH, BEND_MOST_FIRST_PITCH );
    // The first sample stands in for its own predecessor, so that GetReplicatedPitch has no swing
    // up from 0 to show.
    m_xPreviousPitch = bFirst ? PitchSample{ fPitch, fTime } : m_xLatestPitch;
    m_xLatestPitch = { fPitch, fTime };
    m_fPitchArrivalTime = Mireo_Timers::GetTotalGameTime();
    m_bFirstPerson = bFirstPerson;
}

// ---- Questions ----

Tovak_PlayerEntity* Tovak_ClientEntity_Player::GetLocalPlayer() const
{
    return Tovak_Game_Core::FindPlayerByGuid( GetGuid() );
}

// Where another is seen to run he is no more: who ran behind him would bump into that, and be put right by the host all the way.
bool Tovak_ClientEntity_Player::IsSolidWhereShown() const
{
    // The local player is solid even when he runs; another one has to stand quite still.
    return GetLocalPlayer() || GetVelocityPerSecond() == Mireo_Vector_3{};
}

bool Tovak_ClientEntity_Player::IsRootedByAnimation() const
{
    return IsInPostureTransition() || GetPrimaryAnim() == TOVAK_ANIM_STAND_GRENADE_FIRE ||
           GetPrimaryAnim() == TOVAK_ANIM_CROUCH_GRENADE_FIRE;
}

bool Tovak_ClientEntity_Player::IsWeaponRaised() const
{
    const Tovak_PlayerEntity* const pxLocalPlayer = GetLocalPlayer();
    return pxLocalPlayer ? pxLocalPlayer->IsInSpecialState() : Tovak_ClientEntity_Human::IsWeaponRaised();
}

bool Tovak_ClientEntity_Player::IsRockRaised() const
{
    const Tovak_PlayerEntity* const pxLocalPlayer = GetLocalPlayer();
    return pxLocalPlayer ? pxLocalPlayer->IsUsingItem18() : Tovak_ClientEntity_Human::IsRockRaised();
}

bool Tovak_ClientEntity_Player::GetAimPoint( Mireo_Vector_3& xPoint ) const
{
    if ( Tovak_ClientEntity_Human::GetAimPoint( xPoint ) )
        return true;
    // In first person the base class has the last word. Otherwise a point 200 metres ahead is made
    // up below from the applied pitch and the body's heading.
    if ( m_bFirstPerson || IsDead() )
        return false;

    const Mireo_Euler_3 xAngles = { m_fAppliedPitch, Mireo_Euler_3::FromMatrix( GetOrientation() ).y, 0.0f };
    xPoint = GetPosition() + xAngles.ToMatrix().GetColumn( 2 ) * CLIENT_PLAYER_AIM_DISTANCE;
    return true;
}

bool Tovak_ClientEntity_Player::GetCameraVolume( Mireo_Vector_3& xViewVector, float& fHeight ) const
{
    const std::optional<CameraVolume>& xVolume = GetStatus().m_xCameraVolume;
    // Both outputs keep their values when he is in no such place.
    if ( !xVolume )
        return false;

    xViewVector = xVolume->m_xViewVector;
    fHeight = xVolume->m_fHeight;
    return true;
}
