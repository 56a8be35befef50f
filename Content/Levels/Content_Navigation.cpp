/*
 * Turns the floor cells of a level into waypoints, links between them and cover points, and writes
 * these out as navigation chunks. The constructor does the bulk of it in an order that can't
 * change: waypoints go on the widest cells, a search from their middles gives the cells a way
 * home, neighbours are linked along those ways, and cover comes last because a cover point names
 * its waypoint. Include, AddApproach and ShutOff may then amend the result before Write. A
 * waypoint is known by its index, so m_axWaypoints, m_aiMiddles and m_aaiLinked grow together and
 * nothing is taken out of them.
 */
#include "Levels/Content_Navigation.h"

#include "Ai/Tovak_AI_Navigation.h"
#include "ChunkSystem/Mireo_Chunk_Navigation.h"
#include "ChunkSystem/Tovak_Chunk_Navdata.h"
#include "Levels/Content_Land.h"
#include "Toolkit/Content_Shape.h"

#include <map>
#include <numeric>
#include <queue>
#include <ranges>

namespace
{
constexpr int NO_CELL = Content_Floors::NONE;

// The body's radius comes off a cell's clearance to give the waypoint's radius, so that a man
// whose middle is at the rim still has room.
constexpr float NAVIGATION_BODY_RADIUS = 0.35f, NAVIGATION_LEAST_RADIUS = 0.25f;
constexpr float NAVIGATION_LEAST_SPACING = 1.5f;
constexpr float NAVIGATION_DETOUR = 1.3f; // a route so much longer than the cells' own way needs no further points
constexpr float NAVIGATION_EXPOSED_CLEARANCE = 5.5f;

constexpr float COVER_SPACING = 1.6f, COVER_REACH = 0.8f, COVER_SIDESTEP = 0.9f;
constexpr float COVER_KNEE = 0.4f, COVER_CHEST = 0.8f, COVER_EYES = 1.55f; // heights

// Of cells or waypoints, with the length of the way to each.
using Navigation_Queue = std::priority_queue<std::pair<float, int>, std::vector<std::pair<float, int>>, std::greater<>>;
}

Content_Navigation::Content_Navigation( const Content_Land& xLand )
    : m_xLand( xLand ), m_xFloors( xLand.GetRegion(), xLand.GetMiddle().GetScene().m_axSolids )
{
    SetWaypoints();
    FindWays();
    // Waypoints that are added from here on own no cells: m_axWays goes on naming those that
    // SetWaypoints made.
    LinkNeighbours();
    FindCover();
}

std::optional<Mireo_Vector_3> Content_Navigation::FindFooting( Mireo_Vector_2 xPlace, float fHeight ) const
{
    const int iCell = m_xFloors.Find( xPlace, fHeight );
    // A cell that FindWays didn't get to still has the default waypoint, which covers both the
    // narrow places and those cut off from the rest. NO_CELL has to be tested first, as it can't
    // be used as an index.
    if ( iCell == NO_CELL || m_axWays[iCell].m_iWaypoint == MIREO_AI_NO_WAYPOINT )
        return {};
    return m_xLand.GetRegion().GetWorldPoint( xPlace, m_xFloors.GetCells()[iCell].m_fHeight );
}

// Sets a waypoint on the footing's own cell and ties it to the waypoint that the cell belongs to,
// by way of the cells between them. The footing must lie on a cell with a way home, as one from
// FindFooting does, since the cell is used as an index straight away.
void Content_Navigation::Include( const Mireo_Vector_3& xFooting )
{
    if ( std::ranges::any_of( m_axWaypoints, [&]( const Mireo_AI_Waypoint& x ) { return x.Contains( xFooting ); } ) )
        return;
    const Content_Region& xRegion = m_xLand.GetRegion();
    // The world's y points down, so the height of a place is the origin's y less its own.
    const int iCell = m_xFloors.Find( xRegion.GetPlace( xFooting ), xRegion.m_xOrigin.y - xFooting.y );
    std::vector<int> aiCells;
    AppendWayHome( iCell, aiCells );
    const int iHome = m_axWays[iCell].m_iWaypoint, iNew = AddWaypoint( iCell );
    LinkAlong( iNew, aiCells, iHome );
    // Link adds to the lists of iNew and iOther but not to that of iHome, so this list can be
    // walked meanwhile. If iNew is in it already, Link turns the pair down.
    for ( const int iOther : m_aaiLinked[iHome] )
    {
        if ( m_aiMiddles[iOther] != NO_CELL && m_xFloors.IsStraightWalk( iCell, m_aiMiddles[iOther] ) )
            Link( iNew, iOther );
    }
}

