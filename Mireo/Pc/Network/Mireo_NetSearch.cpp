/*
 * Broadcasts numbered questions over a range of ports and gathers whoever answers, one entry for
 * each instance number. Think empties the socket first, tells the callback of each answer taken,
 * and then asks again when it is time. Numbers and times of all rounds are kept, so a late answer
 * to an earlier round still gets its true round trip. Open must have succeeded before, and no
 * question goes out until Start has set the count back.
 */
#include "Network/Mireo_NetSearch.h"

#include <algorithm>

bool Mireo_NetSearch::Open()
{
    return m_xSocket.Open( {} ) && m_xSocket.AllowBroadcast();
}

void Mireo_NetSearch::Start()
{
    m_xServers.clear();
    // Makes the next Think ask at once. It also takes the old numbers out of the range that
    // TakeAnswer searches, so answers to the former search are dropped.
    m_uAsked = 0;
}

void Mireo_NetSearch::Think( uint32_t uMilliseconds, const std::function<void( Mireo_NetServer& )>& fnOnAnswer )
{
    uint8_t aucBuffer[Mireo_NetQuery::MAX_SIZE];
    Mireo_NetAddress xFrom;
    while ( const auto xDatagram = m_xSocket.Receive( aucBuffer, xFrom ) )
    {
        if ( Mireo_NetServer* const pxServer = TakeAnswer( xFrom, *xDatagram, uMilliseconds ) )
            fnOnAnswer( *pxServer );
    }
    // The test for 0 stands first, for m_uAsked - 1 would otherwise reach outside the array.
    if ( m_uAsked == 0 ||
         ( m_uAsked < QUESTIONS && uMilliseconds - m_axQuestions[m_uAsked - 1].m_uTime >= QUESTION_INTERVAL_MS ) )
        Ask( uMilliseconds );
}

void Mireo_NetSearch::Ask( uint32_t uMilliseconds )
{
    const Question& xQuestion = m_axQuestions[m_uAsked++] = { Mireo_UdpSocket::GetUnguessableNumber(), uMilliseconds };
    const std::vector<uint8_t> aucQuestion = Mireo_NetQuery::WriteQuestion( xQuestion.m_uNumber );
    std::vector<uint32_t> auNetworks = { Mireo_NetAddress::LOOPBACK_BROADCAST };
    if ( !s_bThisMachineOnly )
        std::ranges::copy( Mireo_UdpSocket::GetBroadcastAddresses(), std::back_inserter( auNetworks ) );

    for ( const uint32_t uNetwork : auNetworks )
    {
        // An int, because a 16-bit counter would wrap after 65535 and never pass a last port of
        // that value. Two networks and three ports make six datagrams a round.
        for ( int iPort = m_xPorts.m_usFirst; iPort <= m_xPorts.m_usLast; ++iPort )
            m_xSocket.Send( { uNetwork, static_cast<uint16_t>( iPort ) }, aucQuestion );
    }
}

Mireo_NetServer* Mireo_NetSearch::TakeAnswer( Mireo_NetAddress xFrom, Mireo_NetQuery::Bytes aucDatagram, uint32_t uMilliseconds )
{
    std::optional<Mireo_NetQuery::Answer> xAnswer = Mireo_NetQuery::ReadAnswer( aucDatagram );
    const auto axAsked = std::span( m_axQuestions ).first( m_uAsked );
    // A datagram that can't be read is treated like one with an unknown number.
    const auto xQuestion = xAnswer ? std::ranges::find( axAsked, xAnswer->m_uQuestion, &Question::m_uNumber ) : axAsked.end();
    if ( xQuestion == axAsked.end() )
        return nullptr;

    const int iPing = static_cast<int>( uMilliseconds - xQuestion->m_uTime );
    auto xServer = std::ranges::find( m_xServers, xAnswer->m_uInstance, &Mireo_NetServer::m_uInstance );
    if ( xServer == m_xServers.end() )
    {
        // A full list still lets the servers that are already in it update their ping and keys.
        if ( m_xServers.size() >= m_uMaxServers )
            return nullptr;
        // The new entry starts with this ping and not with 0, which would win every later minimum.
        xServer = m_xServers.insert( xServer, { xFrom, xAnswer->m_uInstance, iPing, {}, false } );
    }
    if ( xServer->m_xAddress != xFrom ) // by another way, or somebody who uses its number
        return nullptr;
    xServer->m_iPing = std::min( xServer->m_iPing, iPing );
    xServer->m_xKeys = std::move( xAnswer->m_xKeys );
    return &*xServer;
}
