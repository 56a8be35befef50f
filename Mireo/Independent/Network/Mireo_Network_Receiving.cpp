// Messages from other machines: batches are taken apart, and what may pass waits for the frame's dispatch.

#include "Network/Mireo_MessageHeader.h"
#include "Network/Mireo_MessagePool.h"
#include "Network/Mireo_Network_State.h"
#include "Network/Mireo_Platform_Network_GT2.h"

namespace
{
// The outermost batch has depth 0, so batches may lie four deep, and a batch at depth 4 counts as
// damaged. This bounds the recursion, whose depth the received bytes decide.
constexpr int NETWORK_MAX_BATCH_DEPTH = 4;

// Nobody dispatches while a level loads. So that neither that nor one noisy machine can empty the pool, each of a server's
// clients has a share of it, and as much again is never given to received messages.
constexpr uint32_t NETWORK_MAX_QUEUED_PER_MACHINE = Mireo_MessagePool::SIZE / 4;
constexpr uint32_t NETWORK_POOL_RESERVE = Mireo_MessagePool::SIZE / 4;

// The message itself, or every message of a batch in its order. False when a batch is damaged.
template <class Visit> bool ForEachMessage( const Mireo_Message& xMessage, const Visit& fnVisit, int iDepth = 0 )
{
    if ( xMessage.GetMsgID() != MIREO_MSG_BATCH )
    {
        fnVisit( xMessage );
        return true;
    }

    std::span<const uint8_t> aucLeft = xMessage.GetBytes();
    // An empty batch counts as damaged too.
    if ( !MIREO_VERIFY( !aucLeft.empty(), "no data in packed message!" ) || iDepth == NETWORK_MAX_BATCH_DEPTH )
        return false;
    while ( !aucLeft.empty() )
    {
        Mireo_MessageHeader xHeader;
        const uint8_t* const pucData = Mireo_MessageHeader::Unpack( aucLeft, xHeader );
        // Damage may show only after earlier entries have been visited, so a visit that must not
        // be undone needs a full pass before it. Entries take over the reliability of their batch.
        if ( !pucData || !ForEachMessage( xHeader.ToMessage( pucData, xMessage.m_bReliable ), fnVisit, iDepth + 1 ) )
            return false;
        // The pointer difference is the length of the header: with 6 bytes of header and 10 of
        // data, the next entry starts 16 bytes on.
        aucLeft = aucLeft.subspan( pucData - aucLeft.data() + xHeader.m_uDataSize );
    }
    return true;
}

void CheckAndQueue( const Mireo_Message& xBorrowed, int iMachine )
{
    // The borrowed message points into the caller's bytes, while a queued one must last until
    // dispatch, so its data is copied.
    Mireo_Message* const pxMessage =
        Mireo_Network::AllocateMessage( xBorrowed.GetMsgID(), xBorrowed.GetDataSize(), xBorrowed.GetSubID() );
    if ( !pxMessage )
        return;

    pxMessage->CopyData( xBorrowed.GetBytes() );
    pxMessage->m_uTo = xBorrowed.m_uTo;
    pxMessage->m_uFrom = xBorrowed.m_uFrom;
    pxMessage->m_fSentTime = xBorrowed.m_fSentTime;
    pxMessage->m_bReliable = xBorrowed.m_bReliable;
    pxMessage->m_iSourceMachine = iMachine;
    Mireo_NetworkMachine& xMachine = g_xNetworkSession.m_axMachines[iMachine];
    // Counted before the check, so that a machine whose messages are refused still shows as heard
    // from in GetNumberOfMessagesFrom.
    ++xMachine.m_uReceivedMessages;
    if ( xMachine.m_xCheck.Admit( *pxMessage ) )
        Mireo_Network::QueueReceivedMessage( pxMessage );
    else
        Mireo_Network::FreeMessage( pxMessage );
}

bool CheckMachine( int iMachine )
{
    return g_xNetworkSession.CheckInitialised() &&
           MIREO_VERIFY( g_xNetworkSession.m_xMachineHandles.IsActive( iMachine ), "invalid machine" );
}
}

