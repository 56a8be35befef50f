// The socket, and what goes through it.

#include "Network/Mireo_GameSpy_GT2.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_Os.h"
#include "Core/Mireo_Timers.h"
#include "Multiplayer/Mireo_GameSpy_NatNeg.h"
#include "Multiplayer/Mireo_GameSpy_Peer.h"
#include "Multiplayer/Mireo_GameSpy_QR2.h"
#include "Network/Mireo_GameSpy_GT2_State.h"
#include "Network/Mireo_MessageHeader.h"

#include <numeric>

// Shared by the joining and the admitting side. What lies outside m_xSession are settings:
// Shutdown replaces the session alone, so port, password and flags last into the next one.
Mireo_GT2_State g_xGT2;

namespace
{
using Connection = Mireo_NetSocket::Connection;
using Bytes = Mireo_NetSocket::Bytes;

constexpr uint32_t GT2_PING_INTERVAL_MS = 2000;
constexpr uint32_t GT2_BANDWIDTH_INTERVAL_MS = 5000;
constexpr uint32_t GT2_NO_CONNECTION_PING_MS = 999;
constexpr int GT2_GOODBYE_STEP_MS = 5;
constexpr int GT2_GOODBYE_STEPS = 100; // half a second, on the worst of lines

// How the datagrams of the socket's other users begin.
constexpr uint8_t s_aucQueryPrefix[] = { 0xFE, 0xFD };
constexpr uint8_t s_aucNatPrefix[] = { 0xFD, 0xFC, 0x1E, 0x66, 0x6A, 0xB2 };
// Messages that begin like this are swallowed in OnReceived, before anything tries to unpack them.
constexpr uint8_t s_aaucReservedPrefixes[][2] = { { 0xFC, 0xFE }, { 0xFB, 0xFE } };

bool StartsWith( Bytes aucBytes, Bytes aucPrefix )
{
    // The size is tested first because first() must not be asked for more bytes than there are; a
    // shorter datagram simply doesn't match.
    return aucBytes.size() >= aucPrefix.size() && std::ranges::equal( aucBytes.first( aucPrefix.size() ), aucPrefix );
}

class GT2_Listener final : public Mireo_NetSocket::Listener
{
    void OnConnectAttempt( Connection uConnection, Mireo_NetAddress xFrom, uint32_t uLatency, Bytes aucRecord ) override
    {
        g_xGT2.OnConnectAttempt( uConnection, xFrom, uLatency, aucRecord );
    }

    void OnConnected( Connection uConnection, GT2Result eResult, Bytes aucReply ) override
    {
        g_xGT2.OnConnected( uConnection, eResult, aucReply );
    }

    void OnClosed( Connection uConnection, GT2CloseReason eReason ) override
    {
        // A server loses one of many machines and goes on; a client loses its only one, and with
        // it the session.
        if ( Mireo_Network::IsServer() )
            g_xGT2.OnClientClosed( uConnection, eReason );
        else
            g_xGT2.OnServerClosed( uConnection, eReason );
    }

    bool OnReceived( Connection uConnection, Bytes aucMessage, bool bReliable ) override
    {
        const int iMachine = g_xGT2.FindMachine( uConnection );
        // What is dropped on purpose still returns true, here and below. Only a refusal by the
        // receive queue comes back as false.
        if ( iMachine == MIREO_INVALID_HANDLE || std::ranges::any_of( s_aaucReservedPrefixes, [&]( Bytes aucPrefix ) {
                 return StartsWith( aucMessage, aucPrefix );
             } ) )
            return true;

        Mireo_MessageHeader xHeader;
        const uint8_t* const pucData = Mireo_MessageHeader::Unpack( aucMessage, xHeader );
        // The data must end exactly where the message ends, neither short nor with bytes to spare.
        // The null test comes first, as the sum needs a real pointer.
        if ( !MIREO_VERIFY( pucData && pucData + xHeader.m_uDataSize == std::to_address( aucMessage.end() ),
                            "damaged message from machine %d", iMachine ) )
            return true;

        // Before the network has started, unreliable messages are dropped, except the one that
        // tells a client its player. Reliable ones are queued even then.
        const bool bTooEarly = !Mireo_Network::IsStarted() && !bReliable && xHeader.m_usMsgID != MIREO_MSG_PLAYER_GUID;
        return bTooEarly || Mireo_Network::QueueReceivedHeader( xHeader, pucData, bReliable, iMachine );
    }

