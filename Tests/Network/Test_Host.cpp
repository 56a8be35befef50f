// This program as the server, and peers who join it.

#include "Core/Mireo_HashID.h"
#include "Network/Mireo_MessageRecords.h"
#include "Support/Test_Barrel.h"
#include "Support/Test_Support.h"
#include "Test_Session.h"

#include <netinet/in.h>
#include <unistd.h>

#include <list>

using testing::ElementsAre;

namespace
{
using Bytes = std::vector<uint8_t>;

constexpr uint32_t NOBODY = MIREO_GUID_UNREGISTERED;

// A join request. Only the hash of the password goes into it, not its text. With the defaults it
// suits a host of this version that has set no password.
Bytes JoinRecord( uint16_t usPlayers = 1, const char* szPassword = "", int16_t sVersion = TEST_GAME_VERSION )
{
    return Test_Pack( Mireo_JoinRecord{ sVersion, usPlayers, Mireo_CalculateHashID( szPassword ) } );
}

// The messages stand back to back in the data of one message. As a batch is itself a message,
// batches can be put into batches.
Bytes Batch( const std::vector<Bytes>& aaucMessages )
{
    Bytes aucRow;
    for ( const Bytes& aucMessage : aaucMessages )
        aucRow.insert( aucRow.end(), aucMessage.begin(), aucMessage.end() );
    return Test_PackMessage( MIREO_MSG_BATCH, NOBODY, MIREO_FROM_CLIENT, aucRow );
}

Bytes Note( uint32_t uFrom = NOBODY )
{
    return Test_PackMessage( TEST_MSG_NOTE, MIREO_DEST_SERVER, uFrom );
}

// Puts something that is no socket in the place of the program's own.
void BreakSocket()
{
    // Tries the first 1024 descriptors. getsockname fails for those that are no sockets, and the
    // port tells the program's own socket from those of the peers.
    for ( int iFile = 0; iFile < 1024; ++iFile )
    {
        sockaddr_in xBound = {};
        socklen_t uSize = sizeof( xBound );
        if ( getsockname( iFile, reinterpret_cast<sockaddr*>( &xBound ), &uSize ) == 0 && xBound.sin_family == AF_INET &&
             ntohs( xBound.sin_port ) == Mireo_GameSpy_GT2::GetLocalPort() )
        {
            FILE* const pxOther = std::fopen( "/dev/null", "r" );
            // dup2 closes the socket and puts /dev/null under the same number. The program keeps a
            // descriptor that is open, but the socket calls it makes on it fail.
            dup2( fileno( pxOther ), iFile );
            std::fclose( pxOther );
        }
    }
}

class Host : public testing::Test
{
protected:
    void TearDown() override
    {
        // The player goes while there is still a session. Tests that have ended both themselves
        // pass here again, and reset does nothing to an empty optional.
        m_xPlayer.reset();
        Test_Session::End();
        // The full pool: a test that left a message unreleased fails here.
        EXPECT_EQ( Mireo_Network::GetNumFreeMessages(), 1000u );
    }

    // The host's player is 1000; the peers are the machines 1 and 2, with 1001 and 1002.
    void StartWithTwoPeers()
    {
        Test_Session::Host();
        m_xPlayer.emplace();
        ASSERT_EQ( AddPeer().m_xResult, GT2Success );
        ASSERT_EQ( AddPeer().m_xResult, GT2Success );
        // What the joining itself sent is waited for and then thrown away, so that a test counts
        // only its own messages.
        Settle();
        Forget();
    }

    // Returns as soon as the host has answered, whether it took the peer or refused it; the caller
    // looks at m_xResult. The check inside is an EXPECT because ASSERT can't be used in a function
    // that returns a value.
    Test_Peer& AddPeer( const Bytes& aucRecord = JoinRecord(), uint32_t uIP = Mireo_NetAddress::LOOPBACK )
    {
        Test_Peer& xPeer = m_xPeers.emplace_back( 0, uIP );
        xPeer.Connect( Mireo_GameSpy_GT2::GetLocalPort(), aucRecord );
        EXPECT_TRUE( RunUntil( [&] { return xPeer.m_xResult.has_value(); } ) );
        return xPeer;
    }

    void ThinkPeers()
    {
        for ( Test_Peer& xPeer : m_xPeers )
            xPeer.Think();
    }

    bool RunUntil( const std::function<bool()>& fnDone )
    {
        return Test_RunUntil( [&] { ThinkPeers(), Mireo_Network::DispatchReceivedMessages(); }, fnDone );
    }

