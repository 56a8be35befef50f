#include "Entity/Static/Tovak_ClientEntity_AssassinationTarget.h"

#include "Core/Mireo_Timers.h"
#include "Entity/Tovak_EntityClass.h"

namespace
{
constexpr float TARGET_FALL_SECONDS = 0.7f;
}

Tovak_ClientEntity_AssassinationTarget::Tovak_ClientEntity_AssassinationTarget()
{
    m_usClassification = TovakEntityClass_AssassinationTarget;
    s_xTargetList.Add( this );
}

Tovak_ClientEntity_AssassinationTarget::~Tovak_ClientEntity_AssassinationTarget()
{
    s_xTargetList.Remove( this );
}

void Tovak_ClientEntity_AssassinationTarget::Reset()
{
    if ( m_bFalling )
        m_xShapeInstance.SetPositionAndOrientation( GetPosition(), GetOrientation() );
    m_bFalling = false;
    m_fFallSeconds = 0.0f;
}

// He has no ragdoll, and falls over backwards.
void Tovak_ClientEntity_AssassinationTarget::Process()
{
    Tovak_ClientEntity_StaticObject::Process();
    if ( !m_bFalling || m_fFallSeconds == TARGET_FALL_SECONDS )
        return;

    m_fFallSeconds = std::min( m_fFallSeconds + Mireo_Timers::GetGameFrameTime(), TARGET_FALL_SECONDS );
    const float fShare = m_fFallSeconds / TARGET_FALL_SECONDS;
    const Mireo_Quat xTilt = Mireo_Quat::FromAxisAngle( Mireo_Maths::Deg90 * fShare * fShare, { 1.0f, 0.0f, 0.0f } );
    m_xShapeInstance.SetPositionAndOrientation( GetPosition(), GetOrientation() * xTilt.ToMatrix() );
}
