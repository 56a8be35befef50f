// A host and a client, each a process of its own. Both wait only for what the other does, never for a time.

#include "Network/Mireo_GameSpy.h"
#include "Network/Mireo_MessageRecords.h"
#include "Support/Test_Barrel.h"
#include "Support/Test_Support.h"
#include "Support/Test_Vectors.h"
#include "Test_Session.h"

#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

namespace
{
// The client's process. It is split off before the host has a socket, and waits to be told the port.
class ClientProgram
{
public:
    // The child does not return from this constructor: it plays, reports through its exit status
    // and ends. Only the parent goes on with the test, also when the fork failed and m_iProcess is
    // -1.
    explicit ClientProgram( void ( *pfnPlay )( uint16_t usPort ) )
    {
        EXPECT_EQ( pipe( m_aiPipe ), 0 );
        // Text still buffered here would be copied by the fork and come out twice.
        std::fflush( nullptr );
        m_iProcess = fork();
        if ( m_iProcess != 0 )
            return;

        // The child keeps its own copy of the pipe's write end, so its read would not see an end
        // of file if the host died first. The signal ends it instead.
        prctl( PR_SET_PDEATHSIG, SIGKILL );
        uint16_t usPort = 0;
        if ( read( m_aiPipe[0], &usPort, sizeof( usPort ) ) == sizeof( usPort ) )
            pfnPlay( usPort );
        EXPECT_NO_REPORTS();
        std::fflush( nullptr );
        // Leaves without the destructors and exit handlers that belong to the parent's test run.
        // It does not flush either, hence the call before it.
        _exit( testing::Test::HasFailure() );
    }

    ~ClientProgram()
    {
        // A client that still runs when the test is over is killed and reaped. One that HasEnded
        // has already reaped must not be signalled, since its number may belong to another
        // process.
        if ( m_iProcess > 0 && !HasEnded() && kill( m_iProcess, SIGKILL ) == 0 )
            waitpid( m_iProcess, nullptr, 0 );
        std::ranges::for_each( m_aiPipe, close );
    }

