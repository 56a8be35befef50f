/*
 * Turns the server's address and key fingerprint into two settings lines and stores them. Write
 * puts them into the data folder and then prints them; Use merges them into the settings of the
 * game. Both go through Replace, which throws when the text can't be written and then leaves the
 * old file as it was.
 */
#include "Service/Service_ClientSettings.h"

#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <stdexcept>

namespace
{
std::string GetHostName( const std::string& xListen )
{
    char szName[256] = "";
    return xListen == "0.0.0.0" && gethostname( szName, sizeof( szName ) - 1 ) == 0 ? szName : xListen;
}

std::string MakeLines( const Service_Server& xServer )
{
    return "OnlineService=" + GetHostName( xServer.GetOptions().m_xListen ) + ':' + std::to_string( xServer.GetPort() ) +
           "\nOnlineServiceKey=" + xServer.GetFingerprint() + '\n';
}

// Beside the old one and renamed: nobody ever reads half of it.
void Replace( const std::filesystem::path& xPath, const std::string& xText )
{
    const std::filesystem::path xNew = xPath.string() + ".new";
    // The flush brings a failed write to light here, before the rename puts the new file in place.
    if ( !( std::ofstream( xNew ) << xText << std::flush ) )
        throw std::runtime_error( "can't write " + xNew.string() );
    rename( xNew, xPath );
}

// Where the game keeps its own.
std::filesystem::path GetGameSettings()
{
    const char* const szConfig = std::getenv( "XDG_CONFIG_HOME" );
    const char* const szHome = std::getenv( "HOME" );
    // An empty XDG_CONFIG_HOME counts as unset.
    const std::filesystem::path xFolder =
        szConfig && *szConfig ? std::filesystem::path( szConfig ) : std::filesystem::path( szHome ? szHome : "" ) / ".config";
    return xFolder / "vantar-oskel" / "settings";
}
}

void Service_ClientSettings::Write( const Service_Server& xServer )
{
    const std::string xLines = MakeLines( xServer );
    Replace( xServer.GetOptions().m_xData / "client-settings", xLines );
    std::printf( "%s", xLines.c_str() );
    std::fflush( stdout );
}

void Service_ClientSettings::Use( const Service_Server& xServer )
{
    const std::filesystem::path xPath = GetGameSettings();
    std::string xText;
    std::ifstream xFile( xPath );
    if ( !xFile && exists( xPath ) )
        throw std::runtime_error( "can't read " + xPath.string() ); // or all else in it would be lost
    for ( std::string xLine; std::getline( xFile, xLine ); )
    {
        // Earlier values are dropped, so that a second use doesn't pile up lines.
        if ( !xLine.starts_with( "OnlineService=" ) && !xLine.starts_with( "OnlineServiceKey=" ) )
            xText += xLine + '\n';
    }
    create_directories( xPath.parent_path() );
    Replace( xPath, xText + MakeLines( xServer ) );
}
