/*
 * Writes IPv4 addresses as text and looks hosts up. A numeric host is answered inside the
 * constructor; a name goes to a detached thread, which reports through the shared answer.
 */
#include "Network/Mireo_NetAddress.h"

#include <arpa/inet.h>
#include <netdb.h>

#include <charconv>
#include <thread>

namespace
{
uint32_t FindHost( const std::string& xHost, int iFlags )
{
    addrinfo xWanted = {};
    xWanted.ai_family = AF_INET;
    xWanted.ai_socktype = SOCK_DGRAM;
    xWanted.ai_flags = iFlags;
    addrinfo* pxFound = nullptr;
    // Failure becomes ANY, the value callers test for.
    if ( getaddrinfo( xHost.c_str(), nullptr, &xWanted, &pxFound ) != 0 )
        return Mireo_NetAddress::ANY;

    const uint32_t uIP = ntohl( reinterpret_cast<const sockaddr_in*>( pxFound->ai_addr )->sin_addr.s_addr );
    freeaddrinfo( pxFound );
    return uIP;
}
}

std::string Mireo_NetAddress::ToText() const
{
    char szText[sizeof( "255.255.255.255:65535" )];
    std::snprintf( szText, sizeof( szText ), "%u.%u.%u.%u:%u", m_uIP >> 24, m_uIP >> 16 & 0xFF, m_uIP >> 8 & 0xFF, m_uIP & 0xFF,
                   m_usPort );
    return szText;
}

Mireo_NetLookup::Mireo_NetLookup( const std::string& xHostAndPort )
{
    const size_t uColon = xHostAndPort.find( ':' );
    // Without a colon or digits after it, or with a number above 65535, the port stays 0.
    if ( uColon != std::string::npos )
        std::from_chars( xHostAndPort.data() + uColon + 1, xHostAndPort.data() + xHostAndPort.size(), m_usPort );

    const std::string xHost = xHostAndPort.substr( 0, uColon );
    // AI_NUMERICHOST rules out a query for a name, so this call can't wait on the network.
    m_pxAnswer->m_uIP = FindHost( xHost, AI_NUMERICHOST );
    if ( m_pxAnswer->m_uIP != Mireo_NetAddress::ANY || xHost.empty() )
    {
        m_pxAnswer->m_bDone = true;
        return;
    }

    // The thread owns a share of the answer, which therefore outlives a dropped lookup. The
    // address is stored before m_bDone, so whoever sees it done sees the final address.
    std::thread( [xHost, pxAnswer = m_pxAnswer] {
        pxAnswer->m_uIP = FindHost( xHost, 0 );
        pxAnswer->m_bDone = true;
    } ).detach();
}
