/*
 * Checks how the engine's names are matched to files on disk, and that writing stays within the
 * user folder. Each test gets its own fixture object, whose Test_GameFolders base holds a data
 * folder and a user folder. Further tests cover a full disk, the choice of folders, settings,
 * passwords and launching.
 */
#include "Support/Test_GameFolders.h"
#include "Support/Test_Variables.h"

#include <csignal>

#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>

namespace fs = std::filesystem;
using testing::ElementsAre;

namespace
{
std::string ReadText( const std::string& xName )
{
    std::vector<unsigned char> aucData;
    return Mireo_Os::ReadFile( xName.c_str(), aucData ) ? std::string( aucData.begin(), aucData.end() ) : "(missing)";
}

bool WriteText( const char* szName, std::string_view xText )
{
    return Mireo_Os::WriteFile( szName, xText.data(), xText.size() );
}

std::vector<std::string> ListAll( const fs::path& xFolder )
{
    std::vector<std::string> axNames;
    for ( const fs::path& xPath : fs::recursive_directory_iterator( xFolder ) )
        axNames.push_back( xPath.lexically_relative( xFolder ) );
    // A directory is listed in no particular order, so the names are sorted to be comparable.
    std::ranges::sort( axNames );
    return axNames;
}

class Os : public testing::Test, public Test_GameFolders
{
};
}

TEST_F( Os, FindsFilesByTheEnginesNames )
{
    m_xData.Write( "text/English.mro", Test_ToBytes( "english" ) );
    m_xData.Write( "twin", Test_ToBytes( "lower" ) );
    m_xData.Write( "TWIN", Test_ToBytes( "upper" ) );
    m_xData.Write( "both", Test_ToBytes( "data" ) );
    m_xUser.Write( "Both", Test_ToBytes( "user" ) );
    ASSERT_EQ( mkfifo( ( m_xData.GetPath() / "pipe" ).c_str(), 0600 ), 0 );

    // Case and the kind or number of slashes don't matter, but an exact match comes first: twin
    // finds twin. The user folder goes before even an exact match in the data folder, so both
    // finds Both. A full path works if it leads into the data folder; a step up with .. is
    // refused.
    const std::pair<std::string, const char*> axCases[] = {
        { "Text\\english.MRO", "english" },
        { "\\\\TEXT\\\\.//english.mro", "english" },
        { m_xData.GetPath() / "TEXT/english.mro", "english" },
        { "twin", "lower" },
        { "Twin", "upper" }, // no exact match: the first in order
        { "both", "user" },
        { "/text/English.mro", "(missing)" },
        { "text\\..\\twin", "(missing)" },
        { "text", "(missing)" },
        { "pipe", "(missing)" }, // opening it would wait for ever
        { "", "(missing)" },
    };
    for ( const auto& [xName, szContent] : axCases )
        EXPECT_EQ( ReadText( xName ), szContent ) << xName;
}

TEST_F( Os, WritesAndRemovesInTheUserFolderOnly )
{
    m_xData.Write( "level", Test_ToBytes( "level" ) );
    EXPECT_FALSE( Mireo_Os::DeleteFile( "level" ) );
    EXPECT_FALSE( WriteText( "Prof\\b\\Game.sav", "no folder" ) );

    // PROF\\B is the folder that Prof\\b has just made, so the call succeeds and the first
    // spelling stays.
    for ( const char* szFolder : { "Prof\\b", "PROF\\B", "prof\\a", "prof\\c" } )
        EXPECT_TRUE( Mireo_Os::CreateFolder( szFolder ) );
    EXPECT_TRUE( WriteText( "prof\\b\\Game.sav", "first" ) );
    EXPECT_TRUE( WriteText( "PROF\\B\\GAME.SAV", "second" ) );
    EXPECT_TRUE( WriteText( "prof\\stray", "" ) );
    EXPECT_FALSE( WriteText( "prof\\..\\above", "" ) );
    EXPECT_FALSE( Mireo_Os::CreateFolder( "prof\\stray" ) );
    EXPECT_THAT( ListAll( m_xUser.GetPath() ),
                 ElementsAre( "Prof", "Prof/a", "Prof/b", "Prof/b/Game.sav", "Prof/c", "Prof/stray" ) );
    EXPECT_THAT( Mireo_Os::ListFolders( "prof" ), ElementsAre( "a", "b", "c" ) );

    // The temporary File lasts until the end of the statement, so the added text is written out
    // before the next line reads it.
    std::fputs( " line", Mireo_Os::File( Mireo_Os::OpenForAppending( "prof\\b\\game.sav" ) ).get() );
    EXPECT_EQ( ReadText( "prof/b/game.sav" ), "second line" );

    EXPECT_FALSE( Mireo_Os::RemoveFolder( "prof\\b" ) );
    EXPECT_TRUE( Mireo_Os::DeleteFile( "prof\\b\\game.sav" ) );
    EXPECT_TRUE( Mireo_Os::RemoveFolder( "prof\\b" ) );
    EXPECT_THAT( ListAll( m_xData.GetPath() ), ElementsAre( "level" ) );
}

