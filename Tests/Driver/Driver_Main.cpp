/*
 * Turns the command line into one run of the driver and its result into an exit status. main has
 * ReadOptions fill a Driver_Options, opens the script and hands both to Run. Run prepares
 * environment variables, folders and the program's own options before Driver::Start brings the
 * program up, then sets the picture's size, plays the script or the match, and stops the driver.
 */
#include "Driver/Driver.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Os.h"
#include "Core/Mireo_Reports.h"
#include "Core/Tovak_Windows.h"
#include "Rendering/Mireo_Direct3D_Caps.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Support/Test_Folders.h"

#include <fstream>
#include <iostream>

namespace
{
// These are the exit statuses 0, 1 and 2, so their order matters to whoever calls the driver.
enum Driver_Status
{
    STATUS_PASSED,
    STATUS_FAILED,
    STATUS_USAGE
};

struct Driver_Options
{
    std::filesystem::path m_xGame = Test_GetSampleGame();
    // When empty, Run takes a temporary folder.
    std::filesystem::path m_xHome;
    std::filesystem::path m_xOut = ".";
    std::string m_xScript;
    int m_iWidth = 0, m_iHeight = 0; // 0: the program's choice
    int m_iFramesPerSecond = 60;
    uint32_t m_uSeed = 0;
    bool m_bStrict = false;
    bool m_bInMatch = false;
    // A view into main's arguments, not a copy.
    std::span<const char* const> m_aszProgramOptions;
};

// False means that the usage is to be shown. An option that lacks its value, such as a last
// `--out`, matches none of the branches with bHasValue and ends up refused as unknown, and so does
// a second script. A single `-` passes as a script's name.
bool ReadOptions( std::span<const char* const> aszArguments, Driver_Options& xOptions )
{
    for ( size_t u = 0; u < aszArguments.size(); ++u )
    {
        const std::string_view xArgument = aszArguments[u];
        const bool bHasValue = u + 1 < aszArguments.size();
        if ( xArgument == "--" )
        {
            xOptions.m_aszProgramOptions = aszArguments.subspan( u + 1 );
            break;
        }
        if ( xArgument == "--game" && bHasValue )
            xOptions.m_xGame = aszArguments[++u];
        else if ( xArgument == "--home" && bHasValue )
            xOptions.m_xHome = aszArguments[++u];
        else if ( xArgument == "--out" && bHasValue )
            xOptions.m_xOut = aszArguments[++u];
        else if ( xArgument == "--size" && bHasValue )
        {
            // `640x480` gives two numbers; `640` gives one and is refused.
            if ( std::sscanf( aszArguments[++u], "%dx%d", &xOptions.m_iWidth, &xOptions.m_iHeight ) != 2 )
                return false;
        }
        else if ( xArgument == "--rate" && bHasValue )
        {
            // A rate of 0 must not get through, for words divide by it.
            if ( std::sscanf( aszArguments[++u], "%d", &xOptions.m_iFramesPerSecond ) != 1 || xOptions.m_iFramesPerSecond < 1 )
                return false;
        }
        else if ( xArgument == "--seed" && bHasValue )
        {
            if ( std::sscanf( aszArguments[++u], "%u", &xOptions.m_uSeed ) != 1 )
                return false;
        }
        else if ( xArgument == "--pixel-shaders" )
            Mireo_Direct3D_Caps::s_bSlowPixelShadersCount = true;
        else if ( xArgument == "--strict" )
            xOptions.m_bStrict = true;
        else if ( xArgument == "--step" )
            xOptions.m_bInMatch = true;
        else if ( xArgument.starts_with( "--" ) || !xOptions.m_xScript.empty() )
            return false;
        else
            xOptions.m_xScript = xArgument;
    }
    // Just one of script and `--step` must be given: with both or with neither the two sides
    // differ.
    return xOptions.m_xScript.empty() == xOptions.m_bInMatch;
}

// `--help` comes here as an unknown option, so it too ends with status 2.
Driver_Status PrintUsage()
{
    std::puts(
        "vantar-driver [--game FOLDER] [--home FOLDER] [--out FOLDER] [--size WxH] [--rate N] [--seed N] [--strict]\n"
        "              [--pixel-shaders] SCRIPT [-- options of the program]\n"
        "  SCRIPT - is standard input. Without --home the player is new. With --strict any failed check fails the run.\n"
        "  --pixel-shaders allows glow and scope blur in software drawing too.\n"
        "  --rate is frames a second, 60 by default. The same script and seed give the same run.\n"
        "  --step in place of SCRIPT: vantar-match, which plays several drivers together, gives the lines and the turns.\n\n"
        "The words of a script:" );
    Driver::PrintHelp();
    return STATUS_USAGE;
}

// The temporary folder lives until this returns, and so outlasts the program that Driver::Stop
// ends.
Driver_Status Run( const Driver_Options& xOptions, std::istream& xScript )
{
    // Neither the settings nor the keyring of whoever runs the driver take part.
    const Test_TemporaryFolder xTemporary;
    const std::filesystem::path xHome =
        std::filesystem::absolute( xOptions.m_xHome.empty() ? xTemporary.GetPath() : xOptions.m_xHome );
    setenv( "XDG_CONFIG_HOME", xHome.c_str(), 1 );
    setenv( "DBUS_SESSION_BUS_ADDRESS", "disabled:", 1 );
    setenv( "SDL_VIDEODRIVER", "offscreen", 1 );
    Mireo_Os::SetFolders( std::filesystem::absolute( xOptions.m_xGame ), xHome );

    Mireo_AssertSetSilent( true );
    // The options have to be in place before ParseCommandLine reads them.
    Tovak_Windows::SetStartupData( xOptions.m_aszProgramOptions );
    Tovak_Windows::s_bWindowed = true;
    Tovak_Windows::ParseCommandLine();
    Driver::Start( xOptions.m_xOut, xOptions.m_iFramesPerSecond, xOptions.m_uSeed );

    // Width 0 keeps the program's own size. If the mode can't be set the script is skipped, but
    // Stop still runs.
    bool bPassed = xOptions.m_iWidth == 0 || Mireo_PlatformRender::SetVideoMode( xOptions.m_iWidth, xOptions.m_iHeight, false );
    bPassed = bPassed && ( xOptions.m_bInMatch ? Driver::RunMatch() : Driver::RunScript( xScript ) );
    Driver::Stop();
    // A script without a failure isn't enough: the program must have ended too, and with
    // `--strict` the reports must hold no failure.
    bPassed = bPassed && Driver::HasEnded() && !( xOptions.m_bStrict && !Mireo_Reports::GetFailures().empty() );
    return bPassed ? STATUS_PASSED : STATUS_FAILED;
}
}

int main( int iArguments, char** pszArguments )
{
    Driver_Options xOptions;
    if ( !ReadOptions( { pszArguments + 1, pszArguments + iArguments }, xOptions ) )
        return PrintUsage();
    // With `--step` the stream only fills the parameter, since Run then calls RunMatch, which
    // takes none.
    if ( xOptions.m_xScript == "-" || xOptions.m_bInMatch )
        return Run( xOptions, std::cin );

    // Opened before the program starts, so that a wrong name costs nothing and ends with status 2.
    std::ifstream xScript( xOptions.m_xScript );
    if ( !xScript )
    {
        std::fprintf( stderr, "can't read %s\n", xOptions.m_xScript.c_str() );
        return STATUS_USAGE;
    }
    return Run( xOptions, xScript );
}
