/*
 * Gives nodes and sections to one owner at a time by storing its guid in them, with TRACK_UNLOCKED
 * for a free one. Node locks are a single value, while a section has one in each direction;
 * TrackSection finds the two, and the section functions write them together. WriteLockBlock and
 * ReadLockBlock save and restore the locks of the nodes, but not those of the sections. The
 * block's layout is shared by GetLockBlockSize and these two, so they must change together.
 */
#include "VehicleTracks/Tovak_Vehicle_Tracks.h"

#include "ChunkSystem/Mireo_ChunkHeader.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"

namespace
{
constexpr uint32_t TRACK_LOCKS_TAG = Mireo_ChunkTag( "svts" );
constexpr uint32_t TRACK_LOCKS_TRAILER = 0x04191D87;
constexpr uint32_t TRACK_UNLOCKED = MIREO_GUID_UNREGISTERED;

// The locks of its two directions; null, with a report, when there is no such section.
struct TrackSection
{
    // The pointers lead into the connection lists of the two nodes, so an object of this type must
    // not outlive a change of the connections. On either early return both stay null.
    TrackSection( int iA, int iB )
    {
        using Tracks = Tovak_Vehicle_Tracks;
        if ( !MIREO_VERIFY( std::min( iA, iB ) >= 0 && std::max( iA, iB ) < Tracks::GetNodeCount(),
                            "Asked for at least one invalid node in TrackSectionIsLocked" ) )
            return;
        auto *const pxThere = Tracks::GetNode( iA )->FindConnection( iB ), *const pxBack =
                                                                               Tracks::GetNode( iB )->FindConnection( iA );
        if ( !MIREO_VERIFY( pxThere && pxBack, "Asked for lock on non-existent or 1-way link" ) )
            return;
        m_puThere = &pxThere->m_uLockingGuid;
        m_puBack = &pxBack->m_uLockingGuid;
    }

    bool IsLocked() const
    {
        // The null test must come first, as the others read through the pointers. The answer is
        // false for a missing section, for two directions that differ, and for a free section.
        return m_puThere && MIREO_VERIFY( *m_puThere == *m_puBack, "Detected one-way lock in TrackSectionIsLocked" ) &&
               *m_puThere != TRACK_UNLOCKED;
    }

    uint32_t* m_puThere = nullptr;
    uint32_t* m_puBack = nullptr;
};
}

bool Tovak_Vehicle_Tracks::NodeIsLocked( int iNode )
{
    return MIREO_VERIFY( IsNode( iNode ), "Asked for an invalid node number in NodeIsLocked" ) &&
           s_axNodes[iNode].m_uLockingGuid != TRACK_UNLOCKED;
}

uint32_t Tovak_Vehicle_Tracks::NodeGetLockingGuid( int iNode )
{
    if ( !MIREO_VERIFY( IsNode( iNode ), "Asked for an invalid node number in NodeGetLockingGuid" ) )
        return TRACK_UNLOCKED;
    MIREO_ASSERT( NodeIsLocked( iNode ), "You should call IsNodeLocked() before NodeGetLockingGuid()" );
    return s_axNodes[iNode].m_uLockingGuid;
}

bool Tovak_Vehicle_Tracks::NodeRequestLock( int iNode, uint32_t uGuid )
{
    // The holder is refused as well when it asks again, unlike in LockNodesNearPoint.
    if ( !MIREO_VERIFY( IsNode( iNode ), "Asked for an invalid node number in NodeRequestLock" ) ||
         !MIREO_VERIFY( !NodeIsLocked( iNode ), "Node already locked - why are you trying to go into it?" ) )
        return false;
    s_axNodes[iNode].m_uLockingGuid = uGuid;
    return true;
}

bool Tovak_Vehicle_Tracks::NodeRemoveLock( int iNode, uint32_t uGuid )
{
    // IsOpenTo also lets a free node through. That is reported below, but the result is still
    // true, because the node is free afterwards.
    if ( !MIREO_VERIFY( IsNode( iNode ), "Asked for an invalid node number in NodeRemoveLock" ) ||
         !MIREO_VERIFY( s_axNodes[iNode].IsOpenTo( uGuid ),
                        "You are trying to unlock a node someone else has locked. Try harder" ) )
        return false;
    MIREO_ASSERT( NodeIsLocked( iNode ), "Okay, so why are you trying to unlock a node that isn't locked?" );
    s_axNodes[iNode].m_uLockingGuid = TRACK_UNLOCKED;
    return true;
}

bool Tovak_Vehicle_Tracks::TrackSectionIsLocked( int iA, int iB )
{
    return TrackSection( iA, iB ).IsLocked();
}

