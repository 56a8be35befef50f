/*
 * Runs connections to many peers over one UDP socket. A client sends Hello, gets a token in a
 * Challenge and returns it in Connect; the host stores nothing about a stranger until that token
 * proves right. Then the listener must call Accept or Reject before OnConnectAttempt returns.
 * Think does the work: it receives, updates each peer and removes the dead. Until then a dead peer
 * keeps its place, since callbacks can end peers while loops still run over them. Calls nest under
 * the same lock, so the mutex must be one that its own thread can take again.
 */
#include "Network/Mireo_NetSocket.h"

#include "Core/Mireo_RecordCursor.h"
#include "Network/Mireo_NetChannel.h"

// The values travel as the second byte of each datagram, so both sides must agree on them.
enum class Mireo_NetSocket::Kind : uint8_t
{
    Hello = 'H',     // the token is a greeting of the client's choice; as long as the challenge
    Challenge = 'Q', // that greeting, then the connection's token
    Connect = 'C',
    Accepted = 'A',
    Rejected = 'R',
    Data = 'D', // a datagram of the channel; counts as Accepted too
    Closed = 'X'
};

namespace
{
constexpr uint8_t NETSOCKET_MARK = 'V';
constexpr uint32_t NETSOCKET_HEADER_SIZE = 6;
constexpr uint32_t NETSOCKET_MAX_DATAGRAM = NETSOCKET_HEADER_SIZE + Mireo_NetChannel::MAX_DATAGRAM_SIZE;
// Twenty bytes of IPv4 header and eight of UDP. They count in the traffic figures, not in buffer
// sizes.
constexpr uint32_t NETSOCKET_IP_AND_UDP_SIZE = 28;
constexpr int NETSOCKET_DATAGRAMS_PER_THINK = 1024; // a flood can't hold the frame
constexpr int NETSOCKET_CLOSED_COPIES = 3;
constexpr int NETSOCKET_TRIES_WITH_TOKEN = 8; // then he greets anew, for it may no longer count

// The lowest bits of a token say when it was made. It counts until they come round again: for 16 seconds.
constexpr uint32_t NETSOCKET_TICK_MS = 64;
// 256 ticks of 64 ms make 16384 ms.
constexpr uint32_t NETSOCKET_TICK_MASK = 0xFF;

// Milliseconds.
constexpr uint32_t NETSOCKET_HANDSHAKE_INTERVAL = 250;
constexpr uint32_t NETSOCKET_CONNECT_PATIENCE = 15000;   // less than the game's own, so that the player learns the reason
constexpr uint32_t NETSOCKET_SILENCE_PATIENCE = 60000;   // a level load may be long
constexpr uint32_t NETSOCKET_FIRST_WORD_PATIENCE = 5000; // of one who was let in: his socket answers by itself
constexpr uint32_t NETSOCKET_LINGER = 2000;
constexpr uint32_t NETSOCKET_SHORT_LINGER = 200; // of one who leaves himself, and waits
constexpr uint32_t NETSOCKET_GOODBYE_INTERVAL = 50;
constexpr uint32_t NETSOCKET_GOODBYE_PATIENCE = 500;
constexpr uint32_t NETSOCKET_MAX_STEP = 1000; // the time for which we did not listen is not held against the peers

static_assert( Mireo_NetSocket::MAX_MESSAGE_SIZE == Mireo_NetChannel::MAX_MESSAGE_SIZE );

// A client goes from Greeting through Connecting to Open. On the host a peer is in Greeting only
// while the listener decides, and Accept opens it directly. Closing still sends what the channel
// holds; Leaving sends nothing but Closed.
enum class NetSocket_State
{
    Greeting,
    Connecting,
    Open,
    Closing,
    Leaving, // until he confirms it
    Dead     // removed at the end of Think
};

// Not 0, because ReadDatagram drops whatever carries a token of 0.
uint32_t MakeGreeting()
{
    return std::max( Mireo_UdpSocket::GetUnguessableNumber(), 1u );
}

// SipHash-2-4 of two words: nobody can compute it who doesn't know the secret, whatever else he has seen of it.
uint64_t NetSocket_Sign( const std::array<uint64_t, 2>& auSecret, const std::array<uint64_t, 2>& auWords )
{
    uint64_t uA = auSecret[0] ^ 0x736F6D6570736575, uB = auSecret[1] ^ 0x646F72616E646F6D;
    uint64_t uC = auSecret[0] ^ 0x6C7967656E657261, uD = auSecret[1] ^ 0x7465646279746573;
    const auto fnMix = [&]( int iRounds ) {
        for ( ; iRounds > 0; --iRounds )
        {
            uA += uB, uB = std::rotl( uB, 13 ) ^ uA, uA = std::rotl( uA, 32 );
            uC += uD, uD = std::rotl( uD, 16 ) ^ uC;
            uA += uD, uD = std::rotl( uD, 21 ) ^ uA;
            uC += uB, uB = std::rotl( uB, 17 ) ^ uC, uC = std::rotl( uC, 32 );
        }
    };
    // SipHash ends with a block that has the message length in its top byte, here 16, above the
    // bytes left over, of which there are none.
    constexpr uint64_t LENGTH = uint64_t{ sizeof( auWords ) } << 56;
    for ( const uint64_t uWord : { auWords[0], auWords[1], LENGTH } )
    {
        uD ^= uWord;
        fnMix( 2 );
        uA ^= uWord;
    }
    // The closing step of SipHash: this constant, then four rounds instead of two.
    uC ^= 0xFF;
    fnMix( 4 );
    return uA ^ uB ^ uC ^ uD;
}

template <class Kind>
Mireo_RecordCursor BeginDatagram( uint8_t ( &aucBuffer )[NETSOCKET_MAX_DATAGRAM], Kind eKind, uint32_t uToken )
{
    // Mark, kind and token take the six bytes of NETSOCKET_HEADER_SIZE. The cursor writes into the
    // caller's buffer, and its position after the body is the length to send.
    Mireo_RecordCursor xDatagram = Mireo_RecordCursor::Writer( aucBuffer, sizeof( aucBuffer ) );
    xDatagram.Write( NETSOCKET_MARK );
    xDatagram.Field( eKind, uToken );
    return xDatagram;
}
}

