#include "Service/Test_RawLine.h"

#include "Service/Test_RunningService.h"

#include <curl/curl.h>

Test_RawLine::Test_RawLine( uint16_t usPort ) : m_pxLine( curl_easy_init() )
{
    const std::string xAddress = "https://127.0.0.1:" + std::to_string( usPort );
    curl_easy_setopt( m_pxLine, CURLOPT_URL, xAddress.c_str() );
    curl_easy_setopt( m_pxLine, CURLOPT_PROXY, "" );
    curl_easy_setopt( m_pxLine, CURLOPT_SSL_VERIFYPEER, 0L );
    curl_easy_setopt( m_pxLine, CURLOPT_SSL_VERIFYHOST, 0L );
    curl_easy_setopt( m_pxLine, CURLOPT_CONNECT_ONLY, 1L );
    EXPECT_EQ( curl_easy_perform( m_pxLine ), CURLE_OK );
}

Test_RawLine::~Test_RawLine()
{
    curl_easy_cleanup( m_pxLine );
}

std::string Test_RawLine::MakePost( const char* szPath, const std::string& xBody, const std::string& xHeaders )
{
    return std::string( "POST " ) + szPath + " HTTP/1.1\r\nHost: x\r\n" + xHeaders +
           "Content-Length: " + std::to_string( xBody.size() ) + "\r\n\r\n" + xBody;
}

bool Test_RawLine::Send( std::string_view xBytes )
{
    while ( !xBytes.empty() )
    {
        size_t uSent = 0;
        const CURLcode eResult = curl_easy_send( m_pxLine, xBytes.data(), xBytes.size(), &uSent );
        if ( eResult != CURLE_OK && eResult != CURLE_AGAIN )
            return false;
        xBytes.remove_prefix( uSent );
        if ( uSent == 0 && !Receive().empty() )
            return false;
    }
    return true;
}

std::string Test_RawLine::Receive()
{
    char acBytes[4096];
    size_t uReceived = 0;
    curl_easy_recv( m_pxLine, acBytes, sizeof( acBytes ), &uReceived );
    return { acBytes, uReceived };
}

int Test_RawLine::AwaitStatus()
{
    constexpr size_t NUMBER_AT = 9, NUMBER_END = 12; // "HTTP/1.1 200"
    std::string xAnswer;
    EXPECT_TRUE( Test_Await( [&] {
        char acBytes[4096];
        size_t uReceived = 0;
        const CURLcode eResult = curl_easy_recv( m_pxLine, acBytes, sizeof( acBytes ), &uReceived );
        xAnswer.append( acBytes, uReceived );
        return xAnswer.size() >= NUMBER_END || ( eResult != CURLE_AGAIN && uReceived == 0 );
    } ) );
    return xAnswer.size() >= NUMBER_END ? std::atoi( xAnswer.c_str() + NUMBER_AT ) : 0;
}

int Test_RawLine::GetSocket() const
{
    curl_socket_t iSocket = CURL_SOCKET_BAD;
    curl_easy_getinfo( m_pxLine, CURLINFO_ACTIVESOCKET, &iSocket );
    return iSocket;
}
