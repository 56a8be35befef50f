#pragma once

// The model of a rigid object: what rays hit of it, what bodies meet, and whether it is drawn. Mireo_Shape_System owns the
// level's shapes; Mireo_ShapeInstance places them.

#include "Mesh/Mireo_CollisionMesh.h"
#include "Shapes/Mireo_ShapeRenderData.h"

#include <memory>

inline constexpr uint32_t MIREO_SHAPE_DATA_FLAGS_HAS_CUSTOM_BB = 1;
inline constexpr uint32_t MIREO_SHAPE_DATA_FLAGS_NO_COLLISION = 2; // bodies pass through objects of this shape

class Mireo_Shape
{
public:
    // What follows the hash id and this word in a shape's record, in this order.
    enum RecordParts : uint32_t
    {
        RECORD_LOS_MESH = 0x1,
        RECORD_RENDER_DATA = 0x2,
        RECORD_FRAGMENT_KEY = 0x4,
        RECORD_SECOND_MESH = 0x8,
    };

    explicit Mireo_Shape( uint32_t uHashID ) : m_uHashID( uHashID ) {}
    explicit Mireo_Shape( Mireo_RecordCursor& xRecord ); // a damaged record is reported, and gives a shape that isn't sound
    virtual ~Mireo_Shape() = default;

    void SetFlags( uint32_t uFlags, const Mireo_AABB* pxCustomBox = nullptr );
    void Refresh(); // once the level has loaded: rays that hit it get the material that it is drawn with

    bool IsSound() const { return m_uHashID != 0; }
    uint32_t GetHashID() const { return m_uHashID; }
    uint32_t GetFlags() const { return m_uFlags; }
    uint32_t GetFragmentKey() const { return m_uFragmentKey; } // of the pieces that it breaks into; 0 for none
    int GetTextureID() const;

    // Each may be null.
    const Mireo_Collision_Object* GetCollisionObject() const; // what bodies meet: the second mesh, the box, or else the first
    const Mireo_CollisionMesh* GetLOSCollisionData() const { return m_pxLOSMesh.get(); }
    const Mireo_CollisionMesh* GetSecondCollisionMesh() const { return m_pxSecondMesh.get(); }
    const Mireo_Collision_Box* GetCustomBoundingBox() const { return m_pxCustomBox.get(); }
    const Mireo_ShapeRenderData* GetRenderData() const { return m_pxRenderData.get(); }

private:
    bool ReadParts( Mireo_RecordCursor& xRecord );

    uint32_t m_uFlags = 0;
    uint32_t m_uHashID;
    uint32_t m_uFragmentKey = 0;
    std::unique_ptr<Mireo_CollisionMesh> m_pxLOSMesh;
    std::unique_ptr<Mireo_CollisionMesh> m_pxSecondMesh;
    std::unique_ptr<Mireo_Collision_Box> m_pxCustomBox;
    std::unique_ptr<Mireo_ShapeRenderData> m_pxRenderData;
};