    void OnPing( Connection uConnection, uint32_t uMilliseconds ) override
    {
        const int iMachine = g_xGT2.FindMachine( uConnection );
        if ( iMachine == MIREO_INVALID_HANDLE )
            return;
        Mireo_GT2_Machine& xMachine = g_xGT2.m_xSession.m_axMachines[iMachine];
        // A ring: the counter only grows and the remainder picks the place. With four places, a
        // counter of 5 overwrites place 1, the oldest.
        xMachine.m_auPings[xMachine.m_uNextPing++ % xMachine.m_auPings.size()] = uMilliseconds;
        // One answer wipes out all the pings counted in PingMachines, so only an unbroken silence
        // makes a machine count as dead.
        xMachine.m_iUnansweredPings = 0;
    }

    bool OnRawDatagram( Mireo_NetAddress xFrom, Bytes aucDatagram ) override
    {
        // Each datagram goes to one user at most. The lobby comes before server advertising when
        // both are active, and what nobody claims returns false.
        const bool bQuery = StartsWith( aucDatagram, s_aucQueryPrefix );
        if ( StartsWith( aucDatagram, s_aucNatPrefix ) )
            Mireo_GameSpy_NatNeg::Process( xFrom, aucDatagram );
        else if ( bQuery && Mireo_GameSpy_Peer::IsActive() )
            Mireo_GameSpy_Peer::ParseQuery( xFrom, aucDatagram );
        else if ( bQuery && Mireo_GameSpy_QR2::IsActive() )
            Mireo_GameSpy_QR2::ProcessQuery( xFrom, aucDatagram );
        else
            return false;
        return true;
    }