// One connection's state, and also the receiver through which its channel hands over messages and
// pings. It passes them to the listener only while the connection is open.
struct Mireo_NetSocket::Peer final : Mireo_NetChannel::Receiver
{
    Peer( Listener& xListener, Connection uConnection, Mireo_NetAddress xAddress, uint32_t uToken )
        : m_xListener( xListener ), m_uConnection( uConnection ), m_xAddress( xAddress ), m_uToken( uToken )
    {
    }

    bool IsOpen() const { return m_eState == NetSocket_State::Open; }
    bool IsJoining() const { return m_eState == NetSocket_State::Greeting || m_eState == NetSocket_State::Connecting; }
    bool IsDead() const { return m_eState == NetSocket_State::Dead; }

    void Open( uint32_t uNow, uint32_t uRoundTrip )
    {
        m_eState = NetSocket_State::Open;
        m_xChannel.emplace( uNow, uRoundTrip );
    }

    bool OnMessage( Bytes aucMessage, bool bReliable ) override
    {
        // Once it is no longer open, a message is reported as taken without reaching the listener.
        return !IsOpen() || m_xListener.OnReceived( m_uConnection, aucMessage, bReliable );
    }

    void OnPing( uint32_t uMilliseconds ) override
    {
        if ( IsOpen() )
            m_xListener.OnPing( m_uConnection, uMilliseconds );
    }

    Listener& m_xListener;
    const Connection m_uConnection;
    const Mireo_NetAddress m_xAddress;
    // On the client first his own greeting, then the token from the challenge. A datagram counts
    // as the peer's only if it carries this.
    uint32_t m_uToken;
    NetSocket_State m_eState = NetSocket_State::Greeting;
    uint32_t m_uSince = 0; // the start of joining, closing or leaving
    uint32_t m_uLinger = NETSOCKET_LINGER;
    // While leaving, the time of the last Closed instead.
    uint32_t m_uLastHandshake = 0;
    int m_iTries = 0;          // with this token
    bool m_bMustSpeak = false; // he was let in, and hasn't sent anything since
    std::vector<uint8_t> m_aucRecord;
    std::optional<Mireo_NetChannel> m_xChannel; // from Open on
};

