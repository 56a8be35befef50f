#pragma once

// The table of the running effects that are made of particles: generators and explosions. It owns them, and holds them in place,
// so that making one allocates nothing. While it is full, none can be made. A dead effect keeps its slot until the next Render.
// Main thread only.

#include "SpecialFX/Mireo_ParticleEffect.h"

#include <cstddef>
#include <new>
#include <utility>

inline constexpr uint32_t MIREO_MAX_NO_OF_PARTICLE_EFFECTS = 1021;

class Mireo_Particle
{
public:
    static void Initialise() { DestroyAllEffects(); }
    static void Shutdown() { DestroyAllEffects(); }
    static void DestroyAllEffects(); // ids start again: forget those that were kept

    static bool IsThereSpaceForNewEffect() { return s_uNumEffects < MIREO_MAX_NO_OF_PARTICLE_EFFECTS; }

    // Ask the above first: a full table is reported, and gives null.
    template <class Effect, class... Arguments> static Effect* AddEffect( Arguments&&... xArguments )
    {
        static_assert( sizeof( Effect ) <= sizeof( Storage ) && alignof( Effect ) <= alignof( Storage ) );
        Storage* const pxStorage = FindStorage();
        if ( !pxStorage )
            return nullptr;
        Effect* const pxEffect = new ( pxStorage ) Effect( std::forward<Arguments>( xArguments )... );
        Enter( *pxStorage, *pxEffect );
        return pxEffect;
    }

    static void UpdateEffects(); // dead ones too
    static void Render();        // removes the dead; the particle system draws what the others emit

    static Mireo_ParticleEffect* FindEffect( uint32_t uID ); // null once it is dead
    static uint32_t GetNumberOfEffects() { return s_uNumEffects; }

    // Calls fnVisit( Effect& ) for those of that class that are not dead.
    template <class Effect, class Visit> static void ForEach( Visit&& fnVisit )
    {
        for ( Mireo_ParticleEffect* const& pxSlot : s_apxEffects )
        {
            if ( Effect* const pxEffect = pxSlot && !pxSlot->m_bDead ? dynamic_cast<Effect*>( pxSlot ) : nullptr )
                fnVisit( *pxEffect );
        }
    }

private:
    struct alignas( void* ) Storage
    {
        std::byte m_aucBytes[192];
    };

    static Storage* FindStorage(); // for the next id
    static void Enter( const Storage& xStorage, Mireo_ParticleEffect& xEffect );
    static void RemoveEffect( uint32_t uIdx );

    static inline Storage s_axStorage[MIREO_MAX_NO_OF_PARTICLE_EFFECTS];
    static inline Mireo_ParticleEffect* s_apxEffects[MIREO_MAX_NO_OF_PARTICLE_EFFECTS] = {};
    static inline uint32_t s_uNumEffects = 0;
};
