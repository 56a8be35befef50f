/*
 * Checks the update of a physical object and reads its stored part. Version must be called before
 * Fields, since the version word comes first in the record.
 */
#include "Entity/Object/Mireo_PhysicalObjectRecords.h"

#include "Core/Mireo_Assert.h"

namespace
{
// Less is the rounding of whatever wrote the record, and would tilt what is meant to stand square.
constexpr float OBJECT_LEAST_QUAT_COMPONENT = 1e-7f;
constexpr float OBJECT_MAX_QUAT_LENGTH_SQUARED = 2.0f;
}

bool Mireo_Message_PhysicalObject_Update::IsSound() const
{
    // A NaN or infinite component makes the dot product fail the comparison, so the orientation
    // needs no finite check of its own.
    return m_xPosition.IsFinite() && std::isfinite( m_fHealth ) && std::isfinite( m_fAnimTime ) &&
           Mireo_Quat::DotProduct( m_xOrientation, m_xOrientation ) < OBJECT_MAX_QUAT_LENGTH_SQUARED;
}

uint32_t Mireo_PhysicalObject_ChunkData::Version( Mireo_RecordCursor& xRecord )
{
    const uint32_t uVersion = xRecord.Version( CURRENT_VERSION );
    // A version that is too new is reported but still returned; the caller decides what to do with
    // it.
    MIREO_ASSERT( uVersion <= CURRENT_VERSION, "incompatible version for physical object chunk" );
    return uVersion;
}

void Mireo_PhysicalObject_ChunkData::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_xPosition, m_xOrientation, m_fHealth, m_uShapeID, m_uSkinID, m_uAnimID, m_uAnimWord, m_uAnimFlags,
                   m_iExtentsIndex, m_uObjectFlags, m_uStateFlags, m_fAnimTime );
    if ( !xRecord.IsReading() )
        return;

    // Small components are cleared before normalising, so the length is put right without them:
    // (0, 5e-8, 0, 1) becomes exactly (0, 0, 0, 1).
    for ( float* pfComponent : { &m_xOrientation.x, &m_xOrientation.y, &m_xOrientation.z, &m_xOrientation.w } )
    {
        if ( std::abs( *pfComponent ) < OBJECT_LEAST_QUAT_COMPONENT )
            *pfComponent = 0.0f;
    }
    m_xOrientation.Normalise();
}
