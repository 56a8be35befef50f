// Machines and their players.

#include "Network/Mireo_MessageRecords.h"
#include "Network/Mireo_Network_State.h"
#include "Network/Mireo_Platform_Network_GT2.h"

#include <utility>

namespace
{
// Keeps the others in their order.
std::vector<uint32_t> TakePlayersOf( int iMachine )
{
    // Empties the machine's own list in the same step as it is read, then takes each GUID off the
    // session's list, so the two never disagree. The result is the only copy left: RemoveMachine
    // announces from it, ResetLocalPlayers throws it away.
    std::vector<uint32_t> auPlayers = std::exchange( g_xNetworkSession.m_axMachines[iMachine].m_auPlayerGuids, {} );
    for ( const uint32_t uPlayer : auPlayers )
        std::erase( g_xNetworkSession.m_auPlayerGuids, uPlayer );
    return auPlayers;
}

// Local and remote players draw from one range; the first few of it are set aside for the host's own.
uint32_t TakePlayerGuid( int iMachine )
{
    Mireo_NetworkSession& xSession = g_xNetworkSession;
    const bool bLocal = iMachine == MIREO_LOCAL_MACHINE;
    const uint32_t uGuid = bLocal ? xSession.m_uNextLocalGuid : xSession.m_uNextRemoteGuid;
    // A counter that holds MIREO_GUID_UNREGISTERED has nothing to give. It is returned before
    // either counter moves, and AddPlayer passes it on as its failure value.
    if ( !MIREO_VERIFY( uGuid != MIREO_GUID_UNREGISTERED, "Can't add players to other machines if we're not a server" ) )
        return uGuid;

    if ( bLocal )
        xSession.m_uNextLocalGuid = uGuid + 1;
    // Keeps the remote counter above every GUID a server hands out. With both counters at 5, a
    // local player takes 5 and both become 6; with local 2 and remote 10, he takes 2 and remote
    // stays 10.
    if ( Mireo_Network::IsServer() )
        xSession.m_uNextRemoteGuid = std::max( xSession.m_uNextRemoteGuid, uGuid + 1 );
    return uGuid;
}

// With an empty pool CreateMessage gives null, which SendReliably ignores. For
// MIREO_DEST_PLAYERS_CLIENT, uFrom must be the player himself, because routing finds his machine
// by the sender.
void SendPlayerLeft( const Mireo_Message_PlayerLeft& xRecord, uint32_t uTo, uint32_t uFrom )
{
    Mireo_Network::SendReliably( Mireo_Network::CreateMessage( MIREO_MSG_PLAYER_LEFT, xRecord ), uTo, uFrom );
}
}

// Searches the lists of the active machines only, so the players of a released handle are no
// longer found. A GUID that nobody holds gives MIREO_INVALID_HANDLE, as does
// MIREO_GUID_UNREGISTERED, which AddPlayer never stores.
int Mireo_NetworkSession::FindMachine( uint32_t uPlayer ) const
{
    for ( int iIndex = m_xMachineHandles.GetNumActive() - 1; iIndex >= 0; --iIndex )
    {
        const int iMachine = m_xMachineHandles.GetIteratedHandle( iIndex );
        if ( std::ranges::count( m_axMachines[iMachine].m_auPlayerGuids, uPlayer ) > 0 )
            return iMachine;
    }
    return MIREO_INVALID_HANDLE;
}

int Mireo_Network::AddMachine( uint32_t uMaxNumberOfPlayers )
{
    int iMachine = MIREO_INVALID_HANDLE;
    if ( g_xNetworkSession.CheckInitialised() && g_xNetworkSession.m_xMachineHandles.AllocateHandle( iMachine ) )
    {
        MIREO_ASSERT( uMaxNumberOfPlayers <= MAX_CLIENT_PER_MACHINE, "Too many clients per machine" );
        // Handles are used again, so the slot may still hold the counters and checks of its last
        // owner.
        g_xNetworkSession.m_axMachines[iMachine] = {};
        g_xNetworkSession.m_axMachines[iMachine].m_uMaxNumberOfPlayers = std::min( uMaxNumberOfPlayers, MAX_CLIENT_PER_MACHINE );
    }
    return iMachine;
}

