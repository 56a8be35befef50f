#include "Test_RunningService.h"

#include "Core/Mireo_Os.h"
#include "Network/Mireo_NetAddress.h"
#include "Support/Test_Program.h"

#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <thread>

namespace
{
constexpr int SERVICE_WAIT_MS = 20000; // on a busy machine, under the sanitisers
}

Test_RunningService::Test_RunningService( const std::vector<std::string>& axOptions ) : m_axOptions( axOptions )
{
    Start();
}

Test_RunningService::~Test_RunningService()
{
    Stop();
}

void Test_RunningService::Start()
{
    const std::filesystem::path xClientSettings = GetData() / "client-settings";
    std::filesystem::remove( xClientSettings );
    std::vector<std::string> axArguments = { "--port", "0", "--data", GetData() };
    axArguments.insert( axArguments.end(), m_axOptions.begin(), m_axOptions.end() );
    m_iProcess = Test_StartProgram( "vantar-service", axArguments );

    ASSERT_TRUE( Test_Await( [&] { return exists( xClientSettings ); } ) ) << "the service doesn't start";
    std::ifstream xFile( xClientSettings );
    for ( std::string xLine; std::getline( xFile, xLine ); )
    {
        const size_t uEquals = xLine.find( '=' );
        m_xSettings.Set( xLine.substr( 0, uEquals ), xLine.substr( uEquals + 1 ) );
    }
    m_usPort = Mireo_NetLookup( Mireo_Os::GetSetting( "OnlineService" ) ).GetAddress().m_usPort;
}

void Test_RunningService::Stop()
{
    if ( m_iProcess <= 0 )
        return;
    kill( m_iProcess, SIGTERM );
    int iStatus = -1;
    waitpid( m_iProcess, &iStatus, 0 );
    EXPECT_EQ( iStatus, 0 ) << "the service ended badly"; // the sanitisers' findings among them
    m_iProcess = -1;
}

long Test_RunningService::GetPeakMemory() const
{
    std::ifstream xStatus( "/proc/" + std::to_string( m_iProcess ) + "/status" );
    for ( std::string xLine; std::getline( xStatus, xLine ); )
    {
        if ( xLine.starts_with( "VmHWM:" ) )
            return std::atol( xLine.c_str() + std::strlen( "VmHWM:" ) );
    }
    return 0;
}

Service_Json::Json Test_Ask( Mireo_NetLink& xLink, const std::string& xPath, const Service_Json::Json& xQuestion )
{
    xLink.Ask( xPath, xQuestion );
    return Test_AwaitEvent( xLink );
}

Service_Json::Json Test_AwaitEvent( Mireo_NetLink& xLink )
{
    xLink.Wait( SERVICE_WAIT_MS );
    return xLink.Receive().value_or( Service_Json::Json() );
}

bool Test_Await( const std::function<bool()>& fnDone )
{
    const auto xEnd = std::chrono::steady_clock::now() + std::chrono::milliseconds( SERVICE_WAIT_MS );
    while ( !fnDone() )
    {
        if ( std::chrono::steady_clock::now() > xEnd )
            return false;
        std::this_thread::sleep_for( std::chrono::milliseconds( 1 ) );
    }
    return true;
}
