// Joining a server, and losing it.

#include "Core/Mireo_Assert.h"
#include "Multiplayer/Mireo_GameSpy_NatNeg.h"
#include "Network/Mireo_GameSpy.h"
#include "Network/Mireo_GameSpy_GT2_State.h"

namespace
{
// Translates one cause of the socket layer into what the game is told and what the log says.
struct GT2_Failure
{
    int m_iCause; // a GT2Result or a GT2CloseReason
    Mireo_TerminationReason m_eReason;
    Mireo_TransportError m_eKind;
    const char* m_szLogLine;
};

// The last row of each table stands for every other cause.
// clang-format off
constexpr GT2_Failure s_axConnectFailures[] = {
    { GT2TimedOut,           MIREO_TERMINATION_TIMED_OUT,         MIREO_TRANSPORT_NO_ERROR,            "GT2TimedOut\n" },
    { GT2OutOfMemory,        MIREO_TERMINATION_TRANSPORT_FAILURE, MIREO_TRANSPORT_OUT_OF_MEMORY,       "GT2OutOfMemory\n" },
    { GT2NetworkError,       MIREO_TERMINATION_TRANSPORT_FAILURE, MIREO_TRANSPORT_NETWORK_ERROR,       "GT2NetworkError\n" },
    { GT2AddressError,       MIREO_TERMINATION_TRANSPORT_FAILURE, MIREO_TRANSPORT_ADDRESS_ERROR,       "GT2AddressError\n" },
    { GT2DuplicateAddress,   MIREO_TERMINATION_TRANSPORT_FAILURE, MIREO_TRANSPORT_DUPLICATE_ADDRESS,   "GT2DuplicateAddress\n" },
    { GT2NegotiationError,   MIREO_TERMINATION_TRANSPORT_FAILURE, MIREO_TRANSPORT_NEGOTIATION_ERROR,   "GT2NegotiationError\n" },
    { -1,                    MIREO_TERMINATION_TRANSPORT_FAILURE, MIREO_TRANSPORT_UNKNOWN_RESULT,      "Unknown\n" },
};

// Closing by our own wish has no termination reason, so EndWith leaves the reason and error kind
// as they were.
constexpr GT2_Failure s_axCloseFailures[] = {
    { GT2LocalClose,         MIREO_TERMINATION_NONE,              MIREO_TRANSPORT_NO_ERROR,            "1. GT2LocalClose \n" },
    { GT2RemoteClose,        MIREO_TERMINATION_SERVER_CLOSED,     MIREO_TRANSPORT_NO_ERROR,            "1. GT2RemoteClose \n" },
    { GT2CommunicationError, MIREO_TERMINATION_TRANSPORT_FAILURE, MIREO_TRANSPORT_COMMUNICATION_ERROR, "1. GT2CommunicationError \n" },
    { GT2SocketError,        MIREO_TERMINATION_TRANSPORT_FAILURE, MIREO_TRANSPORT_SOCKET_ERROR,        "1. GT2SocketError \n" },
    { GT2NotEnoughMemory,    MIREO_TERMINATION_TRANSPORT_FAILURE, MIREO_TRANSPORT_NOT_ENOUGH_MEMORY,   "1. GT2NotEnoughMemory \n" },
    { -1,                    MIREO_TERMINATION_UNKNOWN,           MIREO_TRANSPORT_NO_ERROR,            "1. Unknown \n" },
};
// clang-format on

void EndWith( std::span<const GT2_Failure> axFailures, int iCause )
{
    // Searches all rows but the last. When nothing matches, find returns the end it was given,
    // which is that last row, so the result can always be dereferenced. An unlisted connect
    // failure passes six rows and lands on the seventh.
    const GT2_Failure& xFailure = *std::ranges::find( axFailures.begin(), axFailures.end() - 1, iCause, &GT2_Failure::m_iCause );
    Mireo_DebugPrintf( xFailure.m_szLogLine );
    Mireo_Network::SetConnected( false );
    if ( xFailure.m_eReason != MIREO_TERMINATION_NONE )
    {
        Mireo_Network::SetTerminationReason( xFailure.m_eReason );
        g_xGT2.m_eErrorKind = xFailure.m_eKind;
    }
}

void EndRejected( Mireo_NetSocket::Bytes aucReply )
{
    // Four bytes are the reason that the server's refusal carries, and it is passed on unchanged.
    // A reply of any other size can't be read as one and counts as a wrong version.
    const bool bHasCode = aucReply.size() == sizeof( uint32_t );
    Mireo_DebugPrintf( bHasCode ? "GT2Rejected 1\n" : "GT2Rejected 2\n" );
    Mireo_Network::SetConnected( false );
    Mireo_Network::SetTerminationReason( bHasCode ? Mireo_RecordCursor::Reader( aucReply ).Read<uint32_t>()
                                                  : uint32_t{ MIREO_TERMINATION_WRONG_VERSION } );
}

// After a failure the network is still joining, until the game's own time-out.
void NatNegCompleteCallback( bool bSuccess, Mireo_NetAddress xServer )
{
    Mireo_GT2_Session& xSession = g_xGT2.m_xSession;
    // Only an answer that Join is waiting for may move the state; after CloseServerConnection it
    // is idle.
    if ( !MIREO_VERIFY( xSession.m_eClientState == CCS_WaitingForNatNeg, "invalid state in NatNegCompleteCallback" ) )
        return;
    xSession.m_eClientState = bSuccess ? CCS_ConnectPending : CCS_Idle;
    // The negotiated address replaces the one from Join, and ConnectWhenReady takes it from here.
    if ( bSuccess )
        xSession.m_xServerLookup.emplace( xServer.ToText() );
}
}