Mireo_NetSocket::Mireo_NetSocket( Listener& xListener ) : m_xListener( xListener )
{
    // Drawn anew for each socket, so tokens from an earlier run don't pass.
    for ( uint64_t& uSecret : m_auSecret )
        uSecret = uint64_t{ Mireo_UdpSocket::GetUnguessableNumber() } << 32 | Mireo_UdpSocket::GetUnguessableNumber();
}

Mireo_NetSocket::~Mireo_NetSocket()
{
    Shutdown();
}

void Mireo_NetSocket::Shutdown()
{
    const std::lock_guard xLock( m_xMutex );
    for ( const std::unique_ptr<Peer>& pxPeer : m_apxPeers )
    {
        if ( pxPeer->IsDead() )
            continue;
        // What the channel can still send goes out before Closed, on which the other side drops
        // the connection.
        if ( pxPeer->m_xChannel )
            Transmit( *pxPeer );
        SayClosed( *pxPeer );
        // Only marked, not erased: a callback may have led here while Think is walking the list.
        // The listener gets no OnClosed for these.
        pxPeer->m_eState = NetSocket_State::Dead;
    }
    m_xUdp.Close();
}

bool Mireo_NetSocket::Accept( Connection uConnection )
{
    // Finds somebody only during OnConnectAttempt, and only until the first decision. A later or
    // second call changes nothing.
    Peer* const pxPeer = FindUndecided( uConnection );
    if ( !pxPeer )
        return false;
    pxPeer->Open( m_uNow, m_uAttemptLatency );
    // He has shown his address but not that Accepted reached him, so the shorter patience holds
    // until his first datagram.
    pxPeer->m_bMustSpeak = true;
    // If this is lost, his next Connect carries the same token, and AnswerConnect sends it again.
    SendControl( pxPeer->m_xAddress, Kind::Accepted, pxPeer->m_uToken );
    return true;
}

void Mireo_NetSocket::Reject( Connection uConnection, Bytes aucReply )
{
    Peer* const pxPeer = FindUndecided( uConnection );
    if ( !pxPeer )
        return;
    // From here on FindUndecided no longer finds him, so a second answer has no effect.
    pxPeer->m_eState = NetSocket_State::Dead;
    SendControl( pxPeer->m_xAddress, Kind::Rejected, pxPeer->m_uToken,
                 aucReply.first( std::min<size_t>( aucReply.size(), MAX_REPLY_SIZE ) ) );
}

GT2Result Mireo_NetSocket::Connect( Mireo_NetAddress xTo, Bytes aucRecord, Connection& uConnection )
{
    const std::lock_guard xLock( m_xMutex );
    // Set first, so that every early return below leaves the caller with no connection.
    uConnection = NO_CONNECTION;
    if ( !m_xUdp.IsOpen() )
        return GT2NetworkError;
    if ( xTo.m_uIP == Mireo_NetAddress::ANY || xTo.m_usPort == 0 )
        return GT2AddressError;
    if ( aucRecord.size() > MAX_MESSAGE_SIZE )
        return GT2OutOfMemory;
    if ( Peer* const pxOld = FindPeer( xTo ) )
    {
        // One living peer for each address, since datagrams are matched by their sender. A
        // connection that is still closing or leaving is cut short to make room.
        if ( pxOld->IsOpen() || pxOld->IsJoining() )
            return GT2DuplicateAddress;
        EndPeer( *pxOld, GT2LocalClose );
    }

    Peer& xPeer = AddPeer( xTo, MakeGreeting() );
    // Kept as a copy, because Connect is repeated until an answer comes.
    xPeer.m_aucRecord.assign( aucRecord.begin(), aucRecord.end() );
    SendHandshake( xPeer );
    uConnection = xPeer.m_uConnection;
    return GT2Success;
}

