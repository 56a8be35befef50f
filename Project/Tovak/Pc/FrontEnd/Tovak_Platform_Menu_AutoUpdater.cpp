/*
 * Runs one update check as a small state machine, in which m_eState decides what Update and the
 * button may do. Build has to come first, because SetState writes to the items it creates.
 * RefreshItems starts the query, Update waits for the answer, and an available update leads
 * through the offer dialog to Launch. The other ways end in STATE_DONE, where the button leads to
 * the main menu.
 */
#include "FrontEnd/Tovak_Platform_Menu_AutoUpdater.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Os.h"
#include "Core/Mireo_Timers.h"
#include "Core/Tovak_Platform_Core.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Multiplayer/Tovak_GameSpy_QR2.h"
#include "Multiplayer/Tovak_Game_Info.h"

#include <filesystem>

namespace
{
enum Updater_Element
{
    ELEMENT_CONTINUE,
    ELEMENT_NOTHING
};

// These numbers are given to StartDialog and tell HandleDialogReturn which dialog has been closed.
enum Updater_Dialog
{
    DIALOG_OFFER = 0,
    DIALOG_FAILED = 2
};

// Of the PC's own texts.
enum Updater_Text
{
    UPDATER_TEXT_LOOKING = 4,
    UPDATER_TEXT_OFFER = 5, // a title; the body is the next text
    UPDATER_TEXT_FAILED_TITLE = 7,
    UPDATER_TEXT_FAILED = 11
};

constexpr float QUERY_SECONDS = 5.0f;
constexpr Mireo_Vector_2 MESSAGE_POSITION = { 0.5f, 0.5f };

// The text goes to the log through Fail; the player sees the same message whatever the reason.
const char* Updater_Describe( Mireo_Os::LaunchResult eResult )
{
    switch ( eResult )
    {
    case Mireo_Os::LAUNCH_NO_PROGRAM: return "Invalid patching executable";
    case Mireo_Os::LAUNCH_NO_FOLDER: return "Invalid patching path";
    default: return "Unknown error";
    }
}
}

void Tovak_Platform_Menu_AutoUpdater::Build()
{
    m_pxMessage = Tovak_Menu_System::AddText( *this, Tovak_Platform_Core::GetPcText( UPDATER_TEXT_LOOKING ), MESSAGE_POSITION,
                                              TOVAK_MENU_TEXT_SIZE_BUTTON, TOVAK_MENU_FORMAT_CENTRE );
    m_pxContinue = AddButton(
        { PLACE_STANDARD, STANDARD_BUTTON_OK, CAPTION_OF_ITS_TYPE, Tovak_Menu_Operation::Data( ELEMENT_CONTINUE ), AS_FORWARD } );
}

// Sets the state and the full waiting time before the query starts, so a page shown again begins
// afresh. If the query can't start, Fail moves on to STATE_DONE at once and the player only sees
// the button.
void Tovak_Platform_Menu_AutoUpdater::RefreshItems()
{
    SetState( STATE_QUERY );
    m_fSecondsLeft = QUERY_SECONDS;
    Tovak_Game_Info::Log( "Patch - Checking for update: version %d", Tovak_GameSpy_QR2::GetGameVersionNumber() );
    if ( !StartQuery() )
        Fail( "Query failed", false );
}

bool Tovak_Platform_Menu_AutoUpdater::StartQuery()
{
    return Mireo_GameSpy_Patch::Start( Tovak_GameSpy_QR2::GetGameName(), Tovak_GameSpy_QR2::GetGameVersionNumber() );
}

// Message, button and focus follow from the state here, so a change of m_eState has to go through
// this method. The button is available in STATE_DONE alone, and entering STATE_LAUNCHED asks the
// game to quit.
void Tovak_Platform_Menu_AutoUpdater::SetState( State eState )
{
    m_eState = eState;
    m_pxMessage->m_bHidden = eState != STATE_QUERY;
    m_pxContinue->SetAvailable( eState == STATE_DONE );
    if ( eState == STATE_DONE )
        SetFocusedGadget( m_pxContinue );
    else if ( eState == STATE_LAUNCHED )
        Tovak_Platform_Core::RequestUpdateQuit();
}

