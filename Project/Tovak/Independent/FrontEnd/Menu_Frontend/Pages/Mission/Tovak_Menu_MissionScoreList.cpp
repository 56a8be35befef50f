/*
 * Lists the current profile's score for each operation, with the sum below, from pages fetched one
 * after another. OnEnter gathers the operations and starts the chain: FetchNext requests a page,
 * TakePage turns it into a row and calls FetchNext again, and ShowSum ends it when no operation is
 * left. m_uFetched is both the number of finished operations and the index of the current one, so
 * it must move on exactly once for each page.
 */
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_MissionScoreList.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_String.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListBox.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListRows.h"
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_MissionScores.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"
#include "Game/Tovak_Mission_System.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Multiplayer/Mireo_GameSpy_GP.h"
#include "Multiplayer/Mireo_GameSpy_HTTP.h"

#include <algorithm>

namespace
{
constexpr int TEXT_TOTAL = 1654, TEXT_SHOW = 1655, TEXT_WAIT = 790;
constexpr int SCORE_LIST_TEXT_MISSION = 1, SCORE_LIST_TEXT_FAME = 2;
constexpr int SCORE_LIST_SHOW = 0;

// The order matters: Build takes the last button as the one that acts on the list and gives it the
// focus.
constexpr Tovak_Menu_Button s_axScoreListButtons[] = { TOVAK_MENU_BACK_BUTTON,
                                                       { PLACE_POSITION, BUTTON_POSITION_RIGHT,
                                                         Tovak_Menu_Caption::Localised( TEXT_SHOW ),
                                                         Tovak_Menu_Operation::Data( SCORE_LIST_SHOW ), AS_ACTION_1 } };

// The operations in the order of the campaign; the secret one comes last.
constexpr int s_aiScoredOperations[] = { 1, 3, 4, 5, 6, 7, 8, 9, 2 };

// Counts the repeats and not the first request, so one page is asked for six times at most.
constexpr int SCORE_LIST_MAX_TRIES = 5;

constexpr Mireo_Vector_2 SCORE_LIST_POSITION = { 0.15f, 0.24f }, SCORE_LIST_SIZE = { 0.7f, 0.45f };
constexpr Mireo_Vector_2 SCORE_LIST_FRAME_POSITION = { 0.1f, 0.12f }, SCORE_LIST_FRAME_SIZE = { 0.8f, 0.65f };
constexpr Mireo_Vector_2 SCORE_LIST_STATUS_POSITION = { 0.5f, 0.505f };
constexpr float SCORE_LIST_TEXT_SIZE = 1.0f, SCORE_LIST_HEADINGS_Y = 0.18f;
constexpr float SCORE_LIST_NAMES_LEFT = 0.167f, SCORE_LIST_FIGURES_RIGHT = 0.833f;
constexpr float SCORE_LIST_RULES_TOP = 0.237f, SCORE_LIST_DIVIDER_X = 0.619f;
constexpr Mireo_Vector_2 SCORE_LIST_DIVIDER_SIZE = { 0.002f, 0.397f }, SCORE_LIST_RULE_SIZE = { 0.7f, 0.003f };

// One mission is enough for an operation to count, but that mission must be both selectable and
// available in single player.
bool ScoreList_HasMission( int iOperation )
{
    for ( int eMission = 0; eMission < TOVAK_NUMBER_OF_MISSIONS; ++eMission )
    {
        if ( Tovak_Mission_System::GetOperationNumber( eMission ) == iOperation &&
             Tovak_Mission_System::GetMissionFlags( eMission ) & TOVAK_MISSION_SELECTABLE &&
             Tovak_Mission_System::IsMissionAvailableInMode( eMission, TOVAK_GAME_MODE_SINGLE_PLAYER ) )
            return true;
    }
    return false;
}
}

