/*
 * Runs one event loop that takes HTTP requests and UDP datagrams on the same port number and calls
 * timers. The constructor readies the folder, the database, the identity and the sockets, in that
 * order; other classes then register handlers, and Run starts the worker and dispatches until a
 * signal comes. Requests enter at Take and datagrams at TakeDatagrams, which find the handler in
 * the maps that Serve and Hear fill. Slow work goes to the worker through WorkAside. The counters
 * of the current minute are shared by Take and the handlers' own limits.
 */
#include "Service/Service_Server.h"

#include "Service/Service_Identity.h"
#include "Service/Service_Lines.h"
#include "Service/Service_Protocol.h"
#include "Service/Service_Worker.h"

#include <event2/event.h>
#include <event2/http.h>
#include <event2/listener.h>
#include <event2/thread.h>
#include <openssl/ssl.h>

#include <arpa/inet.h>
#include <fcntl.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/file.h>
#include <sys/resource.h>
#include <sys/stat.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <map>
#include <optional>
#include <stdexcept>
#include <utility>

namespace
{
constexpr rlim_t MAX_CONNECTIONS = 2048;
constexpr rlim_t OTHER_FILES = 64;
constexpr int MAX_HEADERS = 4096;    // bytes
constexpr int MAX_WAITING = 1024;    // callers who aren't let in yet; beyond, they must try again after a second
constexpr int SILENCE_LIMIT_S = 30;  // of a connection that is no stream
constexpr int LINES_OF_ADDRESS = 64; // a player needs three or four; some play behind one router
constexpr int LINE_CHECK_MS = 1000;
constexpr int REQUESTS_PER_MINUTE = 1200;
constexpr size_t MAX_COUNTED = 65536;      // addresses in a minute; datagrams may bear false ones, and then all are forgotten
constexpr int MAX_DATAGRAMS_AT_ONCE = 256; // then requests have their turn

// The deleter behind Owned: unique_ptr picks the overload for its type, so each library object is
// released by its own function.
struct Listening
{
    void operator()( event_base* px ) const { event_base_free( px ); }
    void operator()( evhttp* px ) const { evhttp_free( px ); }
    void operator()( event* px ) const { event_free( px ); }
    void operator()( SSL_CTX* px ) const { SSL_CTX_free( px ); }
};
template <class T> using Owned = std::unique_ptr<T, Listening>;

// Two services would spoil each other's writing. The lock lasts as long as the process.
void TakeFolder( const std::filesystem::path& xFolder )
{
    // The descriptor has to stay open, since closing it would drop the lock. LOCK_NB fails at once
    // where a second service would otherwise wait, and O_CLOEXEC keeps the lock from being
    // inherited by a program that is started from here.
    const int iFolder = open( xFolder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC );
    if ( iFolder < 0 || flock( iFolder, LOCK_EX | LOCK_NB ) != 0 )
        throw std::runtime_error( xFolder.string() + " can't be used, or is another service's already" );
}

// Called from the constructor's initializer list, and hands its argument through so that it can
// be. m_xOptions is declared before m_xStore and m_pxMachine, so the folder exists and is locked,
// and the umask is set, before the database file is opened. Reordering those members would break
// this.
const Service_Server::Options& Prepare( const Service_Server::Options& xOptions )
{
    std::filesystem::create_directories( xOptions.m_xData );
    chmod( xOptions.m_xData.c_str(), 0700 );
    TakeFolder( xOptions.m_xData );
    umask( 0077 ); // accounts and keys are nobody else's business

    rlimit xFiles = {};
    getrlimit( RLIMIT_NOFILE, &xFiles );
    // 2048 connections and 64 other files make 2112. Where the hard limit is lower, say 1024, that
    // is taken instead, as a process can't go beyond it without privilege.
    xFiles.rlim_cur = std::min( MAX_CONNECTIONS + OTHER_FILES, xFiles.rlim_max );
    setrlimit( RLIMIT_NOFILE, &xFiles );
    // Writing to a connection that the other side has closed must give an error, not end the
    // process.
    std::signal( SIGPIPE, SIG_IGN );
    // Has to come before event_base_new in Machine: a loop made earlier gets no locks, and other
    // threads couldn't wake it.
    evthread_use_pthreads();
    return xOptions;
}
}

// Members are destroyed from the last to the first, so the events, the worker and the HTTP server
// go before the loop they are attached to. Keep m_pxLoop above them.
struct Service_Server::Machine
{
    // Each one is held by pointer, because its event keeps the address: it must not move when the
    // vector grows.
    struct Timer
    {
        std::function<void()> m_fnHandler;
        Owned<event> m_pxEvent;
    };
    struct Tries
    {
        // Minute of the steady clock that all the counts belong to.
        int64_t m_lMinute = 0;
        std::map<std::string_view, std::map<uint32_t, int>> m_xCounts; // of each thing that is counted, by address
    };

