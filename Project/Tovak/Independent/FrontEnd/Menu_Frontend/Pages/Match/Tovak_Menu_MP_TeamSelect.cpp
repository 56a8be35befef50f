/*
 * Shows both teams with their scores and sends the player's choice of one, or of either, to the
 * server. RequestTeam notes the choice and starts a wait of four seconds; Update then takes the
 * reply, or goes by the request when the time is over. A refusal keeps the player here, otherwise
 * ChooseCharacter hands the team to the character page and goes there. The tables are read anew
 * every two seconds, whether a request is out or not.
 */
#include "FrontEnd/Menu_Frontend/Pages/Match/Tovak_Menu_MP_TeamSelect.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ScoreTable.h"
#include "FrontEnd/Menu_Frontend/Pages/Match/Tovak_Menu_MP_SkinSelect.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Core.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Multiplayer/Tovak_Game_Client_Network.h"

namespace
{
using ScoreTable = Tovak_Menu_ScoreTable;

// One past the last team, so it cannot be mistaken for a real one.
constexpr int TEAM_EITHER = TOVAK_NUMBER_OF_TEAMS; // the server chooses
constexpr int TEAM_ELEMENT_LEAVE = 3;              // those of the teams count from 0
// Indexed by the data of the buttons, so it must keep the order of s_axTeamButtons: 0 and 1 are
// the teams, 2 is either.
constexpr int s_aiChoices[] = { TOVAK_TEAM_GERMAN, TOVAK_TEAM_RUSSIAN, TEAM_EITHER };
constexpr int DIALOG_TEAM_FULL = 1;

constexpr int TEAMS_TEXT_TEAM_FULL = 616, TEAMS_TEXT_FIRST_TEAM_FULL = 617, TEAMS_TEXT_SECOND_TEAM_FULL = 618;
constexpr float TEAM_ANSWER_SECONDS = 4.0f, TEAM_REFRESH_SECONDS = 2.0f;
constexpr Mireo_ScreenRectangle TEAM_BOX = { 0.05f, 0.25f, 0.95f, 0.65f };
constexpr float TEAM_BUTTONS_Y = 0.75f;
constexpr ScoreTable::Column s_aeTeamColumns[] = { ScoreTable::NAME, ScoreTable::POINTS, ScoreTable::KILLS };

// clang-format off
constexpr Tovak_Menu_Button s_axTeamButtons[] =
{   // place           which                   caption  operation
    { PLACE_POSITION,  BUTTON_POSITION_LEFT,   1,       Tovak_Menu_Operation::Data( 0 ) },
    { PLACE_POSITION,  BUTTON_POSITION_RIGHT,  2,       Tovak_Menu_Operation::Data( 1 ) },
    { PLACE_POSITION,  BUTTON_POSITION_CENTRE, 3,       Tovak_Menu_Operation::Data( 2 ) },
};
// clang-format on
}

void Tovak_Menu_MP_TeamSelect::Build()
{
    Tovak_Menu_System::AddTitle( *this );
    const std::vector<Mireo_Menu_Item_Button*> apxChoices = AddButtons( s_axTeamButtons );
    m_pxLeaveButton = AddButton( { PLACE_POSITION, BUTTON_POSITION_LEFT, STANDARD_BUTTON_BACK,
                                   Tovak_Menu_Operation::Data( TEAM_ELEMENT_LEAVE ), AS_BACK } );
    for ( Mireo_Menu_Item_Button* const pxChoice : apxChoices )
    {
        pxChoice->m_xPosition.y = TEAM_BUTTONS_Y;
        // The choices stand in a row above the leave button: down leads from each of them to it,
        // and up leads from it to the left one.
        pxChoice->m_pxDown = m_pxLeaveButton;
    }
    m_pxLeaveButton->m_pxUp = apxChoices[0];
    // The table lists left, right, centre, so the order 0, 2, 1 makes the ring run from left to
    // right on the screen.
    LinkLeftAndRight( { apxChoices[0], apxChoices[2], apxChoices[1] }, RING );
    SetFocusedGadget( apxChoices[2] );

    constexpr float MIDDLE = 0.5f;
    m_apxTeams = {
        m_pxMenu->Add<ScoreTable>( Mireo_ScreenRectangle{ TEAM_BOX.m_fLeft, TEAM_BOX.m_fTop, MIDDLE, TEAM_BOX.m_fBottom },
                                   s_aeTeamColumns, TOVAK_TEAM_GERMAN ),
        m_pxMenu->Add<ScoreTable>( Mireo_ScreenRectangle{ MIDDLE, TEAM_BOX.m_fTop, TEAM_BOX.m_fRight, TEAM_BOX.m_fBottom },
                                   s_aeTeamColumns, TOVAK_TEAM_RUSSIAN )
    };
    ScoreTable::AddTeamsFrame( *m_pxMenu, TEAM_BOX );
}

