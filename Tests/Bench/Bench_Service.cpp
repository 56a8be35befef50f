// The online service under load, with all its clients on the same machine: what they measure contains their own delays.

#include "Network/Mireo_NetReport.h"
#include "Network/Mireo_NetTransfer.h"
#include "Network/Mireo_UdpSocket.h"
#include "Service/Service_LobbyProtocol.h"
#include "Service/Service_Protocol.h"
#include "Service/Test_Database.h"
#include "Service/Test_RawLine.h"
#include "Service/Test_RunningService.h"

#include <poll.h>

#include <atomic>
#include <barrier>
#include <chrono>
#include <random>
#include <thread>

using Json = Service_Json::Json;
using Clock = std::chrono::steady_clock;

namespace
{
// 8 rooms of 62 make 496 users. A line from each every 5 seconds is about 12 a second in a room,
// and as each goes to all 62, some 6,000 a second leave the service.
constexpr int ROOMS = 8, USERS_PER_ROOM = 62, GAMES = 100, SCORES = 100000;
constexpr std::chrono::seconds DURATION{ 30 }, BETWEEN_LINES{ 5 };

struct Times
{
    std::vector<double> m_adMilliseconds;

    void Add( Clock::time_point xSince )
    {
        m_adMilliseconds.push_back( std::chrono::duration<double, std::milli>( Clock::now() - xSince ).count() );
    }
    // Sorts the times in place, so their order of arrival is lost.
    void Print( const char* szWhat )
    {
        std::ranges::sort( m_adMilliseconds );
        // The place is rounded down: of 200 times, a share of 0.99 takes index 197. Without any
        // times, 0 is printed.
        const auto fnGet = [&]( double dShare ) {
            return m_adMilliseconds.empty() ? 0.0 : m_adMilliseconds[size_t( dShare * double( m_adMilliseconds.size() - 1 ) )];
        };
        std::printf( "%-10s %8zu times   median %6.1f ms   99 of 100 under %6.1f ms   longest %6.1f ms\n", szWhat,
                     m_adMilliseconds.size(), fnGet( 0.5 ), fnGet( 0.99 ), fnGet( 1.0 ) );
    }
};

// A user's stream of events, and the line of his commands.
struct User
{
    // Two connections, because the answer on the first never ends while the user is in the lobby;
    // commands need a line of their own.
    std::unique_ptr<Test_RawLine> m_pxEvents, m_pxCommands;
    std::string m_xReceived, m_xToken;
    Clock::time_point m_xNextLine;
    bool m_bThere = false;

    // Needs the token, so nothing can be done before the welcome has come.
    void Do( Json xCommand ) const
    {
        xCommand["token"] = m_xToken;
        m_pxCommands->Receive(); // what came of the last
        m_pxCommands->Send( Test_RawLine::MakePost( Service_Protocol::LOBBY_DO, Service_Json::Write( xCommand ) ) );
    }
};

// Everybody in one room, on a thread that sleeps until something comes. Each line bears the time at which it was said.
class Room
{
public:
    explicit Room( int iRoom ) : m_iRoom( iRoom ), m_axUsers( USERS_PER_ROOM ) {}

    // Returns when all are in the room or 20 seconds have passed. Whoever is missing then is
    // counted by GetMissing and does not stop the rest.
    void Enter( uint16_t usPort )
    {
        for ( User& xUser : m_axUsers )
        {
            xUser.m_pxEvents = std::make_unique<Test_RawLine>( usPort );
            xUser.m_pxCommands = std::make_unique<Test_RawLine>( usPort );
            const std::string xName = "user" + std::to_string( m_iRoom ) + '-' + std::to_string( &xUser - m_axUsers.data() );
            xUser.m_pxEvents->Send( Test_RawLine::MakePost( Service_Protocol::LOBBY, R"({"nickname":")" + xName + "\"}" ) );
            // Takes what has come without waiting, so that the first users are already joining
            // while the others still connect.
            Think( 0 );
        }
        const auto xEnd = Clock::now() + std::chrono::seconds( 20 );
        while ( GetMissing() > 0 && Clock::now() < xEnd )
            Think( 100 );
    }

