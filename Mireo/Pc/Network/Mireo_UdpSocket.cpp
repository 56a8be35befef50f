/*
 * Wraps one non-blocking IPv4 UDP socket, and looks up the machine's own networks. Callers see
 * addresses and ports in host byte order; they are converted on the way to and from the system.
 * Open must succeed before anything is sent or received: on a closed socket Send does nothing and
 * Receive gives nullopt. An error that ends the socket's use is left in m_iError until the next
 * successful Open.
 */
#include "Network/Mireo_UdpSocket.h"

#include <ifaddrs.h>
#include <net/if.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <random>

namespace
{
sockaddr_in ToSystemAddress( Mireo_NetAddress xAddress )
{
    sockaddr_in xSystem = {};
    xSystem.sin_family = AF_INET;
    xSystem.sin_addr.s_addr = htonl( xAddress.m_uIP );
    xSystem.sin_port = htons( xAddress.m_usPort );
    return xSystem;
}

struct UdpSocket_Network
{
    uint32_t m_uOwnAddress, m_uBroadcastAddress;
};

// Gives one entry for each IPv4 address with a broadcast address, so an interface may appear more
// than once. Loopback can't broadcast and is left out. If the system gives no list, the result is
// empty.
std::vector<UdpSocket_Network> GetNetworks()
{
    std::vector<UdpSocket_Network> axNetworks;
    ifaddrs* pxFirst = nullptr;
    if ( getifaddrs( &pxFirst ) != 0 )
        return axNetworks;
    const auto fnRead = []( const sockaddr* px ) { return ntohl( reinterpret_cast<const sockaddr_in*>( px )->sin_addr.s_addr ); };
    for ( const ifaddrs* px = pxFirst; px; px = px->ifa_next )
    {
        if ( px->ifa_addr && px->ifa_addr->sa_family == AF_INET && px->ifa_flags & IFF_BROADCAST && px->ifa_broadaddr )
            axNetworks.push_back( { fnRead( px->ifa_addr ), fnRead( px->ifa_broadaddr ) } );
    }
    freeifaddrs( pxFirst );
    return axNetworks;
}
}

bool Mireo_UdpSocket::Open( Mireo_NetAddress xLocal )
{
    Close();
    m_iSocket = socket( AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0 );
    sockaddr_in xBound = ToSystemAddress( xLocal );
    socklen_t uSize = sizeof( xBound );
    // Each step needs the one before. getsockname then overwrites xBound with the real address,
    // which is how the port becomes known when 0 was asked for.
    if ( !IsOpen() || bind( m_iSocket, reinterpret_cast<sockaddr*>( &xBound ), uSize ) != 0 ||
         getsockname( m_iSocket, reinterpret_cast<sockaddr*>( &xBound ), &uSize ) != 0 )
    {
        Close();
        return false;
    }
    m_usPort = ntohs( xBound.sin_port );
    m_iError = 0;
    return true;
}

bool Mireo_UdpSocket::AllowBroadcast()
{
    // The system refuses to send to a broadcast address without this. It belongs to the socket, so
    // it must be called again after each Open.
    const int iYes = 1;
    return setsockopt( m_iSocket, SOL_SOCKET, SO_BROADCAST, &iYes, sizeof( iYes ) ) == 0;
}

void Mireo_UdpSocket::Close()
{
    if ( IsOpen() )
        close( m_iSocket );
    // Makes a second Close harmless: the system may have given the same number to another file by
    // then.
    m_iSocket = -1;
}

void Mireo_UdpSocket::Send( Mireo_NetAddress xTo, std::span<const uint8_t> aucDatagram ) const
{
    const sockaddr_in xSystem = ToSystemAddress( xTo );
    if ( IsOpen() )
        sendto( m_iSocket, aucDatagram.data(), aucDatagram.size(), 0, reinterpret_cast<const sockaddr*>( &xSystem ),
                sizeof( xSystem ) );
}

std::optional<std::span<const uint8_t>> Mireo_UdpSocket::Receive( std::span<uint8_t> aucBuffer, Mireo_NetAddress& xFrom )
{
    if ( !IsOpen() )
        return std::nullopt;

    sockaddr_in xSystem = {};
    socklen_t uSize = sizeof( xSystem );
    // MSG_TRUNC makes this the datagram's true length, even where the buffer was too short for it.
    const ssize_t iLength =
        recvfrom( m_iSocket, aucBuffer.data(), aucBuffer.size(), MSG_TRUNC, reinterpret_cast<sockaddr*>( &xSystem ), &uSize );
    if ( iLength < 0 )
    {
        // EAGAIN, for one, only means that nothing is waiting.
        if ( errno == EBADF || errno == ENOTSOCK || errno == ECONNABORTED ) // all others pass
            m_iError = errno;
        return std::nullopt;
    }

    xFrom = { ntohl( xSystem.sin_addr.s_addr ), ntohs( xSystem.sin_port ) };
    // A datagram that was cut is given as empty: 2,000 bytes into a buffer of 1,500 yield none.
    // The caller can still go on reading, as only nullopt says that nothing was taken. The span
    // points into his buffer.
    return aucBuffer.first( iLength <= std::ssize( aucBuffer ) ? iLength : 0 );
}

std::vector<uint32_t> Mireo_UdpSocket::GetBroadcastAddresses()
{
    std::vector<uint32_t> auAddresses;
    for ( const UdpSocket_Network& xNetwork : GetNetworks() )
        auAddresses.push_back( xNetwork.m_uBroadcastAddress );
    return auAddresses;
}

uint32_t Mireo_UdpSocket::GetOwnAddress()
{
    const std::vector<UdpSocket_Network> axNetworks = GetNetworks();
    // The first network in the system's order wins if there are several.
    return axNetworks.empty() ? Mireo_NetAddress::LOOPBACK : axNetworks.front().m_uOwnAddress;
}

uint32_t Mireo_UdpSocket::GetUnguessableNumber()
{
    // One for each thread, so that calls from different threads share no generator and need no
    // lock.
    static thread_local std::random_device s_xSource;
    return s_xSource();
}
