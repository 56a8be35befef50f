/*
 * Shows the ranking of all players, with buttons that jump to the first rank and to the player's
 * own. Entering asks for the rows around the player's profile; the base downloads them and hands
 * the answer to TakePage(), which fills the list and notes the player's rank. HandleDataElement()
 * serves both buttons, either by a new fetch or by moving the selection.
 */
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_OnlineScoreTable.h"

#include "Core/Mireo_Assert.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListBox.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ScoreRows.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Multiplayer/Mireo_GameSpy_GP.h"

namespace
{
// These values travel in the buttons' operations and come back as iData in HandleDataElement().
enum ScoreTable_Element
{
    SCORE_TABLE_TOP,
    SCORE_TABLE_OWN
};
constexpr int TEXT_OWN = 1658, TEXT_TOP = 1659;

// clang-format off
constexpr Tovak_Menu_Button s_axScoreTableButtons[] =
{   // from left to right
    TOVAK_MENU_BACK_BUTTON,
    { PLACE_POSITION, BUTTON_POSITION_CENTRE, Tovak_Menu_Caption::Localised( TEXT_OWN ), Tovak_Menu_Operation::Data( SCORE_TABLE_OWN ), AS_ACTION_3 },
    { PLACE_STANDARD, STANDARD_BUTTON_ACCEPT, Tovak_Menu_Caption::Localised( TEXT_TOP ), Tovak_Menu_Operation::Data( SCORE_TABLE_TOP ), AS_ACTION_2 },
};
// clang-format on

constexpr Mireo_Vector_2 SCORE_TABLE_LIST_POSITION = { 0.15f, 0.35f }, SCORE_TABLE_STATUS_POSITION = { 0.5f, 0.505f };
constexpr Mireo_Vector_2 SCORE_TABLE_FRAME_POSITION = { 0.085f, 0.225f }, SCORE_TABLE_FRAME_SIZE = { 0.85f, 0.55f };
constexpr float SCORE_TABLE_HEADINGS_Y = 0.3f;
}

void Tovak_Menu_OnlineScoreTable::Build()
{
    Tovak_Menu_System::AddTitle( *this );
    AddStatus( SCORE_TABLE_STATUS_POSITION );
    Tovak_Menu_System::AddOnlineLogo( *this );
    // Makes m_pxList, so it has to precede AddList(), which dereferences it.
    AddTable( SCORE_TABLE_LIST_POSITION, SCORE_TABLE_HEADINGS_Y );
    AddList( *m_pxList, nullptr );
    const std::vector<Mireo_Menu_Item_Button*> apxButtons = AddButtons( s_axScoreTableButtons );
    // The index follows the order of s_axScoreTableButtons, where the own rank comes second.
    m_pxOwnButton = apxButtons[1];
    LinkLeftAndRight( apxButtons, RING );
    SetFocusedGadget( apxButtons.front() );
    m_pxMenu->Add<Tovak_Menu_Item_Frame>( SCORE_TABLE_FRAME_POSITION, SCORE_TABLE_FRAME_SIZE );
}

void Tovak_Menu_OnlineScoreTable::OnEnter( bool bBack )
{
    Tovak_Menu_PagedScores::OnEnter( bBack );
    m_pxOwnButton->SetAvailable( false );
    // Must follow the base's OnEnter(), which resets the state to idle and starts the downloads.
    // The target 0 lies below the page's ranks, so SelectRank() takes the first row.
    FetchProfile( 0 );
}

std::string Tovak_Menu_OnlineScoreTable::MakeQuestion( const char* szAbout, int iValue, int iRows ) const
{
    // The inner brackets make '=' and the number a string first; szAbout + '=' alone would move
    // the pointer. "score", 4200 and 20 give "score.asp?score=4200&rows=20".
    const std::string xRows = "rows=" + std::to_string( iRows ), xAbout = szAbout + ( '=' + std::to_string( iValue ) );
    return "score.asp?" + xAbout + '&' + xRows;
}

void Tovak_Menu_OnlineScoreTable::TakePage( const std::string& xPage )
{
    const Page axScores = Tovak_OnlineScore::ReadTotalPage( xPage );
    // An unreadable page is a failure, but a readable one without rows is shown as an empty list.
    if ( !axScores )
        return Fail();
    m_pxList->Clear();
    for ( const Tovak_OnlineScore& xScore : *axScores )
    {
        m_pxList->AddRow<Tovak_Menu_ScoreRow>( xScore );
        // Set only when the player is on this page, so the rank found earlier stays known while he
        // looks at others.
        if ( xScore.m_iProfile == Mireo_GameSpy_GP::GetCurrentProfileID() )
            m_iOwnRank = xScore.m_iRank;
    }
    // Needs the rows in place, because it limits the target to the ranks they hold.
    SelectRank( m_iTargetRank );
    ShowList( true );
    m_pxOwnButton->SetAvailable( m_iOwnRank != Tovak_OnlineScore::NO_RANK );
}

void Tovak_Menu_OnlineScoreTable::HandleDataElement( int iData )
{
    if ( !MIREO_VERIFY( iData == SCORE_TABLE_TOP || iData == SCORE_TABLE_OWN, "Unrecognised data passed to UseData" ) ||
         IsWaiting() || ( iData == SCORE_TABLE_OWN && m_pxOwnButton->m_bHidden ) )
        return;
    if ( iData == SCORE_TABLE_OWN )
        FetchProfile( m_iOwnRank );
    else if ( GetLowestRank() > 1 )
        FetchTop();
    else
        SelectRank( 1 );
}

void Tovak_Menu_OnlineScoreTable::Leave()
{
    Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_GOTO, TOVAK_MENU_RECORDS_CHOICE } );
}
