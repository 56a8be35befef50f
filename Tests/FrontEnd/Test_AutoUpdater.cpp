// The page that offers a newer version, with the service's answer given by the test.

#include "Core/Mireo_Keys.h"
#include "Core/Mireo_Os.h"
#include "Core/Tovak_Core.h"
#include "FrontEnd/Tovak_Platform_Menu_AutoUpdater.h"
#include "Support/Test_Folders.h"
#include "Support/Test_Menus.h"
#include "Support/Test_Variables.h"

#include <filesystem>
#include <fstream>

namespace
{
// Answers in place of the service, so no request is sent. PollQuery gives the same answer at every
// call, and nullopt stands for a service that hasn't replied yet.
struct UpdaterPage : Tovak_Platform_Menu_AutoUpdater
{
    explicit UpdaterPage( const std::optional<Mireo_GameSpy_Patch::Answer>& xAnswer ) : m_xGiven( xAnswer ) {}

    bool StartQuery() override { return true; }
    std::optional<Mireo_GameSpy_Patch::Answer> PollQuery() override { return m_xGiven; }

    std::optional<Mireo_GameSpy_Patch::Answer> m_xGiven;
};

class AutoUpdater : public Test_Menus
{
protected:
    static constexpr Tovak_Menu_Id PAGE = TOVAK_MENU_UNUSED_22;

    // Makes the temporary folder the game's folder, so that the page looks there for the updater.
    AutoUpdater() { m_xSettings.Set( "Path", m_xFolder.GetPath() ); }
    // The flag is static and would carry over into the next test.
    ~AutoUpdater() override { Tovak_Core::s_bQuitForUpdate = false; }

    // The set must be open before the page can be added, and the page built before it is entered.
    // The frames let it take the answer; the second Settle is for a dialog which that answer may
    // bring up.
    static void Open( const std::optional<Mireo_GameSpy_Patch::Answer>& xAnswer )
    {
        Tovak_Menu_System::OpenSet( TOVAK_MENU_SET_FRONT_END );
        Tovak_Menu_System::AddMenu( PAGE, std::make_unique<UpdaterPage>( xAnswer ) )->Build();
        Tovak_Menu_System::EnterMenu( PAGE, false );
        Settle();
        RunFrames();
        Settle();
    }

    void WriteUpdater() const
    {
        const std::filesystem::path xProgram = m_xGame / "patches/fpupdate";
        std::filesystem::create_directories( xProgram.parent_path() );
        // The script notes how many arguments it got and the first of them. It writes to another
        // name and then renames the file, so "got" never appears half written. It must be
        // executable, and its relative paths need "patches" as the working folder.
        std::ofstream( xProgram ) << "#!/bin/sh\necho \"$#:$1\" > got.new && mv got.new got\n";
        std::filesystem::permissions( xProgram, std::filesystem::perms::owner_all );
    }

    // Of the updater, which is a program of its own.
    std::string WaitForArguments() const
    {
        // Gives up after about ten seconds. The line then stays empty, and the comparison fails
        // instead of the test hanging.
        for ( int i = 0; i < 1000 && !std::filesystem::exists( m_xGame / "patches/got" ); ++i )
            Mireo_Os::Sleep( 10 );
        std::string xLine;
        std::getline( std::ifstream( m_xGame / "patches/got" ) >> std::ws, xLine );
        return xLine;
    }

    const Test_TemporaryFolder m_xFolder;
    Test_Settings m_xSettings;
    const std::filesystem::path m_xGame = m_xFolder.GetPath();
    // The space, the semicolon and $(x) would all mean something to a shell. If the address went
    // through one, the script would not get it as one unchanged argument.
    const Mireo_GameSpy_Patch::Answer m_xNewer{ true, "4", "https://127.0.0.1/patch 4;$(x)" };
};
}

TEST_F( AutoUpdater, GetsTheAddressAsItsOneArgumentAndTheGameQuits )
{
    WriteUpdater();
    Open( m_xNewer );
    EXPECT_EQ( GetStack(), ( std::vector<int>{ PAGE, TOVAK_MENU_DIALOG_YES_NO_CUSTOM } ) );
    Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_DIALOG_RETURN, TOVAK_MENU_NONE, TOVAK_MENU_ANSWER_ACCEPTED } );
    Settle();
    EXPECT_EQ( WaitForArguments(), "1:" + m_xNewer.m_xAddress );
    EXPECT_TRUE( Tovak_Core::s_bQuitForUpdate );
}

TEST_F( AutoUpdater, GoesOnWhenThereIsNothingToInstall )
{
    const auto fnAnswer = []( Tovak_Menu_Answer eAnswer ) {
        Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_DIALOG_RETURN, TOVAK_MENU_NONE, eAnswer } );
        Settle();
    };
    // The common end of all cases: the page stands alone, the game goes on, and Enter leads to the
    // main menu.
    const auto fnExpectDone = [] {
        EXPECT_EQ( GetStack(), std::vector<int>{ PAGE } );
        EXPECT_FALSE( Tovak_Core::s_bQuitForUpdate );
        Tap( MireoKey_Enter );
        EXPECT_EQ( GetStack(), std::vector<int>{ TOVAK_MENU_MAIN } );
    };

    Open( Mireo_GameSpy_Patch::Answer{} );
    fnExpectDone();

    Open( std::nullopt ); // the service stays silent
    // By now the page must have stopped waiting of its own accord.
    RunFrames( 6 * FRAMES_PER_SECOND );
    fnExpectDone();

    Open( m_xNewer );
    fnAnswer( TOVAK_MENU_ANSWER_DECLINED );
    fnExpectDone();

    for ( const char* szAddress : { "https://127.0.0.1/", "http://127.0.0.1/" } ) // there is no updater; not a safe line
    {
        Open( Mireo_GameSpy_Patch::Answer{ true, "4", szAddress } );
        fnAnswer( TOVAK_MENU_ANSWER_ACCEPTED );
        // Accepting the offer leads to a notice instead of an update, and the notice has to be
        // answered before the page goes on.
        EXPECT_EQ( GetStack(), ( std::vector<int>{ PAGE, TOVAK_MENU_DIALOG_OK } ) );
        fnAnswer( TOVAK_MENU_ANSWER_ACCEPTED );
        fnExpectDone();
        // Written at the end of the round, so the first one fails for want of an updater and the
        // second, which has one, because of its http address.
        WriteUpdater();
    }
}
