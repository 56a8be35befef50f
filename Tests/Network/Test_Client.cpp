// This program as a client, and a peer who plays the server.

#include "Core/Mireo_Timers.h"
#include "Network/Mireo_MessageRecords.h"
#include "Support/Test_Support.h"
#include "Test_Session.h"

namespace
{
class Client : public testing::Test
{
protected:
    void SetUp() override
    {
        // The peer has to listen first, since Join needs its port.
        m_xServer.m_xSocket.Listen( true );
        Test_Session::Join( m_xServer.GetAddress().m_usPort );
    }
    void TearDown() override { Test_Session::End(); }

    bool RunUntil( const std::function<bool()>& fnDone )
    {
        // Both ends live in this process: the peer gets its turn, then the program hands out what
        // has arrived.
        return Test_RunUntil( [&] { m_xServer.Think(), Mireo_Network::DispatchReceivedMessages(); }, fnDone );
    }

    void Start()
    {
        ASSERT_TRUE( RunUntil( Mireo_Network::IsConnected ) );
        // The GUID is delivered before the wait below, as the peer gets no turn while
        // WaitForClientGuids runs. 50 is the sent time, which becomes the client's network time.
        Deliver( Test_PackMessage( MIREO_MSG_PLAYER_GUID, MIREO_DEST_LOCAL_CLIENT, MIREO_GUID_UNREGISTERED, Test_Pack( 1004u ),
                                   50.0f ) );
        ASSERT_TRUE( Mireo_Network::WaitForClientGuids() );
    }

    // Within one frame. The end travels in the same datagram, so not even an unreliable message can fall behind it.
    void Deliver( const std::vector<uint8_t>& aucMessage, bool bReliable = true )
    {
        m_xServer.Send( aucMessage, bReliable );
        // Counted before the end is sent, so that an end from an earlier call can't stop the wait.
        // Once the new one is in, a note that was not counted has been dropped, and a test may
        // rely on its absence.
        const size_t uEnds = Test_Session::Count( TEST_MSG_END );
        m_xServer.Send( Test_PackMessage( TEST_MSG_END, MIREO_DEST_LOCAL_CLIENT, MIREO_GUID_UNREGISTERED ) );
        ASSERT_TRUE( RunUntil( [&] { return Test_Session::Count( TEST_MSG_END ) > uEnds; } ) );
    }

    Test_Peer m_xServer;
};

std::vector<uint8_t> NoteAt( float fTime )
{
    return Test_PackMessage( TEST_MSG_NOTE, MIREO_DEST_LOCAL_CLIENT, MIREO_FROM_SERVER, {}, fTime );
}
}

TEST_F( Client, HasNoPlayerAndTakesNoUpdatesBeforeTheStart )
{
    // 0.999 is the ping given while there is no connection; a test below waits for it to return.
    EXPECT_FLOAT_EQ( Mireo_Network::GetServerPing(), 0.999f );
    EXPECT_EQ( Mireo_Network::AddPlayer( MIREO_LOCAL_MACHINE ), MIREO_GUID_UNREGISTERED );
    EXPECT_REPORT( "Can't add players" );

    ASSERT_TRUE( RunUntil( Mireo_Network::IsConnected ) );
    // Connected, but still without a GUID: an unreliable note is dropped.
    Deliver( NoteAt( 0.0f ), false );
    EXPECT_EQ( Test_Session::Count( TEST_MSG_NOTE ), 0u );

    Start();
    EXPECT_EQ( Test_Player().GetGuid(), 1004u );
}

TEST_F( Client, FollowsTheClockOfTheFirstUnreliableMessageOfAFrame )
{
    Start();
    EXPECT_EQ( Mireo_Timers::GetNetworkTime(), 50.0f );
    // A new frame, so that nothing taken during Start counts in the checks below.
    Test_EntityWorld::RunFrames( 1 );

    Mireo_Timers::ResetNetworkTime();
    // Of the three notes only the second sets the clock: 60 comes reliably, 70 is the first
    // unreliable one of the frame, and 80 follows it within the same frame, even though the clock
    // was reset in between.
    Deliver( NoteAt( 60.0f ) );
    EXPECT_FALSE( Mireo_Timers::IsNetworkTimeValid() );
    Deliver( NoteAt( 70.0f ), false );
    EXPECT_EQ( Mireo_Timers::GetNetworkTime(), 70.0f );

    Mireo_Timers::ResetNetworkTime();
    Deliver( NoteAt( 80.0f ), false );
    EXPECT_FALSE( Mireo_Timers::IsNetworkTimeValid() );
}

