#include "Service/Service_Worker.h"

#include <event2/event.h>

#include <malloc.h>

#include <algorithm>
#include <cstdio>
#include <memory>
#include <utility>

namespace
{
bool Worker_Try( const std::function<void()>& fnStep )
try
{
    fnStep();
    return true;
}
catch ( const std::exception& xException )
{
    std::fprintf( stderr, "work aside: %s\n", xException.what() );
    return false;
}

// A log-in takes 32 MB. Had from the system anew they cost more than the rest of it, so they are kept for whoever waits.
void Worker_KeepMemory()
{
    constexpr int ANY_SIZE = 1 << 30;
    mallopt( M_MMAP_THRESHOLD, ANY_SIZE );
    mallopt( M_TRIM_THRESHOLD, ANY_SIZE );
    mallopt( M_ARENA_MAX, 1 ); // of further ones malloc_trim gives nothing back
}
}

Service_Worker::Service_Worker( event_base* pxLoop ) : m_pxLoop( pxLoop )
{
    Worker_KeepMemory();
    // Half of the machine, for a match may be played on it.
    const unsigned uThreads = std::clamp( std::thread::hardware_concurrency() / 2, 1u, 4u );
    while ( m_axThreads.size() < uThreads )
        m_axThreads.emplace_back( [this] { Run(); } );
}

Service_Worker::~Service_Worker()
{
    {
        const std::lock_guard xLock( m_xMutex );
        m_bEnding = true;
    }
    m_xWake.notify_all();
    m_axThreads.clear();
}

bool Service_Worker::Add( std::function<void()> fnWork, std::function<void()> fnThen )
{
    {
        const std::lock_guard xLock( m_xMutex );
        if ( m_axJobs.size() >= MAX_WAITING )
            return false;
        m_axJobs.push_back( { std::move( fnWork ), std::move( fnThen ) } );
    }
    m_xWake.notify_one();
    return true;
}

void Service_Worker::Run()
{
    std::unique_lock xLock( m_xMutex );
    for ( ;; )
    {
        m_xWake.wait( xLock, [this] { return m_bEnding || !m_axJobs.empty(); } );
        if ( m_bEnding )
            return;
        Job xJob = std::move( m_axJobs.front() );
        m_axJobs.pop_front();
        xLock.unlock();
        if ( !Worker_Try( xJob.m_fnWork ) )
            xJob.m_fnThen = [xUnused = std::move( xJob.m_fnThen )] {}; // what it holds belongs to the loop, and ends there
        xJob.m_fnWork = nullptr;                                       // likewise

        const auto fnOnLoop = []( evutil_socket_t, short, void* pThen ) {
            const std::unique_ptr<std::function<void()>> pfnThen( static_cast<std::function<void()>*>( pThen ) );
            Worker_Try( *pfnThen );
        };
        auto* const pfnThen = new std::function( std::move( xJob.m_fnThen ) );
        event_base_once( m_pxLoop, -1, EV_TIMEOUT, fnOnLoop, pfnThen, nullptr );
        xLock.lock();
        if ( m_axJobs.empty() )
        {
            xLock.unlock();
            malloc_trim( 0 );
            xLock.lock();
        }
    }
}
