// Rooms, chat and staged games, as the service keeps them: who may say what to whom.

#include "Network/Mireo_NetReport.h"
#include "Network/Mireo_UdpSocket.h"
#include "Service/Service_LobbyProtocol.h"
#include "Service/Service_Protocol.h"
#include "Test_RunningService.h"

#include <memory>
#include <thread>

using namespace Service_LobbyProtocol;
using Json = Service_Json::Json;

namespace
{
// Somebody in the lobby, with two links: events stream in on one for as long as it lives, while
// commands go out on the other. The token from the welcome tells the service that both belong
// together.
class User
{
public:
    explicit User( const std::string& xName )
    {
        m_xEvents.Listen( Service_Protocol::LOBBY, { { "nickname", xName } } );
        m_xWelcome = Test_AwaitEvent( m_xEvents );
        m_xToken = Service_Json::GetText( m_xWelcome, "token" );
    }

    bool Do( const char* szCommand, Json xCommand = Json::object() )
    {
        xCommand["command"] = szCommand;
        xCommand["token"] = m_xToken;
        // Where no answer comes, or one without a code, -1 is taken, so a failed question counts
        // as not done.
        return Service_Json::GetNumber( Test_Ask( m_xCommands, Service_Protocol::LOBBY_DO, xCommand ), "code", -1 ) ==
               Service_Protocol::DONE;
    }

    // The next event of that name; those before it are dropped.
    Json Await( const std::string& xEvent )
    {
        // As earlier events are lost here, a test must await them in the order in which they come.
        // A null means that no further event arrived.
        for ( Json x = Test_AwaitEvent( m_xEvents ); !x.is_null(); x = Test_AwaitEvent( m_xEvents ) )
        {
            if ( Service_Json::GetText( x, "event" ) == xEvent )
                return x;
        }
        ADD_FAILURE() << "no event " << xEvent;
        return {};
    }

    Json m_xWelcome;
    std::string m_xToken;
    Mireo_NetLink m_xEvents, m_xCommands;
};

// A game server's socket.
class Host
{
public:
    explicit Host( uint16_t usServicePort ) : m_xService( { Mireo_NetAddress::LOOPBACK, usServicePort } )
    {
        m_xSocket.Open( { Mireo_NetAddress::LOOPBACK } );
    }

    void Send( uint32_t uToken, const Mireo_NetQuery::Keys& axKeys )
    {
        m_xSocket.Send( m_xService, Mireo_NetReport{ Mireo_NetReport::REPORT, uToken, 0, {}, axKeys }.Write() );
    }

    // Gives the token of the receipt.
    uint32_t Report( uint32_t uToken, const Mireo_NetQuery::Keys& axKeys )
    {
        Send( uToken, axKeys );
        return GetReceipt( 5000 );
    }

    // Looks about once a millisecond and passes over datagrams that are no receipts. It gives 0
    // when the time is up, so 0 stands for no receipt and also for having no token yet.
    uint32_t GetReceipt( int iMilliseconds )
    {
        uint8_t aucBuffer[2048];
        Mireo_NetAddress xFrom;
        for ( int i = 0; i < iMilliseconds; ++i )
        {
            const auto xDatagram = m_xSocket.Receive( aucBuffer, xFrom );
            const auto xReport = xDatagram ? Mireo_NetReport::Read( *xDatagram ) : std::nullopt;
            if ( xReport && xReport->m_eKind == Mireo_NetReport::RECEIPT )
                return xReport->m_uToken;
            std::this_thread::sleep_for( std::chrono::milliseconds( 1 ) );
        }
        return 0;
    }

private:
    Mireo_UdpSocket m_xSocket;
    Mireo_NetAddress m_xService;
};
}