    std::optional<Service_Lines> m_xLines; // ends after the loop, which may hold the last connections
    Owned<event_base> m_pxLoop{ event_base_new() };
    Owned<SSL_CTX> m_pxIdentity;
    Owned<evhttp> m_pxHttp{ evhttp_new( m_pxLoop.get() ) };
    Mireo_UdpSocket m_xDatagrams;
    Owned<event> m_pxDatagramEvent;
    std::unique_ptr<Service_Worker> m_pxWorker;
    std::map<std::string, std::function<void( const Call& )>, std::less<>> m_xRequests;
    std::map<std::string, std::function<void( Mireo_NetAddress, Bytes )>> m_xHearers;
    std::vector<std::unique_ptr<Timer>> m_axTimers;
    std::array<Owned<event>, 2> m_apxEnds;
    Tries m_xTries;

    void HearSignals();
    void Listen( const std::string& xAddress, uint16_t usPort );
    bool Bind( const std::string& xAddress, uint16_t usPort );
    void Take( evhttp_request* pxRequest, bool bLimits );
    void TakeDatagrams();
    int& GetTries( uint32_t uCaller, const char* szWhat );
};

// ---- Life ----

Service_Server::Service_Server( const Options& xOptions )
    : m_xOptions( Prepare( xOptions ) ), m_xStore( xOptions.m_xData / "service.db" ), m_pxMachine( std::make_unique<Machine>() )
{
    m_pxMachine->HearSignals();
    m_pxMachine->m_pxIdentity.reset( Service_Identity::Load( xOptions.m_xData ) );
    evhttp* const pxHttp = m_pxMachine->m_pxHttp.get();
    evhttp_set_allowed_methods( pxHttp, EVHTTP_REQ_GET | EVHTTP_REQ_POST );
    evhttp_set_max_headers_size( pxHttp, MAX_HEADERS );
    evhttp_set_max_body_size( pxHttp, Service_Protocol::MAX_QUESTION );
    evhttp_set_timeout( pxHttp, SILENCE_LIMIT_S );

    // Made only now, because it needs the loaded identity. Without limits one address may have as
    // many connections as the service takes in all.
    m_pxMachine->m_xLines.emplace( m_pxMachine->m_pxLoop.get(), m_pxMachine->m_pxIdentity.get(),
                                   xOptions.m_bLimits ? LINES_OF_ADDRESS : static_cast<int>( MAX_CONNECTIONS ) );
    const auto fnMakeLine = []( event_base*, void* pLines ) { return static_cast<Service_Lines*>( pLines )->Add(); };
    evhttp_set_bevcb( pxHttp, fnMakeLine, &*m_pxMachine->m_xLines );
    Every( LINE_CHECK_MS, [this] { m_pxMachine->m_xLines->EndSlow(); } );
    // No path is registered with the library, so its general callback gets every request and Take
    // does the choosing.
    const auto fnTake = []( evhttp_request* pxRequest, void* pThis ) {
        const auto& xThis = *static_cast<Service_Server*>( pThis );
        xThis.m_pxMachine->Take( pxRequest, xThis.m_xOptions.m_bLimits );
    };
    evhttp_set_gencb( pxHttp, fnTake, this );
    // Comes last: Bind uses m_xLines, and callers should find everything else set up.
    m_pxMachine->Listen( xOptions.m_xListen, xOptions.m_usPort );
}

Service_Server::~Service_Server() = default;

// Before the service can be seen from outside: whoever has started it may end it then. The loop hears of it when it begins.
void Service_Server::Machine::HearSignals()
{
    const auto fnEnd = []( evutil_socket_t, short, void* pLoop ) { event_base_loopbreak( static_cast<event_base*>( pLoop ) ); };
    for ( size_t u = 0; u < m_apxEnds.size(); ++u )
    {
        m_apxEnds[u].reset( evsignal_new( m_pxLoop.get(), u == 0 ? SIGTERM : SIGINT, fnEnd, m_pxLoop.get() ) );
        event_add( m_apxEnds[u].get(), nullptr );
    }
}

// Game servers and NAT negotiation are heard on the port that requests come to.
void Service_Server::Machine::Listen( const std::string& xAddress, uint16_t usPort )
{
    constexpr int PORTS_TRIED = 20; // one that is free for datagrams may be in use for the rest
    bool bDone = false;
    // A given port is tried once, as another try would ask for the same one. With port 0 each try
    // lets the system choose anew.
    for ( int iTry = 0; !bDone && iTry < ( usPort ? 1 : PORTS_TRIED ); ++iTry )
        bDone = Bind( xAddress, usPort );
    if ( !bDone )
        throw std::runtime_error( "can't listen on " + xAddress + ", port " + std::to_string( usPort ) );

    const auto fnTakeDatagrams = []( evutil_socket_t, short, void* pThis ) { static_cast<Machine*>( pThis )->TakeDatagrams(); };
    m_pxDatagramEvent.reset(
        event_new( m_pxLoop.get(), m_xDatagrams.GetDescriptor(), EV_READ | EV_PERSIST, fnTakeDatagrams, this ) );
    event_add( m_pxDatagramEvent.get(), nullptr );
}

