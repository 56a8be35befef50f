/*
 * Keeps a polygon mesh for collision and answers two questions about it: which placed triangles
 * the dynamics should see, and where a ray first meets it. Create hands the geometry to Adopt,
 * which refuses senseless data, neutralises polygons with bad vertex indices and stores one normal
 * for each polygon in the mesh's frame. The queries rely on that, and use vertex indices without
 * checking them again. Flags and materials come from a list for each polygon, or from the mesh's
 * own value when that list is empty.
 */
#include "Mesh/Mireo_CollisionMesh.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LOS.h"

namespace
{
constexpr uint32_t COLLISION_MESH_LARGE_POLY_COUNT = 200;  // an object's triangles have no tree: every move near it takes all
// Two edges of at most 2e8 give a cross product of at most 4e16; its squared length, 1.6e33, still
// fits into a float.
constexpr float COLLISION_MESH_MAX_VERTEX_DISTANCE = 1e8f; // from the origin; beyond it the arithmetic of normals overflows

bool CollisionMesh_IsSound( const Mireo_CollisionGeometry& xGeometry )
{
    const size_t uNumPolys = xGeometry.m_axPolys.size();
    const auto fnFitsPolys = [&]( const auto& axValues ) { return axValues.empty() || axValues.size() == uNumPolys; };
    const auto fnInRange = []( const Mireo_Vector_3& xVertex ) {
        // NaN compares false here, so such a vertex makes the mesh unsound too.
        return xVertex.Magnitude() < COLLISION_MESH_MAX_VERTEX_DISTANCE;
    };
    // The lists are indexed by polygon later, so a partly filled one is refused. Polygons need at
    // least one vertex, because a disabled polygon is pointed at vertex 0.
    return fnFitsPolys( xGeometry.m_ausPolyFlags ) && fnFitsPolys( xGeometry.m_asPolyMaterials ) &&
           ( uNumPolys == 0 || !xGeometry.m_axVertices.empty() ) && std::ranges::all_of( xGeometry.m_axVertices, fnInRange );
}
}

bool Mireo_CollisionMesh::Create( Mireo_CollisionGeometry xGeometry )
{
    if ( !Adopt( std::move( xGeometry ) ) )
        return false;

    Mireo_AABB xBox = MIREO_EMPTY_AABB;
    for ( const Mireo_Vector_3& xVertex : m_xGeometry.m_axVertices )
        xBox.AddPoint( xVertex );
    // Without vertices the box never grew; a default one is set in place of the empty marker.
    SetAABB( xBox.IsEmpty() ? Mireo_AABB{} : xBox );
    return true;
}

bool Mireo_CollisionMesh::Adopt( Mireo_CollisionGeometry xGeometry )
{
    // A refusal resets the whole object, including the box, flags and material that Read has set
    // before calling this.
    if ( !MIREO_VERIFY( CollisionMesh_IsSound( xGeometry ), "Invalid collision mesh" ) )
    {
        *this = {};
        return false;
    }

    m_xGeometry = std::move( xGeometry );
    // Must come before the normals, which look up vertices through these indices.
    DisableBrokenPolys();

    const std::vector<Mireo_Vector_3>& axVertices = m_xGeometry.m_axVertices;
    m_axPolyNormals.resize( GetNumberOfPolys() );
    std::ranges::transform( m_xGeometry.m_axPolys, m_axPolyNormals.begin(), [&]( const Mireo_CollisionPoly& xPoly ) {
        return Mireo_CollisionTriangle::CalculateNormal( axVertices[xPoly.A], axVertices[xPoly.B], axVertices[xPoly.C] );
    } );
    return true;
}