    static size_t CountAt( const Test_Peer& xPeer, uint16_t usMsgID )
    {
        // Test_Unpack looks into batches, so a message counts whether it came alone or in one.
        // m_axReceived holds what arrived before batches are opened.
        return std::ranges::count( Test_Unpack( xPeer ), usMsgID, []( const Test_Message& x ) { return x.m_xHeader.m_usMsgID; } );
    }

    // Until all reliable messages have arrived, both ways.
    void Settle()
    {
        // Reliable messages arrive in their order, so once an end is here, everything that its
        // peer sent before it is here too.
        for ( Test_Peer& xPeer : m_xPeers )
            xPeer.Send( Test_PackMessage( TEST_MSG_END, MIREO_DEST_SERVER, NOBODY ) );
        ASSERT_TRUE( RunUntil( [&] { return Test_Session::Count( TEST_MSG_END ) == m_xPeers.size(); } ) );
        // Taken out again, so that the next call counts from zero and the tests don't see them.
        std::erase_if( Test_Session::s_axDelivered,
                       []( const Test_Message& x ) { return x.m_xHeader.m_usMsgID == TEST_MSG_END; } );

        Test_Send( TEST_MSG_END, MIREO_DEST_REMOTE_CLIENTS );
        // Without this the end would wait for the next tick, and no frames run in here.
        Mireo_Network::FlushAllBuffers();
        // Any end will do, so a Forget belongs between two calls of Settle; an old end would stop
        // the second wait at once.
        for ( Test_Peer& xPeer : m_xPeers )
            ASSERT_TRUE( RunUntil( [&] { return CountAt( xPeer, TEST_MSG_END ) > 0; } ) );
    }

    // Leaves m_aaucDatagrams alone; a test that weighs the traffic clears that itself.
    void Forget()
    {
        Test_Session::s_axDelivered.clear();
        for ( Test_Peer& xPeer : m_xPeers )
            xPeer.m_axReceived.clear();
    }

    // Who got a note: those here in their order, then "machine:To".
    std::string TakeReceivers()
    {
        Settle();
        std::string xReceivers;
        for ( const Test_Message& xMessage : Test_Session::s_axDelivered )
            xReceivers += xMessage.m_xReceiver + " ";
        // Machines are numbered by their place in the list, which holds while the peers stand in
        // the order they joined and none has left.
        for ( int iMachine = 1; const Test_Peer& xPeer : m_xPeers )
        {
            for ( const Test_Message& xMessage : Test_Unpack( xPeer ) )
            {
                if ( xMessage.m_xHeader.m_usMsgID != TEST_MSG_END )
                    xReceivers += std::to_string( iMachine ) + ":" + std::to_string( xMessage.m_xHeader.m_uTo ) + " ";
            }
            ++iMachine;
        }
        Forget();
        return xReceivers;
    }

    // A list, because tests keep the references that AddPeer returns while further peers are
    // added.
    std::list<Test_Peer> m_xPeers;
    std::optional<Test_Player> m_xPlayer;
};
}

TEST_F( Host, EveryDestinationReachesWhomItNames )
{
    // For some destinations the sender decides who is reached: MIREO_DEST_PLAYER from 1002 goes to
    // machine 2, shown as "2:4 ", where 4 is the destination still written in the message.
    // MIREO_DEST_OTHER_CLIENTS leaves out the sender's own machine. 1003 is nobody, and a message
    // for him goes nowhere.
    struct Case
    {
        uint32_t m_uTo;
        uint32_t m_uFrom;
        const char* m_szReceivers;
    };
    // clang-format off
    const Case axCases[] = {
        { MIREO_DEST_SERVER,                 NOBODY, "server " },
        { MIREO_DEST_LOCAL_CLIENT,           NOBODY, "client " },
        { MIREO_DEST_PLAYER,                 1000,   "1000 " },
        { MIREO_DEST_PLAYER,                 1002,   "2:4 " },
        { MIREO_DEST_PLAYER,                 1003,   "" },
        { MIREO_DEST_LOCAL_PLAYER,           1000,   "1000 " },
        { MIREO_DEST_ALL_PLAYERS,            1000,   "1000 1:5 2:5 " },
        { MIREO_DEST_OTHER_PLAYERS,          1000,   "1:6 2:6 " },
        { MIREO_DEST_SERVER_AND_ALL_CLIENTS, NOBODY, "server client 1:1 2:1 " },
        { MIREO_DEST_ALL_CLIENTS,            1001,   "client 1:1 2:1 " },
        { MIREO_DEST_REMOTE_CLIENTS,         1001,   "1:1 2:1 " },
        { MIREO_DEST_OTHER_CLIENTS,          1000,   "1:1 2:1 " },
        { MIREO_DEST_OTHER_CLIENTS,          1002,   "client 1:1 " },
        { MIREO_DEST_PLAYERS_CLIENT,         1000,   "client " },
        { MIREO_DEST_PLAYERS_CLIENT,         1001,   "1:1 " },
        { MIREO_DEST_PLAYERS_CLIENT,         1003,   "" },
        { 200000,                            NOBODY, "" },
    };
    // clang-format on

    StartWithTwoPeers();
    for ( const Case& xCase : axCases )
    {
        Test_Send( TEST_MSG_NOTE, xCase.m_uTo, xCase.m_uFrom );
        EXPECT_EQ( TakeReceivers(), xCase.m_szReceivers ) << "To " << xCase.m_uTo << " From " << xCase.m_uFrom;
    }

    // Goes to both remote machines and is not delivered on the host.
    Test_Send( MIREO_MSG_DESTRUCT, MIREO_DEST_CLIENT_ENTITY, 200000 );
    EXPECT_EQ( TakeReceivers(), "1:2 2:2 " );
}

