// A human's face and eyes, and the turn of his trunk towards what he aims at.

#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"

#include "Ai/Tovak_AI_Speech.h"
#include "Animation/Mireo_Animation.h"
#include "Animation/Tovak_Animation.h"
#include "Animation/Tovak_Animation_Table.h"
#include "Camera/Tovak_Camera_System.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Dynamic/Human/Tovak_Human_Layers.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Entity/Tovak_Message_Human.h"
#include "Game/Tovak_Game_Core.h"
#include "Weapons/Tovak_Inventory.h"

namespace
{
// Seconds.
constexpr float FACE_SCREAM_TIME = 0.5f;
constexpr float FACE_DEATH_SCREAM_TIME = 1.5f;
constexpr float FACE_SHORTEST_BLINK_PAUSE = 0.5f;
constexpr float FACE_SHORTEST_GAZE = 10.0f;

constexpr uint32_t FACE_ALWAYS_SCARED_GUID = 100044; // a level relies on it

constexpr float AIM_MAX_YAW = Mireo_Maths::DegToRad( 80.0f );
constexpr float AIM_MAX_PITCH = Mireo_Maths::Pi / 4.0f;
constexpr float AIM_YAW_RATE = 2.0f; // radians a second
constexpr float AIM_PITCH_RATE = 1.5f;
constexpr float AIM_CAMERA_REACH = 200.0f; // metres: so far ahead lies what a player's camera looks at
constexpr float AIM_CAMERA_LEAD = 0.15f;

// clang-format off
constexpr std::pair<uint32_t, int> s_axExpressions[] =
{
    { TovakHuman_FacePain,      TOVAK_ANIM_2ND_SPECIAL_FACE_PAIN },
    { TovakHuman_FaceSurprised, TOVAK_ANIM_2ND_SPECIAL_FACE_SURPRISED },
    { TovakHuman_FaceGloating,  TOVAK_ANIM_2ND_SPECIAL_FACE_GLOATING },
    { TovakHuman_FaceAngry,     TOVAK_ANIM_2ND_SPECIAL_FACE_ANGRY },
    { TovakHuman_FaceScared,    TOVAK_ANIM_2ND_SPECIAL_FACE_SCARED },
};
// clang-format on

void Aim_Approach( float& fAngle, float fWanted, float fRate )
{
    const float fStep = fRate * Mireo_Timers::GetGameFrameTime();
    fAngle = std::clamp( fWanted, fAngle - fStep, fAngle + fStep );
}
}

// ---- Face ----

void Tovak_ClientEntity_Human::UpdateFace()
{
    const int eFace = SelectFace();
    m_pxLayers->m_xFacial.Play( m_pxPrimaryAnim.get(), eFace, 0 );
    m_pxLayers->m_xFacial.Update( m_pxPrimaryAnim.get(), eFace );
}

int Tovak_ClientEntity_Human::SelectFace() const
{
    if ( m_fTimeSinceHit < ( IsDead() ? FACE_DEATH_SCREAM_TIME : FACE_SCREAM_TIME ) )
        return TOVAK_ANIM_2ND_SPECIAL_FACE_SCREAM;
    if ( IsDead() )
        return TOVAK_ANIM_NULL;
    if ( Tovak_AI_Speech::IsSpeaking( GetGuid() ) )
        return m_uLookTargetGuid != MIREO_GUID_UNREGISTERED ? TOVAK_ANIM_2ND_SPECIAL_FACE_SHOUT
                                                            : TOVAK_ANIM_2ND_SPECIAL_FACE_SPEAKING;

    for ( const auto& [uFlag, eFace] : s_axExpressions )
    {
        if ( HasAnimFlag( uFlag ) )
            return eFace;
    }
    if ( GetGuid() == FACE_ALWAYS_SCARED_GUID )
        return TOVAK_ANIM_2ND_SPECIAL_FACE_SCARED;
    return HasAnimFlag( TovakHuman_FaceSuspicious ) ? TOVAK_ANIM_2ND_SPECIAL_FACE_SUSPICIOUS : TOVAK_ANIM_NULL;
}

void Tovak_ClientEntity_Human::UpdateBlink()
{
    Tovak_Human_Layers& xLayers = *m_pxLayers;
    if ( IsDead() )
        return;

    xLayers.m_fBlinkTimer -= Mireo_Timers::GetGameFrameTime();
    if ( xLayers.m_iBlinkAnimHandle != MIREO_INVALID_HANDLE )
    {
        if ( m_pxPrimaryAnim->GetStatus( xLayers.m_iBlinkAnimHandle )->m_uFinished )
            StopBlink();
    }
    else if ( xLayers.m_fBlinkTimer <= 0.0f )
    {
        xLayers.m_fBlinkTimer =
            FACE_SHORTEST_BLINK_PAUSE + Mireo_Maths::RandomFloatInRange( 0.0f, Tovak_Human_Layers::BLINK_SPREAD );
        xLayers.m_iBlinkAnimHandle = m_pxPrimaryAnim->AddAnimationWithWeight(
            Tovak_Animation_Table::GetAnimHash( TOVAK_ANIM_2ND_SPECIAL_BLINK ), 1.0f, 0 );
        MIREO_ASSERT( xLayers.m_iBlinkAnimHandle != MIREO_INVALID_HANDLE, "Failed to play secondary anim" );
    }
}

