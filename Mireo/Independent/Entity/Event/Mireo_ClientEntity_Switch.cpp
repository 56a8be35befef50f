#include "Entity/Event/Mireo_ClientEntity_Switch.h"

#include "Sound/Mireo_Sound_System.h"

namespace
{
constexpr float SWITCH_SOUNDS_OWN_RANGE = -1.0f;
}

bool Mireo_ClientEntity_Switch::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !MIREO_VERIFY( pxMessage, "No message" ) )
        return false;

    switch ( pxMessage->GetMsgID() )
    {
    case MIREO_MSG_SWITCH_CLIENTCREATE: OnCreateMessage( *pxMessage ); return true;
    case MIREO_MSG_CLIENTUPDATE: OnUpdateMessage( *pxMessage ); return true;
    default: return false;
    }
}

void Mireo_ClientEntity_Switch::OnCreateMessage( const Mireo_Message& xMessage )
{
    Mireo_Message_Switch_Create xCreate;
    if ( !ReadUpdate( xMessage, xCreate ) )
        return;

    m_iUseSoundID = xCreate.m_iUseSoundID;
    m_iLockedSoundID = xCreate.m_iLockedSoundID;
    m_fTimeSinceUse = xCreate.m_xUpdate.m_fTimeSinceUse;
    ApplyUpdate( xCreate.m_xUpdate.m_xObject, xMessage.m_fSentTime );
}

void Mireo_ClientEntity_Switch::OnUpdateMessage( const Mireo_Message& xMessage )
{
    Mireo_Message_Switch_Update xUpdate;
    if ( !ReadUpdate( xMessage, xUpdate ) )
        return;

    if ( xUpdate.m_fTimeSinceUse < m_fTimeSinceUse )
        PlaySound( m_iUseSoundID );
    m_fTimeSinceUse = xUpdate.m_fTimeSinceUse;
    if ( xUpdate.m_uSwitchFlags & Mireo_Message_Switch_Update::FLAG_USED_WHILE_DISABLED )
        PlaySound( m_iLockedSoundID );
    ApplyUpdate( xUpdate.m_xObject, xMessage.m_fSentTime );
}

void Mireo_ClientEntity_Switch::PlaySound( int iSoundID ) const
{
    if ( iSoundID != 0 )
        Mireo_Sound_System::PlayOneShot3DSound( iSoundID, &GetPosition(), SWITCH_SOUNDS_OWN_RANGE, SWITCH_SOUNDS_OWN_RANGE, 1.0f,
                                                1.0f );
}
