/*
 * Takes an e-mail address, a nickname and a password typed twice, has the service make a profile
 * of them, and ends on one of two further pages. The accept button starts a short countdown in
 * Update(); Create() then tests the texts and sends them, and Update() polls until the service has
 * answered. Finish() closes the attempt and picks the next page. The failure page shows the reason
 * and may offer other nicknames; the chosen one goes into s_wszNickname, which the creating page
 * reads at its next attempt. The success page puts the account into the profile.
 */
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_OnlineCreateAccount.h"

#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_String.h"
#include "Core/Mireo_Timers.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_TextEntry.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListBox.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListRows.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Game/Tovak_ProfileData.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Menus/Mireo_Menu_Item_TextBox.h"
#include "Menus/Mireo_Menu_System.h"

namespace
{
constexpr int NEW_ACCOUNT_TEXT_CHOOSE = 411, NEW_ACCOUNT_TEXT_PASSWORD_WRONG = 756, NEW_ACCOUNT_TEXT_PROFILE_EXISTS = 757,
              NEW_ACCOUNT_TEXT_NICKNAME_INVALID = 758, NEW_ACCOUNT_TEXT_NICKNAME_TAKEN = 759, NEW_ACCOUNT_TEXT_CREATE = 770,
              NEW_ACCOUNT_TEXT_CREATING = 771, NEW_ACCOUNT_TEXT_NEW_ACCOUNT = 772, NEW_ACCOUNT_TEXT_FAILED = 779,
              NEW_ACCOUNT_TEXT_STORED = 780, NEW_ACCOUNT_TEXT_NOT_CREATED = 781, NEW_ACCOUNT_TEXT_FREE_NICKNAMES = 782,
              NEW_ACCOUNT_TEXT_PASSWORDS_DIFFER = 789, NEW_ACCOUNT_TEXT_SHORT_NICKNAME = 1669, NEW_ACCOUNT_TEXT_PUT_OFF = 1712;

// Counted in UTF-16 units: "ab" has 2 and is refused, "abc" has 3 and passes.
constexpr size_t ACCOUNT_MIN_NICKNAME = 3;
constexpr float ACCOUNT_START_SECONDS = 0.2f;

// The order counts: Build() takes front() as the back button and back() as the accept button, so a
// new one belongs between them.
constexpr Tovak_Menu_Button s_axCreateButtons[] = { TOVAK_MENU_BACK_BUTTON,
                                                    { PLACE_POSITION, BUTTON_POSITION_RIGHT,
                                                      Tovak_Menu_Caption::Localised( NEW_ACCOUNT_TEXT_CREATE ),
                                                      Tovak_Menu_Operation::Data( 0 ), AS_FORWARD } };
// Its right button has no AS_FORWARD, unlike those of the other two pages: choosing a nickname
// leads back to the form.
constexpr Tovak_Menu_Button s_axProblemButtons[] = { TOVAK_MENU_BACK_BUTTON,
                                                     { PLACE_POSITION, BUTTON_POSITION_RIGHT,
                                                       Tovak_Menu_Caption::Localised( NEW_ACCOUNT_TEXT_CHOOSE ),
                                                       Tovak_Menu_Operation::Data( 0 ) } };
constexpr Tovak_Menu_Button s_axStoredButtons[] = { TOVAK_MENU_BACK_BUTTON,
                                                    { PLACE_STANDARD, STANDARD_BUTTON_NEXT, CAPTION_OF_ITS_TYPE,
                                                      TOVAK_MENU_OP_NEXT, AS_FORWARD | AS_ACTION_1 } };

constexpr Mireo_Vector_2 PROBLEM_REASON_POSITION = { 0.15f, 0.2f }, PROBLEM_REASON_SIZE = { 0.7f, 0.2f };
constexpr Mireo_Vector_2 PROBLEM_LIST_POSITION = { 0.3f, 0.5f }, PROBLEM_LIST_SIZE = { 0.5f, 0.3f };
constexpr Mireo_Vector_2 PROBLEM_FRAME_POSITION = { 0.225f, 0.425f }, PROBLEM_FRAME_SIZE = { 0.6f, 0.4f };
constexpr float PROBLEM_OFFER_SIZE = 1.0f, STORED_TITLE_Y = 0.4f;
}

