/*
 * Packs messages into numbered datagrams and unpacks the peer's. Reliable messages stay queued
 * under consecutive ids until the peer acknowledges them, and are sent again when an answer is
 * overdue; unreliable ones leave the queue once written. Each datagram carries the acknowledgement
 * for the other direction in its header. Incoming reliable messages wait in a ring of slots until
 * the receiver takes them in order.
 */
#include "Network/Mireo_NetChannel.h"

#include "Core/Mireo_RecordCursor.h"

namespace
{
// These values travel in the top four bits of a tag, so both ends must agree on them.
enum NetChannel_Entry : uint16_t
{
    ENTRY_UNRELIABLE,
    ENTRY_RELIABLE,
    ENTRY_PING, // the sender's time
    ENTRY_PONG  // that time again
};

// Twelve bits hold lengths up to 4095, enough for MAX_MESSAGE_SIZE, and leave four of the tag's
// sixteen for the kind.
constexpr uint32_t NETCHANNEL_LENGTH_BITS = 12;
constexpr uint32_t NETCHANNEL_LENGTH_MASK = ( 1u << NETCHANNEL_LENGTH_BITS ) - 1;
constexpr uint32_t NETCHANNEL_HEADER_SIZE = 12;
constexpr uint32_t NETCHANNEL_TAG_SIZE = 2;
constexpr uint32_t NETCHANNEL_RELIABLE_TAG_SIZE = 4;
constexpr uint32_t NETCHANNEL_PACKING_LIMIT = 1380; // of entries: with all headers, less than any usual link carries in one piece
constexpr uint32_t NETCHANNEL_MAX_UNRELIABLE = 64 * 1024;

// Milliseconds.
constexpr uint32_t NETCHANNEL_KEEP_ALIVE = 1000; // keeps routers open, and repeats an acknowledgement that was lost
constexpr uint32_t NETCHANNEL_MIN_RESEND = 50;
constexpr uint32_t NETCHANNEL_MAX_RESEND = 1000;
constexpr uint32_t NETCHANNEL_RESEND_MARGIN = 20; // the peer answers in his next frame
constexpr uint32_t NETCHANNEL_STALLED = 2000;     // from this silence on he gets a probe now and then, not the whole queue
constexpr uint32_t NETCHANNEL_PROBE_INTERVAL = 250;
constexpr uint32_t NETCHANNEL_MAX_ROUND_TRIP = 60000;

// The longest reliable message must fit a datagram by itself: 12 + 4 + 2048 = 2064.
static_assert( Mireo_NetChannel::MAX_DATAGRAM_SIZE ==
               NETCHANNEL_HEADER_SIZE + NETCHANNEL_RELIABLE_TAG_SIZE + Mireo_NetChannel::MAX_MESSAGE_SIZE );

void WriteTag( Mireo_RecordCursor& xEntries, NetChannel_Entry eKind, size_t uLength )
{
    // A reliable message of 100 bytes gets the tag 1 << 12 | 100 = 4196.
    xEntries.Write( static_cast<uint16_t>( eKind << NETCHANNEL_LENGTH_BITS | uLength ) );
}

// An entry beyond the limit travels alone.
bool HasRoom( const Mireo_RecordCursor& xEntries, uint32_t uSize )
{
    return xEntries.GetPosition() == 0 || xEntries.GetPosition() + uSize <= NETCHANNEL_PACKING_LIMIT;
}
}

Mireo_NetChannel::Mireo_NetChannel( uint32_t uNow, uint32_t uRoundTrip )
    : m_uLastSent( uNow ), m_uRoundTrip( uRoundTrip ), m_uLastHeard( uNow )
{
}

