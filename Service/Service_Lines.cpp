/*
 * Keeps a Line for each TLS connection, and ends those that are too many for their address or too
 * slow to ask. Add makes a Line before its socket is there, and CheckNew looks up the caller once
 * the loop has gone on. End just shuts the socket down: the loop then frees the connection with
 * its session, and the callback from GetIndex removes the Line. That callback reaches back into
 * this object, which must therefore outlast the sessions.
 */
#include "Service/Service_Lines.h"

#include <event2/bufferevent_ssl.h>
#include <event2/event.h>
#include <event2/http.h>
#include <event2/listener.h>
#include <openssl/ssl.h>

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>

#include <algorithm>

namespace
{
constexpr size_t MAX_UNREAD = 16 * 1024; // bytes that a caller may send ahead; more than the largest question
constexpr std::chrono::seconds QUESTION_LIMIT{ 30 };
constexpr int MOST_NEW = 32; // more wait in the system's queue, or one address would have all of the program's files for a moment

uint32_t FindCaller( int iSocket )
{
    sockaddr_in xAddress = {};
    socklen_t uSize = sizeof( xAddress );
    return getpeername( iSocket, reinterpret_cast<sockaddr*>( &xAddress ), &uSize ) == 0 ? ntohl( xAddress.sin_addr.s_addr ) : 0;
}

// The loop notices, and frees it.
void End( bufferevent* pxEvents )
{
    // Not freed here: the HTTP connection still uses it, and the loops over m_axLines that call
    // this must not lose an element under way.
    shutdown( bufferevent_getfd( pxEvents ), SHUT_RDWR );
}
}

Service_Lines::Service_Lines( event_base* pxLoop, ssl_ctx_st* pxIdentity, int iMostOfAddress )
    : m_pxLoop( pxLoop ), m_pxIdentity( pxIdentity ), m_iMostOfAddress( iMostOfAddress )
{
}

// A line ends with its TLS session, which is all of it that tells when it does.
int Service_Lines::GetIndex()
{
    const auto fnFree = []( void*, void* pLine, CRYPTO_EX_DATA*, int, long, void* ) {
        if ( const auto* const pxLine = static_cast<Line*>( pLine ) )
            pxLine->m_xAll.m_axLines.remove_if( [=]( const Line& x ) { return &x == pxLine; } );
    };
    static const int s_iIndex = SSL_get_ex_new_index( 0, nullptr, nullptr, nullptr, fnFree );
    return s_iIndex;
}

bufferevent* Service_Lines::Add()
{
    SSL* const pxSecure = SSL_new( m_pxIdentity );
    Line& xLine = m_axLines.emplace_back( *this );
    SSL_set_ex_data( pxSecure, GetIndex(), &xLine );
    xLine.m_pxEvents = bufferevent_openssl_socket_new( m_pxLoop, -1, pxSecure, BUFFEREVENT_SSL_ACCEPTING, BEV_OPT_CLOSE_ON_FREE );
    // A peer that hangs up without closing TLS properly counts as gone, not as an error.
    bufferevent_openssl_set_allow_dirty_shutdown( xLine.m_pxEvents, 1 );
    bufferevent_setwatermark( xLine.m_pxEvents, EV_READ, 0, MAX_UNREAD );

    // It gets its socket when this has returned.
    const auto fnCheck = []( evutil_socket_t, short, void* pThis ) { static_cast<Service_Lines*>( pThis )->CheckNew(); };
    // The first newcomer orders one CheckNew for all that arrive before it runs.
    if ( ++m_iNew == 1 )
        event_base_once( m_pxLoop, -1, EV_TIMEOUT, fnCheck, this, nullptr );
    if ( m_iNew == MOST_NEW )
        evconnlistener_disable( m_pxListener );
    return xLine.m_pxEvents;
}

void Service_Lines::CheckNew()
{
    if ( std::exchange( m_iNew, 0 ) >= MOST_NEW )
        evconnlistener_enable( m_pxListener );
    for ( Line& xLine : m_axLines )
    {
        if ( xLine.m_uCaller != 0 )
            continue;
        xLine.m_uCaller = FindCaller( bufferevent_getfd( xLine.m_pxEvents ) );
        // The count includes this line: with a limit of 8 the ninth is ended and the earlier ones
        // stay.
        if ( std::ranges::count( m_axLines, xLine.m_uCaller, &Line::m_uCaller ) > m_iMostOfAddress )
            End( xLine.m_pxEvents );
    }
}

void Service_Lines::OnQuestion( evhttp_request* pxRequest )
{
    bufferevent* const pxEvents = evhttp_connection_get_bufferevent( evhttp_request_get_connection( pxRequest ) );
    auto* const pxLine = static_cast<Line*>( SSL_get_ex_data( bufferevent_openssl_get_ssl( pxEvents ), GetIndex() ) );
    pxLine->m_bAnswering = true;
    const auto fnAnswered = []( evhttp_request*, void* pLine ) {
        static_cast<Line*>( pLine )->m_bAnswering = false;
        static_cast<Line*>( pLine )->m_xSince = std::chrono::steady_clock::now();
    };
    // The time for the next question runs from the end of this answer.
    evhttp_request_set_on_complete_cb( pxRequest, fnAnswered, pxLine );
}

void Service_Lines::EndSlow()
{
    const auto xLongAgo = std::chrono::steady_clock::now() - QUESTION_LIMIT;
    for ( const Line& xLine : m_axLines )
    {
        // An answer under way, such as a stream of events, may last beyond the limit.
        if ( !xLine.m_bAnswering && xLine.m_xSince < xLongAgo )
            End( xLine.m_pxEvents );
    }
}
