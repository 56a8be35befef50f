// Strangers send the service what no game would: it stays up, keeps to its limits, and still serves who behaves.
// VANTAR_FUZZ=1000 makes a long run of it.

#include "Network/Mireo_UdpSocket.h"
#include "Service/Service_Protocol.h"
#include "Test_RawLine.h"
#include "Test_RunningService.h"

#include <arpa/inet.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

using Json = Service_Json::Json;

namespace
{
std::string MakePost( const std::string& xBody, const std::string& xHeaders = {} )
{
    return Test_RawLine::MakePost( Service_Protocol::STATUS, xBody, xHeaders );
}

// Asks over a link of its own, so the answer does not depend on what became of the connections
// that were misused before.
void ExpectServed()
{
    Mireo_NetLink xLink;
    EXPECT_TRUE( Service_Json::GetFlag( Test_Ask( xLink, Service_Protocol::STATUS, Json::object() ), "open" ) );
}
}

// Each case is a complete request with the status it must get; afterwards an ordinary question
// shows that the service still runs.
TEST( ServiceBadInput, RequestsBeyondTheLimitsAreRefused )
{
    const Test_RunningService xService;
    std::string xChunks =
        std::string( "POST " ) + Service_Protocol::STATUS + " HTTP/1.1\r\nHost: x\r\nTransfer-Encoding: chunked\r\n\r\n";
    // A size of 400 is hexadecimal, as chunks have it: 1024 bytes. A hundred of them make 102400
    // bytes with no length announced beforehand, and the closing chunk is missing, so the 413 has
    // to come while the body is still being read.
    for ( int i = 0; i < 100; ++i )
        xChunks += "400\r\n" + std::string( 0x400, ' ' ) + "\r\n";

    // Depth alone is no reason to refuse: 4000 brackets that are closed again within an object get
    // 200, while the same number left open is no JSON and gets 400. A sound text that is no
    // object, such as [1], gets 400 too.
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
        // A connection for each case, so one that is closed after a refusal does not spoil the
        // next.
        Test_RawLine xLine( xService.GetPort() );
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
    auto pxLine = std::make_unique<Test_RawLine>( xService.GetPort() );
    Test_Fuzz( aucSound, 300, [&]( std::span<const uint8_t> aucDamaged ) {
        // The same connection is used for as long as it takes bytes, so damaged requests also
        // follow upon the remains of earlier ones. When sending fails a new one is made, and the
        // request that failed is not repeated.
        if ( !pxLine->Send( { reinterpret_cast<const char*>( aucDamaged.data() ), aucDamaged.size() } ) )
            pxLine = std::make_unique<Test_RawLine>( xService.GetPort() );
        // What comes back is read and thrown away, since a damaged request may have any answer;
        // only ExpectServed judges in the end.
        pxLine->Receive();
    } );

    Mireo_UdpSocket xSocket;
    ASSERT_TRUE( xSocket.Open( {} ) );
    for ( const std::string xMark : { "\xFE\xFDH", "\xFD\xFC\x1E\x66\x6A\xB2" } )
    {
        // The zero bytes are added as single characters, because a literal would end at them. With
        // the first mark of 3 bytes the datagram has 3 + 20 + 9 + 5 = 37 bytes, with the second
        // 40.
        const std::string xDatagram = xMark + std::string( 20, '\1' ) + "hostname" + '\0' + "Home" + '\0';
        Test_Fuzz( { reinterpret_cast<const uint8_t*>( xDatagram.data() ), xDatagram.size() }, 5000,
                   [&]( std::span<const uint8_t> aucDamaged ) {
                       xSocket.Send( { Mireo_NetAddress::LOOPBACK, xService.GetPort() }, aucDamaged );
                   } );
    }
    ExpectServed();
}

