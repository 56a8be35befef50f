/*
 * Downloads pages of scores and lets the player move through a ranking that is longer than one
 * page. Fetch() starts a download, Update() polls it and passes the finished text to the derived
 * page's TakePage(), and Fail() ends in a dialog whose return calls Leave(). The ranking on top of
 * this turns a step beyond the first or last row into a new fetch, and remembers in m_iTargetRank
 * which rank to select when it arrives. A derived page must have made its list and status line
 * before OnEnter().
 */
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_OnlineScores.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListBox.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ScoreRows.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Text.h"
#include "Menus/Mireo_Menu_System.h"
#include "Multiplayer/Mireo_GameSpy_GP.h"
#include "Multiplayer/Mireo_GameSpy_HTTP.h"
#include "Network/Mireo_GameSpy.h"

namespace
{
constexpr int RANKS_TEXT_WAIT = 790, RANKS_TEXT_SORRY = 1229;
constexpr int RANKS_TEXT_RANK = 1233, RANKS_TEXT_PLAYER = 1234, RANKS_TEXT_FAME = 1242;
constexpr int RANKS_DIALOG_FAILED = 0;

constexpr Mireo_Vector_2 SCORES_LIST_SIZE = { 0.8f, 0.37f };
constexpr struct
{
    int m_iText;
    float m_fX;
    int m_iFormat;
} s_axScoreHeadings[] = { { RANKS_TEXT_RANK, 0.22f, TOVAK_MENU_FORMAT_CENTRE },
                          { RANKS_TEXT_PLAYER, 0.38f, TOVAK_MENU_FORMAT_CENTRE },
                          { RANKS_TEXT_FAME, 0.72f, TOVAK_MENU_FORMAT_CENTRE } };
}

// ---- Fetching ----

void Tovak_Menu_OnlineScores::AddStatus( const Mireo_Vector_2& xPosition )
{
    m_pxStatus = Tovak_Menu_System::AddText( *this, nullptr, xPosition, TOVAK_MENU_TEXT_SIZE_BUTTON, TOVAK_MENU_FORMAT_CENTRE );
}

// Puts the page into its waiting look but fetches nothing: the derived page does that after this
// call, which would otherwise reset the state to idle.
void Tovak_Menu_OnlineScores::OnEnter( bool bBack )
{
    m_eState = STATE_IDLE;
    m_pxList->Clear();
    ShowList( false );
    Mireo_GameSpy::Initialise();
    // ExitItems() shuts the downloads down, so each entry has to start them again.
    Mireo_GameSpy_HTTP::Initialise(); // the line above does it only once
    Tovak_Menu::OnEnter( bBack );
}

void Tovak_Menu_OnlineScores::ShowList( bool bShow )
{
    m_pxList->m_bHidden = !bShow;
    m_pxStatus->m_bHidden = bShow;
    m_pxStatus->SetText( Mireo_LocalisedText::GetText( RANKS_TEXT_WAIT ) );
}

// Keeps the question in m_xPage, so that Update() can repeat it. The text of the status line isn't
// set here; it is the one from ShowList().
void Tovak_Menu_OnlineScores::Fetch( const std::string& xPage )
{
    m_xPage = xPage;
    m_eState = STATE_FETCHING;
    m_pxList->m_bHidden = true;
    m_pxStatus->m_bHidden = false;
    if ( !Mireo_GameSpy_HTTP::StartDownload( Mireo_GameSpy_HTTP::GetScoreAddress() + xPage ) )
        Fail();
}

void Tovak_Menu_OnlineScores::Update()
{
    Mireo_GameSpy_HTTP::Update();
    Tovak_Menu::Update();
    // Without the first test, a download already dealt with could be taken again.
    if ( !IsWaiting() || !Mireo_GameSpy_HTTP::IsDownloadComplete() )
        return;
    // A repeat passes m_xPage to Fetch(), which assigns it to itself; std::string allows that.
    if ( Mireo_GameSpy_HTTP::HasErrorOccurred() )
        return IsWorthAnotherTry( Mireo_GameSpy_HTTP::GetResult() ) ? Fetch( m_xPage ) : Fail();

    // Copied with its size, as the buffer is given back before the page is read.
    const std::string xPage( Mireo_GameSpy_HTTP::GetData(), Mireo_GameSpy_HTTP::GetDataSize() );
    Mireo_GameSpy_HTTP::FreeData();
    // Must precede TakePage(), which may call Fail() or Fetch() and so set a state that has to
    // last.
    m_eState = STATE_IDLE;
    TakePage( xPage );
}

void Tovak_Menu_OnlineScores::ExitItems( bool bBack )
{
    m_eState = STATE_IDLE;
    Mireo_GameSpy_HTTP::Shutdown();
    Tovak_Menu::ExitItems( bBack );
}

// The new state ends the waiting, so Update() doesn't come here again for the same download.
void Tovak_Menu_OnlineScores::Fail()
{
    m_eState = STATE_FAILED;
    m_pxList->Clear(); // it is hidden, and nothing may act on it
    TellOfFailure();
}

void Tovak_Menu_OnlineScores::TellOfFailure()
{
    Tovak_Menu_System::StartDialogById( RANKS_TEXT_SORRY, TEXT_NOT_FETCHED, RANKS_DIALOG_FAILED, TOVAK_MENU_DIALOG_OK );
}

