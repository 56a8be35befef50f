/*
 * Shows one of up to four views in the same place and a row of buttons that lead to the others.
 * Build makes the tables that the page and the mode need; ShowView hides all but one and has
 * ShowButtons work out the row again. Update reads the scores anew once a second and keeps the
 * ready button and the countdown in step with the game state. The ready button closes the page
 * during a game; after it, the first press tells the server to continue and the second asks
 * whether to quit.
 */
#include "FrontEnd/Menu_Frontend/Pages/Match/Tovak_Menu_MP_Scoreboard.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_String.h"
#include "Core/Mireo_Timers.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_InfoTable.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ScoreTable.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_StatsTable.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Mode.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Multiplayer/Tovak_Game_Client_Network.h"

namespace
{
using ScoreTable = Tovak_Menu_ScoreTable;

// The view buttons send their place in m_aeOtherViews, at most 2, so 128 cannot be taken for one
// of them.
constexpr int SCOREBOARD_ELEMENT_READY = 128; // those of the view buttons count from 0
constexpr float SCOREBOARD_REFRESH_SECONDS = 1.0f;

constexpr Mireo_ScreenRectangle SCOREBOARD_SCORES_BOX = { 0.05f, 0.25f, 0.95f, 0.65f },
                                SCOREBOARD_STATS_BOX = { 0.05f, 0.25f, 0.95f, 0.7f },
                                SCOREBOARD_INFO_BOX = { 0.15f, 0.25f, 0.85f, 0.5f };
constexpr uint32_t SCOREBOARD_BACKGROUND = 0x80000000;

constexpr ScoreTable::Column s_aePlainColumns[] = { ScoreTable::NAME, ScoreTable::POINTS, ScoreTable::KILLS, ScoreTable::DEATHS };
constexpr ScoreTable::Column s_aeTurnColumns[] = { ScoreTable::NAME, ScoreTable::POINTS, ScoreTable::KILLS,
                                                   ScoreTable::ROLE_TURNS };
constexpr ScoreTable::Column s_aeLifeColumns[] = { ScoreTable::NAME, ScoreTable::POINTS, ScoreTable::KILLS,
                                                   ScoreTable::ROLE_TURNS, ScoreTable::LIVES };
constexpr ScoreTable::Column s_aeTotalColumns[] = { ScoreTable::NAME, ScoreTable::TOTAL_POINTS, ScoreTable::TOTAL_KILLS,
                                                    ScoreTable::TOTAL_DEATHS };

struct Scoreboard_Texts
{
    int m_iTitle, m_iButton;
};
// The order must follow the enum View: VIEW_SCORES is 1 and so gets title 545 and button 549.
constexpr Scoreboard_Texts s_axViewTexts[] = { { 547, 551 }, { 545, 549 }, { 546, 550 }, { 548, 552 } }; // by view
// The title serves the team page, the button any page without a table of totals.
constexpr Scoreboard_Texts TEAM_SCORES_TEXTS = { 546, 530 };
constexpr int BOARD_TEXT_BACK = 90, BOARD_TEXT_GO_ON = 553, BOARD_TEXT_QUIT = 658;
constexpr int BOARD_TEXT_NEXT_MAP_IN = 554, BOARD_TEXT_NEXT_GAME_IN = 555, BOARD_TEXT_READY_NEXT_MAP_IN = 556,
              BOARD_TEXT_READY_NEXT_GAME_IN = 557;

// For one, two and three of them; the left corner is the ready button's.
constexpr Tovak_Menu_ButtonPosition s_aeViewButtonPlaces[] = { BUTTON_POSITION_RIGHT,        BUTTON_POSITION_CENTRE,
                                                               BUTTON_POSITION_RIGHT,        BUTTON_POSITION_CENTRE_LEFT,
                                                               BUTTON_POSITION_CENTRE_RIGHT, BUTTON_POSITION_RIGHT };
// The sets lie one after the other in a single row, so a set begins after all smaller ones: 1
// gives 0, 2 gives 1 and 3 gives 3.
constexpr size_t GetFirstViewButton( size_t uShown )
{
    return uShown * ( uShown - 1 ) / 2;
}

std::span<const ScoreTable::Column> Scoreboard_GetColumns()
{
    if ( !Tovak_Game_Mode::IsObjectiveMode() )
        return s_aePlainColumns;
    // Lives get a column of their own only if the mode limits them; 0 stands for no limit here.
    if ( Tovak_Game_Mode::GetModeOptions().m_xLimits.m_uLives != 0 )
        return s_aeLifeColumns;
    return s_aeTurnColumns;
}
}

