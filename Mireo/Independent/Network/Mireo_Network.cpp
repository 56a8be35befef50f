// The session and its frame.

#include "Network/Mireo_Network.h"

#include "Core/Mireo_String.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Mireo_Entity_System.h"
#include "Network/Mireo_Client.h"
#include "Network/Mireo_MessagePool.h"
#include "Network/Mireo_NetMsg_System.h"
#include "Network/Mireo_Network_State.h"
#include "Network/Mireo_Platform_Network_GT2.h"

#include <chrono>
#include <thread>

// The whole state of a session. CreateSession and Shutdown assign a fresh value to it, so nothing
// of one session is carried into the next.
Mireo_NetworkSession g_xNetworkSession;

namespace
{
constexpr float NETWORK_TICK_SECONDS = 0.1f;
constexpr uint32_t NETWORK_SESSION_RECORDS = 16;
constexpr std::chrono::seconds NETWORK_GUID_PATIENCE{ 30 }; // for a server that takes the connection and then says nothing
constexpr std::chrono::milliseconds NETWORK_GUID_POLL{ 1 };

// These outlive a session.
uint32_t s_uTerminationReason = MIREO_TERMINATION_NONE;
bool s_bPlayingOnInternet = false;
Mireo_UnicodeChar s_wszHostName[16] = u"host";

void CreateSession( const Mireo_NetworkSettings& xSettings )
{
    Mireo_NetworkSession& xSession = g_xNetworkSession;
    xSession = {};
    xSession.m_bInitialised = true;
    xSession.m_bHasLocalPlayers = xSettings.m_uLocalPlayers > 0;
    xSession.m_pfnServerHandler = xSettings.m_pfnServerHandler;
    xSession.m_pfnClientHandler = xSettings.m_pfnClientHandler;

    xSession.m_uMaxNumberOfPlayers = xSettings.m_uMaxPlayers;
    // The server gives out the guids, its own players first: with two local players the local ones
    // start at MIREO_GUID_PLAYER_START and the remote ones at MIREO_GUID_PLAYER_START + 2.
    if ( xSettings.m_bServer )
    {
        xSession.m_uFirstPlayerGuid = xSession.m_uNextLocalGuid = MIREO_GUID_PLAYER_START;
        xSession.m_uNextRemoteGuid = MIREO_GUID_PLAYER_START + xSettings.m_uLocalPlayers;
    }

    const int iMachines = xSettings.m_bNetworked ? std::max( static_cast<int>( xSettings.m_uMaxMachines ), 1 ) : 1;
    xSession.m_xMachineHandles = Mireo_TrackingHandleList( iMachines );
    xSession.m_axMachines.resize( iMachines );
    xSession.m_axRecords.resize( NETWORK_SESSION_RECORDS );
    if ( xSettings.m_bNetworked )
    {
        xSession.m_apxReceived.reserve( Mireo_MessagePool::SIZE );
        for ( int iMachine = 0; iMachine < ( xSettings.m_bServer ? iMachines : 1 ); ++iMachine )
            xSession.m_axBuffers.emplace_back( iMachine );
    }
}

bool IsNetworkedSession()
{
    return g_xNetworkSession.CheckInitialised() && Mireo_Network::IsExternalNetworkActive();
}
}

// Sets up in an order that later steps rely on: the two static flags and the session must stand
// before StartServer or Join, which do nothing without them. A local game stops halfway and gets
// neither update packages nor the platform layer.
void Mireo_Network::Initialise( const Mireo_NetworkSettings& xSettings )
{
    if ( !MIREO_VERIFY( !IsInitialised(), "network already initialised" ) )
        Shutdown();

    s_bServer = xSettings.m_bServer;
    s_bExternalNetworkActive = xSettings.m_bNetworked;
    // Cleared here and not in Shutdown, so the reason for the end of a session can still be read
    // after it.
    s_uTerminationReason = MIREO_TERMINATION_NONE;
    MIREO_ASSERT( ( xSettings.m_pfnServerHandler != nullptr ) == s_bServer,
                  "(s_pfnProject_ServerMessageHandler != NULL) == s_bServer" );
    Mireo_MessagePool::Reset();
    Mireo_Client::Reset();
    CreateSession( xSettings );
    AddMachine( xSettings.m_uLocalPlayers );
    if ( !s_bExternalNetworkActive )
        return;

    Mireo_NetMsg_System::Initialise();
    Mireo_Platform_Network_GT2::Initialise();
    if ( s_bServer )
        StartServer();
    else
        Join( xSettings.m_szServerAddress );
}

