/*
 * Plays the online service on a free local port over TLS. One thread accepts connections and gives
 * each a thread that reads requests and answers them with the current text. A request for the
 * lobby instead keeps its thread and offers its line as the stream, on which the test then speaks
 * from its own thread. The mutex guards the text and the stream; the end flag is looked at in all
 * loops, so that the destructor can join every thread.
 */
#include "Test_FalseService.h"

#include "Service/Service_Identity.h"
#include "Service/Service_Protocol.h"

#include <gtest/gtest.h>
#include <openssl/ssl.h>

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <csignal>

Test_FalseService::Test_FalseService() : m_pxIdentity( Service_Identity::Load( m_xFolder.GetPath() ) )
{
    // Writing to a connection that the game has closed would otherwise end the whole test program;
    // so it merely fails.
    std::signal( SIGPIPE, SIG_IGN );
    m_iListener = socket( AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0 );
    sockaddr_in xAddress = {};
    xAddress.sin_family = AF_INET;
    xAddress.sin_addr.s_addr = htonl( INADDR_LOOPBACK );
    socklen_t uSize = sizeof( xAddress );
    EXPECT_EQ( bind( m_iListener, reinterpret_cast<sockaddr*>( &xAddress ), uSize ), 0 );
    EXPECT_EQ( listen( m_iListener, 16 ), 0 );
    // It was bound to port 0, and the port that the system chose must be known before the settings
    // can name it.
    getsockname( m_iListener, reinterpret_cast<sockaddr*>( &xAddress ), &uSize );
    m_xSettings.Set( "OnlineService", "127.0.0.1:" + std::to_string( ntohs( xAddress.sin_port ) ) );
    m_xSettings.Set( "OnlineServiceKey", Service_Identity::GetFingerprint( m_pxIdentity ) );
    m_xListening = std::thread( [this] { Listen(); } );
}

Test_FalseService::~Test_FalseService()
{
    m_bEnd = true;
    // The listening thread goes first, since it alone adds to the list of threads. The identity is
    // freed when no line uses it any more.
    m_xListening.join();
    for ( std::thread& xThread : m_axThreads )
        xThread.join();
    close( m_iListener );
    SSL_CTX_free( m_pxIdentity );
}

void Test_FalseService::Listen()
{
    for ( pollfd xWaiting = { m_iListener, POLLIN, 0 }; !m_bEnd; )
    {
        // The connection is accepted here, while the capture is made, and not in the new thread.
        // Waiting at most 50 ms lets the end be noticed.
        if ( poll( &xWaiting, 1, 50 ) > 0 )
            m_axThreads.emplace_back( [this, iSocket = accept( m_iListener, nullptr, nullptr )] { Serve( iSocket ); } );
    }
}

// A request comes in one piece, for the game sends it so.
void Test_FalseService::Serve( int iSocket )
{
    const timeval xPatience = { 0, 50000 };
    setsockopt( iSocket, SOL_SOCKET, SO_RCVTIMEO, &xPatience, sizeof( xPatience ) );
    SSL* const pxLine = SSL_new( m_pxIdentity );
    SSL_set_fd( pxLine, iSocket );
    while ( SSL_accept( pxLine ) != 1 && SSL_get_error( pxLine, -1 ) == SSL_ERROR_WANT_READ && !m_bEnd )
        continue;

    char acRequest[8192];
    for ( int iRead = 0; !m_bEnd && iRead >= 0; )
    {
        iRead = SSL_read( pxLine, acRequest, sizeof( acRequest ) );
        if ( iRead > 0 )
            Answer( pxLine, { acRequest, static_cast<size_t>( iRead ) } );
        else if ( SSL_get_error( pxLine, iRead ) == SSL_ERROR_WANT_READ )
            iRead = 0;
        else
            iRead = -1;
    }
    SSL_free( pxLine );
    close( iSocket );
}

// The lobby's stream belongs to whoever speaks there, until it ends.
void Test_FalseService::Answer( ssl_st* pxLine, std::string_view xRequest )
{
    const auto fnWrite = [=]( const std::string& xReply ) {
        SSL_write( pxLine, xReply.data(), static_cast<int>( xReply.size() ) );
    };
    std::unique_lock xLock( m_xMutex );
    if ( !xRequest.starts_with( std::string( "POST " ) + Service_Protocol::LOBBY + " HTTP" ) )
        return fnWrite( "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string( m_xAnswer.size() ) + "\r\n\r\n" + m_xAnswer );
    // No length is given, so the answer goes on until the connection ends.
    fnWrite( "HTTP/1.1 200 OK\r\n\r\n" );
    m_pxStream = pxLine;
    // Staying here keeps Serve from reading on this line while Say writes to it, for two threads
    // must not use one SSL object at once. The lock is let go for a millisecond each time so that
    // Say and EndStream get in.
    while ( m_pxStream == pxLine && !m_bEnd )
    {
        xLock.unlock();
        std::this_thread::sleep_for( std::chrono::milliseconds( 1 ) );
        xLock.lock();
    }
}

void Test_FalseService::SetAnswer( const std::string& xAnswer )
{
    const std::lock_guard xLock( m_xMutex );
    m_xAnswer = xAnswer;
}

bool Test_FalseService::HasStream()
{
    const std::lock_guard xLock( m_xMutex );
    return m_pxStream != nullptr;
}

void Test_FalseService::Say( const std::string& xBytes )
{
    const std::lock_guard xLock( m_xMutex );
    if ( m_pxStream && !xBytes.empty() )
        SSL_write( m_pxStream, xBytes.data(), static_cast<int>( xBytes.size() ) );
}

void Test_FalseService::EndStream()
{
    const std::lock_guard xLock( m_xMutex );
    // The socket is shut down but not closed, as Serve still owns it: its next read fails, and it
    // closes the socket itself.
    if ( m_pxStream )
        shutdown( SSL_get_fd( m_pxStream ), SHUT_RDWR );
    m_pxStream = nullptr;
}
