#include "Network/Mireo_NetSocket.h"

#include "Core/Mireo_RecordCursor.h"
#include "Network/Mireo_NetChannel.h"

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
constexpr uint32_t NETSOCKET_IP_AND_UDP_SIZE = 28;
constexpr int NETSOCKET_DATAGRAMS_PER_THINK = 1024; // a flood can't hold the frame
constexpr int NETSOCKET_CLOSED_COPIES = 3;

// Milliseconds.
constexpr uint32_t NETSOCKET_HANDSHAKE_INTERVAL = 250;
constexpr uint32_t NETSOCKET_CONNECT_PATIENCE = 15000; // less than the game's own, so that the player learns the reason
constexpr uint32_t NETSOCKET_SILENCE_PATIENCE = 60000; // a level load may be long
constexpr uint32_t NETSOCKET_LINGER = 2000;
constexpr uint32_t NETSOCKET_MAX_STEP = 1000; // the time for which we did not listen is not held against the peers

static_assert( Mireo_NetSocket::MAX_MESSAGE_SIZE == Mireo_NetChannel::MAX_MESSAGE_SIZE );

enum class NetSocket_State
{
    Greeting,
    Connecting,
    Open,
    Closing,
    Dead // removed at the end of Think
};

uint32_t MakeToken()
{
    return std::max( Mireo_UdpSocket::GetUnguessableNumber(), 1u );
}

template <class Kind>
Mireo_RecordCursor BeginDatagram( uint8_t ( &aucBuffer )[NETSOCKET_MAX_DATAGRAM], Kind eKind, uint32_t uToken )
{
    Mireo_RecordCursor xDatagram = Mireo_RecordCursor::Writer( aucBuffer, sizeof( aucBuffer ) );
    xDatagram.Write( NETSOCKET_MARK );
    xDatagram.Field( eKind, uToken );
    return xDatagram;
}
}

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
    uint32_t m_uToken;
    NetSocket_State m_eState = NetSocket_State::Greeting;
    uint32_t m_uSince = 0; // the start of joining or closing
    uint32_t m_uLastHandshake = 0;
    std::vector<uint8_t> m_aucRecord;
    std::optional<Mireo_NetChannel> m_xChannel; // from Open on
};

Mireo_NetSocket::Mireo_NetSocket( Listener& xListener ) : m_xListener( xListener ) {}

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
        if ( pxPeer->m_xChannel )
            Transmit( *pxPeer );
        SayClosed( *pxPeer );
        pxPeer->m_eState = NetSocket_State::Dead;
    }
    m_xUdp.Close();
}

bool Mireo_NetSocket::Accept( Connection uConnection )
{
    Peer* const pxPeer = FindUndecided( uConnection );
    if ( !pxPeer )
        return false;
    pxPeer->Open( m_uNow, m_uNow - m_pxAttempt->m_uLastSent );
    m_pxAttempt->m_bRejected = false;
    return true;
}

void Mireo_NetSocket::Reject( Connection uConnection, Bytes aucReply )
{
    Peer* const pxPeer = FindUndecided( uConnection );
    if ( !pxPeer )
        return;
    pxPeer->m_eState = NetSocket_State::Dead;
    m_pxAttempt->m_ucReplySize = static_cast<uint8_t>( std::min<size_t>( aucReply.size(), MAX_REPLY_SIZE ) );
    std::ranges::copy( aucReply.first( m_pxAttempt->m_ucReplySize ), m_pxAttempt->m_aucReply );
}

GT2Result Mireo_NetSocket::Connect( Mireo_NetAddress xTo, Bytes aucRecord, Connection& uConnection )
{
    const std::lock_guard xLock( m_xMutex );
    uConnection = NO_CONNECTION;
    if ( !m_xUdp.IsOpen() )
        return GT2NetworkError;
    if ( xTo.m_uIP == Mireo_NetAddress::ANY || xTo.m_usPort == 0 )
        return GT2AddressError;
    if ( aucRecord.size() > MAX_MESSAGE_SIZE )
        return GT2OutOfMemory;
    if ( Peer* const pxOld = FindPeer( xTo ) )
    {
        if ( pxOld->m_eState != NetSocket_State::Closing )
            return GT2DuplicateAddress;
        EndPeer( *pxOld, GT2LocalClose );
    }

    Peer& xPeer = AddPeer( xTo, MakeToken() );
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
        pxPeer->m_eState = NetSocket_State::Closing;
        pxPeer->m_uSince = m_uNow;
    }
    else if ( pxPeer && pxPeer->IsJoining() )
    {
        EndPeer( *pxPeer, GT2LocalClose );
    }
}

