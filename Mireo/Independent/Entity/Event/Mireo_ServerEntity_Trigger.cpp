/*
 * Runs the test of an active trigger and turns what happens to it into message blocks. Process
 * asks IsUntriggered only when IsTriggered says no, so a frame sends at most one of those two
 * blocks. On activation and deactivation the base acts first, and the block follows.
 */
#include "Entity/Event/Mireo_ServerEntity_Trigger.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"

#include <utility>

namespace
{
constexpr uint32_t TRIGGER_VERSION_WITH_ACTIVE_FLAG = 1;
constexpr uint32_t TRIGGER_VERSION_UNTRIGGERED = 3;
constexpr uint32_t TRIGGER_VERSION_PADDED = 4;
constexpr uint32_t TRIGGER_VERSION = TRIGGER_VERSION_PADDED;
}

void Mireo_ServerEntity_Trigger::Fields( Mireo_RecordCursor& xRecord )
{
    Mireo_ServerEntity_Activatable::Fields( xRecord );

    // The version decides how much is read: 1 has four blocks and a 32-bit flag word, 3 has five
    // blocks, and 4 has five blocks and two bytes that are skipped.
    const uint32_t uVersion = xRecord.Version( TRIGGER_VERSION );
    MIREO_ASSERT( uVersion <= TRIGGER_VERSION, "FATAL ERROR: unknown version number for Mireo_ServerEntity_Trigger" );

    xRecord.Field( m_xBlocks.m_usOnActivate, m_xBlocks.m_usOnDeactivate, m_xBlocks.m_usOnTriggered, m_xBlocks.m_usOnDestruct );
    if ( uVersion >= TRIGGER_VERSION_UNTRIGGERED )
        xRecord.Field( m_xBlocks.m_usOnUntriggered );
    if ( uVersion >= TRIGGER_VERSION_PADDED )
        xRecord.Skip( sizeof( uint16_t ) );
    if ( uVersion == TRIGGER_VERSION_WITH_ACTIVE_FLAG )
        m_bActive = ( xRecord.Read<uint32_t>() & 1 ) != 0;
}

void Mireo_ServerEntity_Trigger::Process()
{
    if ( IsMarkedForDeletion() || !m_bActive )
        return;

    if ( IsTriggered() )
        OnTriggered();
    else if ( IsUntriggered() )
        OnUntriggered();
}

void Mireo_ServerEntity_Trigger::Activate()
{
    Mireo_ServerEntity_Activatable::Activate();
    SendBlock( m_xBlocks.m_usOnActivate );
    OnActivated();
}

void Mireo_ServerEntity_Trigger::Deactivate()
{
    Mireo_ServerEntity_Activatable::Deactivate();
    SendBlock( m_xBlocks.m_usOnDeactivate );
}

// The flag is never cleared, so a nested or later call returns at once, and the block goes out
// once.
void Mireo_ServerEntity_Trigger::OnDestruct()
{
    // The block may well lead to a destruct for this trigger again.
    if ( std::exchange( m_bDestructing, true ) )
        return;
    SendBlock( m_xBlocks.m_usOnDestruct );
    Mireo_ServerEntity_Activatable::OnDestruct();
}