void Mireo_Network::Shutdown()
{
    if ( !g_xNetworkSession.CheckInitialised() )
        return;

    g_xNetworkSession.m_bStarted = false;
    if ( s_bExternalNetworkActive )
    {
        // Done while the connection is still up, so that buffered messages have a chance to leave.
        FlushAllBuffers();
        Mireo_NetMsg_System::Shutdown();
        if ( s_bServer )
            StopServer();
        else
            Leave();
        Mireo_Platform_Network_GT2::Shutdown();
    }

    // Before the session is cleared, since the list of received messages goes with it.
    for ( int iMachine = 0; iMachine < g_xNetworkSession.m_xMachineHandles.GetSize(); ++iMachine )
        g_xNetworkSession.DropReceivedMessages( iMachine );
    g_xNetworkSession = {};
    // The flags are cleared last: StopServer and Leave act in a networked session alone, and the
    // branches above read them.
    s_bServer = false;
    s_bExternalNetworkActive = false;
}

void Mireo_Network::StartServer()
{
    if ( !IsNetworkedSession() )
        return;
    const bool bOK = Mireo_Platform_Network_GT2::StartServer();
    MIREO_ASSERT( bOK, "failed to start server. Need to add error handling." );
}

void Mireo_Network::StopServer()
{
    if ( IsNetworkedSession() )
        Mireo_Platform_Network_GT2::StopServer();
}

void Mireo_Network::Join( const char* szAddress )
{
    if ( !IsNetworkedSession() )
        return;
    g_xNetworkSession.m_bConnected = false;
    // With a null address IsJoining stays false, so WaitForClientGuids gives up at its first look
    // unless a connection has been made by then.
    g_xNetworkSession.m_bJoining = szAddress != nullptr;
    Mireo_Platform_Network_GT2::Join( szAddress );
}

void Mireo_Network::Leave()
{
    if ( IsNetworkedSession() )
        Mireo_Platform_Network_GT2::Leave();
}

// Blocks until this client has its guids, handling messages itself meanwhile. A server has nothing
// to wait for and is started at once. False means that there is no session, that the connection
// failed or that thirty seconds went by.
bool Mireo_Network::WaitForClientGuids()
{
    if ( !g_xNetworkSession.CheckInitialised() )
        return false;

    ForceSendNextFrame();
    MIREO_ASSERT( !IsWaitingForClientGuid(), "client guids not recieved; will block" );
    const auto xDeadline = std::chrono::steady_clock::now() + NETWORK_GUID_PATIENCE;
    while ( IsWaitingForClientGuid() )
    {
        // Both are false once an attempt has failed or a connection has gone; no guids can come
        // then.
        if ( !IsJoining() && !IsConnected() )
            return false;
        if ( std::chrono::steady_clock::now() > xDeadline )
        {
            Leave();
            SetConnected( false );
            SetTerminationReason( MIREO_TERMINATION_TIMED_OUT );
            return false;
        }
        std::this_thread::sleep_for( NETWORK_GUID_POLL );
        // Update doesn't run during the wait, so messages have to be handled here.
        DispatchReceivedMessages();
    }
    g_xNetworkSession.m_bStarted = true;
    return true;
}

void Mireo_Network::SetPlayingOnInternet( bool bOnInternet )
{
    s_bPlayingOnInternet = bOnInternet;
}

void Mireo_Network::SetHostName( const Mireo_UnicodeChar* wszName )
{
    Mireo_String::Format( s_wszHostName, u"%s", wszName );
}

void Mireo_Network::SetSessionData( std::span<const uint8_t> aucData )
{
    if ( !g_xNetworkSession.CheckInitialised() )
        return;
    // Every machine keeps the data in its own record 0; a server in a network game also hands it
    // to the platform layer.
    g_xNetworkSession.m_axRecords[0].m_aucData.assign( aucData.begin(), aucData.end() );
    if ( s_bServer && s_bExternalNetworkActive )
        Mireo_Platform_Network_GT2::SetSessionData( aucData );
}

void Mireo_Network::SetServerFlag( uint8_t ucFlag )
{
    if ( MIREO_VERIFY( IsServer() && IsExternalNetworkActive(), "IsServer() && IsExternalNetworkActive()" ) )
        Mireo_Platform_Network_GT2::SetServerFlag( ucFlag );
}

void Mireo_Network::SetConnected( bool bConnected )
{
    g_xNetworkSession.m_bJoining = false;
    g_xNetworkSession.m_bConnected = bConnected;
}

void Mireo_Network::SetTerminationReason( uint32_t uReason )
{
    s_uTerminationReason = uReason;
}

