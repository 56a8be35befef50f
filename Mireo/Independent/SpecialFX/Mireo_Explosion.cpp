/*
 * Runs effects made of timed phases and a flash of light, and holds the templates they are built
 * from. Create makes an empty explosion in the particle system's table; Update then starts each
 * phase once the age reaches its start time, fades the light, and marks the explosion dead when
 * nothing is left. Generators are effects of their own, remembered by id, so an explosion can
 * outlive them and passes changes of place, direction and velocity on to those still running. An
 * explosion from a record or message may begin part of the way through, which CatchUp arranges.
 */
#include "SpecialFX/Mireo_Explosion.h"

#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Light/Mireo_Photon.h"
#include "Network/Mireo_Message.h"
#include "SpecialFX/Mireo_EffectTemplateTable.h"
#include "SpecialFX/Mireo_Explosion_Template.h"
#include "SpecialFX/Mireo_Extended_Particle_Generator.h"
#include "SpecialFX/Mireo_Particle.h"

namespace
{
// Each explosion holds a reference into this table, so none may be left when Shutdown empties it.
Mireo_EffectTemplateTable<Mireo_Explosion_Template> s_xExplosionTemplates;
}

// Those of its phases that still run. One that has gone never returns, and is not looked for again.
template <class Visit> void Mireo_Explosion::ForEachGenerator( Visit&& fnVisit )
{
    for ( Phase& xPhase : m_axPhases )
    {
        // Looked up by id each time, because a generator can end on its own and a kept pointer
        // would then dangle.
        if ( Mireo_ParticleEffect* const pxGenerator = Mireo_Particle::FindEffect( xPhase.m_uGenerator ) )
            fnVisit( *pxGenerator );
        else
            xPhase.m_uGenerator = MIREO_NO_EFFECT;
    }
}

// ---- Templates ----

void Mireo_Explosion::Initialise()
{
    if ( !s_xExplosionTemplates.IsEmpty() )
        return;
    s_xExplosionTemplates.Create( g_xProjectEffectHooks.m_axExplosionTemplateIDs );
    // A game that names no explosion ids has no table to fill, and the file isn't read.
    if ( !s_xExplosionTemplates.IsEmpty() )
        MIREO_VERIFY( Mireo_Chunk_Loaders::LoadFile( "Misc\\ExploTem.ext" ), "The explosion templates can't be read" );
}

void Mireo_Explosion::Shutdown()
{
    s_xExplosionTemplates = {};
}

Mireo_Explosion_Template* Mireo_Explosion::GetTemplateByID( uint32_t uID )
{
    return s_xExplosionTemplates.GetByID( uID );
}

// ---- Life ----

Mireo_Explosion::Mireo_Explosion( const Mireo_Explosion_Template& xTemplate ) : m_xTemplate( xTemplate )
{
    // The header only declares the template class and has to write the phase count as a number;
    // this ties the two together.
    static_assert( std::tuple_size_v<decltype( m_axPhases )> == Mireo_Explosion_Template::MAX_PHASES );
}

Mireo_Explosion::~Mireo_Explosion()
{
    ReleaseLight();
}

Mireo_Explosion* Mireo_Explosion::Create( const Mireo_Explosion_Template* pxTemplate, const Mireo_Vector_3& xPosition,
                                          const Mireo_Vector_3& xDirection, Mireo_Extended_Particle::Callback pfnCallback )
{
    // The room is checked first because the result of AddEffect is used without a test.
    if ( !pxTemplate || !Mireo_Particle::IsThereSpaceForNewEffect() )
        return nullptr;

    // No phase starts in here, so a caller that sets the owner, camera mask or velocity straight
    // after Create still reaches the first generators.
    Mireo_Explosion* const pxExplosion = Mireo_Particle::AddEffect<Mireo_Explosion>( *pxTemplate );
    pxExplosion->m_xPosition = xPosition;
    pxExplosion->m_pfnParticleCallback = pfnCallback;
    pxExplosion->SetDirection( xDirection );
    return pxExplosion;
}

