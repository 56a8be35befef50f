// The collision mesh in files: version, header, vertices, polygons, then what the header says it has for each polygon.
//
//     0   triangles only; a polygon's fourth index picks its flags from a table
//     1   quads; flags for the mesh and for each polygon
//     2   materials for the mesh and for each polygon
//     3   flags and materials in 16 bits, not 32; materials may be indices into the file's own list

#include "Mesh/Mireo_CollisionMesh.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"
#include "Rendering/Mireo_Material_System.h"

namespace
{
constexpr size_t COLLISION_MESH_UNUSED_RECORD_SIZE = 12; // version 0 has one for each entry of its flag table

// One description of the layout serves both directions: Read runs it on a reading cursor, Write
// hands it to a writing one. Changing the order or a condition changes both, and old files must
// still match. Only ReadFlagTable goes one way, since Write uses the newest version.
struct CollisionMesh_Record
{
    // All that follows the version.
    void Fields( Mireo_RecordCursor& xRecord )
    {
        // Comes first, because its counts and flags decide how much follows.
        HeaderFields( xRecord );
        xRecord.Array( m_xGeometry.m_axVertices, m_uNumVertices );
        xRecord.Array( m_xGeometry.m_axPolys, m_uNumPolys );
        if ( m_iVersion == 0 )
            return ReadFlagTable( xRecord );

        if ( m_bHasPolyFlags )
            PolyValueFields( xRecord, m_xGeometry.m_ausPolyFlags );
        if ( m_bHasPolyMaterials )
            PolyValueFields( xRecord, m_xGeometry.m_asPolyMaterials );
    }

    void HeaderFields( Mireo_RecordCursor& xRecord )
    {
        xRecord.Field( m_uNumVertices, m_uNumPolys );
        if ( m_iVersion == 0 )
            xRecord.Field( m_uNumFlagsOrNormals );
        xRecord.Flag( m_bHasPolyFlags );
        // What a version lacks keeps its default: version 0 has mesh flags of 0, and below version
        // 2 the material is MIREO_MATERIAL_NONE.
        if ( m_iVersion >= 2 )
            xRecord.Flag( m_bHasPolyMaterials );
        if ( m_iVersion >= 1 )
            ValueField( xRecord, m_usFlags );
        if ( m_iVersion >= 2 )
            ValueField( xRecord, m_sMaterialID );
        xRecord.Field( m_xBox, m_fRadius );
    }

    // Flags or a material.
    template <class T> void ValueField( Mireo_RecordCursor& xRecord, T& xValue )
    {
        // The value takes 2 bytes from version 3 on, and 4 bytes narrowed to T before that.
        if ( m_iVersion >= 3 )
            xRecord.Field( xValue );
        else
            xRecord.FieldAs<uint32_t>( xValue );
    }

    template <class T> void PolyValueFields( Mireo_RecordCursor& xRecord, std::vector<T>& axValues )
    {
        // On reading this makes room for one value per polygon; on writing the list has that
        // length already, so nothing changes.
        axValues.resize( m_xGeometry.m_axPolys.size() );
        for ( T& xValue : axValues )
            ValueField( xRecord, xValue );
    }

    void ReadFlagTable( Mireo_RecordCursor& xRecord )
    {
        // These records stand before the table and are passed over: 5 entries mean 60 bytes.
        xRecord.Skip( m_uNumFlagsOrNormals * COLLISION_MESH_UNUSED_RECORD_SIZE );
        const std::vector<uint32_t> auTable = xRecord.ReadArray<uint32_t>( m_bHasPolyFlags ? m_uNumFlagsOrNormals : 0 );
        for ( Mireo_CollisionPoly& xPoly : m_xGeometry.m_axPolys )
        {
            // In version 0 D is not a vertex but a place in the flag table. It has to be replaced,
            // or IsQuad would take the triangle for a quad: a D of 2 picks the third entry, then
            // becomes NO_VERTEX.
            const uint16_t usFlagIndex = std::exchange( xPoly.D, Mireo_CollisionPoly::NO_VERTEX );
            if ( !m_bHasPolyFlags )
                continue;
            const bool bInTable = MIREO_VERIFY( usFlagIndex < auTable.size(), "Invalid index" );
            // An index outside the table gives flags of 0, but still an entry, because the list
            // must have one for each polygon to count as sound.
            m_xGeometry.m_ausPolyFlags.push_back( bInTable ? static_cast<uint16_t>( auTable[usFlagIndex] ) : 0 );
        }
    }

