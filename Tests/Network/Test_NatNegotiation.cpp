// The way through routers, as one of its two ends sees it.

#include "Multiplayer/Mireo_GameSpy_NatNeg.h"
#include "Network/Mireo_NatMessage.h"
#include "Network/Mireo_UdpSocket.h"
#include "Support/Test_Variables.h"
#include "Test_Session.h"

TEST( NatNegotiation, WhoseRouterUsesAnotherPortForUsIsGreetedThere )
{
    // The service announces the player at port 10, but his greeting comes from the port that the
    // system gave to xPlayer. The reply has to go to the latter.
    constexpr Mireo_NetAddress SERVICE = { Mireo_NetAddress::LOOPBACK, 9 }, SEEN_BY_SERVICE = { Mireo_NetAddress::LOOPBACK, 10 };
    Test_Settings xSettings;
    xSettings.Set( "OnlineService", SERVICE.ToText() );
    Test_Session::Host();
    Mireo_UdpSocket xPlayer;
    ASSERT_TRUE( xPlayer.Open( { Mireo_NetAddress::LOOPBACK, 0 } ) );

    constexpr uint32_t COOKIE = 77;
    // The cookie ties the steps together: it is made known first, then the service names the peer
    // under it, then the peer's own greeting carries it.
    Mireo_GameSpy_NatNeg::Answer( COOKIE );
    Mireo_GameSpy_NatNeg::Process( SERVICE, Mireo_NatMessage{ Mireo_NatMessage::MEET, COOKIE, 0, SEEN_BY_SERVICE }.Write() );
    Mireo_GameSpy_NatNeg::Process( { Mireo_NetAddress::LOOPBACK, xPlayer.GetPort() },
                                   Mireo_NatMessage{ Mireo_NatMessage::HELLO, COOKIE, 0, {} }.Write() );
    Mireo_GameSpy_NatNeg::Think();

    bool bGreeted = false;
    // Polls because the datagram takes a moment to arrive. An empty Receive leaves bGreeted as it
    // is, so one greeting is enough.
    EXPECT_TRUE( Test_RunUntil(
        [&] {
            uint8_t aucBuffer[64];
            Mireo_NetAddress xFrom;
            const auto xDatagram = xPlayer.Receive( aucBuffer, xFrom );
            const auto xMessage = xDatagram ? Mireo_NatMessage::Read( *xDatagram ) : std::nullopt;
            bGreeted |= xMessage && xMessage->m_eStep == Mireo_NatMessage::HELLO;
        },
        [&] { return bGreeted; } ) );
    Mireo_GameSpy_NatNeg::Stop();
    Test_Session::End();
}
