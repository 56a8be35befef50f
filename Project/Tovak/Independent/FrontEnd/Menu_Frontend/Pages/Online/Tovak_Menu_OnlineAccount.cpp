/*
 * Offers the stored account for use, or a way on without one, and leaves word of the choice in
 * m_iOnlineRequest before it changes page. OnEnter decides whether to ask at all, arranges the
 * buttons for a mission or for viewing scores, and fills the shared fields from the profile.
 * Buttons arrive in HandleDataElement, which acts at once or opens a dialog whose answer comes
 * back to HandleDialogReturn. The connecting page later takes the request and reads the same
 * shared fields.
 */
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_OnlineAccount.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_String.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_TextEntry.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "FrontEnd/Tovak_Platform_Menu.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Network/Mireo_GameSpy_Available.h"

namespace
{
// What the buttons send to HandleDataElement.
enum OnlineAccount_Element
{
    ACCOUNT_USE,
    ACCOUNT_FORGET,
    ACCOUNT_CREATE,
    ACCOUNT_SCORES_ONLY
};

enum OnlineAccount_Dialog
{
    // Starts where the fields end: with four fields these are 4 to 7, and 0 to 3 remain for the
    // base class, which hands them to the text entries.
    DIALOG_PLAY_WITHOUT = Tovak_Menu_Online::NUMBER_OF_FIELDS,
    DIALOG_NEEDS_ACCOUNT,
    DIALOG_NEVER_ASK,
    DIALOG_NOT_CONNECTED
};

constexpr int TEXT_NOT_CONNECTED_TITLE = 508, TEXT_NOT_CONNECTED_BODY = 1663;
constexpr int TEXT_NO_SERVICE_TITLE = 455, TEXT_NO_SERVICE_BODY = 457;
constexpr int TEXT_ACCOUNT = 764, TEXT_EXPLANATION = 765, TEXT_NO_ACCOUNT = 769, TEXT_CREATE = 770;
constexpr int TEXT_NEVER_ASK_TITLE = 777, TEXT_NEVER_ASK_BODY = 1537;
constexpr int TEXT_PLAY_WITHOUT_TITLE = 1500, TEXT_PLAY_WITHOUT_BODY = 1501;
constexpr int TEXT_NEEDS_ACCOUNT_TITLE = 1515, TEXT_NEEDS_ACCOUNT_BODY = 1516;

// clang-format off
constexpr Tovak_Menu_Button s_axAccountButtons[] =
{   // from left to right; the callbacks of those that come and go are set with them
    TOVAK_MENU_BACK_BUTTON,
    { PLACE_POSITION, BUTTON_POSITION_CENTRE_LEFT,  Tovak_Menu_Caption::Localised( TEXT_NO_ACCOUNT ), Tovak_Menu_Operation::Data( ACCOUNT_FORGET ) },
    { PLACE_POSITION, BUTTON_POSITION_CENTRE,       Tovak_Menu_Caption::Localised( TEXT_NO_ACCOUNT ), Tovak_Menu_Operation::Data( ACCOUNT_SCORES_ONLY ) },
    { PLACE_POSITION, BUTTON_POSITION_CENTRE_RIGHT, Tovak_Menu_Caption::Localised( TEXT_CREATE ),     Tovak_Menu_Operation::Data( ACCOUNT_CREATE ) },
    { PLACE_STANDARD, STANDARD_BUTTON_NEXT,         Tovak_Menu_Caption::Localised( TEXT_ACCOUNT ),    Tovak_Menu_Operation::Data( ACCOUNT_USE ) },
};
// clang-format on

constexpr int ACCOUNT_FIRST_ROW = 5;
constexpr Mireo_Vector_2 ACCOUNT_EXPLANATION_POSITION = { 0.1f, 0.2f }, ACCOUNT_EXPLANATION_SIZE = { 0.8f, 0.2f };
constexpr Mireo_Vector_2 ACCOUNT_FRAME_POSITION = { 0.05f, 0.15f }, ACCOUNT_FRAME_SIZE = { 0.9f, 0.3f };

// The request has to be written before the change of page, since the connecting page reads it on
// entry and then resets it.
void Account_Connect( Tovak_Online_Request eRequest )
{
    Tovak_Menu_System::GetOptionsForMenu().m_iOnlineRequest = eRequest;
    // Who finds the service closed comes back here, and can go on without.
    Tovak_Menu_System::GetMenu( TOVAK_MENU_PC_ONLINE_CHECK )->m_eBackMenu = TOVAK_MENU_ONLINE_ACCOUNT;
    Tovak_Platform_Menu::GotoNetworkEntry();
}

bool Account_IsViewingScores()
{
    return Tovak_Menu_System::GetOptionsForMenu().m_bViewingOnlineScores;
}
}

