/*
 * Starts, ends and records one session of this program for a test. Host, Join and PlayAlone choose
 * the settings and build the entity world; its handlers and Test_Player then pass what they get to
 * Keep, which appends a copy to the shared list s_axDelivered. The world and the list are static,
 * so End has to run before another test can start from nothing. The free functions pack, send and
 * unpack messages for tests that look at the traffic itself.
 */
#include "Test_Session.h"

#include "Network/Mireo_GameSpy.h"

namespace
{
std::optional<Test_EntityWorld> s_xSessionWorld;

void StartSession( Mireo_NetworkSettings xSettings )
{
    if ( xSettings.m_bServer )
        xSettings.m_pfnServerHandler = []( const Mireo_Message* pxMessage ) { Test_Session::Keep( "server", *pxMessage ); };
    xSettings.m_pfnClientHandler = []( const Mireo_Message* pxMessage ) { Test_Session::Keep( "client", *pxMessage ); };
    // Overwrites whatever version was set before, so a test that wants another one sets it after
    // Host or Join.
    Mireo_GameSpy::SetGameVersion( TEST_GAME_VERSION );
    s_xSessionWorld.emplace( xSettings );
}

Test_Message CopyMessage( std::string xReceiver, const Mireo_Message& xMessage )
{
    // The bytes are copied, so the entry outlives the message. The reliable flag is kept beside
    // the header, which does not carry it.
    return { std::move( xReceiver ),
             Mireo_MessageHeader( xMessage ),
             { xMessage.GetBytes().begin(), xMessage.GetBytes().end() },
             xMessage.m_bReliable };
}

// The bytes of a batch are themselves a row of packed messages, so the call goes into them and
// adds what they hold in the order of packing.
void UnpackRow( std::span<const uint8_t> aucLeft, bool bReliable, std::vector<Test_Message>& axMessages )
{
    Mireo_MessageHeader xHeader;
    // The step uses the header that the pass has just filled, so it skips one whole message, a
    // batch with everything in it.
    for ( ; !aucLeft.empty(); aucLeft = aucLeft.subspan( xHeader.GetPackedSize() ) )
    {
        const uint8_t* const pucData = Mireo_MessageHeader::Unpack( aucLeft, xHeader );
        const Mireo_Message xMessage = xHeader.ToMessage( pucData, bReliable );
        if ( xMessage.GetMsgID() == MIREO_MSG_BATCH )
            UnpackRow( xMessage.GetBytes(), bReliable, axMessages );
        else
            axMessages.push_back( CopyMessage( "", xMessage ) );
    }
}
}

void Test_Session::Host( uint32_t uMaxPlayers, uint32_t uMaxMachines, uint32_t uLocalPlayers )
{
    Mireo_GameSpy_GT2::SetPort( 0 );
    StartSession( { .m_bNetworked = true,
                    .m_uLocalPlayers = uLocalPlayers,
                    .m_uMaxPlayers = uMaxPlayers,
                    .m_uMaxMachines = uMaxMachines } );
    Mireo_Network::WaitForClientGuids();
}

void Test_Session::Join( uint16_t usPort )
{
    Mireo_GameSpy_GT2::SetPort( 0 );
    Mireo_GameSpy_GT2::SetServerPort( usPort );
    StartSession( { .m_bNetworked = true, .m_bServer = false, .m_szServerAddress = "127.0.0.1" } );
}

void Test_Session::PlayAlone( uint32_t uLocalPlayers )
{
    StartSession( { .m_uLocalPlayers = uLocalPlayers } );
}

void Test_Session::End()
{
    // The world goes first, so that whatever its end still hands to Keep is cleared as well.
    s_xSessionWorld.reset();
    s_axDelivered.clear();
    Mireo_GameSpy_GT2::SetPassword( "" );
    Mireo_GameSpy_GT2::SetPort( Mireo_GameSpy_GT2::DEFAULT_PORT );
}

void Test_Session::Keep( std::string xReceiver, const Mireo_Message& xMessage )
{
    s_axDelivered.push_back( CopyMessage( std::move( xReceiver ), xMessage ) );
}

size_t Test_Session::Count( uint16_t usMsgID )
{
    // Counts deliveries, not messages: one that both a handler and a player received counts twice.
    return std::ranges::count( s_axDelivered, usMsgID, []( const Test_Message& x ) { return x.m_xHeader.m_usMsgID; } );
}

bool Test_Player::HandleMessage( const Mireo_Message* pxMessage )
{
    Test_Session::Keep( std::to_string( GetGuid() ), *pxMessage );
    return true;
}

std::vector<uint8_t> Test_PackMessage( uint16_t usMsgID, uint32_t uTo, uint32_t uFrom, std::span<const uint8_t> aucData,
                                       float fTime )
{
    Mireo_Message xMessage( usMsgID, 0, aucData );
    xMessage.m_uTo = uTo;
    xMessage.m_uFrom = uFrom;
    xMessage.m_fSentTime = fTime;
    std::vector<uint8_t> aucPacked( Mireo_MessageHeader( xMessage ).GetPackedSize() );
    Mireo_MessageHeader::Pack( aucPacked, xMessage );
    return aucPacked;
}

std::vector<Test_Message> Test_Unpack( const Test_Peer& xPeer )
{
    std::vector<Test_Message> axMessages;
    for ( const Test_Peer::Received& xReceived : xPeer.m_axReceived )
        UnpackRow( xReceived.m_aucBytes, xReceived.m_bReliable, axMessages );
    return axMessages;
}

void Test_Send( uint16_t usMsgID, uint32_t uTo, uint32_t uFrom, std::span<const uint8_t> aucData )
{
    Mireo_Message* const pxMessage = Mireo_Network::AllocateMessage( usMsgID, aucData.size(), 0, aucData.data() );
    pxMessage->m_uTo = uTo;
    pxMessage->m_uFrom = uFrom;
    pxMessage->m_bReliable = true;
    Mireo_Network::SendMessage( pxMessage );
}