// Works from the last point back to the first. The last gets no waypoint of its own but stands for
// the one that holds it. Of points A, B and C, B is linked to the holder of C, and then A to B.
// There must be at least one point.
void Content_Navigation::AddApproach( std::span<const Mireo_Vector_3> axPoints )
{
    constexpr float RADIUS = 1.5f, HEIGHT = 1.5f;
    const auto fnHoldsEnd = [&]( const Mireo_AI_Waypoint& x ) { return x.Contains( axPoints.back() ); };
    int iNearer = int( std::ranges::find_if( m_axWaypoints, fnHoldsEnd ) - m_axWaypoints.begin() );
    for ( const Mireo_Vector_3& xPoint : axPoints.first( axPoints.size() - 1 ) | std::views::reverse )
    {
        const int iNew = int( m_axWaypoints.size() );
        m_axWaypoints.push_back( { xPoint, RADIUS, HEIGHT } );
        // Without a cell the waypoint is left out of the straight walks in Include, and
        // GetGameFlags gives it fixed flags.
        m_aiMiddles.push_back( NO_CELL );
        m_aaiLinked.emplace_back();
        Link( std::exchange( iNearer, iNew ), iNew );
    }
}

// Cover is dropped at once, while flags are worked out in Write, so this can be called at any time
// between the constructor and Write. Waypoints and links in the box stay, and routes still lead
// through it.
void Content_Navigation::ShutOff( const Mireo_AABB& xBox )
{
    m_axShutOff.push_back( xBox );
    std::erase_if( m_axCover, [&]( const Mireo_AI_CoverPoint& xPoint ) { return xBox.ContainsPoint( xPoint.m_xPosition ); } );
}

void Content_Navigation::Write( Mireo_ChunkWriter& xFile ) const
{
    std::vector<Mireo_AI_Link> axLinks;
    std::vector<uint16_t> ausFlags;
    for ( int i = 0; i < std::ssize( m_axWaypoints ); ++i )
    {
        // Links are kept at both ends, so each pair is written twice, once in either direction.
        for ( const int iOther : m_aaiLinked[i] )
            axLinks.push_back( { i, iOther } );
        ausFlags.push_back( GetGameFlags( m_aiMiddles[i] ) );
    }
    Mireo_Chunk_Navigation::Write( xFile, Mireo_AI_Navigation_Data::FromLists( m_axWaypoints, axLinks, m_axCover ) );
    Tovak_Chunk_Navdata::WriteChunk( xFile, ausFlags );
}

Mireo_Vector_3 Content_Navigation::GetPoint( int iCell ) const
{
    return m_xLand.GetRegion().GetWorldPoint( m_xFloors.GetPlace( iCell ), m_xFloors.GetCells()[iCell].m_fHeight );
}

// A clearance of 2.35 gives a radius of 2 and a height of 0.8 + 0.2 * 2 = 1.2. One of 0.4 would
// leave 0.05, so the least radius of 0.25 is used, with a height of 0.85.
int Content_Navigation::AddWaypoint( int iCell )
{
    constexpr float LEAST_HEIGHT = 0.8f, SLOPE = 0.2f;
    const float fRadius = std::max( m_xFloors.GetCells()[iCell].m_fClearance - NAVIGATION_BODY_RADIUS, NAVIGATION_LEAST_RADIUS );
    m_axWaypoints.push_back( { GetPoint( iCell ), fRadius, LEAST_HEIGHT + SLOPE * fRadius } );
    m_aiMiddles.push_back( iCell );
    m_aaiLinked.emplace_back();
    return int( m_axWaypoints.size() ) - 1;
}