void Tovak_Menu_MP_Scoreboard::Build()
{
    m_pxTitle = Tovak_Menu_System::AddTitle( *this );
    m_pxCountdown = AddStatusLine();
    AddButtons();
    IsTeamPage() ? AddTeamTables() : AddTables();
    m_pxInfo = m_pxMenu->Add<Tovak_Menu_InfoTable>( SCOREBOARD_INFO_BOX );
    m_pxInfo->AddFrame( *m_pxMenu, SCOREBOARD_BACKGROUND );
    // Has to come last: it uses the title, the info table, the score tables and the buttons made
    // above.
    ShowView( VIEW_SCORES );
}

void Tovak_Menu_MP_Scoreboard::AddButtons()
{
    m_pxReadyButton = AddButton( { PLACE_POSITION, BUTTON_POSITION_LEFT, Tovak_Menu_Caption::Localised( BOARD_TEXT_BACK ),
                                   Tovak_Menu_Operation::Data( SCOREBOARD_ELEMENT_READY ), AS_BACK } );
    SetFocusedGadget( m_pxReadyButton );
    // Makes 1 + 2 + 3 = 6 buttons, in the order that GetFirstViewButton counts on. Their caption
    // is a filler until ShowButtons sets the right one.
    for ( size_t uShown = 1; uShown <= MAX_VIEW_BUTTONS; ++uShown )
    {
        for ( size_t u = 0; u < uShown; ++u )
            m_apxViewButtons.push_back(
                AddButton( { PLACE_POSITION, s_aeViewButtonPlaces[GetFirstViewButton( uShown ) + u],
                             Tovak_Menu_Caption::Localised( BOARD_TEXT_BACK ), Tovak_Menu_Operation::Data( int( u ) ) } ) );
    }
}

void Tovak_Menu_MP_Scoreboard::AddTeamTables()
{
    const Mireo_ScreenRectangle& xBox = SCOREBOARD_SCORES_BOX;
    constexpr float MIDDLE = 0.5f;
    // The first three are name, points and kills; deaths are left out, as each table has but half
    // the width.
    const std::span<const ScoreTable::Column> aeColumns = std::span( s_aePlainColumns ).first( 3 );
    m_apxScores = { m_pxMenu->Add<ScoreTable>( Mireo_ScreenRectangle{ xBox.m_fLeft, xBox.m_fTop, MIDDLE, xBox.m_fBottom },
                                               aeColumns, TOVAK_TEAM_GERMAN ),
                    m_pxMenu->Add<ScoreTable>( Mireo_ScreenRectangle{ MIDDLE, xBox.m_fTop, xBox.m_fRight, xBox.m_fBottom },
                                               aeColumns, TOVAK_TEAM_RUSSIAN ) };
    m_pxTeamFrame = ScoreTable::AddTeamsFrame( *m_pxMenu, xBox );
}

void Tovak_Menu_MP_Scoreboard::AddTables()
{
    m_apxScores = { m_pxMenu->Add<ScoreTable>( SCOREBOARD_SCORES_BOX, Scoreboard_GetColumns() ) };
    m_apxScores[0]->AddFrame( *m_pxMenu, SCOREBOARD_BACKGROUND );
    // In the other modes m_pxTotals and m_pxOwnPoints stay null. The rest of the class tests
    // m_pxTotals for both, so they must be made together.
    if ( Tovak_Game_Mode::GetGameModeType() != TOVAK_GAME_MODE_ASSASSINATION )
        return;
    m_pxTotals = m_pxMenu->Add<ScoreTable>( SCOREBOARD_SCORES_BOX, s_aeTotalColumns );
    m_pxTotals->AddFrame( *m_pxMenu, SCOREBOARD_BACKGROUND );
    m_pxOwnPoints = m_pxMenu->Add<Tovak_Menu_StatsTable>( SCOREBOARD_STATS_BOX );
    m_pxOwnPoints->AddFrame( *m_pxMenu, SCOREBOARD_BACKGROUND );
}

