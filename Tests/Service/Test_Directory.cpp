// Games that report to the service are listed for a browser elsewhere, as far as its filter lets them.

#include "Multiplayer/Mireo_GameSpy_ServerBrowsingSDK.h"
#include "Network/Mireo_GameSpy.h"
#include "Network/Mireo_NetReport.h"
#include "Network/Mireo_UdpSocket.h"
#include "Test_RunningService.h"

#include <chrono>

using Browser = Mireo_GameSpy_ServerBrowsingSDK;

namespace
{
// A game server's side of both conversations: it reports to the service, and answers browsers.
class ReportingGame
{
public:
    ReportingGame( const Mireo_NetQuery::Keys& axKeys, bool bAnswers ) : m_axKeys( axKeys ), m_bAnswers( bAnswers )
    {
        // These are the same for all games. The version must be the one that the tests give to
        // SetGameVersion, so that the browser asks for these games.
        m_axKeys.insert( m_axKeys.end(), { { "gamever", "3" }, { "gamemode", "openplaying" }, { "maxplayers", "8" } } );
        // Port 0 lets the system choose, so several games can run side by side. Reports and
        // answers go through this one socket, for browsers are sent to the address that the
        // service hears the reports from.
        EXPECT_TRUE( m_xSocket.Open( { Mireo_NetAddress::LOOPBACK, 0 } ) );
    }

    void Think( uint16_t usService )
    {
        uint8_t aucBuffer[Mireo_NetQuery::MAX_SIZE];
        Mireo_NetAddress xFrom;
        while ( const auto xDatagram = m_xSocket.Receive( aucBuffer, xFrom ) )
        {
            // Receipts and browsers' questions arrive at the same socket, and are told apart by
            // whether they can be read as a receipt. Whatever else comes is taken for a question.
            const std::optional<Mireo_NetReport> xReport = Mireo_NetReport::Read( *xDatagram );
            if ( xReport && xReport->m_eKind == Mireo_NetReport::RECEIPT )
                m_uToken = xReport->m_uToken;
            else if ( m_bAnswers )
                m_xSocket.Send( xFrom, Mireo_NetQuery::WriteAnswer( *xDatagram, 1, m_axKeys ) );
        }
        // The first report goes out with token 0; the second waits until a receipt has brought a
        // token, and repeats it. After these two the game reports no more, however often it
        // thinks.
        if ( m_iReports < 2 && ( m_iReports == 0 || m_uToken != 0 ) )
        {
            ++m_iReports;
            const Mireo_NetReport xReport = { Mireo_NetReport::REPORT, m_uToken, 0, {}, m_axKeys };
            m_xSocket.Send( { Mireo_NetAddress::LOOPBACK, usService }, xReport.Write() );
        }
    }

    // Says that the second report has been sent, not that the service has read it.
    bool IsListed() const { return m_iReports == 2; }

private:
    Mireo_NetQuery::Keys m_axKeys;
    bool m_bAnswers;
    Mireo_UdpSocket m_xSocket;
    uint32_t m_uToken = 0;
    int m_iReports = 0;
};

std::vector<std::string> ListNames()
{
    std::vector<std::string> axNames;
    for ( int iServer = 0; iServer < Browser::GetNumberOfServers(); ++iServer )
        axNames.emplace_back( Browser::GetServerName( iServer ) );
    return axNames;
}
}

