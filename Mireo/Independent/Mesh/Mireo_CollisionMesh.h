#pragma once

// The polygon shape of a level module, a skin, a bone or a placed shape. Built once, from a file or by a tool; every index is
// checked then. Afterwards only its material may change.

#include "Dynamics/Mireo_Collision_Object.h"

#include <array>
#include <vector>

class Mireo_RecordCursor;

inline constexpr int MIREO_CHUNK_COLLISON_MESH_CHUNK_VERSION = 3;

// Vertex indices. A quad is the two triangles A B C and C D A.
struct Mireo_CollisionPoly
{
    static constexpr uint16_t NO_VERTEX = 0xFFFF;

    void Fields( Mireo_RecordCursor& xRecord );
    bool IsQuad() const { return D != NO_VERTEX; }

    uint16_t A = 0, B = 0, C = 0, D = NO_VERTEX;
};

// What a mesh is made from.
struct Mireo_CollisionGeometry
{
    std::vector<Mireo_Vector_3> m_axVertices;
    std::vector<Mireo_CollisionPoly> m_axPolys;
    std::vector<uint16_t> m_ausPolyFlags;   // one for each polygon, or none: the mesh's own flags hold for all
    std::vector<int16_t> m_asPolyMaterials; // likewise
};

class Mireo_CollisionMesh final : public Mireo_Collision_Object
{
public:
    // Box and radius are made to enclose the vertices. False, reported, and an empty mesh when the geometry makes no sense;
    // a single polygon with a bad index is only kept from taking part.
    bool Create( Mireo_CollisionGeometry xGeometry );

    // The same from a file, in any version. The cursor fails only when its bytes run out; after an unknown version it stands
    // behind the version word.
    bool Read( Mireo_RecordCursor& xRecord );

    // In the newest version. Materials are written as they are: one below 1000 is read as an index into the file's materials.
    void Write( Mireo_RecordCursor& xRecord ) const;

    // For all polygons.
    void SetMaterial( int16_t sMaterialID );

    int GetPolygons( std::span<Mireo_CollisionTriangle> axOut, const Mireo_Vector_3& xPosition,
                     const Mireo_Matrix_3x3* pxOrientation ) const override;
    bool LOSTest( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation, const Mireo_LOS_InputData& xInput,
                  Mireo_LOS_OutputData& xOutput ) const override;
    bool PolygonLOSTest( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation, const Mireo_LOS_InputData& xInput,
                         Mireo_LOS_OutputData& xOutput ) const;

    // Whether a ray in the mesh's frame meets one polygon, from either side, before fNearest; which it then lowers.
    bool IntersectPoly( uint32_t uPolyIndex, const Mireo_Vector_3& xStart, const Mireo_Vector_3& xDirection, float& fNearest,
                        bool* pbFrontFacing = nullptr ) const;

    uint32_t GetNumberOfPolys() const { return static_cast<uint32_t>( m_xGeometry.m_axPolys.size() ); }
    bool IsQuad( uint32_t uPolyIndex ) const;
    int GetPolyVertexCount( uint32_t uPolyIndex ) const { return IsQuad( uPolyIndex ) ? 4 : 3; }
    int GetPolyVertices( uint32_t uPolyIndex, std::array<Mireo_Vector_3, 4>& axOut ) const; // returns how many it wrote
    Mireo_Vector_3 GetPolyNormal( uint32_t uPolyIndex ) const;                              // a quad's is that of A B C
    uint16_t GetPolyFlags( uint32_t uPolyIndex ) const;
    int16_t GetPolyMaterial( uint32_t uPolyIndex ) const;

private:
    bool Adopt( Mireo_CollisionGeometry xGeometry );
    void DisableBrokenPolys();
    void ConvertMaterialIndices();
    bool CheckPolyIndex( uint32_t uPolyIndex ) const;

    Mireo_CollisionGeometry m_xGeometry;
    std::vector<Mireo_Vector_3> m_axPolyNormals;
};
