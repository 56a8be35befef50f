// Whom a local player's camera shows, and what happens to the picture once it is placed.

#include "Entity/Player/Tovak_PlayerEntity.h"

#include "Camera/Mireo_Camera.h"
#include "Camera/Tovak_CameraEffects.h"
#include "Camera/Tovak_Camera_System.h"
#include "Camera/Tovak_ShakeProfile.h"
#include "Core/Mireo_Timers.h"
#include "Damage/Tovak_Damage_Message.h"
#include "Entity/Event/Tovak_ClientEntity_BulletCam.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Los/Tovak_LOS.h"
#include "Multiplayer/Tovak_Game_Client_Network.h"

#include <utility>

namespace
{
constexpr float VIEWING_KILLER_SECONDS = 5.0f; // of the deadcam; then he watches the others
constexpr float VIEWING_FADE_SECONDS = 0.2f;
constexpr float VIEWING_PULSES_PER_SECOND = 3.0f; // while he is protected after a spawn
constexpr float VIEWING_PULSE_FADE = 0.6f;
constexpr size_t VIEWING_MAX_CANDIDATES = 8;

constexpr int VIEWING_SHAKE_OF_BLOW = 4;
constexpr int VIEWING_SHAKE_OF_WOUND = 2;
constexpr float VIEWING_SMALLEST_BLAST = 0.1f; // metres

// Metres from his head or the air above it, from where the camera looks over his cap with a wall behind it. Nearer, a body would
// fill the picture, so one sees through it; and from within it isn't drawn.
constexpr float VIEWING_ABOVE_HEAD = 0.3f;
constexpr float VIEWING_SOLID_FROM = 0.45f;
constexpr float VIEWING_GONE_WITHIN = 0.2f;

// One also sees through him while his back hides an enemy whom he sees, or what is ahead, and so long afterwards, or he would
// flicker. What is ahead he hides for a moment in every doorway, where the camera dips: that doesn't count.
constexpr float VIEWING_GHOST_FADE = 0.55f;
constexpr float VIEWING_GHOST_REACH = 30.0f; // metres: farther, an enemy is so small that one sees no reason for it
constexpr float VIEWING_GHOST_SECONDS = 1.0f;
constexpr float VIEWING_AHEAD_SECONDS = 0.5f; // so long after he hid what is ahead: longer than a step
constexpr float VIEWING_AHEAD_MOMENT = 0.25f; // of seconds
constexpr float VIEWING_ABOVE_AIM = 0.08f;    // metres on each metre ahead; his cap may touch the picture's middle as he runs
constexpr float VIEWING_BIG_HEAD = 0.85f;     // metres: so near, it hides a door
constexpr float VIEWING_HUGE_HEAD = 0.65f;    // metres: so near, it is a dark lump at the picture's edge, too
constexpr float VIEWING_HEAD_BESIDE = 0.55f;  // metres on each metre ahead: farther aside or below it is at the picture's edge
constexpr float VIEWING_HEAD_BELOW = 0.35f;

void Viewing_Shake( Tovak_CameraEffects& xEffects, int iStrength, float fShare )
{
    const Tovak_ShakeProfile& xProfile = Tovak_ShakeProfile::Get( iStrength );
    xEffects.AddShake( Mireo_Maths::RandomUnitVector3() * ( xProfile.m_fAmplitude * fShare ), xProfile.m_fFrequency,
                       xProfile.m_fFrequency, xProfile.m_fDamping );
}

void Viewing_SetFade( Tovak_ClientEntity_Player& xBody, float fFade )
{
    xBody.SetFade( 1.0f - fFade );
    xBody.SetRenderableFlag( Mireo_Entity_Renderable::RENDERABLE_SEEN_THROUGH, fFade > 0.0f );
}

// Who stands right before the camera, or in it, would fill the picture; and who stands on its way to the man whom it shows would
// hide him and what he aims at. Through his own eyes and from a bullet's they are seen.
void Viewing_HideBystanders( const Mireo_Vector_3& xCamera, const Mireo_Vector_3& xShown, bool bFromBehind )
{
    constexpr float REACH = 0.75f, CROWN = 0.35f; // above his eyes
    constexpr float BESIDE_HIM = 0.75f;           // so little farther back they stand beside him, and not behind him
    constexpr float GHOST = 0.25f;
    Mireo_Vector_3 xWay = ( xShown - xCamera ).Horizontal();
    const float fWay = std::max( xWay.Normalise() - BESIDE_HIM, 0.0f );
    Tovak_ClientEntity_Human::s_xHumanList.ForEach( [&]( Tovak_ClientEntity_Human& xHuman ) {
        if ( xHuman.IsPlayer() || xHuman.IsDead() )
            return;
        const Mireo_Vector_3 xToEyes = xHuman.GetHeadPoint() - xCamera, xAway = xToEyes.Horizontal();
        const float fAlong = std::clamp( Mireo_Vector_3::DotProduct( xAway, xWay ), 0.0f, fWay );
        const bool bHides = bFromBehind && xToEyes.y < CROWN && ( xAway - xWay * fAlong ).Magnitude() < REACH;
        xHuman.SetTargetAlpha( !bHides ? 1.0f : xAway.Magnitude() < REACH ? 0.0f : GHOST );
    } );
}

Mireo_LOS_InputData Viewing_Aim( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo, uint32_t uIgnoredEntity )
{
    Mireo_LOS_InputData xRay = { xFrom, xTo - xFrom, uIgnoredEntity };
    xRay.m_fMaxLength = xRay.m_xDirection.Normalise();
    return xRay;
}

bool Viewing_Covers( Tovak_ClientEntity_Player& xBody, const Mireo_Vector_3& xCamera, const Mireo_Vector_3& xPoint )
{
    const Mireo_LOS_InputData xRay = Viewing_Aim( xCamera, xPoint, MIREO_GUID_UNREGISTERED );
    Mireo_LOS_OutputData xBack = { .m_fDistanceToIntersection = xRay.m_fMaxLength };
    return xBody.LineCheck( xRay, xBack );
}

// Below a ceiling, as on stairs, the camera can't look over his cap.
bool Viewing_HidesWayAhead( Tovak_ClientEntity_Player& xBody, const Tovak_Camera_System& xCamera )
{
    const Mireo_Matrix_3x3& xView = xCamera.GetOrientation();
    const Mireo_Vector_3 xAhead = xView.GetColumn( 2 ) - xView.GetColumn( 1 ) * VIEWING_ABOVE_AIM;
    return Viewing_Covers( xBody, xCamera.GetPosition(), xCamera.GetPosition() + xAhead * VIEWING_GHOST_REACH );
}

// Before a wall the camera looks past his cap, but from so near that his head may fill a good part of the picture.
bool Viewing_HasBigHead( const Tovak_ClientEntity_Player& xBody, const Tovak_Camera_System& xCamera )
{
    const Mireo_Vector_3 xHead = xCamera.GetOrientation().InverseRotate( xBody.GetHeadPoint() - xCamera.GetPosition() );
    const bool bAmid = std::abs( xHead.x ) < xHead.z * VIEWING_HEAD_BESIDE && std::abs( xHead.y ) < xHead.z * VIEWING_HEAD_BELOW;
    return xHead.Magnitude() < ( bAmid ? VIEWING_BIG_HEAD : VIEWING_HUGE_HEAD );
}

// Whether an enemy's head or chest, which he sees, is behind his own back in the picture.
bool Viewing_HidesEnemy( Tovak_ClientEntity_Player& xBody, const Mireo_Vector_3& xCamera )
{
    const auto fnIsInSight = [&]( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xPoint, uint32_t uGuid ) {
        return Tovak_LOS::TestWorldAndEntities( Viewing_Aim( xFrom, xPoint, xBody.GetGuid() ), uGuid, true ).m_uHitEntity ==
               uGuid;
    };

    bool bHides = false;
    Tovak_ClientEntity_Human::s_xHumanList.ForEach( [&]( const Tovak_ClientEntity_Human& xHuman ) {
        if ( bHides || &xHuman == &xBody || xHuman.IsDead() || xHuman.IsHidden() ||
             !Tovak_Game_Mode::AreOpponents( xBody.GetTeam(), xHuman.GetTeam() ) ||
             !xHuman.GetPosition().IsWithinDistanceSquared( xCamera, VIEWING_GHOST_REACH * VIEWING_GHOST_REACH ) )
            return;
        for ( const Mireo_Vector_3& xPoint : { xHuman.GetTargetPoint(), xHuman.GetHeadPoint() } )
            bHides = bHides || ( Viewing_Covers( xBody, xCamera, xPoint ) &&
                                 fnIsInSight( xBody.GetHeadPoint(), xPoint, xHuman.GetGuid() ) &&
                                 fnIsInSight( xCamera, xPoint, xHuman.GetGuid() ) );
    } );
    return bHides;
}
}