// Keeps the links the same from both ends, without doubles and without a waypoint linked to
// itself. Callers rely on this and don't check for themselves.
void Content_Navigation::Link( int iA, int iB )
{
    if ( iA == iB || std::ranges::count( m_aaiLinked[iA], iB ) > 0 )
        return;
    m_aaiLinked[iA].push_back( iB );
    m_aaiLinked[iB].push_back( iA );
}

// The cells lead from one middle to the other. A further waypoint is set wherever the straight walk ends.
void Content_Navigation::LinkAlong( int iFrom, std::span<const int> aiCells, int iTo )
{
    // Looks from the end of the way backwards for the farthest cell within a straight walk. If
    // cell 0 of 10 gets as far as 6, and 6 as far as 9, one waypoint is set, on 6. The very next
    // cell is taken without a test, so each round gets on by at least one. A list of one cell or
    // none links nothing.
    for ( size_t uAt = 0; uAt + 1 < aiCells.size(); )
    {
        size_t uSeen = aiCells.size() - 1;
        while ( uSeen > uAt + 1 && !m_xFloors.IsStraightWalk( aiCells[uAt], aiCells[uSeen] ) )
            --uSeen;
        const int iNext = uSeen + 1 == aiCells.size() ? iTo : AddWaypoint( aiCells[uSeen] );
        Link( std::exchange( iFrom, iNext ), iNext );
        uAt = uSeen;
    }
}

// Adds the cell itself first and the waypoint's middle last. As it only appends, two ways can be
// put together in one list.
void Content_Navigation::AppendWayHome( int iCell, std::vector<int>& aiCells ) const
{
    for ( ; iCell != NO_CELL; iCell = m_axWays[iCell].m_iNextCell )
        aiCells.push_back( iCell );
}

// A search by shortest way first, measured in straight lines between the waypoints' positions. It
// gives up once the shortest way still open is longer than fLength. A waypoint may be queued more
// than once; abSeen drops the later entries, which are no shorter.
bool Content_Navigation::IsRouteWithin( int iFrom, int iTo, float fLength ) const
{
    std::vector<bool> abSeen( m_axWaypoints.size() );
    Navigation_Queue xOpen;
    for ( xOpen.push( { 0, iFrom } ); !xOpen.empty() && xOpen.top().first <= fLength; )
    {
        const auto [fSoFar, iAt] = xOpen.top();
        xOpen.pop();
        if ( iAt == iTo )
            return true;
        if ( abSeen[iAt] )
            continue;
        abSeen[iAt] = true;
        for ( const int iNext : m_aaiLinked[iAt] )
            xOpen.push( { fSoFar + ( m_axWaypoints[iNext].m_xPosition - m_axWaypoints[iAt].m_xPosition ).Magnitude(), iNext } );
    }
    return false;
}

// The tests are in order of rank and the first that holds decides, so a shut-off place in a lit
// room isn't marked as indoors.
uint16_t Content_Navigation::GetGameFlags( int iCell ) const
{
    if ( iCell == NO_CELL )
        return TOVAK_WAYPOINT_EXPOSED | TOVAK_WAYPOINT_NO_PATROL;
    if ( std::ranges::any_of( m_axShutOff, [&]( const Mireo_AABB& xBox ) { return xBox.ContainsPoint( GetPoint( iCell ) ); } ) )
        return TOVAK_WAYPOINT_NO_PATROL;
    const Content_Floors::Cell& xCell = m_xFloors.GetCells()[iCell];
    const Mireo_Vector_3 xChest = GetPoint( iCell ) - Mireo_Vector_3{ 0, COVER_CHEST, 0 };
    const auto fnLights = [&]( const Content_Lamp& xLamp ) { return xLamp.m_xRoom && xLamp.m_xRoom->ContainsPoint( xChest ); };
    if ( std::ranges::any_of( m_xLand.GetMiddle().GetScene().m_axLamps, fnLights ) )
        return TOVAK_WAYPOINT_INDOORS;
    // A floor may lie below the water level and yet be dry, so the place itself is asked about as
    // well.
    if ( xCell.m_fHeight < Content_Region::WATER_LEVEL && m_xLand.IsUnderWater( m_xFloors.GetPlace( iCell ) ) )
        return TOVAK_WAYPOINT_AVOID | TOVAK_WAYPOINT_NO_PATROL;
    return xCell.m_fClearance > NAVIGATION_EXPOSED_CLEARANCE ? TOVAK_WAYPOINT_EXPOSED : 0;
}

