/*
 * Rebuilds a level's vehicle tracks from its chunk: space for the nodes is set aside first, then
 * each node is added along with its connections, and the networks are made once all nodes are in.
 * Nodes refer to each other by index, so their order in the chunk matters.
 */
#include "ChunkSystem/Tovak_Chunk_Vehicle_Tracks.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"
#include "VehicleTracks/Tovak_Vehicle_Tracks.h"

namespace
{
constexpr int TRACKS_CHUNK_VERSION = 1; // reads like the first
// Position 12, two values 8, connection count 2 and padding 2 make 24 bytes.
constexpr size_t TRACKS_NODE_SIZE = 24; // without its connections
constexpr uint32_t TRACKS_MAX_NODES = UINT16_MAX;
constexpr int MAX_NODE_CONNECTIONS = 100;
static_assert( MAX_NODE_CONNECTIONS % 2 == 0, "the limit includes the padding" );

// False when no more can be read.
bool ReadTrackNode( Mireo_RecordCursor& xBody, uint32_t uNodes )
{
    Mireo_Vector_3 xPosition;
    uint32_t auValues[2];
    uint16_t usConnections;
    xBody.Field( xPosition, auValues, usConnections );
    xBody.Skip( sizeof( uint16_t ) );
    if ( xBody.HasFailed() )
        return false;

    const int iNode = Tovak_Vehicle_Tracks::AddNode( xPosition, auValues[0], auValues[1] );
    if ( !MIREO_VERIFY( usConnections <= MAX_NODE_CONNECTIONS,
                        "CORRUPTION? On loading Vehicle Track data, a node had more than MAX_NODE_CONNECTIONS connections" ) )
        return false;

    // Targets are checked against the total and not against the nodes added so far, so node 0 may
    // lead to node 5 before that one exists.
    for ( const uint16_t usTarget : xBody.ReadArray<uint16_t>( usConnections ) )
    {
        if ( MIREO_VERIFY( usTarget < uNodes, "A vehicle track leads to no node" ) )
            Tovak_Vehicle_Tracks::AddNodeConnection( iNode, usTarget );
    }
    // Three connections take 6 bytes, so 2 more are skipped to reach 8; four take 8 and nothing is
    // skipped.
    xBody.Skip( usConnections % 2 * sizeof( uint16_t ) );
    return !xBody.HasFailed();
}
}

bool Tovak_Chunk_Vehicle_Tracks::ReadChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    if ( !MIREO_VERIFY( xHeader.m_iVersion <= TRACKS_CHUNK_VERSION, "Unrecognised chunk version" ) )
        return false;

    const uint32_t uNodes = xBody.ReadCount( TRACKS_NODE_SIZE );
    if ( xBody.HasFailed() || !MIREO_VERIFY( uNodes <= TRACKS_MAX_NODES, "Too many vehicle track nodes" ) ||
         !Tovak_Vehicle_Tracks::AllocateTrackData( static_cast<int>( uNodes ) ) )
        return false;

    for ( uint32_t uNode = 0; uNode < uNodes; ++uNode )
    {
        // A node refused for its number of connections leaves the cursor sound, so the result is
        // true, though no networks are made; a cursor that has run out gives false.
        if ( !ReadTrackNode( xBody, uNodes ) )
            return !xBody.HasFailed();
    }
    Tovak_Vehicle_Tracks::CreateNetworks();
    return true;
}