TEST( ServiceDirectory, TheFilterActsOnWhatTheServiceKnows )
{
    const Test_RunningService xService;
    // The one behind the router is listed last, as nobody hears from it: then all others have been, too.
    ReportingGame axGames[] = { { { { "hostname", "Full" }, { "numplayers", "8" }, { "mapid", "39" } }, true },
                                { { { "hostname", "Ann's game" }, { "numplayers", "2" }, { "mapid", "39" } }, true },
                                { { { "hostname", "Bob" }, { "numplayers", "3" }, { "mapid", "40" } }, true },
                                { { { "hostname", "Router's" }, { "numplayers", "3" }, { "mapid", "40" } }, false } };
    // Games and browser share one thread, so while the browser waits for answers the games must be
    // given their turn as well.
    const auto fnThink = [&] {
        for ( ReportingGame& xGame : axGames )
            xGame.Think( xService.GetPort() );
        if ( Browser::IsInitialised() )
            Browser::Think();
    };
    ASSERT_TRUE( Test_Await( [&] { return fnThink(), std::ranges::all_of( axGames, &ReportingGame::IsListed ); } ) );

    // The names stand in the order of the alphabet, as the list is sorted before it is compared.
    // The minimum of 3 drops Ann's game with its 2 players, and "R'S" finds "Router's" whatever
    // the case of its letters, while "Ann's game" has no r before its apostrophe.
    const struct
    {
        void ( *m_pfnFilter )();
        std::vector<std::string> m_axExpected;
    } axCases[] = {
        { [] { Browser::AddNotFullFilter(); }, { "Ann's game", "Bob", "Router's" } },
        { [] { Browser::AddMinPlayersFilter( 3 ); }, { "Bob", "Full", "Router's" } },
        { [] { Browser::AddStringFilter( Browser::KeyType_HostName, u"R'S", true ); }, { "Router's" } },
        { [] { Browser::AddStringFilter( Browser::KeyType_HostName, u"Router's", false ); }, { "Router's" } },
        { [] { Browser::AddIntFilter( Browser::KeyType_MapId, Browser::COMPARE_NOT_EQUAL, 39 ); }, { "Bob", "Router's" } },
    };
    Mireo_GameSpy::SetGameVersion( 3 );
    for ( const auto& [pfnFilter, axExpected] : axCases )
    {
        // The filter is added between Initialise and Refresh, and each case starts afresh: the
        // second expects "Full" again, which the first has filtered out.
        Browser::Initialise( false, 10, 16 );
        pfnFilter();
        Browser::Refresh();
        // The waiting ends with "Router's", so that name has to pass the filter of each case, also
        // of one that is added later.
        EXPECT_TRUE( Test_Await( [&] { return fnThink(), std::ranges::count( ListNames(), "Router's" ) > 0; } ) )
            << Browser::GetFilter();
        Browser::SortServers( Browser::KeyType_HostName, true );
        EXPECT_EQ( ListNames(), axExpected ) << Browser::GetFilter();
        Browser::Shutdown();
    }
}

TEST( ServiceDirectory, AGameThatReportsNoMoreIsForgotten )
{
    const Test_RunningService xService( { "--forget", "2" } );
    ReportingGame xGame( { { "hostname", "Ann's game" } }, true );
    ASSERT_TRUE( Test_Await( [&] { return xGame.Think( xService.GetPort() ), xGame.IsListed(); } ) );
    // One look at the list, which takes half a second at most and ends early when a server turns
    // up. The game thinks meanwhile so that it can answer the browser; having sent its two
    // reports, it does not renew its entry by that.
    const auto fnIsListed = [&] {
        Browser::Initialise( false, 10, 16 );
        Browser::Refresh();
        const auto xEnd = std::chrono::steady_clock::now() + std::chrono::milliseconds( 500 );
        while ( Browser::GetNumberOfServers() == 0 && std::chrono::steady_clock::now() < xEnd )
        {
            xGame.Think( xService.GetPort() );
            Browser::Think();
        }
        const bool bFound = Browser::GetNumberOfServers() > 0;
        Browser::Shutdown();
        return bFound;
    };
    Mireo_GameSpy::SetGameVersion( 3 );
    // Looks are repeated in both directions: first until the service has taken in the second
    // report, then until it has dropped the game for its silence.
    EXPECT_TRUE( Test_Await( fnIsListed ) );
    EXPECT_TRUE( Test_Await( [&] { return !fnIsListed(); } ) );
}
