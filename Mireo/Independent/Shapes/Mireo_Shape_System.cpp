/*
 * Keeps the shapes packed at the front of a fixed array, with m_uNumShapes as the end of the used
 * part. Adding fills the slot at that end, and removing closes the gap with the last shape, so the
 * order isn't stable. Slots change hands but the shapes themselves don't move, so pointers to them
 * hold until they are removed or all are shut down.
 */
#include "Shapes/Mireo_Shape_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashID.h"
#include "Entity/Object/Mireo_ServerEntity_PhysicalObject.h"

#include <algorithm>

void Mireo_Shape_System::Shutdown()
{
    while ( m_uNumShapes > 0 )
        m_apxShapes[--m_uNumShapes].reset();
}

Mireo_Shape* Mireo_Shape_System::AddShape( std::unique_ptr<Mireo_Shape> pxShape )
{
    if ( !MIREO_VERIFY( m_uNumShapes < MIREO_MAX_SHAPES, "Too many shapes , MIREO_MAX_SHAPES will need to be increaased" ) )
        return nullptr;
    return ( m_apxShapes[m_uNumShapes++] = std::move( pxShape ) ).get();
}

void Mireo_Shape_System::RemoveShape( const Mireo_Shape* pxShape )
{
    if ( !MIREO_VERIFY( pxShape, "Error - NULL pointer passed to Mireo_Shape_System::RemoveShape" ) )
        return;

    // Only the used slots are searched, so that back is the last shape.
    const std::span apxShapes( m_apxShapes, m_uNumShapes );
    const auto xFound = std::ranges::find( apxShapes, pxShape, &std::unique_ptr<Mireo_Shape>::get );
    if ( !MIREO_VERIFY( xFound != apxShapes.end(), "Error trying to remove shape from the shape system" ) )
        return;
    // Removing B from A, B, C, D leaves A, D, C. The last shape is swapped with itself.
    std::swap( *xFound, apxShapes.back() );
    m_apxShapes[--m_uNumShapes].reset();
}

// Data for a shape that isn't loaded is dropped without a report.
void Mireo_Shape_System::SetShapeData( uint32_t uHashID, uint32_t uFlags, const Mireo_AABB* pxCustomBox )
{
    if ( Mireo_Shape* pxShape = GetShape( uHashID ) )
        pxShape->SetFlags( uFlags, pxCustomBox );
}

void Mireo_Shape_System::RefreshShapes()
{
    for ( const std::unique_ptr<Mireo_Shape>& pxShape : GetShapes() )
        pxShape->Refresh();
    Mireo_ServerEntity_PhysicalObject::UpdateAllCollisionExtents();
}

Mireo_Shape* Mireo_Shape_System::GetShape( uint32_t uHashID )
{
    if ( !MIREO_VERIFY( uHashID != MIREO_HASH_ID_UNSET, "Looking for a shape with an unset hash id" ) )
        return nullptr;

    const std::span apxShapes = GetShapes();
    // If two shapes share an id, the first in the array is found.
    const auto xFound = std::ranges::find( apxShapes, uHashID, &Mireo_Shape::GetHashID );
    return xFound != apxShapes.end() ? xFound->get() : nullptr;
}