// The widest places first. Each keeps others off the cells that are a short walk from it.
void Content_Navigation::SetWaypoints()
{
    const std::span axCells = m_xFloors.GetCells();
    std::vector<int> aiOrder( axCells.size() );
    std::iota( aiOrder.begin(), aiOrder.end(), 0 );
    // Stable, so that cells of equal clearance stay in the order of their numbers.
    std::ranges::stable_sort( aiOrder, std::greater(), [&]( int iCell ) { return axCells[iCell].m_fClearance; } );

    // A door that is too narrow for a body may yet have floor behind it.
    std::vector<int> aiKeptOffBy( axCells.size(), MIREO_AI_NO_WAYPOINT ), aiOpen;
    // Cells that can't be walked to from cell 0 stay unmarked. They get no waypoint, and so no way
    // home and no cover.
    std::vector<bool> abReached( axCells.size() );
    // Spreads from cell to cell through those with room for a body. The first cell isn't tested.
    // fnEnter must mark the cell as well as judge it, and say no the second time, or the flood
    // would never end.
    const auto fnFlood = [&]( int iFirst, auto fnEnter ) {
        for ( aiOpen = { iFirst }; !aiOpen.empty(); )
        {
            const int iCell = aiOpen.back();
            aiOpen.pop_back();
            for ( const int iNext : axCells[iCell].m_aiNeighbours )
            {
                if ( iNext != NO_CELL && axCells[iNext].HasRoomForBody() && fnEnter( iNext ) )
                    aiOpen.push_back( iNext );
            }
        }
    };
    if ( !axCells.empty() )
        fnFlood( 0, [&]( int iCell ) { return !abReached[iCell] && ( abReached[iCell] = true ); } );

    for ( const int iMiddle : aiOrder )
    {
        if ( !abReached[iMiddle] || aiKeptOffBy[iMiddle] != MIREO_AI_NO_WAYPOINT )
            continue;
        const int iWaypoint = aiKeptOffBy[iMiddle] = AddWaypoint( iMiddle );
        const float fSpacing = std::max( axCells[iMiddle].m_fClearance, NAVIGATION_LEAST_SPACING );
        // Spreading over the floor rather than measuring alone means that a near cell behind a
        // wall isn't kept off, and can have a waypoint of its own. A cell may pass from an earlier
        // waypoint to this one; the exchange lets it in once per flood.
        fnFlood( iMiddle, [&]( int iCell ) {
            return GetPoint( iCell ).IsWithinDistanceSquared( m_axWaypoints[iWaypoint].m_xPosition, fSpacing * fSpacing ) &&
                   std::exchange( aiKeptOffBy[iCell], iWaypoint ) != iWaypoint;
        } );
    }
}

// All middles start at length 0 and spread together, so a cell ends up with the waypoint that is
// nearest on foot. The queue isn't sorted by length: a cell that is later reached by a shorter way
// is changed and queued again, which hands the gain on to its neighbours.
void Content_Navigation::FindWays()
{
    const std::span axCells = m_xFloors.GetCells();
    m_axWays.resize( axCells.size() );
    std::queue<int> aiOpen;
    for ( int i = 0; i < std::ssize( m_aiMiddles ); ++i )
    {
        m_axWays[m_aiMiddles[i]] = { 0, NO_CELL, i };
        aiOpen.push( m_aiMiddles[i] );
    }
    for ( ; !aiOpen.empty(); aiOpen.pop() )
    {
        const int iCell = aiOpen.front();
        m_xFloors.ForEachAround( iCell, [&]( int iNext, float fStep ) {
            // Sums of the same steps in another order differ by rounding. Without this margin such
            // differences would send cells round again for nothing.
            constexpr float WORTHWHILE = 0.001f;
            const float fLength = m_axWays[iCell].m_fLength + fStep;
            if ( axCells[iNext].HasRoomForBody() && fLength + WORTHWHILE < m_axWays[iNext].m_fLength )
            {
                m_axWays[iNext] = { fLength, iCell, m_axWays[iCell].m_iWaypoint };
                aiOpen.push( iNext );
            }
        } );
    }
}