void Tovak_PlayerEntity::UpdateCamera()
{
    Tovak_ClientEntity_Player* const pxBody = GetClientEntity();
    if ( !pxBody || !m_pxCameraSystem )
        return;

    ChooseCameraMode( *pxBody );
    m_pxCameraSystem->Update();
    if ( !Tovak_Game_Core::IsPaused() )
        m_pxCameraEffects->ApplyShake( Mireo_Timers::GetGameFrameTime() );

    if ( IsInScopeMode() )
        UpdateScopeSway();
    else if ( !IsInBinocularMode() )
        UpdateViewedBody( *pxBody );
    UpdateBodyFade();
    Viewing_HideBystanders( m_pxCameraSystem->GetPosition(), pxBody->GetHeadPoint(), GetCameraMode() == TovakCamera_ThirdPerson );
    m_bFiredThisFrame = false;

    if ( IsAlive() && !pxBody->IsHidden() &&
         !MIREO_VERIFY( GetCameraMode() != TovakCamera_ThirdPersonSecond, "Bad camera mode." ) )
    {
        m_pxCameraSystem->SetThirdPersonMode( TovakCamera_ThirdPerson );
        m_pxCameraSystem->RestoreThirdPerson();
    }
}

void Tovak_PlayerEntity::ChooseCameraMode( const Tovak_ClientEntity_Player& xBody )
{
    Tovak_Camera_System& xCamera = *m_pxCameraSystem;
    const bool bBulletCamera = Tovak_ClientEntity_BulletCam::s_pxBulletCamInstance;
    if ( !Tovak_Camera_System::IsWaitingForMatch() )
    {
        if ( ShouldUseSpectatorMode() )
            xCamera.Follow( m_xViewing.m_uSpectateTargetGuid );
        else if ( !IsAlive() && xBody.IsCarried() )
            xCamera.Follow( xBody.GetCarriedByGuid() );
        else if ( !bBulletCamera && ShouldUseLookAtCamera( xBody ) )
            xCamera.LookAt( m_xViewing.m_uKillerGuid );
    }

    if ( IsAlive() && ( xCamera.GetMode() == TovakCamera_LookAt || xCamera.GetMode() == TovakCamera_Spectator ) )
        xCamera.RestoreThirdPerson();
    if ( xCamera.GetMode() == TovakCamera_External && !bBulletCamera )
        xCamera.SetMode( xCamera.m_eStoredMode );
}

