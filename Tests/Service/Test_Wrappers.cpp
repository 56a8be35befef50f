// What the menus ask of the service: whether it is up, for a newer version, and for pages.

#include "Multiplayer/Mireo_GameSpy_HTTP.h"
#include "Network/Mireo_GameSpy.h"
#include "Network/Mireo_GameSpy_Available.h"
#include "Network/Mireo_GameSpy_Patch.h"
#include "Service/Service_Protocol.h"
#include "Test_RunningService.h"

#include <fstream>

using HTTP = Mireo_GameSpy_HTTP;

namespace
{
Mireo_Availability AwaitAvailability()
{
    Mireo_GameSpy_Available::Start( "vantaroskel" );
    Mireo_Availability eAnswer = MIREO_AVAILABILITY_UNKNOWN;
    EXPECT_TRUE( Test_Await( [&] { return ( eAnswer = Mireo_GameSpy_Available::Poll() ) != MIREO_AVAILABILITY_UNKNOWN; } ) );
    return eAnswer;
}

bool Download( const std::string& xPath )
{
    return HTTP::StartDownload( Mireo_NetLink::GetServiceAddress() + xPath ) &&
           Test_Await( [] { return HTTP::Update(), HTTP::IsDownloadComplete(); } );
}
}

TEST( ServiceWrappers, AvailabilityFollowsTheService )
{
    Test_RunningService xService;
    EXPECT_EQ( AwaitAvailability(), MIREO_AVAILABILITY_AVAILABLE );
    EXPECT_TRUE( Mireo_GameSpy_Available::IsServiceWithinReach() ) << "on this machine, whatever network it has";
    xService.Stop();
    EXPECT_EQ( AwaitAvailability(), MIREO_AVAILABILITY_UNAVAILABLE );
    xService.m_xSettings.Set( "OnlineService", "" );
    EXPECT_EQ( AwaitAvailability(), MIREO_AVAILABILITY_UNAVAILABLE );
    EXPECT_FALSE( Mireo_GameSpy_Available::IsServiceWithinReach() );
}

TEST( ServiceWrappers, TheOperatorOffersAPatchToOlderGamesOnly )
{
    const Test_RunningService xService;
    const std::string xPatch = "4 https://127.0.0.1/four\n";
    std::ofstream( xService.GetData() / "patch" ) << xPatch;
    for ( const int iVersion : { 3, 4 } )
    {
        ASSERT_TRUE( Mireo_GameSpy_Patch::Start( "vantaroskel", iVersion ) );
        std::optional<Mireo_GameSpy_Patch::Answer> xAnswer;
        ASSERT_TRUE( Test_Await( [&] { return ( xAnswer = Mireo_GameSpy_Patch::Poll() ).has_value(); } ) );
        EXPECT_EQ( xAnswer->m_bAvailable, iVersion == 3 );
        EXPECT_EQ( xAnswer->m_xAddress, iVersion == 3 ? "https://127.0.0.1/four" : "" );
    }
}

TEST( ServiceWrappers, OnePageAtATimeIsFetchedAndKept )
{
    Test_RunningService xService;
    Mireo_GameSpy::Initialise();
    ASSERT_TRUE( HTTP::StartDownload( Mireo_NetLink::GetServiceAddress() + Service_Protocol::STATUS ) );
    EXPECT_FALSE( HTTP::StartDownload( Mireo_NetLink::GetServiceAddress() + "/nothing" ) );
    EXPECT_REPORT( "download already in progress" );
    EXPECT_TRUE( Test_Await( [] { return HTTP::Update(), HTTP::IsDownloadComplete(); } ) );
    EXPECT_FALSE( HTTP::HasErrorOccurred() );
    EXPECT_EQ( HTTP::GetProgress(), 1.0f );
    EXPECT_THAT( std::string( HTTP::GetData(), HTTP::GetDataSize() ), testing::HasSubstr( "127.0.0.1" ) );

    EXPECT_TRUE( Download( "/nothing" ) );
    EXPECT_EQ( HTTP::GetResult(), HTTP::RESULT_FAILED );
    EXPECT_EQ( HTTP::GetDataSize(), 0u );
    xService.Stop();
    EXPECT_TRUE( Download( Service_Protocol::STATUS ) );
    EXPECT_EQ( HTTP::GetResult(), HTTP::RESULT_BROKEN_LINE ) << "worth another try";

    EXPECT_FALSE( HTTP::StartDownload( "http://127.0.0.1/" ) );
    EXPECT_REPORT( "ghttpGetEx returned an error" );
    Mireo_GameSpy::Shutdown();
    HTTP::Update();
    EXPECT_REPORT( "HTTP not initialised" );
}
