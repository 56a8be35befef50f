// Messages on their way out, and from one place of this machine to another.

#include "Core/Mireo_Timers.h"
#include "Entity/Mireo_Entity_System.h"
#include "Network/Mireo_Client.h"
#include "Network/Mireo_MessagePool.h"
#include "Network/Mireo_NetMsg_System.h"
#include "Network/Mireo_Network_State.h"
#include "Network/Mireo_Server.h"

namespace
{
// Delivery is immediate, so a trigger that a level has wired to itself would never return.
constexpr int NETWORK_MAX_ROUTING_DEPTH = 64;
// One count for each thread, because messages to other machines may be sent off the main thread.
thread_local int s_iRoutingDepth = 0;

// What becomes of a routed message.
enum class Routing_Fate
{
    AsAsked,
    // Not freed yet: SendMessage does that after routing, even if its caller asked to keep the
    // message.
    Freed
};

// Only gathers the message; it leaves when the buffer is flushed. The check is against the array's
// bounds, not whether the machine is active.
void AppendToBuffer( const Mireo_Message& xMessage, int iDestinationMachine )
{
    if ( MIREO_VERIFY( iDestinationMachine >= 0 && iDestinationMachine < std::ssize( g_xNetworkSession.m_axBuffers ),
                       "invalid destination" ) )
        g_xNetworkSession.m_axBuffers[iDestinationMachine].Append( xMessage );
}

// No active machine has MIREO_INVALID_HANDLE, so the default leaves nobody out.
void SendToRemoteMachines( const Mireo_Message& xMessage, int iExcept = MIREO_INVALID_HANDLE )
{
    g_xNetworkSession.m_xMachineHandles.ForEachActive( [&]( int iMachine ) {
        if ( iMachine != MIREO_LOCAL_MACHINE && iMachine != iExcept )
            Mireo_Network::SendToMachine( &xMessage, iMachine );
    } );
}

// Only messages for client halves may go into the update package: its entries arrive as such.
Routing_Fate Replicate( const Mireo_Message& xMessage )
{
    // In single player and on a client there is nobody to pass the message on to, and the caller's
    // wish to free or keep it stands.
    if ( !Mireo_Network::IsServer() || !Mireo_Network::IsExternalNetworkActive() )
        return Routing_Fate::AsAsked;
    // When AddUpdateMessage does not take the message, it goes into the send buffers like the
    // others.
    if ( xMessage.m_uTo != MIREO_DEST_CLIENT_ENTITY || !Mireo_NetMsg_System::AddUpdateMessage( &xMessage ) )
        Mireo_Network::SendToAllClients( &xMessage );
    return Routing_Fate::Freed;
}

void RouteToServer( Mireo_Message& xMessage )
{
    if ( Mireo_Network::IsServer() )
        Mireo_Server::HandleMessage( &xMessage );
    else if ( Mireo_Network::IsExternalNetworkActive() )
        Mireo_Network::SendToServer( &xMessage );
}

void RouteToLocalPlayer( Mireo_Message& xMessage )
{
    // Messages for a player name him in m_uFrom. Delivery goes by m_uTo, so a message from 7 to
    // MIREO_DEST_LOCAL_PLAYER becomes one to 7.
    xMessage.m_uTo = xMessage.m_uFrom;
    Mireo_Entity_System::DeliverToNetworkedObject( &xMessage );
}

void RouteToPlayer( Mireo_Message& xMessage )
{
    // Only a server knows which machine a player is on, so a client leaves the search to it, with
    // the destination unchanged.
    if ( !Mireo_Network::IsServer() && Mireo_Network::IsExternalNetworkActive() )
        return Mireo_Network::SendToServer( &xMessage );

    MIREO_ASSERT( Mireo_Network::IsServer(), "Sanity Check - this isn't a server!" );
    const int iMachine = g_xNetworkSession.FindMachine( xMessage.m_uFrom );
    if ( iMachine == MIREO_LOCAL_MACHINE )
    {
        RouteToLocalPlayer( xMessage );
    }
    else if ( iMachine != MIREO_INVALID_HANDLE )
    {
        // Readdressed so that the receiving machine delivers it to its own player. As
        // MIREO_DEST_PLAYER it would be sent straight back to the server. A player on no machine
        // gets nothing.
        xMessage.m_uTo = MIREO_DEST_LOCAL_PLAYER;
        Mireo_Network::SendToMachine( &xMessage, iMachine );
    }
}

// The other machines first, then this one.
Routing_Fate RouteToClients( Mireo_Message& xMessage )
{
    MIREO_ASSERT( Mireo_Network::IsServer(), "this isn't a server!" );
    // Kept aside, because m_uTo is rewritten below before the switch needs it.
    const uint32_t uDestination = xMessage.m_uTo;
    if ( uDestination == MIREO_DEST_SERVER_AND_ALL_CLIENTS )
    {
        xMessage.m_uTo = MIREO_DEST_SERVER;
        Mireo_Server::HandleMessage( &xMessage );
    }

    // Set before anything is sent, so that each receiving machine hands the message to its own
    // client half. With the old destination it would end up in this function on a client, where
    // the assertion above fails.
    xMessage.m_uTo = MIREO_DEST_LOCAL_CLIENT;
    const int iSendersMachine = g_xNetworkSession.FindMachine( xMessage.m_uFrom );
    bool bLocalToo = Mireo_Network::HasLocalPlayers();
    switch ( uDestination )
    {
    case MIREO_DEST_REMOTE_CLIENTS:
        SendToRemoteMachines( xMessage );
        bLocalToo = false;
        break;
    case MIREO_DEST_OTHER_CLIENTS:
        // A sender that is on no machine leaves nobody out, and the local client gets the message
        // too.
        SendToRemoteMachines( xMessage, iSendersMachine );
        bLocalToo &= iSendersMachine != MIREO_LOCAL_MACHINE;
        break;
    case MIREO_DEST_PLAYERS_CLIENT:
        // Remote handles lie above that of this machine. For a sender on machine 3 the message
        // goes to 3 alone; for one on machine 0, to the local client alone.
        if ( iSendersMachine > MIREO_LOCAL_MACHINE )
            Mireo_Network::SendToMachine( &xMessage, iSendersMachine );
        bLocalToo = iSendersMachine == MIREO_LOCAL_MACHINE;
        break;
    // MIREO_DEST_ALL_CLIENTS, and what is left of MIREO_DEST_SERVER_AND_ALL_CLIENTS once the
    // server half has had it.
    default: SendToRemoteMachines( xMessage ); break;
    }

    if ( !bLocalToo )
        return Routing_Fate::AsAsked;
    Mireo_Client::HandleMessage( &xMessage );
    return Routing_Fate::Freed;
}

void RouteToServerEntity( Mireo_Message& xMessage )
{
    if ( Mireo_Network::IsServer() )
    {
        Mireo_Entity_System::DeliverToServerEntity( &xMessage );
        return;
    }
    // From a client, an entity may write only to its own server half, so sender and destination
    // are the same GUID, or there is no sender.
    MIREO_ASSERT( xMessage.m_uFrom == MIREO_GUID_UNREGISTERED || xMessage.m_uFrom == xMessage.m_uTo,
                  "client entities shouldn't send messages to other entities on the server" );
    Mireo_Network::SendToServer( &xMessage );
}

Routing_Fate Route( Mireo_Message& xMessage )
{
    switch ( xMessage.m_uTo )
    {
    case MIREO_DEST_SERVER: RouteToServer( xMessage ); break;
    case MIREO_DEST_LOCAL_CLIENT: Mireo_Client::HandleMessage( &xMessage ); break;
    case MIREO_DEST_PLAYER: RouteToPlayer( xMessage ); break;
    case MIREO_DEST_LOCAL_PLAYER: RouteToLocalPlayer( xMessage ); break;

    case MIREO_DEST_CLIENT_ENTITY:
        // This machine's entity comes first, then the other machines. On a client Replicate does
        // nothing, so a message that came from the server ends here.
        if ( Mireo_Network::HasLocalPlayers() )
            Mireo_Entity_System::DeliverToClientEntity( &xMessage );
        return Replicate( xMessage );

    case MIREO_DEST_ALL_PLAYERS:
    case MIREO_DEST_OTHER_PLAYERS:
        Mireo_Entity_System::DeliverToAllNetworkedObjects( &xMessage, xMessage.m_uTo == MIREO_DEST_OTHER_PLAYERS );
        return Replicate( xMessage );

    case MIREO_DEST_SERVER_AND_ALL_CLIENTS:
    case MIREO_DEST_ALL_CLIENTS:
    case MIREO_DEST_REMOTE_CLIENTS:
    case MIREO_DEST_OTHER_CLIENTS:
    case MIREO_DEST_PLAYERS_CLIENT: return RouteToClients( xMessage );

    // Whatever is none of the special destinations is taken as the GUID of an entity on the
    // server.
    default: RouteToServerEntity( xMessage ); break;
    }
    return Routing_Fate::AsAsked;
}
}

