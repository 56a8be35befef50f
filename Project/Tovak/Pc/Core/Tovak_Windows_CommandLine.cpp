/*
 * Joins the program's arguments into one line, cuts that into tokens, and lets the first table row
 * whose word begins a token apply it. SetStartupData has to run before ParseCommandLine, which
 * reads the line it stored. An option that takes a value also uses up the token after it. Results
 * wait in the public fields of Tovak_Windows or go straight to the multiplayer code, as port and
 * password do. A token that fits no row is skipped.
 */
#include "Core/Tovak_Windows.h"

#include "Core/Mireo_Assert.h"
#include "Multiplayer/Tovak_GameSpy_QR2.h"
#include "Network/Mireo_GameSpy_GT2.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

namespace
{
// The size comes from the array's type, so a longer value is cut to uSIZE - 1 characters and still
// ends in a terminator: s_szJoinIP keeps at most 31.
template <size_t uSIZE> void CopyOptionValue( char ( &szTo )[uSIZE], const char* szValue )
{
    std::snprintf( szTo, uSIZE, "%s", szValue );
}

// Reads the leading digits and ignores what follows them: "39x" gives 39, and a value without
// digits gives 0.
int ReadOptionNumber( const char* szValue )
{
    return static_cast<int>( std::strtol( szValue, nullptr, 10 ) );
}

void OnHostOption( const char* )
{
    Tovak_Windows::s_bRequestHost = true;
    // OnJoinOption makes the same check, because either option may come first on the line.
    MIREO_ASSERT( !Tovak_Windows::s_bRequestJoin, "can't host and join at the same time" );
}

void OnJoinOption( const char* pcIP )
{
    Tovak_Windows::s_bRequestJoin = true;
    if ( MIREO_VERIFY( pcIP, "IP address to join not specified" ) )
    {
        MIREO_ASSERT( strlen( pcIP ) < uTOVAK_WINDOWS_MAX_IP_LEN, "IP address too long" );
        CopyOptionValue( Tovak_Windows::s_szJoinIP, pcIP );
    }
    MIREO_ASSERT( !Tovak_Windows::s_bRequestHost, "can't host and join at the same time" );
}

void OnPortOption( const char* pcPort )
{
    if ( !MIREO_VERIFY( pcPort, "port not specified" ) )
        return;
    const int iPort = ReadOptionNumber( pcPort );
    // Text without digits arrives as 0 and is refused like 0 itself. The upper bound keeps the
    // cast from wrapping, as 65536 would become 0.
    if ( iPort > 0 && iPort <= UINT16_MAX )
        Mireo_GameSpy_GT2::SetPort( static_cast<uint16_t>( iPort ) );
    else
        std::fprintf( stderr, "The port can't be %s; it is a number from 1 to 65535.\n", pcPort );
}

void OnPasswordOption( const char* pcPassword )
{
    if ( MIREO_VERIFY( pcPassword, "password not specified" ) )
        Mireo_GameSpy_GT2::SetPassword( pcPassword );
}

void OnMapOption( const char* szMapID )
{
    if ( MIREO_VERIFY( szMapID, "no map ID" ) )
        Tovak_Windows::s_iMapID = ReadOptionNumber( szMapID );
}

void OnGameTypeOption( const char* szGameTypeID )
{
    if ( MIREO_VERIFY( szGameTypeID, "no game type ID" ) )
        Tovak_Windows::s_iGameTypeID = ReadOptionNumber( szGameTypeID );
}

void OnNameOption( const char* szName )
{
    if ( MIREO_VERIFY( szName, "no name specified" ) )
        CopyOptionValue( Tovak_Windows::s_szCommandLineName, szName );
}

// Declared ahead of the table, since the table points to it and its body walks the table.
[[noreturn]] void OnHelpOption( const char* );

struct Tovak_CommandLineOption
{
    std::string_view m_xWord;                    // a token need only begin with it
    const char* m_szValue;                       // what it is called; null when it takes none
    void ( *m_pfnApply )( const char* szValue ); // null when the line ends before the value
    const char* m_szHelp;                        // null: nothing in the game depends on it
};

// clang-format off
constexpr Tovak_CommandLineOption s_axCommandLineOptions[] =
{   //  word          value      what it does      what the player reads
    { "windowed",     nullptr,   []( const char* ) { Tovak_Windows::s_bWindowed = true; },  "in a window" },
    { "fullscreen",   nullptr,   []( const char* ) { Tovak_Windows::s_bWindowed = false; }, "on the whole screen, as without any option" },
    { "join",         "ADDRESS", OnJoinOption,     "joins the match of the host at that address; needs the next two" },
    { "mapid",        "N",       OnMapOption,      "where it is played: 39 is the village, 40 the sawmill, 71 the pass" },
    { "gametypeid",   "N",       OnGameTypeOption, "8 is a deathmatch, 16 a team deathmatch" },
    { "password",     "WORD",    OnPasswordOption, "of that match" },
    { "port",         "N",       OnPortOption,     "of matches that this game hosts, and of the host at ADDRESS" },
    { "help",         nullptr,   OnHelpOption,     "lists the options" },
    { "host",         nullptr,   OnHostOption,     nullptr },
    { "name",         "NAME",    OnNameOption,     nullptr },
    { "distribution", "CODE",    Tovak_GameSpy_QR2::ParseDistributionOption, nullptr },
};
// clang-format on

void OnHelpOption( const char* )
{
    std::puts( "Vantar Oskel. The options; their values hold neither blanks nor minus signs:\n" );
    for ( const Tovak_CommandLineOption& xOption : s_axCommandLineOptions )
    {
        // Word and value name are joined first, so that the padding to 16 covers both and the help
        // texts line up: "join ADDRESS" has 12 characters and gets 4 blanks.
        const std::string xWord = std::string( xOption.m_xWord ) + ' ' + ( xOption.m_szValue ? xOption.m_szValue : "" );
        if ( xOption.m_szHelp )
            std::printf( "  -%-16s %s\n", xWord.c_str(), xOption.m_szHelp );
    }
    // Ends the process in the middle of parsing, so options after this one are not applied.
    std::exit( EXIT_SUCCESS );
}
}

