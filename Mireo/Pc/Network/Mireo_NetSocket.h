#pragma once

// Connections for reliable and unreliable messages, over one UDP socket that other users share. Nothing blocks. All that the
// listener hears, he hears inside Think, and he may call anything from there but the destructor. Any thread may call Send.
//
//     datagram    'V', u8 kind, u32 token, then what the kind has
//     joining     Hello ->   <- Challenge (the token)   Connect (the record) ->   <- Accepted, or Rejected (the reply)
//
// The token goes only to the address that asked for it. So a false sender address can neither take a place nor speak for a
// connection, and no answer to a stranger is longer than his question. It is computed, and so nothing is remembered of who has
// only said hello, however many do.

#include "Network/Mireo_UdpSocket.h"

#include <array>
#include <mutex>
#include <vector>

class Mireo_RecordCursor;

enum GT2Result
{
    GT2Success,
    GT2Rejected,
    GT2TimedOut,
    GT2OutOfMemory,
    GT2NetworkError,
    GT2AddressError,
    GT2DuplicateAddress,
    GT2NegotiationError
};

enum GT2CloseReason
{
    GT2LocalClose,
    GT2RemoteClose,
    GT2CommunicationError, // a minute of silence
    GT2SocketError,
    GT2NotEnoughMemory // too many reliable messages were not acknowledged
};

class Mireo_NetSocket
{
public:
    using Connection = uint32_t; // never given out twice: what is done with a dead one is ignored
    using Bytes = std::span<const uint8_t>;

    static constexpr Connection NO_CONNECTION = 0;
    static constexpr uint32_t MAX_MESSAGE_SIZE = 2048;
    static constexpr uint32_t MAX_REPLY_SIZE = 4;

    class Listener
    {
    public:
        // To be answered at once with Accept or Reject; no answer is a rejection without a reply.
        virtual void OnConnectAttempt( Connection uConnection, Mireo_NetAddress xFrom, uint32_t uLatency, Bytes aucRecord ) = 0;
        virtual void OnConnected( Connection uConnection, GT2Result eResult, Bytes aucReply ) = 0;
        virtual bool OnReceived( Connection uConnection, Bytes aucMessage, bool bReliable ) = 0; // false: not now
        virtual void OnPing( Connection uConnection, uint32_t uMilliseconds ) = 0;
        virtual void OnClosed( Connection uConnection, GT2CloseReason eReason ) = 0;

        virtual bool OnRawDatagram( Mireo_NetAddress, Bytes ) { return false; } // sees each one first; true: it was his
        virtual void OnSocketError( int /*iError*/ ) {}                         // the socket has shut down

    protected:
        ~Listener() = default;
    };

    // Bytes of the connections, with the headers of IP and UDP.
    struct Traffic
    {
        uint32_t m_uSent = 0;
        uint32_t m_uReceived = 0;
    };

    explicit Mireo_NetSocket( Listener& xListener );
    ~Mireo_NetSocket();

    bool Open( Mireo_NetAddress xLocal ) { return m_xUdp.Open( xLocal ); } // port 0: any that is free
    bool CloseAll(); // again after each Think, until it is true: every peer has confirmed it, or was given up
    void Shutdown(); // sends what is waiting once, and tells every peer; the listener hears nothing
    uint16_t GetPort() const { return m_xUdp.GetPort(); }

    void Listen( bool bListen ) { m_bListening = bListen; } // without, attempts get no answer
    bool Accept( Connection uConnection );                  // messages may be sent from here on
    void Reject( Connection uConnection, Bytes aucReply );
    GT2Result Connect( Mireo_NetAddress xTo, Bytes aucRecord, Connection& uConnection ); // on success OnConnected will follow

    bool Send( Connection uConnection, Bytes aucMessage, bool bReliable );
    void Ping( Connection uConnection );
    void Close( Connection uConnection ); // reliable messages still get a moment to arrive; the listener hears no more of it
    void SendRaw( Mireo_NetAddress xTo, Bytes aucDatagram ) { m_xUdp.Send( xTo, aucDatagram ); }

    void Think( uint32_t uMilliseconds ); // of any clock that runs in real time
    Traffic TakeTraffic();                // since the last call

private:
    enum class Kind : uint8_t;
    struct Peer;

    Peer* FindPeer( Connection uConnection ) const;
    Peer* FindPeer( Mireo_NetAddress xAddress ) const;
    Peer* FindUndecided( Connection uConnection ) const;
    Peer& AddPeer( Mireo_NetAddress xAddress, uint32_t uToken );
    void EndPeer( Peer& xPeer, GT2CloseReason eReason );
    void FinishConnect( Peer& xPeer, GT2Result eResult, Bytes aucReply = {} );

    void ReceiveDatagrams();
    void ReadDatagram( Mireo_NetAddress xFrom, Bytes aucDatagram );
    void ReadFromPeer( Peer& xPeer, Kind eKind, Mireo_RecordCursor& xBody );
    void AnswerHello( Mireo_NetAddress xFrom, uint32_t uGreeting );
    void AnswerConnect( Mireo_NetAddress xFrom, uint32_t uToken, Bytes aucRecord );
    void Admit( Mireo_NetAddress xFrom, uint32_t uToken, Bytes aucRecord );
    uint32_t MakeToken( Mireo_NetAddress xFor, uint32_t uTick ) const;
    std::optional<uint32_t> GetTokenAge( Mireo_NetAddress xFrom, uint32_t uToken ) const; // milliseconds; none: it isn't ours

    void UpdatePeer( Peer& xPeer );
    void TryAgain( Peer& xPeer );
    void SendHandshake( Peer& xPeer );
    void Transmit( Peer& xPeer );
    void SendControl( Mireo_NetAddress xTo, Kind eKind, uint32_t uToken, Bytes aucBody = {} );
    void SayClosed( const Peer& xPeer );
    void SayGoodbye( Peer& xPeer );

    Listener& m_xListener;
    Mireo_UdpSocket m_xUdp;
    std::recursive_mutex m_xMutex; // of the peers and their channels
    std::vector<std::unique_ptr<Peer>> m_apxPeers;
    Connection m_uLastConnection = NO_CONNECTION;

    std::array<uint64_t, 2> m_auSecret;    // of the tokens
    Connection m_uAttempt = NO_CONNECTION; // while the listener decides
    uint32_t m_uAttemptLatency = 0;

    uint32_t m_uNow = 0;
    uint32_t m_uLastClock = 0;
    Traffic m_xTraffic;
    bool m_bListening = false;
    bool m_bThinking = false;
};