Mireo_Message* Mireo_Network::AllocateMessage( uint16_t usMsgID, uint32_t uDataSize, uint16_t usSubID, const void* pBorrowed )
{
    return g_xNetworkSession.CheckInitialised() ? Mireo_MessagePool::Allocate( usMsgID, uDataSize, usSubID, pBorrowed ) : nullptr;
}

void Mireo_Network::FreeMessage( Mireo_Message* pxMessage )
{
    Mireo_MessagePool::Free( pxMessage );
}

uint32_t Mireo_Network::GetNumFreeMessages()
{
    return Mireo_MessagePool::GetNumFree();
}

void Mireo_Network::SendMessage( Mireo_Message* pxMessage, bool bFree, bool bStamp )
{
    const bool bInitialised = g_xNetworkSession.CheckInitialised();
    MIREO_ASSERT( s_bServer || s_bExternalNetworkActive, "No server OR external network!?" );
    // A missing session does not return here: the message is not routed then, but still freed if
    // bFree is set, so the caller has nothing to clean up.
    if ( !MIREO_VERIFY( pxMessage, "NULL message ptr" ) )
        return;

    if ( bStamp )
        pxMessage->m_fSentTime = Mireo_Timers::GetNetworkTime();
    // Each delivery that sends again adds a level. Sixty-four may be open at once; the next is
    // reported and not routed, and the chain unwinds.
    if ( bInitialised &&
         MIREO_VERIFY( s_iRoutingDepth < NETWORK_MAX_ROUTING_DEPTH, "messages run in a circle (To: %d From: %d ID:%d)",
                       pxMessage->m_uTo, pxMessage->m_uFrom, pxMessage->GetMsgID() ) )
    {
        // Comes before Route, which may rewrite m_uTo, so the observer sees the destination the
        // sender chose.
        if ( s_pfnObserveMessage )
            s_pfnObserveMessage( pxMessage );
        ++s_iRoutingDepth;
        // Routing can force the message to be freed but never prevent it. A caller that passes
        // false may touch the message afterwards only for destinations that leave it alone.
        bFree |= Route( *pxMessage ) == Routing_Fate::Freed;
        --s_iRoutingDepth;
    }
    if ( bFree )
        FreeMessage( pxMessage );
}