void Mireo_NetSocket::Think( uint32_t uMilliseconds )
{
    const std::lock_guard xLock( m_xMutex );
    if ( m_bThinking || !m_xUdp.IsOpen() )
        return;
    m_bThinking = true;
    m_uNow += std::min( uMilliseconds - std::exchange( m_uLastClock, uMilliseconds ), NETSOCKET_MAX_STEP );

    ReceiveDatagrams();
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
    return std::exchange( m_xTraffic, {} );
}

Mireo_NetSocket::Peer* Mireo_NetSocket::FindPeer( Connection uConnection ) const
{
    const auto xFound = std::ranges::find( m_apxPeers, uConnection, &Peer::m_uConnection );
    return xFound != m_apxPeers.end() ? xFound->get() : nullptr;
}

Mireo_NetSocket::Peer* Mireo_NetSocket::FindPeer( Mireo_NetAddress xAddress ) const
{
    const auto xFound = std::ranges::find_if(
        m_apxPeers, [&]( const std::unique_ptr<Peer>& pxPeer ) { return pxPeer->m_xAddress == xAddress && !pxPeer->IsDead(); } );
    return xFound != m_apxPeers.end() ? xFound->get() : nullptr;
}

// The one whom the listener is being asked about, until he has answered.
Mireo_NetSocket::Peer* Mireo_NetSocket::FindUndecided( Connection uConnection ) const
{
    Peer* const pxPeer = FindPeer( uConnection );
    return m_pxAttempt && pxPeer && pxPeer->m_uToken == m_pxAttempt->m_uToken && pxPeer->IsJoining() ? pxPeer : nullptr;
}

Mireo_NetSocket::Peer& Mireo_NetSocket::AddPeer( Mireo_NetAddress xAddress, uint32_t uToken )
{
    Peer& xPeer = *m_apxPeers.emplace_back( std::make_unique<Peer>( m_xListener, ++m_uLastConnection, xAddress, uToken ) );
    xPeer.m_uSince = m_uNow;
    return xPeer;
}

void Mireo_NetSocket::EndPeer( Peer& xPeer, GT2CloseReason eReason )
{
    if ( eReason != GT2RemoteClose )
        SayClosed( xPeer );
    if ( std::exchange( xPeer.m_eState, NetSocket_State::Dead ) == NetSocket_State::Open )
        m_xListener.OnClosed( xPeer.m_uConnection, eReason );
}

void Mireo_NetSocket::FinishConnect( Peer& xPeer, GT2Result eResult, Bytes aucReply )
{
    if ( eResult == GT2Success )
        xPeer.Open( m_uNow, m_uNow - xPeer.m_uLastHandshake );
    else
        xPeer.m_eState = NetSocket_State::Dead;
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

    Peer* const pxPeer = FindPeer( xFrom );
    if ( eKind == Kind::Hello )
    {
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
        SendControl( xFrom, Kind::Closed, uToken ); // a host that was started anew frees its old clients at once
    }
}

void Mireo_NetSocket::ReadFromPeer( Peer& xPeer, Kind eKind, Mireo_RecordCursor& xBody )
{
    if ( xPeer.m_eState == NetSocket_State::Greeting && eKind == Kind::Challenge && xBody.Peek<uint32_t>() != 0 )
    {
        xPeer.m_uToken = xBody.Read<uint32_t>();
        xPeer.m_eState = NetSocket_State::Connecting;
        SendHandshake( xPeer );
    }
    else if ( xPeer.m_eState == NetSocket_State::Connecting )
    {
        if ( eKind == Kind::Accepted || eKind == Kind::Data )
            FinishConnect( xPeer, GT2Success );
        else if ( eKind == Kind::Rejected )
            FinishConnect( xPeer, GT2Rejected, xBody.ReadBytes( xBody.GetBytesLeft() ) );
        else if ( eKind == Kind::Closed )
            FinishConnect( xPeer, GT2NegotiationError );
    }

    if ( !xPeer.m_xChannel || xPeer.IsDead() )
        return;
    if ( eKind == Kind::Data )
        xPeer.m_xChannel->ReadDatagram( xBody, m_uNow, xPeer );
    else if ( eKind == Kind::Closed )
        EndPeer( xPeer, GT2RemoteClose );
}

void Mireo_NetSocket::AnswerHello( Mireo_NetAddress xFrom, uint32_t uGreeting )
{
    if ( !m_bListening )
        return;

    // One place for each sender, so that his greetings can't push out those of others.
    auto xChallenge = std::ranges::find( m_axChallenges, xFrom, &Challenge::m_xAddress );
    if ( xChallenge == m_axChallenges.end() )
        xChallenge = m_axChallenges.begin() + m_uNextChallenge++ % m_axChallenges.size();
    if ( xChallenge->m_xAddress != xFrom || xChallenge->m_uGreeting != uGreeting )
        *xChallenge = { xFrom, uGreeting, MakeToken() };
    xChallenge->m_uLastSent = m_uNow;
    SendControl( xFrom, Kind::Challenge, uGreeting, std::bit_cast<std::array<uint8_t, 4>>( xChallenge->m_uToken ) );
}

