/*
 * Checks which messages the server admits from one joined machine. A small network is set up with
 * a host player and two machines of one player each, and each row of a table is turned into a
 * message that claims a sender. All the messages carry the first machine as their source, so a
 * claim to be the host or the other player must fail.
 */
#include "Network/Mireo_Network.h"
#include "Network/Tovak_Client.h"
#include "Network/Tovak_MsgID.h"
#include "Network/Tovak_Server.h"

// A joined machine speaks for its own player, to the game's server and to his body.
TEST( ClientRequests, AreAdmittedForTheSendersOwnPlayerOnly )
{
    Mireo_Network::Initialise( { .m_bNetworked = true,
                                 .m_pfnServerHandler = Tovak_Server::HandleServerMessage,
                                 .m_pfnClientHandler = Tovak_Client::HandleClientMessage,
                                 .m_uMaxPlayers = 8,
                                 .m_uMaxMachines = 8 } );
    const uint32_t uHost = Mireo_Network::AddPlayer( MIREO_LOCAL_MACHINE );
    const int iMachine = Mireo_Network::AddMachine( 1 );
    const uint32_t uPlayer = Mireo_Network::AddPlayer( iMachine );
    const uint32_t uOther = Mireo_Network::AddPlayer( Mireo_Network::AddMachine( 1 ) );
    constexpr uint32_t SERVER = MIREO_DEST_SERVER, BARREL = 100'000, NOBODY = MIREO_GUID_UNREGISTERED;

    // A row is admitted only if all of it fits: the same READY is refused with one byte too many,
    // REQUEST_TEAM with 3 bytes instead of 4, and a respawn request when it is addressed to the
    // other player's body.
    const struct
    {
        uint16_t m_usMsgID;
        uint32_t m_uTo;
        uint32_t m_uFrom;
        size_t m_uSize;
        bool m_bAdmitted;
    } axCases[] = {
        { TOVAK_MSG_READY, SERVER, uPlayer, 0, true },
        { TOVAK_MSG_READY, SERVER, uOther, 0, false },
        { TOVAK_MSG_READY, SERVER, uHost, 0, false },
        { TOVAK_MSG_READY, SERVER, NOBODY, 0, false },
        { TOVAK_MSG_READY, SERVER, uPlayer, 1, false },
        { TOVAK_MSG_REQUEST_TEAM, SERVER, uPlayer, 4, true },
        { TOVAK_MSG_REQUEST_TEAM, SERVER, uPlayer, 3, false },
        { TOVAK_MSG_CONTINUE, SERVER, MIREO_FROM_CLIENT, 0, true },
        { TOVAK_MSG_SERVER_SETTINGS, SERVER, uPlayer, 500, false },
        { TOVAK_MSG_RESPAWN_REQUEST, uPlayer, uPlayer, 4, true },
        { TOVAK_MSG_RESPAWN_REQUEST, uOther, uPlayer, 4, false },
        { TOVAK_MSG_FIRE, BARREL, uPlayer, 60, false },
        { TOVAK_MSG_TELEPORT, uPlayer, uPlayer, 24, false },
        { TOVAK_MSG_IMPACT, BARREL, uPlayer, 52, false },
    };
    // As long as the largest size in the table, since first() may not ask for more than there is.
    const std::vector<uint8_t> aucData( 500 );
    for ( const auto& xCase : axCases )
    {
        Mireo_Message xMessage( xCase.m_usMsgID, 0, std::span( aucData ).first( xCase.m_uSize ) );
        xMessage.m_uTo = xCase.m_uTo;
        xMessage.m_uFrom = xCase.m_uFrom;
        xMessage.m_iSourceMachine = iMachine;
        EXPECT_EQ( Tovak_Server::MayClientSend( xMessage ), xCase.m_bAdmitted )
            << std::hex << xCase.m_usMsgID << std::dec << " to " << xCase.m_uTo << " from " << xCase.m_uFrom;
    }
    Mireo_Network::Shutdown();
}
