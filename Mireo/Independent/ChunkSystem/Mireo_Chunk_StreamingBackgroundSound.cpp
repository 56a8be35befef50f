/*
 * Loads and writes the set of streamed background sounds: a global file and volume, and for each
 * sound a file, a volume and two boxes. BackgroundChunk_Fields walks the body in both directions,
 * while the sound count and global volume travel in the header. The system gets the set only once
 * the body has been read in full.
 */
#include "ChunkSystem/Mireo_Chunk_StreamingBackgroundSound.h"

#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "Core/Mireo_Assert.h"
#include "Sound/Mireo_StreamingBackgroundSound_System.h"

namespace
{
constexpr int MIREO_CHUNK_STREAMINGBACKGROUNDSOUND_VERSION = 1;
constexpr size_t BACKGROUNDCHUNK_TREE_NODE_SIZE = 12;

// The sounds must be resized beforehand, since their number sets how many records are passed here.
void BackgroundChunk_Fields( Mireo_StreamingBackgroundSet& xSet, Mireo_RecordCursor& xBody, int iVersion )
{
    xBody.Text( xSet.m_xGlobalFile );
    for ( Mireo_StreamingBackgroundSound& xSound : xSet.m_axSounds )
    {
        // Version 0 has four more bytes before each sound.
        if ( iVersion == 0 )
            xBody.Skip( sizeof( uint32_t ) );
        xBody.Field( xSound.m_fVolume, xSound.m_xInnerBox, xSound.m_xOuterBox );
        xBody.Text( xSound.m_xFile );
    }

    // A tree of their boxes follows. They are few, and are looked at one by one.
    if ( !xSet.m_axSounds.empty() )
        xBody.Skip( sizeof( Mireo_AABB ) + ( xSet.m_axSounds.size() - 1 ) * BACKGROUNDCHUNK_TREE_NODE_SIZE );
}
}

bool Mireo_Chunk_StreamingBackgroundSound::Load( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    if ( !MIREO_VERIFY( xHeader.m_iVersion <= MIREO_CHUNK_STREAMINGBACKGROUNDSOUND_VERSION, "Unknown chunk version" ) ||
         !MIREO_VERIFY( !Mireo_StreamingBackgroundSound_System::HasSounds(), "Background sounds already loaded" ) ||
         !xBody.CheckCount( xHeader.m_auExtra[0], 2 * sizeof( Mireo_AABB ) ) )
        return false;

    Mireo_StreamingBackgroundSet xSet;
    // The third extra word holds the bits of a float, so it is read through a cursor and not
    // converted as an integer.
    xSet.m_fGlobalVolume = Mireo_RecordCursor::Reader( &xHeader.m_auExtra[2], sizeof( float ) ).Read<float>();
    xSet.m_axSounds.resize( xHeader.m_auExtra[0] );
    BackgroundChunk_Fields( xSet, xBody, xHeader.m_iVersion );
    if ( !xBody.HasFailed() )
        Mireo_StreamingBackgroundSound_System::SetSounds( std::move( xSet ) );
    return true;
}

void Mireo_Chunk_StreamingBackgroundSound::Write( Mireo_ChunkWriter& xFile, Mireo_StreamingBackgroundSet xSet )
{
    xFile.Begin( "SBSN", MIREO_CHUNK_STREAMINGBACKGROUNDSOUND_VERSION, 0, { xSet.m_axSounds.size(), 0, xSet.m_fGlobalVolume } );
    BackgroundChunk_Fields( xSet, xFile.GetCursor(), MIREO_CHUNK_STREAMINGBACKGROUNDSOUND_VERSION );
    xFile.End();
}
