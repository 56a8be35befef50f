/*
 * Carries out the request left by the account page and shows how a login has ended. The connecting
 * page logs in with the shared fields, or passes straight on when something else was asked for.
 * After a login it chooses between the error page, the choice of a nickname and the logged-in
 * page. The last of these fetches the player's details from the service, shows them and saves them
 * in the profile before the game or the scores follow.
 */
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_OnlineConnect.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_String.h"
#include "Core/Mireo_Timers.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Menus/Mireo_Menu_Item_TextBox.h"

namespace
{
constexpr int CONNECT_TEXT_PASSWORD_UNKNOWN = 760, CONNECT_TEXT_NICKNAME_UNKNOWN = 761, CONNECT_TEXT_EMAIL_UNKNOWN = 762;
constexpr int CONNECT_TEXT_CONNECTING = 763, CONNECT_TEXT_ACCOUNT = 764;
constexpr int CONNECT_TEXT_LOGGED_IN = 778, CONNECT_TEXT_FAILED = 779, CONNECT_TEXT_LOGGED_IN_AS = 787,
              CONNECT_TEXT_SCORES_ARE_SENT = 788, CONNECT_TEXT_WAIT = 790, CONNECT_TEXT_PUT_OFF = 1712;

constexpr float CONNECT_SECONDS = 10.0f, CONNECT_LEAST_SECONDS = 1.0f; // long enough to be read
constexpr Mireo_Vector_2 ERROR_TEXT_POSITION = { 0.15f, 0.433f }, ERROR_TEXT_SIZE = { 0.7f, 0.2f };
constexpr Mireo_Vector_2 ERROR_FRAME_POSITION = { 0.1f, 0.2f }, ERROR_FRAME_SIZE = { 0.8f, 0.6f };

constexpr int LOGGED_IN_CONTINUE = 0;
constexpr Tovak_Menu_Button s_axLoggedInButtons[] = { TOVAK_MENU_BACK_BUTTON,
                                                      { PLACE_STANDARD, STANDARD_BUTTON_NEXT, CAPTION_OF_ITS_TYPE,
                                                        Tovak_Menu_Operation::Data( LOGGED_IN_CONTINUE ), AS_FORWARD } };

// Codes without a text of their own get the general one, which is also the title of the error
// page.
int Connect_GetErrorText( Mireo_GameSpy_GP_Code eCode )
{
    switch ( eCode )
    {
    case MIREO_GSGP_NICKNAME_UNKNOWN: return CONNECT_TEXT_NICKNAME_UNKNOWN;
    case MIREO_GSGP_EMAIL_UNKNOWN: return CONNECT_TEXT_EMAIL_UNKNOWN;
    case MIREO_GSGP_PASSWORD_UNKNOWN: return CONNECT_TEXT_PASSWORD_UNKNOWN;
    case MIREO_GSGP_PUT_OFF: return CONNECT_TEXT_PUT_OFF;
    default: return CONNECT_TEXT_FAILED;
    }
}
}

// ---- Connecting ----

void Tovak_Menu_OnlineConnect::Build()
{
    AddLine( CONNECT_TEXT_CONNECTING );
    AddHeading( CONNECT_TEXT_ACCOUNT );
    SetFocusedGadget( AddButton( TOVAK_MENU_BACK_BUTTON ) );
}

void Tovak_Menu_OnlineConnect::OnEnter( bool bBack )
{
    Tovak_Menu::OnEnter( bBack );
    // Comes before Login, so that the attempt starts afresh and not from the state of an earlier
    // one.
    Mireo_GameSpy_GP::Restart();
    // Takes the request and clears it in one step. Whoever comes back to this page later finds
    // TOVAK_ONLINE_REQUEST_NONE and is passed on backwards, and the login isn't repeated.
    const Tovak_Online_Request eRequest =
        std::exchange( Tovak_Menu_System::GetOptionsForMenu().m_iOnlineRequest, TOVAK_ONLINE_REQUEST_NONE );
    // Tells Update whether there is anything to wait for; with the other requests the page is
    // already being left.
    m_bLoggingIn = eRequest == TOVAK_ONLINE_REQUEST_LOG_IN;
    switch ( eRequest )
    {
    case TOVAK_ONLINE_REQUEST_LOG_IN:
        m_fSecondsLeft = CONNECT_SECONDS;
        Mireo_GameSpy_GP::Login( s_wszNickname.data(), s_wszEmail.data(), s_wszPassword.data() );
        break;
    case TOVAK_ONLINE_REQUEST_CREATE_ACCOUNT:
        Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_GOTO, TOVAK_MENU_ONLINE_CREATE_ACCOUNT } );
        break;
    case TOVAK_ONLINE_REQUEST_SCORE_TABLE:
        Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_GOTO, TOVAK_MENU_ONLINE_SCORE_TABLE } );
        break;
    case TOVAK_ONLINE_REQUEST_NONE: RunStandardCallback( TOVAK_MENU_CALLBACK_BACK ); break;
    }
}