void Mireo_Network::RemoveMachine( int iMachine )
{
    Mireo_NetworkSession& xSession = g_xNetworkSession;
    if ( !xSession.CheckInitialised() ||
         !MIREO_VERIFY( iMachine != MIREO_LOCAL_MACHINE && xSession.m_xMachineHandles.IsActive( iMachine ), "invalid machine" ) )
        return;

    // The machine is gone before the game hears of it, so that nothing of it is left for the next owner of its handle.
    if ( s_bServer )
    {
        // The buffer is flushed before CloseMachine, while there is still a connection for what
        // has gathered in it.
        xSession.m_axBuffers[iMachine].Flush();
        Mireo_Platform_Network_GT2::CloseMachine( iMachine );
    }
    // Waiting messages know their sender only by this handle. Left in the queue, they would count
    // as those of the next machine to get it.
    xSession.DropReceivedMessages( iMachine );
    xSession.m_xMachineHandles.ReleaseHandle( iMachine );
    // The message is delivered at once on a server, so its handler runs inside this loop. The loop
    // walks a list of its own, which changes to the session cannot disturb.
    for ( const uint32_t uPlayer : TakePlayersOf( iMachine ) )
        SendPlayerLeft( { uPlayer, MIREO_TERMINATION_NONE }, MIREO_DEST_SERVER, MIREO_FROM_SERVER );
}

uint32_t Mireo_Network::AddPlayer( int iMachine )
{
    Mireo_NetworkSession& xSession = g_xNetworkSession;
    if ( !xSession.CheckInitialised() ||
         !MIREO_VERIFY( GetNumberOfPlayers() < GetMaxNumberOfPlayers(), "too many players! should have been stopped by now!" ) ||
         !MIREO_VERIFY( xSession.m_xMachineHandles.IsActive( iMachine ), "invalid machine" ) )
        return MIREO_GUID_UNREGISTERED;

    Mireo_NetworkMachine& xMachine = xSession.m_axMachines[iMachine];
    // Both limits, the session's and the machine's, are checked before a GUID is drawn, so that a
    // refused player uses none up.
    if ( !MIREO_VERIFY( xMachine.m_auPlayerGuids.size() < xMachine.m_uMaxNumberOfPlayers, "too many players" ) )
        return MIREO_GUID_UNREGISTERED;

    // If local GUIDs start again at 1 while a remote player holds 2, the first call gives 1, and
    // the second draws 2, finds it taken and gives 3. A draw of MIREO_GUID_UNREGISTERED ends the
    // loop too, since no machine holds it.
    uint32_t uGuid = TakePlayerGuid( iMachine );
    while ( xSession.FindMachine( uGuid ) != MIREO_INVALID_HANDLE ) // after ResetLocalPlayers the counter meets remote players
        uGuid = TakePlayerGuid( iMachine );
    if ( uGuid != MIREO_GUID_UNREGISTERED )
    {
        // Both lists must change together: FindMachine reads the machine's, GetNumberOfPlayers and
        // GetPlayerGuid the session's.
        xMachine.m_auPlayerGuids.push_back( uGuid );
        xSession.m_auPlayerGuids.push_back( uGuid );
    }
    return uGuid;
}

bool Mireo_Network::RemovePlayer( uint32_t uPlayer, uint32_t uReason )
{
    if ( !g_xNetworkSession.CheckInitialised() || !MIREO_VERIFY( s_bServer, "can only remove players from the server" ) )
        return false;

    // The project is not asked here. Its claim would turn a player without a machine into one of
    // MIREO_LOCAL_MACHINE, and he would be refused below instead of going to the remove hook.
    const int iMachine = FindMachineOfPlayer( uPlayer );
    if ( iMachine == MIREO_INVALID_HANDLE )
    {
        const auto pfnRemove = s_xProjectHooks.m_pfnRemovePlayerWithoutMachine;
        return pfnRemove && pfnRemove( uPlayer, uReason );
    }
    if ( !MIREO_VERIFY( iMachine != MIREO_LOCAL_MACHINE, "can't kick human from server with this call" ) )
        return false;

    // The player's client comes first, because routing needs him still listed to find his machine.
    // The second message runs the server's handler at once, after which he may be gone.
    SendPlayerLeft( { uPlayer, uReason }, MIREO_DEST_PLAYERS_CLIENT, uPlayer );
    SendPlayerLeft( { uPlayer, uReason }, MIREO_DEST_SERVER, MIREO_FROM_SERVER );
    return true;
}