// A repeated Connect gets the same answer, and the listener is asked only once.
void Mireo_NetSocket::AnswerConnect( Mireo_NetAddress xFrom, uint32_t uToken, Bytes aucRecord )
{
    const auto xChallenge = std::ranges::find_if(
        m_axChallenges, [&]( const Challenge& xOld ) { return xOld.m_xAddress == xFrom && xOld.m_uToken == uToken; } );
    if ( xChallenge == m_axChallenges.end() || ( !xChallenge->m_bAnswered && !m_bListening ) )
        return;
    if ( !xChallenge->m_bAnswered )
        Admit( *xChallenge, aucRecord );

    const Peer* const pxPeer = FindPeer( xFrom );
    if ( xChallenge->m_bRejected )
        SendControl( xFrom, Kind::Rejected, uToken, { xChallenge->m_aucReply, xChallenge->m_ucReplySize } );
    else
        SendControl( xFrom, pxPeer && pxPeer->m_uToken == uToken ? Kind::Accepted : Kind::Closed, uToken );
}

void Mireo_NetSocket::Admit( Challenge& xChallenge, Bytes aucRecord )
{
    // He has proved that the address is his, so whoever had it before is gone: a client that crashed and was started again.
    if ( Peer* const pxOld = FindPeer( xChallenge.m_xAddress ) )
    {
        if ( pxOld->IsJoining() )
            FinishConnect( *pxOld, GT2DuplicateAddress );
        else
            EndPeer( *pxOld, GT2RemoteClose );
    }

    xChallenge.m_bAnswered = xChallenge.m_bRejected = true;
    if ( !m_xUdp.IsOpen() )
        return;

    Peer& xPeer = AddPeer( xChallenge.m_xAddress, xChallenge.m_uToken );
    m_pxAttempt = &xChallenge;
    m_xListener.OnConnectAttempt( xPeer.m_uConnection, xPeer.m_xAddress, m_uNow - xChallenge.m_uLastSent, aucRecord );
    Reject( xPeer.m_uConnection, {} ); // nothing happens if he has answered
    m_pxAttempt = nullptr;
}

void Mireo_NetSocket::UpdatePeer( Peer& xPeer )
{
    if ( xPeer.IsJoining() )
    {
        if ( m_uNow - xPeer.m_uSince >= NETSOCKET_CONNECT_PATIENCE )
            FinishConnect( xPeer, GT2TimedOut );
        else if ( m_uNow - xPeer.m_uLastHandshake >= NETSOCKET_HANDSHAKE_INTERVAL )
            SendHandshake( xPeer );
        return;
    }

    if ( xPeer.IsOpen() )
        xPeer.m_xChannel->DeliverHeld( xPeer );
    if ( xPeer.IsDead() )
        return;

    Transmit( xPeer );
    if ( xPeer.m_xChannel->HasOverflowed() )
        EndPeer( xPeer, GT2NotEnoughMemory );
    else if ( xPeer.m_xChannel->GetSilence( m_uNow ) >= NETSOCKET_SILENCE_PATIENCE )
        EndPeer( xPeer, GT2CommunicationError );
    else if ( !xPeer.IsOpen() && ( xPeer.m_xChannel->IsDrained() || m_uNow - xPeer.m_uSince >= NETSOCKET_LINGER ) )
        EndPeer( xPeer, GT2LocalClose );
}

void Mireo_NetSocket::SendHandshake( Peer& xPeer )
{
    if ( xPeer.m_eState == NetSocket_State::Greeting )
        SendControl( xPeer.m_xAddress, Kind::Hello, xPeer.m_uToken, std::array<uint8_t, sizeof( xPeer.m_uToken )>{} );
    else
        SendControl( xPeer.m_xAddress, Kind::Connect, xPeer.m_uToken, xPeer.m_aucRecord );
    xPeer.m_uLastHandshake = m_uNow;
}

void Mireo_NetSocket::Transmit( Peer& xPeer )
{
    uint8_t aucBuffer[NETSOCKET_MAX_DATAGRAM];
    for ( ;; )
    {
        Mireo_RecordCursor xDatagram = BeginDatagram( aucBuffer, Kind::Data, xPeer.m_uToken );
        if ( !xPeer.m_xChannel->WriteDatagram( xDatagram, m_uNow ) )
            return;
        m_xUdp.Send( xPeer.m_xAddress, { aucBuffer, xDatagram.GetPosition() } );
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
    for ( int iCopy = 0; iCopy < NETSOCKET_CLOSED_COPIES; ++iCopy )
        SendControl( xPeer.m_xAddress, Kind::Closed, xPeer.m_uToken );
}