bool Mireo_NetChannel::Send( std::span<const uint8_t> aucMessage, bool bReliable )
{
    // ReadDatagram gives up at an entry without bytes, so an empty message must not be queued.
    if ( aucMessage.empty() || aucMessage.size() > MAX_MESSAGE_SIZE )
        return false;

    if ( bReliable )
    {
        // The flag never goes back: after one lost reliable message no later one may follow, or
        // the stream would have a silent gap.
        m_bOverflowed |= m_aucReliable.size() + aucMessage.size() > MAX_UNACKNOWLEDGED;
        if ( m_bOverflowed )
            return false;
        m_axReliable.push_back( { static_cast<uint16_t>( aucMessage.size() ) } );
        m_aucReliable.insert( m_aucReliable.end(), aucMessage.begin(), aucMessage.end() );
        return true;
    }

    // Checked before the entry is added, so the queue may pass the limit by one entry.
    if ( m_aucUnreliable.size() > NETCHANNEL_MAX_UNRELIABLE )
        return false;
    Mireo_RecordCursor xQueue = Mireo_RecordCursor::Writer( m_aucUnreliable );
    WriteTag( xQueue, ENTRY_UNRELIABLE, aucMessage.size() );
    xQueue.WriteBytes( aucMessage );
    return true;
}

bool Mireo_NetChannel::WriteDatagram( Mireo_RecordCursor& xDatagram, uint32_t uNow )
{
    uint8_t aucEntries[MAX_DATAGRAM_SIZE - NETCHANNEL_HEADER_SIZE];
    Mireo_RecordCursor xEntries = Mireo_RecordCursor::Writer( aucEntries, sizeof( aucEntries ) );
    // The order sets the priority: unreliable messages get only the room that pings and reliable
    // ones leave.
    WritePings( xEntries, uNow );
    WriteReliable( xEntries, uNow );
    WriteUnreliable( xEntries );
    if ( xEntries.GetPosition() == 0 && !m_bAcknowledgementDue && uNow - m_uLastSent < NETCHANNEL_KEEP_ALIVE )
        return false;

    // Numbers start at 1, because the receiving side begins with 0 marked as seen.
    xDatagram.Write( ++m_usLastNumberSent );
    xDatagram.Write( m_usWantedID );
    xDatagram.Write<unsigned long long>( m_uHeld );
    xDatagram.WriteBytes( { aucEntries, xEntries.GetPosition() } );
    m_bAcknowledgementDue = false;
    m_uLastSent = uNow;
    return true;
}

void Mireo_NetChannel::WritePings( Mireo_RecordCursor& xEntries, uint32_t uNow )
{
    if ( std::exchange( m_bPingDue, false ) )
    {
        WriteTag( xEntries, ENTRY_PING, sizeof( uNow ) );
        xEntries.Write( uNow );
    }
    if ( const std::optional<uint32_t> xTime = std::exchange( m_xPongDue, std::nullopt ) )
    {
        WriteTag( xEntries, ENTRY_PONG, sizeof( *xTime ) );
        xEntries.Write( *xTime );
    }
}

void Mireo_NetChannel::WriteReliable( Mireo_RecordCursor& xEntries, uint32_t uNow )
{
    const bool bStalled = GetSilence( uNow ) > NETCHANNEL_STALLED;
    // A round trip of 100 gives 100 * 3 / 2 + 20 = 170; one of 10 gives 35, raised to 50.
    const uint32_t uResend =
        bStalled ? NETCHANNEL_PROBE_INTERVAL
                 : std::clamp( m_uRoundTrip * 3 / 2 + NETCHANNEL_RESEND_MARGIN, NETCHANNEL_MIN_RESEND, NETCHANNEL_MAX_RESEND );

    // The loop header moves pucData on, so it also steps over the bytes of messages skipped by
    // continue.
    const uint8_t* pucData = m_aucReliable.data();
    for ( size_t uIndex = 0; uIndex < std::min<size_t>( m_axReliable.size(), WINDOW );
          pucData += m_axReliable[uIndex++].m_usSize )
    {
        Outgoing& xMessage = m_axReliable[uIndex];
        if ( xMessage.m_bArrived )
            continue;

        if ( xMessage.m_ucSends == 0 || uNow - xMessage.m_uLastSent >= uResend )
        {
            // Stops instead of trying a smaller message further on, so the oldest get the room
            // first. What was written is no longer due, and the next datagram carries on from
            // here.
            if ( !HasRoom( xEntries, NETCHANNEL_RELIABLE_TAG_SIZE + xMessage.m_usSize ) )
                return;
            WriteTag( xEntries, ENTRY_RELIABLE, xMessage.m_usSize );
            xEntries.Write( static_cast<uint16_t>( m_usOldestID + uIndex ) );
            xEntries.WriteBytes( { pucData, xMessage.m_usSize } );
            xMessage.m_uLastSent = uNow;
            xMessage.m_ucSends = xMessage.m_ucSends == 0 ? 1 : 2;
        }
        // Only the first message that has not arrived serves as the probe, whether or not it was
        // due this time.
        if ( bStalled )
            return;
    }
}

