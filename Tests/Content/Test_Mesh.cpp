/*
 * Checks the normals and the triangle strip that Content_Mesh makes, on a ball built as a grid.
 * The strip is taken apart into triangles again and compared with the mesh's own list, with
 * LowestFirst bringing both to the same form.
 */
#include "Support/Test_Support.h"
#include "Toolkit/Content_Mesh.h"

namespace
{
Content_Mesh::Triangle LowestFirst( Content_Mesh::Triangle xTriangle )
{
    // Turning keeps the winding, which sorting would lose: { 5, 2, 7 } becomes { 2, 7, 5 }.
    std::ranges::rotate( xTriangle, std::ranges::min_element( xTriangle ) );
    return xTriangle;
}

// A ball about the origin, with a seam and two tips.
Content_Mesh MakeBall()
{
    constexpr int SIDES = 7, BANDS = 5;
    std::vector<Content_Vertex> axVertices;
    for ( int iRow = 0; iRow <= BANDS; ++iRow )
    {
        // The last column lies on the first, and the first and last rows shrink to a point each,
        // so vertices share places there.
        for ( int iColumn = 0; iColumn <= SIDES; ++iColumn )
        {
            const float fDown = Mireo_Maths::Pi * float( iRow ) / BANDS, fRound = Mireo_Maths::Deg360 * float( iColumn ) / SIDES;
            const float fRadius = std::sin( fDown );
            axVertices.push_back( { { fRadius * std::sin( fRound ), -std::cos( fDown ), fRadius * std::cos( fRound ) } } );
        }
    }
    Content_Mesh xBall;
    xBall.AddGrid( axVertices, SIDES + 1 );
    return xBall;
}
}

TEST( ContentMesh, NormalsOfAGridPointOutwardsAtSeamAndTipsToo )
{
    const Content_Mesh xBall = MakeBall().Mirrored();
    // Positions have length 1, so with a unit normal this allows about 14 degrees between the two.
    for ( const Content_Vertex& xVertex : xBall.m_axVertices )
        EXPECT_GT( Mireo_Vector_3::DotProduct( xVertex.m_xNormal, xVertex.m_xPosition ), 0.97f );
}

TEST( ContentMesh, AStripHoldsEveryTriangleOnceAndTheRightWayRound )
{
    Content_Mesh xMesh = MakeBall();
    xMesh.AddPolygon( { { { 0, 0, 0 } }, { { 2, 0, 0 } }, { { 3, 1, 0 } }, { { 2, 2, 0 } }, { { 0, 2, 0 } } } );
    EXPECT_EQ( xMesh.m_axVertices.back().m_xNormal, ( Mireo_Vector_3{ 0, 0, 1 } ) );
    xMesh.Add( MakeBall().Mirrored() );

    std::vector<Content_Mesh::Triangle> axWanted, axDrawn;
    std::ranges::transform( xMesh.m_axTriangles, std::back_inserter( axWanted ), LowestFirst );
    const std::vector<uint16_t> ausStrip = xMesh.MakeStrip();
    for ( size_t u = 0; u + 2 < ausStrip.size(); ++u )
    {
        // Every second triangle of a strip is wound the other way, so its first two corners are
        // swapped back.
        const uint32_t uA = ausStrip[u + u % 2], uB = ausStrip[u + 1 - u % 2], uC = ausStrip[u + 2];
        // Triangles with a repeated corner have no area and only join parts of the strip.
        if ( uA != uB && uB != uC && uC != uA )
            axDrawn.push_back( LowestFirst( { uA, uB, uC } ) );
    }
    EXPECT_THAT( axDrawn, testing::UnorderedElementsAreArray( axWanted ) );
    // A plain list would take three indices for each triangle.
    EXPECT_LT( ausStrip.size(), 2 * axWanted.size() );
}