bool Mireo_NetSocket::Send( Connection uConnection, Bytes aucMessage, bool bReliable )
{
    const std::lock_guard xLock( m_xMutex );
    Peer* const pxPeer = FindPeer( uConnection );
    return pxPeer && pxPeer->IsOpen() && pxPeer->m_xChannel->Send( aucMessage, bReliable );
}

void Mireo_NetSocket::Ping( Connection uConnection )
{
    const std::lock_guard xLock( m_xMutex );
    Peer* const pxPeer = FindPeer( uConnection );
    if ( pxPeer && pxPeer->IsOpen() )
        pxPeer->m_xChannel->Ping();
}

void Mireo_NetSocket::Close( Connection uConnection )
{
    const std::lock_guard xLock( m_xMutex );
    Peer* const pxPeer = FindPeer( uConnection );
    if ( pxPeer && pxPeer->IsOpen() )
    {
        // The channel goes on sending until it is drained or the linger time is over. The
        // listener, who asked for this himself, gets no OnClosed.
        pxPeer->m_eState = NetSocket_State::Closing;
        pxPeer->m_uSince = m_uNow;
    }
    else if ( pxPeer && pxPeer->IsJoining() )
    {
        // There is no channel to drain yet, so it ends at once, and OnConnected isn't called.
        EndPeer( *pxPeer, GT2LocalClose );
    }
}

bool Mireo_NetSocket::CloseAll()
{
    const std::lock_guard xLock( m_xMutex );
    m_bListening = false;
    for ( const std::unique_ptr<Peer>& pxPeer : m_apxPeers )
    {
        Close( pxPeer->m_uConnection );
        // Set for those already closing too, whose longer linger is shortened by it.
        pxPeer->m_uLinger = NETSOCKET_SHORT_LINGER;
    }
    // Meant to be called again, with Think in between, until it is true. Repeating it doesn't
    // restart the linger time, because Close leaves a closing peer alone.
    return std::ranges::all_of( m_apxPeers, []( const std::unique_ptr<Peer>& pxPeer ) { return pxPeer->IsDead(); } );
}

void Mireo_NetSocket::Think( uint32_t uMilliseconds )
{
    const std::lock_guard xLock( m_xMutex );
    // The lock doesn't stop a listener who calls Think from a callback on the same thread. This
    // does, and so keeps an inner call from erasing peers under the outer loop.
    if ( m_bThinking || !m_xUdp.IsOpen() )
        return;
    m_bThinking = true;
    // The unsigned difference stays right when the clock wraps. Calls at 5000 and 9000 move m_uNow
    // by 1000, not by 4000.
    m_uNow += std::min( uMilliseconds - std::exchange( m_uLastClock, uMilliseconds ), NETSOCKET_MAX_STEP );

    // Before the peers are updated, so that silence is judged after everything that was waiting
    // has been read.
    ReceiveDatagrams();
    // By index, since a new peer may move the vector's storage. The peers themselves stay where
    // they are behind their pointers.
    for ( size_t uPeer = 0; uPeer < m_apxPeers.size(); ++uPeer ) // the listener may add some
        UpdatePeer( *m_apxPeers[uPeer] );
    std::erase_if( m_apxPeers, []( const std::unique_ptr<Peer>& pxPeer ) { return pxPeer->IsDead(); } );
    m_bThinking = false;

    if ( m_xUdp.GetError() != 0 )
    {
        Shutdown();
        m_xListener.OnSocketError( m_xUdp.GetError() );
    }
}

Mireo_NetSocket::Traffic Mireo_NetSocket::TakeTraffic()
{
    // Each call gives the bytes since the one before, for it sets the counts back.
    return std::exchange( m_xTraffic, {} );
}

Mireo_NetSocket::Peer* Mireo_NetSocket::FindPeer( Connection uConnection ) const
{
    // May return a dead peer that hasn't been erased yet, so callers must look at the state.
    const auto xFound = std::ranges::find( m_apxPeers, uConnection, &Peer::m_uConnection );
    return xFound != m_apxPeers.end() ? xFound->get() : nullptr;
}