void Tovak_Menu_MissionScoreList::Build()
{
    const auto fnAddHeading = [this]( int iText, float fX, int iFormat ) {
        Tovak_Menu_System::AddText( *this, Tovak_Menu_Text_System::GetMenuText( m_eMenuId, iText ), { fX, SCORE_LIST_HEADINGS_Y },
                                    TOVAK_MENU_TEXT_SIZE_BUTTON, iFormat )
            ->SetColours( TOVAK_MENU_COLOUR_WHITE, TOVAK_MENU_COLOUR_WHITE, TOVAK_MENU_COLOUR_WHITE );
    };
    Tovak_Menu_System::AddOnlineLogo( *this );
    AddStatus( SCORE_LIST_STATUS_POSITION );
    m_pxList = m_pxMenu->Add<Tovak_Menu_ListBox>( SCORE_LIST_POSITION, SCORE_LIST_SIZE, SCORE_LIST_TEXT_SIZE );
    m_pxList->m_bAlwaysShowSelection = true; // the button acts on it
    fnAddHeading( SCORE_LIST_TEXT_MISSION, SCORE_LIST_NAMES_LEFT, TOVAK_MENU_FORMAT_TOP_LEFT );
    fnAddHeading( SCORE_LIST_TEXT_FAME, SCORE_LIST_FIGURES_RIGHT, TOVAK_MENU_FORMAT_TOP_RIGHT );
    Tovak_Menu_System::AddStrip( *this, { SCORE_LIST_DIVIDER_X, SCORE_LIST_RULES_TOP }, SCORE_LIST_DIVIDER_SIZE,
                                 TOVAK_MENU_COLOUR_NORMAL );
    Tovak_Menu_System::AddStrip( *this, { SCORE_LIST_POSITION.x, SCORE_LIST_RULES_TOP }, SCORE_LIST_RULE_SIZE,
                                 TOVAK_MENU_COLOUR_NORMAL );

    const std::vector<Mireo_Menu_Item_Button*> apxButtons = AddButtons( s_axScoreListButtons );
    LinkLeftAndRight( apxButtons, RING );
    // Ties the list to the Show button, the last in the table, which also takes the focus below.
    AddList( *m_pxList, apxButtons.back() );
    SetFocusedGadget( apxButtons.back() );
    Tovak_Menu_System::AddTitle( *this );
    m_pxMenu->Add<Tovak_Menu_Item_Frame>( SCORE_LIST_FRAME_POSITION, SCORE_LIST_FRAME_SIZE );
}

// ---- Fetching ----

void Tovak_Menu_MissionScoreList::OnEnter( bool bBack )
{
    Tovak_Menu_OnlineScores::OnEnter( bBack );
    // Everything is reset on each entry, also on a return with Back, so the scores are fetched
    // anew.
    m_aiOperations.clear();
    std::ranges::copy_if( s_aiScoredOperations, std::back_inserter( m_aiOperations ), ScoreList_HasMission );
    MIREO_ASSERT( !m_aiOperations.empty(), "No valid missions found?" );
    // The index and the sum must both be back at zero before FetchNext, which uses the index at
    // once.
    m_uFetched = 0;
    m_lSum = 0;
    FetchNext();
}

void Tovak_Menu_MissionScoreList::FetchNext()
{
    // Ends the chain. It also covers an empty list of operations, which would otherwise make the
    // percentage below divide by zero.
    if ( m_uFetched == m_aiOperations.size() )
        return ShowSum();
    // Shows the share already finished, rounded down: with 4 of 9 operations done it reads 44%. It
    // starts at 0% and never reaches 100%, as the sum appears instead.
    Mireo_String::Format( m_wszProgress, u"%s %d%%", Mireo_LocalisedText::GetText( TEXT_WAIT ),
                          m_uFetched * 100 / m_aiOperations.size() );
    m_pxStatus->SetText( m_wszProgress.data() );
    // Each page gets its full number of tries, whatever the one before it used up.
    m_iTries = 0;
    // The mission parameter carries the operation's number from the campaign list, not an index
    // into it.
    Fetch( "mission.asp?pid=" + std::to_string( Mireo_GameSpy_GP::GetCurrentProfileID() ) +
           "&mission=" + std::to_string( m_aiOperations[m_uFetched] ) + "&rows=1" );
}