// ---- Creating ----

void Tovak_Menu_OnlineCreateAccount::Build()
{
    m_pxStatus = AddLine( NEW_ACCOUNT_TEXT_CREATING );
    AddHeading( NEW_ACCOUNT_TEXT_NEW_ACCOUNT );
    const std::vector<Mireo_Menu_Item_Button*> apxButtons = AddButtons( s_axCreateButtons );
    // The entries below are given this button, so it has to exist before them.
    m_pxAccept = apxButtons.back();
    AddEntry( EMAIL, 3, s_wszEmail, m_pxAccept );
    AddEntry( NICKNAME, 4, s_wszNickname, m_pxAccept );
    AddEntry( PASSWORD, 5, s_wszPassword, m_pxAccept );
    AddEntry( PASSWORD_AGAIN, 7, m_wszPasswordAgain, m_pxAccept );
    // The ring runs through the four entries in typing order, then accept, then back, and from
    // there to the e-mail address again.
    LinkUpAndDown( { m_apxEntries[EMAIL], m_apxEntries[NICKNAME], m_apxEntries[PASSWORD], m_apxEntries[PASSWORD_AGAIN],
                     m_pxAccept, apxButtons.front() },
                   RING );
    LinkLeftAndRight( apxButtons, RING );
}

// Each visit begins with typing, also after a failed attempt. The second password is emptied and
// has to be typed again, while the other three texts are left as they are.
void Tovak_Menu_OnlineCreateAccount::OnEnter( bool bBack )
{
    m_wszPasswordAgain = {};
    SetState( STATE_TYPING );
    SetFocusedGadget( m_apxEntries[EMAIL] );
    Tovak_Menu_Online::OnEnter( bBack );
}

// Sets the state and fits the items to it: while typing, the entries and the accept button are
// there and the status line is hidden; in any other state it is the other way round.
void Tovak_Menu_OnlineCreateAccount::SetState( State eState )
{
    m_eState = eState;
    const bool bTyping = eState == STATE_TYPING;
    m_pxStatus->m_bHidden = bTyping;
    m_pxAccept->SetAvailable( bTyping );
    for ( Tovak_Menu_Gadget_TextEntry* const pxEntry : m_apxEntries )
    {
        // Hidden and not selectable, so that the player can't go on editing the texts that
        // Create() is about to test and send.
        pxEntry->SetHidden( !bTyping );
        pxEntry->SetSelectable( bTyping );
    }
}

void Tovak_Menu_OnlineCreateAccount::HandleDataElement( int /*iData*/ )
{
    // A second press during an attempt must not start the countdown or the request anew.
    if ( m_eState != STATE_TYPING )
        return;
    SetState( STATE_STARTING );
    m_fSecondsLeft = ACCOUNT_START_SECONDS;
}

void Tovak_Menu_OnlineCreateAccount::Update()
{
    Tovak_Menu_Online::Update();
    // The time runs down only in STATE_STARTING, as the left side is tested first. With frames of
    // 0.06 s, 0.2 becomes 0.14, 0.08, 0.02 and then -0.04, so Create() runs in the fourth frame,
    // with the status line showing since the press.
    if ( m_eState == STATE_STARTING && ( m_fSecondsLeft -= Mireo_Timers::GetFrameTime() ) <= 0.0f )
        Create();
    else if ( m_eState == STATE_CREATING && !Mireo_GameSpy_GP::IsPending() )
        Finish( Tovak_Menu_OnlineAccountProblem::PROBLEM_OF_SERVICE );
}