Mireo_NetSocket::Peer* Mireo_NetSocket::FindPeer( Mireo_NetAddress xAddress ) const
{
    // Skips the dead, so their address is free for a new connection within the same Think.
    const auto xFound = std::ranges::find_if(
        m_apxPeers, [&]( const std::unique_ptr<Peer>& pxPeer ) { return pxPeer->m_xAddress == xAddress && !pxPeer->IsDead(); } );
    return xFound != m_apxPeers.end() ? xFound->get() : nullptr;
}

// The one whom the listener is being asked about, until he has answered.
Mireo_NetSocket::Peer* Mireo_NetSocket::FindUndecided( Connection uConnection ) const
{
    Peer* const pxPeer = FindPeer( uConnection );
    return uConnection == m_uAttempt && pxPeer && pxPeer->IsJoining() ? pxPeer : nullptr;
}

Mireo_NetSocket::Peer& Mireo_NetSocket::AddPeer( Mireo_NetAddress xAddress, uint32_t uToken )
{
    // Each peer gets a new number, even at an old address. MakeToken relies on that to tell the
    // connections apart.
    Peer& xPeer = *m_apxPeers.emplace_back( std::make_unique<Peer>( m_xListener, ++m_uLastConnection, xAddress, uToken ) );
    xPeer.m_uSince = m_uNow;
    return xPeer;
}

void Mireo_NetSocket::EndPeer( Peer& xPeer, GT2CloseReason eReason )
{
    // With GT2RemoteClose he has said it himself or was replaced, and needs no word from us.
    if ( eReason != GT2RemoteClose )
        SayClosed( xPeer );
    // Dead before the callback, so a listener who calls Close from it finds nothing left to end,
    // and OnClosed comes once. A peer that wasn't open ends without it.
    if ( std::exchange( xPeer.m_eState, NetSocket_State::Dead ) == NetSocket_State::Open )
        m_xListener.OnClosed( xPeer.m_uConnection, eReason );
}

void Mireo_NetSocket::FinishConnect( Peer& xPeer, GT2Result eResult, Bytes aucReply )
{
    if ( eResult == GT2Success )
        xPeer.Open( m_uNow, m_uNow - xPeer.m_uLastHandshake );
    else
        xPeer.m_eState = NetSocket_State::Dead;
    // After the state has changed, so the listener can already send from within this call.
    m_xListener.OnConnected( xPeer.m_uConnection, eResult, aucReply );
}

void Mireo_NetSocket::ReceiveDatagrams()
{
    uint8_t aucBuffer[NETSOCKET_MAX_DATAGRAM];
    for ( int iCount = 0; iCount < NETSOCKET_DATAGRAMS_PER_THINK; ++iCount )
    {
        Mireo_NetAddress xFrom;
        const std::optional<Bytes> xDatagram = m_xUdp.Receive( aucBuffer, xFrom );
        if ( !xDatagram )
            return;
        // The listener sees each datagram first; when he returns true it is his and goes no
        // further. So other protocols can share the socket.
        if ( !m_xListener.OnRawDatagram( xFrom, *xDatagram ) )
            ReadDatagram( xFrom, *xDatagram );
    }
}

void Mireo_NetSocket::ReadDatagram( Mireo_NetAddress xFrom, Bytes aucDatagram )
{
    Mireo_RecordCursor xBody = Mireo_RecordCursor::Reader( aucDatagram );
    const auto ucMark = xBody.Read<uint8_t>();
    const auto eKind = xBody.Read<Kind>();
    const auto uToken = xBody.Read<uint32_t>();
    if ( ucMark != NETSOCKET_MARK || uToken == 0 )
        return;

    // Only the sender's address is matched here. The token is compared further down, after Hello
    // and Connect, which may rightly come with a token that no peer has.
    Peer* const pxPeer = FindPeer( xFrom );
    if ( eKind == Kind::Hello )
    {
        // Header and padding make Hello ten bytes, as many as the Challenge. A shorter one gets no
        // answer, so a false sender address can't draw more bytes than were sent.
        if ( xBody.GetBytesLeft() >= sizeof( uToken ) )
            AnswerHello( xFrom, uToken );
    }
    else if ( eKind == Kind::Connect )
    {
        AnswerConnect( xFrom, uToken, xBody.ReadBytes( xBody.GetBytesLeft() ) );
    }
    else if ( pxPeer && pxPeer->m_uToken == uToken )
    {
        m_xTraffic.m_uReceived += aucDatagram.size() + NETSOCKET_IP_AND_UDP_SIZE;
        ReadFromPeer( *pxPeer, eKind, xBody );
    }
    else if ( eKind == Kind::Data )
    {
        // Data alone is answered so. If Closed were too, two sides that don't know each other
        // would send it back and forth without end.
        SendControl( xFrom, Kind::Closed, uToken ); // a host that was started anew frees its old clients at once
    }
}

