/*
 * Runs real UDP sockets against each other within one thread, where nothing happens until a peer's
 * Think is called. The fixture connects a client to a listening server before each test, and
 * RunUntil lets both think in turn until a condition holds. Timeouts are reached by moving
 * m_uClock by hand, and a lossy line is played by making a peer deaf. A deaf peer still records
 * the datagrams that reach it, so tests can wait until a goodbye has come and been lost. A last
 * test looks up addresses without a connection.
 */
#include "Support/Test_Support.h"
#include "Test_Peer.h"

#include <thread>

namespace
{
constexpr uint8_t s_aucWord[] = { 1, 2, 3 };

class NetSocket : public testing::Test
{
protected:
    void SetUp() override
    {
        m_xServer.m_xSocket.Listen( true );
        m_xClient.Connect( m_xServer.GetAddress().m_usPort, s_aucWord );
        // A failure here skips the test body, so the tests can rely on an open connection.
        ASSERT_TRUE( RunUntil( [&] { return m_xClient.m_xResult == GT2Success; } ) );
    }

    bool RunUntil( const std::function<bool()>& fnDone )
    {
        return Test_RunUntil( [&] { m_xServer.Think(), m_xClient.Think(); }, fnDone );
    }

    // Clears what the server has received, so that only a new message can end the wait. Check
    // earlier messages before calling this.
    void ExpectStillConnected()
    {
        m_xServer.m_axReceived.clear();
        m_xClient.Send( s_aucWord );
        EXPECT_TRUE( RunUntil( [&] { return !m_xServer.m_axReceived.empty(); } ) );
        EXPECT_FALSE( m_xServer.m_xClosed || m_xClient.m_xClosed );
    }

    Test_Peer m_xServer;
    Test_Peer m_xClient;
};
}

TEST_F( NetSocket, WhatWasSentBeforeClosingStillArrives )
{
    constexpr size_t uMESSAGES = 200; // more than are ever under way at once
    // Sends from another thread than the one that thinks. It is joined at once, so all 200
    // messages are queued before the connection is closed.
    std::thread( [&] {
        for ( size_t uMessage = 0; uMessage < uMESSAGES; ++uMessage )
            m_xClient.Send( s_aucWord );
    } ).join();
    m_xClient.m_xSocket.Close( m_xClient.m_uConnection );

    ASSERT_TRUE( RunUntil( [&] { return m_xServer.m_xClosed == GT2RemoteClose; } ) );
    EXPECT_EQ( m_xServer.m_axReceived.size(), uMESSAGES );
    // Whoever closes the connection himself is not told of it.
    EXPECT_FALSE( m_xClient.m_xClosed );
}

// Else the others would see him stand there until they miss him.
TEST_F( NetSocket, WhoLeavesSaysSoUntilHeIsHeard )
{
    // CloseAll is called again and again until it returns true, and the clock has to advance
    // between calls for the goodbye to be repeated.
    const auto fnLeave = [&] {
        m_xClient.m_uClock += 10;
        return m_xClient.m_xSocket.CloseAll();
    };
    m_xServer.m_bDeaf = true; // a bad line loses several datagrams in a row
    EXPECT_TRUE( RunUntil( [&] { return fnLeave() || m_xClient.m_uClock >= 200; } ) );
    EXPECT_FALSE( m_xServer.m_xClosed );
    m_xServer.m_bDeaf = false;
    EXPECT_TRUE( RunUntil( fnLeave ) );
    EXPECT_EQ( m_xServer.m_xClosed, GT2RemoteClose );
    EXPECT_LT( m_xClient.m_uClock, 400u ); // he has heard the answer, and waits no longer
}

