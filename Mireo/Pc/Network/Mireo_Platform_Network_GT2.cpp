/*
 * Passes the network system's calls on to the GT2 transport, to QR2 and to the statistics, and
 * keeps no state of its own. What it adds is the choice between server and client, a few checks,
 * and the conversion of units. In a frame Think comes first and Transmit last, with the sending in
 * between.
 */
#include "Network/Mireo_Platform_Network_GT2.h"

#include "Core/Mireo_Assert.h"
#include "Multiplayer/Mireo_GameSpy_QR2.h"
#include "Multiplayer/Mireo_GameSpy_StatLogging.h"
#include "Network/Mireo_GameSpy_GT2.h"

void Mireo_Platform_Network_GT2::Initialise()
{
    Mireo_GameSpy_GT2::Initialise();
}

void Mireo_Platform_Network_GT2::Shutdown()
{
    Mireo_GameSpy_GT2::Shutdown();
}

bool Mireo_Platform_Network_GT2::StartServer()
{
    return Mireo_GameSpy_GT2::StartServer( !Mireo_Network::IsPlayingOnInternet() );
}

void Mireo_Platform_Network_GT2::StopServer()
{
    // QR2 is shut down here and not in Shutdown, which calls GT2 alone.
    Mireo_GameSpy_GT2::StopServer();
    Mireo_GameSpy_QR2::Shutdown();
}

void Mireo_Platform_Network_GT2::Join( const char* szAddress )
{
    Mireo_GameSpy_GT2::Join( szAddress );
}

void Mireo_Platform_Network_GT2::ConnectOverLan()
{
    MIREO_FAIL( "removed lan session data from GT2" );
}

void Mireo_Platform_Network_GT2::Leave()
{
    Mireo_GameSpy_GT2::CloseServerConnection();
}

void Mireo_Platform_Network_GT2::CloseMachine( int iMachine )
{
    Mireo_GameSpy_GT2::CloseMachine( iMachine );
}

void Mireo_Platform_Network_GT2::Think()
{
    Mireo_GameSpy_GT2::Think();
    // GT2 has to think on clients and servers alike, QR2 on a server only.
    if ( Mireo_Network::IsServer() )
        Mireo_GameSpy_QR2::Think();
}

void Mireo_Platform_Network_GT2::Transmit()
{
    Mireo_GameSpy_GT2::ThinkSocket();
}

void Mireo_Platform_Network_GT2::SendToServer( const Mireo_Message& xMessage )
{
    Mireo_GameSpy_GT2::SendToServer( xMessage );
}

void Mireo_Platform_Network_GT2::SendToMachine( const Mireo_Message& xMessage, int iMachine )
{
    // The cast lets one comparison catch both ends: -1 becomes 4,294,967,295 and fails like any
    // number that is too high.
    MIREO_ASSERT( static_cast<uint32_t>( iMachine ) < Mireo_Network::GetMaxNumberOfMachines(), "invalid machine" );
    Mireo_GameSpy_GT2::SendToMachine( iMachine, xMessage );
}

uint32_t Mireo_Platform_Network_GT2::SendToAll( const Mireo_Message& xMessage )
{
    Mireo_GameSpy_GT2::SendToAll( xMessage );
    // This is the capacity and not a count of deliveries: with room for 16 machines it is 16, even
    // if two are connected.
    return Mireo_Network::GetMaxNumberOfMachines();
}

void Mireo_Platform_Network_GT2::SetServerFlag( uint8_t ucFlag )
{
    Mireo_GameSpy_GT2::SetServerFlag( ucFlag );
}

void Mireo_Platform_Network_GT2::SetSessionData( std::span<const uint8_t> )
{
    // Checks the caller's role and nothing more; the data isn't kept or sent from here.
    MIREO_ASSERT( Mireo_Network::IsServer(), "non-server machines should only get read-only session data" );
}

float Mireo_Platform_Network_GT2::GetServerPing()
{
    // GT2 counts in milliseconds: 85 becomes 0.085 seconds. A server has no way to itself to
    // measure, hence 0.
    return Mireo_Network::IsServer() ? 0.0f : static_cast<float>( Mireo_GameSpy_GT2::GetServerPing() ) * 0.001f;
}

uint32_t Mireo_Platform_Network_GT2::GetPlayerPing( uint32_t uPlayer )
{
    MIREO_ASSERT( Mireo_Network::IsServer(), "not a server, don't know other machine's pings" );
    const int iMachine = Mireo_Network::FindMachineOfPlayer( uPlayer );
    // Only machines above MIREO_LOCAL_MACHINE are reached over a connection. For any other result
    // of the search GT2 isn't asked, and the ping is 0.
    return iMachine > MIREO_LOCAL_MACHINE ? Mireo_GameSpy_GT2::GetPing( iMachine ) : 0;
}

Mireo_Bandwidth Mireo_Platform_Network_GT2::GetBandwidth()
{
    return Mireo_GameSpy_GT2::GetBandwidth();
}

Mireo_Bandwidth Mireo_Platform_Network_GT2::GetMaxBandwidth()
{
    return Mireo_GameSpy_GT2::GetMaxBandwidth();
}

void Mireo_Platform_Network_GT2::StatsConnect()
{
    Mireo_GameSpy_StatLogging::Connect();
}

bool Mireo_Platform_Network_GT2::StatsNewGame()
{
    return Mireo_GameSpy_StatLogging::NewGame();
}

void Mireo_Platform_Network_GT2::StatsSendSnapshot( bool bFinal )
{
    Mireo_GameSpy_StatLogging::SendSnapshot( bFinal );
}

void Mireo_Platform_Network_GT2::StatsEndGame()
{
    Mireo_GameSpy_StatLogging::EndGame();
}

void Mireo_Platform_Network_GT2::StatsShutdown()
{
    Mireo_GameSpy_StatLogging::Shutdown();
}