// For each two waypoints the place of the shortest way between them; the shortest first.
std::vector<Content_Navigation::Border> Content_Navigation::FindBorders() const
{
    std::map<std::pair<int, int>, Border> xBorders;
    for ( int iCell = 0; iCell < std::ssize( m_axWays ); ++iCell )
    {
        const Way& xWay = m_axWays[iCell];
        m_xFloors.ForEachAround( iCell, [&]( int iOther, float fStep ) {
            const Way& xOther = m_axWays[iOther];
            // Looking only from the waypoint with the lower number gives each pair one key, and
            // passes over cells that share a waypoint.
            if ( xWay.m_iWaypoint == MIREO_AI_NO_WAYPOINT || xOther.m_iWaypoint <= xWay.m_iWaypoint )
                return;
            // Ways home of 2 and 1.5 with a step of 0.5 between them make a border of length 4.
            const Border xNew = { xWay.m_fLength + fStep + xOther.m_fLength, iCell, iOther };
            Border& xKnown = xBorders.try_emplace( { xWay.m_iWaypoint, xOther.m_iWaypoint }, xNew ).first->second;
            if ( xNew.m_fLength < xKnown.m_fLength )
                xKnown = xNew;
        } );
    }

    std::vector<Border> axBorders;
    for ( const auto& [xPair, xBorder] : xBorders )
        axBorders.push_back( xBorder );
    std::ranges::stable_sort( axBorders, {}, &Border::m_fLength );
    return axBorders;
}

// The straight walks first: most ways round a corner then have a route already.
void Content_Navigation::LinkNeighbours()
{
    const std::vector<Border> axBorders = FindBorders();
    for ( const Border& xBorder : axBorders )
    {
        const int iA = m_axWays[xBorder.m_iCell].m_iWaypoint, iB = m_axWays[xBorder.m_iOtherCell].m_iWaypoint;
        if ( m_xFloors.IsStraightWalk( m_aiMiddles[iA], m_aiMiddles[iB] ) )
            Link( iA, iB );
    }
    for ( const Border& xBorder : axBorders )
    {
        const int iA = m_axWays[xBorder.m_iCell].m_iWaypoint, iB = m_axWays[xBorder.m_iOtherCell].m_iWaypoint;
        // For a border of length 10, a route of up to 1.3 * 10 + 1.5 = 14.5 will do. The fixed
        // part keeps short borders from getting links for the sake of a small detour.
        if ( IsRouteWithin( iA, iB, NAVIGATION_DETOUR * xBorder.m_fLength + NAVIGATION_LEAST_SPACING ) )
            continue;
        std::vector<int> aiCells;
        // A way home runs from the border to the middle, so the first is reversed: the list then
        // goes from A's middle to the border and on to B's.
        AppendWayHome( xBorder.m_iCell, aiCells );
        std::ranges::reverse( aiCells );
        AppendWayHome( xBorder.m_iOtherCell, aiCells );
        LinkAlong( iA, aiCells, iB );
    }
}

