/*
 * Starts, freezes and kills the service process, and learns from the client-settings file it
 * writes where it can be reached. Start keeps that text for TellPlayer and for the port of the
 * next start. WaitUntilIdle judges by the thread states that the system shows under /proc.
 */
#include "Match/Match_Service.h"

#include "Support/Test_Program.h"

#include <algorithm>
#include <csignal>
#include <fstream>
#include <iterator>
#include <sstream>
#include <stdexcept>
#include <thread>
#include <vector>

#include <sys/wait.h>

namespace
{
constexpr int SERVICE_WAIT_MS = 20000; // on a busy machine, under the sanitisers
constexpr std::chrono::microseconds SERVICE_IDLE_POLL{ 100 };

// "7 (vantar service) S ...": one that runs, or waits for the disk, has something to do.
bool IsThreadAtWork( const std::filesystem::path& xThread )
{
    std::ifstream xFile( xThread / "stat" );
    const std::string xState( std::istreambuf_iterator<char>( xFile ), {} );
    // The name may itself hold brackets, so the last one counts; the state letter follows it after
    // a space. A thread that has gone leaves an empty text and counts as idle.
    const size_t uName = xState.rfind( ')' );
    return uName != std::string::npos && ( xState[uName + 2] == 'R' || xState[uName + 2] == 'D' );
}
}

void Match_Service::Start( const std::string& xOptions )
{
    Kill();
    // The port is what follows the last colon of the first settings line: "host:4000" gives 4000.
    // Without settings it is "0".
    const std::string xPort = m_xSettings.empty() ? "0" : m_xSettings.substr( 0, m_xSettings.find( '\n' ) );
    std::vector<std::string> axArguments = { "--data", m_xData.GetPath(), "--port", xPort.substr( xPort.rfind( ':' ) + 1 ) };
    std::istringstream xWords( xOptions );
    std::copy( std::istream_iterator<std::string>( xWords ), {}, std::back_inserter( axArguments ) );

    const std::filesystem::path xClientSettings = m_xData.GetPath() / "client-settings";
    // A file left from the run before would end the wait below at once, with old settings.
    std::filesystem::remove( xClientSettings );
    m_iProcess = Test_StartProgram( "vantar-service", axArguments );
    // Up to 20000 naps of at least a millisecond each, so some 20 seconds before it gives up.
    for ( int i = 0; i < SERVICE_WAIT_MS && !exists( xClientSettings ); ++i )
        std::this_thread::sleep_for( std::chrono::milliseconds( 1 ) );
    std::ifstream xFile( xClientSettings );
    m_xSettings.assign( std::istreambuf_iterator<char>( xFile ), {} );
    if ( m_xSettings.empty() )
        throw std::runtime_error( "the service doesn't start" );
}

void Match_Service::Kill()
{
    if ( !IsRunning() )
        return;
    kill( m_iProcess, SIGKILL );
    waitpid( std::exchange( m_iProcess, 0 ), nullptr, 0 );
}

void Match_Service::Freeze( bool bFreeze )
{
    if ( IsRunning() )
        kill( m_iProcess, bFreeze ? SIGSTOP : SIGCONT );
}

// Whoever is sent something is awake at once, so nothing is overlooked that was sent before.
void Match_Service::WaitUntilIdle() const
{
    const std::filesystem::path xThreads = "/proc/" + std::to_string( m_iProcess ) + "/task";
    // A stopped thread is in neither of the two states, so a frozen service counts as idle and
    // doesn't hold up the match.
    while ( IsRunning() && std::ranges::any_of( std::filesystem::directory_iterator( xThreads ), IsThreadAtWork ) )
        std::this_thread::sleep_for( SERVICE_IDLE_POLL );
}

void Match_Service::TellPlayer( const std::filesystem::path& xHome ) const
{
    if ( m_xSettings.empty() )
        return;
    create_directories( xHome / "vantar-oskel" );
    std::ofstream( xHome / "vantar-oskel" / "settings" ) << m_xSettings;
}
