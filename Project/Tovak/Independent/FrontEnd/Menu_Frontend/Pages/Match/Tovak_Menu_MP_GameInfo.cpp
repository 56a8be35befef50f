/*
 * Shows the objective text of the current mode in a scrolling box and lets a player who has just
 * joined report himself ready. ShowState runs on entry and on every update, and derives the texts
 * and the usable buttons from the game state, from m_bEntered and from whether the game opened the
 * page. Enter sets m_bEntered and sends the ready message; Update then closes the menus once the
 * match is being played. Reached from another page, it is there to be read, with a button that
 * goes back.
 */
#include "FrontEnd/Menu_Frontend/Pages/Match/Tovak_Menu_MP_GameInfo.h"

#include "Core/Mireo_LocalisedText.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_ScrollBar.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Menus/Mireo_Menu_Item_TextBox.h"
#include "Menus/Mireo_Menu_System.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Multiplayer/Tovak_Game_Client_Network.h"

namespace
{
enum GameInfo_Element
{
    GAMEINFO_ENTER,
    GAMEINFO_LEAVE
};

constexpr int GAMEINFO_TEXT_ENTER = 4; // of the page
constexpr int INFO_TEXT_WAITING_FOR_PLAYERS = 640, INFO_TEXT_ENTER_WHEN_READY = 642, INFO_TEXT_ENTERING = 645;

constexpr Mireo_Vector_2 GAMEINFO_TEXT_POSITION = { 0.15f, 0.25f }, GAMEINFO_TEXT_SIZE = { 0.685f, 0.45f };
constexpr float GAMEINFO_TEXT_SCALE = 0.85f;
constexpr Mireo_Vector_2 GAMEINFO_BAR_POSITION = { 0.835f, 0.265f }, GAMEINFO_BAR_SIZE = { 0.015f, 0.42f };
constexpr Mireo_Vector_2 GAMEINFO_FRAME_POSITION = { 0.1f, 0.2f }, GAMEINFO_FRAME_SIZE = { 0.8f, 0.55f };
}

void Tovak_Menu_MP_GameInfo::Build()
{
    Tovak_Menu_System::AddTitle( *this );
    m_pxStatus = AddStatusLine();
    m_pxText = Tovak_Menu_System::AddMessage( *this, nullptr, GAMEINFO_TEXT_POSITION, GAMEINFO_TEXT_SIZE );
    m_pxText->SetTextSize( GAMEINFO_TEXT_SCALE );
    m_pxText->SetTextFormat( TOVAK_MENU_FORMAT_CENTRE );
    m_pxScrollBar = Tovak_Menu_System::SetUpScrollBar( *this, *m_pxMenu->Add<Tovak_Menu_Item_TextScrollBar>( *m_pxText ),
                                                       GAMEINFO_BAR_POSITION, GAMEINFO_BAR_SIZE );

    m_pxLeaveButton = AddButton(
        { PLACE_POSITION, BUTTON_POSITION_LEFT, STANDARD_BUTTON_BACK, Tovak_Menu_Operation::Data( GAMEINFO_LEAVE ), AS_BACK } );
    m_pxEnterButton = AddButton( { PLACE_POSITION, BUTTON_POSITION_RIGHT, GAMEINFO_TEXT_ENTER,
                                   Tovak_Menu_Operation::Data( GAMEINFO_ENTER ), AS_ACTION_1 } );
    LinkLeftAndRight( { m_pxLeaveButton, m_pxEnterButton }, RING );
    SetFocusedGadget( m_pxEnterButton );
    m_pxMenu->Add<Tovak_Menu_Item_Frame>( GAMEINFO_FRAME_POSITION, GAMEINFO_FRAME_SIZE );
}

void Tovak_Menu_MP_GameInfo::OnEnter( bool bBack )
{
    // The focus goes to the button that ShowState makes available in each case; the other may be
    // out of use.
    SetFocusedGadget( IsOpenedByGame() ? m_pxEnterButton : m_pxLeaveButton );
    m_pxLeaveButton->SetText( GetLeaveOrBackCaption() );
    ShowState();
    Tovak_Menu::OnEnter( bBack );
}

void Tovak_Menu_MP_GameInfo::Update()
{
    ShowState();
    Tovak_Menu::Update();
    if ( !IsOpenedByGame() || Tovak_Menu_System::IsFading() )
        return;

    // Whoever comes when a game has ended has nothing to decide.
    const Tovak_Match_State eState = Tovak_Game_Client::GetGameState();
    // Enter sets m_bEntered, so the next test already holds in this same frame and the menus close
    // at once. Both tests rely on the order of the match states.
    if ( eState > TOVAK_MATCH_PLAYING )
        Enter();
    if ( eState >= TOVAK_MATCH_PLAYING && m_bEntered )
        Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_LEAVE_ALL );
}

void Tovak_Menu_MP_GameInfo::ShowState()
{
    m_pxText->SetText( Tovak_Game_Client_Network::GetObjectiveText() );
    const bool bWaiting = Tovak_Game_Client::GetGameState() == TOVAK_MATCH_WAITING_FOR_PLAYERS;
    const bool bDecides = IsOpenedByGame();
    m_pxEnterButton->SetAvailable( bDecides && !m_bEntered );
    // On a page that the game has opened, leaving is possible while the match still waits for
    // players. Otherwise this button merely goes back and stays usable.
    m_pxLeaveButton->SetAvailable( !bDecides || bWaiting );
    m_pxStatus->m_bHidden = !bDecides;
    m_pxStatus->SetText( Mireo_LocalisedText::GetText( !m_bEntered ? INFO_TEXT_ENTER_WHEN_READY
                                                       : bWaiting  ? INFO_TEXT_WAITING_FOR_PLAYERS
                                                                   : INFO_TEXT_ENTERING ) );
}

void Tovak_Menu_MP_GameInfo::HandleDataElement( int iData )
{
    if ( iData == GAMEINFO_ENTER )
        Enter();
    else
        LeaveOrGoBack();
}

void Tovak_Menu_MP_GameInfo::Enter()
{
    // The exchange hands back the old value, so the message goes out on the first call and later
    // ones do nothing. Update relies on this, as it may call Enter in frame after frame.
    if ( !std::exchange( m_bEntered, true ) )
        Tovak_Game_Client_Network::SendReady();
}

void Tovak_Menu_MP_GameInfo::HandleInput( uint32_t uAction )
{
    // Up and down work the arrows of the scroll bar instead of moving the focus, since the two
    // buttons lie side by side and are linked left and right.
    if ( uAction == MIREO_MENU_INPUT_UP || uAction == MIREO_MENU_INPUT_SCROLL_UP )
        m_pxScrollBar->m_apxArrows[TOVAK_MENU_DIRECTION_UP]->Activate();
    else if ( uAction == MIREO_MENU_INPUT_DOWN || uAction == MIREO_MENU_INPUT_SCROLL_DOWN )
        m_pxScrollBar->m_apxArrows[TOVAK_MENU_DIRECTION_DOWN]->Activate();
    else
        Tovak_Menu_MP_Page::HandleInput( uAction );
}
