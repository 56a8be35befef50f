#include "Toolkit/Content_Geometry.h"

#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "Core/Mireo_HashID.h"
#include "Mesh/Mireo_CollisionMesh.h"
#include "Toolkit/Content_Mesh.h"

namespace
{
enum ResourceSubtype
{
    RESOURCE_CHARACTER = 1,
    RESOURCE_OBJECT = 2,
    RESOURCE_HIERARCHY = 5,
};

constexpr int RESOURCE_TYPE_RENDER_DATA = 0;
constexpr int RESOURCE_SIZE_WORD = 2;
constexpr int OBJECT_VERSION = 1;
constexpr int REGISTERS_PER_BONE = 3;
constexpr int SPARE_BONE = 1; // stands in the places without a weight: the first bone that the shaders know
constexpr uint32_t SHAPE_HAS_RAY_MESH_AND_RENDER_DATA = 3;
constexpr size_t SHAPE_RENDER_DATA_SIZE = 260;

struct Strip
{
    explicit Strip( const Content_Mesh& xMesh )
        : m_ausIndices( xMesh.MakeStrip() ), m_uIndices( uint32_t( m_ausIndices.size() ) ),
          m_uTriangles( std::max( m_uIndices, 2u ) - 2 ), m_uVertices( uint32_t( xMesh.m_axVertices.size() ) )
    {
    }

    std::vector<uint16_t> m_ausIndices;
    uint32_t m_uIndices, m_uTriangles, m_uVertices;
};

void WriteResource( Mireo_ChunkWriter& xFile, ResourceSubtype eSubtype, int iVersion, const char* szName, auto fnWriteData )
{
    xFile.Begin( "RSCF", iVersion, 0, { RESOURCE_TYPE_RENDER_DATA, int( eSubtype ), 0 } ).String( szName );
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
    for ( const Content_Binding::Share& xShare : xVertex.m_xBinding.m_axShares )
        xFile.Float( float( ( xShare.m_fWeight > 0 ? xShare.m_iBone : SPARE_BONE ) * REGISTERS_PER_BONE ) );
    for ( const Content_Binding::Share& xShare : xVertex.m_xBinding.m_axShares )
        xFile.Float( xShare.m_fWeight );
}

void WriteBuffers( Mireo_ChunkWriter& xFile, const Content_Mesh& xMesh, const Strip& xStrip, auto fnWriteVertex )
{
    for ( const Content_Vertex& xVertex : xMesh.m_axVertices )
        fnWriteVertex( xFile, xVertex );
    xFile.Array( xStrip.m_ausIndices );
}
}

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
    for ( int iTexture = 0; const Content_Material& xMaterial : axMaterials )
        xFile.I32( iTexture++ ).U32( xMaterial.m_uFlags ).U32( xMaterial.m_uGameMaterial );
    xFile.End();
}

void Content_WriteSkinnedMesh( Mireo_ChunkWriter& xFile, const char* szSkin, const Content_Mesh& xMesh, int iMaterial )
{
    const Strip xStrip( xMesh );
    WriteResource( xFile, RESOURCE_CHARACTER, 0, szSkin, [&] {
        xFile.Field( xStrip.m_uTriangles, xStrip.m_uVertices, xStrip.m_uIndices, iMaterial );
        WriteBuffers( xFile, xMesh, xStrip, WriteSkinnedVertex );
    } );
}

void Content_WriteRigidMesh( Mireo_ChunkWriter& xFile, const char* szSkin, const Content_Mesh& xMesh, int iMaterial )
{
    constexpr uint32_t PARTS = 1, FIRST_INDEX = 0, LOWEST_VERTEX = 0;
    const Strip xStrip( xMesh );
    WriteResource( xFile, RESOURCE_HIERARCHY, 0, szSkin, [&] {
        xFile.Field( PARTS, xStrip.m_uVertices, xStrip.m_uIndices );
        xFile.Field( xStrip.m_uTriangles, FIRST_INDEX, iMaterial, LOWEST_VERTEX, xStrip.m_uVertices );
        WriteBuffers( xFile, xMesh, xStrip, WriteRigidVertex );
    } );
}

void Content_WriteShape( Mireo_ChunkWriter& xFile, const char* szShape, const Mireo_CollisionMesh& xSolid,
                         const Content_Mesh& xMesh, int iMaterial )
{
    constexpr uint32_t NO_SWITCH_DISTANCE = 0, NO_LOWER_DETAIL = 0;
    const uint32_t uHash = Mireo_CalculateHashID( szShape );
    xFile.Begin( "SHAP" ).Field( uHash, SHAPE_HAS_RAY_MESH_AND_RENDER_DATA );
    xSolid.Write( xFile.GetCursor() );
    xFile.Zeros( SHAPE_RENDER_DATA_SIZE ).End();

    const Strip xStrip( xMesh );
    WriteResource( xFile, RESOURCE_OBJECT, OBJECT_VERSION, szShape, [&] {
        xFile.Field( uHash, xStrip.m_uTriangles, xStrip.m_uVertices, xStrip.m_uIndices, iMaterial );
        WriteBuffers( xFile, xMesh, xStrip, WriteRigidVertex );
        xFile.Field( NO_SWITCH_DISTANCE, NO_LOWER_DETAIL );
    } );
}