TEST_F( Os, AFullDiskLeavesTheOldFile )
{
    ASSERT_TRUE( WriteText( "save", "old" ) );

    rlimit xUsual;
    getrlimit( RLIMIT_FSIZE, &xUsual );
    const rlimit xFull = { 10, xUsual.rlim_max };
    // Exceeding the size limit raises SIGXFSZ, which would end the process; ignored, it lets the
    // write fail with an error, as on a full disk.
    const auto pfnUsualHandler = std::signal( SIGXFSZ, SIG_IGN );
    setrlimit( RLIMIT_FSIZE, &xFull );
    const bool bWritten = WriteText( "save", "more than ten bytes" );
    setrlimit( RLIMIT_FSIZE, &xUsual );
    std::signal( SIGXFSZ, pfnUsualHandler );

    // Checked after the limit is lifted, since a failing check may itself have to write to a file.
    EXPECT_FALSE( bWritten );
    EXPECT_EQ( ReadText( "save" ), "old" );
    // No half-written helper file may stay behind.
    EXPECT_THAT( ListAll( m_xUser.GetPath() ), ElementsAre( "save" ) );
}

TEST_F( Os, OnlyOneCopyHasTheUserFolder )
{
    EXPECT_TRUE( Mireo_Os::TakeUserFolder() );
    EXPECT_FALSE( Mireo_Os::TakeUserFolder() );
}

TEST_F( Os, ChoosesTheUsualFolders )
{
    const Test_ScopedVariable xData( "VANTAR_DATA", m_xData.GetPath() );
    const Test_ScopedVariable xShare( "XDG_DATA_HOME", m_xUser.GetPath() );
    {
        const Test_ScopedVariable xHome( "VANTAR_HOME", m_xUser.GetPath() / "new" );
        Mireo_Os::SetFolders( "", "" );
        EXPECT_EQ( Mireo_Os::GetDataFolder(), m_xData.GetPath() );
        // The comparison needs an existing folder, so SetFolders must have made it.
        EXPECT_TRUE( fs::equivalent( Mireo_Os::GetUserFolder(), m_xUser.GetPath() / "new" ) );
    }
    // An empty VANTAR_HOME counts as none: the data folder then serves as the user folder too, or,
    // if it can't be written to, a folder under XDG_DATA_HOME does.
    const Test_ScopedVariable xHome( "VANTAR_HOME", "" );
    Mireo_Os::SetFolders( "", "" );
    EXPECT_EQ( Mireo_Os::GetUserFolder(), m_xData.GetPath() );
    Mireo_Os::SetFolders( m_xData.GetPath() / "not writable", "" );
    EXPECT_TRUE( fs::equivalent( Mireo_Os::GetUserFolder(), m_xUser.GetPath() / "vantar-oskel" ) );
}

TEST_F( Os, ReadsSettings )
{
    const Test_ScopedVariable xConfig( "XDG_CONFIG_HOME", m_xUser.GetPath() );
    EXPECT_EQ( Mireo_Os::GetSetting( "Name" ), "" );
    // Names must not be taken for Name. The value runs from the first = to the end of the line
    // without the carriage return, and the last line has no line end.
    m_xUser.Write( "vantar-oskel/settings", Test_ToBytes( "Names=other\r\nName=a=b\r\nPath=/there" ) );
    EXPECT_EQ( Mireo_Os::GetSetting( "Name" ), "a=b" );
    EXPECT_EQ( Mireo_Os::GetSetting( "Path" ), "/there" );
}

TEST_F( Os, KeepsPasswordsInTheKeyring )
{
    const Test_Keyring xKeyring;

    // These accented letters are single bytes and not valid UTF-8, yet must come back unchanged.
    EXPECT_TRUE( Mireo_Os::StorePassword( "J\xF6rg", "s\xE9same" ) );
    EXPECT_TRUE( Mireo_Os::StorePassword( "Ann", "x" ) );
    EXPECT_EQ( Mireo_Os::LoadPassword( "J\xF6rg" ), "s\xE9same" );
    EXPECT_TRUE( Mireo_Os::StorePassword( "J\xF6rg", "" ) );
    EXPECT_EQ( Mireo_Os::LoadPassword( "J\xF6rg" ), "" );
    EXPECT_EQ( Mireo_Os::LoadPassword( "Ann" ), "x" );
}

TEST_F( Os, LaunchesWithOneArgumentThatNoShellReads )
{
    // The script notes the number of arguments and the first one in the folder it is started in. A
    // shell reading the text would have split it and run $(c).
    m_xData.Write( "update", Test_ToBytes( "#!/bin/sh\nprintf '%s:%s' $# \"$1\" > given\n" ) );
    const char* szFolder = m_xUser.GetPath().c_str();
    EXPECT_EQ( Mireo_Os::Launch( "missing", "", szFolder ), Mireo_Os::LAUNCH_NO_PROGRAM );
    EXPECT_EQ( Mireo_Os::Launch( "update", "", "/no/such/folder" ), Mireo_Os::LAUNCH_NO_FOLDER );
    // The file is there but not yet executable.
    EXPECT_EQ( Mireo_Os::Launch( "update", "", szFolder ), Mireo_Os::LAUNCH_FAILED );

    fs::permissions( m_xData.GetPath() / "update", fs::perms::owner_all );
    ASSERT_EQ( Mireo_Os::Launch( "Update", "a b; $(c)", szFolder ), Mireo_Os::LAUNCH_STARTED );
    // Waits for the script to end, or its output might not be complete.
    wait( nullptr );
    EXPECT_EQ( ReadText( "given" ), "1:a b; $(c)" );
}
