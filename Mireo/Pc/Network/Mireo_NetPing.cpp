/*
 * Sends numbered questions to listed game servers and writes the least round trip into each
 * server's own record. Think first takes the answers that are there, then sends at most one
 * question, so a long list needs many calls. The list holds pointers to servers that belong to the
 * caller.
 */
#include "Network/Mireo_NetPing.h"

#include <algorithm>

namespace
{
constexpr int PING_QUESTIONS = 3;
constexpr uint32_t PING_INTERVAL_MS = 250;
}

void Mireo_NetPing::Add( Mireo_NetServer& xServer )
{
    if ( !m_xSocket.IsOpen() )
        m_xSocket.Open( {} );
    xServer.m_iPing = 0;
    m_axQuestions.push_back( { &xServer } );
}

void Mireo_NetPing::Remove( const Mireo_NetServer& xServer )
{
    std::erase_if( m_axQuestions, [&]( const Question& x ) { return x.m_pxServer == &xServer; } );
}

void Mireo_NetPing::Think( uint32_t uMilliseconds )
{
    TakeAnswers( uMilliseconds );
    // Whoever has been asked least comes first: the last of a long list must not wait for the others' last questions.
    const auto fnGetTurn = [=]( const Question& x ) {
        const bool bDue = x.m_iAsked == 0 || uMilliseconds - x.m_uTime >= PING_INTERVAL_MS;
        // One that isn't due ranks as high as one that is finished, so a minimum of PING_QUESTIONS
        // means there is nobody to ask now.
        return bDue ? x.m_iAsked : PING_QUESTIONS;
    };
    const auto xDue = std::ranges::min_element( m_axQuestions, {}, fnGetTurn );
    if ( xDue == m_axQuestions.end() || fnGetTurn( *xDue ) == PING_QUESTIONS )
        return;
    *xDue = { xDue->m_pxServer, Mireo_UdpSocket::GetUnguessableNumber(), uMilliseconds, xDue->m_iAsked + 1 };
    m_xSocket.Send( xDue->m_pxServer->m_xAddress, Mireo_NetQuery::WriteQuestion( xDue->m_uNumber ) );
}

void Mireo_NetPing::TakeAnswers( uint32_t uMilliseconds )
{
    uint8_t aucBuffer[Mireo_NetQuery::MAX_SIZE];
    Mireo_NetAddress xFrom;
    while ( const auto xDatagram = m_xSocket.Receive( aucBuffer, xFrom ) )
    {
        const std::optional<Mireo_NetQuery::Answer> xAnswer = Mireo_NetQuery::ReadAnswer( *xDatagram );
        const auto xAsked = std::ranges::find_if( m_axQuestions, [&]( const Question& x ) {
            // Number and address must both fit. A new question replaces the number, so a late
            // answer to the one before no longer counts.
            return xAnswer && x.m_iAsked > 0 && x.m_uNumber == xAnswer->m_uQuestion && x.m_pxServer->m_xAddress == xFrom;
        } );
        if ( xAsked == m_axQuestions.end() )
            continue;
        // At least 1, because 0 stands for a server that hasn't answered.
        const int iPing = std::max( static_cast<int>( uMilliseconds - xAsked->m_uTime ), 1 );
        int& iLeast = xAsked->m_pxServer->m_iPing;
        iLeast = iLeast == 0 ? iPing : std::min( iLeast, iPing );
    }
}
