#include "Animation/Tovak_Animation_HumanTurret.h"

#include "Animation/Mireo_Animation.h"
#include "Animation/Tovak_Human_Bones.h"
#include "Core/Mireo_Approach.h"
#include "Core/Mireo_Timers.h"

#include <algorithm>
#include <utility>

namespace
{
// Radians a second, at most.
constexpr float TURN_RATE = 1.7f;
constexpr float RETURN_RATE = 6.8f;

constexpr float SMOOTHING = 0.1f;
constexpr float NEAR_ENOUGH = 0.01f;
}

Tovak_Animation_HumanTurret::Tovak_Animation_HumanTurret()
{
    m_xDeltaAnim.NumberOfBones = TOVAK_NUM_HUMAN_BONES;
    m_xDeltaAnim.m_fDuration = 1;
    m_xDeltaAnim.m_bAdditive = true;
    m_xDeltaAnim.BoneAnims.resize( TOVAK_NUM_HUMAN_BONES );
    for ( Mireo_BoneAnim& xBone : m_xDeltaAnim.BoneAnims )
        xBone.Allocate( 1, true );
    m_xDeltaAnim.MakeCompressedKeyFrames();
}

Tovak_Animation_HumanTurret::~Tovak_Animation_HumanTurret()
{
    Mireo_Animation::RemoveSecondaryFromAll( m_xDeltaAnim );
}

int Tovak_Animation_HumanTurret::Play( Mireo_Animation* pxAnimation )
{
    return pxAnimation ? pxAnimation->AddAnimationRecord( &m_xDeltaAnim, 1, MireoAnimationFlag_Loop ) : MIREO_INVALID_HANDLE;
}

void Tovak_Animation_HumanTurret::Start( float fTargetAngle )
{
    m_fTargetAngle = fTargetAngle;
    if ( !std::exchange( m_bActive, true ) )
        SetAngle( fTargetAngle );
}

void Tovak_Animation_HumanTurret::Stop()
{
    m_bActive = false;
    SetAngle( 0 );
}

void Tovak_Animation_HumanTurret::Update()
{
    if ( !m_bActive )
        return;

    if ( std::abs( m_fTargetAngle - m_fAngle ) <= NEAR_ENOUGH )
        return SetAngle( m_fTargetAngle );

    const float fSeconds = Mireo_Timers::GetGameFrameTime();
    const float fLargestStep = ( m_fTargetAngle == 0 ? RETURN_RATE : TURN_RATE ) * fSeconds;
    const float fNext = Mireo_Approach( m_fAngle, m_fTargetAngle, SMOOTHING, fSeconds );
    SetAngle( std::clamp( fNext, m_fAngle - fLargestStep, m_fAngle + fLargestStep ) );
}

void Tovak_Animation_HumanTurret::SetAngle( float fAngle )
{
    if ( std::exchange( m_fAngle, fAngle ) == fAngle )
        return;
    m_xDeltaAnim.BoneAnims[TOVAK_BONE_ROOT].KeyFrames[0].m_xRotation = Mireo_Quat::FromAxisAngle( fAngle, { 0, 1, 0 } );
    m_xDeltaAnim.RemakeCompressedKeyFrames();
}

void Tovak_Animation_HumanTurret::ApplyToYaw( Mireo_Vector_3& xSpineAngles ) const
{
    xSpineAngles.y -= m_fAngle;
}
