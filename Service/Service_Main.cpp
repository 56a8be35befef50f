// vantar-service: the online service that players of Vantar Oskel meet at.

#include "Service/Service_Protocol.h"
#include "Service/Service_Server.h"
#include "Service/Service_Status.h"

#include <unistd.h>

#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <stdexcept>

namespace
{
constexpr char HELP[] = "vantar-service --data FOLDER [--listen ADDRESS] [--port N] [--room NAME]...\n"
                        "\n"
                        "  --data FOLDER      keeps the accounts, the scores, the key and client-settings\n"
                        "  --listen ADDRESS   127.0.0.1 when left out: this machine only. 0.0.0.0: everybody\n"
                        "  --port N           3650 when left out; 0: any that is free\n"
                        "  --room NAME        a room of the lobby, \"English - Main\" when there is none\n"
                        "  --no-limits        no limits on what one address may do, for load tests\n"
                        "\n"
                        "Players need the two lines of client-settings in their own settings.\n";

uint16_t ReadPort( const std::string& xText )
{
    uint16_t usPort = 0;
    const auto [pcEnd, eError] = std::from_chars( xText.data(), xText.data() + xText.size(), usPort );
    if ( eError != std::errc() || pcEnd != xText.data() + xText.size() )
        throw std::runtime_error( "no port: " + xText );
    return usPort;
}

Service_Server::Options ReadOptions( std::vector<std::string> axArguments )
{
    Service_Server::Options xOptions;
    xOptions.m_usPort = Service_Protocol::DEFAULT_PORT;
    for ( size_t u = 0; u < axArguments.size(); ++u )
    {
        const std::string xName = axArguments[u];
        if ( xName == "--no-limits" )
        {
            xOptions.m_bLimits = false;
            continue;
        }
        if ( u + 1 == axArguments.size() )
            throw std::runtime_error( "unknown, or without its value: " + xName );
        const std::string xValue = axArguments[++u];
        if ( xName == "--listen" )
            xOptions.m_xListen = xValue;
        else if ( xName == "--port" )
            xOptions.m_usPort = ReadPort( xValue );
        else if ( xName == "--data" )
            xOptions.m_xData = xValue;
        else if ( xName == "--room" )
            xOptions.m_axRooms.push_back( xValue );
        else
            throw std::runtime_error( "unknown: " + xName );
    }
    if ( xOptions.m_xData.empty() )
        throw std::runtime_error( "--data is missing" );
    if ( xOptions.m_axRooms.empty() )
        xOptions.m_axRooms = { "English - Main" };
    return xOptions;
}

std::string GetPublicName( const std::string& xListen )
{
    char szName[256] = "";
    return xListen == "0.0.0.0" && gethostname( szName, sizeof( szName ) - 1 ) == 0 ? szName : xListen;
}

// Written beside the old one and renamed: who waits for it reads the whole.
void WriteClientSettings( const Service_Server& xServer )
{
    const std::string xLines = "OnlineService=" + GetPublicName( xServer.GetOptions().m_xListen ) + ':' +
                               std::to_string( xServer.GetPort() ) + "\nOnlineServiceKey=" + xServer.GetFingerprint() + '\n';
    const std::filesystem::path xPath = xServer.GetOptions().m_xData / "client-settings";
    const std::filesystem::path xNew = xPath.string() + ".new";
    if ( !( std::ofstream( xNew ) << xLines << std::flush ) )
        throw std::runtime_error( "can't write " + xNew.string() );
    rename( xNew, xPath );
    std::printf( "%s", xLines.c_str() );
    std::fflush( stdout );
}
}

int main( int iArguments, char* aszArguments[] )
try
{
    if ( iArguments == 2 && std::string( aszArguments[1] ) == "--help" )
    {
        std::printf( "%s", HELP );
        return EXIT_SUCCESS;
    }
    Service_Server xServer( ReadOptions( { aszArguments + 1, aszArguments + iArguments } ) );
    const Service_Status xStatus( xServer );
    WriteClientSettings( xServer );
    xServer.Run();
    return EXIT_SUCCESS;
}
catch ( const std::exception& xException )
{
    std::fprintf( stderr, "vantar-service: %s\n", xException.what() );
    return EXIT_FAILURE;
}