void Tovak_Menu_OnlineConnect::Update()
{
    Tovak_Menu_Online::Update();
    if ( !m_bLoggingIn )
        return;
    m_fSecondsLeft -= Mireo_Timers::GetFrameTime();
    // The time runs from 10 down, so more than 9 left means that the first second isn't over. An
    // answer after 0.3 seconds (9.7 left) is held back until 9 is reached.
    const bool bWaiting = Mireo_GameSpy_GP::IsPending() || m_fSecondsLeft > CONNECT_SECONDS - CONNECT_LEAST_SECONDS;
    // At zero the waiting ends even if the service is still busy; without a login by then, the
    // error page follows.
    if ( bWaiting && m_fSecondsLeft > 0.0f )
        return;

    // Cleared before the change of page, so that the frames until this page is gone don't ask for
    // it again.
    m_bLoggingIn = false;
    // The order matters: the unique nickname counts only once the login has worked.
    const Tovak_Menu_Id eNext = !Mireo_GameSpy_GP::IsLoggedIn()         ? TOVAK_MENU_ONLINE_ERROR
                                : Mireo_GameSpy_GP::HasUniqueNickname() ? TOVAK_MENU_ONLINE_LOGGED_IN
                                                                        : TOVAK_MENU_ONLINE_CHOOSE_NICKNAME;
    Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_GOTO, eNext } );
}

// ---- It has failed ----

void Tovak_Menu_OnlineError::Build()
{
    SetFocusedGadget( AddButton( TOVAK_MENU_BACK_BUTTON ) );
    AddHeading( CONNECT_TEXT_FAILED );
    // Has no text yet, as the reason isn't known until the page is entered.
    m_pxReason = Tovak_Menu_System::AddMessage( *this, nullptr, ERROR_TEXT_POSITION, ERROR_TEXT_SIZE );
    m_pxMenu->Add<Tovak_Menu_Item_Frame>( ERROR_FRAME_POSITION, ERROR_FRAME_SIZE );
}

void Tovak_Menu_OnlineError::OnEnter( bool bBack )
{
    // The code is read before the restart below, while it still belongs to the attempt that
    // failed.
    m_pxReason->SetText( Mireo_LocalisedText::GetText( Connect_GetErrorText( Mireo_GameSpy_GP::GetErrorCode() ) ) );
    Mireo_GameSpy_GP::Restart();
    Tovak_Menu::OnEnter( bBack );
}

// ---- It has worked ----

void Tovak_Menu_OnlineLoggedIn::Build()
{
    const std::vector<Mireo_Menu_Item_Button*> apxButtons = AddButtons( s_axLoggedInButtons );
    LinkLeftAndRight( apxButtons, RING );
    SetFocusedGadget( apxButtons.back() );
    AddHeading( CONNECT_TEXT_LOGGED_IN );
    m_pxStatus = AddLine( CONNECT_TEXT_WAIT, { TOVAK_MENU_COLUMN_CENTRE, Tovak_Menu_GetRowY( 3 ) } );
    AddLine( CONNECT_TEXT_SCORES_ARE_SENT, { TOVAK_MENU_COLUMN_CENTRE, Tovak_Menu_GetRowY( 4 ) } );
}

void Tovak_Menu_OnlineLoggedIn::OnEnter( bool bBack )
{
    // The page is built once but may be entered again, when the line would still show the result
    // of the last visit.
    m_pxStatus->SetText( Mireo_LocalisedText::GetText( CONNECT_TEXT_WAIT ) );
    m_bWaiting = true;
    Mireo_GameSpy_GP::RequestProfileInfo( Mireo_GameSpy_GP::GetCurrentProfileID() );
    Tovak_Menu::OnEnter( bBack );
}

void Tovak_Menu_OnlineLoggedIn::Update()
{
    Tovak_Menu_Online::Update();
    // Asks about the profile information alone, so another request in progress doesn't hold up the
    // page.
    if ( !m_bWaiting || Mireo_GameSpy_GP::IsPending( Mireo_GameSpy_GP::PROFILE_INFO ) )
        return;
    m_bWaiting = false;
    const Mireo_GameSpy_GP::ProfileInfo* const pxInfo = Mireo_GameSpy_GP::GetProfileInfo();
    // Without the details the login still stands: the line says so without a name, and the profile
    // is left alone.
    if ( !pxInfo )
        return m_pxStatus->SetText( Mireo_LocalisedText::GetText( CONNECT_TEXT_LOGGED_IN ) );

    // The format is 16-bit, so %s takes the localised text and %S the 8-bit nickname: for Ann, the
    // line ends in 'Ann', quotes included.
    Mireo_String::Format( m_wszStatus, u"%s '%S'", Mireo_LocalisedText::GetText( CONNECT_TEXT_LOGGED_IN_AS ),
                          pxInfo->m_xUniqueNickname );
    m_pxStatus->SetText( m_wszStatus.data() );
    // The service's own spelling replaces what was typed. The nickname stored is the account's,
    // not the unique one shown above, and the password stays as UseAccount stored it. Saving here
    // also keeps the mark that an account is stored.
    if ( Tovak_ProfileData* const pxProfile = GetProfile() )
    {
        Mireo_String::Copy( pxProfile->m_szNickname, pxInfo->m_xNickname.c_str() );
        Mireo_String::Copy( pxProfile->m_szEmail, pxInfo->m_xEmail.c_str() );
        Tovak_Game_Profile_Manager::SaveProfileOrTell( pxProfile->m_iIndex );
    }
}

void Tovak_Menu_OnlineLoggedIn::HandleDataElement( int iData )
{
    // Any other value is reported and then ignored.
    if ( !MIREO_VERIFY( iData == LOGGED_IN_CONTINUE, "Unexpected data passed to UseData" ) )
        return;
    // The flag tells why the player logged in: to see the scores of a mission, or on the way to
    // playing one.
    if ( Tovak_Menu_System::GetOptionsForMenu().m_bViewingOnlineScores )
        Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_GOTO, TOVAK_MENU_ONLINE_MISSION_SCORES } );
    else
        Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_NEXT );
}
