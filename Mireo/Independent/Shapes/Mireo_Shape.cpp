/*
 * Builds a shape from its record and answers for its parts. The constructor takes the hash id and
 * leaves the rest to ReadParts, where a word of bits tells which parts follow. SetFlags may add a
 * box later, and Refresh gives the ray mesh the material that is drawn. GetCollisionObject chooses
 * among the meshes and the box at each call.
 */
#include "Shapes/Mireo_Shape.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashID.h"
#include "Rendering/Mireo_Material_System.h"
#include "Rendering/Mireo_PlatformRenderObject.h"
#include "Rendering/Mireo_Platform_ShapeRenderData.h"

namespace
{
bool Shape_ReadMesh( Mireo_RecordCursor& xRecord, std::unique_ptr<Mireo_CollisionMesh>& pxMesh )
{
    pxMesh = std::make_unique<Mireo_CollisionMesh>();
    return pxMesh->Read( xRecord );
}
}

Mireo_Shape::Mireo_Shape( Mireo_RecordCursor& xRecord ) : m_uHashID( xRecord.Read<uint32_t>() )
{
    MIREO_ASSERT( m_uHashID != MIREO_HASH_ID_UNSET, "Shape has an unset hash id" );
    // Without its id the shape isn't sound, and Mireo_Shape_System::GetShape can't find it, since
    // that refuses the unset id.
    if ( !MIREO_VERIFY( ReadParts( xRecord ), "Shape %x is damaged", m_uHashID ) )
        m_uHashID = MIREO_HASH_ID_UNSET;
}

bool Mireo_Shape::ReadParts( Mireo_RecordCursor& xRecord )
{
    // The parts have no headers of their own, so the order of these tests is the format: 0x5 means
    // a ray mesh, then a fragment key.
    const auto uParts = xRecord.Read<uint32_t>();
    if ( ( uParts & RECORD_LOS_MESH ) && !Shape_ReadMesh( xRecord, m_pxLOSMesh ) )
        return false;
    // This constructor gives no result, so a failed read in it is left to the HasFailed check at
    // the end.
    if ( uParts & RECORD_RENDER_DATA )
        m_pxRenderData = std::make_unique<Mireo_Platform_ShapeRenderData>( xRecord );
    if ( uParts & RECORD_FRAGMENT_KEY )
        xRecord.Field( m_uFragmentKey );
    if ( ( uParts & RECORD_SECOND_MESH ) && !Shape_ReadMesh( xRecord, m_pxSecondMesh ) )
        return false;
    return !xRecord.HasFailed();
}

// Without a box an earlier one is kept, but GetCollisionObject uses it only while the flag is set.
void Mireo_Shape::SetFlags( uint32_t uFlags, const Mireo_AABB* pxCustomBox )
{
    m_uFlags = uFlags;
    if ( !pxCustomBox )
        return;

    MIREO_ASSERT( uFlags & MIREO_SHAPE_DATA_FLAGS_HAS_CUSTOM_BB, "Sanity check" );
    if ( m_pxCustomBox )
        m_pxCustomBox->SetAABB( *pxCustomBox ); // bodies may point to it
    else
        m_pxCustomBox = std::make_unique<Mireo_Collision_Box>( *pxCustomBox );
}

void Mireo_Shape::Refresh()
{
    // A shape that isn't drawn keeps the materials of its polygons.
    const int iMaterialID = Mireo_PlatformRenderObject::GetMaterial( *this );
    if ( m_pxLOSMesh && iMaterialID != MIREO_MATERIAL_NONE )
        m_pxLOSMesh->SetMaterial( static_cast<int16_t>( iMaterialID ) );
}

int Mireo_Shape::GetTextureID() const
{
    return Mireo_Material_System::GetTextureID( Mireo_PlatformRenderObject::GetMaterial( *this ) );
}

const Mireo_Collision_Object* Mireo_Shape::GetCollisionObject() const
{
    if ( m_pxSecondMesh )
        return m_pxSecondMesh.get();
    // With the flag set and no box given, the answer is null and not the first mesh.
    if ( m_uFlags & MIREO_SHAPE_DATA_FLAGS_HAS_CUSTOM_BB )
        return m_pxCustomBox.get();
    return m_pxLOSMesh.get();
}
