/*
 * Carries datagrams both ways between a client and a host through a queue ordered by steps, in
 * which some are lost and the rest delayed.
 */
#include "Match/Match_Relay.h"

#include <stdexcept>

Match_Relay::Match_Relay( uint32_t uAddress )
{
    if ( !m_xToClient.Open( { Mireo_NetAddress::LOOPBACK } ) || !m_xToHost.Open( { uAddress } ) )
        throw std::runtime_error( "no port is free" );
}

void Match_Relay::SetQuality( const Match_LineQuality& xQuality, uint32_t uSeed )
{
    m_xQuality = xQuality;
    m_xLots.seed( uSeed );
}

void Match_Relay::Pass( long long llStep )
{
    Take( m_xToClient, true, llStep );
    Take( m_xToHost, false, llStep );
    // Take has run before, so with a delay of 0 a datagram leaves in the Pass that took it.
    std::erase_if( m_axOnTheWay, [&]( const Datagram& xDatagram ) {
        if ( xDatagram.m_llDue > llStep )
            return false;
        ( xDatagram.m_bToHost ? m_xToHost : m_xToClient ).Send( xDatagram.m_bToHost ? m_xHost : m_xClient, xDatagram.m_aucBytes );
        return true;
    } );
}

void Match_Relay::Take( Mireo_UdpSocket& xFrom, bool bToHost, long long llStep )
{
    uint8_t aucBuffer[65536];
    Mireo_NetAddress xSender;
    while ( const auto xBytes = xFrom.Receive( aucBuffer, xSender ) )
    {
        if ( bToHost )
            m_xClient = xSender;
        // Lots run from 0 to 99: at 0 percent none is lost, at 100 every one.
        if ( int( m_xLots() % 100 ) >= m_xQuality.m_iLossPercent )
            m_axOnTheWay.push_back( { llStep + m_xQuality.m_iDelaySteps, bToHost, { xBytes->begin(), xBytes->end() } } );
    }
}
