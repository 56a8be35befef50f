// What a mission's report does to the score tables, and how players leaf through them.

#include "Test_RunningService.h"

#include "Multiplayer/Mireo_GameSpy_GP.h"
#include "Multiplayer/Mireo_GameSpy_HTTP.h"
#include "Multiplayer/Mireo_GameSpy_StatLogging.h"
#include "Multiplayer/Tovak_OnlineScore.h"
#include "Network/Mireo_GameSpy.h"
#include "Network/Mireo_Network_StatLogging.h"
#include "Service/Service_Protocol.h"
#include "Test_Database.h"

using Presence = Mireo_GameSpy_GP;
using Scores = std::vector<Tovak_OnlineScore>;

namespace
{
std::string Fetch( const std::string& xPage )
{
    Mireo_GameSpy::Initialise();
    EXPECT_TRUE( Mireo_GameSpy_HTTP::StartDownload( Mireo_GameSpy_HTTP::GetScoreAddress() + xPage ) );
    EXPECT_TRUE( Test_Await( [] { return Mireo_GameSpy_HTTP::Update(), Mireo_GameSpy_HTTP::IsDownloadComplete(); } ) );
    EXPECT_FALSE( Mireo_GameSpy_HTTP::HasErrorOccurred() );
    const std::string xText( Mireo_GameSpy_HTTP::GetData(), Mireo_GameSpy_HTTP::GetDataSize() );
    Mireo_GameSpy_HTTP::FreeData();
    return xText;
}

Scores FetchMission( const std::string& xQuestion )
{
    const auto axScores = Tovak_OnlineScore::ReadMissionPage( Fetch( "mission.asp?mission=3&" + xQuestion ) );
    EXPECT_TRUE( axScores );
    return axScores.value_or( Scores() );
}

// Of Ann's or Bob's mission. What isn't named is 0.
void FillReport( int iMission, int iDifficulty, const std::map<std::string_view, int>& xEvents, int iTotal )
{
    Mireo_Network_StatLogging::Start();
    Mireo_Network_StatLogging::NewGame();
    Mireo_Network_StatLogging::SetInt( "mission", iMission );
    for ( const char* szEvent : { "twoforone", "threeforone", "fourforone", "silentkill", "covertkill", "2covertkill",
                                  "3coverkill", "headshot", "moving", "healthlost", "accuracy", "longestshot", "pinpull" } )
        Mireo_Network_StatLogging::SetPlayerInt( szEvent, xEvents.contains( szEvent ) ? xEvents.at( szEvent ) : 0, 0 );
    Mireo_Network_StatLogging::SetPlayerInt( "difficulty", iDifficulty, 0 );
    Mireo_Network_StatLogging::SetPlayerInt( "total", iTotal, 0 );
}

bool SendReport()
{
    Mireo_Network_StatLogging::EndGame();
    std::optional<bool> bTaken;
    EXPECT_TRUE( Test_Await( [&] { return ( bTaken = Mireo_Network_StatLogging::TakeAnswer() ).has_value(); } ) );
    Mireo_Network_StatLogging::Shutdown();
    return *bTaken;
}

bool Report( int iMission, int iTotal )
{
    FillReport( iMission, 2, { { "headshot", iTotal } }, iTotal );
    return SendReport();
}

void CreateProfile( const char16_t* wszNickname )
{
    Presence::Restart();
    Presence::CreateProfile( wszNickname, u"a@b", u"secret" );
    EXPECT_TRUE( Test_Await( [] { return Presence::Update(), !Presence::IsPending(); } ) );
    ASSERT_TRUE( Presence::IsLoggedIn() );
}
}

