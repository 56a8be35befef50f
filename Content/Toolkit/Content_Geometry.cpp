/*
 * Writes meshes, their materials and collision shapes as chunks for the program to load. Each mesh
 * is turned into one triangle strip, whose counts go ahead of its vertices and indices, and
 * WriteResource wraps the platform's resources in a common envelope with name and size. The public
 * functions differ in the records they put before the buffers and in the layout of a vertex.
 * Fields carry no labels, so their order and widths are the format and must match what the reader
 * expects.
 */
#include "Toolkit/Content_Geometry.h"

#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "ChunkSystem/Mireo_Chunk_ResourceFile.h"
#include "ChunkSystem/Mireo_Platform_Chunk_ResourceFile.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashID.h"
#include "Mesh/Mireo_CollisionMesh.h"
#include "Rendering/Mireo_Platform_ShapeRenderData.h"
#include "Shapes/Mireo_Shape.h"
#include "Toolkit/Content_Mesh.h"

namespace
{
// Place of the size among the extra words that WriteResource gives to Begin.
constexpr int RESOURCE_SIZE_WORD = 2;
constexpr int REGISTERS_PER_BONE = 3;
constexpr int SPARE_BONE = 1; // stands in the places without a weight: the first bone that the shaders know
// Tells which parts follow in the shape's chunk; Content_WriteShape must write just these.
constexpr uint32_t SHAPE_PARTS =
    Mireo_Shape::RECORD_LOS_MESH | Mireo_Shape::RECORD_RENDER_DATA | Mireo_Shape::RECORD_FRAGMENT_KEY;

struct Strip
{
    // A strip of n indices makes n - 2 triangles, those without area included: 6 give 4. The max
    // keeps an empty strip at 0, where the unsigned subtraction would wrap round.
    explicit Strip( const Content_Mesh& xMesh )
        : m_ausIndices( xMesh.MakeStrip() ), m_uIndices( uint32_t( m_ausIndices.size() ) ),
          m_uTriangles( std::max( m_uIndices, 2u ) - 2 ), m_uVertices( uint32_t( xMesh.m_axVertices.size() ) )
    {
    }

    // Must stay declared before the counts: members are initialised in this order, and the counts
    // are taken from it.
    std::vector<uint16_t> m_ausIndices;
    uint32_t m_uIndices, m_uTriangles, m_uVertices;
};

// fnWriteData is called once, between the name and the end of the chunk. The size is known only
// afterwards, so Begin gets a 0 in its place, which is overwritten while the chunk is still open.
void WriteResource( Mireo_ChunkWriter& xFile, Mireo_PlatformResourceType eSubtype, int iVersion, const char* szName,
                    auto fnWriteData )
{
    xFile.Begin( "RSCF", iVersion, 0, { int( MireoResource_Platform ), int( eSubtype ), 0 } ).String( szName );
    // Measured after the name, so that the size covers the data alone.
    const size_t uStart = xFile.GetSize();
    fnWriteData();
    xFile.SetExtraWord( RESOURCE_SIZE_WORD, xFile.GetSize() - uStart ).End();
}

void WriteRigidVertex( Mireo_ChunkWriter& xFile, const Content_Vertex& xVertex )
{
    xFile.Field( xVertex.m_xPosition, xVertex.m_xNormal, xVertex.m_xUV.x, xVertex.m_xUV.y );
}

void WriteSkinnedVertex( Mireo_ChunkWriter& xFile, const Content_Vertex& xVertex )
{
    WriteRigidVertex( xFile, xVertex );
    // The shaders get the number of a register, not of a bone: bone 5 becomes 15. A share without
    // weight points to the spare bone, whatever its own number says. All the bones come first,
    // then all the weights in the same order.
    for ( const Content_Binding::Share& xShare : xVertex.m_xBinding.m_axShares )
        xFile.Float( float( ( xShare.m_fWeight > 0 ? xShare.m_iBone : SPARE_BONE ) * REGISTERS_PER_BONE ) );
    for ( const Content_Binding::Share& xShare : xVertex.m_xBinding.m_axShares )
        xFile.Float( xShare.m_fWeight );
}

// fnWriteVertex decides the layout of a vertex; the indices follow directly, their number having
// been written by the caller.
void WriteBuffers( Mireo_ChunkWriter& xFile, const Content_Mesh& xMesh, const Strip& xStrip, auto fnWriteVertex )
{
    for ( const Content_Vertex& xVertex : xMesh.m_axVertices )
        fnWriteVertex( xFile, xVertex );
    xFile.Array( xStrip.m_ausIndices );
}

// uLowerDetail is the hash id of the object that takes over further away, or 0 for none.
void WriteObject( Mireo_ChunkWriter& xFile, const char* szName, const Content_Mesh& xMesh, int iMaterial, uint32_t uFromMetres,
                  uint32_t uLowerDetail )
{
    const Strip xStrip( xMesh );
    WriteResource( xFile, MireoPlatformResource_Object, MIREO_CHUNK_RESOURCEFILE_PC_OBJECT_VERSION, szName, [&] {
        xFile.Field( Mireo_CalculateHashID( szName ), xStrip.m_uTriangles, xStrip.m_uVertices, xStrip.m_uIndices, iMaterial );
        WriteBuffers( xFile, xMesh, xStrip, WriteRigidVertex );
        xFile.Field( uFromMetres, uLowerDetail );
    } );
}

// The meshes of a module share one pair of buffers.
struct ModuleBuffers
{
    // Writes the record that finds the mesh in them.
    void Add( Mireo_ChunkWriter& xFile, const Content_Mesh& xMesh, int iMaterial )
    {
        const Strip xStrip( xMesh );
        // Taken before the mesh is appended, as is the start of its indices below; written later,
        // the record would point behind the mesh.
        const auto uLowestVertex = uint32_t( m_axVertices.size() );
        // Indices have 16 bits and count from 0, so 65536 vertices are the most that can be
        // reached.
        MIREO_ASSERT( uLowestVertex + xStrip.m_uVertices <= UINT16_MAX + 1u, "Too many vertices in one module" );
        xFile.Field( xStrip.m_uTriangles, uint32_t( m_ausIndices.size() ), iMaterial, uLowestVertex, xStrip.m_uVertices );
        m_axVertices.insert( m_axVertices.end(), xMesh.m_axVertices.begin(), xMesh.m_axVertices.end() );
        // The strip counts from its own first vertex. After a mesh of 100 vertices, index 0 of the
        // next becomes 100.
        for ( const uint16_t usIndex : xStrip.m_ausIndices )
            m_ausIndices.push_back( uint16_t( uLowestVertex + usIndex ) );
    }