void Mireo_NetChannel::WriteUnreliable( Mireo_RecordCursor& xEntries )
{
    Mireo_RecordCursor xQueue = Mireo_RecordCursor::Reader( m_aucUnreliable );
    while ( xQueue.GetBytesLeft() > 0 )
    {
        // Looks at the tag without consuming it, so an entry that finds no room stays whole in the
        // queue.
        const uint32_t uSize = NETCHANNEL_TAG_SIZE + ( xQueue.Peek<uint16_t>() & NETCHANNEL_LENGTH_MASK );
        if ( !HasRoom( xEntries, uSize ) )
            break;
        xEntries.WriteBytes( xQueue.ReadBytes( uSize ) );
    }
    m_aucUnreliable.erase( m_aucUnreliable.begin(), m_aucUnreliable.begin() + xQueue.GetPosition() );
}

void Mireo_NetChannel::ReadDatagram( Mireo_RecordCursor xDatagram, uint32_t uNow, Receiver& xReceiver )
{
    const auto usNumber = xDatagram.Read<uint16_t>();
    const auto usWanted = xDatagram.Read<uint16_t>();
    const auto uHeld = xDatagram.Read<unsigned long long>();
    // A short header or a repeated number is dropped before it can change any state, the time last
    // heard included.
    if ( xDatagram.HasFailed() || !TakeNumber( usNumber ) )
        return;
    m_uLastHeard = uNow;
    TakeAcknowledgement( usWanted, uHeld, uNow );

    while ( xDatagram.GetBytesLeft() > 0 )
    {
        const auto usTag = xDatagram.Read<uint16_t>();
        const uint32_t uKind = usTag >> NETCHANNEL_LENGTH_BITS;
        const uint16_t usID = uKind == ENTRY_RELIABLE ? xDatagram.Read<uint16_t>() : 0;
        const std::span<const uint8_t> aucBytes = xDatagram.ReadBytes( usTag & NETCHANNEL_LENGTH_MASK );
        if ( aucBytes.empty() || aucBytes.size() > MAX_MESSAGE_SIZE )
            return;

        const auto uTime = Mireo_RecordCursor::Reader( aucBytes ).Read<uint32_t>();
        switch ( uKind )
        {
        case ENTRY_UNRELIABLE: xReceiver.OnMessage( aucBytes, false ); break;
        case ENTRY_RELIABLE:
            // Storing comes first, since one arrival can close a gap and release several messages
            // behind it.
            Hold( usID, aucBytes );
            DeliverHeld( xReceiver );
            break;
        case ENTRY_PING: m_xPongDue = uTime; break;
        case ENTRY_PONG:
            // The pong brings back our own time. One later than uNow wraps to a huge difference
            // and is ignored.
            if ( uNow - uTime <= NETCHANNEL_MAX_ROUND_TRIP )
            {
                TakeRoundTrip( uNow - uTime );
                xReceiver.OnPing( uNow - uTime );
            }
            break;
        default: return;
        }
    }
}

// False for a copy, and for a datagram too old to tell.
bool Mireo_NetChannel::TakeNumber( uint16_t usNumber )
{
    constexpr int iREMEMBERED = std::numeric_limits<uint64_t>::digits;
    // The signed 16-bit difference survives the wrap: after 65535, number 1 is 2 ahead.
    const int iAhead = static_cast<int16_t>( usNumber - m_usNewestNumber );
    if ( iAhead > 0 )
    {
        // A shift by 64 or more is undefined, so after such a jump the record starts afresh with
        // just the new number.
        m_uNumbersSeen = ( iAhead < iREMEMBERED ? m_uNumbersSeen << iAhead : 0 ) | 1;
        m_usNewestNumber = usNumber;
        return true;
    }
    if ( -iAhead >= iREMEMBERED || ( m_uNumbersSeen >> -iAhead & 1 ) )
        return false;
    m_uNumbersSeen |= uint64_t{ 1 } << -iAhead;
    return true;
}