    void Talk()
    {
        const auto xStart = Clock::now();
        // Seeded with the room's number: every room has its own timetable, and the same one in
        // each run.
        std::minstd_rand xRandom( m_iRoom );
        // The first lines are spread over the 5 seconds, or all users would speak at once, and
        // again every 5 seconds.
        for ( User& xUser : m_axUsers )
            xUser.m_xNextLine =
                xStart + xRandom() % std::chrono::milliseconds( BETWEEN_LINES ).count() * std::chrono::milliseconds( 1 );
        while ( Clock::now() < xStart + DURATION )
        {
            User& xNext = *std::ranges::min_element( m_axUsers, {}, &User::m_xNextLine );
            const auto xLeft = std::chrono::duration_cast<std::chrono::milliseconds>( xNext.m_xNextLine - Clock::now() );
            // Sleeps until the next line is due or an event comes. Either may end the wait, so the
            // time left is worked out again afterwards.
            if ( xLeft.count() > 0 )
            {
                Think( static_cast<int>( xLeft.count() ) );
                continue;
            }
            // Counted from when the line was due, not from now, so a late line does not slow the
            // pace.
            xNext.m_xNextLine += BETWEEN_LINES;
            ++m_iSaid;
            // The time goes first in the text, in ticks of the clock, where Take reads it back.
            // This works because speaker and listeners share one process and one clock.
            const std::string xNow = std::to_string( Clock::now().time_since_epoch().count() );
            xNext.Do( { { "command", Service_LobbyProtocol::SAY }, { "text", xNow + " and some more words to say" } } );
        }
        // Lines still on their way get 5 seconds to arrive before they count as lost.
        const auto xEnd = Clock::now() + std::chrono::seconds( 5 );
        while ( GetLost() > 0 && Clock::now() < xEnd )
            Think( 100 );
    }

    // Each line should reach everyone in the room, the speaker too: 2 lines among 62 users make
    // 124 arrivals. What was not timed is lost.
    long GetLost() const { return m_iSaid * std::ssize( m_axUsers ) - std::ssize( m_xTimes.m_adMilliseconds ); }
    long GetMissing() const { return std::ranges::count( m_axUsers, false, &User::m_bThere ); }
    const Times& GetTimes() const { return m_xTimes; }

private:
    void Think( int iMilliseconds )
    {
        std::vector<pollfd> axWaiting;
        for ( const User& xUser : m_axUsers )
        {
            // Users connect in order, so those without a line are all at the end. That keeps entry
            // u of this list the same as user u, on which the loop below relies.
            if ( xUser.m_pxEvents )
                axWaiting.push_back( { xUser.m_pxEvents->GetSocket(), POLLIN, 0 } );
        }
        poll( axWaiting.data(), axWaiting.size(), iMilliseconds );
        for ( size_t u = 0; u < axWaiting.size(); ++u )
        {
            // Anything reported counts, a closed line too, and not only new bytes.
            if ( axWaiting[u].revents != 0 )
                Receive( m_axUsers[u] );
        }
    }

    // The answer comes in pieces, a line and its length in each.
    void Receive( User& xUser )
    {
        for ( std::string xNew = xUser.m_pxEvents->Receive(); !xNew.empty(); xNew = xUser.m_pxEvents->Receive() )
            xUser.m_xReceived += xNew;
        // Only whole lines are taken; a half one stays until the rest has come. Events start with
        // a brace. The heads of the answer, the lengths and the empty ends of the pieces do not,
        // and are dropped.
        for ( size_t uEnd; ( uEnd = xUser.m_xReceived.find( '\n' ) ) != std::string::npos; )
        {
            if ( xUser.m_xReceived.starts_with( '{' ) )
                Take( xUser, Json::parse( xUser.m_xReceived.substr( 0, uEnd ) ) );
            xUser.m_xReceived.erase( 0, uEnd + 1 );
        }
    }

