#include "Service/Service_Stream.h"

#include "Service/Service_Protocol.h"

#include <event2/buffer.h>
#include <event2/bufferevent.h>
#include <event2/event.h>
#include <event2/http.h>

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>

#include <cstdio>
#include <utility>

namespace
{
// Who is further behind doesn't read. A room full of games, which are all told at once, must fit in.
constexpr size_t MAX_UNSENT = 512 * 1024;
constexpr int SYSTEM_BUFFER = 64 * 1024; // of the same; by itself it grows to megabytes

bufferevent* GetLine( evhttp_request* pxRequest )
{
    return evhttp_connection_get_bufferevent( evhttp_request_get_connection( pxRequest ) );
}
}

Service_Stream::Service_Stream( evhttp_request* pxRequest, std::function<void()> fnOnClosed )
    : m_pxRequest( pxRequest ), m_fnOnClosed( std::move( fnOnClosed ) )
{
}

std::shared_ptr<Service_Stream> Service_Stream::Open( evhttp_request* pxRequest, std::function<void()> fnOnClosed )
{
    const std::shared_ptr<Service_Stream> pxStream( new Service_Stream( pxRequest, std::move( fnOnClosed ) ) );
    pxStream->m_pxSelf = pxStream;

    // The caller has no more to say, so his silence means nothing. That he takes what he is sent is what counts.
    bufferevent* const pxLine = GetLine( pxRequest );
    bufferevent_set_timeouts( pxLine, nullptr, nullptr );
    constexpr unsigned int SILENCE_MS = Service_Protocol::STREAM_SILENCE_S * 1000;
    setsockopt( bufferevent_getfd( pxLine ), IPPROTO_TCP, TCP_USER_TIMEOUT, &SILENCE_MS, sizeof( SILENCE_MS ) );

    setsockopt( bufferevent_getfd( pxLine ), SOL_SOCKET, SO_SNDBUF, &SYSTEM_BUFFER, sizeof( SYSTEM_BUFFER ) );

    evhttp_connection* const pxConnection = evhttp_request_get_connection( pxRequest );
    evhttp_connection_set_closecb( pxConnection, &OnConnectionClosed, pxStream.get() );
    evhttp_add_header( evhttp_request_get_output_headers( pxRequest ), "Connection", "close" );
    evhttp_send_reply_start( pxRequest, HTTP_OK, "OK" );

    const auto fnSendNothing = []( evutil_socket_t, short, void* pThis ) {
        static_cast<Service_Stream*>( pThis )->SendLine( {} );
    };
    pxStream->m_pxTimer = event_new( evhttp_connection_get_base( pxConnection ), -1, EV_PERSIST, fnSendNothing, pxStream.get() );
    constexpr timeval INTERVAL = { Service_Protocol::EMPTY_EVENT_INTERVAL_S, 0 };
    event_add( pxStream->m_pxTimer, &INTERVAL );
    return pxStream;
}

Service_Stream::~Service_Stream()
{
    if ( m_pxTimer )
        event_free( m_pxTimer );
}

void Service_Stream::SendLine( const std::string& xLine )
{
    if ( !m_pxRequest )
        return;
    bufferevent* const pxLine = GetLine( m_pxRequest );
    if ( evbuffer_get_length( bufferevent_get_output( pxLine ) ) > MAX_UNSENT )
    {
        // The loop notices, and closes it: not here, where the sender may be going through a list that this one is in.
        shutdown( bufferevent_getfd( pxLine ), SHUT_RDWR );
        return;
    }
    // The framing of a chunk, as the library would do it, but in one piece: else each event is three records and three packets.
    char szLength[16];
    std::snprintf( szLength, sizeof( szLength ), "%zx\r\n", xLine.size() + 1 );
    const std::string xChunk = szLength + xLine + "\n\r\n";
    bufferevent_write( pxLine, xChunk.data(), xChunk.size() );
}

void Service_Stream::Close()
{
    const std::shared_ptr<Service_Stream> pxSelf = std::move( m_pxSelf );
    m_fnOnClosed = nullptr;
    evhttp_request* const pxRequest = std::exchange( m_pxRequest, nullptr );
    if ( !pxRequest )
        return;
    evhttp_connection_set_closecb( evhttp_request_get_connection( pxRequest ), nullptr, nullptr );
    evhttp_send_reply_end( pxRequest );
}

void Service_Stream::OnConnectionClosed( evhttp_connection*, void* pThis )
{
    const std::shared_ptr<Service_Stream> pxSelf = std::move( static_cast<Service_Stream*>( pThis )->m_pxSelf );
    evhttp_request* const pxRequest = std::exchange( pxSelf->m_pxRequest, nullptr );
    if ( !evhttp_request_get_connection( pxRequest ) ) // else it goes with its connection
        evhttp_request_free( pxRequest );
    if ( const std::function<void()> fnOnClosed = std::exchange( pxSelf->m_fnOnClosed, nullptr ) )
        fnOnClosed();
}
