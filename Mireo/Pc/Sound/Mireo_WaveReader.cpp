/*
 * Finds the format and the sound data of a RIFF wave file held in memory. Whether the format can
 * be played isn't decided here; Mireo_Wave::Create does that.
 */
#include "Sound/Mireo_WaveReader.h"

#include "ChunkSystem/Mireo_ChunkHeader.h"
#include "Core/Mireo_RecordCursor.h"

// A reader of the body of the first chunk with that tag; it has failed if there is none.
static Mireo_RecordCursor WaveReader_FindChunk( Mireo_RecordCursor xChunks, uint32_t uWantedTag )
{
    // Works on its own copy of the cursor, so each search begins at the first chunk and their
    // order in the file doesn't matter. Running out of chunks fails the cursor, which ends the
    // loop.
    for ( ;; )
    {
        const auto [uTag, uSize] = xChunks.Read<std::array<uint32_t, 2>>();
        const Mireo_RecordCursor xBody = xChunks.SubCursor( uSize );
        if ( uTag == uWantedTag || xChunks.HasFailed() )
            return xBody;
        // Chunks start at even offsets: one of 5 bytes is followed by a byte of padding that its
        // size leaves out.
        xChunks.Skip( uSize % 2 );
    }
}

bool Mireo_WaveReader::OpenMemory( std::span<const uint8_t> aucFile )
{
    Mireo_RecordCursor xFile = Mireo_RecordCursor::Reader( aucFile );
    const auto [uTag, uSize] = xFile.Read<std::array<uint32_t, 2>>();
    // A size larger than the file is cut to what is there.
    Mireo_RecordCursor xChunks = xFile.SubCursor( std::min( uSize, xFile.GetBytesLeft() ) );
    if ( uTag != Mireo_ChunkTag( "RIFF" ) || !xChunks.Marker( Mireo_ChunkTag( "WAVE" ) ) )
        return false;

    Mireo_RecordCursor xFormat = WaveReader_FindChunk( xChunks, Mireo_ChunkTag( "fmt " ) );
    xFormat.Field( m_xFormat.m_usFormatTag, m_xFormat.m_usChannels, m_xFormat.m_uSamplesPerSecond, m_xFormat.m_uBytesPerSecond,
                   m_xFormat.m_usBlockAlign, m_xFormat.m_usBitsPerSample );
    Mireo_RecordCursor xData = WaveReader_FindChunk( xChunks, Mireo_ChunkTag( "data" ) );
    m_aucData = xData.ReadBytes( xData.GetBytesLeft() );
    return !xFormat.HasFailed() && !xData.HasFailed();
}