    // Each event leads to the next step: the welcome brings the token, with which the user joins
    // the room; being joined makes him present; and from then on every line said gives a time.
    void Take( User& xUser, const Json& xEvent )
    {
        const std::string xName = Service_Json::GetText( xEvent, "event" );
        if ( xName == Service_LobbyProtocol::WELCOME )
        {
            xUser.m_xToken = Service_Json::GetText( xEvent, "token" );
            xUser.Do( { { "command", Service_LobbyProtocol::JOIN }, { "room", m_iRoom } } );
        }
        else if ( xName == Service_LobbyProtocol::JOINED )
        {
            xUser.m_bThere = true;
        }
        else if ( xName == Service_LobbyProtocol::SAID )
        {
            // Reading stops at the space after the number, so the words behind it do no harm.
            const long long llSaid = std::atoll( Service_Json::GetText( xEvent, "text" ).c_str() );
            m_xTimes.Add( Clock::time_point( Clock::duration( llSaid ) ) );
        }
    }

    int m_iRoom;
    std::vector<User> m_axUsers;
    long m_iSaid = 0;
    Times m_xTimes;
};

// Game servers, each on a socket of its own. The second report of each has its token, and lists it.
void ReportGames( uint16_t usPort, const std::atomic<bool>& bEnd )
{
    struct Game
    {
        Mireo_UdpSocket m_xSocket;
        uint32_t m_uToken = 0;
    };
    std::vector<Game> axGames( GAMES );
    for ( Game& xGame : axGames )
        xGame.m_xSocket.Open( {} );
    for ( int iReport = 0; !bEnd; ++iReport )
    {
        // The games take turns, so a game's second report comes one full round after its first.
        const int iGame = iReport % GAMES;
        Game& xGame = axGames[iGame];
        uint8_t aucBuffer[256];
        Mireo_NetAddress xFrom;
        // Empties the socket before reporting. A datagram that is no receipt leaves the token as
        // it was; until the first receipt it is 0.
        while ( const auto xDatagram = xGame.m_xSocket.Receive( aucBuffer, xFrom ) )
        {
            const auto xReceipt = Mireo_NetReport::Read( *xDatagram );
            xGame.m_uToken = xReceipt ? xReceipt->m_uToken : xGame.m_uToken;
        }
        const Mireo_NetQuery::Keys axKeys = { { "hostname", "Game " + std::to_string( iGame ) },
                                              { "gamever", "3" },
                                              { "gamemode", "openplaying" },
                                              { "groupid", std::to_string( 1 + iGame % ROOMS ) } };
        // Games are dealt out over the rooms: games 0 and 8 both go to room 1.
        xGame.m_xSocket.Send( { Mireo_NetAddress::LOOPBACK, usPort },
                              Mireo_NetReport{ Mireo_NetReport::REPORT, xGame.m_uToken, 0, {}, axKeys }.Write() );
        constexpr std::chrono::milliseconds BETWEEN_REPORTS( Service_Protocol::HEARTBEAT_S * 1000 / GAMES );
        // The first two rounds go out 2 ms apart, so that all 100 games are listed in under a
        // second. After that the pause is such that each game reports once per heartbeat.
        std::this_thread::sleep_for( iReport < 2 * GAMES ? std::chrono::milliseconds( 2 ) : BETWEEN_REPORTS );
    }
}
}

// One after the other: a player waits for his own.
void LogIn( const std::atomic<bool>& bEnd, Times& xTimes )
{
    Mireo_NetLink xLink;
    // Serves for both creating the account and logging in; the creation is not timed.
    const Json xAccount = {
        { "email", "ann@example.org" }, { "password", "correct horse" }, { "nickname", "Ann" }, { "unique", "Ann" }
    };
    EXPECT_EQ( Service_Json::GetNumber( Test_Ask( xLink, Service_Protocol::ACCOUNT_CREATE, xAccount ), "code", -1 ), 0 );
    // Starts go by a timetable of 250 ms. If a log-in takes longer, the next follows at once.
    for ( auto xNext = Clock::now(); !bEnd; std::this_thread::sleep_until( xNext += std::chrono::milliseconds( 250 ) ) )
    {
        const auto xStart = Clock::now();
        EXPECT_EQ( Service_Json::GetNumber( Test_Ask( xLink, Service_Protocol::ACCOUNT_LOGIN, xAccount ), "code", -1 ), 0 );
        xTimes.Add( xStart );
    }
}

