// How a game server reports to the service.

#include "Core/Mireo_Os.h"
#include "Multiplayer/Mireo_GameSpy_Heartbeat.h"
#include "Support/Test_Folders.h"
#include "Support/Test_Support.h"
#include "Support/Test_Variables.h"

TEST( Heartbeat, AChangeIsReportedThoughTheReceiptOfAnEarlierReportComesAfterIt )
{
    const Test_TemporaryFolder xSettings;
    const Test_ScopedVariable xHome( "XDG_CONFIG_HOME", xSettings.GetPath() );
    constexpr Mireo_NetAddress SERVICE = { Mireo_NetAddress::LOOPBACK, 9 };
    Mireo_Os::SetSetting( "OnlineService", SERVICE.ToText() );

    static int s_iReports = 0;
    Mireo_GameSpy_Heartbeat xHeartbeat;
    xHeartbeat.Start( [] { return ++s_iReports, Mireo_NetQuery::Keys(); } );
    const auto fnCountAfterReceipt = [&] {
        xHeartbeat.Process( SERVICE, Mireo_NetReport{ Mireo_NetReport::RECEIPT, 7, 0, {}, {} }.Write() );
        xHeartbeat.Think();
        return s_iReports;
    };
    xHeartbeat.Think();
    EXPECT_EQ( fnCountAfterReceipt(), 2 ) << "the token is new, and must be repeated";
    EXPECT_EQ( fnCountAfterReceipt(), 2 );
    xHeartbeat.StateChanged();
    EXPECT_EQ( fnCountAfterReceipt(), 3 );
    EXPECT_EQ( fnCountAfterReceipt(), 3 );
}