void Tovak_Menu_MP_Scoreboard::OnEnter( bool bBack )
{
    Refresh();
    // After a round of assassination the player first sees his own points; in all other cases the
    // page opens with the scores.
    ShowView( HasView( VIEW_OWN_POINTS ) ? VIEW_OWN_POINTS : VIEW_SCORES );
    Tovak_Menu::OnEnter( bBack );
}

// The match goes on behind it, and may end.
void Tovak_Menu_MP_Scoreboard::Update()
{
    m_fSecondsToRefresh -= Mireo_Timers::GetFrameTime();
    if ( m_fSecondsToRefresh <= 0.0f )
    {
        Refresh();
        // The end of a game can add the view of his own points while the page is open, so the row
        // is worked out again here and not just when the view changes.
        ShowButtons();
    }
    UpdateReadyButton();
    UpdateCountdown();
    Tovak_Menu::Update();
}

void Tovak_Menu_MP_Scoreboard::HandleDataElement( int iData )
{
    if ( iData != SCOREBOARD_ELEMENT_READY )
    {
        // The number is a place in the list that ShowButtons made last, not a View. A negative one
        // turns into a huge size_t and is refused as well.
        if ( MIREO_VERIFY( size_t( iData ) < m_aeOtherViews.size(), "Invalid submode for this mode" ) )
            ShowView( m_aeOtherViews[iData] );
    }
    else if ( !HasGameEnded() )
    {
        // A scoreboard that the game has opened gives way to the match itself; the team page, or
        // one reached from another page, goes back one step.
        Tovak_Menu_System::DoOperation( IsOpenedByGame() && !IsTeamPage() ? TOVAK_MENU_OP_LEAVE_ALL : TOVAK_MENU_OP_BACK );
    }
    else if ( m_bReady )
    {
        // The second press. UpdateReadyButton has changed the caption to quitting by then.
        AskToLeave();
    }
    else
    {
        Tovak_Game_Client_Network::SendContinue();
        m_bReady = true;
    }
}

void Tovak_Menu_MP_Scoreboard::Refresh()
{
    m_fSecondsToRefresh = SCOREBOARD_REFRESH_SECONDS;
    std::ranges::for_each( m_apxScores, &ScoreTable::Refresh );
    m_pxInfo->Refresh();
    if ( m_pxTotals )
    {
        m_pxTotals->Refresh();
        m_pxOwnPoints->Refresh();
    }
}

bool Tovak_Menu_MP_Scoreboard::HasView( View eView ) const
{
    // Scores and info exist in every mode, totals only with their table. What remains is
    // VIEW_OWN_POINTS, which needs the table and an ended game; a new View would fall under that
    // same rule unless it is named here.
    return eView == VIEW_SCORES || eView == VIEW_INFO || ( m_pxTotals && ( eView == VIEW_TOTALS || HasGameEnded() ) );
}

void Tovak_Menu_MP_Scoreboard::ShowView( View eView )
{
    // Must be set before ShowButtons runs below, which leaves out the view that m_eView names.
    m_eView = eView;
    for ( ScoreTable* const pxTable : m_apxScores )
        pxTable->Show( eView == VIEW_SCORES );
    // Null except on the team page.
    if ( m_pxTeamFrame )
        m_pxTeamFrame->m_bHidden = eView != VIEW_SCORES;
    if ( m_pxTotals )
    {
        m_pxTotals->Show( eView == VIEW_TOTALS );
        m_pxOwnPoints->Show( eView == VIEW_OWN_POINTS );
    }
    m_pxInfo->Show( eView == VIEW_INFO );
    m_pxTitle->SetText( Mireo_LocalisedText::GetText(
        ( IsTeamPage() && eView == VIEW_SCORES ? TEAM_SCORES_TEXTS : s_axViewTexts[eView] ).m_iTitle ) );
    ShowButtons();
}