// Takes null so that the result of CreateMessage can be passed in unchecked. The message is freed
// by the send, so the caller must not use it afterwards.
void Mireo_Network::SendReliably( Mireo_Message* pxMessage, uint32_t uTo, uint32_t uFrom )
{
    if ( !pxMessage )
        return;

    pxMessage->m_uTo = uTo;
    pxMessage->m_uFrom = uFrom;
    pxMessage->m_bReliable = true;
    SendMessage( pxMessage );
}

bool Mireo_Network::CopyAndSendMessage( const Mireo_Message* pxMessage, uint32_t uTo, uint32_t uFrom, bool bMakeReliable )
{
    if ( !MIREO_VERIFY( pxMessage, "ERROR - message pointer is invalid" ) )
        return false;
    Mireo_Message* const pxCopy = AllocateMessage( pxMessage->GetMsgID(), pxMessage->GetDataSize(), pxMessage->GetSubID() );
    if ( !MIREO_VERIFY( pxCopy, "ERROR - Couldn't create new message" ) )
        return false;

    pxCopy->CopyData( pxMessage->GetBytes() );
    pxCopy->m_uTo = uTo;
    // Without a sender given, the copy keeps that of the original. Reliability can be added but
    // not taken away, and the sent time is new, as SendMessage stamps the copy.
    pxCopy->m_uFrom = uFrom == MIREO_GUID_UNREGISTERED ? pxMessage->m_uFrom : uFrom;
    pxCopy->m_bReliable = pxMessage->m_bReliable || bMakeReliable;
    SendMessage( pxCopy );
    return true;
}

void Mireo_Network::SendToServer( const Mireo_Message* pxMessage )
{
    // On a client, the buffer of MIREO_LOCAL_MACHINE is the one that leads to the server. A server
    // reaches its own half through RouteToServer instead.
    if ( MIREO_VERIFY( !s_bServer, "server shouldn't send messages to itself over external network" ) )
        AppendToBuffer( *pxMessage, MIREO_LOCAL_MACHINE );
}

void Mireo_Network::SendToAllClients( const Mireo_Message* pxMessage )
{
    if ( MIREO_VERIFY( s_bServer, "only server should send messages to clients" ) )
        SendToRemoteMachines( *pxMessage );
}

void Mireo_Network::SendToMachine( const Mireo_Message* pxMessage, int iMachine )
{
    // Handle 0 means the server here, which is right only on a client; on a server SendToServer
    // reports it and sends nothing.
    if ( iMachine == MIREO_LOCAL_MACHINE )
        SendToServer( pxMessage );
    else if ( MIREO_VERIFY( s_bServer, "only server should send messages to clients" ) )
        AppendToBuffer( *pxMessage, iMachine );
}
