/*
 * Checks when a log file is started afresh, when lines are added to it, and how overlong text and
 * bad names are handled.
 */
#include "Debugging/Mireo_PlatformLogfile.h"
#include "Support/Test_GameFolders.h"

TEST( Logfile, TheFirstLineOfARunStartsTheFileAndLaterOnesAreAdded )
{
    const Test_GameFolders xFolders;
    const auto Read = [] {
        std::vector<unsigned char> aucText;
        Mireo_Os::ReadFile( "logfiles/net.txt", aucText );
        return std::string( aucText.begin(), aucText.end() );
    };

    // Of 2000 characters 1023 are kept. The first Print below starts the file again, so they
    // vanish.
    Mireo_PlatformLogfile::PrintRaw( "logfiles\\net.txt", "%s", std::string( 2000, 'x' ).c_str() );
    EXPECT_EQ( Read(), std::string( 1023, 'x' ) );

    Mireo_PlatformLogfile::Print( "logfiles\\net.txt", "joined %d", 7 );
    // Another case still means the same file, so no second heading appears.
    Mireo_PlatformLogfile::Print( "logfiles\\NET.txt", "left" );
    Mireo_PlatformLogfile::AppendText( "logfiles\\net.txt", "100%d" );
    EXPECT_THAT( Read(), testing::MatchesRegex( "Mireo Logfile \"logfiles.net.txt\", opened [^\n]+\n\n"
                                                "joined 7\t\\([^\n]+\\)\n\nleft\t\\([^\n]+\\)\n\n100%d" ) );

    // net.txt is a file here and can't serve as a folder.
    EXPECT_FALSE( Mireo_PlatformLogfile::Start( "logfiles\\net.txt\\below.txt" ) );
    Mireo_PlatformLogfile::Print( nullptr, "lost" );
    EXPECT_REPORT( "Log filename is NULL" );
}