    void OnSocketError( int iError ) override
    {
        MIREO_FAIL( "fatal error on network socket" );
        Mireo_DebugPrintf( "2. Socket Error \n" );
        Mireo_DebugPrintf( "socket error code = %d.\n", iError );
        // Must come before the OnClosed calls below: OnServerClosed gives a reason of its own only
        // while connected, and the one set here should stand.
        Mireo_Network::SetConnected( false );
        g_xGT2.Fail( MIREO_TRANSPORT_SOCKET_ERROR );

        Mireo_GT2_Session& xSession = g_xGT2.m_xSession;
        // Dropped before the machines, so that CloseMachine finds no socket and only detaches.
        // ThinkSocket holds a reference of its own, so the object outlives a call that comes from
        // inside its Think.
        xSession.m_pxSocket.reset();
        // By index, with the size read afresh each time, so the loop would end properly even if a
        // closing emptied the list.
        for ( size_t uMachine = 0; uMachine < xSession.m_axMachines.size(); ++uMachine )
        {
            if ( xSession.m_axMachines[uMachine].IsConnected() )
                OnClosed( xSession.m_axMachines[uMachine].m_uConnection, GT2SocketError );
        }
    }
};

GT2_Listener s_xGT2Listener;

// Tries the set port first. A client on an external network then takes whatever the system gives
// for port 0; hosts, and clients on a LAN, walk the range that browsers ask.
bool OpenOnOurPort( Mireo_NetSocket& xSocket )
{
    const auto fnOpen = [&]( int iPort ) { return xSocket.Open( { Mireo_NetAddress::ANY, static_cast<uint16_t>( iPort ) } ); };
    if ( fnOpen( g_xGT2.m_usLocalPort ) )
        return true;
    if ( Mireo_Network::IsExternalNetworkActive() && !Mireo_Network::IsServer() )
        return fnOpen( 0 );

    int iPort = Mireo_GameSpy_GT2::DEFAULT_PORT;
    // From 3658 to 3708 that is 51 tries. If all fail, the port ends at 3709 and the function
    // returns false.
    while ( iPort <= Mireo_GameSpy_GT2::LAST_LAN_PORT && !fnOpen( iPort ) )
        ++iPort;
    Mireo_DebugPrintf( "port %d is taken; this game's is %d.\n", g_xGT2.m_usLocalPort, iPort );
    return iPort <= Mireo_GameSpy_GT2::LAST_LAN_PORT;
}

void SendOnConnection( const Mireo_GT2_Machine& xMachine, const Mireo_Message& xMessage )
{
    // Not an error: SendToAll passes every slot, and many may be empty.
    if ( !xMachine.IsConnected() || !g_xGT2.m_xSession.m_pxSocket )
        return;
    // On the stack, so threads that send at the same time don't share a buffer.
    uint8_t aucPacked[Mireo_NetSocket::MAX_MESSAGE_SIZE];
    const uint32_t uSize = Mireo_MessageHeader::Pack( aucPacked, xMessage );
    if ( MIREO_VERIFY( uSize, "GT2 buffer not big enough" ) )
        g_xGT2.m_xSession.m_pxSocket->Send( xMachine.m_uConnection, { aucPacked, uSize }, xMessage.m_bReliable );
}

void PingMachines()
{
    const auto uNow = static_cast<uint32_t>( Mireo_Timers::GetMSecsSinceStart() );
    for ( Mireo_GT2_Machine& xMachine : g_xGT2.m_xSession.m_axMachines )
    {
        // Attach sets the last time to 0, so a new machine gets its first ping as soon as the
        // clock is past two seconds, usually in the next pass.
        if ( xMachine.IsConnected() && uNow - xMachine.m_uLastPingTime > GT2_PING_INTERVAL_MS )
        {
            g_xGT2.m_xSession.m_pxSocket->Ping( xMachine.m_uConnection );
            xMachine.m_uLastPingTime = uNow;
            // Counted when asked and cleared by OnPing. RemoveDeadMachine goes by this number.
            ++xMachine.m_iUnansweredPings;
        }
    }
}

// Whoever doesn't hear that we leave sees us stand there, or waits for a host who is gone, for half a minute.
void WaitUntilAllKnow( Mireo_NetSocket& xSocket )
{
    uint32_t uNow = Mireo_GameSpy_GT2::GetRealTime();
    for ( int iStep = 0; iStep < GT2_GOODBYE_STEPS && !xSocket.CloseAll(); ++iStep )
    {
        // The socket's clock is stepped by hand: after 100 steps it has seen 500 ms pass, however
        // long each Sleep really took. The loop ends early once CloseAll returns true.
        xSocket.Think( uNow += GT2_GOODBYE_STEP_MS );
        Mireo_Os::Sleep( GT2_GOODBYE_STEP_MS );
    }
}

// By the clock, not by adding frame times: menus and the load bar think several times a frame.
void SampleBandwidth()
{
    Mireo_GT2_Session& xSession = g_xGT2.m_xSession;
    // The unsigned difference survives the wrap of the 32-bit clock: from 4294965000 to 3000 it is
    // 5296 ms, and a sample is due.
    const uint32_t uElapsed = Mireo_GameSpy_GT2::GetRealTime() - xSession.m_uBandwidthTime;
    if ( !xSession.m_pxSocket || uElapsed <= GT2_BANDWIDTH_INTERVAL_MS )
        return;

    // Divides by the time that really passed: 30000 bytes in 6000 ms are 5000 a second. In
    // floating point, because a 32-bit product would overflow above some 4 million bytes.
    const auto fnPerSecond = [=]( uint32_t uBytes ) { return static_cast<uint32_t>( std::rint( uBytes * 1000.0 / uElapsed ) ); };
    const Mireo_NetSocket::Traffic xTraffic = xSession.m_pxSocket->TakeTraffic();
    xSession.m_xBandwidth = { fnPerSecond( xTraffic.m_uSent ), fnPerSecond( xTraffic.m_uReceived ) };
    xSession.m_xMaxBandwidth = { std::max( xSession.m_xMaxBandwidth.m_uSent, xSession.m_xBandwidth.m_uSent ),
                                 std::max( xSession.m_xMaxBandwidth.m_uReceived, xSession.m_xBandwidth.m_uReceived ) };
    // Adds the measured span instead of reading the clock again, so no time falls between two
    // samples.
    xSession.m_uBandwidthTime += uElapsed;
}
}

void Mireo_GT2_Machine::Attach( Connection uConnection, uint32_t uLatency )
{
    MIREO_ASSERT( !IsConnected(), "overwriting valid connection" );
    m_uConnection = uConnection;
    // All places get the first latency, so the mean makes sense at once. With 80 everywhere, an
    // answer of 120 gives (120 + 3 * 80) / 4 = 90.
    m_auPings.fill( uLatency );
    m_uLastPingTime = 0;
    m_iUnansweredPings = 0;
}

