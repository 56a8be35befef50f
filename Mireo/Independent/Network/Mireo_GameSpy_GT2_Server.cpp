// Letting machines in, and losing them.

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Multiplayer/Mireo_GameSpy_NatNeg.h"
#include "Multiplayer/Mireo_GameSpy_QR2.h"
#include "Network/Mireo_GameSpy.h"
#include "Network/Mireo_GameSpy_GT2_State.h"

namespace
{
// The hash has only 32 bits: guessing must be slow.
constexpr uint32_t GT2_MAX_PASSWORD_FAILURES = 5;
// Counted from the first wrong password, not from the last.
constexpr uint32_t GT2_PASSWORD_MEMORY_MS = 60000;

constexpr int GT2_PINGS_OF_THE_DEAD = 5; // without an answer; that takes ten seconds

struct GT2_Refusal
{
    // Sent to the client as the whole reply to his attempt; EndRejected reads it there.
    uint32_t m_uReason; // a Mireo_TerminationReason
    const char* m_szWhy;
};

// When all places are taken, the oldest is forgotten.
Mireo_GT2_PasswordFailures& GetPasswordFailures( uint32_t uIP )
{
    auto& axFailures = g_xGT2.m_xSession.m_axPasswordFailures;
    const uint32_t uNow = Mireo_GameSpy_GT2::GetRealTime();
    // A place without failures counts as infinitely old, so max_element below takes a free one
    // before it throws out a used one.
    const auto fnAge = [=]( const Mireo_GT2_PasswordFailures& x ) { return x.m_uCount > 0 ? uNow - x.m_uFirstTime : UINT32_MAX; };

    auto xFound = std::ranges::find( axFailures, uIP, &Mireo_GT2_PasswordFailures::m_uIP );
    if ( xFound == axFailures.end() )
        xFound = std::ranges::max_element( axFailures, {}, fnAge );
    // Starts afresh for a new address, for one whose time is up, and for one without failures yet.
    // So the first time is that of the first failure: wrong at second 0, forgotten at second 60.
    if ( xFound->m_uIP != uIP || fnAge( *xFound ) >= GT2_PASSWORD_MEMORY_MS )
        *xFound = { .m_uIP = uIP, .m_uFirstTime = uNow };
    return *xFound;
}

std::optional<GT2_Refusal> CheckPassword( uint32_t uHash, uint32_t uIP )
{
    if ( g_xGT2.m_uPasswordHash == 0 )
        return std::nullopt;
    // Comes before the failures are looked up, so joining without a password costs no try.
    if ( uHash == 0 )
        return GT2_Refusal{ MIREO_TERMINATION_WRONG_PASSWORD, "missing password" };

    Mireo_GT2_PasswordFailures& xFailures = GetPasswordFailures( uIP );
    // Tested before the hash is compared: after five failures even the right password is refused
    // until the minute is over.
    if ( xFailures.m_uCount >= GT2_MAX_PASSWORD_FAILURES )
        return GT2_Refusal{ MIREO_TERMINATION_TOO_MANY_PASSWORDS, "too many incorrect passwords" };
    if ( uHash == g_xGT2.m_uPasswordHash )
        return std::nullopt;
    // Only a change of hash counts: wrong hashes A, A, B make two failures, A, B, A make three.
    if ( std::exchange( xFailures.m_uLastHash, uHash ) != uHash ) // on a long line he asks twice before he is told
        ++xFailures.m_uCount;
    return GT2_Refusal{ MIREO_TERMINATION_WRONG_PASSWORD, "incorrect password" };
}

std::optional<GT2_Refusal> CheckJoin( Mireo_NetSocket::Bytes aucRecord, uint32_t uIP, Mireo_JoinRecord& xJoin )
{
    // Whether the reading failed is asked only after the test for a full server, which doesn't
    // need the record.
    Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( aucRecord );
    xReader.Field( xJoin );

    if ( Mireo_Network::GetNumberOfMachines() >= Mireo_Network::GetMaxNumberOfMachines() )
        return GT2_Refusal{ MIREO_TERMINATION_SERVER_FULL, "server full" };
    if ( xReader.HasFailed() || xReader.GetBytesLeft() > 0 )
        return GT2_Refusal{ MIREO_TERMINATION_WRONG_VERSION, "data struct size differs" };
    if ( xJoin.m_sGameVersion != Mireo_GameSpy::GetGameVersion() )
        return GT2_Refusal{ MIREO_TERMINATION_WRONG_VERSION, "game version differs" };
    // With 15 players and room for 16, one more fits and two don't.
    if ( Mireo_Network::GetNumberOfPlayers() + xJoin.m_usPlayers > Mireo_Network::GetMaxNumberOfPlayers() )
        return GT2_Refusal{ MIREO_TERMINATION_SERVER_FULL, "too many players" };
    if ( xJoin.m_usPlayers != 1 ) // no client has ever sent another
        return GT2_Refusal{ MIREO_TERMINATION_WRONG_VERSION, "impossible number of players" };
    // Last, so that only a join which is otherwise acceptable can use up a try.
    return CheckPassword( xJoin.m_uPasswordHash, uIP );
}

// Whose game has crashed comes back before anybody misses him, and his old self may have the last place. A program that lives
// answers pings even while it loads. False when there is none from that address.
bool RemoveDeadMachine( uint32_t uIP )
{
    const auto& axMachines = g_xGT2.m_xSession.m_axMachines;
    // The address alone is not enough, as several machines may share one; those that still answer
    // pings are spared.
    const auto xDead = std::ranges::find_if( axMachines, [=]( const Mireo_GT2_Machine& x ) {
        return x.IsConnected() && x.m_uIP == uIP && x.m_iUnansweredPings >= GT2_PINGS_OF_THE_DEAD;
    } );
    if ( xDead == axMachines.end() )
        return false;
    // The place in the list is the machine's handle.
    Mireo_Network::RemoveMachine( static_cast<int>( xDead - axMachines.begin() ) );
    return true;
}

// Past the send buffers and the pool: it is the first thing that the machine hears, and it can't do without.
void SendPlayerGuid( int iMachine, uint32_t uPlayer )
{
    const auto aucGuid = std::bit_cast<std::array<uint8_t, sizeof( uPlayer )>>( uPlayer );
    Mireo_Message xMessage( MIREO_MSG_PLAYER_GUID, 0, aucGuid );
    xMessage.m_uTo = MIREO_DEST_LOCAL_CLIENT;
    xMessage.m_fSentTime = Mireo_Timers::GetNetworkTime();
    xMessage.m_bReliable = true;
    Mireo_GameSpy_GT2::SendToMachine( iMachine, xMessage );
}

void AddConnectedMachine( Mireo_NetSocket::Connection uConnection, uint32_t uIP, uint32_t uLatency )
{
    Mireo_GT2_Session& xSession = g_xGT2.m_xSession;
    const int iMachine = Mireo_Network::AddMachine( 1 );
    if ( !MIREO_VERIFY( iMachine != MIREO_INVALID_HANDLE, "Too many machines! Should have been stopped before now!" ) ||
         !MIREO_VERIFY( g_xGT2.HasMachine( iMachine ), "too many machines" ) )
        return xSession.m_pxSocket->Close( uConnection );

    Mireo_GT2_Machine& xMachine = xSession.m_axMachines[iMachine];
    // Must come before the GUID is sent: SendOnConnection silently drops a message for a slot
    // without a connection.
    xMachine.Attach( uConnection, uLatency );
    xMachine.m_uIP = uIP;
    SendPlayerGuid( iMachine, Mireo_Network::AddPlayer( iMachine ) );
}
}

