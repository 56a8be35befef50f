/*
 * Checks how a collision mesh is read from each stored version, written back, refused when its
 * data is senseless, and queried for triangles and ray hits. Stored meshes are packed by hand as
 * bytes and go through Read, while the query tests build theirs from geometry with MakeLayers.
 * Most cases rest on one square of side 2, so expected corners, distances and normals can be
 * worked out by hand. The material test switches on the static material system and has to shut it
 * down again before it ends.
 */
#include "Core/Mireo_RecordCursor.h"
#include "Mesh/Mireo_CollisionMesh.h"
#include "Rendering/Mireo_Material_System.h"
#include "Support/Test_Bytes.h"
#include "Support/Test_Support.h"
#include "Support/Test_Vectors.h"

namespace
{
using Bytes = std::vector<uint8_t>;
// As the fourth index of a stored polygon this marks a triangle; a quad has a real vertex there.
constexpr uint16_t TRIANGLE = Mireo_CollisionPoly::NO_VERTEX;
constexpr Mireo_AABB FLAT_BOX = { 0, 2, 0, 2, 0, 0 };
constexpr std::array<Mireo_Vector_3, 4> SQUARE = { { { 0, 0, 0 }, { 2, 0, 0 }, { 2, 2, 0 }, { 0, 2, 0 } } };

// Packs values as 16 bits each, where plain int arguments would take 32. A -1 becomes 0xFFFF.
template <class... T> auto Shorts( T... aiValues )
{
    return std::array{ static_cast<uint16_t>( aiValues )... };
}

// The same square in every version: two polygons, the second with flags 0x400 and, where there are any, material 1007.
Bytes GetStoredMesh( int iVersion )
{
    const auto ausPolys = Shorts( 0, 1, 2, 3, 2, 3, 0, TRIANGLE );
    switch ( iVersion )
    {
    // Here the fourth short of a polygon is no corner but an index into the flag words at the end.
    // Polygon 0 has index 1 and gets flags 1; polygon 1 has index 0 and gets 0x70400, of which the
    // low 16 bits, 0x400, remain.
    case 0:
        return Test_Pack( 0, 4, 2, 2, 1, FLAT_BOX, 9.0f, SQUARE, Shorts( 0, 1, 2, 1, 2, 3, 0, 0 ), std::array<int, 6>{}, 0x70400,
                          1 );
    // The 1 after the two counts says that flags for each polygon follow; the 8 is the flags of
    // the mesh itself.
    case 1: return Test_Pack( 1, 4, 2, 1, 8, FLAT_BOX, 9.0f, SQUARE, ausPolys, 1, 0x70400 );
    // A second switch announces polygon materials, and the mesh gains a material of its own, 1001.
    case 2: return Test_Pack( 2, 4, 2, 1, 1, 8, 1001, FLAT_BOX, 9.0f, SQUARE, ausPolys, 1, 0x70400, -1, 1007 );
    // The same content as version 2, but flags and materials shrink to 16 bits.
    default: return Test_Pack( 3, 4, 2, 1, 1, Shorts( 8, 1001 ), FLAT_BOX, 9.0f, SQUARE, ausPolys, Shorts( 1, 0x400, -1, 1007 ) );
    }
}

// Also demands that no bytes are left over, so a version whose length is misjudged fails even if
// the values look right.
bool Read( Mireo_CollisionMesh& xMesh, std::span<const uint8_t> aucBytes )
{
    Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( aucBytes );
    return xMesh.Read( xReader ) && xReader.GetBytesLeft() == 0;
}

Bytes Write( const Mireo_CollisionMesh& xMesh )
{
    return Test_Write( [&]( Mireo_RecordCursor& xWriter ) { xMesh.Write( xWriter ); } );
}

// Squares at z = 0, 1, 2 and so on that face +z, with materials from 1000.
Mireo_CollisionMesh MakeLayers( const std::vector<uint16_t>& ausFlags )
{
    Mireo_CollisionGeometry xGeometry;
    xGeometry.m_ausPolyFlags = ausFlags;
    for ( int iLayer = 0; iLayer < std::ssize( ausFlags ); ++iLayer )
    {
        // Layers share no vertices: layer 1 uses 4 to 7, layer 2 uses 8 to 11.
        const auto [usA, usB, usC, usD] = Shorts( 4 * iLayer, 4 * iLayer + 1, 4 * iLayer + 2, 4 * iLayer + 3 );
        xGeometry.m_axPolys.push_back( { usA, usB, usC, usD } );
        xGeometry.m_asPolyMaterials.push_back( static_cast<int16_t>( 1000 + iLayer ) );
        for ( const Mireo_Vector_3& xCorner : SQUARE )
            xGeometry.m_axVertices.push_back( { xCorner.x, xCorner.y, static_cast<float>( iLayer ) } );
    }
    Mireo_CollisionMesh xMesh;
    EXPECT_TRUE( xMesh.Create( xGeometry ) );
    return xMesh;
}
}

