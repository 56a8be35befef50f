/*
 * Turns the bits of m_uFlags into at most two reliable messages to all clients, one for the track
 * and one for the state. Each is sent only when its bits ask for it, so a trigger may send both,
 * one or none.
 */
#include "Entity/Event/Mireo_ServerEntity_MetaMusicTrigger.h"

#include "Core/Mireo_Assert.h"
#include "Network/Mireo_MessageRecords.h"
#include "Network/Mireo_Network.h"

namespace
{
constexpr uint32_t METAMUSICTRIGGER_VERSION = 0;

// The states of the meta-music, as their message carries them.
constexpr uint8_t METAMUSICTRIGGER_STATE_AMBIENT = 2;
constexpr uint8_t METAMUSICTRIGGER_STATE_TENSION = 5;
constexpr uint8_t METAMUSICTRIGGER_STATE_ACTION = 8;
}

Mireo_ServerEntity_MetaMusicTrigger::Mireo_ServerEntity_MetaMusicTrigger( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_Activatable( bActive )
{
    m_usClassification = MireoEntityClass_MetaMusicTrigger;
}

void Mireo_ServerEntity_MetaMusicTrigger::Fields( Mireo_RecordCursor& xRecord )
{
    Mireo_ServerEntity_Activatable::Fields( xRecord );

    const uint32_t uVersion = xRecord.Version( METAMUSICTRIGGER_VERSION );
    MIREO_ASSERT( uVersion <= METAMUSICTRIGGER_VERSION,
                  "FATAL ERROR: unknown version number for Mireo_ServerEntity_MetaMusicTrigger" );
    xRecord.Field( m_uTrackHash, m_uFlags );
}

void Mireo_ServerEntity_MetaMusicTrigger::OnTriggered()
{
    // FLAG_AT_ONCE only goes along with a track change; with 0x01 alone nothing is sent.
    if ( m_uFlags & FLAG_CHANGE_TRACK )
    {
        const Mireo_Message_MetaMusic xMusic = { m_uTrackHash, ( m_uFlags & FLAG_AT_ONCE ) != 0 };
        SendReliably( Mireo_Network::CreateMessage( MIREO_MSG_METAMUSIC, xMusic ), MIREO_DEST_ALL_CLIENTS );
    }

    if ( m_uFlags & ( FLAG_AMBIENT | FLAG_TENSION | FLAG_ACTION ) )
    {
        // Several state bits may be set, but one state is sent: 0x06 gives ambient, which is 2,
        // and 0x0C gives tension, which is 5.
        const uint8_t ucState = m_uFlags & FLAG_AMBIENT   ? METAMUSICTRIGGER_STATE_AMBIENT
                                : m_uFlags & FLAG_TENSION ? METAMUSICTRIGGER_STATE_TENSION
                                                          : METAMUSICTRIGGER_STATE_ACTION;
        SendReliably( Mireo_Network::CreateMessage( MIREO_MSG_METAMUSIC_STATE, ucState ), MIREO_DEST_ALL_CLIENTS );
    }
}