// One for each view but the one that is shown.
void Tovak_Menu_MP_Scoreboard::ShowButtons()
{
    m_aeOtherViews.clear();
    for ( int iView = 0; iView < NUMBER_OF_VIEWS; ++iView )
    {
        if ( iView != m_eView && HasView( View( iView ) ) )
            m_aeOtherViews.push_back( View( iView ) );
    }

    // With scores shown in assassination after the end, three views are left, so the row is
    // buttons 3 to 5. In a plain mode only the info is left, which is button 0 in the right
    // corner.
    const size_t uFirst = GetFirstViewButton( m_aeOtherViews.size() );
    Tovak_Menu_Elements axRow = { m_pxReadyButton };
    for ( size_t u = 0; u < m_apxViewButtons.size(); ++u )
    {
        const bool bShown = u >= uFirst && u < uFirst + m_aeOtherViews.size();
        // The buttons of the other sets must go out of use, because the sets share places: buttons
        // 0, 2 and 5 all stand in the right corner.
        m_apxViewButtons[u]->SetAvailable( bShown );
        if ( !bShown )
            continue;
        const View eView = m_aeOtherViews[u - uFirst];
        const bool bPlainScores = eView == VIEW_SCORES && !m_pxTotals;
        m_apxViewButtons[u]->SetText(
            Mireo_LocalisedText::GetText( ( bPlainScores ? TEAM_SCORES_TEXTS : s_axViewTexts[eView] ).m_iButton ) );
        // The ring is built from the shown buttons alone, so that the focus cannot move to a
        // hidden one.
        axRow.push_back( m_apxViewButtons[u] );
    }
    LinkLeftAndRight( axRow, RING );
}

void Tovak_Menu_MP_Scoreboard::UpdateReadyButton()
{
    m_bReady &= HasGameEnded(); // the page may stay open until the next game's end, which wants an answer of its own
    // The captions follow what HandleDataElement will do with the next press: quit once he is
    // ready, and before that go back or go on.
    m_pxReadyButton->SetText( Mireo_LocalisedText::GetText( m_bReady                          ? BOARD_TEXT_QUIT
                                                            : IsTeamPage() && !HasGameEnded() ? BOARD_TEXT_BACK
                                                                                              : BOARD_TEXT_GO_ON ) );
}

void Tovak_Menu_MP_Scoreboard::UpdateCountdown()
{
    m_pxCountdown->m_bHidden = !HasGameEnded();
    // A complete match leads to the next map, otherwise the next game follows on this one; either
    // text has a second form for a player who is ready.
    const int iText = Tovak_Game_Client_Network::IsMatchComplete()
                          ? ( m_bReady ? BOARD_TEXT_READY_NEXT_MAP_IN : BOARD_TEXT_NEXT_MAP_IN )
                          : ( m_bReady ? BOARD_TEXT_READY_NEXT_GAME_IN : BOARD_TEXT_NEXT_GAME_IN );
    // The cast cuts off any fraction, so 9.8 seconds would read as 9. The line is built in a
    // member and so outlasts this call.
    Mireo_String::Format( m_wszCountdown, Mireo_LocalisedText::GetText( iText ),
                          int( Tovak_Game_Client_Network::GetScoreboardTimeLeft() ) );
    m_pxCountdown->SetText( m_wszCountdown.data() );
}

bool Tovak_Menu_MP_Scoreboard::HasGameEnded()
{
    // Relies on the order of the match states: whatever comes after the scoreboard also counts as
    // ended.
    return Tovak_Game_Client::GetGameState() >= TOVAK_MATCH_SCOREBOARD;
}