void Tovak_Menu_OnlineAccount::Build()
{
    // The buttons come back in the order of the table, and the indices below depend on it: 1, 2
    // and 3 are those that come and go, and the last one uses the account. Whoever reorders the
    // table has to change these too.
    const std::vector<Mireo_Menu_Item_Button*> apxButtons = AddButtons( s_axAccountButtons );
    m_pxNoAccount = apxButtons[1];
    m_pxScoresOnly = apxButtons[2];
    m_pxCreate = apxButtons[3];
    AddHeading( TEXT_ACCOUNT );
    Tovak_Menu_System::AddMessage( *this, Mireo_LocalisedText::GetText( TEXT_EXPLANATION ), ACCOUNT_EXPLANATION_POSITION,
                                   ACCOUNT_EXPLANATION_SIZE );
    m_pxMenu->Add<Tovak_Menu_Item_Frame>( ACCOUNT_FRAME_POSITION, ACCOUNT_FRAME_SIZE );

    // The three entries take rows 5, 6 and 7, and each has the last button as its forward item.
    AddEntry( EMAIL, ACCOUNT_FIRST_ROW, s_wszEmail, apxButtons.back() );
    AddEntry( NICKNAME, ACCOUNT_FIRST_ROW + 1, s_wszNickname, apxButtons.back() );
    AddEntry( PASSWORD, ACCOUNT_FIRST_ROW + 2, s_wszPassword, apxButtons.back() );
    LinkUpAndDown( { m_apxEntries[EMAIL], m_apxEntries[NICKNAME], m_apxEntries[PASSWORD], apxButtons.back() }, RING );
    LinkLeftAndRight( apxButtons, RING );
    // The ring above holds just the last button. Here all of them get the same neighbours, so that
    // up leads to the password and down to the e-mail address from whichever button has the focus.
    for ( Mireo_Menu_Item_Button* const pxButton : apxButtons )
    {
        pxButton->m_pxUp = m_apxEntries[PASSWORD]->GetItem();
        pxButton->m_pxDown = m_apxEntries[EMAIL]->GetItem();
    }
    m_pxContinue = apxButtons.back();
}

void Tovak_Menu_OnlineAccount::OnEnter( bool bBack )
{
    // Comes before FillIn, which may move the focus to the password; the other way round that
    // choice would be lost.
    SetFocusedGadget( m_pxContinue );
    const bool bViewingScores = Account_IsViewingScores();
    ShowChoices( bViewingScores );
    // Has to come before FillIn. A profile without a stored account then starts with empty fields,
    // not with what was typed on an earlier visit.
    ClearAccount();
    if ( !Tovak_Platform_Menu::IsInternetConnected() )
    {
        // A mission can be played without a connection, so the page is passed over. Scores can't
        // be seen without one: the player is told which of the two reasons applies, and the answer
        // to that dialog takes him back.
        if ( !bViewingScores )
            return GoOnWithout();
        const bool bService = Mireo_GameSpy_Available::IsServiceConfigured();
        return Tovak_Menu_System::StartDialogById( bService ? TEXT_NOT_CONNECTED_TITLE : TEXT_NO_SERVICE_TITLE,
                                                   bService ? TEXT_NOT_CONNECTED_BODY : TEXT_NO_SERVICE_BODY,
                                                   DIALOG_NOT_CONNECTED, TOVAK_MENU_DIALOG_OK );
    }

    const Tovak_ProfileData* const pxProfile = GetProfile();
    // Having declined counts for missions. Whoever comes to see the scores is asked all the same.
    if ( pxProfile && pxProfile->m_eOnlineAccount == TOVAK_ONLINE_ACCOUNT_DECLINED && !bViewingScores )
        return GoOnWithout();
    if ( pxProfile && pxProfile->m_eOnlineAccount == TOVAK_ONLINE_ACCOUNT_STORED )
        FillIn();
    Tovak_Menu::OnEnter( bBack );
}

// Before a mission there are buttons to refuse and to create an account; for scores one button
// takes the place of both. The standard actions have to follow, or a key would do what no visible
// button offers.
void Tovak_Menu_OnlineAccount::ShowChoices( bool bViewingScores )
{
    m_pxNoAccount->SetAvailable( !bViewingScores );
    m_pxCreate->SetAvailable( !bViewingScores );
    m_pxScoresOnly->SetAvailable( bViewingScores );
    m_axStandardCallbacks[TOVAK_MENU_CALLBACK_ACTION_2] =
        Tovak_Menu_Operation::Data( bViewingScores ? ACCOUNT_SCORES_ONLY : ACCOUNT_CREATE );
    // Emptied first, as the page is used again: a visit for the scores would otherwise keep the
    // refusal set by a visit before a mission.
    m_axStandardCallbacks[TOVAK_MENU_CALLBACK_ACTION_3].reset();
    if ( !bViewingScores )
        m_axStandardCallbacks[TOVAK_MENU_CALLBACK_ACTION_3] = Tovak_Menu_Operation::Data( ACCOUNT_FORGET );
}