TEST_F( Host, MessagesLeaveInBatchesAndInTheirOrder )
{
    StartWithTwoPeers();
    const std::vector<size_t> auSizes = { 400, 480, 500, 1261, 1260, 0, 2030 };
    for ( const size_t uSize : auSizes )
        Test_Send( TEST_MSG_NOTE, MIREO_DEST_PLAYERS_CLIENT, 1001, Bytes( uSize, 5 ) );
    // Too long to be sent at all. It is reported and must leave no gap or trace among the seven
    // that arrive.
    Test_Send( TEST_MSG_NOTE, MIREO_DEST_PLAYERS_CLIENT, 1001, Bytes( 2045 ) );
    EXPECT_REPORT( "GT2 buffer not big enough" );
    Settle();

    std::vector<size_t> auArrived, auIDs;
    for ( const Test_Message& xMessage : Test_Unpack( m_xPeers.front() ) )
        auArrived.push_back( xMessage.m_aucData.size() );
    // The end of Settle, which was sent last and so has to be last here.
    auArrived.pop_back();
    EXPECT_EQ( auArrived, auSizes );

    Mireo_MessageHeader xHeader;
    // Now with the batches unopened. Three of the seven notes travel alone, so the two batches
    // hold the other four between them. 0 would mark something that is no message.
    for ( const Test_Peer::Received& xReceived : m_xPeers.front().m_axReceived )
        auIDs.push_back( Mireo_MessageHeader::Unpack( xReceived.m_aucBytes, xHeader ) ? xHeader.m_usMsgID : 0 );
    EXPECT_THAT( auIDs,
                 ElementsAre( MIREO_MSG_BATCH, TEST_MSG_NOTE, TEST_MSG_NOTE, MIREO_MSG_BATCH, TEST_MSG_NOTE, TEST_MSG_END ) );
}

TEST_F( Host, TheTickDropsItsRemainder )
{
    StartWithTwoPeers();
    Test_EntityWorld::RunFrames( 1 ); // the first frame of a session ticks
    // A frame lasts 62.5 ms at 16 a second. With ten ticks a second, a tick falls due after two
    // frames, at 125 ms. Were the 25 ms left over kept, they would add up to a sixth tick within
    // these 625 ms; dropped, they leave five.
    for ( int iFrame = 0; iFrame < 10; ++iFrame )
    {
        Test_Send( TEST_MSG_NOTE, MIREO_DEST_REMOTE_CLIENTS );
        Test_EntityWorld::RunFrames( 1, 16 );
    }
    Settle();
    EXPECT_EQ( m_xPeers.front().m_axReceived.size(), 5u + 1 ) << "a batch for every second frame, and the end";
}

