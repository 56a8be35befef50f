/*
 * Shows how a mission ended and offers the ways on from there. Build reads the outcome into
 * m_bFailed and m_bFollowOn, and these decide the title, the rows, the music and the dialog that
 * OnEnter opens. The rows send data elements to HandleDataElement, which acts at once or asks a
 * question, and HandleDialogReturn carries out the answer. Rows, saving, loading, restarting and
 * quitting come from the hub class.
 */
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_Intermap.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashedLocalisedText.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_Random.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Mission_State.h"
#include "Game/Tovak_Mission_System.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Menus/Mireo_Menu_Item_Text.h"
#include "Sound/Mireo_Music.h"

namespace
{
// The gap at 3 and 4 belongs to the hub's ELEMENT_SAVE and ELEMENT_LOAD, which arrive in the same
// switch.
enum Intermap_Element
{
    INTERMAP_QUICK_LOAD = 0,
    INTERMAP_RESTART = 1,
    INTERMAP_CONTINUE = 2,
    INTERMAP_QUIT = 5
};

// The quit dialog must stay last: HandleDialogReturn passes every higher number to the base class.
enum Intermap_Dialog
{
    INTERMAP_DIALOG_FAILURE,
    INTERMAP_DIALOG_RESTART,
    INTERMAP_DIALOG_SAVE,
    INTERMAP_DIALOG_QUIT
};

enum Intermap_PageText
{
    INTERMAP_TEXT_LOAD = 1,
    INTERMAP_TEXT_QUICK_LOAD,
    INTERMAP_TEXT_STATUS,
    INTERMAP_TEXT_RESTART,
    INTERMAP_TEXT_QUIT,
    INTERMAP_TEXT_SAVE
};

constexpr int TEXT_MISSION_COMPLETE = 22, TEXT_MISSION_FAILED = 23, TEXT_STAGE_COMPLETE = 24;
constexpr int TEXT_SAVE_QUESTION_TITLE = 660, TEXT_SAVE_QUESTION_BODY = 661, TEXT_CONTINUE = 912;

// The first track and the count of each set: victory has tracks 17 to 20, defeat 21 to 25.
constexpr uint32_t FIRST_VICTORY_TRACK = 17, VICTORY_TRACKS = 4, FIRST_DEFEAT_TRACK = 21, DEFEAT_TRACKS = 5;
}

void Tovak_Menu_Intermap::Build()
{
    using Operation = Tovak_Menu_Operation;
    m_bFailed = Tovak_Mission_State::IsMissionFailed();
    // Only a mission that didn't fail can lead straight into the next one.
    m_bFollowOn = !m_bFailed && Tovak_Mission_System::GetDirectNextMission() != TOVAK_MISSION_NULL;
    const bool bNetworked = Tovak_Game_Mode::IsGameNetworked();
    Tovak_Menu_System::AddTitle( *this )->SetText( Mireo_LocalisedText::GetText( m_bFailed     ? TEXT_MISSION_FAILED
                                                                                 : m_bFollowOn ? TEXT_STAGE_COMPLETE
                                                                                               : TEXT_MISSION_COMPLETE ) );

    // Saving is offered only between two missions that follow each other directly.
    if ( m_bFollowOn )
        AddSaveRow( INTERMAP_TEXT_SAVE );
    AddLoadRow( INTERMAP_TEXT_LOAD );
    if ( Tovak_Game_Core::CanQuickLoad() )
        AddRow( INTERMAP_TEXT_QUICK_LOAD, Operation::Data( INTERMAP_QUICK_LOAD ) );
    AddRow( INTERMAP_TEXT_STATUS,
            { TOVAK_MENU_OP_GOTO, bNetworked ? Tovak_Game_Mode::GetScoreboardMenuId() : TOVAK_MENU_INGAME_SUMMARY } );
    AddRow( INTERMAP_TEXT_RESTART, Operation::Data( INTERMAP_RESTART ) );
    // After a failure this row is called Quit, yet it sends the same element as Continue: both
    // simply leave the menus.
    AddRow( m_bFailed ? INTERMAP_TEXT_QUIT : Tovak_Menu_Caption::Localised( TEXT_CONTINUE ),
            Operation::Data( INTERMAP_CONTINUE ) );
    // With a follow-on mission the row above means going on, so quitting needs a row and an
    // element of its own.
    if ( m_bFollowOn )
        AddRow( INTERMAP_TEXT_QUIT, Operation::Data( INTERMAP_QUIT ) );
    LinkRows();
    m_pxMenu->m_bCanLose = true; // it comes in the middle of a fight, over the trigger

    if ( !bNetworked )
        PlayMusic();
}

