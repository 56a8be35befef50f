// The online service under load, with all its clients on the same machine: what they measure contains their own delays.

#include "Core/Mireo_Os.h"
#include "Network/Mireo_NetReport.h"
#include "Network/Mireo_NetTransfer.h"
#include "Network/Mireo_UdpSocket.h"
#include "Service/Service_LobbyProtocol.h"
#include "Service/Service_Protocol.h"
#include "Service/Test_RunningService.h"

#include <atomic>
#include <barrier>
#include <chrono>
#include <fstream>
#include <thread>

using Json = Service_Json::Json;
using Clock = std::chrono::steady_clock;

namespace
{
constexpr int ROOMS = 8, USERS_PER_ROOM = 62, GAMES = 100;
constexpr std::chrono::seconds DURATION{ 30 }, BETWEEN_LINES{ 5 };

struct Times
{
    std::vector<double> m_adMilliseconds;

    void Add( Clock::time_point xSince )
    {
        m_adMilliseconds.push_back( std::chrono::duration<double, std::milli>( Clock::now() - xSince ).count() );
    }
    void Print( const char* szWhat )
    {
        std::ranges::sort( m_adMilliseconds );
        const auto fnGet = [&]( double dShare ) {
            return m_adMilliseconds.empty() ? 0.0 : m_adMilliseconds[size_t( dShare * double( m_adMilliseconds.size() - 1 ) )];
        };
        std::printf( "%-10s %8zu times   median %6.1f ms   99 of 100 under %6.1f ms   longest %6.1f ms\n", szWhat,
                     m_adMilliseconds.size(), fnGet( 0.5 ), fnGet( 0.99 ), fnGet( 1.0 ) );
    }
};

struct User
{
    Mireo_NetLink m_xEvents, m_xCommands;
    std::string m_xToken;
    Clock::time_point m_xNextLine;
    bool m_bThere = false;

    void Do( Json xCommand )
    {
        xCommand["token"] = m_xToken;
        xCommand["number"] = 1;
        m_xCommands.Ask( Service_Protocol::LOBBY_DO, xCommand );
    }
};

// Everybody in one room, on a thread of its own. Each line bears the time at which it was said.
class Room
{
public:
    explicit Room( int iRoom ) : m_iRoom( iRoom ), m_axUsers( USERS_PER_ROOM ) {}

    void Enter()
    {
        for ( size_t u = 0; u < m_axUsers.size(); ++u )
            m_axUsers[u].m_xEvents.Listen( Service_Protocol::LOBBY,
                                           { { "nickname", "user" + std::to_string( m_iRoom ) + '-' + std::to_string( u ) } } );
        const auto xEnd = Clock::now() + std::chrono::seconds( 30 );
        while ( !std::ranges::all_of( m_axUsers, &User::m_bThere ) && Clock::now() < xEnd )
            Think();
    }

    void Talk()
    {
        const auto xStart = Clock::now();
        for ( size_t u = 0; u < m_axUsers.size(); ++u )
            m_axUsers[u].m_xNextLine = xStart + u * BETWEEN_LINES / m_axUsers.size();
        while ( Clock::now() < xStart + DURATION )
        {
            for ( User& xUser : m_axUsers )
            {
                if ( Clock::now() < xUser.m_xNextLine )
                    continue;
                xUser.m_xNextLine += BETWEEN_LINES;
                ++m_iSaid;
                const std::string xNow = std::to_string( Clock::now().time_since_epoch().count() );
                xUser.Do( { { "command", Service_LobbyProtocol::SAY }, { "text", xNow + " and some more words to say" } } );
            }
            Think();
        }
        const auto xEnd = Clock::now() + std::chrono::seconds( 5 );
        while ( GetLost() > 0 && Clock::now() < xEnd )
            Think();
    }

