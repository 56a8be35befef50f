/*
 * Answers what a step between two waypoints costs a route beyond its length, from the level's
 * flags and from links blocked for a time. The flags belong to the single instance and come from
 * ReadChunk; the blocks are kept apart from it, in a fixed ring, and have to be cleared
 * separately. BlockConnection fills the ring, and the penalty functions read both.
 */
#include "Ai/Tovak_AI_Navigation.h"

#include "Ai/Mireo_AI_Navigation_System.h"
#include "Ai/Tovak_AI_Tuning.h"
#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_Timers.h"

#include <memory>

namespace
{
struct BlockedConnections
{
    struct Entry
    {
        // With the lower index first, 7 to 3 and 3 to 7 are the same link.
        std::pair<int, int> m_xLink; // the lower index first
        float m_fUntil = 0.0f;
    };

    Entry m_axEntries[16] = {};
    // Counts on without wrapping and is reduced where it is used: the 17th block overwrites the
    // first.
    size_t m_uNext = 0;
    // When the newest block ends. All last equally long, so once this has passed none is left, and
    // the search can be skipped.
    float m_fLastUntil = 0.0f;
};
BlockedConnections s_xBlockedConnections;

std::unique_ptr<Tovak_AI_Navigation> s_pxAINavigation;

bool IsConnectionBlocked( int iFrom, int iTo )
{
    const float fNow = Mireo_Timers::GetTotalGameTime();
    const std::pair<int, int> xLink = std::minmax( iFrom, iTo );
    return fNow < s_xBlockedConnections.m_fLastUntil &&
           std::ranges::any_of( s_xBlockedConnections.m_axEntries, [&]( const BlockedConnections::Entry& xEntry ) {
               return xEntry.m_xLink == xLink && fNow < xEntry.m_fUntil;
           } );
}
}

void Tovak_AI_Navigation::Create()
{
    if ( !s_pxAINavigation )
        s_pxAINavigation = std::make_unique<Tovak_AI_Navigation>();
}

void Tovak_AI_Navigation::Destroy()
{
    s_pxAINavigation.reset();
    ClearBlockedConnections();
}

Tovak_AI_Navigation* Tovak_AI_Navigation::GetInstance()
{
    return s_pxAINavigation.get();
}

void Tovak_AI_Navigation::ReadChunk( Mireo_RecordCursor& xRecord )
{
    xRecord.CountedArray( m_ausFlags );
    // The chunk is padded to four bytes, as WriteChunk leaves it: 5 flags take 10 bytes, and 2
    // more are skipped.
    xRecord.Skip( m_ausFlags.size() % 2 * sizeof( uint16_t ) );
    // The blocks hold waypoint indices, which mean other places in a new level.
    ClearBlockedConnections();
}

void Tovak_AI_Navigation::WriteChunk( Mireo_RecordCursor& xRecord, std::span<const uint16_t> ausFlags )
{
    xRecord.Count( ausFlags.size(), sizeof( uint16_t ) );
    xRecord.WriteArray( ausFlags );
    xRecord.Skip( ausFlags.size() % 2 * sizeof( uint16_t ) );
}

// No instance, a negative index or one past the end gives 0, so the callers need no check of their
// own.
uint16_t Tovak_AI_Navigation::GetFlags( int iWaypoint )
{
    const bool bKnown = s_pxAINavigation && iWaypoint >= 0 && iWaypoint < std::ssize( s_pxAINavigation->m_ausFlags );
    return bKnown ? s_pxAINavigation->m_ausFlags[iWaypoint] : 0;
}

bool Tovak_AI_Navigation::IsIndoors( const Mireo_Vector_3& xPosition )
{
    constexpr float RANGE = 2.0f;
    return GetFlags( Mireo_AI_Navigation_System::FindNearestWaypoint( xPosition, RANGE ) ) & TOVAK_WAYPOINT_INDOORS;
}

void Tovak_AI_Navigation::BlockConnection( int iFrom, int iTo )
{
    BlockedConnections& xBlocked = s_xBlockedConnections;
    xBlocked.m_fLastUntil = Mireo_Timers::GetTotalGameTime() + Tovak_AI_Tuning::BLOCKED_LINK_SECONDS;
    xBlocked.m_axEntries[xBlocked.m_uNext++ % std::size( xBlocked.m_axEntries )] = { std::minmax( iFrom, iTo ),
                                                                                     xBlocked.m_fLastUntil };
}

void Tovak_AI_Navigation::ClearBlockedConnections()
{
    s_xBlockedConnections = {};
}

// The flag counts on the way into a waypoint, not out of it; a block counts both ways. Being
// costs, they leave the link open to a route that has no better.
float Tovak_AI_Navigation::GetPenalty( int iFrom, int iTo )
{
    return ( GetFlags( iTo ) & TOVAK_WAYPOINT_AVOID ? Tovak_AI_Tuning::AVOIDED_WAYPOINT_PENALTY : 0.0f ) +
           ( IsConnectionBlocked( iFrom, iTo ) ? Tovak_AI_Tuning::BLOCKED_LINK_PENALTY : 0.0f );
}

float Tovak_AI_Navigation::GetPenaltyUnderFire( int iFrom, int iTo )
{
    return GetPenalty( iFrom, iTo ) +
           ( GetFlags( iTo ) & TOVAK_WAYPOINT_EXPOSED ? Tovak_AI_Tuning::EXPOSED_WAYPOINT_PENALTY : 0.0f ) +
           ( Mireo_AI_Navigation_System::HasCorpseMark( iTo ) ? Tovak_AI_Tuning::CORPSE_WAYPOINT_PENALTY : 0.0f );
}