// Opens the datagram socket first, then binds HTTP to the port it got; with port 0 this is how
// both come to share a number. The address must be an IPv4 number: a host name such as "localhost"
// gives false.
bool Service_Server::Machine::Bind( const std::string& xAddress, uint16_t usPort )
{
    in_addr xNumber = {};
    if ( inet_pton( AF_INET, xAddress.c_str(), &xNumber ) != 1 || !m_xDatagrams.Open( { ntohl( xNumber.s_addr ), usPort } ) )
        return false;
    evhttp_bound_socket* const pxBound =
        evhttp_bind_socket_with_handle( m_pxHttp.get(), xAddress.c_str(), m_xDatagrams.GetPort() );
    if ( !pxBound )
        return false;

    m_xLines->SetListener( evhttp_bound_socket_get_listener( pxBound ) );
    const int iYes = 1; // every connection takes it over; else an answer in two pieces waits for a receipt
    setsockopt( evhttp_bound_socket_get_fd( pxBound ), IPPROTO_TCP, TCP_NODELAY, &iYes, sizeof( iYes ) );
    listen( evhttp_bound_socket_get_fd( pxBound ), MAX_WAITING ); // a longer queue than it has by itself
    // The library calls this when accepting a connection fails, for example because no descriptors
    // are left.
    evconnlistener_set_error_cb( evhttp_bound_socket_get_listener( pxBound ), []( evconnlistener* pxListener, void* ) {
        // Too many are here. They wait a moment in the system's queue, rather than keep the loop busy.
        evconnlistener_disable( pxListener );
        constexpr timeval PAUSE = { 1, 0 };
        const auto fnGoOn = []( evutil_socket_t, short, void* p ) { evconnlistener_enable( static_cast<evconnlistener*>( p ) ); };
        // A one-time event, which the library frees by itself after it has fired.
        event_base_once( evconnlistener_get_base( pxListener ), -1, EV_TIMEOUT, fnGoOn, pxListener, &PAUSE );
    } );
    return true;
}

void Service_Server::Run()
{
    // The worker lives only while Run does, so WorkAside can be called from handlers but not while
    // hooks are being registered.
    m_pxMachine->m_pxWorker = std::make_unique<Service_Worker>( m_pxMachine->m_pxLoop.get() );
    event_base* const pxLoop = m_pxMachine->m_pxLoop.get();
    event_base_dispatch( pxLoop );

    // The order matters: the worker ends first, then one pass without waiting runs what it left
    // for the loop, while the requests concerned still exist. Only then does the HTTP server go,
    // with its connections.
    m_pxMachine->m_pxWorker.reset();
    event_base_loop( pxLoop, EVLOOP_NONBLOCK ); // what the worker has handed back
    m_pxMachine->m_pxHttp.reset();
}

// ---- Hooks ----

void Service_Server::Serve( const std::string& xPath, std::function<void( const Call& )> fnHandler )
{
    // A second handler for the same path replaces the first.
    m_pxMachine->m_xRequests[xPath] = std::move( fnHandler );
}

void Service_Server::Hear( const std::string& xFirstBytes, std::function<void( Mireo_NetAddress, Bytes )> fnHandler )
{
    m_pxMachine->m_xHearers[xFirstBytes] = std::move( fnHandler );
}

void Service_Server::Every( int iMilliseconds, std::function<void()> fnHandler )
{
    auto& pxTimer = m_pxMachine->m_axTimers.emplace_back( std::make_unique<Machine::Timer>() );
    pxTimer->m_fnHandler = std::move( fnHandler );
    const auto fnCall = []( evutil_socket_t, short, void* pTimer ) { static_cast<Machine::Timer*>( pTimer )->m_fnHandler(); };
    pxTimer->m_pxEvent.reset( event_new( m_pxMachine->m_pxLoop.get(), -1, EV_PERSIST, fnCall, pxTimer.get() ) );
    // Seconds and microseconds: 1500 ms become 1 s and 500000 µs.
    const timeval xInterval = { iMilliseconds / 1000, iMilliseconds % 1000 * 1000 };
    event_add( pxTimer->m_pxEvent.get(), &xInterval );
}

// ---- Requests and datagrams ----