void Tovak_Windows::SetStartupData( std::span<const char* const> aszArguments )
{
    // Clearing first makes a second call replace the line, not add to it. The blank behind each
    // argument keeps neighbours apart; an argument that holds blanks itself is later cut at them
    // too.
    s_xCommandLine.clear();
    for ( const char* szArgument : aszArguments )
        s_xCommandLine.append( szArgument ).push_back( ' ' );
}

void Tovak_Windows::ParseCommandLine()
{
    // The minus sign parts tokens as the blank does, so "host", "-host" and "--host" are alike.
    constexpr const char* szDELIMITERS = "- ";

    // strtok writes terminators into the text it cuts, so it gets a copy and s_xCommandLine stays
    // whole.
    std::string xTokens = s_xCommandLine;
    for ( const char* szToken = std::strtok( xTokens.data(), szDELIMITERS ); szToken;
          szToken = std::strtok( nullptr, szDELIMITERS ) )
    {
        // No word in the table begins another one. A new word that does must stand below the
        // longer one, or it would catch that one's tokens too.
        const auto pxOption = std::ranges::find_if( s_axCommandLineOptions, [szToken]( const Tovak_CommandLineOption& xOption ) {
            return std::string_view( szToken ).starts_with( xOption.m_xWord );
        } );
        // strtok keeps a single position for the loop and this call, so a value taken here is not
        // tried as an option afterwards: "-mapid 39" calls OnMapOption with "39", and the loop
        // goes on behind it. A handler that started strtok on a text of its own would lose that
        // position.
        if ( pxOption != std::end( s_axCommandLineOptions ) )
            pxOption->m_pfnApply( pxOption->m_szValue ? std::strtok( nullptr, szDELIMITERS ) : nullptr );
    }
}
