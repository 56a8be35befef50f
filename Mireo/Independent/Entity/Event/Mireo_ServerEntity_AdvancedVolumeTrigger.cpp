#include "Entity/Event/Mireo_ServerEntity_AdvancedVolumeTrigger.h"

#include "Core/Mireo_RecordCursor.h"

namespace
{
constexpr uint32_t ADVANCEDVOLUME_VERSION_SUBJECT = 1;
constexpr uint32_t ADVANCEDVOLUME_VERSION_MANY_VOLUMES = 2;
constexpr uint32_t ADVANCEDVOLUME_VERSION = ADVANCEDVOLUME_VERSION_MANY_VOLUMES;

constexpr uint32_t ADVANCEDVOLUME_WAS_OCCUPIED = 0x1;
}

bool Mireo_ServerEntity_AdvancedVolumeTrigger::Volume::ContainsPoint( const Mireo_Vector_3& xPoint ) const
{
    if ( m_xRotation.w == 1.0f )
        return m_xBox.ContainsPoint( xPoint );

    const Mireo_Vector_3 xCentre = m_xBox.GetCentre();
    return m_xBox.ContainsPoint( xCentre + m_xRotation.Conjugate().RotateVector( xPoint - xCentre ) );
}

void Mireo_ServerEntity_AdvancedVolumeTrigger::Volume::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_xBox, m_xRotation );
}

Mireo_ServerEntity_AdvancedVolumeTrigger::Mireo_ServerEntity_AdvancedVolumeTrigger( uint32_t uGuid, bool bActive,
                                                                                    std::vector<Volume> axVolumes )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_Trigger( bActive ), m_axVolumes( std::move( axVolumes ) )
{
    m_usClassification = MireoEntityClass_AdvancedVolumeTrigger;
}

void Mireo_ServerEntity_AdvancedVolumeTrigger::Fields( Mireo_RecordCursor& xRecord )
{
    Mireo_ServerEntity_Trigger::Fields( xRecord );

    const uint32_t uVersion = xRecord.Version( ADVANCEDVOLUME_VERSION );
    if ( uVersion < ADVANCEDVOLUME_VERSION_MANY_VOLUMES )
        m_axVolumes = { { .m_xBox = xRecord.Read<Mireo_AABB>() } };
    xRecord.Field( m_uSetting, m_uStateFlags );
    if ( uVersion >= ADVANCEDVOLUME_VERSION_SUBJECT )
        xRecord.Field( m_uSubjectGuid );
    if ( uVersion >= ADVANCEDVOLUME_VERSION_MANY_VOLUMES )
        xRecord.CountedArray( m_axVolumes );
}

bool Mireo_ServerEntity_AdvancedVolumeTrigger::IsTriggered()
{
    if ( ( m_uStateFlags & ADVANCEDVOLUME_WAS_OCCUPIED ) || !IsOccupied() )
        return false;

    m_uStateFlags |= ADVANCEDVOLUME_WAS_OCCUPIED;
    return true;
}

bool Mireo_ServerEntity_AdvancedVolumeTrigger::IsUntriggered()
{
    if ( !( m_uStateFlags & ADVANCEDVOLUME_WAS_OCCUPIED ) || IsOccupied() )
        return false;

    m_uStateFlags &= ~ADVANCEDVOLUME_WAS_OCCUPIED;
    return true;
}

bool Mireo_ServerEntity_AdvancedVolumeTrigger::ContainsPoint( const Mireo_Vector_3& xPoint ) const
{
    return std::ranges::any_of( m_axVolumes, [&]( const Volume& xVolume ) { return xVolume.ContainsPoint( xPoint ); } );
}