bool Tovak_Menu_MissionScoreList::IsWorthAnotherTry( int iResult )
{
    // Only a broken line is worth repeating. The counter goes up only for that result, since the
    // comparison before it ends the test for others: five calls say yes, the sixth says no.
    return iResult == Mireo_GameSpy_HTTP::RESULT_BROKEN_LINE && m_iTries++ < SCORE_LIST_MAX_TRIES;
}

void Tovak_Menu_MissionScoreList::TakePage( const std::string& xPage )
{
    // A page that can't be read gives no value and ends the whole run, so no sum is shown with an
    // operation missing.
    const Page axScores = Tovak_OnlineScore::ReadMissionPage( xPage );
    if ( !axScores )
        return Fail();
    const auto xOwn = std::ranges::find( *axScores, Mireo_GameSpy_GP::GetCurrentProfileID(), &Tovak_OnlineScore::m_iProfile );
    // A profile without an entry on the page counts as 0 and still gets its row.
    const int iScore = xOwn != axScores->end() ? xOwn->m_iTotal : 0;
    m_lSum += iScore;
    // The index moves on here, after the operation has been read and before FetchNext looks at it.
    // Without that step the same page would be requested again.
    m_pxList->AddRow<Tovak_Menu_ListRow_Pair>()->SetOperation( m_aiOperations[m_uFetched++], std::to_string( iScore ).c_str() );
    FetchNext();
}

void Tovak_Menu_MissionScoreList::ShowSum()
{
    // An empty row sets the sum apart; it can't be selected, so the Show button never acts on it.
    m_pxList->AddRow<Tovak_Menu_ListRow_Pair>()->SetSelectable( false );
    // The sum is kept in 64 bits and capped for the int that the row takes. Two scores of
    // 2,000,000,000 would show as 2,147,483,647 and not wrap to a negative number.
    m_pxList->AddRow<Tovak_Menu_ListRow_Pair>()->Set( Mireo_LocalisedText::GetText( TEXT_TOTAL ),
                                                      int( std::min<int64_t>( m_lSum, INT32_MAX ) ) );
    // The first operation is selected before the list appears, so the Show button has a row to act
    // on.
    m_pxList->SetSelectedIndex( 0 );
    ShowList( true );
}

void Tovak_Menu_MissionScoreList::Leave()
{
    // Leaves in the same way as the Back button would.
    RunStandardCallback( TOVAK_MENU_CALLBACK_BACK );
}

// ---- Input ----

void Tovak_Menu_MissionScoreList::HandleDataElement( int /*iData*/ )
{
    // The cast holds because every row added to this list is a Tovak_Menu_ListRow_Pair. The
    // element's number is ignored, since the Show button is the only one here that sends any.
    const auto* const pxRow = static_cast<const Tovak_Menu_ListRow_Pair*>( m_pxList->GetSelectedItem() );
    if ( m_pxList->m_bHidden || !pxRow )
        return;
    const bool bMission = pxRow->m_iID > 0; // else the sum
    // The scores page must be told its mission before the operation below leads to it. The sum has
    // no mission and leads to the general score table.
    if ( bMission )
        static_cast<Tovak_Menu_MissionScores*>( Tovak_Menu_System::GetMenu( TOVAK_MENU_MISSION_ONLINE_SCORES ) )
            ->SetMission( pxRow->m_iID );
    Tovak_Menu_System::DoOperation(
        { TOVAK_MENU_OP_GOTO, bMission ? TOVAK_MENU_MISSION_ONLINE_SCORES : TOVAK_MENU_ONLINE_SCORE_TABLE } );
}