TEST( Scores, TheBestOfEachPlayerCountsAndNobodyReportsForAnother )
{
    const Test_RunningService xService( { "--no-limits" } );
    CreateProfile( u"Ann" );
    const int iAnn = Presence::GetCurrentProfileID();
    const std::string xOwn = "rows=1&pid=" + std::to_string( iAnn );
    EXPECT_TRUE( FetchMission( xOwn ).empty() );
    for ( const int iTotal : { 700, 700, 300 } )
        EXPECT_TRUE( Report( 3, iTotal ) );
    EXPECT_FALSE( Report( 3, -1 ) );
    EXPECT_FALSE( Report( 10, 700 ) );
    EXPECT_TRUE( Report( 4, 50 ) );
    const Scores axOwn = FetchMission( xOwn );
    ASSERT_EQ( axOwn.size(), 1u );
    EXPECT_EQ( axOwn[0].m_iTotal, 700 );
    EXPECT_EQ( axOwn[0].m_iDifficulty, 2 );
    EXPECT_EQ( axOwn[0].m_aiEventPoints[TOVAK_FAME_REMARKABLE_SHOT], 700 );
    EXPECT_EQ( axOwn[0].m_xNickname, "Ann" );

    // On a tie the earlier one leads. The sums are ranked too.
    CreateProfile( u"Bob" );
    EXPECT_TRUE( Report( 3, 700 ) );
    const Scores axTop = FetchMission( "rows=20&pid=-1" );
    ASSERT_EQ( axTop.size(), 2u );
    EXPECT_EQ( axTop[1].m_xNickname, "Bob" );
    EXPECT_EQ( axTop[1].m_iRank, 2 );
    EXPECT_EQ( Fetch( "score.asp?rows=20&pid=-1" ), "TovakScore|1|Ann|" + std::to_string( iAnn ) + "|750|2|Bob|" +
                                                        std::to_string( Presence::GetCurrentProfileID() ) + "|700|" );

    // Bob is logged in, and says that he is Ann.
    FillReport( 3, 2, { { "headshot", 9999 } }, 9999 );
    std::string xFalseReport = Mireo_GameSpy_StatLogging::BuildSnapshot();
    const std::string xBob = "\\pid_0\\" + std::to_string( Presence::GetCurrentProfileID() );
    ASSERT_NE( xFalseReport.find( xBob ), std::string::npos );
    xFalseReport.replace( xFalseReport.find( xBob ), xBob.size(), "\\pid_0\\" + std::to_string( iAnn ) );
    Mireo_NetLink xLink;
    EXPECT_EQ( Test_Ask( xLink, Service_Protocol::SNAPSHOT, { { "text", xFalseReport } } )["code"], Service_Protocol::REFUSED );
    EXPECT_EQ( FetchMission( "rows=1&pid=-1" ).front().m_iTotal, 700 );
    Presence::Shutdown();
}

TEST( Scores, OnlyWhatAMissionCanHoldIsListed )
{
    const Test_RunningService xService( { "--no-limits" } );
    CreateProfile( u"Ann" );
    const struct
    {
        const char* m_szWhat;
        std::map<std::string_view, int> m_xEvents;
        int m_iDifficulty, m_iTotal;
        bool m_bPossible;
    } axCases[] = {
        { "a good shot on the hardest",
          { { "headshot", 8000 }, { "healthlost", 5000 }, { "longestshot", 9990 } },
          3,
          22990,
          true },
        { "on the easiest, after a late save", { { "twoforone", 338 }, { "accuracy", 4800 } }, 0, 5138, true },
        { "nothing, with cheats", {}, 4, 0, true },
        { "points for nothing", {}, 3, INT32_MAX, false },
        { "more than the events give", { { "headshot", 800 } }, 3, 801, false },
        { "more shots than a mission has men", { { "headshot", 60000 }, { "moving", 60000 } }, 3, 120000, false },
        { "a bonus for more than full health", { { "healthlost", 5001 } }, 3, 5001, false },
        { "as on the hardest, on the easiest", { { "longestshot", 9990 } }, 0, 9990, false },
        { "less than nothing", { { "headshot", 8000 }, { "moving", -800 } }, 3, 7200, false },
        { "a sum that runs over", { { "headshot", INT32_MAX }, { "moving", INT32_MAX }, { "pinpull", 2 } }, 3, 0, false },
    };
    for ( const auto& [szWhat, xEvents, iDifficulty, iTotal, bPossible] : axCases )
    {
        FillReport( 3, iDifficulty, xEvents, iTotal );
        EXPECT_EQ( SendReport(), bPossible ) << szWhat;
    }
    Presence::Shutdown();
}

