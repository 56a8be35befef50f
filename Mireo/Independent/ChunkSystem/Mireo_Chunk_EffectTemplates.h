#pragma once

// The chunks that hold the templates of particle generators and of explosions. Each template is followed by a fixed word, so that
// a reader that is out of step stops at once. Mireo_Chunk_Loaders reads them.

#include "SpecialFX/Mireo_Explosion_Template.h"

class Mireo_ChunkWriter;

class Mireo_Chunk_EffectTemplates
{
public:
    static constexpr int NEWEST_VERSION = Mireo_Extended_Particle_Generator_Template::NEWEST_VERSION;
    static constexpr uint32_t GENERATOR_TRAILER = 0x7A11E9E7;
    static constexpr uint32_t EXPLOSION_TRAILER = 0x7A11E8B0;

    static void Write( Mireo_ChunkWriter& xFile, std::span<Mireo_Extended_Particle_Generator_Template> axTemplates,
                       int iVersion = NEWEST_VERSION );
    static void Write( Mireo_ChunkWriter& xFile, std::span<Mireo_Explosion_Template> axTemplates, int iVersion = NEWEST_VERSION );
};