TEST( ServiceBadInput, ConnectionsOfOneAddressKeepNobodyElseOut )
{
    rlimit xFiles = {};
    getrlimit( RLIMIT_NOFILE, &xFiles );
    // The test holds 2100 sockets at once, more than the soft limit often allows. Raising it up to
    // the hard limit needs no special rights; it stays raised for the rest of the process.
    xFiles.rlim_cur = xFiles.rlim_max;
    setrlimit( RLIMIT_NOFILE, &xFiles );

    const Test_RunningService xService;
    sockaddr_in xElsewhere = {};
    xElsewhere.sin_family = AF_INET;
    // One is added before the bytes are swapped, which gives 127.0.0.2. The port stays 0, so the
    // system picks a free one for each socket.
    xElsewhere.sin_addr.s_addr = htonl( INADDR_LOOPBACK + 1 );
    sockaddr_in xAddress = {};
    xAddress.sin_family = AF_INET;
    xAddress.sin_addr.s_addr = htonl( INADDR_LOOPBACK );
    xAddress.sin_port = htons( xService.GetPort() );
    std::vector<int> aiSockets( 2100 ); // more than it takes in all
    for ( int& iSocket : aiSockets )
    {
        iSocket = socket( AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0 );
        ASSERT_EQ( bind( iSocket, reinterpret_cast<const sockaddr*>( &xElsewhere ), sizeof( xElsewhere ) ), 0 );
        ASSERT_EQ( connect( iSocket, reinterpret_cast<const sockaddr*>( &xAddress ), sizeof( xAddress ) ), 0 );
    }
    ExpectServed();
    std::ranges::for_each( aiSockets, close );
}

TEST( ServiceBadInput, WhoDoesNotReadIsCutOffAlone )
{
    // With its usual settings the service takes only a few of many lines said in a row, and the
    // loop below needs each of them accepted.
    const Test_RunningService xService( { "--no-limits" } );
    const auto fnEnter = [&]( Test_RawLine& xEvents, const char* szName ) {
        const Json xNickname = { { "nickname", szName } };
        EXPECT_TRUE( xEvents.Send( Test_RawLine::MakePost( Service_Protocol::LOBBY, xNickname.dump() ) ) );
        std::string xWelcome;
        EXPECT_TRUE( Test_Await( [&] { return ( xWelcome += xEvents.Receive() ).find( '}' ) != std::string::npos; } ) );
        // The headers of the answer stand before the event, so the text is cut from the first
        // opening brace to the first closing one. That works as long as the welcome has no object
        // within it.
        const size_t uFrom = xWelcome.find( '{' );
        const Json xEvent = Json::parse( xWelcome.substr( uFrom, xWelcome.find( '}' ) + 1 - uFrom ), nullptr, false );
        return Service_Json::GetText( xEvent, "token" );
    };
    // After its welcome nothing is read from the sleeper's line any more, so whatever the room
    // hears piles up there.
    Test_RawLine xSleeper( xService.GetPort() ), xEvents( xService.GetPort() );
    const std::string xSleepersToken = fnEnter( xSleeper, "Sleeper" ), xToken = fnEnter( xEvents, "Ann" );
    Mireo_NetLink xCommands;
    // Both must be in the same room: Ann's lines then go to the sleeper too, and Ann is told when
    // he has left.
    for ( const std::string& xWho : { xSleepersToken, xToken } )
        Test_Ask( xCommands, Service_Protocol::LOBBY_DO, { { "token", xWho }, { "command", "join" }, { "room", 1 } } );

    const Json xLine = { { "token", xToken }, { "command", "say" }, { "text", std::string( 700, 'x' ) } };
    std::string xHeard;
    int iLines = 0;
    // At most 5000 lines of 700 letters, some 3.5 million bytes, may be said before the sleeper is
    // dropped. The lines hold nothing but x, so "left" can come only from an event.
    for ( ; iLines < 5000 && xHeard.find( "left" ) == std::string::npos; ++iLines )
    {
        // The speaker must get code 0 for each line, also while the sleeper's share cannot be
        // delivered.
        ASSERT_EQ( Service_Json::GetNumber( Test_Ask( xCommands, Service_Protocol::LOBBY_DO, xLine ), "code", -1 ), 0 );
        // The last ten characters are kept, for a word may come in two pieces: after "le" the next
        // part brings "ft". The smaller of the two sizes is taken so that a short text does not
        // make the subtraction wrap.
        xHeard = xHeard.substr( xHeard.size() - std::min<size_t>( xHeard.size(), 10 ) ) + xEvents.Receive();
    }
    EXPECT_LT( iLines, 5000 );
}
