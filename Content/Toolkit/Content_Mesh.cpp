/*
 * Builds surfaces out of polygons, grids and other meshes, and turns them into triangle strips.
 * Whatever is added goes behind the present vertices, and its triangles count from there, so
 * earlier indices stay valid. Normals come from summed cross products, in which large triangles
 * weigh more. MakeStrip has StripMaker grow one piece after another over shared edges and joins
 * them. Content_Binding::Mix stands apart and blends the bones of two vertices.
 */
#include "Toolkit/Content_Mesh.h"

#include "Core/Mireo_Assert.h"

#include <algorithm>
#include <unordered_map>

namespace
{
// Vertices within a hundredth of a millimetre count as one place.
constexpr float SAME_PLACE_SQUARED = 1e-10f;
// Compared with the length of a cross product, which is twice the area.
constexpr float NO_AREA = 1e-9f;

// Walks from triangle to triangle over the edges that they share.
class StripMaker
{
public:
    // The triangles are not copied: they must outlive the maker and stay unchanged.
    explicit StripMaker( std::span<const Content_Mesh::Triangle> axTriangles )
        : m_axTriangles( axTriangles ), m_auTakenBy( axTriangles.size(), NOBODY )
    {
        for ( uint32_t u = 0; u < axTriangles.size(); ++u )
        {
            // Each edge is stored in the direction in which its triangle runs along it, with the
            // corner opposite. A neighbour that faces the same way runs along it in reverse: 0 1 2
            // stores 1 to 2, and 2 1 3 stores 2 to 1. If two triangles have the same directed
            // edge, the first one keeps it.
            const auto [uA, uB, uC] = axTriangles[u];
            m_xEdges.insert( { { Edge( uA, uB ), { u, uC } }, { Edge( uB, uC ), { u, uA } }, { Edge( uC, uA ), { u, uB } } } );
        }
    }

    // The longest piece that begins with a triangle; empty if an earlier piece holds it.
    std::vector<uint32_t> TakePiece( uint32_t uTriangle )
    {
        if ( m_auTakenBy[uTriangle] == THE_STRIP )
            return {};

        // It can be left by any edge, and at an even place of the strip or, after one more index, at an odd one.
        const auto [uA, uB, uC] = m_axTriangles[uTriangle];
        // Strips turn every second triangle round. In B B A C the first triangle has no area, and
        // B A C, at an odd place, is turned back into A B C.
        const std::vector<uint32_t> aauStarts[] = { { uA, uB, uC },     { uB, uC, uA },     { uC, uA, uB },
                                                    { uB, uB, uA, uC }, { uC, uC, uB, uA }, { uA, uA, uC, uB } };
        // Only what a walk adds to its start is counted, so the doubled index earns nothing. Among
        // equals the first wins, which prefers the starts without it. The best walk is then
        // repeated to take its triangles for good.
        std::array<size_t, std::size( aauStarts )> auGains;
        for ( size_t u = 0; u < auGains.size(); ++u )
            auGains[u] = Walk( uTriangle, aauStarts[u], ++m_uLastTrial ).size() - aauStarts[u].size();
        return Walk( uTriangle, aauStarts[std::ranges::max_element( auGains ) - auGains.begin()], THE_STRIP );
    }

private:
    // A walk may enter triangles with a lower number than its own. So marks of earlier trials
    // needn't be cleared, while its own and those of THE_STRIP stop it.
    static constexpr uint32_t NOBODY = 0, THE_STRIP = UINT32_MAX; // between them: the numbers of trial walks

    struct Beyond
    {
        uint32_t m_uTriangle, m_uVertex;
    };

    static uint64_t Edge( uint32_t uFrom, uint32_t uTo ) { return uint64_t( uFrom ) << 32 | uTo; }

    std::vector<uint32_t> Walk( uint32_t uTriangle, std::vector<uint32_t> auPiece, uint32_t uWalker )
    {
        m_auTakenBy[uTriangle] = uWalker;
        for ( ;; )
        {
            const uint32_t uA = auPiece.end()[-2], uB = auPiece.back();
            // The next triangle has to run along the last edge in the direction that its place in
            // the strip asks for. After 0 1 2 that is 2 to 1, which finds 2 1 3; after 0 1 2 3 it
            // is 2 to 3.
            const auto xNext = m_xEdges.find( auPiece.size() % 2 ? Edge( uB, uA ) : Edge( uA, uB ) );
            if ( xNext == m_xEdges.end() || m_auTakenBy[xNext->second.m_uTriangle] >= uWalker )
                return auPiece;
            m_auTakenBy[xNext->second.m_uTriangle] = uWalker;
            auPiece.push_back( xNext->second.m_uVertex );
        }
    }

