// Strangers send the service what no game would: it stays up, keeps to its limits, and still serves who behaves.
// VANTAR_FUZZ=1000 makes a long run of it.

#include "Network/Mireo_UdpSocket.h"
#include "Service/Service_Protocol.h"
#include "Test_RunningService.h"

#include <arpa/inet.h>
#include <curl/curl.h>
#include <sys/socket.h>
#include <unistd.h>

using Json = Service_Json::Json;

namespace
{
// A line through TLS on which anything may be said.
class RawLine
{
public:
    explicit RawLine( uint16_t usPort ) : m_pxLine( curl_easy_init() )
    {
        const std::string xAddress = "https://127.0.0.1:" + std::to_string( usPort );
        curl_easy_setopt( m_pxLine, CURLOPT_URL, xAddress.c_str() );
        curl_easy_setopt( m_pxLine, CURLOPT_PROXY, "" );
        curl_easy_setopt( m_pxLine, CURLOPT_SSL_VERIFYPEER, 0L );
        curl_easy_setopt( m_pxLine, CURLOPT_SSL_VERIFYHOST, 0L );
        curl_easy_setopt( m_pxLine, CURLOPT_CONNECT_ONLY, 1L );
        EXPECT_EQ( curl_easy_perform( m_pxLine ), CURLE_OK );
    }
    ~RawLine() { curl_easy_cleanup( m_pxLine ); }
    RawLine( const RawLine& ) = delete;
    RawLine& operator=( const RawLine& ) = delete;

    // False once the service has hung up.
    bool Send( std::string_view xBytes )
    {
        while ( !xBytes.empty() )
        {
            size_t uSent = 0;
            const CURLcode eResult = curl_easy_send( m_pxLine, xBytes.data(), xBytes.size(), &uSent );
            if ( eResult != CURLE_OK && eResult != CURLE_AGAIN )
                return false;
            xBytes.remove_prefix( uSent );
            if ( uSent == 0 && !Receive().empty() ) // it has answered before the end, and reads no more
                return false;
        }
        return true;
    }

    std::string Receive() // what has come so far
    {
        char acBytes[4096];
        size_t uReceived = 0;
        curl_easy_recv( m_pxLine, acBytes, sizeof( acBytes ), &uReceived );
        return { acBytes, uReceived };
    }

    int AwaitStatus() // of the answer; 0 when it hangs up without one
    {
        std::string xAnswer;
        EXPECT_TRUE( Test_Await( [&] {
            char acBytes[4096];
            size_t uReceived = 0;
            const CURLcode eResult = curl_easy_recv( m_pxLine, acBytes, sizeof( acBytes ), &uReceived );
            xAnswer.append( acBytes, uReceived );
            return xAnswer.size() >= 12 || ( eResult != CURLE_AGAIN && uReceived == 0 );
        } ) );
        return xAnswer.size() >= 12 ? std::atoi( xAnswer.c_str() + 9 ) : 0;
    }

private:
    CURL* m_pxLine;
};

std::string MakePost( const std::string& xBody, const std::string& xHeaders = {} )
{
    return std::string( "POST " ) + Service_Protocol::STATUS + " HTTP/1.1\r\nHost: x\r\n" + xHeaders +
           "Content-Length: " + std::to_string( xBody.size() ) + "\r\n\r\n" + xBody;
}

void ExpectServed()
{
    Mireo_NetLink xLink;
    EXPECT_TRUE( Service_Json::GetFlag( Test_Ask( xLink, Service_Protocol::STATUS, Json::object() ), "open" ) );
}
}

TEST( ServiceBadInput, RequestsBeyondTheLimitsAreRefused )
{
    const Test_RunningService xService;
    std::string xChunks =
        std::string( "POST " ) + Service_Protocol::STATUS + " HTTP/1.1\r\nHost: x\r\nTransfer-Encoding: chunked\r\n\r\n";
    for ( int i = 0; i < 100; ++i )
        xChunks += "400\r\n" + std::string( 0x400, ' ' ) + "\r\n";

    const struct
    {
        const char* m_szWhat;
        std::string m_xRequest;
        int m_iStatus;
    } axCases[] = {
        { "a good one", MakePost( "{}" ), 200 },
        { "no JSON", MakePost( "{" ), 400 },
        { "no object", MakePost( "[1]" ), 400 },
        { "nested deeply", MakePost( std::string( 4000, '[' ) ), 400 },
        { "nested deeply and closed", MakePost( "{\"a\":" + std::string( 4000, '[' ) + std::string( 4000, ']' ) + "}" ), 200 },
        { "a long body", MakePost( std::string( 100000, ' ' ) ), 413 },
        { "a long body in pieces", xChunks, 413 },
        { "long headers", MakePost( "{}", "X: " + std::string( 100000, 'x' ) + "\r\n" ), 400 },
        { "another method", "DELETE / HTTP/1.1\r\nHost: x\r\n\r\n", 501 },
        { "a path that leads elsewhere", "GET /../../etc/passwd HTTP/1.1\r\nHost: x\r\n\r\n", 404 },
    };
    for ( const auto& [szWhat, xRequest, iStatus] : axCases )
    {
        RawLine xLine( xService.GetPort() );
        xLine.Send( xRequest );
        EXPECT_EQ( xLine.AwaitStatus(), iStatus ) << szWhat;
    }
    ExpectServed();
}

TEST( ServiceBadInput, DamagedRequestsAndDatagramsDoNoHarm )
{
    const Test_RunningService xService( { "--no-limits" } );
    const std::string xSound = MakePost( R"({"nickname":"Ann","number":1,"token":"x","rooms":[1,2.5,null]})" );
    const std::span aucSound( reinterpret_cast<const uint8_t*>( xSound.data() ), xSound.size() );
    auto pxLine = std::make_unique<RawLine>( xService.GetPort() );
    Test_Fuzz( aucSound, 300, [&]( std::span<const uint8_t> aucDamaged ) {
        if ( !pxLine->Send( { reinterpret_cast<const char*>( aucDamaged.data() ), aucDamaged.size() } ) )
            pxLine = std::make_unique<RawLine>( xService.GetPort() );
        pxLine->Receive();
    } );

    Mireo_UdpSocket xSocket;
    ASSERT_TRUE( xSocket.Open( {} ) );
    for ( const std::string xMark : { "\xFE\xFDH", "\xFD\xFC\x1E\x66\x6A\xB2" } )
    {
        const std::string xDatagram = xMark + std::string( 20, '\1' ) + "hostname" + '\0' + "Home" + '\0';
        Test_Fuzz( { reinterpret_cast<const uint8_t*>( xDatagram.data() ), xDatagram.size() }, 5000,
                   [&]( std::span<const uint8_t> aucDamaged ) {
                       xSocket.Send( { Mireo_NetAddress::LOOPBACK, xService.GetPort() }, aucDamaged );
                   } );
    }
    ExpectServed();
}

TEST( ServiceBadInput, SilentConnectionsKeepNobodyOut )
{
    const Test_RunningService xService;
    sockaddr_in xAddress = {};
    xAddress.sin_family = AF_INET;
    xAddress.sin_addr.s_addr = htonl( INADDR_LOOPBACK );
    xAddress.sin_port = htons( xService.GetPort() );
    std::vector<int> aiSockets( 900 );
    for ( int& iSocket : aiSockets )
    {
        iSocket = socket( AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0 );
        ASSERT_EQ( connect( iSocket, reinterpret_cast<const sockaddr*>( &xAddress ), sizeof( xAddress ) ), 0 );
    }
    ExpectServed();
    std::ranges::for_each( aiSockets, close );
}