TEST_F( Host, RefusesWithTheReason )
{
    Bytes aucTooLong = JoinRecord( 1, "sesame" );
    // A good record with extra bytes behind it: more than was asked for is refused too.
    aucTooLong.resize( 12 );
    // The order counts. The one good record takes the last free place, so the empty record,
    // refused for its version before, is told at the end that the server is full: room is checked
    // before the record is read.
    const std::pair<Bytes, uint32_t> axCases[] = {
        { aucTooLong, MIREO_TERMINATION_WRONG_VERSION },
        { {}, MIREO_TERMINATION_WRONG_VERSION },
        { JoinRecord( 1, "sesame", 2 ), MIREO_TERMINATION_WRONG_VERSION },
        { JoinRecord( 0, "sesame" ), MIREO_TERMINATION_WRONG_VERSION },
        { JoinRecord( 2, "sesame" ), MIREO_TERMINATION_WRONG_VERSION },
        { JoinRecord( 17, "sesame" ), MIREO_TERMINATION_SERVER_FULL },
        { JoinRecord( 1 ), MIREO_TERMINATION_WRONG_PASSWORD },
        { JoinRecord( 1, "barley" ), MIREO_TERMINATION_WRONG_PASSWORD },
        { JoinRecord( 1, "sesame" ), MIREO_TERMINATION_NONE },
        { {}, MIREO_TERMINATION_SERVER_FULL },
    };

    Test_Session::Host( 16, 2, 2 );
    Mireo_GameSpy_GT2::SetPassword( "sesame" );
    for ( const auto& [aucRecord, uReason] : axCases )
    {
        const Test_Peer& xPeer = AddPeer( aucRecord );
        // The number of peers tells which case failed, as each case adds one.
        EXPECT_EQ( xPeer.m_xResult, uReason != MIREO_TERMINATION_NONE ? GT2Rejected : GT2Success ) << m_xPeers.size();
        EXPECT_EQ( xPeer.m_uReply, uReason ) << m_xPeers.size();
    }
    // The host keeps 1000 and 1001, so the first player from outside is 1002. He is also the only
    // one, so the refused peers have left no player behind.
    EXPECT_EQ( Mireo_Network::GetPlayerGuid( 0 ), 1002u ) << "two GUIDs are kept for the host's own players";
    EXPECT_EQ( Mireo_Network::GetNumberOfPlayers(), 1u );
}

TEST_F( Host, FriendsBehindOneRouterFillAMatch )
{
    Test_Session::Host( 8, 8 );
    // Seven machines from one address, which with the host make eight. Sharing an address must not
    // count against them.
    for ( int iMachine = 1; iMachine < 8; ++iMachine )
        EXPECT_EQ( AddPeer().m_xResult, GT2Success );
    EXPECT_EQ( AddPeer().m_uReply, MIREO_TERMINATION_SERVER_FULL );
}

TEST_F( Host, WhoComesBackAfterACrashFindsHisPlaceInAFullMatch )
{
    Test_Session::Host( 2, 2 );
    // Not in m_xPeers, so that it falls silent once it has joined: ThinkPeers does not reach it,
    // and it neither answers nor says goodbye.
    Test_Peer xCrashed( 0, Mireo_NetAddress::LOOPBACK );
    xCrashed.Connect( Mireo_GameSpy_GT2::GetLocalPort(), JoinRecord() );
    ASSERT_TRUE( RunUntil( [&] {
        xCrashed.Think();
        return xCrashed.m_xResult.has_value();
    } ) );
    EXPECT_EQ( AddPeer().m_uReply, MIREO_TERMINATION_SERVER_FULL ) << "he may still be there";

    // 15 seconds, at two frames a second. The silent machine still holds its place against a
    // stranger from the next address, but yields it to one who comes from its own.
    Test_EntityWorld::RunFrames( 30, 2 );
    EXPECT_EQ( AddPeer( JoinRecord(), Mireo_NetAddress::LOOPBACK + 1 ).m_uReply, MIREO_TERMINATION_SERVER_FULL );
    EXPECT_EQ( AddPeer().m_xResult, GT2Success );
}

TEST_F( Host, GuessingThePasswordIsSlow )
{
    Test_Session::Host();
    Mireo_GameSpy_GT2::SetPassword( "sesame" );
    // Five different wrong words, as the repeated one counts once. After them even the right
    // password is refused, until the 60 seconds below have passed.
    for ( const char* szGuess : { "barley", "barley", "rye", "oats", "wheat", "millet" } ) // the first comes twice on a long line
        AddPeer( JoinRecord( 1, szGuess ) );
    EXPECT_EQ( AddPeer( JoinRecord( 1, "sesame" ) ).m_uReply, MIREO_TERMINATION_TOO_MANY_PASSWORDS );

    Test_EntityWorld::RunFrames( 60, 1 );
    EXPECT_EQ( AddPeer( JoinRecord( 1, "sesame" ) ).m_xResult, GT2Success );
}

