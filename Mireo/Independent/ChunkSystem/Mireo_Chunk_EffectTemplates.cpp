/*
 * Reads and writes the chunks of particle generator templates and of explosion templates through
 * one shared pair of functions, given the template type and the trailer. Reading replaces
 * templates that already exist: each record is matched by its id, and one with an unknown id is
 * read and dropped. The templates come first, each closed by the trailer, and from version 2 a
 * block of names follows with a trailer of its own.
 */
#include "ChunkSystem/Mireo_Chunk_EffectTemplates.h"

#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Core/Mireo_Assert.h"
#include "SpecialFX/Mireo_Explosion.h"

namespace
{
using Chunk = Mireo_Chunk_EffectTemplates;

constexpr int TEMPLATES_VERSION_NAMES = 2;

// Nobody needs the names.
bool Templates_NamesField( Mireo_RecordCursor& xBody, size_t uTemplates, int iVersion, uint32_t uTrailer )
{
    if ( iVersion < TEMPLATES_VERSION_NAMES )
        return true;
    // Ten templates mean 10 * NAME_SIZE bytes and then one trailer for the block. Templates_Write
    // calls this too, so both directions agree on which versions have it.
    xBody.Skip( uTemplates * Mireo_Explosion_Phase::NAME_SIZE );
    return MIREO_VERIFY( xBody.Marker( uTrailer ), "Fatal Error - trailer failed on V2 data" );
}

// A template is taken only when it was read whole. fnFind( id ) gives its place, or null.
template <class Template, class Find>
bool Templates_Read( Mireo_RecordCursor& xBody, int iVersion, uint32_t uTrailer, Find&& fnFind )
{
    if ( !MIREO_VERIFY( iVersion >= 0 && iVersion <= Chunk::NEWEST_VERSION, "Unrecognised chunk version" ) )
        return false;

    // Each template ends with the trailer, so it takes at least these four bytes.
    const uint32_t uTemplates = xBody.ReadCount( sizeof( uTrailer ) );
    for ( uint32_t uTemplate = 0; uTemplate < uTemplates; ++uTemplate )
    {
        Template xRead;
        xBody.Field( xRead.m_uID );
        xRead.Fields( xBody, iVersion );
        if ( !MIREO_VERIFY( xBody.Marker( uTrailer ), "Fatal Error - trailer check failed" ) )
            return false;
        // An unknown id costs nothing but this template, as its bytes have been read and the
        // cursor stands at the next one. Templates replaced before a later trailer fails stay
        // replaced.
        if ( Template* const pxTemplate = fnFind( xRead.m_uID ) )
            *pxTemplate = std::move( xRead );
    }
    return Templates_NamesField( xBody, uTemplates, iVersion, uTrailer );
}

template <class Template>
void Templates_Write( Mireo_RecordCursor& xBody, std::span<Template> axTemplates, int iVersion, uint32_t uTrailer )
{
    xBody.Write( static_cast<uint32_t>( axTemplates.size() ) );
    for ( Template& xTemplate : axTemplates )
    {
        xBody.Write( xTemplate.m_uID );
        xTemplate.Fields( xBody, iVersion );
        xBody.Write( uTrailer );
    }
    Templates_NamesField( xBody, axTemplates.size(), iVersion, uTrailer );
}
}

bool Mireo_Chunk_Loaders::LoadParticleTemplatesChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    return Templates_Read<Mireo_Extended_Particle_Generator_Template>(
        xBody, xHeader.m_iVersion, Chunk::GENERATOR_TRAILER, []( uint32_t uID ) {
            // This is the template in use, which Templates_Read overwrites in place.
            auto* const pxTemplate = Mireo_Extended_Particle::GetGeneratorTemplateByID( uID );
            MIREO_ASSERT( pxTemplate, "Skipping - unknown particle template" );
            return pxTemplate;
        } );
}

bool Mireo_Chunk_Loaders::LoadExplosionTemplatesChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    return Templates_Read<Mireo_Explosion_Template>( xBody, xHeader.m_iVersion, Chunk::EXPLOSION_TRAILER, []( uint32_t uID ) {
        Mireo_Explosion_Template* const pxTemplate = Mireo_Explosion::GetTemplateByID( uID );
        MIREO_ASSERT( pxTemplate, "Skipping - unknown particle explosion" );
        return pxTemplate;
    } );
}

void Mireo_Chunk_EffectTemplates::Write( Mireo_ChunkWriter& xFile,
                                         std::span<Mireo_Extended_Particle_Generator_Template> axTemplates, int iVersion )
{
    // The cursor writes into the chunk that Begin has opened, so End has to wait until everything
    // is written.
    Templates_Write( xFile.Begin( "AEPT", iVersion ).GetCursor(), axTemplates, iVersion, GENERATOR_TRAILER );
    xFile.End();
}

void Mireo_Chunk_EffectTemplates::Write( Mireo_ChunkWriter& xFile, std::span<Mireo_Explosion_Template> axTemplates, int iVersion )
{
    Templates_Write( xFile.Begin( "EXPT", iVersion ).GetCursor(), axTemplates, iVersion, EXPLOSION_TRAILER );
    xFile.End();
}