TEST( CollisionMesh, ReadsEveryVersion )
{
    for ( int iVersion = 0; iVersion <= MIREO_CHUNK_COLLISON_MESH_CHUNK_VERSION; ++iVersion )
    {
        SCOPED_TRACE( iVersion );
        Mireo_CollisionMesh xMesh;
        ASSERT_TRUE( Read( xMesh, GetStoredMesh( iVersion ) ) );
        ASSERT_EQ( xMesh.GetNumberOfPolys(), 2u );
        EXPECT_EQ( xMesh.GetPolyVertexCount( 0 ), iVersion == 0 ? 3 : 4 );
        EXPECT_EQ( xMesh.GetPolyVertexCount( 1 ), 3 );
        EXPECT_EQ( xMesh.GetPolyNormal( 1 ), ( Mireo_Vector_3{ 0, 0, 1 } ) );
        EXPECT_EQ( xMesh.GetPolyFlags( 0 ), 1 );
        EXPECT_EQ( xMesh.GetPolyFlags( 1 ), 0x400 );
        EXPECT_EQ( xMesh.GetPolyMaterial( 0 ), -1 );
        EXPECT_EQ( xMesh.GetPolyMaterial( 1 ), iVersion >= 2 ? 1007 : -1 );
        EXPECT_EQ( xMesh.m_usPolyFlags, iVersion >= 1 ? 8 : 0 );
        EXPECT_EQ( xMesh.m_sMaterialID, iVersion >= 2 ? 1001 : -1 );
        // The stored box has no depth in z, and reading gives it a little.
        EXPECT_EQ( xMesh.m_xAABB.MaxZ, 0.001f );
        EXPECT_EQ( xMesh.m_fBoundingRadius, 9 );
    }
}

TEST( CollisionMesh, WhatIsWrittenIsReadBackWithItsMaterialIndicesConverted )
{
    Mireo_CollisionMesh xMesh = MakeLayers( { 0x20, 0x400 } );
    Mireo_CollisionMesh xCopy;
    ASSERT_TRUE( Read( xCopy, Write( xMesh ) ) );
    // Comparing the bytes covers everything that is written, without naming each field.
    EXPECT_EQ( Write( xCopy ), Write( xMesh ) );
    EXPECT_EQ( xCopy.GetPolyMaterial( 1 ), 1001 );

    Mireo_Material_System::Initialise();
    // Six entries cover the original indices 0 to 5, and 5 is the one used below.
    Mireo_Material_System::SetConversionArraySize( 6 );
    const int iMaterial = Mireo_Material_System::CreateMaterialForOriginalIndex( 5 );
    // This takes the place of the polygon's own 1001, so the copy gets the converted material. The
    // mesh made next carries index 5 on the polygon instead, which must be converted as well.
    xMesh.SetMaterial( 5 );
    ASSERT_TRUE( Read( xCopy, Write( xMesh ) ) );
    EXPECT_EQ( xCopy.GetPolyMaterial( 1 ), iMaterial );
    ASSERT_TRUE( xMesh.Create( { { SQUARE.begin(), SQUARE.end() }, { { 0, 1, 2, 3 } }, {}, { 5 } } ) );
    ASSERT_TRUE( Read( xCopy, Write( xMesh ) ) );
    EXPECT_EQ( xCopy.GetPolyMaterial( 0 ), iMaterial );
    Mireo_Material_System::Shutdown();
}

