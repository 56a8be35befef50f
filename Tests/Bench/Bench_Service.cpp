// The online service under load, with all its clients on the same machine: what they measure contains their own delays.

#include "Core/Mireo_Os.h"
#include "Network/Mireo_NetReport.h"
#include "Network/Mireo_NetTransfer.h"
#include "Network/Mireo_UdpSocket.h"
#include "Service/Service_LobbyProtocol.h"
#include "Service/Service_Protocol.h"
#include "Service/Test_RunningService.h"

#include <curl/curl.h>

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

// A user's stream of events, and the line of his commands.
struct User
{
    CURL* m_pxEvents = curl_easy_init();
    CURL* m_pxCommands = curl_easy_init();
    std::string m_xReceived, m_xNickname, m_xCommand, m_xToken;
    Clock::time_point m_xNextLine;
    bool m_bThere = false;

    User() = default;
    User( const User& ) = delete;
    User& operator=( const User& ) = delete;
    ~User() { curl_easy_cleanup( m_pxEvents ), curl_easy_cleanup( m_pxCommands ); }
};

// Everybody in one room, on a thread that sleeps until something comes. Each line bears the time at which it was said.
class Room
{
public:
    explicit Room( int iRoom ) : m_iRoom( iRoom ), m_axUsers( USERS_PER_ROOM ) {}
    ~Room()
    {
        for ( const User& xUser : m_axUsers )
            curl_multi_remove_handle( m_pxLines, xUser.m_pxEvents ), curl_multi_remove_handle( m_pxLines, xUser.m_pxCommands );
        curl_multi_cleanup( m_pxLines );
    }
    Room( const Room& ) = delete;
    Room& operator=( const Room& ) = delete;

    void Enter()
    {
        for ( size_t u = 0; u < m_axUsers.size(); ++u )
        {
            User& xUser = m_axUsers[u];
            xUser.m_xNickname = R"({"nickname":"user)" + std::to_string( m_iRoom ) + '-' + std::to_string( u ) + "\"}";
            curl_easy_setopt( xUser.m_pxEvents, CURLOPT_WRITEFUNCTION, &Receive );
            curl_easy_setopt( xUser.m_pxEvents, CURLOPT_WRITEDATA, &xUser.m_xReceived );
            Post( xUser.m_pxEvents, Service_Protocol::LOBBY, xUser.m_xNickname );
        }
        const auto xEnd = Clock::now() + std::chrono::seconds( 60 );
        while ( !std::ranges::all_of( m_axUsers, &User::m_bThere ) && Clock::now() < xEnd )
            Think( 100 );
    }

    void Talk()
    {
        const auto xStart = Clock::now();
        for ( size_t u = 0; u < m_axUsers.size(); ++u )
            m_axUsers[u].m_xNextLine = xStart + u * BETWEEN_LINES / m_axUsers.size();
        while ( Clock::now() < xStart + DURATION )
        {
            const auto xNext = std::ranges::min_element( m_axUsers, {}, &User::m_xNextLine );
            if ( Clock::now() >= xNext->m_xNextLine )
            {
                xNext->m_xNextLine += BETWEEN_LINES;
                ++m_iSaid;
                const std::string xNow = std::to_string( Clock::now().time_since_epoch().count() );
                Do( *xNext, { { "command", Service_LobbyProtocol::SAY }, { "text", xNow + " and some more words to say" } } );
            }
            const auto xLeft = std::chrono::duration_cast<std::chrono::milliseconds>(
                std::ranges::min_element( m_axUsers, {}, &User::m_xNextLine )->m_xNextLine - Clock::now() );
            Think( std::clamp( int( xLeft.count() ), 1, 100 ) );
        }
        const auto xEnd = Clock::now() + std::chrono::seconds( 5 );
        while ( GetLost() > 0 && Clock::now() < xEnd )
            Think( 100 );
    }

    long GetLost() const { return m_iSaid * std::ssize( m_axUsers ) - std::ssize( m_xTimes.m_adMilliseconds ); }
    long GetMissing() const { return std::ranges::count( m_axUsers, false, &User::m_bThere ); }
    const Times& GetTimes() const { return m_xTimes; }

private:
    static size_t Receive( const char* pcBytes, size_t, size_t uBytes, void* pReceived )
    {
        static_cast<std::string*>( pReceived )->append( pcBytes, uBytes );
        return uBytes;
    }
    static size_t Ignore( const char*, size_t, size_t uBytes, void* ) { return uBytes; }

    void Post( CURL* pxLine, const char* szPath, const std::string& xBody )
    {
        const std::string xAddress = Mireo_NetLink::GetServiceAddress() + szPath;
        curl_multi_remove_handle( m_pxLines, pxLine );
        curl_easy_setopt( pxLine, CURLOPT_URL, xAddress.c_str() );
        curl_easy_setopt( pxLine, CURLOPT_PROXY, "" );
        curl_easy_setopt( pxLine, CURLOPT_SSL_VERIFYPEER, 0L );
        curl_easy_setopt( pxLine, CURLOPT_SSL_VERIFYHOST, 0L );
        curl_easy_setopt( pxLine, CURLOPT_POSTFIELDS, xBody.c_str() );
        curl_multi_add_handle( m_pxLines, pxLine );
    }

    void Do( User& xUser, Json xCommand )
    {
        xCommand["token"] = xUser.m_xToken;
        xUser.m_xCommand = Service_Json::Write( xCommand );
        curl_easy_setopt( xUser.m_pxCommands, CURLOPT_WRITEFUNCTION, &Ignore );
        Post( xUser.m_pxCommands, Service_Protocol::LOBBY_DO, xUser.m_xCommand );
    }

    void Think( int iMilliseconds )
    {
        int iRunning = 0;
        curl_multi_poll( m_pxLines, nullptr, 0, iMilliseconds, nullptr );
        curl_multi_perform( m_pxLines, &iRunning );
        for ( User& xUser : m_axUsers )
        {
            for ( size_t uEnd; ( uEnd = xUser.m_xReceived.find( '\n' ) ) != std::string::npos; )
            {
                if ( uEnd > 0 )
                    Take( xUser, Json::parse( xUser.m_xReceived.substr( 0, uEnd ) ) );
                xUser.m_xReceived.erase( 0, uEnd + 1 );
            }
        }
    }

    void Take( User& xUser, const Json& xEvent )
    {
        const std::string xName = Service_Json::GetText( xEvent, "event" );
        if ( xName == Service_LobbyProtocol::WELCOME )
        {
            xUser.m_xToken = Service_Json::GetText( xEvent, "token" );
            Do( xUser, { { "command", Service_LobbyProtocol::JOIN }, { "room", m_iRoom } } );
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
    CURLM* m_pxLines = curl_multi_init();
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