void Service_Server::Machine::Take( evhttp_request* pxRequest, bool bLimits )
{
    // Finds the handler by path and passes the call on. The call is shared, so a handler may keep
    // a copy and answer after it has returned, as it must when it uses WorkAside.
    Service_Lines::OnQuestion( pxRequest );
    const Call pxCall = std::make_shared<Service_Call>( pxRequest );
    const auto xHandler = m_xRequests.find( pxCall->GetPath() );
    if ( xHandler == m_xRequests.end() )
        return pxCall->Refuse( HTTP_NOTFOUND );
    if ( !pxCall->IsGood() )
        return pxCall->Refuse( Service_Call::MAKES_NO_SENSE );
    // Only requests with a known path and good form get here and are counted. The 1200th of a
    // minute still passes, the 1201st is refused, and refused ones count too.
    if ( bLimits && ++GetTries( pxCall->GetCaller(), "request" ) > REQUESTS_PER_MINUTE )
        return pxCall->Refuse( Service_Call::TOO_MUCH );
    try
    {
        xHandler->second( pxCall );
    }
    catch ( const std::exception& xException )
    {
        std::fprintf( stderr, "%s: %s\n", pxCall->GetPath().c_str(), xException.what() );
        pxCall->Refuse( HTTP_INTERNAL );
    }
}

void Service_Server::Machine::TakeDatagrams()
{
    uint8_t aucBuffer[2048];
    Mireo_NetAddress xFrom;
    // Stops when nothing is left to receive. After 256 the rest stays in the socket, which is
    // still readable, so the loop calls again after its other events.
    for ( int iTaken = 0; iTaken < MAX_DATAGRAMS_AT_ONCE; ++iTaken )
    {
        const auto xDatagram = m_xDatagrams.Receive( aucBuffer, xFrom );
        if ( !xDatagram )
            return;
        const std::string_view xBytes( reinterpret_cast<const char*>( xDatagram->data() ), xDatagram->size() );
        // The map is sorted and the first match wins, so a shorter beginning comes before a longer
        // one: with "ab" and "abc" registered, "abcd" goes to "ab". A datagram that matches none
        // is dropped. The handler must copy bytes it wants to keep beyond the call.
        const auto xHearer = std::ranges::find_if( m_xHearers, [&]( const auto& x ) { return xBytes.starts_with( x.first ); } );
        if ( xHearer != m_xHearers.end() )
            xHearer->second( xFrom, *xDatagram );
    }
}

// ---- For the handlers ----

uint16_t Service_Server::GetPort() const
{
    return m_pxMachine->m_xDatagrams.GetPort();
}

std::string Service_Server::GetFingerprint() const
{
    return Service_Identity::GetFingerprint( m_pxMachine->m_pxIdentity.get() );
}

void Service_Server::SendDatagram( Mireo_NetAddress xTo, Bytes aucDatagram )
{
    m_pxMachine->m_xDatagrams.Send( xTo, aucDatagram );
}

bool Service_Server::WorkAside( std::function<void()> fnWork, std::function<void()> fnThen )
{
    return m_pxMachine->m_pxWorker->Add( std::move( fnWork ), std::move( fnThen ) );
}

bool Service_Server::MayTry( uint32_t uCaller, const char* szWhat, int iPerMinute )
{
    // Counts first, then compares: with 3 a minute, the first three calls give true and the fourth
    // false. Without limits nothing is counted.
    return !m_xOptions.m_bLimits || ++m_pxMachine->GetTries( uCaller, szWhat ) <= iPerMinute;
}

bool Service_Server::HasTries( uint32_t uCaller, const char* szWhat, int iPerMinute )
{
    // Strictly less, because the next try isn't counted yet: with 3 a minute, it turns false once
    // three are.
    return !m_xOptions.m_bLimits || m_pxMachine->GetTries( uCaller, szWhat ) < iPerMinute;
}

// Gives the counter of one address for one thing, starting at 0. Use the reference at once: the
// next call may clear the map it points into. The name is kept as a view, not copied, hence the
// literal.
int& Service_Server::Machine::GetTries( uint32_t uCaller, const char* szWhat )
{
    const int64_t lMinute =
        std::chrono::duration_cast<std::chrono::minutes>( std::chrono::steady_clock::now().time_since_epoch() ).count();
    // Counts run by whole minutes, not over the last sixty seconds; a new minute drops them all.
    // The steady clock doesn't jump when the system's time is set.
    if ( m_xTries.m_lMinute != lMinute )
        m_xTries = { lMinute, {} };
    std::map<uint32_t, int>& xCounts = m_xTries.m_xCounts[szWhat];
    // Clears the counts of this one thing only.
    if ( xCounts.size() >= MAX_COUNTED ) // datagrams with made-up senders; they don't lift the limits on requests
        xCounts.clear();
    return xCounts[uCaller];
}