Mireo_Explosion* Mireo_Explosion::CreateFromRecord( const Mireo_EffectRecord& xRecord, float fTimeLeft )
{
    Mireo_Explosion* const pxExplosion =
        Create( GetTemplateByID( xRecord.m_uTemplateID ), xRecord.m_xPosition, xRecord.m_xDirection );
    if ( pxExplosion && fTimeLeft >= 0.0f )
        pxExplosion->CatchUp( fTimeLeft );
    return pxExplosion;
}

Mireo_Explosion* Mireo_Explosion::HandleCreateMessage( const Mireo_Message* pxMessage )
{
    Mireo_RecordCursor xReader = pxMessage->GetReader();
    const auto xRecord = xReader.Read<Mireo_EffectRecord>();
    xReader.Skip( sizeof( uint32_t ) ); // the GUID of its entity
    const auto fTimeLeft = xReader.Read<float>();
    // Checked once after all the reads, and before any value is used, so a short message or a
    // number that isn't finite creates nothing.
    if ( !MIREO_VERIFY( !xReader.HasFailed() && !xReader.HasReadNonFinite(), "Invalid explosion message" ) )
        return nullptr;
    return CreateFromRecord( xRecord, fTimeLeft );
}

void Mireo_Explosion::CatchUp( float fTimeLeft )
{
    // With a last end at 5 s and 2 s left the age is 3. A phase from 1 to 2 counts as started and
    // is skipped, one from 2 to 4 starts with an age of 1, and one that begins at 3 is left to the
    // next Update. More time left than the whole effect takes gives an age of 0.
    m_fAge = std::max( m_xTemplate.GetLastEndTime() - fTimeLeft, 0.0f );
    for ( int iPhase = 0; const Mireo_Explosion_Phase& xPhase : m_xTemplate.GetPhases() )
    {
        m_axPhases[iPhase].m_bStarted = xPhase.m_fStartTime < m_fAge;
        if ( m_axPhases[iPhase].m_bStarted && xPhase.GetEndTime() > m_fAge )
            StartPhase( iPhase, m_fAge - xPhase.m_fStartTime );
        ++iPhase;
    }
}

void Mireo_Explosion::StopAllExplosions()
{
    Mireo_Particle::ForEach<Mireo_Explosion>( []( Mireo_Explosion& xExplosion ) { xExplosion.Stop(); } );
}

// ---- Frame ----

void Mireo_Explosion::Update()
{
    for ( int iPhase = 0; const Mireo_Explosion_Phase& xPhase : m_xTemplate.GetPhases() )
    {
        if ( !m_axPhases[iPhase].m_bStarted && m_fAge >= xPhase.m_fStartTime )
            StartPhase( iPhase, 0.0f );
        ++iPhase;
    }
    // The light goes before IsOver, which treats a photon still held as a reason to live on. The
    // age grows last, so a phase that starts at 0 begins in the first update.
    UpdateLight();
    if ( IsOver() )
        m_bDead = true;
    m_fAge += Mireo_Timers::GetGameFrameTime();
}

void Mireo_Explosion::StartPhase( int iPhase, float fAge )
{
    const Mireo_Explosion_Phase& xPhase = m_xTemplate.GetPhases()[iPhase];
    Mireo_Extended_Particle_Generator* const pxGenerator = Mireo_Extended_Particle_Generator::Create(
        &xPhase.m_xGenerator, m_xPosition + m_xDirection * xPhase.m_fOffset, m_xDirection, 1.0f, m_pfnParticleCallback, fAge );
    // The phase stays marked as not started, so Update tries it again in the next frame.
    if ( !pxGenerator )
        return;

    // The callback runs before the mask, owner's motion and velocity are handed over, so those
    // three overwrite anything it sets in their place.
    if ( m_pfnOnPhaseStarted )
        m_pfnOnPhaseStarted( m_uOwner, iPhase, pxGenerator->m_uId );
    pxGenerator->m_uCameraMask = m_uCameraMask;
    pxGenerator->m_pxOwnerMotion = m_pxOwnerMotion;
    pxGenerator->m_xVelocity = m_xVelocity;
    m_axPhases[iPhase] = { pxGenerator->m_uId, true };
}