// Runs once per attempt. What can be judged here is judged before the service is asked, and a
// failed test goes straight to Finish() without a request; otherwise Update() waits for the
// answer.
void Tovak_Menu_OnlineCreateAccount::Create()
{
    // The view made from data() ends at the first zero. The array's own size would count the
    // unused rest as well.
    if ( std::u16string_view( s_wszNickname.data() ).size() < ACCOUNT_MIN_NICKNAME )
        return Finish( Tovak_Menu_OnlineAccountProblem::PROBLEM_SHORT_NICKNAME );
    if ( std::u16string_view( s_wszPassword.data() ) != m_wszPasswordAgain.data() ) // behind their ends they may differ
        return Finish( Tovak_Menu_OnlineAccountProblem::PROBLEM_PASSWORDS_DIFFER );
    // Has to come before the next Update(), which polls for the answer in this state alone.
    SetState( STATE_CREATING );
    Mireo_GameSpy_GP::CreateProfile( s_wszNickname.data(), s_wszEmail.data(), s_wszPassword.data() );
}

// Ends the attempt. PROBLEM_OF_SERVICE means no more than that the service has answered: whether
// it was a success is asked here, and if it wasn't, the failure page reads the error code.
void Tovak_Menu_OnlineCreateAccount::Finish( Tovak_Menu_OnlineAccountProblem::Problem eProblem )
{
    // Neither branch of Update() fires in this state, so an attempt is finished once. The items
    // needn't change, as they already look the same in all states but typing.
    m_eState = STATE_DONE;
    const bool bCreated = eProblem == Tovak_Menu_OnlineAccountProblem::PROBLEM_OF_SERVICE && Mireo_GameSpy_GP::IsProfileCreated();
    if ( bCreated )
        return Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_GOTO, TOVAK_MENU_ONLINE_ACCOUNT_STORED } );
    // The reason must be set before the page is entered, since its OnEnter() turns it into a text.
    static_cast<Tovak_Menu_OnlineAccountProblem*>( Tovak_Menu_System::GetMenu( TOVAK_MENU_ONLINE_ACCOUNT_PROBLEM ) )
        ->SetProblem( eProblem );
    Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_GOTO, TOVAK_MENU_ONLINE_ACCOUNT_PROBLEM } );
}

// ---- It couldn't be made ----

void Tovak_Menu_OnlineAccountProblem::Build()
{
    const std::vector<Mireo_Menu_Item_Button*> apxButtons = AddButtons( s_axProblemButtons );
    LinkLeftAndRight( apxButtons, RING );
    m_pxChoose = apxButtons.back();
    AddHeading( NEW_ACCOUNT_TEXT_NOT_CREATED );
    m_pxReason = Tovak_Menu_System::AddMessage( *this, nullptr, PROBLEM_REASON_POSITION, PROBLEM_REASON_SIZE );
    m_pxNicknames = AddNicknameList( PROBLEM_LIST_POSITION, PROBLEM_LIST_SIZE );
    m_pxNicknames->m_bAlwaysShowSelection = true; // the button acts on it
    m_pxNicknames->SetLinks( nullptr, nullptr, apxButtons.front(), m_pxChoose );
    AddList( *m_pxNicknames, m_pxChoose );
    // OnEnter() switches these four together. Whatever else belongs to the offer has to go in
    // here, or it would stay in view beside the other reasons.
    m_apxNicknameItems = { m_pxChoose, m_pxNicknames,
                           AddLine( NEW_ACCOUNT_TEXT_FREE_NICKNAMES, { TOVAK_MENU_COLUMN_CENTRE, Tovak_Menu_GetRowY( 3 ) },
                                    PROBLEM_OFFER_SIZE ),
                           m_pxMenu->Add<Tovak_Menu_Item_Frame>( PROBLEM_FRAME_POSITION, PROBLEM_FRAME_SIZE ) };
}