    // To be called when the last mesh has been added, for the totals come first. These vertices
    // carry a colour, unlike those of WriteRigidVertex.
    void Write( Mireo_ChunkWriter& xFile ) const
    {
        xFile.U32( uint32_t( m_axVertices.size() ) ).U32( uint32_t( m_ausIndices.size() ) );
        for ( const Content_Vertex& xVertex : m_axVertices )
            xFile.Field( xVertex.m_xPosition, xVertex.m_xNormal, xVertex.m_uColour, xVertex.m_xUV );
        xFile.Array( m_ausIndices );
    }

    std::vector<Content_Vertex> m_axVertices;
    std::vector<uint16_t> m_ausIndices;
};
}

// Three lists in the same order and of the same length: texture names, their flags, and the
// materials.
void Content_WriteMaterials( Mireo_ChunkWriter& xFile, std::span<const Content_Material> axMaterials )
{
    xFile.Begin( "TEXT", 3, 0, { axMaterials.size() } );
    for ( const Content_Material& xMaterial : axMaterials )
        xFile.String( xMaterial.m_xTexture );
    xFile.End();

    xFile.Begin( "TXFL", 1, 0, { axMaterials.size() } );
    for ( const Content_Material& xMaterial : axMaterials )
        xFile.U32( xMaterial.m_uTextureFlags );
    xFile.End();

    xFile.Begin( "MTRL", 1, 0, { axMaterials.size() } );
    // Material n uses texture n. A texture that two materials share is therefore listed twice.
    for ( int iTexture = 0; const Content_Material& xMaterial : axMaterials )
        xFile.I32( iTexture++ ).U32( xMaterial.m_uFlags ).U32( xMaterial.m_uGameMaterial );
    xFile.End();
}

void Content_WriteSkinnedMesh( Mireo_ChunkWriter& xFile, const char* szSkin, const Content_Mesh& xMesh, int iMaterial )
{
    const Strip xStrip( xMesh );
    WriteResource( xFile, MireoPlatformResource_Character, 0, szSkin, [&] {
        xFile.Field( xStrip.m_uTriangles, xStrip.m_uVertices, xStrip.m_uIndices, iMaterial );
        WriteBuffers( xFile, xMesh, xStrip, WriteSkinnedVertex );
    } );
}