// Walls along the axes are the most, so those facings are tried first.
void Content_Navigation::FindCover()
{
    constexpr float RIM_OF_LEVEL = 2;
    const Content_Rectangle xInside = m_xLand.GetRegion().GetPlayArea().Grown( -RIM_OF_LEVEL );
    // Eighths of a full turn: 2 is 90 degrees. A point once kept bars those like it, so the order
    // settles which facing wins.
    for ( const float fEighths : { 0.0f, 2.0f, 4.0f, 6.0f, 1.0f, 3.0f, 5.0f, 7.0f } )
    {
        const Mireo_Vector_2 xFacing = Content_Polar( fEighths * Mireo_Maths::Deg360 / 8, 1 );
        for ( int iCell = 0; iCell < std::ssize( m_axWays ); ++iCell )
        {
            const int iWaypoint = m_axWays[iCell].m_iWaypoint;
            if ( iWaypoint == MIREO_AI_NO_WAYPOINT || m_xFloors.GetCells()[iCell].m_fClearance > 2 * Content_Floors::CELL ||
                 xInside.GetDistance( m_xFloors.GetPlace( iCell ) ) > 0 )
                continue;

            const Mireo_AI_CoverPoint xPoint = {
                GetPoint( iCell ), { xFacing.x, 0, xFacing.y }, uint16_t( iWaypoint ), GetCoverKinds( iCell, xFacing )
            };
            // Alike means within 1.6 and less than 60 degrees apart. Facings 45 degrees apart
            // count as the same cover, while those at a right angle don't, so a corner can have
            // both.
            const auto fnIsAlike = [&]( const Mireo_AI_CoverPoint& xOther ) {
                return xOther.m_xPosition.IsWithinDistanceSquared( xPoint.m_xPosition, COVER_SPACING * COVER_SPACING ) &&
                       Mireo_Vector_3::DotProduct( xOther.m_xFacing, xPoint.m_xFacing ) > 0.5f;
            };
            if ( xPoint.m_ucKinds != 0 && std::ranges::none_of( m_axCover, fnIsAlike ) &&
                 m_xFloors.IsStraightWalk( m_aiMiddles[iWaypoint], iCell ) )
                m_axCover.push_back( xPoint );
        }
    }
}

// None for a high wall that he can't look round, for what he sees through, such as a fence, and for the jamb of a door: there he
// would stand in sight of whoever he hides from.
uint8_t Content_Navigation::GetCoverKinds( int iCell, Mireo_Vector_2 xFacing ) const
{
    const Mireo_Vector_2 xPlace = m_xFloors.GetPlace( iCell ), xLeft = { -xFacing.y, xFacing.x };
    // Looks for something solid at one height along a line ahead, in steps of half a cell. A
    // negative start looks behind him.
    const auto fnIsStopped = [&]( float fToLeft, float fHeight, float fReach = COVER_REACH, float fFrom = Content_Floors::CELL ) {
        for ( float fAhead = fFrom; fAhead <= fReach; fAhead += Content_Floors::CELL / 2 )
        {
            if ( m_xFloors.IsSolid( xPlace + xLeft * fToLeft + xFacing * fAhead,
                                    m_xFloors.GetCells()[iCell].m_fHeight + fHeight ) )
                return true;
        }
        return false;
    };
    // The wall must hide his middle and both shoulders, at the chest and at the knee.
    for ( const float fToLeft : { 0.0f, -NAVIGATION_BODY_RADIUS, NAVIGATION_BODY_RADIUS } )
    {
        if ( !fnIsStopped( fToLeft, COVER_CHEST ) || !fnIsStopped( fToLeft, COVER_KNEE ) )
            return 0;
    }

    constexpr float FIELD_OF_FIRE = 3;
    // A side is open if he can step 0.9 out to it on foot and has nothing before him there for 3
    // metres, at his eyes or his chest.
    const auto fnIsOpen = [&]( float fToLeft ) {
        return !fnIsStopped( fToLeft, COVER_EYES, FIELD_OF_FIRE ) && !fnIsStopped( fToLeft, COVER_CHEST, FIELD_OF_FIRE ) &&
               m_xFloors.Walk( iCell, xPlace + xLeft * fToLeft ) != NO_CELL;
    };
    const int iSides =
        ( fnIsOpen( COVER_SIDESTEP ) ? MIREO_AI_COVER_LEFT : 0 ) | ( fnIsOpen( -COVER_SIDESTEP ) ? MIREO_AI_COVER_RIGHT : 0 );
    // He can see over a low wall, so it serves even if neither side is open.
    if ( !fnIsStopped( 0, COVER_EYES, FIELD_OF_FIRE ) )
        return uint8_t( MIREO_AI_COVER_CROUCH | iSides );

    constexpr float DOORWAY = 1.4f; // from one jamb to a man before the other
    // Looks from 1.4 behind him up to where he stands.
    const bool bInDoorway = fnIsStopped( 0, COVER_EYES, 0, -DOORWAY );
    return iSides != 0 && fnIsStopped( 0, COVER_EYES ) && !bInDoorway
               ? uint8_t( MIREO_AI_COVER_CROUCH | MIREO_AI_COVER_STAND | iSides )
               : 0;
}
