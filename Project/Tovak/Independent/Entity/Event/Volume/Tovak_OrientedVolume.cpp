/*
 * Reads a turned box from a record and tests points against it.
 */
#include "Entity/Event/Volume/Tovak_OrientedVolume.h"

#include "Entity/Tovak_EntityRecord.h"

namespace
{
constexpr float VOLUME_QUAT_TOLERANCE = 0.01f;
}

void Tovak_OrientedVolume::Fields( Mireo_RecordCursor& xRecord )
{
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    xRecord.Field( m_iKind, m_xCentre, m_xHalfSize, m_xOrientation );
    Tovak_RequireOfRecord( xRecord, m_xHalfSize.x >= 0.0f && m_xHalfSize.y >= 0.0f && m_xHalfSize.z >= 0.0f );
    // ContainsPoint uses the conjugate as the inverse, which holds only for unit length. A squared
    // length of 0.995 passes, one of 1.02 fails.
    Tovak_RequireOfRecord( xRecord,
                           std::abs( Mireo_Quat::DotProduct( m_xOrientation, m_xOrientation ) - 1.0f ) < VOLUME_QUAT_TOLERANCE );
}

bool Tovak_OrientedVolume::ContainsPoint( const Mireo_Vector_3& xPoint ) const
{
    // Turns the point into the box's own frame, where the box is upright and centred on the
    // origin.
    return Mireo_AABB::FromCentre( {}, m_xHalfSize )
        .ContainsPoint( m_xOrientation.Conjugate().RotateVector( xPoint - m_xCentre ) );
}