TEST_F( Host, TakesFromAClientOnlyWhatHeMaySay )
{
    StartWithTwoPeers();
    // The one time that a client may say this. The same message comes again among the cases, and
    // is refused there.
    m_xPeers.back().Send( Test_PackMessage( MIREO_MSG_PLAYER_CREATED, MIREO_DEST_SERVER, NOBODY, Test_Pack( 1002u ) ) );
    ASSERT_EQ( TakeReceivers(), "server " );

    const Bytes aucChat = Test_Pack( Mireo_Message_Chat{ 1002, u"hello" } );
    Bytes aucCut = Test_PackMessage( TEST_MSG_NOTE, MIREO_DEST_SERVER, NOBODY, aucChat ), aucLonger = aucCut;
    // One byte less and one byte more than the header speaks of: the length has to match exactly.
    aucCut.pop_back();
    aucLonger.push_back( 0 );
    const std::pair<const char*, Bytes> axCases[] = {
        { "cut short", aucCut },
        { "too long", aucLonger },
        { "a batch cut short", Batch( { Note(), aucCut } ) },
        { "an empty batch", Batch( {} ) },
        { "batches too deep", Batch( { Batch( { Batch( { Batch( { Batch( { Note() } ) } ) } ) } ) } ) },
        { "more than his share at once", Batch( std::vector( 251, Note() ) ) },
        { "no time", Test_PackMessage( TEST_MSG_NOTE, MIREO_DEST_SERVER, NOBODY, {}, NAN ) },
        { "as the server", Note( MIREO_FROM_SERVER ) },
        { "as another player", Note( 1001 ) },
        { "as the host's player, in a batch", Batch( { Note( 1000 ) } ) },
        { "to all clients", Test_PackMessage( TEST_MSG_NOTE, MIREO_DEST_ALL_CLIENTS, NOBODY ) },
        { "to the host's client", Test_PackMessage( TEST_MSG_NOTE, MIREO_DEST_LOCAL_CLIENT, NOBODY ) },
        { "to another player's machine", Test_PackMessage( TEST_MSG_NOTE, MIREO_DEST_PLAYER, 1001 ) },
        { "to another player's entity", Test_PackMessage( TEST_MSG_NOTE, 1001, NOBODY ) },
        { "a destruct", Test_PackMessage( MIREO_MSG_DESTRUCT, 200000, NOBODY ) },
        { "created twice", Test_PackMessage( MIREO_MSG_PLAYER_CREATED, MIREO_DEST_SERVER, NOBODY, Test_Pack( 1002u ) ) },
        { "another created", Test_PackMessage( MIREO_MSG_PLAYER_CREATED, MIREO_DEST_SERVER, NOBODY, Test_Pack( 1001u ) ) },
        { "another left", Test_PackMessage( MIREO_MSG_PLAYER_LEFT, MIREO_DEST_SERVER, NOBODY, Test_Pack( 1001u ) ) },
        { "nobody left", Test_PackMessage( MIREO_MSG_PLAYER_LEFT, MIREO_DEST_SERVER, NOBODY ) },
        { "short chat", Test_PackMessage( MIREO_MSG_CHAT_ALL, MIREO_DEST_SERVER, 1002, Bytes( 20 ) ) },
        { "nameless chat", Test_PackMessage( MIREO_MSG_CHAT_ALL, MIREO_DEST_SERVER, NOBODY, aucChat ) },
    };
    for ( const auto& [szName, aucMessage] : axCases )
    {
        m_xPeers.back().Send( aucMessage );
        // Nobody here or on the other machines may get it. TakeReceivers waits for a later message
        // from the same peer, so it also shows that the connection goes on.
        EXPECT_EQ( TakeReceivers(), "" ) << szName;
        EXPECT_THAT( Test_TakeReports(), testing::Not( testing::IsEmpty() ) ) << szName;
    }

    const Bytes aucLeft = Test_Pack( Mireo_Message_PlayerLeft{ 1002 } );
    // The same client with what he may say: in his own name or as a client, and in nested batches.
    // The farewell stands last, since he is no longer a player after it.
    m_xPeers.back().Send( Batch( { Note( 1002 ), Batch( { Note( MIREO_FROM_CLIENT ) } ),
                                   Test_PackMessage( MIREO_MSG_REQUEST_CLIENTCREATE, 1001, NOBODY ),
                                   Test_PackMessage( MIREO_MSG_PLAYER_LEFT, MIREO_DEST_SERVER, NOBODY, aucLeft, 2.5f ) } ) );
    Settle();
    // Four messages went in and three are recorded here. The last is the farewell, which keeps the
    // sent time of its own header and is as reliable as the batch that carried it.
    ASSERT_EQ( Test_Session::s_axDelivered.size(), 3u );
    EXPECT_EQ( Test_Session::s_axDelivered[0].m_xHeader.m_uFrom, 1002u );
    EXPECT_EQ( Test_Session::s_axDelivered[2].m_xHeader.m_fSentTime, 2.5f );
    EXPECT_TRUE( Test_Session::s_axDelivered[2].m_bReliable );
}