bool Mireo_GameSpy_GT2::StartServer( bool bLanOnly )
{
    Mireo_NetSocket* const pxSocket = g_xGT2.m_xSession.m_pxSocket.get();
    if ( !MIREO_VERIFY( pxSocket, "no socket" ) )
        return false;
    // Listens before it advertises, so that whoever finds the server can already join.
    pxSocket->Listen( true );
    Mireo_GameSpy_QR2::Initialise( bLanOnly );
    return true;
}

void Mireo_GameSpy_GT2::StopServer()
{
    if ( g_xGT2.m_xSession.m_pxSocket )
        g_xGT2.m_xSession.m_pxSocket->Listen( false );
}

void Mireo_GameSpy_GT2::CloseMachine( int iMachine )
{
    Mireo_GT2_Session& xSession = g_xGT2.m_xSession;
    if ( !MIREO_VERIFY( g_xGT2.HasMachine( iMachine ), "invalid machine handle" ) )
        return;
    // Detached even without a socket, as after a socket error; otherwise the slot would still look
    // taken to the next Attach.
    const Mireo_NetSocket::Connection uConnection = xSession.m_axMachines[iMachine].Detach();
    if ( xSession.m_pxSocket )
        xSession.m_pxSocket->Close( uConnection );
}

uint32_t Mireo_GameSpy_GT2::GetPlayerAddress( uint32_t uPlayer )
{
    const int iMachine = Mireo_Network::FindMachineOfPlayer( uPlayer );
    // The server's own players have no connection and so no address.
    if ( iMachine <= MIREO_LOCAL_MACHINE || !g_xGT2.HasMachine( iMachine ) )
        return 0;
    const Mireo_GT2_Machine& xMachine = g_xGT2.m_xSession.m_axMachines[iMachine];
    return xMachine.IsConnected() ? xMachine.m_uIP : 0;
}