void Mireo_NetworkSession::DropReceivedMessages( int iMachine )
{
    // Starts at m_uNextReceived, since the entries before it have been handed to SendMessage,
    // which frees them. The predicate runs once for each entry, so each dropped message is freed
    // once, and the rest keep their order.
    const auto xKeptEnd = std::remove_if( m_apxReceived.begin() + m_uNextReceived, m_apxReceived.end(), [=]( Mireo_Message* px ) {
        const bool bDrop = px->m_iSourceMachine == iMachine;
        if ( bDrop )
            Mireo_Network::FreeMessage( px );
        return bDrop;
    } );
    m_apxReceived.erase( xKeptEnd, m_apxReceived.end() );
    m_axMachines[iMachine].m_uQueuedMessages = 0;
}

void Mireo_Network::QueueReceivedMessage( Mireo_Message* pxMessage )
{
    const int iMachine = pxMessage->m_iSourceMachine;
    if ( pxMessage->GetMsgID() == MIREO_MSG_BATCH )
    {
        // The entries are copied out of the batch, so the batch itself is freed below. Only a
        // message that has joined the queue leaves this method unfreed.
        QueueReceivedHeader( Mireo_MessageHeader( *pxMessage ), pxMessage->GetBytes().data(), pxMessage->m_bReliable, iMachine );
    }
    else if ( CheckMachine( iMachine ) )
    {
        g_xNetworkSession.m_apxReceived.push_back( pxMessage );
        ++g_xNetworkSession.m_axMachines[iMachine].m_uQueuedMessages;
        return;
    }
    FreeMessage( pxMessage );
}

bool Mireo_Network::QueueReceivedHeader( const Mireo_MessageHeader& xHeader, const uint8_t* pucData, bool bReliable,
                                         int iMachine )
{
    // False asks the caller to keep the data for later. An invalid machine or a damaged batch
    // would be no better then, so both give true and are dropped.
    if ( !CheckMachine( iMachine ) )
        return true;

    const Mireo_Message xMessage = xHeader.ToMessage( pucData, bReliable );
    uint32_t uCount = 0;
    // The first pass only counts, so that a batch is queued whole or not at all.
    const bool bSound = ForEachMessage( xMessage, [&]( const Mireo_Message& ) { ++uCount; } );
    if ( !MIREO_VERIFY( bSound && uCount <= NETWORK_MAX_QUEUED_PER_MACHINE, "damaged batch from machine %d", iMachine ) )
        return true;

    // Were SIZE 400, a client with 95 messages waiting could not add a batch of 6 on a server, as
    // 101 is over its share of 100. The batch would also need 106 free messages. A client has no
    // share to keep to, only the reserve.
    const uint32_t uQueued = g_xNetworkSession.m_axMachines[iMachine].m_uQueuedMessages + uCount;
    if ( ( s_bServer && uQueued > NETWORK_MAX_QUEUED_PER_MACHINE ) || GetNumFreeMessages() < NETWORK_POOL_RESERVE + uCount )
        return false;

    ForEachMessage( xMessage, [=]( const Mireo_Message& xEntry ) { CheckAndQueue( xEntry, iMachine ); } );
    return true;
}

void Mireo_Network::DispatchReceivedMessages()
{
    if ( !IsInitialised() || !s_bExternalNetworkActive )
        return;
    Mireo_Platform_Network_GT2::Think();

    // A handler may queue, drop and dispatch messages, or end the session: nothing is remembered across its call.
    Mireo_NetworkSession& xSession = g_xNetworkSession;
    while ( xSession.m_uNextReceived < xSession.m_apxReceived.size() )
    {
        // The index moves on before the handler runs, so a nested dispatch starts with the next
        // message, and DropReceivedMessages cannot free this one under its handler.
        Mireo_Message* const pxMessage = xSession.m_apxReceived[xSession.m_uNextReceived++];
        --xSession.m_axMachines[pxMessage->m_iSourceMachine].m_uQueuedMessages;
        // Not stamped, so the message keeps the sent time it came with.
        SendMessage( pxMessage, true, false );
    }
    // A nested dispatch gets here first and leaves an empty queue with index 0, which ends the
    // outer loop as well.
    xSession.m_apxReceived.clear();
    xSession.m_uNextReceived = 0;
}
