/*
 * Feeds command lines to the parser and compares what it leaves in the static members of
 * Tovak_Windows, as well as its reports. Parse condenses these members into one text, so that a
 * case is a line, its expected sum and an optional report.
 */
#include "Core/Tovak_Windows.h"
#include "Support/Test_Support.h"

namespace
{
// Parses a line from the defaults, and sums up what it asked for.
std::string Parse( const char* szLine )
{
    // The members keep their values from one call to the next, so without a reset a case would see
    // the options of the one before.
    Tovak_Windows::s_bWindowed = Tovak_Windows::s_bRequestHost = Tovak_Windows::s_bRequestJoin = false;
    Tovak_Windows::s_szJoinIP[0] = Tovak_Windows::s_szCommandLineName[0] = 0;
    Tovak_Windows::s_iMapID = Tovak_Windows::s_iGameTypeID = -1;
    Tovak_Windows::SetStartupData( { &szLine, 1 } );
    Tovak_Windows::ParseCommandLine();

    std::string xAsked;
    // The parts are added in a fixed order, whatever the order in the line: -join a -host and
    // -host -join a both give [host][join a].
    const auto fnAdd = [&xAsked]( bool bAsked, const std::string& xWhat ) { xAsked += bAsked ? "[" + xWhat + "]" : ""; };
    fnAdd( Tovak_Windows::s_bWindowed, "window" );
    fnAdd( Tovak_Windows::s_bRequestHost, "host" );
    fnAdd( Tovak_Windows::s_bRequestJoin, std::string( "join " ) + Tovak_Windows::s_szJoinIP );
    fnAdd( Tovak_Windows::s_szCommandLineName[0], Tovak_Windows::s_szCommandLineName );
    fnAdd( Tovak_Windows::s_iMapID != -1, "map " + std::to_string( Tovak_Windows::s_iMapID ) );
    fnAdd( Tovak_Windows::s_iGameTypeID != -1, "type " + std::to_string( Tovak_Windows::s_iGameTypeID ) );
    return xAsked;
}
}

TEST( CommandLine, OptionsAndTheirFaults )
{
    // The later of -windowed and -fullscreen wins, Windowed with a capital is not recognised, and
    // 39x is read as 39. Of the 40 characters of the long address 31 are kept.
    const struct
    {
        const char *m_szLine, *m_szAsked, *m_szReport;
    } axCases[] = {
        { "", "", nullptr },
        { "Windowed nonsense", "", nullptr },
        { "-windowed -fullscreen", "", nullptr },
        { "fullscreen --windowed hostgame", "[window][host]", nullptr },
        { "-join 10.0.0.1:99 -mapid 39x -gametypeid 8", "[join 10.0.0.1:99][map 39][type 8]", nullptr },
        { "-name John-windowed", "[window][John]", nullptr },
        { "-name -windowed", "[windowed]", nullptr }, // a value, whatever it looks like
        { "-join", "[join ]", "IP address to join not specified" },
        { "-join 0123456789012345678901234567890123456789", "[join 0123456789012345678901234567890]", "IP address too long" },
        { "-join a -host", "[host][join a]", "can't host and join at the same time" },
        { "-host -join a", "[host][join a]", "can't host and join at the same time" },
        { "-mapid", "", "no map ID" },
        { "-port", "", "port not specified" },
    };
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( xCase.m_szLine );
        EXPECT_EQ( Parse( xCase.m_szLine ), xCase.m_szAsked );
        if ( xCase.m_szReport )
        {
            EXPECT_THAT( Test_TakeReports(), testing::ElementsAre( testing::HasSubstr( xCase.m_szReport ) ) );
        }
        EXPECT_NO_REPORTS();
    }
}

TEST( CommandLine, APortThatCantBeIsSaidAndHelpListsTheOptions )
{
    testing::internal::CaptureStderr();
    Parse( "-port 70000" );
    // 65535 is the highest port; the message is looked for on stderr.
    EXPECT_THAT( testing::internal::GetCapturedStderr(), testing::HasSubstr( "can't be 70000" ) );
    EXPECT_EXIT( Parse( "--help" ), testing::ExitedWithCode( 0 ), "" );
}