void Mireo_GameSpy_GT2::Join( const char* szAddress )
{
    Mireo_GT2_Session& xSession = g_xGT2.m_xSession;
    if ( !MIREO_VERIFY( xSession.m_pxSocket, "no socket" ) )
        return EndWith( s_axConnectFailures, GT2NetworkError );
    if ( !MIREO_VERIFY( szAddress, "Should be joining a server here..." ) )
        return;

    xSession.m_eClientState = CCS_ConnectPending;
    // The lookup wants name and port in one text: "host" with port 3658 becomes "host:3658".
    xSession.m_xServerLookup.emplace( szAddress + ( ":" + std::to_string( g_xGT2.m_usServerPort ) ) );
    if ( g_xGT2.m_bUseNatNegotiation )
    {
        // The service names its servers by number, so there is nothing to look up.
        xSession.m_eClientState = CCS_WaitingForNatNeg;
        // The state is set before this call because the callback insists on it, even should it
        // come from inside.
        Mireo_GameSpy_NatNeg::Join( xSession.m_xServerLookup->GetAddress(), NatNegCompleteCallback );
    }
}

void Mireo_GameSpy_GT2::CloseServerConnection()
{
    Mireo_GT2_Session& xSession = g_xGT2.m_xSession;
    if ( !xSession.m_pxSocket || xSession.m_axMachines.empty() )
        return;

    // Idle first, so that neither a finished lookup nor a negotiation starts a new connection
    // after this.
    xSession.m_eClientState = CCS_Idle;
    Mireo_GameSpy_NatNeg::Stop();
    xSession.m_pxSocket->Close( xSession.m_uAttempt );
    // If Close has already reported through OnClosed, the slot is detached and this is skipped;
    // the closing is never handled twice.
    if ( xSession.m_axMachines.front().IsConnected() )
        g_xGT2.OnServerClosed( xSession.m_uAttempt, GT2LocalClose );
    Mireo_Network::SetConnected( false );
}

void Mireo_GT2_State::ConnectWhenReady()
{
    // The lookup can be dereferenced because both places that set the pending state also fill it.
    if ( m_xSession.m_eClientState != CCS_ConnectPending || !m_xSession.m_xServerLookup->IsDone() )
        return;
    // Changed before the attempt, so that each lookup leads to one Connect and not to one every
    // frame.
    m_xSession.m_eClientState = CCS_Connecting;

    std::vector<uint8_t> aucRecord;
    // CheckJoin reads these fields in the same order and refuses a record with bytes too few or
    // too many. The player count must be 1.
    Mireo_RecordCursor::Writer( aucRecord ).Write( Mireo_JoinRecord{ Mireo_GameSpy::GetGameVersion(), 1, m_uPasswordHash } );
    Mireo_NetSocket::Connection uAttempt;
    const GT2Result eResult = m_xSession.m_pxSocket->Connect( m_xSession.m_xServerLookup->GetAddress(), aucRecord, uAttempt );
    if ( MIREO_VERIFY( eResult == GT2Success, "gt2Connect failed, reason = %d.\n", eResult ) )
        m_xSession.m_uAttempt = uAttempt;
    else
        EndWith( s_axConnectFailures, eResult );
}

void Mireo_GT2_State::OnConnected( Mireo_NetSocket::Connection uConnection, GT2Result eResult, Mireo_NetSocket::Bytes aucReply )
{
    if ( eResult == GT2Success )
    {
        Mireo_Network::SetConnected( true );
        // No latency is known on this side, so the ping reads 0 until answers come in.
        m_xSession.m_axMachines.front().Attach( uConnection, 0 );
    }
    else if ( eResult == GT2Rejected )
    {
        EndRejected( aucReply );
    }
    else
    {
        EndWith( s_axConnectFailures, eResult );
    }
}

void Mireo_GT2_State::OnServerClosed( Mireo_NetSocket::Connection uConnection, GT2CloseReason eReason )
{
    // Detached in any case, even when the reason is already known, since Attach demands a free
    // slot for the next connection.
    const Mireo_NetSocket::Connection uServer = m_xSession.m_axMachines.front().Detach();
    MIREO_ASSERT( uServer == uConnection, "unexpected connection ptr" );
    if ( Mireo_Network::IsConnected() ) // else the server has already said why
        EndWith( s_axCloseFailures, eReason );
}
