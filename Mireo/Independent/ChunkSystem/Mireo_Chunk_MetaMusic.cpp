/*
 * Carries meta-music tracks between a chunk and the music system; Load and Write share the tracks'
 * own Fields, so both follow one layout. The header's first extra word is the number of tracks.
 */
#include "ChunkSystem/Mireo_Chunk_MetaMusic.h"

#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "Core/Mireo_Assert.h"
#include "Sound/Mireo_MetaMusic_System.h"

static constexpr int MIREO_CHUNK_METAMUSIC_VERSION = 1;

bool Mireo_Chunk_MetaMusic::Load( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    // The count is checked against the size of a track's states before the vector is allocated
    // from it.
    if ( !MIREO_VERIFY( xHeader.m_iVersion <= MIREO_CHUNK_METAMUSIC_VERSION, "Unknown chunk version" ) ||
         !MIREO_VERIFY( Mireo_MetaMusic_System::GetTracks().empty(), "meta music tracks already loaded" ) ||
         !xBody.CheckCount( xHeader.m_auExtra[0], sizeof( Mireo_MetaMusicTrack::m_axStates ) ) )
        return false;

    std::vector<Mireo_MetaMusicTrack> axTracks( xHeader.m_auExtra[0] );
    for ( Mireo_MetaMusicTrack& xTrack : axTracks )
        xTrack.Fields( xBody, xHeader.m_iVersion );
    // Tracks are handed over all together, so a short body leaves the system without any.
    if ( !xBody.HasFailed() )
        Mireo_MetaMusic_System::SetTracks( std::move( axTracks ) );
    return true;
}

void Mireo_Chunk_MetaMusic::Write( Mireo_ChunkWriter& xFile, std::span<Mireo_MetaMusicTrack> axTracks )
{
    xFile.Begin( "MMUS", MIREO_CHUNK_METAMUSIC_VERSION, 0, { axTracks.size() } );
    for ( Mireo_MetaMusicTrack& xTrack : axTracks )
        xTrack.Fields( xFile.GetCursor(), MIREO_CHUNK_METAMUSIC_VERSION );
    xFile.End();
}