TEST( ServiceLobby, OnlyTheHostOfAStagedGameSpeaksForItAndNobodyEntersAfterItsStart )
{
    const Test_RunningService xService;
    User xAnn( "Ann" ), xBob( "Bob" ), xCid( "Cid" );
    // The first Ann is still there, so the second is turned away; a name with a line break gets no
    // welcome at all. Both of these users are gone at the end of their lines.
    EXPECT_EQ( Service_Json::GetText( User( "Ann" ).m_xWelcome, "event" ), NAME_USED );
    EXPECT_TRUE( User( "A\nnn" ).m_xWelcome.is_null() );
    for ( User* const pxUser : { &xAnn, &xBob, &xCid } )
    {
        EXPECT_TRUE( pxUser->Do( JOIN, { { "room", 1 } } ) );
        // The list of users shows that he is in the room. Without waiting for it, Bob could speak
        // before Ann is there to hear him.
        pxUser->Await( USERS );
    }
    EXPECT_TRUE( xBob.Do( SAY, { { "text", "hello" } } ) );
    EXPECT_EQ( Service_Json::GetText( xAnn.Await( SAID ), "name" ), "Bob" );

    EXPECT_TRUE( xAnn.Do( STAGE ) );
    // The ticket is given to the one who stages. Sent along with the game server's report, it lets
    // the service know that this game is Ann's.
    const std::string xTicket = Service_Json::GetText( xAnn.Await( JOINED ), "ticket" );
    Host xHost( xService.GetPort() );
    Mireo_NetQuery::Keys axKeys = {
        { KEY_STATE, STATE_STAGING }, { KEY_ROOM, "1" }, { KEY_MAX_PLAYERS, "8" }, { KEY_TICKET, xTicket }
    };
    // The inner report, with token 0, brings a token and the outer one repeats it; a game is
    // listed only after that.
    xHost.Report( xHost.Report( 0, axKeys ), axKeys );
    const Json xGame = xBob.Await( GAME );
    // The ticket must not reach the others, or one of them could pass a game off as Ann's.
    EXPECT_FALSE( Service_Json::Find( xGame, "keys" ).contains( KEY_TICKET ) );

    const Json xEnter = { { "game", Service_Json::GetNumber( xGame, "id" ) } };
    EXPECT_TRUE( xBob.Do( ENTER, xEnter ) );
    EXPECT_EQ( Service_Json::GetText( xBob.Await( USERS ), "host" ), "Ann" );
    EXPECT_FALSE( xBob.Do( TELL, { { "what", "TVK" }, { "parameters", "8 39" } } ) );
    EXPECT_FALSE( xBob.Do( START ) );
    EXPECT_TRUE( xAnn.Do( START ) );
    xBob.Await( STARTED );
    // The outcome of the command is not looked at, because the refusal is told as an event.
    xCid.Do( ENTER, xEnter );
    xCid.Await( REFUSED );

    // His connection and his place in the room are unchanged; the wrong token alone must make the
    // command fail.
    xCid.m_xToken = "0123";
    EXPECT_FALSE( xCid.Do( SAY, { { "text", "forged" } } ) );
}

TEST( ServiceLobby, NobodyCanDrownTheOthersOut )
{
    const Test_RunningService xService;
    User xAnn( "Ann" );
    EXPECT_TRUE( xAnn.Do( JOIN, { { "room", 1 } } ) );
    int iHeard = 0;
    // Do gives true or false, which adds 1 or 0, so this counts the lines that were accepted out
    // of a hundred.
    for ( int iLine = 0; iLine < 100; ++iLine )
        iHeard += xAnn.Do( SAY, { { "text", std::string( 700, 'x' ) } } );
    EXPECT_THAT( iHeard, testing::AllOf( testing::Ge( 3 ), testing::Le( 20 ) ) ) << "a few at once, and one a second";
}

