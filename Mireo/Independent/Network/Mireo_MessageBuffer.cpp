/*
 * Packs the main thread's messages one behind another in a fixed array and hands them on for
 * sending when the array is full or a flush is asked for. Mireo_MachineBuffers sorts messages by
 * reliability into two such buffers, so order holds within each kind but not between the two. The
 * position and the count rise together in Append and are cleared together in Flush.
 */
#include "Network/Mireo_MessageBuffer.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Core/Mireo_Windows.h"
#include "Network/Mireo_MessageHeader.h"
#include "Network/Mireo_Network.h"
#include "Network/Mireo_Platform_Network_GT2.h"

namespace
{
constexpr uint32_t MESSAGEBUFFER_HEADER_ALLOWANCE = 20;
static_assert( MESSAGEBUFFER_HEADER_ALLOWANCE >= Mireo_MessageHeader::MAX_HEADER_SIZE );
}

void Mireo_MessageBuffer::Append( const Mireo_Message& xMessage )
{
    if ( !Mireo_Windows::IsMainThread() )
        return Send( xMessage );

    // The largest header, 15 bytes, is within the allowance, so what passes here fits an empty
    // buffer: 1260 bytes of data stay, 1261 are sent alone.
    if ( xMessage.GetDataSize() + MESSAGEBUFFER_HEADER_ALLOWANCE > MIREO_NETWORK_MESSAGE_BUFFER_SIZE )
    {
        Flush(); // or it would overtake what is waiting
        return Send( xMessage );
    }

    if ( m_uPosition + Mireo_MessageHeader( xMessage ).GetPackedSize() > MIREO_NETWORK_MESSAGE_BUFFER_SIZE )
        Flush();
    const uint32_t uBytesUsed = Mireo_MessageHeader::Pack( std::span( m_aucData ).subspan( m_uPosition ), xMessage );
    if ( MIREO_VERIFY( uBytesUsed, "message packing failed" ) )
    {
        m_uPosition += uBytesUsed;
        ++m_uMsgCount;
    }
}

void Mireo_MessageBuffer::Flush()
{
    MIREO_ASSERT( m_uPosition <= MIREO_NETWORK_MESSAGE_BUFFER_SIZE && ( m_uPosition == 0 ) == ( m_uMsgCount == 0 ),
                  "sanity check" );
    if ( m_uMsgCount == 0 )
        return;

    Mireo_MessageHeader xHeader;
    const uint8_t* pucData = m_aucData;
    // A lone message gets its own header back, so it goes without a batch's around it.
    if ( m_uMsgCount == 1 )
    {
        pucData = Mireo_MessageHeader::Unpack( { m_aucData, m_uPosition }, xHeader );
    }
    else
    {
        xHeader.m_usMsgID = MIREO_MSG_BATCH;
        xHeader.m_uFrom = Mireo_Network::IsServer() ? MIREO_FROM_SERVER : MIREO_FROM_CLIENT;
        xHeader.m_fSentTime = Mireo_Timers::GetNetworkTime();
        xHeader.m_uDataSize = m_uPosition;
    }
    Send( xHeader.ToMessage( pucData, m_bReliable ) );
    // Emptied only after Send, since the message borrows its bytes from m_aucData.
    m_uPosition = 0;
    m_uMsgCount = 0;
}

void Mireo_MessageBuffer::Send( const Mireo_Message& xMessage ) const
{
    if ( m_iMachine == MIREO_LOCAL_MACHINE )
        Mireo_Platform_Network_GT2::SendToServer( xMessage );
    else
        Mireo_Platform_Network_GT2::SendToMachine( xMessage, m_iMachine );
}

void Mireo_MachineBuffers::Append( const Mireo_Message& xMessage )
{
    ( xMessage.m_bReliable ? m_xReliable : m_xUnreliable ).Append( xMessage );
}

void Mireo_MachineBuffers::Flush()
{
    m_xUnreliable.Flush();
    m_xReliable.Flush();
}
