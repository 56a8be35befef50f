// A hosted game is found, and tells of itself; strangers can neither harm a search nor use a server against others.

#include "Multiplayer/Mireo_GameSpy_QR2.h"
#include "Multiplayer/Mireo_GameSpy_ServerBrowsingSDK.h"
#include "Network/Mireo_GameSpy.h"
#include "Network/Mireo_NetPing.h"
#include "Network/Mireo_NetSearch.h"
#include "Support/Test_Support.h"
#include "Test_Session.h"

using Browser = Mireo_GameSpy_ServerBrowsingSDK;
using testing::ElementsAre;
using testing::Pair;

namespace
{
class Finding : public testing::Test
{
protected:
    Finding()
    {
        // Keeps the search on this machine, so that games hosted elsewhere on the network can't
        // turn up in the results.
        Mireo_NetSearch::s_bThisMachineOnly = true;
        Mireo_GameSpy_QR2::s_xProjectHooks = {
            .m_pfnDescribeGame =
                [] {
                    // The first test expects these again as keys: 39 as mapid, 32 as gametypeid,
                    // 900 as timelimit, and North with 3 as the first team.
                    return Mireo_AdvertisedGame{ u"Żuk", u"Hunt", 39, 32, 50, 900, { { u"North", 3 } } };
                },
            .m_pfnDescribePlayer =
                []( uint32_t ) {
                    return Mireo_AdvertisedPlayer{ 2, 7, 1 };
                }
        };
    }

    ~Finding() override
    {
        // The hooks are static and would outlive the test. Some tests start no session, hence the
        // question before End.
        Mireo_GameSpy_QR2::s_xProjectHooks = {};
        if ( Mireo_Network::IsInitialised() )
            Test_Session::End();
    }

    static void Host()
    {
        Mireo_Network::SetPlayingOnInternet( false );
        Test_Session::Host();
        Mireo_Network::SetHostName( u"Home" );
    }

    static uint16_t GetPort() { return Mireo_GameSpy_GT2::GetLocalPort(); }
};

std::map<std::string, std::string> ReadKeys( const std::vector<uint8_t>& aucAnswer )
{
    const auto xAnswer = Mireo_NetQuery::ReadAnswer( aucAnswer );
    // An answer that can't be read gives one odd key, which sets it apart from an answer without
    // keys.
    return xAnswer ? xAnswer->m_xKeys : std::map<std::string, std::string>{ { "damaged", "" } };
}
}

TEST_F( Finding, AServerIsFoundOnceWithTheLeastPing )
{
    Host();
    Mireo_NetSearch xSearch( { GetPort(), GetPort() }, 8 );
    ASSERT_TRUE( xSearch.Open() );
    xSearch.Start();

    // The first answer waits for 200 ms, and the second for 20.
    uint32_t uClock = 0;
    int iAnswers = 0;
    // The search is told the time by uClock alone, so the pings are exact however slowly the test
    // runs.
    const auto fnThink = [&] { xSearch.Think( uClock, [&]( Mireo_NetServer& ) { ++iAnswers; } ); };
    for ( const uint32_t uWait : { 200, 20 } )
    {
        fnThink();
        // The question went out in fnThink above, and the clock moves before the answer is read.
        // The search thus measures 200 ms in the first round and 20 in the second.
        uClock += uWait;
        const int iBefore = iAnswers;
        ASSERT_TRUE( Test_RunUntil( [&] { Mireo_GameSpy_GT2::ThinkSocket(), fnThink(); }, [&] { return iAnswers > iBefore; } ) );
        uClock += 250;
    }

    ASSERT_EQ( xSearch.GetServers().size(), 1u );
    const Mireo_NetServer& xServer = xSearch.GetServers().front();
    // Both answers came from one address: they make one entry, which keeps the lower ping.
    EXPECT_EQ( xServer.m_iPing, 20 );
    EXPECT_EQ( xServer.m_xAddress, ( Mireo_NetAddress{ Mireo_NetAddress::LOOPBACK, GetPort() } ) );
    // A missing key reads as "-", so the row for groupid checks that this key is not sent.
    const auto fnGet = [&]( const char* szKey ) { return xServer.m_xKeys.contains( szKey ) ? xServer.m_xKeys.at( szKey ) : "-"; };
    const std::pair<const char*, const char*> axExpected[] = {
        { "hostname", "Home" }, { "gamever", "3" },     { "mapname", "Żuk" }, { "numplayers", "0" },
        { "maxplayers", "8" },  { "password", "0" },    { "mapid", "39" },    { "gametypeid", "32" },
        { "groupid", "-" },     { "team_t0", "North" }, { "score_t0", "3" },  { "timelimit", "900" }
    };
    for ( const auto& [szKey, szValue] : axExpected )
        EXPECT_STREQ( fnGet( szKey ).c_str(), szValue ) << szKey;
}

