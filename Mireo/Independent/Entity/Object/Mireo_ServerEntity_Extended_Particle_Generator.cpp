/*
 * Starts and stops a particle generator and tells the clients about it. Reading a record sends a
 * message at once, so the clients learn of the generator without waiting for Process. From then on
 * Process starts an active generator whose template loops, and the triggers drive the others. Both
 * triggers do nothing while the generator is inactive, so m_bPlaying changes through them only
 * while it is active.
 */
#include "Entity/Object/Mireo_ServerEntity_Extended_Particle_Generator.h"

#include "Entity/Object/Mireo_EffectRecords.h"
#include "Network/Mireo_Network.h"
#include "SpecialFX/Mireo_Extended_Particle_Generator_Template.h"

namespace
{
constexpr uint32_t GENERATOR_ENTITY_VERSION = 1;

const Mireo_Extended_Particle_Generator_Template* GeneratorEntity_FindTemplate( uint32_t uID )
{
    const auto* const pxTemplate = Mireo_Extended_Particle::GetGeneratorTemplateByID( uID );
    MIREO_ASSERT( pxTemplate, "There is no particle generator template %u", uID );
    return pxTemplate;
}
}

Mireo_ServerEntity_Extended_Particle_Generator::Mireo_ServerEntity_Extended_Particle_Generator( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_Effect( bActive )
{
    m_usClassification = MireoEntityClass_ExtendedParticleGenerator;
    s_xGeneratorList.Add( this );
}

Mireo_ServerEntity_Extended_Particle_Generator::~Mireo_ServerEntity_Extended_Particle_Generator()
{
    s_xGeneratorList.Remove( this );
}

void Mireo_ServerEntity_Extended_Particle_Generator::Fields( Mireo_RecordCursor& xRecord )
{
    Mireo_ServerEntity_Activatable::Fields( xRecord );
    if ( !MIREO_VERIFY( xRecord.Version( GENERATOR_ENTITY_VERSION ) <= GENERATOR_ENTITY_VERSION,
                        "Unrecognised Chunkbuffer version" ) )
        return xRecord.Fail();

    uint32_t uState = m_bPlaying ? STATE_PLAYING : 0;
    xRecord.Field( m_uTemplateID, m_xOrientation, m_xPosition, uState );
    m_bPlaying = uState & STATE_PLAYING;
}

// What was smoking when the game was saved smokes on.
void Mireo_ServerEntity_Extended_Particle_Generator::ReadChunk( Mireo_RecordCursor& xRecord )
{
    Fields( xRecord );
    // A generator that doesn't loop is just created, even if the record has it playing: its one
    // burst isn't played again.
    if ( !xRecord.HasFailed() )
        Send( m_bPlaying && Loops() ? COMMAND_START : COMMAND_CREATE_ONLY );
}

void Mireo_ServerEntity_Extended_Particle_Generator::RepeatToClients()
{
    if ( m_bPlaying && Loops() )
        Send( COMMAND_START );
}

void Mireo_ServerEntity_Extended_Particle_Generator::Process()
{
    // A looping generator that is untriggered but still active is therefore started again by the
    // next Process.
    if ( m_bActive && !m_bPlaying && Loops() )
        OnTriggered();
}

void Mireo_ServerEntity_Extended_Particle_Generator::OnTriggered()
{
    // The template is looked up last, so that a missing one is reported only for a trigger that
    // would otherwise have started it.
    if ( !m_bActive || m_bPlaying || !GeneratorEntity_FindTemplate( m_uTemplateID ) )
        return;
    Send( COMMAND_START );
    m_bPlaying = true;
}

void Mireo_ServerEntity_Extended_Particle_Generator::OnUntriggered()
{
    // The order matters: while inactive, the exchange isn't reached and m_bPlaying survives.
    // ResetForMultiplayer sets m_bActive before it calls this for that reason.
    if ( m_bActive && std::exchange( m_bPlaying, false ) )
        Send( COMMAND_STOP );
}

void Mireo_ServerEntity_Extended_Particle_Generator::Send( Command eCommand ) const
{
    const Mireo_Message_ParticleGenerator xMessage = { Describe( eCommand ) };
    SendReliably( Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, xMessage, GetClassification() ) );
}

bool Mireo_ServerEntity_Extended_Particle_Generator::Loops() const
{
    // A missing template counts as one that doesn't loop, so neither Process nor RepeatToClients
    // starts it.
    const auto* const pxTemplate = GeneratorEntity_FindTemplate( m_uTemplateID );
    return pxTemplate && pxTemplate->HasFlag( Mireo_Extended_Particle_Generator_Template::FLAG_LOOPS );
}
