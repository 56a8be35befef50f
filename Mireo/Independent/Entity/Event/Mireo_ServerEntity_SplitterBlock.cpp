/*
 * Sends the message blocks of its outputs when triggered. OnTriggered either fires each enabled
 * output in order or lets DrawOutput pick one by weight, and both ways end in Fire, which disables
 * the output first in one-shot mode. HandleMessage changes the same enabled bits, and so decides
 * what later triggers reach.
 */
#include "Entity/Event/Mireo_ServerEntity_SplitterBlock.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Random.h"
#include "Network/Mireo_Message.h"

namespace
{
constexpr uint32_t SPLITTER_VERSION_WITH_STRAY_FLAGS = 1;
constexpr uint32_t SPLITTER_VERSION = 2;
}

void Mireo_ServerEntity_SplitterBlock::Output::SetEnabled( bool bEnabled )
{
    m_usFlags = bEnabled ? m_usFlags | OUTPUT_ENABLED : m_usFlags & ~OUTPUT_ENABLED;
}

void Mireo_ServerEntity_SplitterBlock::Output::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_usBlockID, m_usFlags, m_uWeight );
}

Mireo_ServerEntity_SplitterBlock::Mireo_ServerEntity_SplitterBlock( uint32_t uGuid, bool bActive, uint32_t uMode,
                                                                    std::vector<Output> axOutputs )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_Activatable( bActive ), m_uMode( uMode ),
      m_axOutputs( std::move( axOutputs ) )
{
    m_usClassification = MireoEntityClass_SplitterBlock;
}

void Mireo_ServerEntity_SplitterBlock::Fields( Mireo_RecordCursor& xRecord )
{
    Mireo_ServerEntity_Activatable::Fields( xRecord );

    const uint32_t uVersion = xRecord.Version( SPLITTER_VERSION );
    MIREO_ASSERT( uVersion == SPLITTER_VERSION || uVersion == SPLITTER_VERSION_WITH_STRAY_FLAGS, "Unknown chunk version" );
    xRecord.Field( m_uMode );
    xRecord.CountedArray( m_axOutputs );

    if ( uVersion == SPLITTER_VERSION_WITH_STRAY_FLAGS )
    {
        // Version 1 may hold other bits beside the enabled one: 0x5 becomes 0x1.
        for ( Output& xOutput : m_axOutputs )
            xOutput.m_usFlags &= OUTPUT_ENABLED;
    }
}

bool Mireo_ServerEntity_SplitterBlock::HandleMessage( const Mireo_Message* pxMessage )
{
    const uint16_t usMsgID = pxMessage ? pxMessage->GetMsgID() : uint16_t{ MIREO_MSG_NONE };
    if ( usMsgID != MIREO_MSG_ENABLE_OUTPUT && usMsgID != MIREO_MSG_DISABLE_OUTPUT )
        return Mireo_ServerEntity_Activatable::HandleMessage( pxMessage );

    Mireo_RecordCursor xData = pxMessage->GetReader();
    const uint32_t uOutput = xData.Read<uint32_t>();
    // The read is checked first, as a failed one gives no index to go by. A bad message changes no
    // output but still counts as handled.
    if ( MIREO_VERIFY( !xData.HasFailed(), "The message names no output" ) &&
         MIREO_VERIFY( uOutput < m_axOutputs.size(), "Output index to activate/deactivate is too large" ) )
        m_axOutputs[uOutput].SetEnabled( usMsgID == MIREO_MSG_ENABLE_OUTPUT );
    return true;
}

void Mireo_ServerEntity_SplitterBlock::OnTriggered()
{
    if ( m_uMode & MODE_RANDOM )
    {
        if ( Output* pxOutput = DrawOutput() )
            Fire( *pxOutput );
        return;
    }

    for ( Output& xOutput : m_axOutputs )
    {
        // Looked at in its turn, so an output that an earlier block has disabled by now is
        // skipped.
        if ( xOutput.IsEnabled() )
            Fire( xOutput );
    }
}

// Null when no output has a chance.
Mireo_ServerEntity_SplitterBlock::Output* Mireo_ServerEntity_SplitterBlock::DrawOutput()
{
    const auto fnGetChances = []( const Output& xOutput ) { return xOutput.IsEnabled() ? xOutput.m_uWeight : 0; };

    // 64 bits, as the sum of several 32-bit weights may not fit in 32.
    uint64_t uAllChances = 0;
    for ( const Output& xOutput : m_axOutputs )
        uAllChances += fnGetChances( xOutput );
    if ( uAllChances == 0 )
        return nullptr;

    Output* pxOutput = m_axOutputs.data();
    // Weights 1, 3 and 2 with the second output disabled give 3 lots: 0 goes to the first output,
    // 1 and 2 to the third. The lot is below the sum, so the walk stops within the array.
    for ( uint64_t uLot = Mireo_Random::GetValue() / 2 % uAllChances; uLot >= fnGetChances( *pxOutput ); ++pxOutput )
        uLot -= fnGetChances( *pxOutput );
    return pxOutput;
}

// With both mode bits set each output is drawn once at most, until a message enables it again.
void Mireo_ServerEntity_SplitterBlock::Fire( Output& xOutput )
{
    // Before it is sent: the block may trigger this splitter again, or enable the output.
    if ( m_uMode & MODE_ONE_SHOT )
        xOutput.SetEnabled( false );
    SendBlock( xOutput.m_usBlockID );
}