TEST_F( Finding, AllServersOfALongListAreAskedAtOnce )
{
    std::array<Mireo_UdpSocket, 40> axSockets;
    // A list leaves its elements in place while it grows, so a server handed to xPings stays at
    // its address. In a vector, emplace_back could move it.
    std::list<Mireo_NetServer> xServers;
    Mireo_NetPing xPings;
    for ( Mireo_UdpSocket& xSocket : axSockets )
    {
        ASSERT_TRUE( xSocket.Open( { Mireo_NetAddress::LOOPBACK, 0 } ) );
        xServers.emplace_back().m_xAddress = { Mireo_NetAddress::LOOPBACK, xSocket.GetPort() };
        xPings.Add( xServers.back() );
    }
    // One Think for each server at 16 ms a frame: the clock reads 624 ms in the last of the 40.
    for ( uint32_t uFrame = 0; uFrame < axSockets.size(); ++uFrame )
        xPings.Think( uFrame * 16 );

    uint8_t aucBuffer[Mireo_NetQuery::MAX_SIZE];
    Mireo_NetAddress xFrom;
    for ( Mireo_UdpSocket& xSocket : axSockets )
        EXPECT_TRUE( Test_RunUntil( [] {}, [&] { return xSocket.Receive( aucBuffer, xFrom ).has_value(); } ) );
}

TEST_F( Finding, AServerIsNoWeapon )
{
    Host();
    Test_Peer xStranger;
    const std::vector<uint8_t> aucQuestion = Mireo_NetQuery::WriteQuestion( 5 );
    for ( int i = 0; i < 100; ++i )
        xStranger.m_xSocket.SendRaw( { Mireo_NetAddress::LOOPBACK, GetPort() }, aucQuestion );
    // Of 100 questions from one address, 20 are answered. This wait ends at 20, and the further
    // rounds below give a 21st the chance to arrive.
    ASSERT_TRUE( Test_RunUntil( [&] { Mireo_GameSpy_GT2::ThinkSocket(), xStranger.Think(); },
                                [&] { return xStranger.m_aaucDatagrams.size() >= 20; } ) );
    for ( int i = 0; i < 20; ++i )
        Mireo_GameSpy_GT2::ThinkSocket(), xStranger.Think();
    EXPECT_EQ( xStranger.m_aaucDatagrams.size(), 20u );

    const Mireo_NetQuery::Keys axKeys = { { "a", "1" }, { "name", "a long one" }, { "b", "2" } };
    // An answer may not be longer than its question, so that a server never sends back more than
    // it was sent. The question is cut to lengths from nothing up to 1350 bytes.
    for ( const size_t uSize : { 0, 6, 7, 10, 11, 15, 20, 1350 } )
        EXPECT_LE( Mireo_NetQuery::WriteAnswer( std::span( aucQuestion ).first( uSize ), 1, axKeys ).size(), uSize );
    // What does not fit is left out: in 20 bytes only the first pair comes through, and the answer
    // can still be read.
    const auto aucShort = Mireo_NetQuery::WriteAnswer( std::span( aucQuestion ).first( 20 ), 1, axKeys );
    EXPECT_THAT( ReadKeys( aucShort ), ElementsAre( Pair( "a", "1" ) ) );
}

