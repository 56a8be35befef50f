#include "Core/Tovak_Windows.h"

#include "Core/Mireo_Assert.h"
#include "Multiplayer/Tovak_GameSpy_QR2.h"
#include "Network/Mireo_GameSpy_GT2.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

namespace
{
template <size_t uSIZE> void CopyOptionValue( char ( &szTo )[uSIZE], const char* szValue )
{
    std::snprintf( szTo, uSIZE, "%s", szValue );
}

int ReadOptionNumber( const char* szValue )
{
    return static_cast<int>( std::strtol( szValue, nullptr, 10 ) );
}

void OnHostOption( const char* )
{
    Tovak_Windows::s_bRequestHost = true;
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
    if ( MIREO_VERIFY( pcPort, "port not specified" ) )
        Mireo_GameSpy_GT2::SetPort( static_cast<uint16_t>( ReadOptionNumber( pcPort ) ) );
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

struct Tovak_CommandLineOption
{
    std::string_view m_xWord; // a token need only begin with it
    bool m_bTakesValue;
    void ( *m_pfnApply )( const char* szValue ); // null when the line ends before the value
};

// clang-format off
constexpr Tovak_CommandLineOption s_axCommandLineOptions[] =
{   //  word          value
    { "host",         false, OnHostOption },
    { "join",         true,  OnJoinOption },
    { "windowed",     false, []( const char* ) { Tovak_Windows::s_bWindowed = true; } },
    { "fullscreen",   false, []( const char* ) { Tovak_Windows::s_bWindowed = false; } },
    { "port",         true,  OnPortOption },
    { "password",     true,  OnPasswordOption },
    { "mapid",        true,  OnMapOption },
    { "gametypeid",   true,  OnGameTypeOption },
    { "name",         true,  OnNameOption },
    { "distribution", true,  Tovak_GameSpy_QR2::ParseDistributionOption },
};
// clang-format on

// The minus sign parts words as the blank does, so "host", "-host" and "--host" are alike. But a value may hold one.
constexpr const char* szDELIMITERS = "- ";

const char* TakeOptionValue()
{
    const char* const szWord = std::strtok( nullptr, " " );
    const char* const szValue = szWord ? szWord + std::strspn( szWord, szDELIMITERS ) : "";
    return *szValue ? szValue : nullptr;
}
}

void Tovak_Windows::SetStartupData( std::span<const char* const> aszArguments )
{
    s_xCommandLine.clear();
    for ( const char* szArgument : aszArguments )
        s_xCommandLine.append( szArgument ).push_back( ' ' );
}

void Tovak_Windows::ParseCommandLine()
{
    std::string xTokens = s_xCommandLine;
    for ( const char* szToken = std::strtok( xTokens.data(), szDELIMITERS ); szToken;
          szToken = std::strtok( nullptr, szDELIMITERS ) )
    {
        const auto pxOption = std::ranges::find_if( s_axCommandLineOptions, [szToken]( const Tovak_CommandLineOption& xOption ) {
            return std::string_view( szToken ).starts_with( xOption.m_xWord );
        } );
        if ( pxOption != std::end( s_axCommandLineOptions ) )
            pxOption->m_pfnApply( pxOption->m_bTakesValue ? TakeOptionValue() : nullptr );
    }
}