void Tovak_Menu_Intermap::PlayMusic() const
{
    const uint32_t uChance = Mireo_Random::GetValue() >> 1;
    // The remainder picks a track within the set. If uChance is 7, defeat plays 21 + 2 = 23 and
    // victory 17 + 3 = 20.
    Mireo_Music::PlayNow( m_bFailed ? FIRST_DEFEAT_TRACK + uChance % DEFEAT_TRACKS
                                    : FIRST_VICTORY_TRACK + uChance % VICTORY_TRACKS );
}

void Tovak_Menu_Intermap::OnEnter( bool bBack )
{
    Tovak_Menu::OnEnter( bBack );
    // Transitions are off only while a dialog may be opened. No return may be put between here and
    // the last line, or they would stay off.
    Tovak_Menu_System::s_bTransitionsEnabled = false;
    // The exchange marks the offer as made, so coming back to this page, for example from the save
    // page, doesn't ask again. It runs only for a follow-on mission.
    if ( m_bFollowOn && !std::exchange( m_bSaveOffered, true ) )
    {
        Tovak_Menu_System::StartDialogById( TEXT_SAVE_QUESTION_TITLE, TEXT_SAVE_QUESTION_BODY, INTERMAP_DIALOG_SAVE,
                                            TOVAK_MENU_DIALOG_YES_NO );
    }
    else if ( const uint32_t uReason = Tovak_Mission_State::TakeFailureText(); uReason != 0 && m_bFailed )
    {
        // Reached only if the mission failed and there is a reason to give; a reason of 0 means no
        // dialog. The body is found by its hash, the title by its number.
        Tovak_Menu_System::StartDialog( Mireo_LocalisedText::GetText( TEXT_MISSION_FAILED ),
                                        Mireo_HashedLocalisedText::GetText( uReason ), INTERMAP_DIALOG_FAILURE,
                                        TOVAK_MENU_DIALOG_OK );
    }
    Tovak_Menu_System::s_bTransitionsEnabled = true;
}

void Tovak_Menu_Intermap::HandleDataElement( int iData )
{
    switch ( iData )
    {
    // Falls through on purpose: after asking for the quick load, the menus must close as they do
    // for Continue.
    case INTERMAP_QUICK_LOAD: Tovak_Game_Core::QuickLoad(); [[fallthrough]];
    case INTERMAP_CONTINUE: return Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_LEAVE_ALL );
    case INTERMAP_RESTART: return AskToRestart( INTERMAP_DIALOG_RESTART );
    case ELEMENT_SAVE: return GoToSave( TOVAK_MENU_INTERMAP_SAVE );
    case ELEMENT_LOAD: return PrepareLoad();
    // The question is for local games; in a networked one this element does nothing.
    case INTERMAP_QUIT:
        if ( !Tovak_Game_Mode::IsGameNetworked() )
            AskToQuit( INTERMAP_DIALOG_QUIT );
        return;
    }
    MIREO_FAIL( "Unhandled data element" );
}

void Tovak_Menu_Intermap::HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer )
{
    if ( iDialog > INTERMAP_DIALOG_QUIT )
        return Tovak_Menu::HandleDialogReturn( iDialog, eAnswer );
    // A decline leaves the player on this page, whichever question it was.
    if ( eAnswer == TOVAK_MENU_ANSWER_DECLINED )
        return;

    // The failure dialog has no case because it only informs; closing it needs no further step.
    switch ( iDialog )
    {
    case INTERMAP_DIALOG_RESTART: return RestartAndLeave();
    case INTERMAP_DIALOG_SAVE: return GoToSave( TOVAK_MENU_INTERMAP_SAVE );
    case INTERMAP_DIALOG_QUIT: return QuitAndLeave();
    }
}