// Leafing on by the score of the last and the first row, as the game does, reaches everybody once, though fifty are tied.
TEST( Scores, PagesLeadThroughTheWholeTable )
{
    constexpr int PLAYERS = 1000;
    Test_RunningService xService( { "--no-limits" } );
    xService.Stop();
    Test_AddScores( xService.GetData(), PLAYERS );
    xService.Start();

    Scores axPage = FetchMission( "rows=20&pid=-1" );
    for ( int iLast = 0; iLast < PLAYERS; )
    {
        for ( size_t u = 1; u < axPage.size(); ++u )
            ASSERT_EQ( axPage[u].m_iRank, axPage[u - 1].m_iRank + 1 );
        ASSERT_GT( axPage.back().m_iRank, iLast ) << "no way down";
        iLast = axPage.back().m_iRank;
        axPage = FetchMission( "rows=20&score=" + std::to_string( axPage.back().m_iTotal ) );
    }
    for ( int iFirst = axPage.front().m_iRank; iFirst > 1; iFirst = axPage.front().m_iRank )
    {
        axPage = FetchMission( "rows=20&score=" + std::to_string( axPage.front().m_iTotal ) );
        ASSERT_LT( axPage.front().m_iRank, iFirst ) << "no way up";
    }

    // Around a player, who stands in the middle.
    axPage = FetchMission( "rows=20&pid=500" );
    EXPECT_EQ( axPage.size(), 20u );
    EXPECT_THAT( axPage, testing::Contains( testing::Field( &Tovak_OnlineScore::m_iProfile, 500 ) ) );
}

TEST( Scores, ADamagedPageIsNoPage )
{
    const std::string xRow = "1|Ann|7|1|2|3|4|5|6|7|8|9|10|11|12|13|2|700|";
    EXPECT_EQ( Tovak_OnlineScore::ReadMissionPage( "tovakmission|" + xRow )->front().m_iTotal, 700 );
    EXPECT_TRUE( Tovak_OnlineScore::ReadMissionPage( "TovakMission|" )->empty() );
    for ( const std::string& xPage :
          { std::string(), std::string( "<html>" ), "TovakScore|" + xRow, "TovakMission|" + xRow + "2|",
            "TovakMission|" + xRow.substr( 0, xRow.size() - 1 ), "TovakMission|0" + xRow.substr( 1 ),
            "TovakMission|x" + xRow.substr( 1 ), "TovakMission|2147483647" + xRow.substr( 1 ) } )
        EXPECT_FALSE( Tovak_OnlineScore::ReadMissionPage( xPage ) ) << xPage;
}

// The report's form: whose a figure is, and that a value can't become a key.
TEST( Scores, AReportNumbersItsPlayersAndKeepsFirstValues )
{
    Mireo_Network_StatLogging::NewGame();
    EXPECT_TRUE( Mireo_Network_StatLogging::SetPlayerInt( "total", 5, 40 ) );
    EXPECT_TRUE( Mireo_Network_StatLogging::SetPlayerInt( "total", 6, 7 ) );
    EXPECT_FALSE( Mireo_Network_StatLogging::SetPlayerInt( "total", 9, 40 ) );
    Mireo_Network_StatLogging::SetInt( "frags", 3, MIREO_GUID_UNREGISTERED, 2 );
    Mireo_Network_StatLogging::SetString( "map", "a\\total_0\\99" );
    EXPECT_EQ( Mireo_GameSpy_StatLogging::BuildSnapshot(),
               "\\hostname\\VantarHost\\total_0\\5\\total_1\\6\\frags_t0\\3\\map\\atotal_099\\pid_0\\-1\\pid_1\\-1\\auth_0\\"
               "\\auth_1\\" );
}