void Mireo_Network::ResetLocalPlayers()
{
    if ( !g_xNetworkSession.CheckInitialised() )
        return;
    TakePlayersOf( MIREO_LOCAL_MACHINE );
    // Only the local counter goes back, so the host's players get their old GUIDs again where
    // these are free.
    g_xNetworkSession.m_uNextLocalGuid = g_xNetworkSession.m_uFirstPlayerGuid;
}

void Mireo_Network::SetFirstPlayerGuid( uint32_t uPlayer )
{
    g_xNetworkSession.m_uFirstPlayerGuid = g_xNetworkSession.m_uNextLocalGuid = uPlayer;
    g_xNetworkSession.m_bPlayerGuidsReceived = true;
}

uint32_t Mireo_Network::GetNumberOfMachines()
{
    return g_xNetworkSession.m_xMachineHandles.GetNumActive();
}

uint32_t Mireo_Network::GetMaxNumberOfMachines()
{
    return g_xNetworkSession.m_xMachineHandles.GetSize();
}

uint32_t Mireo_Network::GetNumberOfPlayers()
{
    return static_cast<uint32_t>( g_xNetworkSession.m_auPlayerGuids.size() );
}

uint32_t Mireo_Network::GetMaxNumberOfPlayers()
{
    return g_xNetworkSession.m_uMaxNumberOfPlayers;
}

// An index is good only until a player leaves, as the later ones move down: of 3, 4 and 5, index 1
// gives 4, and once 4 has left, 5.
uint32_t Mireo_Network::GetPlayerGuid( uint32_t uIndex )
{
    return uIndex < GetNumberOfPlayers() ? g_xNetworkSession.m_auPlayerGuids[uIndex] : MIREO_GUID_UNREGISTERED;
}

int Mireo_Network::FindMachineOfPlayer( uint32_t uPlayer, bool bAskProject )
{
    if ( !s_bServer )
        return MIREO_INVALID_HANDLE;

    const int iMachine = g_xNetworkSession.FindMachine( uPlayer );
    const auto pfnClaim = s_xProjectHooks.m_pfnIsPlayerWithoutMachine;
    // The hook is asked only when no machine has the player and the caller wants it. A player it
    // claims counts as one of this machine.
    return iMachine == MIREO_INVALID_HANDLE && bAskProject && pfnClaim && pfnClaim( uPlayer ) ? MIREO_LOCAL_MACHINE : iMachine;
}

bool Mireo_Network::IsPlayerKnown( uint32_t uPlayer, bool bAskProject )
{
    return FindMachineOfPlayer( uPlayer, bAskProject ) != MIREO_INVALID_HANDLE;
}

const Mireo_UnicodeChar* Mireo_Network::GetPlayerName( uint32_t uPlayer )
{
    if ( !IsInitialised() )
        return nullptr;
    const auto pfnGetName = s_xProjectHooks.m_pfnGetPlayerName;
    const Mireo_UnicodeChar* const wszName = pfnGetName ? pfnGetName( uPlayer ) : nullptr;
    return wszName ? wszName : u"";
}

uint32_t Mireo_Network::FindPlayerByName( const Mireo_UnicodeChar* wszName )
{
    const auto pfnFind = s_xProjectHooks.m_pfnFindPlayerByName;
    return IsInitialised() && pfnFind ? pfnFind( wszName ) : MIREO_GUID_UNREGISTERED;
}