TEST_F( Finding, DamagedDatagramsAreDropped )
{
    Host();
    const std::vector<uint8_t> aucQuestion = Mireo_NetQuery::WriteQuestion( 5 );
    const std::vector<uint8_t> aucAnswer =
        Mireo_NetQuery::WriteAnswer( aucQuestion, 1, { { "gamever", "3" }, { "hostname", "Żuk" } } );
    EXPECT_EQ( ReadKeys( aucAnswer ).size(), 2u );

    Browser::InitialiseList( 4 );
    Test_Fuzz( aucAnswer, 20000, []( std::span<const uint8_t> aucDamaged ) {
        const auto xAnswer = Mireo_NetQuery::ReadAnswer( aucDamaged );
        if ( !xAnswer )
            return;
        const Mireo_NetServer xServer{ {}, 1, 10, xAnswer->m_xKeys };
        Browser::AddServer( xServer );
        Mireo_UnicodeChar wszName[8];
        for ( int iServer = 0; iServer < Browser::GetNumberOfServers(); ++iServer )
            Browser::GetServerNameW( iServer, wszName );
        // Taken out again, so that each round starts with the list as it was.
        Browser::RemoveServer( xServer );
    } );
    Browser::ShutdownList();
    Test_Fuzz( aucQuestion, 20000, []( std::span<const uint8_t> aucDamaged ) {
        Mireo_GameSpy_QR2::ProcessQuery( { Mireo_NetAddress::LOOPBACK, 9 }, aucDamaged );
    } );
    EXPECT_NO_REPORTS();
}

TEST_F( Finding, OnlyGamesThatCanBePlayedAreListed )
{
    const auto fnMake = []( const char* szVersion, int iPing ) {
        Mireo_NetServer xServer;
        xServer.m_iPing = iPing;
        if ( szVersion )
            xServer.m_xKeys["gamever"] = szVersion;
        return xServer;
    };
    // 150 ms is just within the maximum set below and 151 just beyond it. Version 2 is not this
    // game's, while a server that names no version is listed.
    const struct
    {
        Mireo_NetServer m_xServer;
        bool m_bListed;
    } axCases[] = {
        { fnMake( "3", 150 ), true }, { fnMake( "3", 151 ), false }, { fnMake( "2", 10 ), false }, { fnMake( nullptr, 10 ), true }
    };

    Mireo_GameSpy::SetGameVersion( TEST_GAME_VERSION );
    Browser::InitialiseList( 4 );
    Browser::SetMaximumPing( 150 );
    for ( const auto& [xServer, bListed] : axCases )
    {
        const int iBefore = Browser::GetNumberOfServers();
        Browser::AddServer( xServer );
        Browser::AddServer( xServer );
        // Each server was added twice and may count once. The bool becomes 1 or 0 here, so a
        // second entry would fail as well as a missing one.
        EXPECT_EQ( Browser::GetNumberOfServers() - iBefore, bListed );
    }

    Browser::ResetFilter();
    EXPECT_TRUE( Browser::AddNotFullFilter() );
    EXPECT_TRUE( Browser::AddStringFilter( Browser::KeyType_HostName, u"Ann's", true ) );
    // The version stands in the filter although only two conditions were added. The apostrophe is
    // doubled, as in SQL, so that it does not end the text.
    const std::string xFilter = "gamever = 3 and numplayers < maxplayers and hostname like '%Ann''s%'";
    // 200 characters are too many. The call fails, and the filter, compared after it, must be as
    // it was before.
    EXPECT_FALSE( Browser::AddStringFilter( Browser::KeyType_MapName, std::u16string( 200, u'x' ).c_str(), false ) );
    EXPECT_EQ( Browser::GetFilter(), xFilter );
    Browser::ShutdownList();
}