int Mireo_GT2_State::FindMachine( Connection uConnection ) const
{
    for ( int iMachine = 0; iMachine < std::ssize( m_xSession.m_axMachines ); ++iMachine )
    {
        if ( m_xSession.m_axMachines[iMachine].m_uConnection == uConnection )
            return iMachine;
    }
    // Reported, but not fatal: callers must still test for the invalid handle before they use it
    // as an index.
    MIREO_FAIL( "no machine data for connection" );
    return MIREO_INVALID_HANDLE;
}

void Mireo_GT2_State::Fail( Mireo_TransportError eKind )
{
    // The kind explains just this one termination reason, so the two are set together.
    m_eErrorKind = eKind;
    Mireo_Network::SetTerminationReason( MIREO_TERMINATION_TRANSPORT_FAILURE );
}

void Mireo_GameSpy_GT2::SetPort( uint16_t usPort )
{
    // Sets both ports, so a different server port must be set after this call, not before.
    g_xGT2.m_usLocalPort = g_xGT2.m_usServerPort = usPort;
}

void Mireo_GameSpy_GT2::SetServerPort( uint16_t usPort )
{
    g_xGT2.m_usServerPort = usPort;
}

void Mireo_GameSpy_GT2::SetPassword( const char* szPassword )
{
    if ( MIREO_VERIFY( szPassword, "no password" ) )
        g_xGT2.m_uPasswordHash = Mireo_CalculateHashID( szPassword );
}

void Mireo_GameSpy_GT2::SetNatNegotiation( bool bUse )
{
    g_xGT2.m_bUseNatNegotiation = bUse;
}

void Mireo_GameSpy_GT2::SetServerFlag( uint8_t ucFlag )
{
    g_xGT2.m_ucServerFlag = ucFlag;
}

void Mireo_GameSpy_GT2::Initialise()
{
    Mireo_GT2_Session& xSession = g_xGT2.m_xSession;
    // Keeps a socket that somebody has already made. If none can be opened, the session is set up
    // all the same, and Join or StartServer reports the lack.
    CreateSocket();
    if ( !MIREO_VERIFY( xSession.m_axMachines.empty(), "GT2 already initialised" ) )
        return;

    // The size stays fixed for the session, as machine handles are indices into this list. A
    // client has a single slot, for the server.
    xSession.m_axMachines =
        std::vector<Mireo_GT2_Machine>( Mireo_Network::IsServer() ? Mireo_Network::GetMaxNumberOfMachines() : 1 );
    xSession.m_uBandwidthTime = Mireo_GameSpy_GT2::GetRealTime();
    g_xGT2.m_eErrorKind = MIREO_TRANSPORT_NO_ERROR;
}

void Mireo_GameSpy_GT2::Shutdown()
{
    // This reference keeps the socket alive when the session is emptied below; the goodbyes still
    // have to go through it.
    const std::shared_ptr<Mireo_NetSocket> pxSocket = g_xGT2.m_xSession.m_pxSocket;
    Mireo_GameSpy_NatNeg::Stop();
    g_xGT2.m_xSession = {};
    if ( !MIREO_VERIFY( pxSocket, "no socket" ) )
        return;
    WaitUntilAllKnow( *pxSocket );
    pxSocket->Shutdown();
}

Mireo_NetSocket* Mireo_GameSpy_GT2::CreateSocket()
{
    if ( !g_xGT2.m_xSession.m_pxSocket )
    {
        auto pxSocket = std::make_shared<Mireo_NetSocket>( s_xGT2Listener );
        // Stored only once it is bound, so others see either a working socket or null.
        if ( MIREO_VERIFY( OpenOnOurPort( *pxSocket ), "failed to create local socket" ) )
            g_xGT2.m_xSession.m_pxSocket = std::move( pxSocket );
    }
    return g_xGT2.m_xSession.m_pxSocket.get();
}