void Mireo_NetSocket::ReadFromPeer( Peer& xPeer, Kind eKind, Mireo_RecordCursor& xBody )
{
    // The caller has already compared the echoed greeting, so a Challenge for another Hello
    // doesn't get here.
    if ( xPeer.m_eState == NetSocket_State::Greeting && eKind == Kind::Challenge && xBody.Peek<uint32_t>() != 0 )
    {
        // From now on the greeting no longer matches, and further copies of the Challenge are
        // dropped.
        xPeer.m_uToken = xBody.Read<uint32_t>();
        xPeer.m_eState = NetSocket_State::Connecting;
        SendHandshake( xPeer );
    }
    else if ( xPeer.m_eState == NetSocket_State::Connecting )
    {
        // Data shows that the host has let us in even if Accepted was lost. FinishConnect opens
        // the channel, and the same datagram is then read below.
        if ( eKind == Kind::Accepted || eKind == Kind::Data )
            FinishConnect( xPeer, GT2Success );
        else if ( eKind == Kind::Rejected )
            FinishConnect( xPeer, GT2Rejected, xBody.ReadBytes( xBody.GetBytesLeft() ) );
        else if ( eKind == Kind::Closed )
            FinishConnect( xPeer, GT2NegotiationError );
    }

    // FinishConnect may have failed, or the listener may have ended the peer from its callback.
    if ( !xPeer.m_xChannel || xPeer.IsDead() )
        return;
    xPeer.m_bMustSpeak = false;
    if ( eKind == Kind::Data )
        xPeer.m_xChannel->ReadDatagram( xBody, m_uNow, xPeer );
    else if ( eKind == Kind::Closed )
    {
        // While leaving, our own Closed has already gone out, and his was the answer to wait for.
        if ( xPeer.m_eState != NetSocket_State::Leaving )
            SayClosed( xPeer ); // he waits for it
        EndPeer( xPeer, GT2RemoteClose );
    }
}

void Mireo_NetSocket::AnswerHello( Mireo_NetAddress xFrom, uint32_t uGreeting )
{
    // Nothing is stored for the sender, however many greetings come. The token itself carries its
    // time and its proof.
    if ( m_bListening )
        SendControl( xFrom, Kind::Challenge, uGreeting,
                     std::bit_cast<std::array<uint8_t, 4>>( MakeToken( xFrom, m_uNow / NETSOCKET_TICK_MS ) ) );
}

// With a connection from there it is another token than without. So one who was started anew takes the place of his old self,
// and an old datagram of a former self changes nothing.
uint32_t Mireo_NetSocket::MakeToken( Mireo_NetAddress xFor, uint32_t uTick ) const
{
    const Peer* const pxPeer = FindPeer( xFor );
    // Address, port, connection number and the full tick are all signed, so a token is worth
    // nothing to another address or in a later round of ticks.
    const uint64_t uSignature = NetSocket_Sign( m_auSecret, { uint64_t{ xFor.m_uIP } << 16 | xFor.m_usPort,
                                                              uint64_t{ pxPeer ? pxPeer->m_uConnection : 0 } << 32 | uTick } );
    // 24 bits of signature above 8 bits of time: tick 0x1234 leaves 0x34 in the lowest byte.
    return ( static_cast<uint32_t>( uSignature ) & ~NETSOCKET_TICK_MASK ) | ( uTick & NETSOCKET_TICK_MASK );
}

