// How a game server reports to the service.

#include "Multiplayer/Mireo_GameSpy_Heartbeat.h"
#include "Network/Mireo_UdpSocket.h"
#include "Support/Test_Clock.h"
#include "Support/Test_Support.h"
#include "Support/Test_Variables.h"

TEST( Heartbeat, AChangeIsReportedUntilItsOwnReceiptComes )
{
    constexpr Mireo_NetAddress SERVICE = { Mireo_NetAddress::LOOPBACK, 9 };
    Test_Settings xSettings;
    xSettings.Set( "OnlineService", SERVICE.ToText() );
    const Test_Clock xClock;

    // Static, so that the function given to Start can use it without capturing anything.
    static int s_iReports;
    s_iReports = 0; // also when the test is repeated
    static const auto fnGetKeys = [] { return Mireo_NetQuery::Keys{ { "report", std::to_string( s_iReports ) } }; };
    Mireo_GameSpy_Heartbeat xHeartbeat;
    // The keys are asked for when a report is made, so the count is that of the reports. As the
    // number is also among the keys, no two reports have the same digest.
    xHeartbeat.Start( [] {
        ++s_iReports;
        return fnGetKeys();
    } );
    const auto fnCountAfterSecond = [&] {
        Test_Clock::Step( 1 );
        xHeartbeat.Think();
        return s_iReports;
    };
    constexpr uint32_t TOKEN = 7;
    // Writes the latest report once more, as the heartbeat does with this token, and puts its
    // digest into the receipt. It must be called before the next report changes the count.
    const auto fnGetReceipt = [&] {
        const Mireo_NetReport xReport = {
            Mireo_NetReport::REPORT, TOKEN, 0, { Mireo_UdpSocket::GetOwnAddress(), 0 }, fnGetKeys()
        };
        return Mireo_NetReport{ Mireo_NetReport::RECEIPT, TOKEN, Mireo_NetReport::GetDigest( xReport.Write() ), {}, {} }.Write();
    };

    xHeartbeat.Think();
    xHeartbeat.Process( SERVICE, fnGetReceipt() );
    xHeartbeat.Think();
    EXPECT_EQ( s_iReports, 2 ) << "the token is new, and must be repeated";
    const std::vector<uint8_t> aucEarlier = fnGetReceipt();
    xHeartbeat.Process( SERVICE, aucEarlier );
    EXPECT_EQ( fnCountAfterSecond(), 2 );

    xHeartbeat.StateChanged();
    EXPECT_EQ( fnCountAfterSecond(), 3 );
    // This receipt belongs to the second report, so its digest does not fit the third, and the
    // heartbeat has to report again after a second.
    xHeartbeat.Process( SERVICE, aucEarlier );
    EXPECT_EQ( fnCountAfterSecond(), 4 ) << "the third was lost, and the change with it";
    // Now the digest is that of the fourth report, and another second passes without a fifth.
    xHeartbeat.Process( SERVICE, fnGetReceipt() );
    EXPECT_EQ( fnCountAfterSecond(), 4 );
}