TEST_F( Client, TakesFromTheServerOnlyWhatMakesSense )
{
    Start();
    const std::vector<uint8_t> aucThree( 3, 1 );
    for ( const std::vector<uint8_t>& aucMessage :
          { Test_PackMessage( TEST_MSG_NOTE, MIREO_DEST_SERVER, MIREO_FROM_SERVER ),
            Test_PackMessage( TEST_MSG_NOTE, 200000, 200000 ), NoteAt( INFINITY ),
            Test_PackMessage( MIREO_MSG_UPDATE_PACKAGE, MIREO_DEST_LOCAL_CLIENT, MIREO_FROM_SERVER,
                              std::vector<uint8_t>( 1025 ) ),
            Test_PackMessage( MIREO_MSG_PLAYER_GUID, MIREO_DEST_LOCAL_CLIENT, MIREO_FROM_SERVER, aucThree ),
            Test_PackMessage( MIREO_MSG_PLAYER_GUID, MIREO_DEST_LOCAL_CLIENT, MIREO_FROM_SERVER, Test_Pack( 2u ) ),
            Test_PackMessage( MIREO_MSG_MUSIC, MIREO_DEST_LOCAL_CLIENT, MIREO_FROM_SERVER, aucThree ),
            Test_PackMessage( MIREO_MSG_CHAT_ALL, MIREO_DEST_ALL_PLAYERS, 1000, aucThree ) } )
    {
        // One report for each message, and the end behind it still arrives: a refused message does
        // not cost the connection.
        Deliver( aucMessage );
        EXPECT_THAT( Test_TakeReports(), testing::SizeIs( 1 ) );
    }
    EXPECT_EQ( Test_Session::Count( TEST_MSG_NOTE ), 0u );
    // The later GUID messages, one of them with 2, did not replace the first.
    EXPECT_EQ( Test_Player().GetGuid(), 1004u );
}

TEST_F( Client, TakesTheUpdatesOfAWholeLevelInOneFrame )
{
    Start();
    for ( int iUpdate = 0; iUpdate < 600; ++iUpdate )
        m_xServer.Send( NoteAt( 50.0f ), false );
    m_xServer.Think();
    // The client has dispatched nothing since the first of the 600 notes was sent. Deliver adds
    // one of its own, which makes 601.
    Deliver( NoteAt( 50.0f ) );
    EXPECT_EQ( Test_Session::Count( TEST_MSG_NOTE ), 601u );
}

TEST_F( Client, KeepsTheReasonThatTheServerGaveBeforeClosing )
{
    Start();
    m_xServer.Send( Test_PackMessage( MIREO_MSG_PLAYER_LEFT, MIREO_DEST_LOCAL_CLIENT, 1004,
                                      Test_Pack( Mireo_Message_PlayerLeft{ 1004, 103 } ) ) );
    m_xServer.m_xSocket.Shutdown();
    ASSERT_TRUE( RunUntil( [] { return Mireo_Network::GetServerPing() > 0.9f; } ) );
    EXPECT_FALSE( Mireo_Network::IsConnected() );
    // The farewell brought 103, and the closing of the socket behind it must not put a general
    // reason in its place.
    EXPECT_EQ( Mireo_Network::GetTerminationReason(), 103u );
}

TEST_F( Client, StopsWaitingForItsGuidWhenTheServerCloses )
{
    ASSERT_TRUE( RunUntil( Mireo_Network::IsConnected ) );
    m_xServer.m_xSocket.Shutdown();
    // No GUID was sent, so the wait can end only because the connection has closed.
    EXPECT_FALSE( Mireo_Network::WaitForClientGuids() );
    EXPECT_REPORT( "will block" );
    EXPECT_EQ( Mireo_Network::GetTerminationReason(), MIREO_TERMINATION_SERVER_CLOSED );
}

TEST_F( Client, GivesUpOnAServerThatNeverAnswers )
{
    // Frames of one second: after 14 the client is still trying, and after 17 it has given up. The
    // peer never gets a turn here.
    Test_EntityWorld::RunFrames( 14, 1 );
    EXPECT_TRUE( Mireo_Network::IsJoining() );
    Test_EntityWorld::RunFrames( 3, 1 );
    EXPECT_FALSE( Mireo_Network::IsJoining() );
    EXPECT_EQ( Mireo_Network::GetTerminationReason(), MIREO_TERMINATION_TIMED_OUT );
}