// They keep their places, so that flags and materials stay with the right polygons.
void Mireo_CollisionMesh::DisableBrokenPolys()
{
    const size_t uNumVertices = m_xGeometry.m_axVertices.size();
    for ( uint32_t uPoly = 0; uPoly < GetNumberOfPolys(); ++uPoly )
    {
        Mireo_CollisionPoly& xPoly = m_xGeometry.m_axPolys[uPoly];
        // A triangle's D is NO_VERTEX and would fail the test, so A stands in for it. A triangle 3
        // 7 5 has 7 as its highest index and needs at least 8 vertices.
        const uint16_t usHighestIndex = std::max( { xPoly.A, xPoly.B, xPoly.C, xPoly.IsQuad() ? xPoly.D : xPoly.A } );
        if ( MIREO_VERIFY( usHighestIndex < uNumVertices, "Invalid index" ) )
            continue;

        // Now a triangle whose corners are all vertex 0, which exists in a sound mesh.
        xPoly = {};
        // When there was no list, this makes one with the mesh's flags for every polygon, so the
        // others behave as before; a list that is there already has this size. The mesh's flags
        // must therefore be set before Adopt.
        m_xGeometry.m_ausPolyFlags.resize( GetNumberOfPolys(), m_usPolyFlags );
        m_xGeometry.m_ausPolyFlags[uPoly] = MIREO_POLY_NO_DYNAMICS | MIREO_POLY_NO_LOS;
    }
}

void Mireo_CollisionMesh::SetMaterial( int16_t sMaterialID )
{
    // With the list gone, GetPolyMaterial falls back to the mesh's material. Assigning a new
    // vector also gives up the old one's memory, which clear would keep.
    m_xGeometry.m_asPolyMaterials = std::vector<int16_t>();
    m_sMaterialID = sMaterialID;
}

int Mireo_CollisionMesh::GetPolygons( std::span<Mireo_CollisionTriangle> axOut, const Mireo_Vector_3& xPosition,
                                      const Mireo_Matrix_3x3* pxOrientation ) const
{
    if ( axOut.empty() )
        return 0;
    MIREO_ASSERT( GetNumberOfPolys() < COLLISION_MESH_LARGE_POLY_COUNT,
                  "ARTIST WARNING: Collision mesh of object at (X: %f Y: %f Z: %f) has large number of polygons. This will cause "
                  "huge slowdown in the dynamics.",
                  xPosition.x, xPosition.y, xPosition.z );

    // Counts triangles, not polygons: one triangle and two quads need five places. With four, the
    // last quad gives only A B C.
    size_t uWritten = 0;
    for ( uint32_t uPoly = 0; uPoly < GetNumberOfPolys() && uWritten < axOut.size(); ++uPoly )
    {
        if ( GetPolyFlags( uPoly ) & MIREO_POLY_NO_DYNAMICS )
            continue;

        std::array<Mireo_Vector_3, 4> axVertices;
        const int iNumVertices = GetPolyVertices( uPoly, axVertices );
        for ( int iVertex = 0; iVertex < iNumVertices; ++iVertex )
            axVertices[iVertex] = Place( axVertices[iVertex], xPosition, pxOrientation );

        // For a triangle xD holds no corner; it is read only when there are four vertices.
        const auto& [xA, xB, xC, xD] = axVertices;
        // Made from the placed corners, so it needs no turning, unlike the stored normal. Both
        // halves of a quad share it.
        const Mireo_Vector_3 xNormal = Mireo_CollisionTriangle::CalculateNormal( xA, xB, xC );
        axOut[uWritten++] = { { xA, xB, xC }, xNormal };
        if ( iNumVertices == 4 && uWritten < axOut.size() )
            axOut[uWritten++] = { { xC, xD, xA }, xNormal };
    }
    return static_cast<int>( uWritten );
}

bool Mireo_CollisionMesh::LOSTest( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation,
                                   const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput ) const
{
    return xInput.m_bBoundingBoxOnly ? Mireo_Collision_Object::LOSTest( xPosition, xOrientation, xInput, xOutput )
                                     : PolygonLOSTest( xPosition, xOrientation, xInput, xOutput );
}

bool Mireo_CollisionMesh::PolygonLOSTest( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation,
                                          const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput ) const
{
    // The ray is brought into the mesh's frame once, which saves placing every vertex.
    LocalRay xRay;
    if ( !TraceToBox( xPosition, xOrientation, xInput, xOutput.m_fDistanceToIntersection, xRay ) )
        return false;

    bool bHit = false;
    for ( uint32_t uPoly = 0; uPoly < GetNumberOfPolys(); ++uPoly )
    {
        const uint16_t usFlags = GetPolyFlags( uPoly );
        // A copy, because IntersectPoly lowers it. The output's distance is the limit for each
        // polygon, so RecordHit has to store the new one there for the last hit recorded to be the
        // nearest.
        float fDistance = xOutput.m_fDistanceToIntersection;
        if ( ( usFlags & MIREO_POLY_INVISIBLE_TO_RAYS ) || !IntersectPoly( uPoly, xRay.m_xStart, xRay.m_xDirection, fDistance ) )
            continue;

        // Stored normals are in the mesh's frame, hence the rotation.
        RecordHit( xOutput, fDistance, xOrientation * m_axPolyNormals[uPoly], usFlags, GetPolyMaterial( uPoly ) );
        bHit = true;
    }
    return bHit;
}

