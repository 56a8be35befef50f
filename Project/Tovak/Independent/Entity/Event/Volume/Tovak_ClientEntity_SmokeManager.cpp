/*
 * Fades the strength of a set of smoke volumes. The create message brings the volumes, the present
 * alpha and the first target; later updates bring only a target and a speed. Both kinds end in
 * m_xChange, which Process reads to step the alpha and pass it on to the effects.
 */
#include "Entity/Event/Volume/Tovak_ClientEntity_SmokeManager.h"

#include "Core/Mireo_Timers.h"
#include "Entity/Event/Volume/Tovak_Message_SmokeManager.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Tovak_EntityClass.h"
#include "Network/Mireo_Message.h"
#include "Network/Tovak_MsgID.h"
#include "SpecialFX/Tovak_SFX_Env_Smoke.h"

Tovak_ClientEntity_SmokeManager::Tovak_ClientEntity_SmokeManager()
{
    m_usClassification = TovakEntityClass_SmokeManager;
    Mireo_Entity_System::AddEntity( Mireo_Entity_System::s_xClientProcessList, this );
}

Tovak_ClientEntity_SmokeManager::~Tovak_ClientEntity_SmokeManager()
{
    Mireo_Entity_System::RemoveEntity( Mireo_Entity_System::s_xClientProcessList, this );
}

void Tovak_ClientEntity_SmokeManager::Process()
{
    const auto [fTarget, fSpeed] = m_xChange.Get();
    const float fStep = fSpeed * Mireo_Timers::GetGameFrameTime();
    // The clamp keeps a step from overshooting: from 0.5 with a step of 0.1, a target of 1 gives
    // 0.6 and a target of 0.55 gives 0.55. Once the two are equal, the volumes are no longer
    // written to.
    if ( m_fCurrentAlpha != fTarget )
        SetCurrentAlpha( std::clamp( fTarget, m_fCurrentAlpha - fStep, m_fCurrentAlpha + fStep ) );
}

bool Tovak_ClientEntity_SmokeManager::HandleMessage( const Mireo_Message* pxMessage )
{
    switch ( pxMessage ? pxMessage->GetMsgID() : uint16_t{ MIREO_MSG_NONE } )
    {
    case MIREO_MSG_CLIENTUPDATE:
        if ( Tovak_Message_SmokeManager xUpdate; MIREO_VERIFY( pxMessage->Read( xUpdate ), "Invalid smoke update" ) )
            ApplyUpdate( xUpdate, pxMessage->m_fSentTime );
        return true;
    case TOVAK_MSG_CLIENTCREATE:
        if ( Tovak_Message_SmokeManager_Create xCreate; MIREO_VERIFY( pxMessage->Read( xCreate ), "Invalid smoke manager" ) )
        {
            // The volumes must come before the alpha, because SetCurrentAlpha writes only to those
            // already listed. Process would not make up for it if the target equals the alpha.
            SetVolumes( std::move( xCreate.m_auVolumes ) );
            SetCurrentAlpha( Tovak_Message_SmokeManager::UnpackUnit( xCreate.m_usCurrentAlpha ) );
            ApplyUpdate( xCreate.m_xUpdate, pxMessage->m_fSentTime );
        }
        return true;
    default: return Mireo_ClientEntity::HandleMessage( pxMessage );
    }
}

void Tovak_ClientEntity_SmokeManager::ApplyUpdate( const Tovak_Message_SmokeManager& xUpdate, float fTime )
{
    SetTargetAlpha( Tovak_Message_SmokeManager::UnpackUnit( xUpdate.m_usTargetAlpha ),
                    Tovak_Message_SmokeManager::UnpackUnit( xUpdate.m_usChangeSpeed ), fTime );
}

void Tovak_ClientEntity_SmokeManager::SetCurrentAlpha( float fAlpha )
{
    m_fCurrentAlpha = fAlpha;
    for ( const uint32_t uVolume : m_auVolumes )
        Tovak_SFX_Env_Smoke::SetVolumeStrength( uVolume, fAlpha );
}