TEST_F( Host, ChatIsSignedCleanedAndRationed )
{
    StartWithTwoPeers();
    // The literal is split because \x takes as many hex digits as follow, and the b would be read
    // as one more. The text names 1000 as its sender although 1002 sends it.
    Bytes aucChat = Test_Pack( Mireo_Message_Chat{ 1000, u"a\n\xE801\x202E\x200B"
                                                         u"b" } );
    // The sender takes 4 bytes and the six characters 12, so the filling starts at 16. Each pair
    // of these bytes reads as the character 0x7878.
    std::fill( aucChat.begin() + 16, aucChat.end(), 'x' ); // no terminator
    const Bytes aucMessage = Test_PackMessage( MIREO_MSG_CHAT_ALL, MIREO_DEST_SERVER, 1002, aucChat );
    // Twice at once: the second is over the ration and is reported, while the first goes out.
    m_xPeers.back().Send( aucMessage );
    m_xPeers.back().Send( aucMessage );
    Settle();
    EXPECT_REPORT( "refused" );

    ASSERT_EQ( CountAt( m_xPeers.front(), MIREO_MSG_CHAT_ALL ), 1u );
    const Test_Message xRelayed = Test_Unpack( m_xPeers.front() ).front();
    Mireo_Message_Chat xChat;
    ASSERT_TRUE( xRelayed.Get().Read( xChat ) );
    // The host puts the real sender in place of the 1000 that the client wrote.
    EXPECT_EQ( xChat.m_uSender, 1002u );
    // The line break and the three characters after it are gone, and the last character has made
    // room for the terminator: 2 + 249 shown, 4 removed and 1 for the end make 256.
    EXPECT_TRUE( xChat.m_wszText == u"ab" + std::u16string( 249, u'\x7878' ) );
    EXPECT_EQ( xRelayed.m_aucData.back(), 0 );

    Forget();
    // One second, at five frames a second, after which the same player may speak again.
    Test_EntityWorld::RunFrames( 5, 5 );
    m_xPeers.back().Send( aucMessage );
    EXPECT_EQ( TakeReceivers(), "1000 1:5 2:5 " );
}

TEST_F( Host, NoReliableMessageIsLostWhileNobodyDispatches )
{
    StartWithTwoPeers();
    // 2000 notes, twice what the pool of 1000 can hold.
    for ( int iBatch = 0; iBatch < 20; ++iBatch )
        m_xPeers.front().Send( Batch( std::vector( 100, Note() ) ) );
    ASSERT_TRUE( Test_RunUntil( [&] { ThinkPeers(), Mireo_GameSpy_GT2::Think(); },
                                [] { return Mireo_Network::GetNumFreeMessages() <= 800; } ) );
    // The host stops taking from this machine at 250 messages. The rest are not dropped but wait,
    // and come in as Settle dispatches.
    EXPECT_GE( Mireo_Network::GetNumFreeMessages(), 750u );

    Settle();
    EXPECT_EQ( Test_Session::Count( TEST_MSG_NOTE ), 2000u );
}

TEST_F( Host, ARemovedMachineLeavesNothingForTheNext )
{
    StartWithTwoPeers();
    Test_Peer& xKicked = m_xPeers.front();
    xKicked.Send( Note( 1001 ) );
    // Only the transport thinks here, without dispatch, so the note lies in the queue when its
    // sender is removed.
    ASSERT_TRUE( Test_RunUntil( [&] { ThinkPeers(), Mireo_GameSpy_GT2::Think(); },
                                [] { return Mireo_Network::GetNumFreeMessages() < 1000; } ) );

    EXPECT_FALSE( Mireo_Network::RemovePlayer( 1000, 100 ) );
    EXPECT_REPORT( "can't kick human from server" );
    EXPECT_TRUE( Mireo_Network::RemovePlayer( 1001, 100 ) );
    Mireo_Network::RemoveMachine( 1 );
    ASSERT_TRUE( RunUntil( [&] { return xKicked.m_xClosed.has_value(); } ) );
    // The kicked player hears why before his connection closes: the first message that he gets
    // carries the reason, 100.
    EXPECT_EQ( Test_Unpack( xKicked ).at( 0 ).m_aucData, Test_Pack( Mireo_Message_PlayerLeft{ 1001, 100 } ) );
    EXPECT_EQ( Test_Session::Count( TEST_MSG_NOTE ), 0u ) << "a word from a player who has left";
    // 1002 has moved up behind the host's player, as the list of players has no gaps.
    EXPECT_EQ( Mireo_Network::GetPlayerGuid( 1 ), 1002u );

    // xKicked refers to the peer destroyed here and must not be used any more.
    m_xPeers.pop_front();
    const Test_Peer& xNext = AddPeer();
    Settle();
    // The number of the machine is given out again, but the GUID is not: the next player is 1003,
    // not 1001.
    EXPECT_EQ( Mireo_Network::FindMachineOfPlayer( 1003 ), 1 );
    // His GUID and the end of Settle, so nothing meant for the player before him reaches him.
    EXPECT_EQ( Test_Unpack( xNext ).size(), 2u );
    EXPECT_EQ( Test_Unpack( xNext )[0].m_aucData, Test_Pack( 1003u ) );
}