void Mireo_NetChannel::TakeAcknowledgement( uint16_t usWanted, uint64_t uHeld, uint32_t uNow )
{
    const size_t uUnderWay = std::min<size_t>( m_axReliable.size(), WINDOW );
    // With 10 the oldest id, a wanted 13 means 3 delivered. A stale 9 wraps to 65535 and fails the
    // test below.
    const size_t uDelivered = static_cast<uint16_t>( usWanted - m_usOldestID );
    if ( uDelivered > uUnderWay ) // overtaken by a newer one
        return;

    size_t uDeliveredBytes = 0;
    for ( size_t uIndex = 0; uIndex < uUnderWay; ++uIndex )
    {
        Outgoing& xMessage = m_axReliable[uIndex];
        // Ids before the wanted one are delivered; from there on the bits decide. With oldest 10,
        // wanted 12 and only bit 1 set, 10 and 11 are delivered, 12 is missing and 13 is held.
        if ( uIndex < uDelivered )
            uDeliveredBytes += xMessage.m_usSize;
        else if ( !( uHeld >> ( uIndex - uDelivered ) & 1 ) )
            continue;

        if ( !xMessage.m_bArrived && xMessage.m_ucSends == 1 ) // of two sends nobody knows which arrived
            TakeRoundTrip( uNow - xMessage.m_uLastSent );
        xMessage.m_bArrived = true;
    }
    // Held messages stay queued, because an id is m_usOldestID plus the index. Both queues must
    // lose the same messages, or the sizes no longer match the bytes.
    m_axReliable.erase( m_axReliable.begin(), m_axReliable.begin() + uDelivered );
    m_aucReliable.erase( m_aucReliable.begin(), m_aucReliable.begin() + uDeliveredBytes );
    m_usOldestID = usWanted;
}

// One answer that lay waiting through the peer's level load must not slow the resends for long.
void Mireo_NetChannel::TakeRoundTrip( uint32_t uMilliseconds )
{
    // One sample counts for an eighth: from 100, an answer after 5000 is cut to 1000 and gives
    // (700 + 1000) / 8 = 212.
    m_uRoundTrip = ( m_uRoundTrip * 7 + std::min( uMilliseconds, NETCHANNEL_MAX_RESEND ) ) / 8;
}

void Mireo_NetChannel::Hold( uint16_t usID, std::span<const uint8_t> aucMessage )
{
    m_bAcknowledgementDue = true; // for a copy too: it came because the first acknowledgement did not
    // An id already delivered wraps to a large distance and falls outside the window, so it is
    // acknowledged again but not stored.
    const uint16_t usAhead = usID - m_usWantedID;
    if ( usAhead >= WINDOW || ( m_uHeld >> usAhead & 1 ) )
        return;

    m_uHeld |= uint64_t{ 1 } << usAhead;
    // 64 divides 65536, so the ids of one window have slots of their own even where ids wrap.
    Held& xHeld = m_axHeld[usID % WINDOW];
    xHeld.m_usSize = static_cast<uint16_t>( aucMessage.size() );
    std::ranges::copy( aucMessage, xHeld.m_aucData );
}

void Mireo_NetChannel::DeliverHeld( Receiver& xReceiver )
{
    // Bit 0 stands for the wanted id, so this stops at the first gap. A refused message keeps its
    // bit and slot and is offered again by the next call.
    while ( m_uHeld & 1 )
    {
        const Held& xHeld = m_axHeld[m_usWantedID % WINDOW];
        if ( !xReceiver.OnMessage( { xHeld.m_aucData, xHeld.m_usSize }, true ) )
            return;
        // The shift and the new wanted id belong together, as the bits count from that id.
        m_uHeld >>= 1;
        ++m_usWantedID;
        m_bAcknowledgementDue = true;
    }
}