    std::span<const Content_Mesh::Triangle> m_axTriangles;
    std::unordered_map<uint64_t, Beyond> m_xEdges;
    std::vector<uint32_t> m_auTakenBy;
    uint32_t m_uLastTrial = NOBODY;
};

void ShareNormals( std::span<Content_Vertex> axRow )
{
    // All sums are made before any normal is written, so vertices at one place get the same
    // result. Each vertex also finds itself.
    std::vector<Mireo_Vector_3> axSums( axRow.size() );
    for ( size_t u = 0; u < axRow.size(); ++u )
    {
        for ( const Content_Vertex& xOther : axRow )
        {
            if ( xOther.m_xPosition.IsWithinDistanceSquared( axRow[u].m_xPosition, SAME_PLACE_SQUARED ) )
                axSums[u] += xOther.m_xNormal;
        }
    }
    for ( size_t u = 0; u < axRow.size(); ++u )
        axRow[u].m_xNormal = axSums[u].Normalised();
}
}

Content_Binding Content_Binding::Mix( const Content_Binding& xA, const Content_Binding& xB, float fShare )
{
    // One slot for each bone, so that a bone which both bindings name gets both weights. Unused
    // shares weigh 0 and add nothing.
    std::array<Share, MIREO_MAX_NO_OF_BONES_PER_MODEL> axBones;
    for ( int i = 0; i < std::ssize( axBones ); ++i )
        axBones[i].m_iBone = i;
    for ( const Share& xShare : xA.m_axShares )
        axBones[xShare.m_iBone].m_fWeight += xShare.m_fWeight * ( 1 - fShare );
    for ( const Share& xShare : xB.m_axShares )
        axBones[xShare.m_iBone].m_fWeight += xShare.m_fWeight * fShare;

    Content_Binding xMixed;
    // Equal weights are ordered by bone number, which makes the choice definite. Shares left over
    // get a weight of 0 and the highest bone numbers still free.
    std::ranges::partial_sort_copy( axBones, xMixed.m_axShares, []( const Share& xOne, const Share& xOther ) {
        return std::pair( xOne.m_fWeight, xOne.m_iBone ) > std::pair( xOther.m_fWeight, xOther.m_iBone );
    } );
    float fSum = 0;
    for ( const Share& xShare : xMixed.m_axShares )
        fSum += xShare.m_fWeight;
    // Dropped bones leave a sum below 1: of five bones at 0.2 four remain, and each is raised to
    // 0.25.
    for ( Share& xShare : xMixed.m_axShares )
        xShare.m_fWeight /= fSum;
    return xMixed;
}

void Content_Mesh::AddPolygon( std::span<const Content_Vertex> axCorners )
{
    const auto uFirst = uint32_t( m_axVertices.size() );
    m_axVertices.insert( m_axVertices.end(), axCorners.begin(), axCorners.end() );

    // From side to side, not as a fan: that is a strip already.
    Mireo_Vector_3 xNormal = {};
    // Five corners give 0 1 4, 1 3 4 and 1 2 3: the low and the high end move inwards by turns.
    for ( uint32_t uLow = uFirst, uHigh = uint32_t( m_axVertices.size() ) - 1, uStep = 0; uLow + 1 < uHigh; ++uStep )
    {
        m_axTriangles.push_back( { uLow, uStep % 2 ? uHigh - 1 : uLow + 1, uHigh } );
        xNormal += GetAreaNormal( m_axTriangles.back() );
        uStep % 2 ? --uHigh : ++uLow;
    }
    // Replaces whatever normals the corners came with.
    for ( Content_Vertex& xVertex : std::span( m_axVertices ).subspan( uFirst ) )
        xVertex.m_xNormal = xNormal.Normalised();
}

void Content_Mesh::AddPolygon( std::initializer_list<Content_Vertex> axCorners )
{
    AddPolygon( std::span( axCorners ) );
}

void Content_Mesh::AddGrid( std::span<const Content_Vertex> axVertices, size_t uColumns )
{
    const size_t uFirst = m_axVertices.size();
    // Normals start at zero because AddSmoothTriangle adds to them. The number of vertices must be
    // a multiple of uColumns, which can't be 0.
    for ( const Content_Vertex& xVertex : axVertices )
        m_axVertices.emplace_back( xVertex ).m_xNormal = {};

    for ( size_t uRow = uFirst; uRow + uColumns < m_axVertices.size(); uRow += uColumns )
    {
        for ( size_t u = uRow; u + 1 < uRow + uColumns; ++u )
        {
            const auto uHere = uint32_t( u ), uBelow = uint32_t( u + uColumns );
            // Both halves of the quad wind the same way and share the diagonal from uHere + 1 to
            // uBelow.
            AddSmoothTriangle( { uHere, uHere + 1, uBelow } );
            AddSmoothTriangle( { uBelow, uHere + 1, uBelow + 1 } );
        }
    }
    // Has to wait until every triangle has added its share. Between two equal rows no triangle has
    // an area, so neither row takes up normals from beyond the other: that makes the crease.
    for ( size_t uRow = uFirst; uRow < m_axVertices.size(); uRow += uColumns )
        ShareNormals( std::span( m_axVertices ).subspan( uRow, uColumns ) );
}

