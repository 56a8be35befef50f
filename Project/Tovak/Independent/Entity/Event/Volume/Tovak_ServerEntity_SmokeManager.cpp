/*
 * Fades the alpha of a set of smoke volumes on the server. Switching on or off sets the target
 * alpha to 1 or 0 and requests an update that carries target and speed; Process then moves the
 * current alpha there frame by frame. The create message, sent when a client asks for it, adds the
 * current alpha and the volumes, so that a client that joins in the middle of a fade goes on from
 * the same point.
 */
#include "Entity/Event/Volume/Tovak_ServerEntity_SmokeManager.h"

#include "Core/Mireo_Timers.h"
#include "Entity/Event/Volume/Tovak_Message_SmokeManager.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"

// The bool becomes 1 or 0 in both alphas, so the smoke starts at one end with no fade.
Tovak_ServerEntity_SmokeManager::Tovak_ServerEntity_SmokeManager( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_Event( bActive ), m_fCurrentAlpha( bActive ), m_fTargetAlpha( bActive )
{
    m_usClassification = TovakEntityClass_SmokeManager;
    AddToUpdateList( false );
}

void Tovak_ServerEntity_SmokeManager::Fields( Mireo_RecordCursor& xRecord )
{
    Tovak_ServerEntity_Event::Fields( xRecord );
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    for ( float* pfValue : { &m_fCurrentAlpha, &m_fTargetAlpha, &m_fChangeSpeed } )
        Tovak_CheckedField( xRecord, *pfValue, 0.0f, 1.0f );
    xRecord.CountedArray( m_auVolumes );
    Tovak_RequireOfRecord( xRecord, m_auVolumes.size() <= MAX_VOLUMES );
}

void Tovak_ServerEntity_SmokeManager::Process()
{
    const float fStep = m_fChangeSpeed * Mireo_Timers::GetGameFrameTime();
    // The target is cut to within one step of the current alpha, which therefore cannot overshoot.
    // With a step of 0.02, 0.5 goes to 0.52 on the way to 1, and 0.99 goes to exactly 1. The step
    // must not be negative, or the bounds would change places.
    m_fCurrentAlpha = std::clamp( m_fTargetAlpha, m_fCurrentAlpha - fStep, m_fCurrentAlpha + fStep );
}

void Tovak_ServerEntity_SmokeManager::Update()
{
    SendMessage( Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, PackUpdate(), m_usClassification ),
                 MIREO_DEST_CLIENT_ENTITY );
}

Tovak_Message_SmokeManager Tovak_ServerEntity_SmokeManager::PackUpdate() const
{
    MIREO_ASSERT( m_fTargetAlpha >= 0.0f && m_fTargetAlpha <= 1.0f, "Target alpha out of range" );
    MIREO_ASSERT( m_fChangeSpeed >= 0.0f && m_fChangeSpeed <= 1.0f, "Alpha change speed out of range" );
    return { Tovak_Message_SmokeManager::PackUnit( m_fTargetAlpha ), Tovak_Message_SmokeManager::PackUnit( m_fChangeSpeed ) };
}

void Tovak_ServerEntity_SmokeManager::SendCreateMessage() const
{
    MIREO_ASSERT( m_fCurrentAlpha >= 0.0f && m_fCurrentAlpha <= 1.0f, "Current Alpha value out of range" );
    const Tovak_Message_SmokeManager_Create xCreate = { Tovak_Message_SmokeManager::PackUnit( m_fCurrentAlpha ), PackUpdate(),
                                                        m_auVolumes };
    SendReliably( Mireo_Network::CreateMessage( TOVAK_MSG_CLIENTCREATE, xCreate, m_usClassification ) );
}

bool Tovak_ServerEntity_SmokeManager::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !pxMessage || pxMessage->GetMsgID() != MIREO_MSG_REQUEST_CLIENTCREATE )
        return Tovak_ServerEntity_Event::HandleMessage( pxMessage );

    SendCreateMessage();
    return true;
}

void Tovak_ServerEntity_SmokeManager::OnActivated()
{
    m_fTargetAlpha = m_bActive; // the block of its activation may have switched it off again
    RequestOneUpdate();
}

void Tovak_ServerEntity_SmokeManager::Deactivate()
{
    // The current alpha stays as it is, and Process thins the smoke out: from 1, at the default
    // speed of 0.2, in five seconds.
    m_fTargetAlpha = 0.0f;
    RequestOneUpdate();
    Tovak_ServerEntity_Event::Deactivate();
}

void Tovak_ServerEntity_SmokeManager::OnDestruct()
{
    Tovak_ServerEntity_Event::OnDestruct();
    Destroy(); // its client halves too
}