TEST_F( NetSocket, APeerWhoNeverAnswersIsGivenUp )
{
    Test_Peer xHopeful;
    xHopeful.Connect( m_xClient.GetAddress().m_usPort, s_aucWord ); // not listening
    const auto fnWait = [&]( int iSeconds ) {
        for ( int iSecond = 0; iSecond < iSeconds; ++iSecond )
        {
            // The time passes in steps of a second, because one large jump would count as a stall
            // of our own and not as the peer's silence.
            xHopeful.m_uClock = m_xServer.m_uClock += 1000;
            xHopeful.Think();
            m_xServer.Think();
        }
    };

    // A client who has said something gets the long patience of 60 seconds. Without this message
    // he would lose his place after 5.
    m_xClient.Send( s_aucWord );
    ASSERT_TRUE( RunUntil( [&] { return !m_xServer.m_axReceived.empty(); } ) );
    // The attempt to connect fails at second 15, and the silent connection at 14 + 1 + 44 + 1 =
    // 60.
    fnWait( 14 );
    EXPECT_FALSE( xHopeful.m_xResult );
    fnWait( 1 );
    EXPECT_EQ( xHopeful.m_xResult, GT2TimedOut );
    fnWait( 44 );
    EXPECT_FALSE( m_xServer.m_xClosed );
    fnWait( 1 );
    EXPECT_EQ( m_xServer.m_xClosed, GT2CommunicationError );
}

// Else he would keep it from others with a handful of datagrams.
TEST_F( NetSocket, WhoIsLetInAndSaysNothingSoonLosesHisPlace )
{
    m_xClient.m_xSocket.Shutdown(); // deaf and dumb, as a forged client is; his goodbye is lost
    m_xServer.m_bDeaf = true;
    // Takes in the goodbye while deaf, so that it is gone when the server hears again.
    m_xServer.Think();
    m_xServer.m_bDeaf = false;
    for ( int iSecond = 1; iSecond <= 5; ++iSecond )
    {
        EXPECT_FALSE( m_xServer.m_xClosed );
        m_xServer.m_uClock += 1000;
        m_xServer.Think();
    }
    EXPECT_EQ( m_xServer.m_xClosed, GT2CommunicationError );
}

TEST_F( NetSocket, OurOwnStallIsNotHeldAgainstThePeer )
{
    // Ten minutes in a single step, far beyond the 60 seconds after which a silent peer is given
    // up.
    m_xServer.m_uClock += 600000;
    ExpectStillConnected();
}

TEST_F( NetSocket, TooMuchThatIsNotAcknowledgedEndsTheConnection )
{
    const std::vector<uint8_t> aucLongest( Mireo_NetSocket::MAX_MESSAGE_SIZE );
    // The client does not think in between, so nothing is acknowledged and all of it stays in the
    // server's queue.
    for ( int iMessage = 0; iMessage < 129; ++iMessage )
        m_xServer.Send( aucLongest );
    m_xServer.Think();
    EXPECT_EQ( m_xServer.m_xClosed, GT2NotEnoughMemory );
}

TEST_F( NetSocket, RepeatedHandshakesAndStrangersChangeNothing )
{
    m_xClient.Send( s_aucWord );
    ASSERT_TRUE( RunUntil( [&] { return !m_xServer.m_axReceived.empty(); } ) );
    // A copy, since the server goes on recording while the loop below replays these datagrams.
    const auto aaucHeard = m_xServer.m_aaucDatagrams; // hello, connect and data
    ASSERT_GE( aaucHeard.size(), 3u );

    Test_Peer xStranger;
    for ( const std::vector<uint8_t>& aucDatagram : aaucHeard )
    {
        // First the client's genuine datagram once more from his own address, then damaged forms
        // of it from a stranger's. Neither may deliver the message again or count as a new
        // attempt.
        m_xClient.m_xSocket.SendRaw( m_xServer.GetAddress(), aucDatagram );
        Test_Fuzz( aucDatagram, 500, [&]( std::span<const uint8_t> aucDamaged ) {
            xStranger.m_xSocket.SendRaw( m_xServer.GetAddress(), aucDamaged );
            m_xServer.Think();
        } );
    }
    EXPECT_EQ( m_xServer.m_axReceived.size(), 1u );
    EXPECT_EQ( m_xServer.m_iAttempts, 1 );
    ExpectStillConnected();
}