void Tovak_Platform_Menu_AutoUpdater::Update()
{
    Tovak_Menu::Update();
    // In the other states the page waits for a dialog, the button or the quit, and there is no
    // query to poll.
    if ( m_eState != STATE_QUERY )
        return;

    m_fSecondsLeft -= Mireo_Timers::GetFrameTime();
    // An empty result means no answer yet. Polling comes before the look at the clock, so an
    // answer that arrives in the frame where the time runs out still counts. At 0.02 seconds a
    // frame, the five seconds last about 250 frames.
    if ( std::optional<Mireo_GameSpy_Patch::Answer> xAnswer = PollQuery() )
    {
        // Kept in the member because Launch needs the address later, after the player has closed
        // the dialog.
        m_xAnswer = std::move( *xAnswer );
        ActOnAnswer();
    }
    else if ( m_fSecondsLeft < 0.0f )
        Fail( "Query timed out", false );
}

void Tovak_Platform_Menu_AutoUpdater::ActOnAnswer()
{
    Tovak_Game_Info::Log( "Patch - Available: %s, version \"%s\", URL \"%s\"", m_xAnswer.m_bAvailable ? "yes" : "no",
                          m_xAnswer.m_xVersion.c_str(), m_xAnswer.m_xAddress.c_str() );
    if ( !m_xAnswer.m_bAvailable )
        return SetState( STATE_DONE );

    SetState( STATE_ASKING );
    Tovak_Menu_System::StartDialog( Tovak_Platform_Core::GetPcText( UPDATER_TEXT_OFFER ),
                                    Tovak_Platform_Core::GetPcText( UPDATER_TEXT_OFFER + 1 ), DIALOG_OFFER,
                                    TOVAK_MENU_DIALOG_YES_NO_CUSTOM );
}

void Tovak_Platform_Menu_AutoUpdater::HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer )
{
    // Declining the offer and closing the failure message both take the other branch, which frees
    // the button.
    if ( iDialog == DIALOG_OFFER && eAnswer == TOVAK_MENU_ANSWER_ACCEPTED )
        Launch();
    else
        SetState( STATE_DONE );
}

// What the updater fetches replaces the game, so it may only come over a line that nobody can change.
void Tovak_Platform_Menu_AutoUpdater::Launch()
{
    if ( !m_xAnswer.m_xAddress.starts_with( "https://" ) )
        return Fail( "Unknown error", true );

    // With an error code, current_path returns an empty path on failure and doesn't throw a
    // filesystem_error. The code itself isn't looked at.
    std::error_code xNoFolder;
    std::string xGame = Mireo_Os::GetSetting( "Path" );
    if ( xGame.empty() )
        xGame = std::filesystem::current_path( xNoFolder ).string();
    // The setting wins over the current folder. A "Path" of "/opt/game" gives the folder
    // "/opt/game/patches" and the program "/opt/game/patches/fpupdate".
    const std::string xFolder = xGame + "/patches";
    const std::string xProgram = xFolder + "/fpupdate";
    Tovak_Game_Info::Log( "Patch - Launching updater: \"%s\"", xProgram.c_str() );
    const Mireo_Os::LaunchResult eResult = Mireo_Os::Launch( xProgram.c_str(), m_xAnswer.m_xAddress.c_str(), xFolder.c_str() );
    if ( eResult == Mireo_Os::LAUNCH_STARTED )
        SetState( STATE_LAUNCHED );
    else
        Fail( Updater_Describe( eResult ), true );
}

// Logs the reason in either case. Without bTell the page goes straight to STATE_DONE, as for a
// query that failed or timed out; with it, the player gets a message first.
void Tovak_Platform_Menu_AutoUpdater::Fail( const char* szReason, bool bTell )
{
    Tovak_Game_Info::Log( "Patch - Error: \"%s\"", szReason );
    if ( !bTell )
        return SetState( STATE_DONE );
    // Keeps the button unavailable while the message is open; HandleDialogReturn then sets
    // STATE_DONE.
    SetState( STATE_ASKING );
    Tovak_Menu_System::StartDialog( Tovak_Platform_Core::GetPcText( UPDATER_TEXT_FAILED_TITLE ),
                                    Tovak_Platform_Core::GetPcText( UPDATER_TEXT_FAILED ), DIALOG_FAILED, TOVAK_MENU_DIALOG_OK );
}

void Tovak_Platform_Menu_AutoUpdater::HandleDataElement( int iData )
{
    // A continue that arrives in another state passes the assertion below and does nothing.
    if ( iData == ELEMENT_CONTINUE && m_eState == STATE_DONE )
        Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_GOTO, TOVAK_MENU_MAIN } );
    else
        MIREO_ASSERT( iData == ELEMENT_CONTINUE || iData == ELEMENT_NOTHING, "Unhandled data." );
}
