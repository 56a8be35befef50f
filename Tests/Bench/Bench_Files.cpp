/*
 * Compares the ways of getting 20 MB of chunks into memory: a bare copy, loading a plain and a
 * packed file, and unpacking alone. Packing is timed as well. One set of chunks is written in both
 * forms, and CopyChunk takes the bodies as they are loaded.
 */
#include "Bench/Bench.h"
#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "FileAccess/Mireo_Huffman.h"
#include "Support/Test_GameFolders.h"

namespace
{
constexpr int CHUNKS = 500;
constexpr int FLOATS_PER_CHUNK = 10000; // 20 MB in all

// Does the least a loader can do, which is to copy the body out, so that the time is that of
// reading. All chunks share one buffer, each over the last.
bool CopyChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& xBody )
{
    static float s_afValues[FLOATS_PER_CHUNK];
    xBody.Bytes( s_afValues, sizeof( s_afValues ) );
    return true;
}
}

TEST( Bench, ResourceFileOf20MB )
{
    // Like vertex data: every third value round, the others not.
    Mireo_ChunkWriter xFile;
    for ( int iChunk = 0; iChunk < CHUNKS; ++iChunk )
    {
        xFile.Begin( "mesh" );
        for ( int i = 0; i < FLOATS_PER_CHUNK; ++i )
            xFile.Float( i % 3 ? 50.0f * std::sin( static_cast<float>( iChunk + i ) ) : 1.0f );
        xFile.End();
    }
    const Test_GameFolders xFolders;
    const std::vector<uint8_t> aucPlain = xFile.Finish();
    const std::vector<uint8_t> aucPacked = xFile.Finish( Mireo_ChunkWriter::PACKED );
    xFolders.m_xData.Write( "plain", aucPlain );
    xFolders.m_xData.Write( "packed", aucPacked );
    std::printf( "%zu bytes, packed %zu\n", aucPlain.size(), aucPacked.size() );

    // Bytes per millisecond, divided by 1,000, are MB per second: 20,000,000 bytes in 10 ms give
    // 2,000. The packed file is also reckoned by its plain size, so that the rates can be
    // compared.
    const auto fnMeasure = [&]( const char* szWhat, const std::function<void()>& fnWork ) {
        std::printf( "    %.0f MB/s\n", aucPlain.size() / Bench_Measure( szWhat, 11, fnWork ) / 1000.0 );
    };
    // Has its full size beforehand, so that neither copying nor unpacking has to allocate.
    std::vector<uint8_t> aucBuffer( aucPlain.size() );
    Mireo_Chunk_Loaders::SetUnknownChunkCallback( CopyChunk );
    fnMeasure( "copy in memory, to compare", [&] { aucBuffer = aucPlain; } );
    fnMeasure( "load the plain file", [] { Mireo_Chunk_Loaders::LoadFile( "plain" ); } );
    fnMeasure( "load the packed file", [] { Mireo_Chunk_Loaders::LoadFile( "packed" ); } );
    fnMeasure( "unpack in memory", [&] { HuffmanDecompressToBuffer( aucPacked, aucBuffer ); } );
    fnMeasure( "pack in memory", [&] { HuffmanCompression( aucPlain ); } );
    Mireo_Chunk_Loaders::SetUnknownChunkCallback( nullptr );
}