void Content_Mesh::Add( const Content_Mesh& xOther, const Mireo_BonePose& xPlace )
{
    const auto uFirst = uint32_t( m_axVertices.size() );
    for ( Content_Vertex xVertex : xOther.m_axVertices )
    {
        // Turned about the origin first, then moved. Normals are only turned.
        xVertex.m_xPosition = xPlace.m_xRotation.RotateVector( xVertex.m_xPosition ) + xPlace.m_xPosition;
        xVertex.m_xNormal = xPlace.m_xRotation.RotateVector( xVertex.m_xNormal );
        m_axVertices.push_back( xVertex );
    }
    for ( const auto [uA, uB, uC] : xOther.m_axTriangles )
        m_axTriangles.push_back( { uFirst + uA, uFirst + uB, uFirst + uC } );
}

Content_Mesh Content_Mesh::Mirrored() const
{
    Content_Mesh xMirrored = *this;
    for ( Content_Vertex& xVertex : xMirrored.m_axVertices )
    {
        xVertex.m_xPosition.x *= -1;
        xVertex.m_xNormal.x *= -1;
    }
    // Mirroring turns triangles inside out, and swapping two corners turns them back. Bindings
    // still name the same bones.
    for ( Triangle& xTriangle : xMirrored.m_axTriangles )
        std::swap( xTriangle[1], xTriangle[2] );
    std::ranges::reverse( xMirrored.m_axTriangles ); // rows of a grid then still give long strips
    return xMirrored;
}

Mireo_AABB Content_Mesh::GetBox() const
{
    // A mesh without vertices returns this empty box.
    Mireo_AABB xBox = MIREO_EMPTY_AABB;
    for ( const Content_Vertex& xVertex : m_axVertices )
        xBox.AddPoint( xVertex.m_xPosition );
    return xBox;
}

std::vector<uint16_t> Content_Mesh::MakeStrip() const
{
    std::vector<uint16_t> ausStrip;
    // 65536 vertices still fit, as the highest index is then 65535.
    if ( !MIREO_VERIFY( m_axVertices.size() <= UINT16_MAX + 1u, "Too many vertices for one strip" ) )
        return ausStrip;

    StripMaker xMaker( m_axTriangles );
    for ( uint32_t u = 0; u < m_axTriangles.size(); ++u )
    {
        const std::vector<uint32_t> auPiece = xMaker.TakePiece( u );
        if ( !auPiece.empty() && !ausStrip.empty() )
        {
            // A piece must begin at an even place, or it is turned inside out.
            ausStrip.push_back( ausStrip.back() );
            // After 0 1 2 the repeated 2 makes four indices, so the new first index goes in twice
            // and the piece begins at place 6. After four indices it goes in once, for place 6
            // again.
            ausStrip.insert( ausStrip.end(), 2 - ausStrip.size() % 2, uint16_t( auPiece.front() ) );
        }
        ausStrip.insert( ausStrip.end(), auPiece.begin(), auPiece.end() );
    }
    return ausStrip;
}

Mireo_Vector_3 Content_Mesh::GetAreaNormal( const Triangle& xTriangle ) const
{
    const Mireo_Vector_3& xA = m_axVertices[xTriangle[0]].m_xPosition;
    return Mireo_Vector_3::CrossProduct( m_axVertices[xTriangle[1]].m_xPosition - xA,
                                         m_axVertices[xTriangle[2]].m_xPosition - xA );
}

void Content_Mesh::AddSmoothTriangle( const Triangle& xTriangle )
{
    const Mireo_Vector_3 xNormal = GetAreaNormal( xTriangle );
    // At the tip of a tube one half of each quad shrinks to a line. It is dropped, and the other
    // half still gives the tip its normal.
    if ( xNormal.Magnitude() < NO_AREA )
        return;
    m_axTriangles.push_back( xTriangle );
    for ( const uint32_t uVertex : xTriangle )
        m_axVertices[uVertex].m_xNormal += xNormal;
}