void Tovak_Menu_OnlineScores::HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer )
{
    if ( iDialog == RANKS_DIALOG_FAILED )
        Leave();
    else
        Tovak_Menu::HandleDialogReturn( iDialog, eAnswer );
}

// ---- A ranking ----

void Tovak_Menu_PagedScores::AddTable( const Mireo_Vector_2& xPosition, float fHeadingsY )
{
    m_pxList = m_pxMenu->Add<Tovak_Menu_ListBox>( xPosition, SCORES_LIST_SIZE, Tovak_Menu_ScoreRow::TEXT_SIZE );
    m_pxList->m_bAlwaysShowSelection = true; // the buttons act on it
    for ( const auto& [iText, fX, iFormat] : s_axScoreHeadings )
        Tovak_Menu_System::AddText( *this, Mireo_LocalisedText::GetText( iText ), { fX, fHeadingsY }, TOVAK_MENU_TEXT_SIZE_BUTTON,
                                    iFormat );
}

void Tovak_Menu_PagedScores::OnEnter( bool bBack )
{
    m_iOwnRank = Tovak_OnlineScore::NO_RANK;
    m_iTargetRank = 0;
    Tovak_Menu_OnlineScores::OnEnter( bBack );
}

void Tovak_Menu_PagedScores::FetchTop()
{
    // Selects the first row when the page arrives; the question itself names no profile.
    m_iTargetRank = 1;
    Fetch( MakeQuestion( "pid", Mireo_GameSpy_GP::NO_PROFILE, ROWS_PER_PAGE ) );
}

void Tovak_Menu_PagedScores::FetchProfile( int iTargetRank, int iRows )
{
    m_iTargetRank = iTargetRank;
    Fetch( MakeQuestion( "pid", Mireo_GameSpy_GP::GetCurrentProfileID(), iRows ) );
}

void Tovak_Menu_PagedScores::FetchScore( int iScore, int iTargetRank )
{
    m_iTargetRank = iTargetRank;
    Fetch( MakeQuestion( "score", iScore, ROWS_PER_PAGE ) );
}

// Moves within the page as usual, and fetches at its edges. With ranks 41 to 60 shown, up on 41
// asks for the rows around that row's score with 40 as the target, and down on 60 does so with 61.
void Tovak_Menu_PagedScores::HandleInput( uint32_t uAction )
{
    const bool bUp = uAction == MIREO_MENU_INPUT_UP || uAction == MIREO_MENU_INPUT_SCROLL_UP;
    const bool bDown = uAction == MIREO_MENU_INPUT_DOWN || uAction == MIREO_MENU_INPUT_SCROLL_DOWN;
    const Tovak_OnlineScore* const pxScore = GetSelectedScore();
    if ( !bUp && !bDown )
        return Tovak_Menu_OnlineScores::HandleInput( uAction );
    // Up and down are swallowed while a page is on its way or no row is selected.
    if ( IsWaiting() || !pxScore )
        return;

    // Rank 1 has nothing above it, so the base handles that step. Down has no such limit: past the
    // end of the ranking, the target is clamped to the last row that arrives.
    if ( bUp && pxScore->m_iRank == GetLowestRank() && pxScore->m_iRank > 1 && pxScore->m_iTotal > 0 )
        FetchScore( pxScore->m_iTotal, pxScore->m_iRank - 1 );
    else if ( bDown && pxScore->m_iRank == GetHighestRank() )
        FetchScore( pxScore->m_iTotal, pxScore->m_iRank + 1 );
    else
        Tovak_Menu_OnlineScores::HandleInput( uAction );
}

// Takes the ranks of a page to be consecutive. With 41 to 60 shown, 75 becomes 60 and thus index
// 19, and 0 becomes 41 and index 0.
void Tovak_Menu_PagedScores::SelectRank( int iRank )
{
    if ( m_pxList->GetNumberOfItems() == 0 )
        return;
    m_pxList->SetSelectedIndex( std::clamp( iRank, GetLowestRank(), GetHighestRank() ) - GetLowestRank() );
    m_pxList->CentreSelection();
}

int Tovak_Menu_PagedScores::GetLowestRank() const
{
    const Tovak_OnlineScore* const pxFirst = GetScore( 0 );
    return pxFirst ? pxFirst->m_iRank : 1;
}

// Counted from the first row, not read from the last. An empty list gives 1, the same as
// GetLowestRank().
int Tovak_Menu_PagedScores::GetHighestRank() const
{
    return GetLowestRank() + std::max( m_pxList->GetNumberOfItems() - 1, 0 );
}

const Tovak_OnlineScore* Tovak_Menu_PagedScores::GetScore( int iRow ) const
{
    // The cast holds as long as the list has no other kind of row.
    const auto* const pxRow = static_cast<const Tovak_Menu_ScoreRow*>( m_pxList->GetItem( iRow ) );
    return pxRow ? &pxRow->GetScore() : nullptr;
}

const Tovak_OnlineScore* Tovak_Menu_PagedScores::GetSelectedScore() const
{
    return GetScore( m_pxList->GetSelectedIndex() );
}