void Mireo_GameSpy_GT2::Think()
{
    // PingMachines and ConnectWhenReady use the socket without a test and rely on this one.
    // SampleBandwidth tests again, because ThinkSocket may lose the socket to an error.
    if ( !g_xGT2.m_xSession.m_pxSocket )
        return;
    PingMachines();
    Mireo_GameSpy_NatNeg::Think();
    // After the negotiation's turn, so that a result reported there is acted on in the same pass.
    g_xGT2.ConnectWhenReady();
    ThinkSocket();
    SampleBandwidth();
}

void Mireo_GameSpy_GT2::ThinkSocket()
{
    // The copy holds the socket until Think returns, even if a callback resets the session's
    // pointer.
    if ( const std::shared_ptr<Mireo_NetSocket> pxSocket = g_xGT2.m_xSession.m_pxSocket )
        pxSocket->Think( Mireo_GameSpy_GT2::GetRealTime() );
}

void Mireo_GameSpy_GT2::SendToMachine( int iMachine, const Mireo_Message& xMessage )
{
    if ( MIREO_VERIFY( g_xGT2.HasMachine( iMachine ), "invalid machine handle" ) )
        SendOnConnection( g_xGT2.m_xSession.m_axMachines[iMachine], xMessage );
}

void Mireo_GameSpy_GT2::SendToServer( const Mireo_Message& xMessage )
{
    // On a client, the slot of the local machine is the one that holds the connection to the
    // server.
    SendToMachine( MIREO_LOCAL_MACHINE, xMessage );
}

void Mireo_GameSpy_GT2::SendToAll( const Mireo_Message& xMessage )
{
    for ( const Mireo_GT2_Machine& xMachine : g_xGT2.m_xSession.m_axMachines )
        SendOnConnection( xMachine, xMessage );
}

void Mireo_GameSpy_GT2::SendRaw( Mireo_NetAddress xTo, std::span<const uint8_t> aucDatagram )
{
    if ( g_xGT2.m_xSession.m_pxSocket )
        g_xGT2.m_xSession.m_pxSocket->SendRaw( xTo, aucDatagram );
}

uint32_t Mireo_GameSpy_GT2::GetRealTime()
{
    // The frequency is divided first, which avoids a huge product: at 10000000 ticks a second,
    // 25000000 ticks are 2500 ms. The result wraps after some 49 days, so compare times by
    // unsigned difference.
    return static_cast<uint32_t>( Mireo_Os::s_pfnGetCounter() / ( Mireo_Os::COUNTER_FREQUENCY / 1000 ) );
}

uint16_t Mireo_GameSpy_GT2::GetLocalPort()
{
    return g_xGT2.m_xSession.m_pxSocket ? g_xGT2.m_xSession.m_pxSocket->GetPort() : 0;
}

bool Mireo_GameSpy_GT2::HasPassword()
{
    return g_xGT2.m_uPasswordHash != 0;
}

Mireo_TransportError Mireo_GameSpy_GT2::GetErrorKind()
{
    return g_xGT2.m_eErrorKind;
}

uint32_t Mireo_GameSpy_GT2::GetPing( int iMachine )
{
    if ( !MIREO_VERIFY( g_xGT2.HasMachine( iMachine ), "invalid machine index" ) )
        return 0;
    const Mireo_GT2_Machine& xMachine = g_xGT2.m_xSession.m_axMachines[iMachine];
    if ( !MIREO_VERIFY( xMachine.IsConnected(), "ping of invalid connection requested" ) )
        return 0;
    return std::reduce( xMachine.m_auPings.begin(), xMachine.m_auPings.end() ) / xMachine.m_auPings.size();
}

uint32_t Mireo_GameSpy_GT2::GetServerPing()
{
    // Tested here because GetPing reports a closed connection as an error, while for this question
    // it is an ordinary case.
    const bool bConnected = g_xGT2.HasMachine( MIREO_LOCAL_MACHINE ) && g_xGT2.m_xSession.m_axMachines.front().IsConnected();
    return bConnected ? GetPing( MIREO_LOCAL_MACHINE ) : GT2_NO_CONNECTION_PING_MS;
}

Mireo_Bandwidth Mireo_GameSpy_GT2::GetBandwidth()
{
    return g_xGT2.m_xSession.m_xBandwidth;
}

Mireo_Bandwidth Mireo_GameSpy_GT2::GetMaxBandwidth()
{
    return g_xGT2.m_xSession.m_xMaxBandwidth;
}