void Mireo_GameSpy_GT2::BeginServerNatNegotiation( uint32_t uCookie )
{
    if ( MIREO_VERIFY( g_xGT2.m_xSession.m_pxSocket, "no socket" ) )
        Mireo_GameSpy_NatNeg::Answer( uCookie );
}

void Mireo_GT2_State::OnConnectAttempt( Mireo_NetSocket::Connection uConnection, Mireo_NetAddress xFrom, uint32_t uLatency,
                                        Mireo_NetSocket::Bytes aucRecord )
{
    const std::string xAddress = xFrom.ToText();
    Mireo_JoinRecord xJoin;
    std::optional<GT2_Refusal> xRefusal = CheckJoin( aucRecord, xFrom.m_uIP, xJoin );
    // Only a full server looks for a dead machine. The whole check is then run again, because the
    // first one stopped before it came to version and password.
    if ( xRefusal && xRefusal->m_uReason == MIREO_TERMINATION_SERVER_FULL && RemoveDeadMachine( xFrom.m_uIP ) )
        xRefusal = CheckJoin( aucRecord, xFrom.m_uIP, xJoin );

    if ( xRefusal )
    {
        // Exactly four bytes, by which the client tells a reason from any other reply.
        m_xSession.m_pxSocket->Reject( uConnection,
                                       std::bit_cast<std::array<uint8_t, sizeof( uint32_t )>>( xRefusal->m_uReason ) );
        Mireo_DebugPrintf( "connection from %s rejected: %s.\n", xAddress.c_str(), xRefusal->m_szWhy );
    }
    else if ( m_xSession.m_pxSocket->Accept( uConnection ) )
    {
        // Only after Accept, as this sends the first message at once.
        AddConnectedMachine( uConnection, xFrom.m_uIP, uLatency );
        Mireo_DebugPrintf( "connection from %s accepted.\n", xAddress.c_str() );
    }
    else
    {
        Mireo_DebugPrintf( "connection from %s failed: gt2Accept failed.\n", xAddress.c_str() );
    }
}

void Mireo_GT2_State::OnClientClosed( Mireo_NetSocket::Connection uConnection, GT2CloseReason eReason )
{
    if ( eReason == GT2NotEnoughMemory )
        Mireo_DebugPrintf( "client kicked due to guaranteed message overflow.\n" );
    const int iMachine = FindMachine( uConnection );
    // The network system drops the machine and frees its slot here through CloseMachine.
    if ( MIREO_VERIFY( iMachine != MIREO_INVALID_HANDLE, "clearing invalid connection" ) )
        Mireo_Network::RemoveMachine( iMachine );
}