TEST_F( NetSocket, GreetingsFromManyPortsKeepNobodyOut )
{
    // The first datagram that the server ever got is the client's greeting. Sent from 500 ports,
    // it looks like 500 newcomers.
    const std::vector<uint8_t> aucHello = m_xServer.m_aaucDatagrams.front();
    std::vector<Mireo_UdpSocket> axPests( 500 );
    for ( Mireo_UdpSocket& xPest : axPests )
        ASSERT_TRUE( xPest.Open( { Mireo_NetAddress::LOOPBACK, 0 } ) );
    Test_Peer xGuest;
    xGuest.Connect( m_xServer.GetAddress().m_usPort, s_aucWord );
    const auto fnPester = [&] { // between any two words of the guest
        m_xServer.Think();
        for ( const Mireo_UdpSocket& xPest : axPests )
        {
            xPest.Send( m_xServer.GetAddress(), aucHello );
            m_xServer.Think();
        }
        xGuest.Think();
    };
    EXPECT_TRUE( Test_RunUntil( fnPester, [&] { return xGuest.m_xResult == GT2Success; } ) );
}

TEST_F( NetSocket, AConnectionThatTheOtherEndHasForgottenIsClosed )
{
    // The server is started anew on its port, and its goodbye is lost.
    const uint16_t usPort = m_xServer.GetAddress().m_usPort;
    // Deaf before the server shuts down, so the goodbye is recorded but not acted on, and the
    // client still believes in his connection.
    m_xClient.m_bDeaf = true;
    m_xClient.m_aaucDatagrams.clear();
    m_xServer.m_xSocket.Shutdown();
    Test_Peer xNewServer( usPort );
    ASSERT_TRUE( RunUntil( [&] { return m_xClient.m_aaucDatagrams.size() >= 3; } ) );
    ASSERT_FALSE( m_xClient.m_xClosed );

    m_xClient.m_bDeaf = false;
    // The new server knows no such connection, and the client must learn this from its answer
    // instead of waiting for a timeout.
    m_xClient.Send( s_aucWord );
    EXPECT_TRUE(
        Test_RunUntil( [&] { m_xClient.Think(), xNewServer.Think(); }, [&] { return m_xClient.m_xClosed == GT2RemoteClose; } ) );
}

TEST_F( NetSocket, AClientWhoComesAgainFromHisAddressReplacesHisOldSelf )
{
    const uint16_t usPort = m_xClient.GetAddress().m_usPort;
    // The server misses the old client's goodbye and still holds his connection when the new one
    // greets it from the same port.
    m_xServer.m_bDeaf = true;
    m_xServer.m_aaucDatagrams.clear();
    m_xClient.m_xSocket.Shutdown();
    Test_Peer xNewClient( usPort );
    ASSERT_TRUE( RunUntil( [&] { return m_xServer.m_aaucDatagrams.size() >= 3; } ) );

    m_xServer.m_bDeaf = false;
    xNewClient.Connect( m_xServer.GetAddress().m_usPort, s_aucWord );
    ASSERT_TRUE(
        Test_RunUntil( [&] { m_xServer.Think(), xNewClient.Think(); }, [&] { return xNewClient.m_xResult.has_value(); } ) );
    EXPECT_EQ( xNewClient.m_xResult, GT2Success );
    // This is the old connection, which has to end so that the new one can take its address.
    EXPECT_EQ( m_xServer.m_xClosed, GT2RemoteClose );
}

TEST( NetLookup, FindsNumbersAtOnceAndNamesLater )
{
    const Mireo_NetLookup xNumbers( "10.1.2.3:3658" );
    EXPECT_TRUE( xNumbers.IsDone() );
    EXPECT_EQ( xNumbers.GetAddress().ToText(), "10.1.2.3:3658" );

    const Mireo_NetLookup xName( "localhost:7" );
    // The step is empty because the lookup goes on by itself. The address is read only once IsDone
    // says so.
    ASSERT_TRUE( Test_RunUntil( [] {}, [&] { return xName.IsDone(); } ) );
    EXPECT_EQ( xName.GetAddress().ToText(), "127.0.0.1:7" );
}