// A machine without a keyring has forgotten the password: then that is the row to begin with.
void Tovak_Menu_OnlineAccount::FillIn()
{
    // Dereferenced without a test: OnEnter calls this after it has found a profile with a stored
    // account.
    const Tovak_ProfileData& xProfile = *GetProfile();
    Mireo_String::Format( s_wszEmail, u"%S", xProfile.m_szEmail );
    Mireo_String::Format( s_wszNickname, u"%S", xProfile.m_szNickname );
    Mireo_String::Format( s_wszPassword, u"%S", xProfile.m_szPassword );
    if ( !s_wszPassword[0] )
        SetFocusedGadget( m_apxEntries[PASSWORD] );
}

void Tovak_Menu_OnlineAccount::HandleDataElement( int iData )
{
    switch ( iData )
    {
    case ACCOUNT_USE: UseAccount(); break;
    case ACCOUNT_FORGET:
        // Nothing is changed yet; the profile is marked when the dialog is answered with yes.
        Tovak_Menu_System::StartDialogById( TEXT_NEVER_ASK_TITLE, TEXT_NEVER_ASK_BODY, DIALOG_NEVER_ASK,
                                            TOVAK_MENU_DIALOG_YES_NO );
        break;
    case ACCOUNT_CREATE: Account_Connect( TOVAK_ONLINE_REQUEST_CREATE_ACCOUNT ); break;
    case ACCOUNT_SCORES_ONLY:
        Mireo_GameSpy_GP::Restart();
        Account_Connect( TOVAK_ONLINE_REQUEST_SCORE_TABLE );
        break;
    default: MIREO_FAIL( "Unhandled data passed to UseData" );
    }
}

// What was typed is stored before it is tried: whoever mistypes finds it again, to mend it.
void Tovak_Menu_OnlineAccount::UseAccount()
{
    // One filled field is enough for an attempt: with just an e-mail address typed, the login is
    // still sent, and the service judges it. With all three empty, a viewer of scores is told that
    // an account is needed, and a player is asked whether to go on without.
    if ( s_wszEmail[0] || s_wszNickname[0] || s_wszPassword[0] )
    {
        // Without a profile nothing is stored, but the login goes ahead, as it uses the shared
        // fields.
        if ( Tovak_ProfileData* const pxProfile = GetProfile() )
            StoreAccount( *pxProfile );
        Account_Connect( TOVAK_ONLINE_REQUEST_LOG_IN );
    }
    else if ( Account_IsViewingScores() )
    {
        Tovak_Menu_System::StartDialogById( TEXT_NEEDS_ACCOUNT_TITLE, TEXT_NEEDS_ACCOUNT_BODY, DIALOG_NEEDS_ACCOUNT,
                                            TOVAK_MENU_DIALOG_OK );
    }
    else
    {
        Tovak_Menu_System::StartDialogById( TEXT_PLAY_WITHOUT_TITLE, TEXT_PLAY_WITHOUT_BODY, DIALOG_PLAY_WITHOUT,
                                            TOVAK_MENU_DIALOG_YES_NO );
    }
}

void Tovak_Menu_OnlineAccount::HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer )
{
    const bool bYes = eAnswer == TOVAK_MENU_ANSWER_ACCEPTED;
    switch ( iDialog )
    {
    case DIALOG_PLAY_WITHOUT:
        if ( bYes )
            GoOnWithout();
        break;
    case DIALOG_NEEDS_ACCOUNT: break;
    case DIALOG_NEVER_ASK:
        // Yes is remembered in the profile and saved. No goes on without an account as well, but
        // leaves the profile as it was, so the question comes again next time.
        if ( Tovak_ProfileData* const pxProfile = GetProfile(); pxProfile && bYes )
        {
            pxProfile->m_eOnlineAccount = TOVAK_ONLINE_ACCOUNT_DECLINED;
            Tovak_Game_Profile_Manager::SaveProfileOrTell( pxProfile->m_iIndex );
        }
        GoOnWithout();
        break;
    case DIALOG_NOT_CONNECTED: RunStandardCallback( TOVAK_MENU_CALLBACK_BACK ); break;
    // The dialogs of the text entries end up here, with the field's number as their id.
    default: Tovak_Menu_Online::HandleDialogReturn( iDialog, eAnswer );
    }
}

// Called by OnEnter as well as after a dialog. It goes straight to the transit page, not by way of
// the network entry as Account_Connect does.
void Tovak_Menu_OnlineAccount::GoOnWithout()
{
    Mireo_GameSpy_GP::Restart();
    Tovak_Menu_System::GetOptionsForMenu().m_iOnlineRequest = TOVAK_ONLINE_REQUEST_SCORE_TABLE;
    Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_GOTO, TOVAK_MENU_PC_TRANSIT } );
}
