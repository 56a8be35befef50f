/*
 * Divides a finished scene into 20 modules, bakes daylight into its visible parts, builds a
 * collision mesh for each module and writes them as chunks. A part or solid goes whole into the
 * module that its centre lies in, so it may stick out over the edge, and the module's box is
 * widened to hold it. The constructor does the sorting and baking; Write only stores the results.
 * One index ties together a module's collision, links and meshes, so the order must be the same
 * throughout.
 */
#include "Village/Content_Modules.h"

#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "Core/Mireo_Assert.h"
#include "Village/Content_Daylight.h"
#include "Village/Content_Land.h"

namespace
{
constexpr int MODULE_COUNT = CONTENT_SQUARES + 4;
constexpr float MODULE_SKY_HEIGHT = 40; // a ray or a camera above all boxes is in no module, and finds none

// Modules are drawn in their order, and what is drawn first saves the work on what it hides: so from the middle outwards.
// clang-format off
constexpr int s_aaiModuleOfSquare[CONTENT_SQUARES_ACROSS][CONTENT_SQUARES_ACROSS] =
{
    { 12,  4,  5, 13 }, // south
    {  6,  0,  1,  7 },
    {  8,  2,  3,  9 },
    { 14, 10, 11, 15 },
};
// clang-format on

int FindModule( const Mireo_Vector_3& xPoint )
{
    const auto [fX, fY, fZ] = xPoint - CONTENT_VILLAGE_MIDDLE;
    // Beyond the fine ground, two comparisons along the diagonals choose the quarter: west 16,
    // north 17, south 18, east 19. The centimetre of slack keeps a coordinate at the edge from
    // reaching index 4 of the table.
    if ( std::max( std::abs( fX ), std::abs( fZ ) ) >= CONTENT_VILLAGE_REACH - 0.01f )
        return CONTENT_SQUARES + 2 * ( fX > fZ ) + ( fX > -fZ );
    // The sum is not negative here, so cutting off the fraction rounds down. The place (10, -40)
    // gives column 2 and row 0, thus module 5.
    const auto fnSquare = []( float f ) { return int( ( f + CONTENT_VILLAGE_REACH ) / CONTENT_SQUARE_SIZE ); };
    return s_aaiModuleOfSquare[fnSquare( fZ )][fnSquare( fX )];
}
}

Content_Modules::Content_Modules( const Content_Scene& xScene, const Content_Daylight& xDaylight ) : m_axMeshes( MODULE_COUNT )
{
    const auto fnAdd = [&]( const auto& xPart ) {
        const Content_Mesh xMesh = xDaylight.Bake( xPart );
        m_axMeshes[FindModule( xMesh.GetBox().GetCentre() )][xPart.m_xFinish.m_eSurface].Add( xMesh );
    };
    std::ranges::for_each( xScene.m_axPanels, fnAdd );
    std::ranges::for_each( xScene.m_axPieces, fnAdd );

    std::vector<std::vector<Content_Solid>> aaxSolids( MODULE_COUNT );
    for ( const Content_Solid& xSolid : xScene.m_axSolids )
        aaxSolids[FindModule( ( xSolid.m_axCorners[0] + xSolid.m_axCorners[1] + xSolid.m_axCorners[2] ) / 3 )].push_back(
            xSolid );

    // The box also decides when the module is drawn.
    for ( int i = 0; i < MODULE_COUNT; ++i )
    {
        Mireo_CollisionMesh& xSolid = m_axSolids.emplace_back( Content_MakeCollisionMesh( aaxSolids[i] ) );
        Mireo_AABB xBox = xSolid.m_xAABB;
        for ( const auto& [iSurface, xMesh] : m_axMeshes[i] )
            xBox.Extend( xMesh.GetBox() );
        // As y points down, MinY is the top of the box, which is raised to at least 40 m above the
        // village's middle.
        xBox.MinY = std::min( xBox.MinY, CONTENT_VILLAGE_MIDDLE.y - MODULE_SKY_HEIGHT );
        xSolid.SetAABB( xBox );
    }
}

void Content_Modules::Write( Mireo_ChunkWriter& xFile, const char* szEnvironment ) const
{
    constexpr uint32_t REGION = 0, REQUIRED_REGIONS = 1, FLAGS = 0;
    xFile.Begin( "EMOD", 6, 0, { MODULE_COUNT } ).String( szEnvironment );
    for ( int i = 0; i < MODULE_COUNT; ++i )
    {
        xFile.String( "module" + std::to_string( i ) ).Field( Mireo_Vector_3{}, REGION, REQUIRED_REGIONS, FLAGS );
        m_axSolids[i].Write( xFile.BeginSized().GetCursor() );
        xFile.EndSized();
    }
    xFile.End();

    // From the hillsides and the tower, everything can be seen.
    xFile.Begin( "MLIN", 1, 0, { MODULE_COUNT } );
    for ( int i = 0; i < MODULE_COUNT; ++i )
    {
        // The count must match the indices that follow: 19 for each module, which leaves itself
        // out.
        xFile.U32( MODULE_COUNT - 1 );
        for ( int iOther = 0; iOther < MODULE_COUNT; ++iOther )
        {
            if ( iOther != i )
                xFile.I32( iOther );
        }
    }
    xFile.End();

    Content_WriteModuleMeshes( xFile, m_axMeshes );
}

Mireo_CollisionMesh Content_MakeCollisionMesh( std::span<const Content_Solid> axSolids )
{
    Mireo_CollisionGeometry xGeometry;
    std::map<std::array<float, 3>, uint16_t> xKnown;
    const auto fnVertex = [&]( const Mireo_Vector_3& xPoint ) {
        // The size is read before the insertion, so a new point gets the very index at which it is
        // then appended. Points are shared only if all three coordinates are equal.
        const auto [xEntry, bNew] = xKnown.try_emplace( { xPoint.x, xPoint.y, xPoint.z }, uint16_t( xKnown.size() ) );
        if ( bNew )
            xGeometry.m_axVertices.push_back( xPoint );
        return xEntry->second;
    };
    for ( const auto& [axCorners, eSurface, usFlags] : axSolids )
    {
        // A fourth corner equal to the third marks a triangle. Polys, flags and materials are
        // parallel lists, so each solid must add one entry to all three.
        xGeometry.m_axPolys.push_back(
            { fnVertex( axCorners[0] ), fnVertex( axCorners[1] ), fnVertex( axCorners[2] ),
              axCorners[3] == axCorners[2] ? Mireo_CollisionPoly::NO_VERTEX : fnVertex( axCorners[3] ) } );
        xGeometry.m_ausPolyFlags.push_back( usFlags );
        xGeometry.m_asPolyMaterials.push_back( int16_t( eSurface ) );
    }
    // Indices are cut to 16 bits above and NO_VERTEX is not free for a point, so the count has to
    // stay below it.
    MIREO_ASSERT( xKnown.size() < Mireo_CollisionPoly::NO_VERTEX, "Too many vertices for one collision mesh" );

    Mireo_CollisionMesh xMesh;
    xMesh.Create( std::move( xGeometry ) );
    return xMesh;
}