    void Start( uint16_t usPort ) { ASSERT_EQ( write( m_aiPipe[1], &usPort, sizeof( usPort ) ), 2 ); }
    // A process can be reaped only once, so the answer is remembered and the status left alone
    // afterwards. An error from waitpid counts as an end too.
    bool HasEnded() { return m_bEnded = m_bEnded || waitpid( m_iProcess, &m_iStatus, WNOHANG ) != 0; }
    // The raw wait status is 0 only for an exit with code 0, and it starts at -1, so a client that
    // has not ended has not passed.
    bool HasPassed() const { return m_iStatus == 0; }

private:
    int m_aiPipe[2] = { -1, -1 };
    pid_t m_iProcess = -1;
    int m_iStatus = -1;
    bool m_bEnded = false;
};

// A frame is a millisecond and sleeps at least as long, so the game's clock never outruns the real one.
bool PlayUntil( const std::function<bool()>& fnDone )
{
    return Test_RunUntil( [] { Test_EntityWorld::RunFrames( 1, 1000 ); }, fnDone );
}

void Say( const Test_Player& xPlayer, const Mireo_UnicodeChar* wszText )
{
    Mireo_Message_Chat xChat{ xPlayer.GetGuid() };
    std::u16string_view( wszText ).copy( xChat.m_wszText, std::size( xChat.m_wszText ) - 1 );
    Test_Send( MIREO_MSG_CHAT_ALL, MIREO_DEST_SERVER, xPlayer.GetGuid(), Test_Pack( xChat ) );
    Mireo_Network::ForceSendNextFrame();
}

bool HasHeard( uint32_t uSender, std::u16string_view xText )
{
    return std::ranges::any_of( Test_Session::s_axDelivered, [&]( const Test_Message& xMessage ) {
        Mireo_Message_Chat xChat;
        return xMessage.Get().Read( xChat ) && xChat.m_uSender == uSender && xChat.m_wszText == xText;
    } );
}

void ExpectRefusal( uint16_t usPort, const char* szPassword, int iVersion, uint32_t uReason )
{
    // Join sets the usual version, so the version under test has to follow it. No frame is run in
    // between.
    Test_Session::Join( usPort );
    Mireo_GameSpy_GT2::SetPassword( szPassword );
    Mireo_GameSpy::SetGameVersion( iVersion );
    EXPECT_TRUE( PlayUntil( [] { return !Mireo_Network::IsJoining(); } ) );
    EXPECT_FALSE( Mireo_Network::IsConnected() );
    Test_Session::End();
    EXPECT_EQ( Mireo_Network::GetTerminationReason(), uReason );
}

void PlayAsClient( uint16_t usPort )
{
    // Each attempt has one thing wrong: here the password, below the version.
    ExpectRefusal( usPort, "barley", TEST_GAME_VERSION, MIREO_TERMINATION_WRONG_PASSWORD );
    ExpectRefusal( usPort, "sesame", TEST_GAME_VERSION + 1, MIREO_TERMINATION_WRONG_VERSION );

    Test_Session::Join( usPort );
    Mireo_GameSpy_GT2::SetPassword( "sesame" );
    ASSERT_TRUE( PlayUntil( [] { return !Mireo_Network::IsWaitingForClientGuid(); } ) );
    ASSERT_TRUE( Mireo_Network::WaitForClientGuids() );
    {
        const Test_Player xPlayer;
        // The host's own player has 1000, so the two refused attempts have used up no GUID.
        EXPECT_EQ( xPlayer.GetGuid(), 1001u );
        Say( xPlayer, u"anybody there?" );
        ASSERT_TRUE( PlayUntil( [] { return HasHeard( 1001, u"anybody there?" ) && HasHeard( 1000, u"welcome" ); } ) );

        // In longer frames, so that the first ping is soon due. One that is answered within its frame takes no time.
        EXPECT_TRUE( Test_RunUntil( [] { Test_EntityWorld::RunFrames( 1, 250 ); },
                                    [] { return Mireo_Network::GetServerPing() > 0.0f; } ) );
        EXPECT_TRUE( Mireo_Network::IsConnected() );
    }
    Test_Session::End();
    EXPECT_EQ( Mireo_Network::GetTerminationReason(), MIREO_TERMINATION_NONE );
}

constexpr uint32_t BARREL = MIREO_GUID_GAMECREATEDENTITY_START;
constexpr Mireo_Vector_3 BARREL_VELOCITY = { 3, 0, 4 };
constexpr Mireo_Vector_3 BARREL_LAST_PLACE = { -7, 1, 2 };

// The host counts these notes: the first says that the client is watching, the second that it saw
// the barrel move, the third that it saw it break.
void TellHostToGoOn()
{
    Test_Send( TEST_MSG_NOTE, MIREO_DEST_SERVER );
}

void WatchTheBarrel( uint16_t usPort )
{
    Test_Session::Join( usPort );
    ASSERT_TRUE( PlayUntil( [] { return !Mireo_Network::IsWaitingForClientGuid(); } ) );
    ASSERT_TRUE( Mireo_Network::WaitForClientGuids() );
    {
        const Test_Barrels xBarrels;
        TellHostToGoOn();
        ASSERT_TRUE( PlayUntil( [] { return Test_ClientBarrel::Find( BARREL ); } ) );
        const Test_ClientBarrel& xShown = *Test_ClientBarrel::Find( BARREL );

        // More frames in which it gets on than there are between two updates.
        int iSteps = 0;
        float fLastX = xShown.GetPosition().x;
        ASSERT_TRUE( PlayUntil( [&] {
            const float fX = xShown.GetPosition().x;
            // Compares with the last place and stores the new one in one go: 1.0, 1.0, 1.1 adds a
            // single step.
            iSteps += fX > std::exchange( fLastX, fX );
            return iSteps > 250;
        } ) );
        EXPECT_THAT( xShown.GetVelocity(), Test_IsNear( BARREL_VELOCITY, 0.1f ) );
        EXPECT_EQ( xShown.GetHealth(), 100.0f );

        TellHostToGoOn();
        ASSERT_TRUE( PlayUntil( [&] { return xShown.GetPosition() == BARREL_LAST_PLACE; } ) );
        EXPECT_EQ( xShown.m_iTimesDestroyed, 1 );

        TellHostToGoOn();
        ASSERT_TRUE( PlayUntil( [] { return Mireo_Entity_System::s_xClientEntities.GetCount() == 0; } ) );
    }
    Test_Session::End();
}

class TwoPrograms : public testing::Test
{
    void TearDown() override { Test_Session::End(); }
};
}

