/*
 * Gives tests of the menu system a small set of pages whose callbacks write to one shared log, so
 * that a test can compare the order of events as text. Open resets the options, puts four logging
 * pages into the re-entry set, enters the first and empties the log. A test then sends operations
 * through Do, which lets the menus settle, and reads what happened with TakeLog. A page can also
 * be given an operation to run from inside its own callback, which tests menu changes that are
 * nested in others.
 */
#pragma once

// The real dialogs, and a few pages that only note what happens to them. Page A is shown, and has had its first update.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"
#include "FrontEnd/Tovak_Platform_Menu_Transit.h"
#include "Game/Tovak_Game_Options.h"
#include "Support/Test_Menus.h"

inline constexpr Tovak_Menu_Id A = TOVAK_MENU_MAIN, B = TOVAK_MENU_CAMPAIGN, C = TOVAK_MENU_DIFFICULTY,
                               D = TOVAK_MENU_HOST_SETTINGS;
inline constexpr Tovak_Menu_Id TRANSIT = TOVAK_MENU_PC_TRANSIT, MISSING = TOVAK_MENU_UNUSED_11;

class Test_FakePage : public Tovak_Menu
{
public:
    Test_FakePage( char cName, std::string& xLog ) : m_cName( cName ), m_xLog( xLog ) {}

    void OnEnter( bool bBack ) override { Note( bBack ? "<" : ">", m_xOnEnter ); }
    void OnAccept() override { Note( "ok" ); }
    void OnLayerClosed( bool bCancelled ) override { Note( bCancelled ? "cancelled" : "accepted", m_xOnLayerClosed ); }
    void HandleDataElement( int iData ) override { Note( "data" + std::to_string( iData ) ); }
    void HandleInput( uint32_t uAction ) override { Note( "key" + std::to_string( uAction ) ); }
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override { NoteAnswer( "dialog", iDialog, eAnswer ); }
    void HandleBackgroundDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override
    {
        NoteAnswer( "open", iDialog, eAnswer );
    }
    void OnBackgroundDialogClosed() override { Note( "closed" ); }

    std::optional<Tovak_Menu_Operation> m_xOnEnter, m_xOnLayerClosed; // each runs once

private:
    // Puts the page's letter before the event and a space between entries: A left for B might read
    // "A> B>".
    void Note( const std::string& xWhat ) { m_xLog += ( m_xLog.empty() ? "" : " " ) + ( m_cName + xWhat ); }
    void Note( const std::string& xWhat, std::optional<Tovak_Menu_Operation>& xThen )
    {
        Note( xWhat );
        // The operation is taken out before it runs. It may enter this same page again and come
        // back here, and would otherwise be run a second time.
        if ( const auto xOperation = std::exchange( xThen, std::nullopt ) )
            Tovak_Menu_System::DoOperation( *xOperation );
    }
    void NoteAnswer( const char* szKind, int iDialog, int iAnswer )
    {
        Note( szKind + std::to_string( iDialog ) + "=" + std::to_string( iAnswer ) );
    }

    char m_cName;
    std::string& m_xLog;
};

class Test_FakePages : public Test_Menus
{
protected:
    // A is followed by B and B by C; the transit page leads to a page that isn't there. Both callbacks of each lead to D or C.
    void Open()
    {
        Tovak_Menu_Text_System::GetGameOptions() = {};
        Tovak_Menu_Text_System::GetGameOptions().m_xServerOptions.m_bInternetGame = false;
        Tovak_Menu_System::OpenSet( TOVAK_MENU_SET_REENTRY );
        for ( char cName = 'A'; const Tovak_Menu_Id eId : { A, B, C, D } )
        {
            Tovak_Menu* const pxPage = Tovak_Menu_System::AddMenu( eId, std::make_unique<Test_FakePage>( cName++, m_xLog ) );
            // A is the root and has nothing behind it; the others go back to A.
            pxPage->m_eBackMenu = eId == A ? TOVAK_MENU_NONE : A;
            pxPage->m_eNextMenu = eId == A ? B : C;
            pxPage->m_axStandardCallbacks[TOVAK_MENU_CALLBACK_BACK] = { TOVAK_MENU_OP_GOTO_BACK, D };
            pxPage->m_axStandardCallbacks[TOVAK_MENU_CALLBACK_FORWARD] = { TOVAK_MENU_OP_GOTO, C };
        }
        Tovak_Menu_System::CreateMenu( TRANSIT )->m_eNextMenu = MISSING;
        Tovak_Menu_System::EnterMenu( A, false );
        RunFrames();
        // Entering A has already been logged by now; without this each test would begin with that
        // entry.
        m_xLog.clear();
    }

    // The cast is unchecked, so this is for A to D alone; the transit page is of another class.
    static Test_FakePage& Page( Tovak_Menu_Id eId ) { return static_cast<Test_FakePage&>( *Tovak_Menu_System::GetMenu( eId ) ); }
    // Value refers to the options that the menus work on, GameValue reads those of the game.
    // Comparing the two shows whether a change has been handed over.
    static int& Value() { return Tovak_Menu_System::GetOptionsForMenu().m_xServerOptions.m_iGamesPerMap; } // 1 at first
    static int GameValue() { return Tovak_Menu_Text_System::GetGameOptions().m_xServerOptions.m_iGamesPerMap; }

    static void Do( Tovak_Menu_Operation xOperation )
    {
        Tovak_Menu_System::DoOperation( xOperation );
        Settle();
    }

    std::string TakeLog() { return std::exchange( m_xLog, "" ); }

private:
    std::string m_xLog;
};