void Tovak_Menu_MP_TeamSelect::OnEnter( bool bBack )
{
    // Drops a wait left from an earlier visit, which would otherwise run on and block new
    // requests.
    m_fWaitSeconds = 0.0f;
    m_pxLeaveButton->SetText( GetLeaveOrBackCaption() );
    Refresh();
    Tovak_Menu::OnEnter( bBack );
}

// Without an answer the request counts as granted: the server evens the teams out later.
void Tovak_Menu_MP_TeamSelect::Update()
{
    Tovak_Menu::Update();
    m_fSecondsToRefresh -= Mireo_Timers::GetFrameTime();
    if ( m_fSecondsToRefresh < 0.0f )
        Refresh();
    // Replies are taken only while a request is out.
    if ( m_fWaitSeconds <= 0.0f )
        return;

    m_fWaitSeconds -= Mireo_Timers::GetFrameTime();
    const std::optional<Tovak_Message_TeamReply> xReply = Tovak_Game_Client_Network::TakeTeamReply();
    // The time is taken off first, but a reply that comes in the very frame in which it runs out
    // is still used.
    if ( !xReply && m_fWaitSeconds > 0.0f )
        return;

    m_fWaitSeconds = 0.0f;
    if ( xReply && !xReply->m_bAccepted )
        return ShowRefusal();
    // An accepted reply names the team that the server gave, which matters when he asked for
    // either. Without a reply, a request for either ends up as TOVAK_TEAM_GERMAN, like every value
    // but TOVAK_TEAM_RUSSIAN.
    const int iTeam = xReply ? xReply->m_iTeam : m_iRequestedTeam;
    ChooseCharacter( iTeam == TOVAK_TEAM_RUSSIAN ? TOVAK_TEAM_RUSSIAN : TOVAK_TEAM_GERMAN );
}

void Tovak_Menu_MP_TeamSelect::HandleDataElement( int iData )
{
    if ( iData == TEAM_ELEMENT_LEAVE )
        LeaveOrGoBack();
    else if ( MIREO_VERIFY( size_t( iData ) < std::size( s_aiChoices ), "invalid team selection" ) )
        RequestTeam( s_aiChoices[iData] );
}

void Tovak_Menu_MP_TeamSelect::HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer )
{
    // The message about a full team needs no answer, as the page is still there to choose again.
    // The question about leaving is the base's to handle.
    if ( iDialog != DIALOG_TEAM_FULL )
        Tovak_Menu_MP_Page::HandleDialogReturn( iDialog, eAnswer );
}

void Tovak_Menu_MP_TeamSelect::Refresh()
{
    m_fSecondsToRefresh = TEAM_REFRESH_SECONDS;
    std::ranges::for_each( m_apxTeams, &ScoreTable::Refresh );
}

void Tovak_Menu_MP_TeamSelect::RequestTeam( int iTeam )
{
    const Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::GetPlayer( 0 );
    // One request at a time: m_iRequestedTeam must stay that of the open one, because Update and
    // ShowRefusal go by it. Without a player there is no id to send, and nothing happens.
    if ( m_fWaitSeconds > 0.0f || !pxPlayer )
        return;
    m_iRequestedTeam = iTeam;
    m_fWaitSeconds = TEAM_ANSWER_SECONDS;
    Tovak_Game_Client_Network::SendTeamRequest( pxPlayer->GetGuid(), iTeam );
}

void Tovak_Menu_MP_TeamSelect::ShowRefusal() const
{
    // The message names the full team, so it fits only a request for a certain one. After a
    // refused request for either he stays on the page without a message.
    if ( m_iRequestedTeam != TEAM_EITHER )
        Tovak_Menu_System::StartDialogById( TEAMS_TEXT_TEAM_FULL,
                                            m_iRequestedTeam == TOVAK_TEAM_GERMAN ? TEAMS_TEXT_FIRST_TEAM_FULL
                                                                                  : TEAMS_TEXT_SECOND_TEAM_FULL,
                                            DIALOG_TEAM_FULL, TOVAK_MENU_DIALOG_OK );
}

void Tovak_Menu_MP_TeamSelect::ChooseCharacter( Tovak_Team eTeam )
{
    // The team has to be set before the page opens, since its OnEnter builds the title and the
    // choice from it. If the cast gives null, the page keeps the team that it had.
    if ( auto* const pxPage = dynamic_cast<Tovak_Menu_MP_SkinSelect*>( Tovak_Menu_System::GetMenu( TOVAK_MENU_MP_SKIN_SELECT ) ) )
        pxPage->m_eTeam = eTeam;
    Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_GOTO, TOVAK_MENU_MP_SKIN_SELECT } );
}
