/*
 * Runs an explosion's playing state and its clock, and tells the clients of each change.
 * Triggering looks up the template, sets m_fTimeLeft and sends a start; Process counts the time
 * down and untriggers at zero. A negative m_fTimeLeft means endless, so the countdown must not run
 * below zero. Process also sends the first message if nothing has gone out since construction or
 * since a record was read.
 */
#include "Entity/Object/Mireo_ServerEntity_Explosion.h"

#include "Core/Mireo_Timers.h"
#include "Entity/Object/Mireo_EffectRecords.h"
#include "Network/Mireo_Network.h"
#include "SpecialFX/Mireo_Explosion.h"
#include "SpecialFX/Mireo_Explosion_Template.h"

namespace
{
constexpr uint32_t EXPLOSION_ENTITY_OLDEST_VERSION = 3, EXPLOSION_ENTITY_VERSION = 3;
constexpr uint32_t EXPLOSION_STATE_CLIENTS_TOLD = 0x2;
constexpr float EXPLOSION_GRACE_SECONDS = 0.2f; // so that the stop never cuts its last phase short

const Mireo_Explosion_Template* ExplosionEntity_FindTemplate( uint32_t uID )
{
    const Mireo_Explosion_Template* const pxTemplate = Mireo_Explosion::GetTemplateByID( uID );
    MIREO_ASSERT( pxTemplate, "There is no explosion template %u", uID );
    return pxTemplate;
}
}

Mireo_ServerEntity_Explosion::Mireo_ServerEntity_Explosion( uint32_t uGuid, bool bActive, bool bPlaying )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_Effect( bActive )
{
    m_usClassification = MireoEntityClass_Explosion;
    // Started this way it has no length: m_fTimeLeft is still -1, so it plays until it is
    // untriggered or deactivated.
    m_bPlaying = bPlaying;
    s_xExplosionList.Add( this );
}

Mireo_ServerEntity_Explosion::~Mireo_ServerEntity_Explosion()
{
    s_xExplosionList.Remove( this );
}

void Mireo_ServerEntity_Explosion::Fields( Mireo_RecordCursor& xRecord )
{
    Mireo_ServerEntity_Activatable::Fields( xRecord );
    const uint32_t uVersion = xRecord.Version( EXPLOSION_ENTITY_VERSION );
    if ( !MIREO_VERIFY( uVersion >= EXPLOSION_ENTITY_OLDEST_VERSION && uVersion <= EXPLOSION_ENTITY_VERSION,
                        "Unrecognised Chunkbuffer version" ) )
        return xRecord.Fail();

    uint32_t uState = ( m_bPlaying ? STATE_PLAYING : 0 ) | ( m_bClientsTold ? EXPLOSION_STATE_CLIENTS_TOLD : 0 );
    xRecord.Field( m_uTemplateID, m_xOrientation, m_xPosition, m_fTimeLeft, uState );
    m_bPlaying = uState & STATE_PLAYING;
    // Whatever the record says, the clients count as untold after reading, so the next Process
    // describes the explosion to them afresh.
    if ( xRecord.IsReading() )
        m_bClientsTold = false;
}

void Mireo_ServerEntity_Explosion::Process()
{
    if ( !m_bClientsTold )
    {
        // A playing state without a template is dropped here, and the clients get a create without
        // a start.
        m_bPlaying = m_bPlaying && ExplosionEntity_FindTemplate( m_uTemplateID );
        Send( m_bPlaying ? COMMAND_START : COMMAND_CREATE_ONLY );
    }
    if ( !m_bPlaying || m_fTimeLeft < 0.0f )
        return;

    // Clamped, because a negative rest would mean endless: with 0.01 s left and a frame of 0.03 s
    // it becomes 0, and the explosion stops.
    m_fTimeLeft = std::max( m_fTimeLeft - Mireo_Timers::GetGameFrameTime(), 0.0f );
    if ( m_fTimeLeft == 0.0f )
        OnUntriggered();
}

// A blast is over before anybody could see the rest of it.
void Mireo_ServerEntity_Explosion::RepeatToClients()
{
    if ( m_bPlaying && m_bClientsTold && m_fTimeLeft < 0.0f )
        Send( COMMAND_START );
}

void Mireo_ServerEntity_Explosion::OnTriggered()
{
    // A second trigger while it plays neither restarts it nor looks for the template.
    const Mireo_Explosion_Template* const pxTemplate = m_bPlaying ? nullptr : ExplosionEntity_FindTemplate( m_uTemplateID );
    if ( !pxTemplate )
        return;

    // A last phase that ends at 3 s gives 3.2 s; a template without phases counts as endless and
    // gives -1.
    const bool bEndless = pxTemplate->GetPhases().empty() || pxTemplate->IsEndless();
    m_fTimeLeft = bEndless ? -1.0f : pxTemplate->GetLastEndTime() + EXPLOSION_GRACE_SECONDS;
    Send( COMMAND_START );
    m_bPlaying = true;
    if ( s_pfnStartedHook )
        s_pfnStartedHook( GetGuid() );
}

void Mireo_ServerEntity_Explosion::OnUntriggered()
{
    // The flag falls before anything is sent, so a repeated stop sends no message and calls no
    // hook.
    if ( !std::exchange( m_bPlaying, false ) )
        return;
    Send( COMMAND_STOP );
    if ( s_pfnStoppedHook )
        s_pfnStoppedHook( GetGuid() );
}

void Mireo_ServerEntity_Explosion::Deactivate()
{
    Mireo_ServerEntity_Effect::Deactivate();
    // A timed blast keeps its state and its remaining time.
    if ( m_fTimeLeft < 0.0f )
        OnUntriggered();
}

void Mireo_ServerEntity_Explosion::Send( Command eCommand )
{
    Mireo_Message_Explosion xMessage = { Describe( eCommand ) };
    if ( eCommand == COMMAND_START )
        xMessage.m_fTimeLeft = m_fTimeLeft;
    // Any command counts as the first word to the clients: a trigger that comes before the first
    // Process spares them the separate create.
    m_bClientsTold = true;
    SendReliably( Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, xMessage, GetClassification() ) );
}