TEST_F( TwoPrograms, JoinChatPingAndLeave )
{
    ClientProgram xClient( PlayAsClient );
    Test_Session::Host();
    Mireo_GameSpy_GT2::SetPassword( "sesame" );
    const Test_Player xPlayer;
    // The port is known only now, since Host asks for port 0. The password is already set, so the
    // client cannot come too early.
    xClient.Start( Mireo_GameSpy_GT2::GetLocalPort() );

    ASSERT_TRUE( PlayUntil( [] { return HasHeard( 1001, u"anybody there?" ); } ) );
    EXPECT_EQ( Test_Session::Count( MIREO_MSG_PLAYER_CREATED ), 2u );
    EXPECT_EQ( Mireo_Network::FindMachineOfPlayer( 1001 ), 1 );
    Say( xPlayer, u"welcome" );

    ASSERT_TRUE( PlayUntil( [&] { return Test_Session::Count( MIREO_MSG_PLAYER_LEFT ) == 1 && xClient.HasEnded(); } ) );
    EXPECT_EQ( Mireo_Network::GetNumberOfMachines(), 1u );
    EXPECT_EQ( Mireo_Network::GetNumberOfPlayers(), 1u );
    EXPECT_TRUE( xClient.HasPassed() );
}

TEST_F( TwoPrograms, AFullServerRefuses )
{
    ClientProgram xClient(
        []( uint16_t usPort ) { ExpectRefusal( usPort, "", TEST_GAME_VERSION, MIREO_TERMINATION_SERVER_FULL ); } );
    // Room for one player, which the host's own takes.
    Test_Session::Host( 1 );
    const Test_Player xPlayer;
    xClient.Start( Mireo_GameSpy_GT2::GetLocalPort() );
    ASSERT_TRUE( PlayUntil( [&] { return xClient.HasEnded(); } ) );
    EXPECT_TRUE( xClient.HasPassed() );
}

TEST_F( TwoPrograms, AnObjectMovesBreaksAndGoesOnTheHostAndAJoinedMachineSeesIt )
{
    ClientProgram xClient( WatchTheBarrel );
    Test_Session::Host();
    const Test_Barrels xBarrels;
    xClient.Start( Mireo_GameSpy_GT2::GetLocalPort() );
    // Gives up as soon as the client has ended, so a failure over there does not cost the full 30
    // seconds. The count can be compared exactly because the client sends its next note only after
    // the host has acted.
    const auto fnWaitForClient = [&]( size_t uNotes ) {
        return PlayUntil( [&] { return Test_Session::Count( TEST_MSG_NOTE ) == uNotes || xClient.HasEnded(); } ) &&
               !xClient.HasEnded();
    };

    ASSERT_TRUE( fnWaitForClient( 1 ) );
    auto* pxBarrel = new Test_ServerBarrel( {}, BARREL_VELOCITY );

    ASSERT_TRUE( fnWaitForClient( 2 ) );
    // It has to stand, as the client waits for this exact place. The damage of 150 is more than
    // the health of 100 that the client saw.
    pxBarrel->m_xVelocity = {};
    pxBarrel->GetDynamicObject()->SetPosition( BARREL_LAST_PLACE );
    pxBarrel->ApplyDamage( 150.0f );

    ASSERT_TRUE( fnWaitForClient( 3 ) );
    pxBarrel->Destroy();
    ASSERT_TRUE( PlayUntil( [&] { return xClient.HasEnded(); } ) );
    EXPECT_TRUE( xClient.HasPassed() );
}