    // Must stay the first member, since Read sets it by position; Write names its members in the
    // order of declaration, as C++ demands.
    int32_t m_iVersion = MIREO_CHUNK_COLLISON_MESH_CHUNK_VERSION;
    uint32_t m_uNumVertices = 0;
    uint32_t m_uNumPolys = 0;
    uint32_t m_uNumFlagsOrNormals = 0;
    bool m_bHasPolyFlags = false;
    bool m_bHasPolyMaterials = false;
    uint16_t m_usFlags = 0;
    int16_t m_sMaterialID = MIREO_MATERIAL_NONE;
    Mireo_AABB m_xBox = {};
    float m_fRadius = 0.0f;
    Mireo_CollisionGeometry m_xGeometry = {};
};
}

void Mireo_CollisionPoly::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( A, B, C, D );
}

bool Mireo_CollisionMesh::Read( Mireo_RecordCursor& xRecord )
{
    *this = {};
    const int32_t iVersion = xRecord.Read<int32_t>();
    if ( !MIREO_VERIFY( iVersion >= 0 && iVersion <= MIREO_CHUNK_COLLISON_MESH_CHUNK_VERSION,
                        "Unknown Collision Mesh version number" ) )
        return false;

    // Through a cursor of its own, which knows nothing of bad numbers that the caller has met before.
    Mireo_RecordCursor xMeshBytes = Mireo_RecordCursor( xRecord ).SubCursor( xRecord.GetBytesLeft() );
    CollisionMesh_Record xFile = { iVersion };
    xFile.Fields( xMeshBytes );
    // The caller's cursor moves on by exactly what the mesh used, even if the mesh is then
    // refused, so that whatever follows can still be read.
    xRecord.Skip( xMeshBytes.GetPosition() );
    // Only running out of bytes is passed on to the caller. A number that is not finite costs just
    // this mesh.
    if ( xMeshBytes.HasFailed() )
        xRecord.Fail();
    if ( !MIREO_VERIFY( !xMeshBytes.HasFailed() && !xMeshBytes.HasReadNonFinite(), "Invalid collision mesh" ) )
        return false;

    // Taken from the file, not worked out from the vertices as in Create. The flags must be in
    // place before Adopt, which may copy them to every polygon.
    m_xAABB = xFile.m_xBox;
    m_fBoundingRadius = xFile.m_fRadius;
    m_usPolyFlags = xFile.m_usFlags;
    m_sMaterialID = xFile.m_sMaterialID;
    ApplyMinimumExtent();
    if ( !Adopt( std::move( xFile.m_xGeometry ) ) )
        return false;

    // Older versions hold no indices, so their materials stay as they are.
    if ( iVersion >= 3 )
        ConvertMaterialIndices();
    return true;
}

void Mireo_CollisionMesh::Write( Mireo_RecordCursor& xRecord ) const
{
    // The version is left at its default, the newest. The two list flags follow from whether the
    // lists are empty, which is what Fields goes by when it writes them.
    CollisionMesh_Record xFile = { .m_uNumVertices = static_cast<uint32_t>( m_xGeometry.m_axVertices.size() ),
                                   .m_uNumPolys = GetNumberOfPolys(),
                                   .m_bHasPolyFlags = !m_xGeometry.m_ausPolyFlags.empty(),
                                   .m_bHasPolyMaterials = !m_xGeometry.m_asPolyMaterials.empty(),
                                   .m_usFlags = m_usPolyFlags,
                                   .m_sMaterialID = m_sMaterialID,
                                   .m_xBox = m_xAABB,
                                   .m_fRadius = m_fBoundingRadius,
                                   .m_xGeometry = m_xGeometry };
    xRecord.Field( xFile.m_iVersion, xFile );
}

void Mireo_CollisionMesh::ConvertMaterialIndices()
{
    const auto fnConvert = []( int16_t& sMaterial ) {
        // MIREO_MATERIAL_NONE is tested by itself, so that it is never looked up as an index. For
        // example, 12 is an index and gets converted, while an ID such as 1004 stays.
        if ( sMaterial != MIREO_MATERIAL_NONE && sMaterial < MIREO_FIRST_MATERIAL_ID )
            sMaterial = static_cast<int16_t>( Mireo_Material_System::ConvertMaterialIndex( sMaterial ) );
    };
    fnConvert( m_sMaterialID );
    std::ranges::for_each( m_xGeometry.m_asPolyMaterials, fnConvert );
}