TEST_F( Host, ABrokenSocketEndsTheSessionAndItsPlayersLeave )
{
    StartWithTwoPeers();
    BreakSocket();
    Test_EntityWorld::RunFrames( 12 );
    EXPECT_REPORT( "fatal error on network socket" );
    EXPECT_EQ( Mireo_Network::GetTerminationReason(), MIREO_TERMINATION_TRANSPORT_FAILURE );
    EXPECT_EQ( Mireo_GameSpy_GT2::GetErrorKind(), MIREO_TRANSPORT_SOCKET_ERROR );
    EXPECT_EQ( Mireo_Network::GetNumberOfMachines(), 1u );
    // Nobody can say goodbye over a broken socket, so the host itself lets the two remote players
    // leave.
    EXPECT_EQ( Test_Session::Count( MIREO_MSG_PLAYER_LEFT ), 2u );

    m_xPlayer.reset();
    // Ended here rather than in TearDown, as ending without a socket makes a report that has to be
    // expected.
    Test_Session::End();
    EXPECT_REPORT( "no socket" );
}

TEST_F( Host, WhosePortIsTakenGetsOneThatBrowsersAsk )
{
    Mireo_UdpSocket xOther;
    // Holds a port that the system chose, so that the one asked for below is surely taken.
    ASSERT_TRUE( xOther.Open( {} ) );
    Mireo_GameSpy_GT2::SetPort( xOther.GetPort() );
    ASSERT_TRUE( Mireo_GameSpy_GT2::CreateSocket() );
    EXPECT_GE( Mireo_GameSpy_GT2::GetLocalPort(), Mireo_GameSpy_GT2::DEFAULT_PORT );
    EXPECT_LE( Mireo_GameSpy_GT2::GetLocalPort(), Mireo_GameSpy_GT2::LAST_LAN_PORT );
    Mireo_GameSpy_GT2::Shutdown();
}

TEST_F( Host, APingIsTheMeanOfTheLastFour )
{
    Test_Session::Host();
    Test_Peer& xPeer = AddPeer();
    // The frame before the answer is read sets the ping: 40, 100, 200, 40 and 200 ms. Divided by
    // four from the start, the first gives 10, then 140 / 4 = 35, 340 / 4 = 85 and 380 / 4 = 95.
    // The fifth pushes out the first: 540 / 4 = 135.
    for ( const auto& [iPerSecond, uMean] : { std::pair{ 25, 10u }, { 10, 35u }, { 5, 85u }, { 25, 95u }, { 5, 135u } } )
    {
        const uint32_t uBefore = Mireo_Network::GetPlayerPing( 1001 );
        Test_EntityWorld::RunFrames( 1, 1000 );
        Test_EntityWorld::RunFrames( 2, 1 ); // pings in the last of these
        Test_EntityWorld::RunFrames( 1, iPerSecond );
        // Waits for a change, so no two means in a row may be equal.
        ASSERT_TRUE( RunUntil( [&] { return Mireo_Network::GetPlayerPing( 1001 ) != uBefore; } ) );
        EXPECT_EQ( Mireo_Network::GetPlayerPing( 1001 ), uMean );
    }
    EXPECT_FALSE( xPeer.m_xClosed );
    EXPECT_GT( Mireo_Network::GetBandwidth().m_uSent, 0u );
}

TEST_F( Host, SurvivesDamagedBatches )
{
    StartWithTwoPeers();
    // A private line from 1001 to the host's player, packed whole so that damage can fall on any
    // of its fields.
    const Bytes aucChat = Test_Pack( Mireo_Message_PrivateChat{ { 1001, u"hello" }, 1000 } );
    const Bytes aucSound =
        Batch( { Note( 1001 ), Batch( { Note(), Test_PackMessage( TEST_MSG_NOTE, 200000, NOBODY, Bytes( 9 ) ) } ),
                 Test_PackMessage( MIREO_MSG_PLAYER_CREATED, MIREO_DEST_SERVER, NOBODY, Test_Pack( 1001u ) ),
                 Test_PackMessage( MIREO_MSG_CHAT_PRIVATE, MIREO_DEST_SERVER, 1001, aucChat ) } );
    Test_Fuzz( aucSound, 4000, []( std::span<const uint8_t> aucBytes ) {
        Mireo_MessageHeader xHeader;
        // Past the socket and straight into the queue, as if it had come reliably from machine 1.
        if ( const uint8_t* const pucData = Mireo_MessageHeader::Unpack( aucBytes, xHeader ) )
            Mireo_Network::QueueReceivedHeader( xHeader, pucData, true, 1 );
        Mireo_Network::DispatchReceivedMessages();
        Test_Session::s_axDelivered.clear();
    } );
    // Two peers and the host's player: the sound batch lets nobody leave, and its damaged copies
    // must not either.
    EXPECT_EQ( Mireo_Network::GetNumberOfPlayers(), 3u );
}