bool Mireo_CollisionMesh::IntersectPoly( uint32_t uPolyIndex, const Mireo_Vector_3& xStart, const Mireo_Vector_3& xDirection,
                                         float& fNearest, bool* pbFrontFacing ) const
{
    if ( !CheckPolyIndex( uPolyIndex ) )
        return false;

    const auto fnHitsTriangle = [&]( uint16_t usA, uint16_t usB, uint16_t usC ) {
        const std::vector<Mireo_Vector_3>& axVertices = m_xGeometry.m_axVertices;
        const float fDistance = Mireo_LOS::IntersectRayTriangle( xStart, xDirection, axVertices[usA], axVertices[usB],
                                                                 axVertices[usC], pbFrontFacing );
        // A negative distance is a miss. The comparison is strict, so of two equal hits the first
        // stays: with fNearest at 10, a hit at 12 is refused and one at 7 becomes the new limit.
        const bool bNearer = fDistance >= 0.0f && fDistance < std::min( fNearest, MIREO_LOS_MAX_DISTANCE );
        if ( bNearer )
            fNearest = fDistance;
        return bNearer;
    };
    const Mireo_CollisionPoly& xPoly = m_xGeometry.m_axPolys[uPolyIndex];
    // The second half is tried only when the first gives no nearer hit.
    return fnHitsTriangle( xPoly.A, xPoly.B, xPoly.C ) || ( xPoly.IsQuad() && fnHitsTriangle( xPoly.C, xPoly.D, xPoly.A ) );
}

bool Mireo_CollisionMesh::IsQuad( uint32_t uPolyIndex ) const
{
    // A bad index gives false, so GetPolyVertexCount answers 3 for it.
    return CheckPolyIndex( uPolyIndex ) && m_xGeometry.m_axPolys[uPolyIndex].IsQuad();
}

int Mireo_CollisionMesh::GetPolyVertices( uint32_t uPolyIndex, std::array<Mireo_Vector_3, 4>& axOut ) const
{
    if ( !CheckPolyIndex( uPolyIndex ) )
        return 0;

    const Mireo_CollisionPoly& xPoly = m_xGeometry.m_axPolys[uPolyIndex];
    axOut[0] = m_xGeometry.m_axVertices[xPoly.A];
    axOut[1] = m_xGeometry.m_axVertices[xPoly.B];
    axOut[2] = m_xGeometry.m_axVertices[xPoly.C];
    // The fourth place is left untouched for a triangle, so callers must go by the returned count.
    if ( !xPoly.IsQuad() )
        return 3;

    axOut[3] = m_xGeometry.m_axVertices[xPoly.D];
    return 4;
}

Mireo_Vector_3 Mireo_CollisionMesh::GetPolyNormal( uint32_t uPolyIndex ) const
{
    return CheckPolyIndex( uPolyIndex ) ? m_axPolyNormals[uPolyIndex] : Mireo_Vector_3{};
}

uint16_t Mireo_CollisionMesh::GetPolyFlags( uint32_t uPolyIndex ) const
{
    const std::vector<uint16_t>& ausFlags = m_xGeometry.m_ausPolyFlags;
    // A bad index gets the mesh's own flags, just as a mesh without a list does.
    return CheckPolyIndex( uPolyIndex ) && !ausFlags.empty() ? ausFlags[uPolyIndex] : m_usPolyFlags;
}

int16_t Mireo_CollisionMesh::GetPolyMaterial( uint32_t uPolyIndex ) const
{
    const std::vector<int16_t>& asMaterials = m_xGeometry.m_asPolyMaterials;
    return CheckPolyIndex( uPolyIndex ) && !asMaterials.empty() ? asMaterials[uPolyIndex] : m_sMaterialID;
}

bool Mireo_CollisionMesh::CheckPolyIndex( uint32_t uPolyIndex ) const
{
    return MIREO_VERIFY( uPolyIndex < GetNumberOfPolys(), "Invalid index" );
}