TEST( CollisionMesh, RefusesWhatMakesNoSense )
{
    // In order: a version past the last, a vertex count with no vertices behind it, a coordinate
    // that is not a number, one that is finite but far too large, and a polygon in a mesh without
    // vertices.
    const std::pair<Bytes, const char*> axCases[] = {
        { Test_Pack( 4, 0, 0 ), "Unknown Collision Mesh version number" },
        { Test_Pack( 1, 0x7FFFFFFF, 0, 0, 0, FLAT_BOX, 1.0f ), "Invalid collision mesh" },
        { Test_Pack( 1, 1, 0, 0, 0, FLAT_BOX, 1.0f, Mireo_Vector_3{ NAN, 0, 0 } ), "Invalid collision mesh" },
        { Test_Pack( 1, 1, 0, 0, 0, FLAT_BOX, 1.0f, Mireo_Vector_3{ 1e30f, 0, 0 } ), "Invalid collision mesh" },
        { Test_Pack( 1, 0, 1, 0, 0, FLAT_BOX, 1.0f, Shorts( 0, 0, 0, 0 ) ), "Invalid collision mesh" },
    };
    for ( const auto& [aucBytes, szReport] : axCases )
    {
        // Starts with one polygon, so a count of 0 afterwards shows that a failed read empties the
        // mesh.
        Mireo_CollisionMesh xMesh = MakeLayers( { 0 } );
        EXPECT_FALSE( Read( xMesh, aucBytes ) );
        EXPECT_REPORT( szReport );
        EXPECT_EQ( xMesh.GetNumberOfPolys(), 0u );
    }
}

TEST( CollisionMesh, APolygonWithABadIndexKeepsItsPlaceAndTakesNoPart )
{
    Mireo_CollisionMesh xMesh;
    // Index 4 is one past the last of the four vertices. Polygon 0 stays, so polygon 1 keeps its
    // number, and with no polygon flags stored polygon 1 takes the 8 of the mesh.
    ASSERT_TRUE( Read( xMesh, Test_Pack( 1, 4, 2, 0, 8, FLAT_BOX, 9.0f, SQUARE, Shorts( 0, 1, 2, 4, 0, 1, 2, 3 ) ) ) );
    EXPECT_REPORT( "Invalid index" );
    EXPECT_EQ( xMesh.GetPolyFlags( 0 ), MIREO_POLY_NO_DYNAMICS | MIREO_POLY_NO_LOS );
    EXPECT_EQ( xMesh.GetPolyFlags( 1 ), 8 );

    // The bad index is now the one for the flags: 1, where the table has a single entry. The
    // corners are good, so the polygon is not shut out and merely gets flags 0.
    ASSERT_TRUE(
        Read( xMesh, Test_Pack( 0, 4, 1, 1, 1, FLAT_BOX, 9.0f, SQUARE, Shorts( 0, 1, 2, 1 ), std::array<int, 3>{}, 0x20 ) ) );
    EXPECT_REPORT( "Invalid index" );
    EXPECT_EQ( xMesh.GetPolyFlags( 0 ), 0 );
}

TEST( CollisionMesh, DamagedBytesGiveAMeshThatCanBeUsed )
{
    for ( int iVersion = 0; iVersion <= MIREO_CHUNK_COLLISON_MESH_CHUNK_VERSION; ++iVersion )
    {
        Test_Fuzz( GetStoredMesh( iVersion ), 500, []( std::span<const uint8_t> aucBytes ) {
            Mireo_CollisionMesh xMesh;
            // The result does not matter: whether the read succeeds or fails, the mesh must stand
            // up to the queries below.
            Read( xMesh, aucBytes );
            Mireo_CollisionTriangle axTriangles[8];
            xMesh.GetPolygons( axTriangles, {}, nullptr );
            Mireo_LOS_OutputData xHit;
            xMesh.LOSTest( {}, MIREO_IDENTITY_3X3, { { 1, 1, -1 }, { 0, 0, 1 } }, xHit );
            EXPECT_TRUE( xHit.m_xHitNormal.IsFinite() );
        } );
    }
}

