/*
 * Finds out whether the online service is up before the player goes on to a network page.
 * RefreshItems starts the request, UpdateFlagged polls for the answer, and Update acts on it,
 * while OnLeave cancels whatever is still pending. The state goes from waiting to telling when a
 * message opens, and to told when HandleDialogReturn closes it, after which the next Update goes
 * back.
 */
#include "FrontEnd/Tovak_Platform_Menu_OnlineCheck.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "FrontEnd/Tovak_Platform_Menu.h"
#include "Game/Tovak_Game_Options.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Multiplayer/Tovak_GameSpy_QR2.h"

namespace
{
constexpr int TEXT_CHECKING = 1518;
constexpr int TEXT_UNAVAILABLE_TITLE = 455;
constexpr int TEXT_UNAVAILABLE_FOR_NOW = 456;
constexpr int TEXT_UNAVAILABLE = 457;
constexpr int DIALOG_UNAVAILABLE = 0;
constexpr Mireo_Vector_2 CHECK_MESSAGE_POSITION = { 0.5f, 0.5f };

constexpr Tovak_Menu_Button s_axCheckButtons[] = {
    TOVAK_MENU_BACK_BUTTON,
    { PLACE_STANDARD, STANDARD_BUTTON_NEXT, CAPTION_OF_ITS_TYPE, TOVAK_MENU_OP_NEXT },
};

Tovak_Menu_Id ChooseNextMenu()
{
    // Looking at online scores comes first, whatever game mode the options still hold.
    const Tovak_Game_Options& xOptions = Tovak_Menu_System::GetOptionsForMenu();
    const Tovak_Game_Mode_Data& xGame = xOptions.m_xServerOptions;
    if ( xOptions.m_bViewingOnlineScores )
        return TOVAK_MENU_ONLINE_CONNECT;
    if ( xGame.IsLANGame() || xGame.IsInternetGame() )
        return TOVAK_MENU_PROFILE_SELECT_NETWORK;

    MIREO_ASSERT( xGame.GetGameModeType() == TOVAK_GAME_MODE_SINGLE_PLAYER, "Unexpected game mode" );
    return TOVAK_MENU_ONLINE_CONNECT;
}
}

void Tovak_Platform_Menu_OnlineCheck::Build()
{
    Tovak_Menu_System::CreateMenuTitle( *this );
    m_pxTextItem = Tovak_Menu_System::AddText( *this, nullptr, CHECK_MESSAGE_POSITION, TOVAK_MENU_TEXT_SIZE_BUTTON,
                                               TOVAK_MENU_FORMAT_CENTRE );
    const auto apxButtons = AddButtons( s_axCheckButtons );
    m_pxNextButton = apxButtons.back();
    LinkLeftAndRight( apxButtons, RING );
}

void Tovak_Platform_Menu_OnlineCheck::OnEnter( bool bBack )
{
    Tovak_Menu::OnEnter( bBack );
    // A LAN game doesn't need the service, and an earlier positive answer is good enough.
    if ( Tovak_Menu_System::GetOptionsForMenu().m_xServerOptions.IsLANGame() ||
         Tovak_Platform_Menu::GetAvailability() == MIREO_AVAILABILITY_AVAILABLE )
        Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_GOTO, ChooseNextMenu() } );
}

void Tovak_Platform_Menu_OnlineCheck::RefreshItems()
{
    m_pxTextItem->SetText( Mireo_LocalisedText::GetText( TEXT_CHECKING ) );
    // Leads where a positive answer would, so the player can skip the wait.
    m_pxNextButton->m_xCallback = Tovak_Menu_System::MakeOperation( { TOVAK_MENU_OP_GOTO, ChooseNextMenu() } );
    // State and answer are reset before the request starts, so an answer from an earlier visit
    // can't be acted on.
    m_eState = STATE_WAITING;
    m_eAnswer = MIREO_AVAILABILITY_UNKNOWN;
    Mireo_GameSpy_Available::Start( Tovak_GameSpy_QR2::GetGameName() );
    // Stays set until OnLeave, the stretch in which a request may be running.
    Tovak_Menu_System::SetMenuFlag( m_eMenuId, true );
}

void Tovak_Platform_Menu_OnlineCheck::Update()
{
    Tovak_Menu::Update();
    if ( m_eState == STATE_WAITING )
        ActOnAnswer();
    else if ( m_eState == STATE_TOLD )
        Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_BACK );
}

void Tovak_Platform_Menu_OnlineCheck::ActOnAnswer()
{
    if ( m_eAnswer == MIREO_AVAILABILITY_AVAILABLE )
    {
        Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_GOTO, ChooseNextMenu() } );
    }
    else if ( m_eAnswer != MIREO_AVAILABILITY_UNKNOWN )
    {
        // Changed before the dialog opens, so that the next Update doesn't open another.
        m_eState = STATE_TELLING;
        // Any answer other than a plain unavailable gets the milder text.
        const int iBody = m_eAnswer == MIREO_AVAILABILITY_UNAVAILABLE ? TEXT_UNAVAILABLE : TEXT_UNAVAILABLE_FOR_NOW;
        Tovak_Menu_System::StartDialogById( TEXT_UNAVAILABLE_TITLE, iBody, DIALOG_UNAVAILABLE, TOVAK_MENU_DIALOG_OK );
    }
}

void Tovak_Platform_Menu_OnlineCheck::UpdateFlagged()
{
    // Once there is an answer it stands, including the one HandleDialogReturn sets itself.
    if ( m_eAnswer == MIREO_AVAILABILITY_UNKNOWN )
        m_eAnswer = Mireo_GameSpy_Available::Poll();
}

void Tovak_Platform_Menu_OnlineCheck::OnLeave( bool /*bBack*/ )
{
    Mireo_GameSpy_Available::Cancel();
    Tovak_Menu_System::SetMenuFlag( m_eMenuId, false );
}

void Tovak_Platform_Menu_OnlineCheck::HandleDialogReturn( int /*iDialog*/, Tovak_Menu_Answer eAnswer )
{
    m_pxTextItem->SetText( nullptr );
    // The answer is set to available here; if the state is still waiting, the next Update moves on
    // to the next menu.
    if ( !MIREO_VERIFY( m_eState == STATE_TELLING, "invalid state to return from dialog" ) )
    {
        m_eAnswer = MIREO_AVAILABILITY_AVAILABLE; // goes on
        return;
    }
    MIREO_ASSERT( eAnswer == TOVAK_MENU_ANSWER_ACCEPTED, "invalid return code" );
    // Leaves the step back to Update instead of changing menus from within the dialog's return.
    m_eState = STATE_TOLD;
}