// Gives the text number of the failure, which OnEnter() also uses to decide whether nicknames are
// offered. The service's error code counts only for PROBLEM_OF_SERVICE; an unlisted code gets the
// general text.
int Tovak_Menu_OnlineAccountProblem::GetReasonText() const
{
    // Two problems are left here, so whatever isn't the short nickname counts as differing
    // passwords. A new Problem needs a branch of its own.
    if ( m_eProblem != PROBLEM_OF_SERVICE )
        return m_eProblem == PROBLEM_SHORT_NICKNAME ? NEW_ACCOUNT_TEXT_SHORT_NICKNAME : NEW_ACCOUNT_TEXT_PASSWORDS_DIFFER;
    switch ( Mireo_GameSpy_GP::GetErrorCode() )
    {
    case MIREO_GSGP_PUT_OFF: return NEW_ACCOUNT_TEXT_PUT_OFF;
    case MIREO_GSGP_PROFILE_EXISTS: return NEW_ACCOUNT_TEXT_PROFILE_EXISTS;
    case MIREO_GSGP_PASSWORD_WRONG: return NEW_ACCOUNT_TEXT_PASSWORD_WRONG;
    case MIREO_GSGP_UNIQUE_NICKNAME_INVALID: return NEW_ACCOUNT_TEXT_NICKNAME_INVALID;
    case MIREO_GSGP_UNIQUE_NICKNAME_TAKEN: return NEW_ACCOUNT_TEXT_NICKNAME_TAKEN;
    default: return NEW_ACCOUNT_TEXT_FAILED;
    }
}

void Tovak_Menu_OnlineAccountProblem::OnEnter( bool bBack )
{
    const int iReason = GetReasonText();
    // Another nickname helps against these two reasons alone. With the others, the list and its
    // button are taken away and no names are requested.
    const bool bOffer = iReason == NEW_ACCOUNT_TEXT_NICKNAME_INVALID || iReason == NEW_ACCOUNT_TEXT_NICKNAME_TAKEN;
    m_pxReason->SetText( Mireo_LocalisedText::GetText( iReason ) );
    for ( Mireo_Menu_Item* const pxItem : m_apxNicknameItems )
        pxItem->SetAvailable( bOffer );
    if ( bOffer )
        RequestNicknames( *m_pxNicknames );
    // Without an offer the focus still goes to the choose button, which has just been made
    // unavailable.
    SetFocusedGadget( bOffer ? static_cast<Mireo_Menu_Item*>( m_pxNicknames ) : m_pxChoose );
    Tovak_Menu::OnEnter( bBack );
}

void Tovak_Menu_OnlineAccountProblem::Update()
{
    Tovak_Menu_Online::Update();
    ListNicknames( *m_pxNicknames );
}

void Tovak_Menu_OnlineAccountProblem::HandleDataElement( int /*iData*/ )
{
    const auto* const pxRow = static_cast<const Tovak_Menu_ListRow_Text*>( m_pxNicknames->GetSelectedItem() );
    // The button acts on the selected row, so it does nothing when there is no offer, no
    // selection, or a row that can't be selected.
    if ( m_pxChoose->m_bHidden || !pxRow || !pxRow->IsSelectable() )
        return;
    // Must happen before going back, as the form reads this shared text for its next attempt.
    Mireo_String::Copy( s_wszNickname, pxRow->GetText() );
    RunStandardCallback( TOVAK_MENU_CALLBACK_BACK );
}

// ---- It is made ----

void Tovak_Menu_OnlineAccountStored::Build()
{
    const std::vector<Mireo_Menu_Item_Button*> apxButtons = AddButtons( s_axStoredButtons );
    LinkLeftAndRight( apxButtons, RING );
    SetFocusedGadget( apxButtons.back() );
    Mireo_Menu_Item_Text* const pxTitle = Tovak_Menu_System::AddTitle( *this );
    pxTitle->SetText( Mireo_LocalisedText::GetText( NEW_ACCOUNT_TEXT_STORED ) );
    pxTitle->m_xPosition.y = STORED_TITLE_Y;
    Tovak_Menu_System::AddOnlineLogo( *this );
}

// Without a profile nothing is stored or saved.
void Tovak_Menu_OnlineAccountStored::OnAccept()
{
    if ( Tovak_ProfileData* const pxProfile = GetProfile() )
    {
        // First into the profile, then the profile is saved; the other way round the save would
        // lack the new account.
        StoreAccount( *pxProfile );
        Tovak_Game_Profile_Manager::SaveProfileOrTell( pxProfile->m_iIndex );
    }
}