bool Tovak_PlayerEntity::ShouldUseSpectatorMode() const
{
    const Tovak_MultiplayerPlayerState eState = GetMultiplayerState();
    return Tovak_Game_Mode::IsGameNetworked() &&
           ( eState == TovakPlayer_Spectate ||
             ( eState == TovakPlayer_Deadcam && m_xViewing.m_fDeadcamSeconds > VIEWING_KILLER_SECONDS ) );
}

bool Tovak_PlayerEntity::ShouldUseLookAtCamera( const Tovak_ClientEntity_Player& xBody ) const
{
    const bool bNetworked = Tovak_Game_Mode::IsGameNetworked();
    if ( bNetworked ? GetMultiplayerState() < TovakPlayer_Dying : IsAlive() )
        return false;
    if ( m_xViewing.m_uKillerGuid == GetGuid() && !( bNetworked && xBody.IsRagdoll() ) )
        return false;

    // He sees himself fall first.
    return Tovak_ClientEntity_Human::FindByGuid( m_xViewing.m_uKillerGuid ) &&
           ( xBody.IsRagdoll() || xBody.IsPrimaryAnimFinished() );
}

void Tovak_PlayerEntity::UpdateScopeSway()
{
    if ( std::exchange( m_xViewing.m_bSwayResetPending, false ) || !m_xHeartRate )
        return;

    m_pxCameraEffects->UpdateScopeSway(
        { m_xHeartRate->GetRate(), GetPosture(), IsHoldingBreath(), GetBreathTimer(), m_bFiredThisFrame },
        Tovak_Game_Core::IsPaused() ? 0.0f : Mireo_Timers::GetGameFrameTime() );
}

