/*
 * Reads and writes a playback setting and a film name after the base class's part of the record;
 * nothing here shows a film.
 */
#include "Entity/Event/Mireo_ServerEntity_FMVTrigger.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"

namespace
{
constexpr uint32_t FMVTRIGGER_VERSION = 0;
}

Mireo_ServerEntity_FMVTrigger::Mireo_ServerEntity_FMVTrigger( uint32_t uGuid, bool bActive, std::string xFMVName )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_Trigger( bActive ), m_xFMVName( std::move( xFMVName ) )
{
    m_usClassification = MireoEntityClass_FMVTrigger;
}

void Mireo_ServerEntity_FMVTrigger::Fields( Mireo_RecordCursor& xRecord )
{
    // The order of these calls is the order in the record, so it can't change without a new
    // version.
    Mireo_ServerEntity_Trigger::Fields( xRecord );

    const uint32_t uVersion = xRecord.Version( FMVTRIGGER_VERSION );
    MIREO_ASSERT( uVersion <= FMVTRIGGER_VERSION, "Unknown chunk version" );
    xRecord.Field( m_uPlaybackSetting );
    xRecord.Text( m_xFMVName );
    // An empty name is reported both when reading and when writing.
    MIREO_ASSERT( !m_xFMVName.empty(), "!(m_xFMVName).IsNull()" );
}