void Tovak_ClientEntity_Human::StopBlink()
{
    if ( m_pxLayers->m_iBlinkAnimHandle != MIREO_INVALID_HANDLE )
        m_pxPrimaryAnim->RemoveAnimation( std::exchange( m_pxLayers->m_iBlinkAnimHandle, MIREO_INVALID_HANDLE ) );
}

void Tovak_ClientEntity_Human::UpdateEyes()
{
    Tovak_Human_Layers& xLayers = *m_pxLayers;
    if ( IsDead() )
        return;

    if ( m_uLookTargetGuid != MIREO_GUID_UNREGISTERED )
    {
        if ( !xLayers.m_bEyesAtRest )
            PlayEyeAnim( TOVAK_ANIM_EYE_REST );
        return;
    }

    xLayers.m_fEyeTimer -= Mireo_Timers::GetGameFrameTime();
    if ( xLayers.m_fEyeTimer <= 0.0f )
    {
        xLayers.m_fEyeTimer = FACE_SHORTEST_GAZE + Mireo_Maths::RandomFloatInRange( 0.0f, Tovak_Human_Layers::GAZE_SPREAD );
        PlayEyeAnim( Tovak_Animation::GetRandomEyeAnim() );
    }
}

void Tovak_ClientEntity_Human::PlayEyeAnim( int eState )
{
    m_pxLayers->m_bEyesAtRest = eState == TOVAK_ANIM_EYE_REST;
    for ( const Model& pxEye : m_apxLinkedEyes )
    {
        if ( pxEye )
            pxEye->PlayPrimaryDefaultTween( Tovak_Animation::GetEyeAnimHash( eState ),
                                            Tovak_Animation::IsAnimToPlayLooped( eState ), true );
    }
}

// ---- Aim ----

void Tovak_ClientEntity_Human::UpdateAim( bool bRelax )
{
    // A marksman on the ground aims with his whole body.
    const bool bLiesBehindRifle = !IsPlayer() && m_ePosture == TOVAK_HUMAN_POSTURE_PRONE &&
                                  Tovak_Inventory::IsRifle( Tovak_Item_Type{ m_eEquippedWeapon } );
    Mireo_Vector_3 xWanted = bRelax || bLiesBehindRifle || IsChangingWeapon() ? Mireo_Vector_3{} : GetWantedAimAngles();

    const Tovak_ClientEntity_Actor* const pxCarrier = Tovak_ClientEntity_Actor::FindByGuid( m_uCarriedByGuid );
    if ( xWanted.y == 0.0f && pxCarrier && !pxCarrier->IsHuman() )
        xWanted.y = m_xBoarding.m_fSeatYaw;

    Aim_Approach( m_xAimAngles.y, xWanted.y, AIM_YAW_RATE );
    Aim_Approach( m_xAimAngles.x, xWanted.x, AIM_PITCH_RATE );
    m_pxLayers->m_xLook.Update();
    ApplyAimAngles();
    if ( !bLiesBehindRifle )
        UpdateHeadLook( bRelax );
}

Mireo_Vector_3 Tovak_ClientEntity_Human::GetWantedAimAngles() const
{
    Mireo_Vector_3 xTarget;
    if ( !GetAimPoint( xTarget ) )
        return {};

    Mireo_Vector_3 xToTarget = xTarget - GetPosition();
    const Tovak_PlayerEntity* const pxPlayer = IsPlayer() ? Tovak_Game_Core::FindPlayerByGuid( GetGuid() ) : nullptr;
    if ( pxPlayer && pxPlayer->GetCameraSystem() && IsWeaponRaised() &&
         Tovak_Inventory::IsAutomaticGun( Tovak_Item_Type{ m_eEquippedWeapon } ) )
    {
        const Tovak_Camera_System& xCamera = *pxPlayer->GetCameraSystem();
        const Mireo_Vector_3 xLookedAt = xCamera.GetPosition() + xCamera.GetOrientation().GetColumn( 2 ) * AIM_CAMERA_REACH;
        xToTarget = ( xLookedAt - pxPlayer->GetPosition() ).Normalised() - GetOrientation().GetColumn( 2 ) * AIM_CAMERA_LEAD;
    }
    const Mireo_Vector_3 xWay = GetOrientation().InverseRotate( xToTarget.Horizontal() );
    const float fYaw = std::atan2( xWay.x, xWay.z );

    const float fPitch =
        IsPlayer() ? GetViewPitch() : std::asin( std::clamp( -( xTarget - GetTargetPoint() ).Normalised().y, -1.0f, 1.0f ) );
    return { std::clamp( fPitch, -AIM_MAX_PITCH, AIM_MAX_PITCH ), std::clamp( fYaw, -AIM_MAX_YAW, AIM_MAX_YAW ), 0.0f };
}

void Tovak_ClientEntity_Human::ApplyAimAngles()
{
    if ( !m_pxPrimaryAnim )
        return;
    m_pxPrimaryAnim->m_xSpineAngles = m_xAimAngles;
    m_pxLayers->m_xLook.ApplyToYaw( m_pxPrimaryAnim->m_xSpineAngles );
}

void Tovak_ClientEntity_Human::ApplyLookAngles()
{
    if ( m_pxPrimaryAnim )
        m_pxPrimaryAnim->m_xHeadAngles = m_xLookAngles;
}
