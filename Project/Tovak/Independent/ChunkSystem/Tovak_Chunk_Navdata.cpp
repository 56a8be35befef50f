/*
 * Moves the waypoint flags between a level file and Tovak_AI_Navigation, which alone deals with
 * their layout; the code here adds the version check, the byte count and the closing marker around
 * them.
 */
#include "ChunkSystem/Tovak_Chunk_Navdata.h"

#include "Ai/Tovak_AI_Navigation.h"
#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "Core/Mireo_Assert.h"

namespace
{
constexpr int NAVDATA_VERSION = 0;
constexpr uint32_t NAVDATA_TRAILER = 0x5641'4E53;
}

bool Tovak_Chunk_Navdata::ReadChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    if ( !MIREO_VERIFY( xHeader.m_iVersion <= NAVDATA_VERSION, "Unrecognised chunk version" ) )
        return false;

    Tovak_AI_Navigation* const pxNavigation = Tovak_AI_Navigation::GetInstance();
    // A missing navigation object is no reason to refuse the chunk: its body stays unread and the
    // result is still true, unlike for an unknown version.
    if ( !MIREO_VERIFY( pxNavigation, "Tovak_AI_Navigation not yet created" ) )
        return true;

    Mireo_RecordCursor xData = xBody.SubCursor( xBody.Read<uint32_t>() );
    pxNavigation->ReadChunk( xData );
    MIREO_ASSERT( !xData.HasFailed() && xData.GetBytesLeft() == 0, "Incorrect number of bytes read" );

    const bool bTrailerFound = xBody.Marker( NAVDATA_TRAILER );
    MIREO_ASSERT( bTrailerFound, "Trailer check failed" );
    return true;
}

void Tovak_Chunk_Navdata::WriteChunk( Mireo_ChunkWriter& xFile, std::span<const uint16_t> ausFlags )
{
    xFile.Begin( "snav", NAVDATA_VERSION ).BeginSized();
    Tovak_AI_Navigation::WriteChunk( xFile.GetCursor(), ausFlags );
    xFile.EndSized().U32( NAVDATA_TRAILER ).End();
}