TEST( CollisionMesh, GivesTheTrianglesThatBodiesMeet )
{
    const Mireo_CollisionMesh xMesh = MakeLayers( { MIREO_POLY_NO_DYNAMICS, MIREO_POLY_NO_LOS } );
    const Mireo_Matrix_3x3 xTurn = Mireo_Euler_3{ 0, Mireo_Maths::Deg90, 0 }.ToMatrix();
    Mireo_CollisionTriangle axTriangles[4];
    // Layer 0 is left out for bodies, and the quad of layer 1 gives two triangles. The turn takes
    // (x, y, z) to (z, y, -x), so corner (2, 2, 1) lands at (11, 2, -2) once 10 is added to x.
    ASSERT_EQ( xMesh.GetPolygons( axTriangles, { 10, 0, 0 }, &xTurn ), 2 );
    EXPECT_THAT( axTriangles[1].m_axVertex,
                 testing::ElementsAre( Test_IsNear( { 11, 2, -2 } ), Test_IsNear( { 11, 2, 0 } ), Test_IsNear( { 11, 0, 0 } ) ) );
    EXPECT_THAT( axTriangles[1].m_xNormal, Test_IsNear( { 1, 0, 0 } ) );
    EXPECT_EQ( xMesh.GetPolygons( std::span( axTriangles, 1 ), {}, nullptr ), 1 );

    // 200 quads would make 400 triangles; the four that fit are returned and the position of the
    // object is reported.
    EXPECT_EQ( MakeLayers( std::vector<uint16_t>( 200 ) ).GetPolygons( axTriangles, { 1.5f, 0, 0 }, nullptr ), 4 );
    EXPECT_REPORT( "ARTIST WARNING: Collision mesh of object at (X: 1.5" );
}

TEST( CollisionMesh, ARayFindsTheNearestPolygonThatStopsRaysFromEitherSide )
{
    // Placed at z = 10 below, the layers lie at 10, 11, 12 and 13. A plain ray passes the barrier
    // at 10 and the last layer at 13.
    const Mireo_CollisionMesh xMesh = MakeLayers( { MIREO_POLY_BARRIER, MIREO_POLY_NO_DYNAMICS, 0, MIREO_POLY_NO_LOS } );
    const struct
    {
        Mireo_LOS_InputData m_xRay;
        float m_fDistance;
        int16_t m_sMaterial;
        // Zero stands for a miss. An ordinary polygon keeps its own normal even when hit from
        // behind, whereas the barrier in the last case has one that faces the ray.
        float m_fNormalZ;
    } axCases[] = {
        { { { 0.5f, 1.5f, 0 }, { 0, 0, 1 } }, 11, 1001, 1 }, // the second half of a quad, from behind
        { { { 1.5f, 0.5f, 20 }, { 0, 0, -1 } }, 8, 1002, 1 },
        { { { 1, 1, 0 }, { 0, 0, 1 }, MIREO_GUID_UNREGISTERED, 11 }, 11, -1, 0 },
        { { { 1, 1, 0 }, { 0, 0, 1 }, MIREO_GUID_UNREGISTERED, 50, true }, 10, -1, -1 },
    };
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( &xCase - axCases );
        // The hit starts at the length of the ray and has to be beaten: a polygon at exactly 11 is
        // no hit for a ray of length 11, and the distance stays as it was.
        Mireo_LOS_OutputData xHit = { xCase.m_xRay.m_fMaxLength };
        EXPECT_EQ( xMesh.LOSTest( { 0, 0, 10 }, MIREO_IDENTITY_3X3, xCase.m_xRay, xHit ), xCase.m_fNormalZ != 0 );
        EXPECT_FLOAT_EQ( xHit.m_fDistanceToIntersection, xCase.m_fDistance );
        EXPECT_EQ( xHit.m_sMaterialID, xCase.m_sMaterial );
        EXPECT_EQ( xHit.m_xHitNormal.z, xCase.m_fNormalZ );
    }
}