TEST( ServiceLobby, ARoomHearsWhenAGameIsNoLongerOfferedThere )
{
    const Test_RunningService xService( { "--room", "One", "--room", "Two" } );
    User xAnn( "Ann" );
    EXPECT_TRUE( xAnn.Do( JOIN, { { "room", 1 } } ) );
    Host xHost( xService.GetPort() );
    uint32_t uToken = 0;
    // Keeps the token of the last receipt for the next report, so the calls follow one another as
    // those of a single server.
    const auto fnReport = [&]( const char* szRoom, const char* szState ) {
        uToken = xHost.Report( uToken, { { KEY_STATE, szState }, { KEY_ROOM, szRoom } } );
    };
    // This one only fetches the token. The first report within the loop repeats it, and the game
    // appears in the room.
    fnReport( "1", STATE_PLAYING );
    // A game leaves room 1 in two ways: it moves to room 2, or it stays but is no longer open. The
    // report at the start of the second round brings it back from room 2, which Ann hears as a new
    // GAME event.
    for ( const auto& [szRoom, szState] : { std::pair( "2", STATE_PLAYING ), std::pair( "1", "closedplaying" ) } )
    {
        fnReport( "1", STATE_PLAYING );
        const int iGame = Service_Json::GetNumber( xAnn.Await( GAME ), "id" );
        fnReport( szRoom, szState );
        EXPECT_EQ( Service_Json::GetNumber( xAnn.Await( GONE ), "id" ), iGame );
    }
}

TEST( ServiceLobby, AGameIsListedOnlyFromTheAddressThatItIsHeardFrom )
{
    const Test_RunningService xService;
    const auto fnCount = [] {
        Mireo_NetLink xLink;
        return Service_Json::GetList( Test_Ask( xLink, Service_Protocol::SERVERS, { { "version", 3 } } ), "servers" ).size();
    };
    const Mireo_NetQuery::Keys axKeys = { { "gamever", "3" }, { KEY_STATE, STATE_PLAYING } };
    // Both have the same address but ports of their own, and it is the port that makes the second
    // one a stranger.
    Host xHost( xService.GetPort() ), xOther( xService.GetPort() );
    const uint32_t uToken = xHost.Report( 0, axKeys );
    EXPECT_EQ( fnCount(), 0u );
    // The token is right but comes from another socket than the one it was sent to, so neither of
    // the two is listed.
    xOther.Report( uToken, axKeys );
    EXPECT_EQ( fnCount(), 0u );
    xHost.Report( uToken, axKeys );
    EXPECT_EQ( fnCount(), 1u );
    xHost.Report( uToken, {} ); // it says goodbye
    EXPECT_EQ( fnCount(), 0u );
}

TEST( ServiceLobby, AHostWhoseGameFindsNoRoomInTheListGetsNoReceiptUntilThereIsSome )
{
    // The service's own number of games for one address; it has to be changed here when it changes
    // there, as the test fills the list exactly.
    constexpr int GAMES_OF_ADDRESS = 16;
    const Test_RunningService xService;
    const Mireo_NetQuery::Keys axKeys = { { "gamever", "3" }, { KEY_STATE, STATE_PLAYING } };
    std::vector<std::unique_ptr<Host>> apxHosts;
    uint32_t uToken = 0;
    for ( int i = 0; i < GAMES_OF_ADDRESS; ++i )
    {
        apxHosts.push_back( std::make_unique<Host>( xService.GetPort() ) );
        uToken = apxHosts.back()->Report( 0, axKeys );
        // The second report, with the token, takes the place in the list. After the loop uToken is
        // that of the last host, which is why only apxHosts.back() is used with it below.
        apxHosts.back()->Report( uToken, axKeys );
    }

    Host xLate( xService.GetPort() );
    xLate.Send( 0, axKeys );
    EXPECT_NE( apxHosts.back()->Report( uToken, axKeys ), 0u ); // so the report before has been read, too
    EXPECT_EQ( xLate.GetReceipt( 20 ), 0u );
    // Empty keys are a goodbye and free one of the sixteen places, so the late host now gets the
    // receipt that it was denied before.
    apxHosts.back()->Report( uToken, {} );
    EXPECT_NE( xLate.Report( 0, axKeys ), 0u );
}
