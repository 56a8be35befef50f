// vantar-service: the online service that players of Vantar Oskel meet at.

#include "Service/Service_Accounts.h"
#include "Service/Service_ClientSettings.h"
#include "Service/Service_Lobby.h"
#include "Service/Service_Negotiation.h"
#include "Service/Service_Protocol.h"
#include "Service/Service_Scores.h"
#include "Service/Service_Server.h"
#include "Service/Service_Status.h"

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>

namespace
{
// The defaults in this text are typed out by hand: the port repeats DEFAULT_PORT, the folder
// GetDefaultData, the room ReadOptions. Who changes one there must change it here too.
constexpr char HELP[] =
    "The online service of Vantar Oskel: lobby, accounts and scores.\n"
    "\n"
    "  --listen ADDRESS   127.0.0.1 when left out, this machine only; 0.0.0.0 is everybody\n"
    "  --port N           3650 when left out, for TCP and UDP; 0 is any that is free\n"
    "  --data FOLDER      for accounts, scores, key and certificate; ~/.local/share/vantar-service when left out\n"
    "  --room NAME        a room of the lobby, as often as there are rooms; \"English - Main\" when left out\n"
    "  --use              the game of the user who starts it finds this service\n"
    "  --forget SECONDS   how long a game stays listed that reports no more; 60 when left out\n"
    "  --no-limits        an address may do as much as it likes: for load tests\n"
    "\n"
    "It prints two lines that every player needs in his settings, and keeps them as client-settings in the data folder.\n";

// Takes the whole text as a decimal number from 0 to 65535, or throws. from_chars skips no blanks
// and stops at the first foreign character, so "80x" fails because pcEnd falls short of the end,
// "70000" as out of range, and an empty text as no number. --forget is read here too, which limits
// it to 65535 seconds, about 18 hours.
uint16_t ReadNumber( const std::string& xName, const std::string& xText )
{
    uint16_t usNumber = 0;
    const auto [pcEnd, eError] = std::from_chars( xText.data(), xText.data() + xText.size(), usNumber );
    if ( eError != std::errc() || pcEnd != xText.data() + xText.size() )
        throw std::runtime_error( xName + " can't be " + xText );
    return usNumber;
}

// An empty XDG_DATA_HOME counts as unset. Without HOME as well, the path is relative, and the data
// lands in .local/share below the working directory.
std::filesystem::path GetDefaultData()
{
    const char* const szData = std::getenv( "XDG_DATA_HOME" );
    const char* const szHome = std::getenv( "HOME" );
    return ( szData && *szData ? std::filesystem::path( szData )
                               : std::filesystem::path( szHome ? szHome : "" ) / ".local" / "share" ) /
           "vantar-service";
}

// bUse is only ever set to true, so the caller must have it false before. Of an option given twice
// the last value counts, but each --room adds one.
Service_Server::Options ReadOptions( const std::vector<std::string>& axArguments, bool& bUse )
{
    Service_Server::Options xOptions;
    xOptions.m_usPort = Service_Protocol::DEFAULT_PORT;
    xOptions.m_xData = GetDefaultData();
    for ( auto x = axArguments.begin(); x != axArguments.end(); ++x )
    {
        // Refers to the string, not to the iterator: it still names the option after fnTakeValue
        // has moved x on.
        const std::string& xName = *x;
        // Moves the loop's own iterator, so that the value isn't read as the next option. Whatever
        // follows is the value, even if it looks like an option: "--data --use" names a folder
        // "--use".
        const auto fnTakeValue = [&] {
            if ( ++x == axArguments.end() )
                throw std::runtime_error( xName + " needs a value" );
            return *x;
        };
        if ( xName == "--listen" )
            xOptions.m_xListen = fnTakeValue();
        else if ( xName == "--port" )
            xOptions.m_usPort = ReadNumber( xName, fnTakeValue() );
        else if ( xName == "--data" )
            xOptions.m_xData = fnTakeValue();
        else if ( xName == "--room" )
            xOptions.m_axRooms.push_back( fnTakeValue() );
        else if ( xName == "--use" )
            bUse = true;
        else if ( xName == "--forget" )
            xOptions.m_xGameLifetime = std::chrono::seconds( ReadNumber( xName, fnTakeValue() ) );
        else if ( xName == "--no-limits" )
            xOptions.m_bLimits = false;
        else
            throw std::runtime_error( "unknown option " + xName + "; --help lists those there are" );
    }
    // Filled in after the loop, so that rooms from the command line replace the default instead of
    // joining it.
    if ( xOptions.m_axRooms.empty() )
        xOptions.m_axRooms = { "English - Main" };
    return xOptions;
}
}

// The try block spans the whole body, so a bad option or a constructor that throws ends in one
// line on stderr and a failure code.
int main( int iArguments, char* aszArguments[] )
try
{
    const std::vector<std::string> axArguments( aszArguments + 1, aszArguments + iArguments );
    // Looked for before the options are read: it works beside wrong ones too, and no server is set
    // up for it.
    if ( std::ranges::count( axArguments, "--help" ) > 0 )
    {
        std::printf( "%s", HELP );
        return EXIT_SUCCESS;
    }
    bool bUse = false;
    // Declared first, thus destroyed last: the objects below are built on it. Some are never named
    // again, yet must live until Run returns, as their constructors register handlers that point
    // back to them.
    Service_Server xServer( ReadOptions( axArguments, bUse ) );
    const Service_Status xStatus( xServer );
    Service_Games xGames( xServer );
    const Service_Lobby xLobby( xServer, xGames );
    const Service_Negotiation xNegotiation( xServer, xGames );
    Service_Accounts xAccounts( xServer );
    const Service_Scores xScores( xServer, xAccounts );
    if ( bUse )
        Service_ClientSettings::Use( xServer );
    Service_ClientSettings::Write( xServer );
    xServer.Run();
    return EXIT_SUCCESS;
}
catch ( const std::exception& xException )
{
    std::fprintf( stderr, "vantar-service: %s\n", xException.what() );
    return EXIT_FAILURE;
}
