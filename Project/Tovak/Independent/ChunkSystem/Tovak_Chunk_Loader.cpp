/*
 * Passes a chunk that the engine doesn't know to the reader whose tag it bears, and returns that
 * reader's verdict. Register has to run before the loading, or LoadChunk isn't called.
 */
#include "ChunkSystem/Tovak_Chunk_Loader.h"

#include "Ai/Tovak_AI_Navigation.h"
#include "ChunkSystem/Tovak_Chunk_EnvironmentSFX.h"
#include "ChunkSystem/Tovak_Chunk_Navdata.h"
#include "ChunkSystem/Tovak_Chunk_Profile.h"
#include "ChunkSystem/Tovak_Chunk_Vehicle_Tracks.h"
#include "Core/Mireo_Assert.h"

void Tovak_Chunk_Loader::Register()
{
    Mireo_Chunk_Loaders::SetUnknownChunkCallback( LoadChunk );
}

bool Tovak_Chunk_Loader::LoadChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    switch ( xHeader.m_uTag )
    {
    case Tovak_Chunk_Vehicle_Tracks::TAG: return Tovak_Chunk_Vehicle_Tracks::ReadChunk( xHeader, xBody );
    case Tovak_Chunk_Profile::TAG: return Tovak_Chunk_Profile::ReadProfileChunk( xHeader, xBody );
    case Tovak_Chunk_EnvironmentSFX::TAG: return Tovak_Chunk_EnvironmentSFX::ReadChunk( xHeader, xBody );
    // Create comes before the reading, and runs again for each such chunk.
    case Tovak_Chunk_Navdata::TAG: Tovak_AI_Navigation::Create(); return Tovak_Chunk_Navdata::ReadChunk( xHeader, xBody );
    }

    // Four characters are indexed below, so the text needs at least that many.
    const std::string xTag = xHeader.GetTagText();
    MIREO_FAIL( "Chunk type = %x (%c%c%c%c)", xHeader.m_uTag, xTag[0], xTag[1], xTag[2], xTag[3] );
    return false;
}
