/*
 * Saves a track, a fade time and a loop bit, and sends them to all clients as one message for each
 * trigger.
 */
#include "Entity/Event/Mireo_ServerEntity_MusicTrigger.h"

#include "Core/Mireo_Assert.h"
#include "Network/Mireo_MessageRecords.h"
#include "Network/Mireo_Network.h"

#include <utility>

namespace
{
constexpr uint32_t MUSICTRIGGER_VERSION = 1; // 0 always loops
constexpr uint32_t MUSICTRIGGER_LOOP = 0x1;
}

Mireo_ServerEntity_MusicTrigger::Mireo_ServerEntity_MusicTrigger( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_Activatable( bActive )
{
    m_usClassification = MireoEntityClass_MusicTrigger;
}

void Mireo_ServerEntity_MusicTrigger::Fields( Mireo_RecordCursor& xRecord )
{
    Mireo_ServerEntity_Activatable::Fields( xRecord );

    const uint32_t uVersion = xRecord.Version( MUSICTRIGGER_VERSION );
    MIREO_ASSERT( uVersion <= MUSICTRIGGER_VERSION, "FATAL ERROR: unknown version number for Mireo_ServerEntity_MusicTrigger" );
    xRecord.Field( m_iTrack, m_fFadeTime );

    // This value stands when the record has no flags, so version 0 loops; otherwise it is what
    // gets written, or is replaced by what is read.
    uint32_t uFlags = m_bLoop || uVersion == 0 ? MUSICTRIGGER_LOOP : 0;
    if ( uVersion > 0 )
        xRecord.Field( uFlags );
    m_bLoop = ( uFlags & MUSICTRIGGER_LOOP ) != 0;
}

void Mireo_ServerEntity_MusicTrigger::OnTriggered()
{
    // The message holds the track in one byte: 255 passes, while 256 or -1 is reported and nothing
    // is sent. The cast alone would make 256 into track 0, which is silence.
    if ( !MIREO_VERIFY( std::in_range<uint8_t>( m_iTrack ), "Track index too large to fit in message" ) )
        return;

    const Mireo_Message_Music xMusic = { m_fFadeTime, static_cast<uint8_t>( m_iTrack ), m_bLoop };
    SendReliably( Mireo_Network::CreateMessage( MIREO_MSG_MUSIC, xMusic ), MIREO_DEST_ALL_CLIENTS );
}