std::optional<uint32_t> Mireo_NetSocket::GetTokenAge( Mireo_NetAddress xFrom, uint32_t uToken ) const
{
    const uint32_t uNow = m_uNow / NETSOCKET_TICK_MS;
    // At tick 0x105 a token ending in 0xFE is (0x05 - 0xFE) & 0xFF = 7 ticks old, which is 448 ms.
    const uint32_t uTicks = ( uNow - uToken ) & NETSOCKET_TICK_MASK;
    // Signs again for the tick found. A token older than 256 ticks leads to a later tick than its
    // own, and the signatures differ.
    return MakeToken( xFrom, uNow - uTicks ) == uToken ? std::optional( uTicks * NETSOCKET_TICK_MS ) : std::nullopt;
}

// One whose answer was lost gets another. Who was refused, and has not heard of it, is judged again.
void Mireo_NetSocket::AnswerConnect( Mireo_NetAddress xFrom, uint32_t uToken, Bytes aucRecord )
{
    const Peer* const pxPeer = FindPeer( xFrom );
    // This token has been accepted already, so the listener isn't asked twice about one attempt.
    if ( pxPeer && pxPeer->m_uToken == uToken )
        return SendControl( xFrom, Kind::Accepted, uToken );

    const std::optional<uint32_t> uAge = m_bListening ? GetTokenAge( xFrom, uToken ) : std::nullopt;
    if ( !uAge )
        return;
    // The time since the Challenge was made serves as the round trip, in steps of 64 ms. Accept
    // hands it to the new channel.
    m_uAttemptLatency = *uAge;
    Admit( xFrom, uToken, aucRecord );
}

void Mireo_NetSocket::Admit( Mireo_NetAddress xFrom, uint32_t uToken, Bytes aucRecord )
{
    // He has proved that the address is his, so whoever had it before is gone: a client that crashed and was started again.
    if ( Peer* const pxOld = FindPeer( xFrom ) )
    {
        // We were connecting to him while he connected to us. His attempt goes on, and ours ends
        // with this result.
        if ( pxOld->IsJoining() )
            FinishConnect( *pxOld, GT2DuplicateAddress );
        else
            EndPeer( *pxOld, GT2RemoteClose );
    }
    // The callbacks above may have shut the socket down.
    if ( !m_xUdp.IsOpen() )
        return;

    // Set only for the length of the callback, which is what limits Accept and Reject to it.
    const Connection uConnection = m_uAttempt = AddPeer( xFrom, uToken ).m_uConnection;
    m_xListener.OnConnectAttempt( uConnection, xFrom, m_uAttemptLatency, aucRecord );
    Reject( uConnection, {} ); // nothing happens if he has answered
    m_uAttempt = NO_CONNECTION;
}

void Mireo_NetSocket::UpdatePeer( Peer& xPeer )
{
    if ( xPeer.IsJoining() )
    {
        // Counted from the first Hello, over all tokens. A peer that is joining has no channel, so
        // this branch must return before the code below.
        if ( m_uNow - xPeer.m_uSince >= NETSOCKET_CONNECT_PATIENCE )
            FinishConnect( xPeer, GT2TimedOut );
        else if ( m_uNow - xPeer.m_uLastHandshake >= NETSOCKET_HANDSHAKE_INTERVAL )
            TryAgain( xPeer );
        return;
    }
    if ( xPeer.m_eState == NetSocket_State::Leaving )
        return SayGoodbye( xPeer );

    if ( xPeer.IsOpen() )
        xPeer.m_xChannel->DeliverHeld( xPeer );
    // The listener may have ended the peer, or the whole socket, while he was given messages.
    if ( xPeer.IsDead() )
        return;

    // Open and closing peers get here, and both have a channel.
    Transmit( xPeer );
    if ( xPeer.m_xChannel->HasOverflowed() )
        EndPeer( xPeer, GT2NotEnoughMemory );
    else if ( xPeer.m_xChannel->GetSilence( m_uNow ) >=
              ( xPeer.m_bMustSpeak ? NETSOCKET_FIRST_WORD_PATIENCE : NETSOCKET_SILENCE_PATIENCE ) )
        EndPeer( xPeer, GT2CommunicationError );
    else if ( !xPeer.IsOpen() && ( xPeer.m_xChannel->IsDrained() || m_uNow - xPeer.m_uSince >= xPeer.m_uLinger ) )
    {
        xPeer.m_eState = NetSocket_State::Leaving;
        // Starts the time anew for the goodbye. SayGoodbye then sees a wait of 0 and sends the
        // first one at once.
        xPeer.m_uSince = m_uNow;
        SayGoodbye( xPeer );
    }
}