void Mireo_Explosion::UpdateLight()
{
    const float fRise = m_xTemplate.m_fLightRiseTime, fFall = m_xTemplate.m_fLightFallTime;
    // This also guards the divisions below: without a fall time the light is released as soon as
    // the rise is over, and without a rise time the rising branch is never taken.
    if ( m_xTemplate.m_fLightIntensity <= 0.0f || m_fAge >= fRise + fFall )
        return ReleaseLight();

    if ( !m_pxPhoton )
    {
        m_pxPhoton = Mireo_Photon::Create();
        // Without a photon the explosion carries on, and the next update asks for one again.
        if ( !MIREO_VERIFY( m_pxPhoton, "Failed to create photon" ) )
            return;
        m_pxPhoton->m_xPosition = m_xPosition;
    }

    // With a rise of 0.1 s and a fall of 0.4 s, the strength is 0.5 at 0.05 s, 1 at 0.1 s and 0.5
    // again at 0.3 s. Colour and range both follow it.
    const float fStrength = std::clamp( m_fAge < fRise ? m_fAge / fRise : 1.0f - ( m_fAge - fRise ) / fFall, 0.0f, 1.0f );
    const Mireo_Colour& xColour = m_xTemplate.m_xLightColour;
    m_pxPhoton->m_xColour =
        Mireo_Vector_3{ xColour.m_fRed, xColour.m_fGreen, xColour.m_fBlue } * ( m_xTemplate.m_fLightIntensity * fStrength );
    m_pxPhoton->m_fRange = m_xTemplate.m_fLightRange * fStrength;
}

void Mireo_Explosion::ReleaseLight()
{
    if ( m_pxPhoton )
        Mireo_Photon::Release( std::exchange( m_pxPhoton, nullptr ) );
}

bool Mireo_Explosion::IsOver()
{
    // Only the phases that the template uses are asked; the rest of the array never starts and
    // would keep the explosion alive for good.
    if ( m_pxPhoton ||
         !std::ranges::all_of( std::span( m_axPhases ).first( m_xTemplate.GetPhases().size() ), &Phase::m_bStarted ) )
        return false;

    bool bEmits = false;
    ForEachGenerator( [&]( Mireo_ParticleEffect& ) { bEmits = true; } );
    return !bEmits;
}

// ---- Events ----

void Mireo_Explosion::Stop()
{
    ForEachGenerator( []( Mireo_ParticleEffect& xGenerator ) { xGenerator.Kill(); } );
    // Marks every phase as started, so that no later update can begin one, and forgets the
    // generators just killed. The light is released by the destructor.
    m_axPhases.fill( { .m_bStarted = true } );
    m_bDead = true;
}

void Mireo_Explosion::SetPosition( const Mireo_Vector_3& xPosition )
{
    m_xPosition = xPosition;
    ForEachGenerator( [&]( Mireo_ParticleEffect& xGenerator ) { xGenerator.SetPosition( xPosition ); } );
}

void Mireo_Explosion::SetDirection( const Mireo_Vector_3& xDirection )
{
    // Generators get the stored direction rather than the argument, so the upwards flag holds for
    // them too.
    m_xDirection = m_xTemplate.m_uFlags & Mireo_Explosion_Template::FLAG_ALWAYS_UPWARDS ? MIREO_EFFECT_UPWARDS : xDirection;
    ForEachGenerator( [&]( Mireo_ParticleEffect& xGenerator ) { xGenerator.SetDirection( m_xDirection ); } );
}

void Mireo_Explosion::SetVelocity( const Mireo_Vector_3& xVelocity )
{
    // Kept for phases yet to start; StartPhase hands it to their generators.
    m_xVelocity = xVelocity;
    ForEachGenerator( [&]( Mireo_ParticleEffect& xGenerator ) { xGenerator.SetVelocity( xVelocity ); } );
}

// ---- Questions ----

uint32_t Mireo_Explosion::GetTemplateID() const
{
    return m_xTemplate.m_uID;
}
