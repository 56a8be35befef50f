#pragma once

// One UDP socket of the system, which never blocks. Its port is never shared with another program: the two would lose each
// other's datagrams.

#include "Network/Mireo_NetAddress.h"

#include <optional>
#include <span>
#include <vector>

class Mireo_UdpSocket
{
public:
    Mireo_UdpSocket() = default;
    ~Mireo_UdpSocket() { Close(); }
    Mireo_UdpSocket( const Mireo_UdpSocket& ) = delete;
    Mireo_UdpSocket& operator=( const Mireo_UdpSocket& ) = delete;

    bool Open( Mireo_NetAddress xLocal ); // port 0: any that is free
    bool AllowBroadcast();                // once it is open
    void Close();

    // One that can't leave, for want of a route or of room, is lost like any other.
    void Send( Mireo_NetAddress xTo, std::span<const uint8_t> aucDatagram ) const;

    // The next datagram, in the given buffer; nothing when none is waiting. One that doesn't fit comes out empty.
    std::optional<std::span<const uint8_t>> Receive( std::span<uint8_t> aucBuffer, Mireo_NetAddress& xFrom );

    bool IsOpen() const { return m_iSocket >= 0; }
    int GetDescriptor() const { return m_iSocket; } // for a loop that waits on several
    uint16_t GetPort() const { return m_usPort; }
    int GetError() const { return m_iError; } // errno, once the socket itself is broken

    static std::vector<uint32_t> GetBroadcastAddresses(); // of the networks that this machine is in
    static uint32_t GetOwnAddress();                      // in the first of them; without one the loopback's
    static uint32_t GetUnguessableNumber();

private:
    int m_iSocket = -1;
    int m_iError = 0;
    uint16_t m_usPort = 0;
};
