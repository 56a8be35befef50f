/*
 * Passes activation, deactivation and triggers on to the client half through Relay, which also
 * notes in m_bSwitched that the state may differ from the level's record. RepeatToClients relies
 * on that note to send the present state again. A list of the live controllers, kept by the
 * constructor and destructor, lets FindByPhonon look one up.
 */
#include "Entity/Event/Mireo_ServerEntity_SoundController.h"

#include "Core/Mireo_RecordCursor.h"
#include "Network/Mireo_Message.h"
#include "Network/Mireo_Network.h"

static constexpr uint32_t SOUNDCONTROLLER_VERSION = 0;

Mireo_ServerEntity_SoundController::Mireo_ServerEntity_SoundController( uint32_t uGuid, uint32_t uPhononID, bool bActive )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_Activatable( bActive ), m_uPhononID( uPhononID )
{
    m_usClassification = MireoEntityClass_SoundController;
    s_xSoundControllerList.Add( this );
}

Mireo_ServerEntity_SoundController::~Mireo_ServerEntity_SoundController()
{
    s_xSoundControllerList.Remove( this );
}

Mireo_ServerEntity_SoundController* Mireo_ServerEntity_SoundController::FindByPhonon( uint32_t uPhononID )
{
    return s_xSoundControllerList.FindIf( [=]( const auto& xController ) { return xController.m_uPhononID == uPhononID; } );
}

void Mireo_ServerEntity_SoundController::Fields( Mireo_RecordCursor& xRecord )
{
    Mireo_ServerEntity_Activatable::Fields( xRecord );
    PhononFields( xRecord, m_uPhononID );
}

// Static and apart from Fields, so this part can be read or written without a controller.
void Mireo_ServerEntity_SoundController::PhononFields( Mireo_RecordCursor& xRecord, uint32_t& uPhononID )
{
    const uint32_t uVersion = xRecord.Version( SOUNDCONTROLLER_VERSION );
    MIREO_ASSERT( uVersion <= SOUNDCONTROLLER_VERSION, "unknown sound controller version number" );
    xRecord.Field( uPhononID );
}

bool Mireo_ServerEntity_SoundController::ResetForMultiplayer()
{
    const bool bReset = Mireo_ServerEntity_Activatable::ResetForMultiplayer();
    // Comes after the base class's reset, so that the clients get the state it leaves.
    RepeatToClients();
    return bReset;
}

bool Mireo_ServerEntity_SoundController::HandleMessage( const Mireo_Message* pxMessage )
{
    // Set directly and not through Activate, which would send the clients a message of its own.
    if ( pxMessage && pxMessage->GetMsgID() == MIREO_MSG_TRIGGERED && !IsMarkedForDeletion() )
        m_bActive = true;
    return Mireo_ServerEntity_Activatable::HandleMessage( pxMessage );
}

void Mireo_ServerEntity_SoundController::Activate()
{
    Mireo_ServerEntity_Activatable::Activate();
    Relay( MIREO_MSG_ACTIVATE );
}

void Mireo_ServerEntity_SoundController::Deactivate()
{
    Mireo_ServerEntity_Activatable::Deactivate();
    Relay( MIREO_MSG_DEACTIVATE );
}

void Mireo_ServerEntity_SoundController::OnTriggered()
{
    Relay( MIREO_MSG_TRIGGERED );
}

void Mireo_ServerEntity_SoundController::Relay( uint16_t usMsgID )
{
    // Not part of the record, so it is false again in a newly loaded controller.
    m_bSwitched = true;
    SendReliably( Mireo_Network::AllocateMessage( usMsgID ) );
}

// Otherwise the level's record still holds, which every machine has.
void Mireo_ServerEntity_SoundController::RepeatToClients()
{
    // Past triggers aren't repeated, only the state that m_bActive has now.
    if ( m_bSwitched )
        Relay( m_bActive ? MIREO_MSG_ACTIVATE : MIREO_MSG_DEACTIVATE );
}