// In the modes that show a body from outside.
void Tovak_PlayerEntity::UpdateViewedBody( Tovak_ClientEntity_Player& xOwnBody )
{
    if ( IsAlive() && GetCameraMode() != TovakCamera_ThirdPersonSecond )
        xOwnBody.SetFacingFromCamera( m_pxCameraSystem->GetOrientation() );
    m_xViewing.m_bSwayResetPending = true;

    const uint32_t uViewed = GetCameraMode() == TovakCamera_Spectator ? m_pxCameraSystem->GetFollowedEntity() : GetGuid();
    if ( uViewed == m_xViewing.m_uViewedBodyGuid )
        return;

    if ( Tovak_ClientEntity_Player* const pxFormer = Tovak_ClientEntity_Player::FindByGuid( m_xViewing.m_uViewedBodyGuid ) )
        Viewing_SetFade( *pxFormer, 0.0f );
    m_xViewing.m_fBodyFade = 0.0f;
    m_xViewing.m_uViewedBodyGuid = uViewed;
}

void Tovak_PlayerEntity::UpdateBodyFade()
{
    Tovak_ClientEntity_Player* const pxBody = Tovak_ClientEntity_Player::FindByGuid( m_xViewing.m_uViewedBodyGuid );
    if ( !pxBody )
        return;

    const Mireo_Vector_3& xCamera = m_pxCameraSystem->GetPosition();
    Mireo_Vector_3 xNearest = pxBody->GetHeadPoint();
    xNearest.y = std::clamp( xCamera.y, xNearest.y - VIEWING_ABOVE_HEAD, xNearest.y );
    const float fDistance = ( xCamera - xNearest ).Magnitude();
    const float fNear = ( VIEWING_SOLID_FROM - fDistance ) / ( VIEWING_SOLID_FROM - VIEWING_GONE_WITHIN );
    const bool bBulletCamera = Tovak_ClientEntity_BulletCam::s_pxBulletCamInstance; // it may begin in his head, and that at once
    const float fWanted = IsInFirstPersonMode() && !bBulletCamera ? 0.0f : std::clamp( fNear, 0.0f, 1.0f );
    const float fStep = bBulletCamera ? 1.0f : Mireo_Timers::GetFrameTime() / VIEWING_FADE_SECONDS;
    float& fFade = m_xViewing.m_fBodyFade;
    fFade += std::clamp( fWanted - fFade, -fStep, fStep );

    if ( Tovak_Game_Mode::IsGameNetworked() && pxBody->GetGuid() == GetGuid() && pxBody->GetSpawnProtectionIndicator() > 0.0f )
    {
        const float fPhase = std::remainder( Mireo_Timers::GetNetworkTime() * VIEWING_PULSES_PER_SECOND, 1.0f );
        fFade = std::max( fFade, VIEWING_PULSE_FADE * ( 1.0f - std::max( fPhase, 0.0f ) ) );
    }
    UpdateGhost( *pxBody );
    Viewing_SetFade( *pxBody, std::max( fFade, m_xViewing.m_fGhostFade ) );
}