uint32_t Tovak_Vehicle_Tracks::TrackSectionGetLockingGuid( int iA, int iB )
{
    const TrackSection xSection( iA, iB );
    // Reading through m_puThere is allowed only because IsLocked is false for a null pointer.
    return MIREO_VERIFY( xSection.IsLocked(), "Asked for locking guid of unlocked track section" ) ? *xSection.m_puThere
                                                                                                   : TRACK_UNLOCKED;
}

bool Tovak_Vehicle_Tracks::TrackSectionRequestLock( int iA, int iB, uint32_t uGuid )
{
    const TrackSection xSection( iA, iB );
    // The pointer needs its own test: IsLocked is false for a missing section too, and the write
    // below would then go through null.
    if ( !xSection.m_puThere || !MIREO_VERIFY( !xSection.IsLocked(), "TrackSectionRequestLock called on locked track section" ) )
        return false;
    *xSection.m_puThere = *xSection.m_puBack = uGuid;
    return true;
}

bool Tovak_Vehicle_Tracks::TrackSectionRemoveLock( int iA, int iB, uint32_t uGuid )
{
    const TrackSection xSection( iA, iB );
    // What is not locked counts as unlocked with success, and that includes a section that does
    // not exist.
    if ( !MIREO_VERIFY( xSection.IsLocked(), "TrackSectionRemoveLock: The track section wasn't locked" ) )
        return true;
    if ( !MIREO_VERIFY( *xSection.m_puThere == uGuid,
                        "The track section wasn't locked by the calling entity, so it can't be unlocked" ) )
        return false;
    *xSection.m_puThere = *xSection.m_puBack = TRACK_UNLOCKED;
    return true;
}

bool Tovak_Vehicle_Tracks::LockNodesNearPoint( const Mireo_Vector_3& xPoint, float fRadius, uint32_t uGuid )
{
    bool bAnyTaken = false;
    for ( Node& xNode : s_axNodes )
    {
        // Height is ignored, and the edge is outside: with a radius of 10, a node at exactly 10
        // metres is left alone.
        if ( ( xNode.m_xPosition - xPoint ).Horizontal().Magnitude() >= fRadius )
            continue;
        if ( xNode.IsOpenTo( uGuid ) )
            xNode.m_uLockingGuid = uGuid;
        else
            bAnyTaken = true;
    }
    return bAnyTaken;
}

void Tovak_Vehicle_Tracks::UnlockAllNodes()
{
    // Only nodes are freed; locks on sections stay.
    for ( Node& xNode : s_axNodes )
        xNode.m_uLockingGuid = TRACK_UNLOCKED;
}

uint32_t Tovak_Vehicle_Tracks::GetLockBlockSize()
{
    // The count in front and the trailer behind. With 3 nodes that makes 5 words, or 20 bytes.
    constexpr size_t OTHER_WORDS = 2;
    return s_axNodes.empty() ? 0 : static_cast<uint32_t>( ( s_axNodes.size() + OTHER_WORDS ) * sizeof( uint32_t ) );
}

void Tovak_Vehicle_Tracks::WriteLockBlock( Mireo_RecordCursor& xRecord )
{
    if ( s_axNodes.empty() )
        return;
    // The size in the header counts the header itself, which GetLockBlockSize leaves out.
    xRecord.Write( Mireo_ChunkHeader{ TRACK_LOCKS_TAG, Mireo_ChunkHeader::SIZE + GetLockBlockSize() } );
    xRecord.Write( GetNodeCount() );
    for ( const Node& xNode : s_axNodes )
        xRecord.Write( xNode.m_uLockingGuid );
    xRecord.Write( TRACK_LOCKS_TRAILER );
}

bool Tovak_Vehicle_Tracks::ReadLockBlock( Mireo_RecordCursor& xBody )
{
    if ( !MIREO_VERIFY( xBody.Read<int32_t>() == GetNodeCount(),
                        "We are attempting to quickload a buffer that isn't compatible with the current data set" ) )
        return false;
    // Read into a copy first, so that a failed trailer check leaves the present locks as they
    // were.
    const std::vector<uint32_t> auLocks = xBody.ReadArray<uint32_t>( s_axNodes.size() );
    if ( !MIREO_VERIFY( xBody.Marker( TRACK_LOCKS_TRAILER ), "FAAAAATAL EEEEEERRORRRRR: Trailer check failed" ) )
        return false;

    for ( Node& xNode : s_axNodes )
        xNode.m_uLockingGuid = auLocks[xNode.m_iIndex];
    return true;
}