    long GetLost() const { return m_iSaid * std::ssize( m_axUsers ) - std::ssize( m_xTimes.m_adMilliseconds ); }
    long GetMissing() const { return std::ranges::count( m_axUsers, false, &User::m_bThere ); }
    const Times& GetTimes() const { return m_xTimes; }

private:
    void Think()
    {
        for ( User& xUser : m_axUsers )
        {
            xUser.m_xEvents.Think();
            xUser.m_xCommands.Think();
            xUser.m_xCommands.Receive();
            while ( const std::optional<Json> xEvent = xUser.m_xEvents.Receive() )
                Take( xUser, *xEvent );
        }
        std::this_thread::sleep_for( std::chrono::milliseconds( 1 ) );
    }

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
            const long long llSaid = std::atoll( Service_Json::GetText( xEvent, "text" ).c_str() );
            m_xTimes.Add( Clock::time_point( Clock::duration( llSaid ) ) );
        }
    }

    int m_iRoom;
    std::vector<User> m_axUsers;
    long m_iSaid = 0;
    Times m_xTimes;
};

// Game servers, each on a socket of its own.
void ReportGames( uint16_t usPort, const std::atomic<bool>& bEnd )
{
    struct Game
    {
        Mireo_UdpSocket m_xSocket;
        uint32_t m_uToken = 0;
    };
    const Mireo_NetAddress xService{ Mireo_NetAddress::LOOPBACK, usPort };
    std::vector<Game> axGames( GAMES );
    for ( Game& xGame : axGames )
        xGame.m_xSocket.Open( {} );
    while ( !bEnd )
    {
        for ( Game& xGame : axGames )
        {
            uint8_t aucBuffer[256];
            Mireo_NetAddress xFrom;
            while ( const auto xDatagram = xGame.m_xSocket.Receive( aucBuffer, xFrom ) )
            {
                const auto xReceipt = Mireo_NetReport::Read( *xDatagram );
                xGame.m_uToken = xReceipt ? xReceipt->m_uToken : xGame.m_uToken;
            }
            const Mireo_NetQuery::Keys axKeys = { { "gamever", "3" }, { "gamemode", "openplaying" }, { "groupid", "1" } };
            xGame.m_xSocket.Send( xService, Mireo_NetReport{ Mireo_NetReport::REPORT, xGame.m_uToken, 0, {}, axKeys }.Write() );
        }
        std::this_thread::sleep_for( std::chrono::seconds( 2 ) );
    }
}
}

TEST( Bench, Service )
{
    std::vector<std::string> axOptions = { "--no-limits" };
    for ( int iRoom = 1; iRoom <= ROOMS; ++iRoom )
        axOptions.insert( axOptions.end(), { "--room", "Room " + std::to_string( iRoom ) } );
    const Test_RunningService xService( axOptions );

    std::vector<std::unique_ptr<Room>> apxRooms;
    for ( int iRoom = 1; iRoom <= ROOMS; ++iRoom )
        apxRooms.push_back( std::make_unique<Room>( iRoom ) );
    std::atomic<bool> bEnd = false;
    {
        std::jthread xGames( [&] { ReportGames( xService.GetPort(), bEnd ); } );
        std::barrier xAllThere( ROOMS );
        std::vector<std::jthread> axThreads;
        for ( const auto& pxRoom : apxRooms )
            axThreads.emplace_back( [&] { pxRoom->Enter(), xAllThere.arrive_and_wait(), pxRoom->Talk(); } );
        axThreads.clear();
        bEnd = true;
    }

    Times xChat;
    long iLost = 0, iMissing = 0;
    for ( const auto& pxRoom : apxRooms )
    {
        const std::vector<double>& adTimes = pxRoom->GetTimes().m_adMilliseconds;
        xChat.m_adMilliseconds.insert( xChat.m_adMilliseconds.end(), adTimes.begin(), adTimes.end() );
        iLost += pxRoom->GetLost();
        iMissing += pxRoom->GetMissing();
    }
    xChat.Print( "chat" );
    std::printf( "%ld lines lost, %ld users kept out, at most %ld MB\n", iLost, iMissing, xService.GetPeakMemory() / 1024 );
}