void Tovak_PlayerEntity::UpdateGhost( Tovak_ClientEntity_Player& xBody )
{
    float& fFade = m_xViewing.m_fGhostFade;
    float& fSeconds = m_xViewing.m_fGhostSeconds;
    if ( !IsAlive() || GetCameraMode() != TovakCamera_ThirdPerson )
    {
        fFade = fSeconds = m_xViewing.m_fAheadSeconds = 0.0f;
        return;
    }

    const float fFrame = Mireo_Timers::GetFrameTime(), fStep = fFrame / VIEWING_FADE_SECONDS;
    const bool bAhead = Viewing_HasBigHead( xBody, *m_pxCameraSystem ) || Viewing_HidesWayAhead( xBody, *m_pxCameraSystem );
    float& fAhead = m_xViewing.m_fAheadSeconds;
    fAhead = std::clamp( fAhead + ( bAhead ? fFrame : -fFrame ), 0.0f, VIEWING_AHEAD_MOMENT );

    fSeconds -= fFrame;
    if ( fAhead == VIEWING_AHEAD_MOMENT )
        fSeconds = std::max( fSeconds, VIEWING_AHEAD_SECONDS );
    if ( Viewing_HidesEnemy( xBody, m_pxCameraSystem->GetPosition() ) )
        fSeconds = VIEWING_GHOST_SECONDS;
    fFade = std::clamp( fFade + ( fSeconds > 0.0f ? fStep : -fStep ), 0.0f, VIEWING_GHOST_FADE );
}

bool Tovak_PlayerEntity::IsViewedBodyOpaque() const
{
    return !IsInFirstPersonMode() && m_xViewing.m_fBodyFade <= 0.0f;
}

void Tovak_PlayerEntity::ChooseSpectateTarget()
{
    std::array<uint32_t, VIEWING_MAX_CANDIDATES> auCandidates;
    size_t uCount = 0;
    size_t uCurrent = 0;
    Tovak_ClientEntity_Human::s_xHumanList.ForEach( [&]( const Tovak_ClientEntity_Human& xHuman ) {
        if ( uCount == auCandidates.size() || !Tovak_Game_Client_Network::IsFriendlyPlayer( xHuman.GetGuid() ) )
            return;
        if ( xHuman.GetGuid() == m_xViewing.m_uSpectateTargetGuid )
            uCurrent = uCount;
        auCandidates[uCount++] = xHuman.GetGuid();
    } );
    if ( uCount == 0 || !m_pxCameraSystem )
        return;

    const size_t uStep = IsPressed( TOVAK_ACTION_LEAN_LEFT ) ? 1 : IsPressed( TOVAK_ACTION_LEAN_RIGHT ) ? uCount - 1 : 0;
    const uint32_t uChosen = auCandidates[( uCurrent + uStep ) % uCount];
    if ( std::exchange( m_xViewing.m_uSpectateTargetGuid, uChosen ) != uChosen )
        m_pxCameraSystem->ForgetPlacement();
    m_pxCameraSystem->SetFollowedEntity( uChosen );
}

void Tovak_PlayerEntity::ShakeFromHit( const Tovak_ImpactData& xImpact )
{
    if ( !IsInFirstPersonMode() || Tovak_ClientEntity_BulletCam::s_pxBulletCamInstance )
        return;

    if ( xImpact.HasFlag( TOVAK_IMPACT_FIRE ) || xImpact.HasFlag( TOVAK_IMPACT_NO_FRIENDLY_SCALE ) )
        Viewing_Shake( *m_pxCameraEffects, VIEWING_SHAKE_OF_BLOW, 1.0f );
    else if ( xImpact.HasFlag( TOVAK_IMPACT_BULLET ) || xImpact.HasFlag( TOVAK_IMPACT_KNIFE ) )
        Viewing_Shake( *m_pxCameraEffects, VIEWING_SHAKE_OF_WOUND, 1.0f );
}

void Tovak_PlayerEntity::ApplyExplosionShake( const Mireo_Vector_3& xCentre, float fRadius, int iStrength )
{
    if ( Tovak_ClientEntity_BulletCam::s_pxBulletCamInstance || fRadius < VIEWING_SMALLEST_BLAST )
        return;

    const float fIntensity = 1.0f - ( GetPosition() - xCentre ).Magnitude() / fRadius;
    if ( MIREO_VERIFY( !std::isnan( fIntensity ), "The intensity of a shake is not a number" ) && fIntensity >= 0.0f )
        Viewing_Shake( *m_pxCameraEffects, iStrength, fIntensity * fIntensity );
}