// One frame. A server opens or continues the package, lets the scheduler fill it, and sends it on
// a tick. In a network game both sides flush their buffers on a tick and transmit every frame.
void Mireo_Network::Update()
{
    if ( !g_xNetworkSession.CheckInitialised() )
        return;

    g_xNetworkSession.m_fSendTimer += Mireo_Timers::GetFrameTime();
    const bool bTick = g_xNetworkSession.m_fSendTimer >= NETWORK_TICK_SECONDS;
    // The rest above 0.1 s is dropped, so ticks come a little late rather than close together: at
    // 40 ms a frame the timer reaches 0.12 s and there is a tick every third frame.
    if ( bTick )
        g_xNetworkSession.m_fSendTimer = 0.0f;

    // The scheduler runs from here, so that the updates that it causes land in the open package.
    if ( s_bServer )
    {
        if ( s_bExternalNetworkActive )
            Mireo_NetMsg_System::BeginPackage();
        Mireo_Entity_System::RunScheduler( bTick );
    }
    if ( !s_bExternalNetworkActive )
        return;

    if ( bTick )
    {
        // Sent after the scheduler, so it has this frame's updates, and before the flush, so that
        // whatever it leaves in the buffers goes out in the same tick.
        if ( s_bServer )
            Mireo_NetMsg_System::SendPackage();
        FlushAllBuffers();
    }
    Mireo_Platform_Network_GT2::Transmit();
}

void Mireo_Network::ForceSendNextFrame()
{
    // Puts the timer at the limit, so the next Update ticks however short its frame is.
    g_xNetworkSession.m_fSendTimer = NETWORK_TICK_SECONDS;
}

void Mireo_Network::FlushAllBuffers()
{
    if ( !IsNetworkedSession() )
        return;
    MIREO_ASSERT( !g_xNetworkSession.m_axBuffers.empty(), "no network buffer manager" );
    for ( Mireo_MachineBuffers& xBuffers : g_xNetworkSession.m_axBuffers )
        xBuffers.Flush();
}

bool Mireo_Network::IsInitialised()
{
    return g_xNetworkSession.m_bInitialised;
}

bool Mireo_Network::HasLocalPlayers()
{
    return g_xNetworkSession.m_bHasLocalPlayers;
}

bool Mireo_Network::IsStarted()
{
    return g_xNetworkSession.m_bStarted;
}

bool Mireo_Network::IsJoining()
{
    return g_xNetworkSession.m_bJoining;
}

bool Mireo_Network::IsConnected()
{
    return g_xNetworkSession.m_bConnected;
}

bool Mireo_Network::IsWaitingForClientGuid()
{
    return !s_bServer && !g_xNetworkSession.m_bPlayerGuidsReceived;
}

bool Mireo_Network::IsPlayingOnInternet()
{
    return s_bPlayingOnInternet;
}

uint32_t Mireo_Network::GetTerminationReason()
{
    return s_uTerminationReason;
}

Mireo_MessageHandler Mireo_Network::GetServerMessageHandler()
{
    return g_xNetworkSession.m_pfnServerHandler;
}

Mireo_MessageHandler Mireo_Network::GetClientMessageHandler()
{
    return g_xNetworkSession.m_pfnClientHandler;
}

const Mireo_UnicodeChar* Mireo_Network::GetHostName()
{
    return s_wszHostName;
}

const Mireo_SessionRecord* Mireo_Network::GetSessionRecord( uint32_t uRecord )
{
    // Null past the end, and for all indices when there is no session, as the list is then empty.
    // The pointer lasts no longer than the session.
    return uRecord < g_xNetworkSession.m_axRecords.size() ? &g_xNetworkSession.m_axRecords[uRecord] : nullptr;
}

uint32_t Mireo_Network::GetNumberOfMessagesFrom( int iMachine )
{
    const bool bKnown = iMachine >= 0 && iMachine < std::ssize( g_xNetworkSession.m_axMachines );
    return bKnown ? g_xNetworkSession.m_axMachines[iMachine].m_uReceivedMessages : 0;
}

uint32_t Mireo_Network::GetPlayerPing( uint32_t uPlayer )
{
    return s_bExternalNetworkActive ? Mireo_Platform_Network_GT2::GetPlayerPing( uPlayer ) : 0;
}

float Mireo_Network::GetServerPing()
{
    // Zero when there is no session; the two bandwidth queries below answer in the same way with
    // an empty Mireo_Bandwidth.
    return IsInitialised() ? Mireo_Platform_Network_GT2::GetServerPing() : 0.0f;
}

Mireo_Bandwidth Mireo_Network::GetBandwidth()
{
    return IsInitialised() ? Mireo_Platform_Network_GT2::GetBandwidth() : Mireo_Bandwidth{};
}

Mireo_Bandwidth Mireo_Network::GetMaxBandwidth()
{
    return IsInitialised() ? Mireo_Platform_Network_GT2::GetMaxBandwidth() : Mireo_Bandwidth{};
}