TEST_F( Host, AFrameOfPlayAllocatesNothing )
{
    StartWithTwoPeers();
    const Bytes aucData( 700 );
    const Bytes aucBatch =
        Batch( { Test_PackMessage( TEST_MSG_NOTE, 1001, 1001, aucData ), Test_PackMessage( TEST_MSG_NOTE, 1001, 1001 ) } );
    uint64_t uAllocations = 0;
    for ( int iFrame = 0; iFrame < 120; ++iFrame )
    {
        m_xPeers.front().Send( aucBatch );
        Settle(); // so that no queue has to grow on a slow machine
        Forget();
        // A second batch is on its way before the count begins, so that the frame has something to
        // receive as well as to send.
        m_xPeers.front().Send( aucBatch );
        ThinkPeers();

        const uint64_t uBefore = Test_CountAllocations();
        Test_Send( TEST_MSG_NOTE, MIREO_DEST_REMOTE_CLIENTS, NOBODY, aucData );
        Test_EntityWorld::RunFrames( 1 );
        // The first 60 frames are not counted, as buffers may still grow to their size in them.
        uAllocations += iFrame >= 60 ? Test_CountAllocations() - uBefore : 0;
    }
    EXPECT_EQ( uAllocations, 0u );
}

TEST_F( Host, FourMovingAndTwentyRestingObjectsCostAPlayerUnderTwoKilobytesASecond )
{
    constexpr int SECONDS = 10; // two heartbeats
    // 20 bytes of IPv4 header and 8 of UDP, which the line carries for each datagram but
    // m_aaucDatagrams does not hold.
    constexpr size_t IP_AND_UDP_BYTES = 28;
    StartWithTwoPeers();
    const Test_Barrels xBarrels;
    std::vector<Test_ServerBarrel*> apxMovers;
    for ( int iBarrel = 0; iBarrel < 24; ++iBarrel )
    {
        auto* pxBarrel = new Test_ServerBarrel;
        // Numbers 0, 6, 12 and 18 move, and the other twenty rest.
        if ( iBarrel % 6 == 0 )
            apxMovers.push_back( pxBarrel );
        Test_EntityWorld::RunFrames( 1 );
    }

    // They run round a square, and turn every two seconds. The first half lets the queues grow to their size.
    uint64_t uAllocations = 0;
    for ( int iFrame = -SECONDS * 60; iFrame < SECONDS * 60; ++iFrame )
    {
        // The first ten seconds end here, and the counting starts anew for the ten that are
        // judged.
        if ( iFrame == 0 )
            Forget(), m_xPeers.front().m_aaucDatagrams.clear(), uAllocations = 0;
        for ( Test_ServerBarrel* pxMover : apxMovers )
        {
            // A whole-number division, so the heading stays for 120 frames and then jumps by a
            // right angle.
            pxMover->GetDynamicObject()->SetOrientationFromEuler( { 0.0f, Mireo_Maths::Deg90 * ( iFrame / 120 ), 0.0f } );
            pxMover->m_xVelocity = pxMover->GetOrientation() * Mireo_Vector_3{ 0, 0, 4 };
        }
        // Only the host's frame is counted; what the peers allocate while they think is not its
        // cost.
        const uint64_t uBefore = Test_CountAllocations();
        Test_EntityWorld::RunFrames( 1 );
        uAllocations += Test_CountAllocations() - uBefore;
        ThinkPeers();
    }
    Settle();

    size_t uBytes = 0;
    // By datagram and not by message, so acknowledgements and whatever else the transport sends
    // are paid for too.
    for ( const Bytes& aucDatagram : m_xPeers.front().m_aaucDatagrams )
        uBytes += aucDatagram.size() + IP_AND_UDP_BYTES;
    RecordProperty( "bytes_a_second", static_cast<int>( uBytes / SECONDS ) );
    EXPECT_LT( uBytes / SECONDS, 2048u );
    // Ten packages a second, so the low traffic is not bought by sending updates less often.
    EXPECT_EQ( CountAt( m_xPeers.front(), MIREO_MSG_UPDATE_PACKAGE ), SECONDS * 10u );
    EXPECT_EQ( uAllocations, 0u );
}
