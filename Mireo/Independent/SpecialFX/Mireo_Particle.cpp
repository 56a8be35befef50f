/*
 * Runs the table of slots in which particle effects are built, updated and destroyed. AddEffect
 * takes a slot from FindStorage, constructs the effect there and has Enter record it; Render later
 * removes those marked dead. Pointers, ids and the count describe the same slots, so only Enter
 * and RemoveEffect change them.
 */
#include "SpecialFX/Mireo_Particle.h"

#include "Core/Mireo_Assert.h"

#include <algorithm>
#include <memory>

namespace
{
constexpr uint32_t EFFECT_FIRST_ID = 1000; // above the GUID of nobody, which some keep in place of an id

uint32_t s_uNextEffectID = EFFECT_FIRST_ID;
uint32_t s_auEffectIDs[MIREO_MAX_NO_OF_PARTICLE_EFFECTS] = {}; // by slot, so that a search touches no effect; 0: empty
}

void Mireo_Particle::DestroyAllEffects()
{
    for ( uint32_t uIdx = 0; uIdx < MIREO_MAX_NO_OF_PARTICLE_EFFECTS; ++uIdx )
    {
        if ( s_apxEffects[uIdx] )
            RemoveEffect( uIdx );
    }
    s_uNextEffectID = EFFECT_FIRST_ID;
}

Mireo_Particle::Storage* Mireo_Particle::FindStorage()
{
    if ( !MIREO_VERIFY( IsThereSpaceForNewEffect(),
                        "Error - effect limits compromised - something's not calling IsThereSpaceForNewEffect()." ) )
        return nullptr;

    // Starts at the next id's own slot, where FindEffect looks first: id 1021 starts at slot 0.
    // The loop ends only because a free slot was verified above.
    uint32_t uIdx = s_uNextEffectID % MIREO_MAX_NO_OF_PARTICLE_EFFECTS;
    while ( s_apxEffects[uIdx] )
        uIdx = ( uIdx + 1 ) % MIREO_MAX_NO_OF_PARTICLE_EFFECTS;
    return &s_axStorage[uIdx];
}

void Mireo_Particle::Enter( const Storage& xStorage, Mireo_ParticleEffect& xEffect )
{
    const ptrdiff_t iIdx = &xStorage - s_axStorage;
    s_apxEffects[iIdx] = &xEffect;
    // The id comes after construction, so an effect's constructor can't use it yet.
    s_auEffectIDs[iIdx] = xEffect.m_uId = s_uNextEffectID++;
    ++s_uNumEffects;
}

void Mireo_Particle::RemoveEffect( uint32_t uIdx )
{
    // Destroyed but not deleted, as the memory belongs to s_axStorage.
    std::destroy_at( std::exchange( s_apxEffects[uIdx], nullptr ) );
    s_auEffectIDs[uIdx] = 0;
    --s_uNumEffects;
}

void Mireo_Particle::UpdateEffects()
{
    for ( Mireo_ParticleEffect* const& pxEffect : s_apxEffects )
    {
        if ( pxEffect )
            pxEffect->Update();
    }
}

void Mireo_Particle::Render()
{
    for ( uint32_t uIdx = 0; uIdx < MIREO_MAX_NO_OF_PARTICLE_EFFECTS; ++uIdx )
    {
        if ( s_apxEffects[uIdx] && s_apxEffects[uIdx]->m_bDead )
            RemoveEffect( uIdx );
    }
}

Mireo_ParticleEffect* Mireo_Particle::FindEffect( uint32_t uID )
{
    // 0 marks empty slots, so searching for it would find one and read a null effect below.
    if ( uID == MIREO_NO_EFFECT || uID < EFFECT_FIRST_ID )
        return nullptr;

    const uint32_t* puFound = &s_auEffectIDs[uID % MIREO_MAX_NO_OF_PARTICLE_EFFECTS];
    // An effect whose own slot was taken sits further on, and needs the full search.
    if ( *puFound != uID )
        puFound = std::ranges::find( s_auEffectIDs, uID );
    if ( puFound == std::end( s_auEffectIDs ) )
        return nullptr;

    Mireo_ParticleEffect* const pxEffect = s_apxEffects[puFound - s_auEffectIDs];
    return pxEffect->m_bDead ? nullptr : pxEffect;
}
