/*
 * Carries one HTTP request from its arrival to its single reply. The constructor reads the
 * caller's address, the path and the question, which is the body of a POST or else the query
 * string. Reply and AnswerEvents both take m_pxRequest out of the object, and the null left behind
 * marks it as answered. The destructor relies on that mark: it refuses with 500 when nobody has
 * answered before.
 */
#include "Service/Service_Call.h"

#include <event2/buffer.h>
#include <event2/http.h>
#include <event2/keyvalq_struct.h>

#include <arpa/inet.h>

#include <utility>

namespace
{
constexpr char JSON_TYPE[] = "application/json";
constexpr char TEXT_TYPE[] = "text/plain; charset=utf-8";

// Gives 0 for a peer without an address or with one that isn't IPv4.
uint32_t FindCaller( evhttp_request* pxRequest )
{
    char* szAddress = nullptr;
    uint16_t usPort = 0;
    evhttp_connection_get_peer( evhttp_request_get_connection( pxRequest ), &szAddress, &usPort );
    in_addr xAddress = {};
    return szAddress && inet_pton( AF_INET, szAddress, &xAddress ) == 1 ? ntohl( xAddress.s_addr ) : 0;
}
}

Service_Call::Service_Call( evhttp_request* pxRequest ) : m_pxRequest( pxRequest ), m_uCaller( FindCaller( pxRequest ) )
{
    const evhttp_uri* const pxAddress = evhttp_request_get_evhttp_uri( pxRequest );
    const char* const szPath = pxAddress ? evhttp_uri_get_path( pxAddress ) : nullptr;
    m_xPath = szPath ? szPath : "";
    ReadQuestion();
}

Service_Call::~Service_Call()
{
    Refuse( HTTP_INTERNAL );
}

void Service_Call::ReadQuestion()
{
    if ( evhttp_request_get_command( m_pxRequest ) == EVHTTP_REQ_POST )
    {
        evbuffer* const pxBody = evhttp_request_get_input_buffer( m_pxRequest );
        std::string xBody( evbuffer_get_length( pxBody ), '\0' );
        evbuffer_remove( pxBody, xBody.data(), xBody.size() );
        // With exceptions switched off, a body that is no JSON becomes a discarded value, so
        // IsGood says false instead of a throw leaving the constructor.
        m_xQuestion = Json::parse( xBody, nullptr, false );
        return;
    }

    m_xQuestion = Json::object();
    const evhttp_uri* const pxAddress = evhttp_request_get_evhttp_uri( m_pxRequest );
    const char* const szQuestion = pxAddress ? evhttp_uri_get_query( pxAddress ) : nullptr;
    evkeyvalq xValues = {};
    if ( !szQuestion || evhttp_parse_query_str( szQuestion, &xValues ) != 0 )
        return;
    // A name that comes twice keeps its last value: a=1&a=2 gives a the text 2.
    for ( const evkeyval* px = xValues.tqh_first; px; px = px->next.tqe_next )
        m_xQuestion[px->key] = px->value;
    evhttp_clear_headers( &xValues );
}

std::string Service_Call::GetCallerText() const
{
    const in_addr xAddress = { htonl( m_uCaller ) };
    char szText[INET_ADDRSTRLEN] = {};
    inet_ntop( AF_INET, &xAddress, szText, sizeof( szText ) );
    return szText;
}

void Service_Call::Answer( const Json& xAnswer )
{
    Reply( HTTP_OK, JSON_TYPE, Service_Json::Write( xAnswer ) );
}

void Service_Call::AnswerText( const std::string& xText )
{
    Reply( HTTP_OK, TEXT_TYPE, xText );
}

void Service_Call::Refuse( int iStatus )
{
    Reply( iStatus, TEXT_TYPE, {} );
}

void Service_Call::Reply( int iStatus, const char* szType, const std::string& xBody )
{
    // Cleared before sending, since evhttp_send_reply takes the request over and it mustn't be
    // touched afterwards.
    evhttp_request* const pxRequest = std::exchange( m_pxRequest, nullptr );
    if ( !pxRequest )
        return;
    evbuffer* const pxBuffer = evbuffer_new();
    evbuffer_add( pxBuffer, xBody.data(), xBody.size() );
    evhttp_add_header( evhttp_request_get_output_headers( pxRequest ), "Content-Type", szType );
    evhttp_send_reply( pxRequest, iStatus, nullptr, pxBuffer ); // frees the request
    evbuffer_free( pxBuffer );
}

std::shared_ptr<Service_Stream> Service_Call::AnswerEvents( std::function<void()> fnOnClosed )
{
    // The stream now holds the request, so the destructor finds null and sends no 500.
    return Service_Stream::Open( std::exchange( m_pxRequest, nullptr ), std::move( fnOnClosed ) );
}