void ReadPages( const std::atomic<bool>& bEnd, Times& xTimes )
{
    // One page at a time, and ten a second at most. The random player ids run from 1 to the number
    // of scores, so that it is not the same page each time.
    Mireo_NetTransfer xTransfer;
    std::minstd_rand xRandom;
    for ( auto xNext = Clock::now(); !bEnd; std::this_thread::sleep_until( xNext += std::chrono::milliseconds( 100 ) ) )
    {
        const auto xStart = Clock::now();
        xTransfer.Start( { .m_xAddress = Mireo_NetLink::GetServiceAddress() + Service_Protocol::SCORE_MISSION +
                                         "?mission=3&rows=20&pid=" + std::to_string( 1 + xRandom() % SCORES ),
                           .m_xBody = {} } );
        while ( xTransfer.Think() == Mireo_NetTransfer::STATE_BUSY )
            xTransfer.Wait( 100 );
        // A page with its rows is longer than this, so a short refusal would not pass for one.
        EXPECT_GT( xTransfer.GetBody().size(), 500u );
        xTimes.Add( xStart );
    }
}

TEST( Bench, Service )
{
    std::vector<std::string> axOptions = { "--no-limits" };
    for ( int iRoom = 1; iRoom <= ROOMS; ++iRoom )
        axOptions.insert( axOptions.end(), { "--room", "Room " + std::to_string( iRoom ) } );
    Test_RunningService xService( axOptions );
    // The scores are put straight into the service's data, so it is stopped meanwhile and started
    // again with them in place.
    xService.Stop();
    Test_AddScores( xService.GetData(), SCORES );
    xService.Start();

    std::vector<std::unique_ptr<Room>> apxRooms;
    for ( int iRoom = 1; iRoom <= ROOMS; ++iRoom )
        apxRooms.push_back( std::make_unique<Room>( iRoom ) );
    std::atomic<bool> bEnd = false;
    Times xChat, xLogIns, xPages;
    {
        // The end of this block joins the three threads, and they stop only when bEnd is set. It
        // therefore has to be set inside the block, or the join would wait for ever.
        const std::jthread axOthers[] = { std::jthread( [&] { ReportGames( xService.GetPort(), bEnd ); } ),
                                          std::jthread( [&] { LogIn( bEnd, xLogIns ); } ),
                                          std::jthread( [&] { ReadPages( bEnd, xPages ); } ) };
        // No room talks until all have entered or given up, so that the chat is measured under the
        // full load.
        std::barrier xAllThere( ROOMS );
        std::vector<std::jthread> axThreads;
        for ( const auto& pxRoom : apxRooms )
            axThreads.emplace_back( [&] { pxRoom->Enter( xService.GetPort() ), xAllThere.arrive_and_wait(), pxRoom->Talk(); } );
        // Clearing the list joins the rooms' threads. Only then are the others told to stop, so
        // they are at work for as long as anyone talks.
        axThreads.clear();
        bEnd = true;
    }

    // All threads have ended by now, so their times can be read without a lock.
    long iLost = 0, iMissing = 0;
    for ( const auto& pxRoom : apxRooms )
    {
        const std::vector<double>& adTimes = pxRoom->GetTimes().m_adMilliseconds;
        xChat.m_adMilliseconds.insert( xChat.m_adMilliseconds.end(), adTimes.begin(), adTimes.end() );
        iLost += pxRoom->GetLost();
        iMissing += pxRoom->GetMissing();
    }
    xChat.Print( "chat" );
    xLogIns.Print( "log-in" );
    xPages.Print( "score page" );
    std::printf( "%ld lines lost, %ld users kept out, at most %ld MB\n", iLost, iMissing, xService.GetPeakMemory() / 1024 );
}