void Content_WriteRigidMesh( Mireo_ChunkWriter& xFile, const char* szSkin, const Content_Mesh& xMesh, int iMaterial,
                             uint32_t uBones )
{
    constexpr uint32_t NONE = 0, FIRST_INDEX = 0, LOWEST_VERTEX = 0;
    const Strip xStrip( xMesh );
    WriteResource( xFile, MireoPlatformResource_Hierarchy, 0, szSkin, [&] {
        xFile.Field( uBones, xStrip.m_uVertices, xStrip.m_uIndices );
        // Each bone needs a record, but the whole mesh hangs on bone 0; the others have no
        // triangles and repeat the rest.
        for ( uint32_t uBone = 0; uBone < uBones; ++uBone )
            xFile.Field( uBone == 0 ? xStrip.m_uTriangles : NONE, FIRST_INDEX, iMaterial, LOWEST_VERTEX, xStrip.m_uVertices );
        WriteBuffers( xFile, xMesh, xStrip, WriteRigidVertex );
    } );
}

void Content_WriteShape( Mireo_ChunkWriter& xFile, const char* szShape, const Mireo_CollisionMesh& xSolid,
                         const Content_Mesh& xMesh, int iMaterial, const std::optional<Content_LowerDetail>& xLower,
                         uint32_t uFragmentKey )
{
    constexpr uint32_t FROM_NEAREST = 0, NO_LOWER_DETAIL = 0;
    xFile.Begin( "SHAP" ).Field( Mireo_CalculateHashID( szShape ), SHAPE_PARTS );
    // The collision mesh writes itself through the cursor into the chunk that is open, so it must
    // come between the head and the render data.
    xSolid.Write( xFile.GetCursor() );
    // The render data is left as zeros of the proper size, so that the fragment key falls in its
    // place.
    xFile.Zeros( Mireo_Platform_ShapeRenderData::DATA_SIZE ).U32( uFragmentKey ).End();

    // The lower level must be there when the higher one names it.
    const std::string xLowerName = std::string( szShape ) + "_far";
    if ( xLower )
        WriteObject( xFile, xLowerName.c_str(), xLower->m_xMesh, iMaterial, xLower->m_uFromMetres, NO_LOWER_DETAIL );
    WriteObject( xFile, szShape, xMesh, iMaterial, FROM_NEAREST,
                 xLower ? Mireo_CalculateHashID( xLowerName.c_str() ) : NO_LOWER_DETAIL );
}

// The order is: totals, a record for each module, the strip records of all modules, and last the
// buffers of each.
void Content_WriteModuleMeshes( Mireo_ChunkWriter& xFile, std::span<const std::map<int, Content_Mesh>> axModules )
{
    WriteResource( xFile, MireoPlatformResource_Modules, 0, "modules", [&] {
        const auto uModules = uint32_t( axModules.size() );
        // Running sums, one more than there are modules: with 2, 0 and 3 meshes they are 0, 2, 2,
        // 5. The last is the total, and the difference of two neighbours a module's own number.
        std::vector<uint32_t> auFirstStrips = { 0 };
        for ( const auto& xMeshes : axModules )
            auFirstStrips.push_back( auFirstStrips.back() + uint32_t( xMeshes.size() ) );
        xFile.Field( uModules, auFirstStrips.back(), uModules );
        for ( uint32_t u = 0; u < uModules; ++u )
            xFile.Field( auFirstStrips[u + 1] - auFirstStrips[u], auFirstStrips[u], u );

        // Add writes a strip record at once but only gathers the vertices and indices, so the
        // buffers must wait until the last module's records are out. Modules go in the order of
        // the sums above, or the first strips would be wrong.
        std::vector<ModuleBuffers> axBuffers( uModules );
        for ( uint32_t u = 0; u < uModules; ++u )
        {
            for ( const auto& [iMaterial, xMesh] : axModules[u] )
                axBuffers[u].Add( xFile, xMesh, iMaterial );
        }
        for ( const ModuleBuffers& xBuffers : axBuffers )
            xBuffers.Write( xFile );
    } );
}

// Only a name in the envelope: there is no data, and the size stays 0.
void Content_WriteNestedFile( Mireo_ChunkWriter& xFile, std::string_view szName )
{
    xFile.Begin( "RSCF", 0, 0, { int( MireoResource_File ), 0, 0 } ).String( szName ).End();
}
