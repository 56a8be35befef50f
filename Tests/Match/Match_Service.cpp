#include "Match/Match_Service.h"

#include "Support/Test_Program.h"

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
}

void Match_Service::Start( const std::string& xOptions )
{
    Kill();
    const std::string xPort = m_xSettings.empty() ? "0" : m_xSettings.substr( 0, m_xSettings.find( '\n' ) );
    std::vector<std::string> axArguments = { "--data", m_xData.GetPath(), "--port", xPort.substr( xPort.rfind( ':' ) + 1 ) };
    std::istringstream xWords( xOptions );
    std::copy( std::istream_iterator<std::string>( xWords ), {}, std::back_inserter( axArguments ) );

    const std::filesystem::path xClientSettings = m_xData.GetPath() / "client-settings";
    std::filesystem::remove( xClientSettings );
    m_iProcess = Test_StartProgram( "vantar-service", axArguments );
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

void Match_Service::TellPlayer( const std::filesystem::path& xHome ) const
{
    if ( m_xSettings.empty() )
        return;
    create_directories( xHome / "vantar-oskel" );
    std::ofstream( xHome / "vantar-oskel" / "settings" ) << m_xSettings;
}