// Until he says the same: a bad line loses several datagrams in a row.
void Mireo_NetSocket::SayGoodbye( Peer& xPeer )
{
    const uint32_t uWaited = m_uNow - xPeer.m_uSince;
    if ( uWaited >= NETSOCKET_GOODBYE_PATIENCE )
        xPeer.m_eState = NetSocket_State::Dead;
    else if ( uWaited == 0 || m_uNow - xPeer.m_uLastHandshake >= NETSOCKET_GOODBYE_INTERVAL )
    {
        SayClosed( xPeer );
        xPeer.m_uLastHandshake = m_uNow;
    }
}

void Mireo_NetSocket::TryAgain( Peer& xPeer )
{
    // One Connect went out on the Challenge, and seven more come from here. The eighth turn, about
    // 2 seconds in, begins again with a Hello, and the total patience runs on.
    if ( xPeer.m_eState == NetSocket_State::Connecting && ++xPeer.m_iTries == NETSOCKET_TRIES_WITH_TOKEN )
    {
        xPeer.m_eState = NetSocket_State::Greeting;
        xPeer.m_uToken = MakeGreeting();
        xPeer.m_iTries = 0;
    }
    SendHandshake( xPeer );
}

void Mireo_NetSocket::SendHandshake( Peer& xPeer )
{
    // The zeros are the padding that the host demands before it answers.
    if ( xPeer.m_eState == NetSocket_State::Greeting )
        SendControl( xPeer.m_xAddress, Kind::Hello, xPeer.m_uToken, std::array<uint8_t, sizeof( xPeer.m_uToken )>{} );
    else
        SendControl( xPeer.m_xAddress, Kind::Connect, xPeer.m_uToken, xPeer.m_aucRecord );
    // Times the next try, and FinishConnect measures the round trip from it.
    xPeer.m_uLastHandshake = m_uNow;
}

void Mireo_NetSocket::Transmit( Peer& xPeer )
{
    uint8_t aucBuffer[NETSOCKET_MAX_DATAGRAM];
    for ( ;; )
    {
        Mireo_RecordCursor xDatagram = BeginDatagram( aucBuffer, Kind::Data, xPeer.m_uToken );
        // Asks the channel for datagram after datagram until it has nothing more to send now.
        if ( !xPeer.m_xChannel->WriteDatagram( xDatagram, m_uNow ) )
            return;
        m_xUdp.Send( xPeer.m_xAddress, { aucBuffer, xDatagram.GetPosition() } );
        // Only channel data is counted as sent; control datagrams don't pass through here.
        m_xTraffic.m_uSent += xDatagram.GetPosition() + NETSOCKET_IP_AND_UDP_SIZE;
    }
}

void Mireo_NetSocket::SendControl( Mireo_NetAddress xTo, Kind eKind, uint32_t uToken, Bytes aucBody )
{
    uint8_t aucBuffer[NETSOCKET_MAX_DATAGRAM];
    Mireo_RecordCursor xDatagram = BeginDatagram( aucBuffer, eKind, uToken );
    xDatagram.WriteBytes( aucBody );
    m_xUdp.Send( xTo, { aucBuffer, xDatagram.GetPosition() } );
}

void Mireo_NetSocket::SayClosed( const Peer& xPeer )
{
    // Nothing repeats these after a Shutdown, so several copies go out together in case some are
    // lost.
    for ( int iCopy = 0; iCopy < NETSOCKET_CLOSED_COPIES; ++iCopy )
        SendControl( xPeer.m_xAddress, Kind::Closed, xPeer.m_uToken );
}
