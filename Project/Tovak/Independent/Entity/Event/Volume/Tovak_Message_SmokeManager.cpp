/*
 * Lays out both smoke messages: the update as two registered fields, the create message as one
 * record.
 */
#include "Entity/Event/Volume/Tovak_Message_SmokeManager.h"

#include "Network/Mireo_NetMsg.h"

void Tovak_Message_SmokeManager::RegisterFields( Mireo_NetMsg& xType )
{
    xType.Register( &Tovak_Message_SmokeManager::m_usTargetAlpha, Mireo_Threshold_AnyChange );
    xType.Register( &Tovak_Message_SmokeManager::m_usChangeSpeed, Mireo_Threshold_AnyChange );
}

void Tovak_Message_SmokeManager_Create::Fields( Mireo_RecordCursor& xRecord )
{
    MIREO_ASSERT( m_auVolumes.size() < UINT16_MAX, "Sanity check" );
    uint16_t usVolumes = static_cast<uint16_t>( m_auVolumes.size() );
    // The count goes ahead of the array, because on reading it is this field, not the empty
    // vector, that tells how many volumes follow.
    xRecord.Field( m_usCurrentAlpha, usVolumes, m_xUpdate.m_usTargetAlpha, m_xUpdate.m_usChangeSpeed );
    xRecord.Array( m_auVolumes, usVolumes );
}
