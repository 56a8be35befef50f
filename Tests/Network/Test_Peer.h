#pragma once

// Another machine on the loopback address, which sends whatever a test likes and keeps what it hears.

#include "Network/Mireo_NetSocket.h"

#include <functional>
#include <optional>

// Repeats until the condition holds, however long a loaded machine takes over a datagram. False after 30 seconds.
[[nodiscard]] bool Test_RunUntil( const std::function<void()>& fnStep, const std::function<bool()>& fnDone );

class Test_Peer final : public Mireo_NetSocket::Listener
{
public:
    struct Received
    {
        std::vector<uint8_t> m_aucBytes;
        bool m_bReliable;
    };

    explicit Test_Peer( uint16_t usPort = 0, uint32_t uIP = Mireo_NetAddress::LOOPBACK );

    Mireo_NetAddress GetAddress() const { return { Mireo_NetAddress::LOOPBACK, m_xSocket.GetPort() }; }
    void Connect( uint16_t usPort, Mireo_NetSocket::Bytes aucRecord );
    void Send( Mireo_NetSocket::Bytes aucMessage, bool bReliable = true )
    {
        m_xSocket.Send( m_uConnection, aucMessage, bReliable );
    }
    void Think() { m_xSocket.Think( m_uClock ); }

    uint32_t m_uClock = 0; // stands still unless the test moves it
    Mireo_NetSocket::Connection m_uConnection = Mireo_NetSocket::NO_CONNECTION;
    bool m_bDeaf = false; // datagrams are kept, but lost to the connections
    int m_iAttempts = 0;  // it accepts them all
    std::optional<GT2Result> m_xResult;
    uint32_t m_uReply = 0;
    std::optional<GT2CloseReason> m_xClosed;
    std::vector<Received> m_axReceived;
    std::vector<std::vector<uint8_t>> m_aaucDatagrams;
    Mireo_NetSocket m_xSocket{ *this };

private:
    using Connection = Mireo_NetSocket::Connection;
    using Bytes = Mireo_NetSocket::Bytes;

    void OnConnectAttempt( Connection uConnection, Mireo_NetAddress, uint32_t, Bytes ) override;
    void OnConnected( Connection, GT2Result eResult, Bytes aucReply ) override;
    bool OnReceived( Connection, Bytes aucMessage, bool bReliable ) override;
    void OnPing( Connection, uint32_t ) override {}
    void OnClosed( Connection, GT2CloseReason eReason ) override { m_xClosed = eReason; }
    bool OnRawDatagram( Mireo_NetAddress, Bytes aucDatagram ) override;
};
