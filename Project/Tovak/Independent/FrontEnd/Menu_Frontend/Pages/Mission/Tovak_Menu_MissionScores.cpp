/*
 * Shows one mission's scores as a ranked table that is fetched from the service a page at a time.
 * After a mission it also sends the score just earned, and Update polls for the answer while the
 * table loads. The first page fetched on a visit holds the player's own row and is not shown:
 * TakeOwnScore uses it to choose which page to ask for next. Later pages pass through AddNewScore,
 * which may put the new score among the rows, and then fill the list. Buttons for the table stay
 * unavailable until there is one.
 */
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_MissionScores.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_Timers.h"
#include "Core/Tovak_Core.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListBox.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ScoreRows.h"
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_Mission_PointsOfFame.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Mission_System.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Multiplayer/Mireo_GameSpy_GP.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Network/Mireo_Network_StatLogging.h"
#include "Scoring/Tovak_Score_System.h"

#include <algorithm>

namespace
{
// Carried by the buttons' data operations and handed back to HandleDataElement.
enum MissionScores_Element
{
    MISSION_SCORES_EVENTS,
    MISSION_SCORES_TOP,
    MISSION_SCORES_OWN
};

constexpr int SCORES_TEXT_SENT = 1230, SCORES_TEXT_NOT_SENT = 1231, SCORES_TEXT_AFTERWARDS = 1232;
constexpr int SCORES_TEXT_DETAILS = 1495, SCORES_TEXT_SHOW = 1655, SCORES_TEXT_TOP_AFTER_MISSION = 1657, SCORES_TEXT_OWN = 1658,
              SCORES_TEXT_TOP = 1659;

// clang-format off
constexpr Tovak_Menu_Button s_axAfterMissionButtons[] =
{   // from left to right; all but the first and the last are about the table
    TOVAK_MENU_BACK_BUTTON,
    { PLACE_POSITION, BUTTON_POSITION_CENTRE_LEFT,  Tovak_Menu_Caption::Localised( SCORES_TEXT_DETAILS ),           Tovak_Menu_Operation::Data( MISSION_SCORES_EVENTS ), AS_ACTION_2 },
    { PLACE_POSITION, BUTTON_POSITION_CENTRE_RIGHT, Tovak_Menu_Caption::Localised( SCORES_TEXT_TOP_AFTER_MISSION ), Tovak_Menu_Operation::Data( MISSION_SCORES_TOP ),    AS_ACTION_3 },
    { PLACE_STANDARD, STANDARD_BUTTON_NEXT,         CAPTION_OF_ITS_TYPE,                                     TOVAK_MENU_OP_NEXT,                                  AS_FORWARD | AS_ACTION_1 },
};
constexpr Tovak_Menu_Button s_axFrontEndButtons[] =
{   // likewise, but for the first
    TOVAK_MENU_BACK_BUTTON,
    { PLACE_POSITION, BUTTON_POSITION_CENTRE_LEFT,  Tovak_Menu_Caption::Localised( SCORES_TEXT_TOP ),               Tovak_Menu_Operation::Data( MISSION_SCORES_TOP ),    AS_ACTION_2 },
    { PLACE_POSITION, BUTTON_POSITION_CENTRE_RIGHT, Tovak_Menu_Caption::Localised( SCORES_TEXT_OWN ),               Tovak_Menu_Operation::Data( MISSION_SCORES_OWN ),    AS_ACTION_3 },
    { PLACE_POSITION, BUTTON_POSITION_RIGHT,        Tovak_Menu_Caption::Localised( SCORES_TEXT_SHOW ),              Tovak_Menu_Operation::Data( MISSION_SCORES_EVENTS ), AS_FORWARD | AS_ACTION_1 },
};

// The order must follow the event numbers, for MissionScores_Send indexes this table and the
// points with the same number. The assertion below notices a missing name, but not two that have
// changed places.
constexpr const char* s_aszReportedEvents[] = // by Tovak_Fame_Event; the service knows them so
{
    "twoforone", "threeforone", "fourforone", "silentkill", "covertkill", "2covertkill", "3coverkill",
    "headshot", "moving", "healthlost", "accuracy", "longestshot", "pinpull",
};
// clang-format on
static_assert( std::size( s_aszReportedEvents ) == TOVAK_NUMBER_OF_FAME_EVENTS );

constexpr float REPORT_SECONDS = 1.0f;
constexpr int REPORT_ROW = 9, STATUS_ROW = 5;
constexpr Mireo_Vector_2 MISSION_SCORES_LIST_POSITION = { 0.15f, 0.25f };
// Works out at 0.085, 0.125. With the size below, the frame reaches 0.935 across and 0.675 down,
// so it surrounds both the list and the headings above it.
constexpr Mireo_Vector_2 MISSION_SCORES_FRAME_POSITION = MISSION_SCORES_LIST_POSITION - Mireo_Vector_2{ 0.065f, 0.125f };
constexpr Mireo_Vector_2 MISSION_SCORES_FRAME_SIZE = { 0.85f, 0.55f };
constexpr float MISSION_SCORES_HEADINGS_Y = 0.2f;

// Build and ReportScore must get the same answer from this: m_pxReport is made only after a
// mission, and ReportScore writes to it without a test.
bool MissionScores_IsAfterMission()
{
    return Tovak_Menu_System::GetOpenSet() == TOVAK_MENU_SET_POST_MISSION;
}

// Gathers the score of client 0 from what the score system holds for clients. Without points of
// fame there is nothing to report and the result is empty. The nickname is left as constructed if
// there is no profile information, and the rank isn't set here at all.
std::optional<Tovak_OnlineScore> MissionScores_ReadNewScore()
{
    const uint32_t uPlayer = Tovak_Game_Client::GetClients().GetClientGuid( 0 );
    const Tovak_PointsOfFame* const pxFame = Tovak_Score_System::GetClientPointsOfFame( uPlayer );
    if ( !MIREO_VERIFY( pxFame, "POF object null" ) )
        return std::nullopt;

    Tovak_OnlineScore xScore;
    for ( int iEvent = 0; iEvent < TOVAK_NUMBER_OF_FAME_EVENTS; ++iEvent )
        xScore.m_aiEventPoints[iEvent] = pxFame->GetTotalForEvent( iEvent );
    xScore.m_iDifficulty = Tovak_Game_Mode::GetGameOptions().GetDifficultyLevel();
    xScore.m_iTotal = pxFame->GetTotal();
    xScore.m_iProfile = Mireo_GameSpy_GP::GetCurrentProfileID();
    if ( const Mireo_GameSpy_GP::ProfileInfo* const pxInfo = Mireo_GameSpy_GP::GetProfileInfo() )
        xScore.m_xNickname = pxInfo->m_xUniqueNickname;
    return xScore;
}

// Writes the score as a game with a single player, number 0. The values have to lie between
// NewGame and EndGame. Nothing is waited for here: AwaitReport picks up the answer in a later
// frame.
void MissionScores_Send( int iMission, const Tovak_OnlineScore& xScore )
{
    constexpr uint32_t PLAYER = 0;
    Mireo_Network_StatLogging::Start();
    Mireo_Network_StatLogging::NewGame();
    Mireo_Network_StatLogging::SetInt( "mission", iMission );
    for ( int iEvent = 0; iEvent < TOVAK_NUMBER_OF_FAME_EVENTS; ++iEvent )
        Mireo_Network_StatLogging::SetPlayerInt( s_aszReportedEvents[iEvent], xScore.m_aiEventPoints[iEvent], PLAYER );
    Mireo_Network_StatLogging::SetPlayerInt( "difficulty", xScore.m_iDifficulty, PLAYER );
    Mireo_Network_StatLogging::SetPlayerInt( "total", xScore.m_iTotal, PLAYER );
    Mireo_Network_StatLogging::EndGame();
}
}

void Tovak_Menu_MissionScores::Build()
{
    const bool bAfterMission = MissionScores_IsAfterMission();
    Tovak_Menu_System::AddTitle( *this );
    if ( bAfterMission )
        m_pxReport = Tovak_Menu_System::AddText( *this, u"...", { TOVAK_MENU_COLUMN_CENTRE, Tovak_Menu_GetRowY( REPORT_ROW ) },
                                                 TOVAK_MENU_TEXT_SIZE_BUTTON, TOVAK_MENU_FORMAT_CENTRE );
    AddStatus( { TOVAK_MENU_COLUMN_CENTRE, Tovak_Menu_GetRowY( STATUS_ROW ) } );
    Tovak_Menu_System::AddOnlineLogo( *this );
    AddTable( MISSION_SCORES_LIST_POSITION, MISSION_SCORES_HEADINGS_Y );

    // The span takes its fixed length from the first table, so the two tables must have equally
    // many entries, now four, or this won't compile.
    const std::vector<Mireo_Menu_Item_Button*> apxButtons =
        AddButtons( bAfterMission ? std::span( s_axAfterMissionButtons ) : s_axFrontEndButtons );
    // Drops Back, and after a mission Next as well, since those must work without a table. That
    // leaves entries 1 and 2 after a mission, and 1 to 3 in the front end. Entry 2 is the player's
    // own score there, so reordering s_axFrontEndButtons means changing the index below.
    m_apxTableButtons.assign( apxButtons.begin() + 1, apxButtons.end() - ( bAfterMission ? 1 : 0 ) );
    m_pxOwnButton = bAfterMission ? nullptr : apxButtons[2];
    LinkLeftAndRight( apxButtons, RING );
    m_pxList->m_bActivatedByClicks = true;
    m_pxList->SetLinks( nullptr, nullptr, apxButtons.front(), apxButtons.back() ); // the pointer may have left the focus there
    // Either way this is the button that carries MISSION_SCORES_EVENTS, though it stands in a
    // different place in each table.
    AddList( *m_pxList, bAfterMission ? apxButtons[1] : apxButtons.back() );
    SetFocusedGadget( apxButtons.back() );
    m_pxMenu->Add<Tovak_Menu_Item_Frame>( MISSION_SCORES_FRAME_POSITION, MISSION_SCORES_FRAME_SIZE );

    if ( !bAfterMission )
    {
        m_eBackMenu = TOVAK_MENU_ONLINE_MISSION_SCORES;
        m_eNextMenu = TOVAK_MENU_NONE;
    }
}

// ---- A visit ----

void Tovak_Menu_MissionScores::OnEnter( bool bBack )
{
    Tovak_Menu_PagedScores::OnEnter( bBack );
    // No page has arrived yet, so there is nothing for these buttons to act on. TakePage makes
    // them available again.
    ShowButtons( false );
    m_xNewScore.reset();
    // Has to come before the fetch: it sets the mission number that MakeQuestion puts into the
    // request, and the new score that TakeOwnScore compares with the answer.
    if ( MissionScores_IsAfterMission() )
        ReportScore();
    MIREO_ASSERT( Mireo_GameSpy_GP::IsLoggedIn(), "Invalid profile id" );
    // Marks the next page to arrive as the player's own row. Left true from an earlier visit, it
    // would make TakePage show that single row as the table.
    m_bOwnScoreKnown = false;
    FetchProfile( 0, 1 );
}

void Tovak_Menu_MissionScores::OnLeave( bool /*bBack*/ )
{
    // Only a report still on its way is broken off. AwaitReport clears the flag once it has an
    // answer, and the exchange keeps a second call from shutting down again.
    if ( std::exchange( m_bReporting, false ) )
        Mireo_Network_StatLogging::Shutdown();
}

void Tovak_Menu_MissionScores::ReportScore()
{
    m_iThisMissionNumber = Tovak_Mission_System::GetOperationNumber( Tovak_Core::s_eLastMission );
    m_xNewScore = MissionScores_ReadNewScore();
    // A score on its way counts as sent until the answer says otherwise, so a failed fetch in the
    // meantime is told in the usual way. Without a score both flags are false and the text says so
    // at once.
    m_bSent = m_bReporting = m_xNewScore.has_value();
    if ( m_bReporting )
        MissionScores_Send( m_iThisMissionNumber, *m_xNewScore );
    else
        m_pxReport->SetText( Mireo_LocalisedText::GetText( SCORES_TEXT_NOT_SENT ) );
}

void Tovak_Menu_MissionScores::AwaitReport()
{
    // Empty both when nothing is awaited and when the answer isn't there yet; only a real answer
    // gets past the test below.
    const std::optional<bool> bTaken = m_bReporting ? Mireo_Network_StatLogging::TakeAnswer() : std::nullopt;
    if ( !bTaken )
        return;
    m_bReporting = false;
    m_bSent = *bTaken;
    m_pxReport->SetText( Mireo_LocalisedText::GetText( m_bSent ? SCORES_TEXT_SENT : SCORES_TEXT_NOT_SENT ) );
    // Only the good news is replaced after a while. With zero the countdown in Update never
    // starts, and the text that the score wasn't sent stays.
    m_fReportSecondsLeft = m_bSent ? REPORT_SECONDS : 0.0f;
}

void Tovak_Menu_MissionScores::Update()
{
    Tovak_Menu_PagedScores::Update();
    AwaitReport();
    // The first test stops a finished countdown from firing again. With 0.01 seconds left and a
    // frame of 0.016 the rest becomes -0.006 and the text changes; in the next frame the test
    // fails before anything is subtracted.
    if ( m_fReportSecondsLeft > 0.0f && ( m_fReportSecondsLeft -= Mireo_Timers::GetFrameTime() ) <= 0.0f )
        m_pxReport->SetText( Mireo_LocalisedText::GetText( SCORES_TEXT_AFTERWARDS ) );
}

// That his score wasn't sent is what matters to the player, and a dialog would hide it.
void Tovak_Menu_MissionScores::TellOfFailure()
{
    // The report text is null in the front end, so there the base class tells of the failure, as
    // it does while the report is on its way or after it was taken.
    if ( m_pxReport && !m_bSent )
        m_pxStatus->SetText( Mireo_LocalisedText::GetText( TEXT_NOT_FETCHED ) );
    else
        Tovak_Menu_PagedScores::TellOfFailure();
}

void Tovak_Menu_MissionScores::Leave()
{
    // After a mission the player must still get on to what follows, so leaving the table means
    // going forward; in the front end it means going back.
    RunStandardCallback( MissionScores_IsAfterMission() ? TOVAK_MENU_CALLBACK_FORWARD : TOVAK_MENU_CALLBACK_BACK );
}

// ---- Pages ----

std::string Tovak_Menu_MissionScores::MakeQuestion( const char* szAbout, int iValue, int iRows ) const
{
    // The inner brackets make a string of '=' and the number first; szAbout + '=' alone would only
    // move a pointer. With "about", 5, 10 rows and mission 3 the result is
    // mission.asp?about=5&rows=10&mission=3.
    return "mission.asp?" + ( szAbout + ( '=' + std::to_string( iValue ) ) ) + "&rows=" + std::to_string( iRows ) +
           "&mission=" + std::to_string( m_iThisMissionNumber );
}

void Tovak_Menu_MissionScores::TakePage( const std::string& xPage )
{
    // A page that can't be read is a failure, but an empty one is not: it goes on as a table
    // without rows.
    Page axScores = Tovak_OnlineScore::ReadMissionPage( xPage );
    if ( !axScores )
        return Fail();
    // The exchange lets just the first page of a visit through to TakeOwnScore, and marks the
    // pages after it as ones to show.
    if ( !std::exchange( m_bOwnScoreKnown, true ) )
        return TakeOwnScore( *axScores );

    AddNewScore( *axScores );
    m_pxList->Clear();
    // Only the first row's rank is kept and the rest are counted on from it, because AddNewScore
    // may have moved rows. A page that starts at 21 and has ten rows shows 21 to 30, even where
    // totals are equal.
    int iRank = axScores->empty() ? 1 : axScores->front().m_iRank;
    for ( Tovak_OnlineScore& xScore : *axScores )
    {
        xScore.m_iRank = iRank++;
        m_pxList->AddRow<Tovak_Menu_ScoreRow>( xScore );
        // This also finds a row that AddNewScore put in, since the new score carries the current
        // profile. The rank must be known before SelectRank and ShowButtons below use it.
        if ( xScore.m_iProfile == Mireo_GameSpy_GP::GetCurrentProfileID() )
            m_iOwnRank = xScore.m_iRank;
    }
    SelectRank( m_iTargetRank != 0 ? m_iTargetRank : m_iOwnRank );
    ShowList( true );
    ShowButtons( true );
}

// The first page to be shown is the one around it, or around the new score if that is better.
void Tovak_Menu_MissionScores::TakeOwnScore( const std::vector<Tovak_OnlineScore>& axScores )
{
    // With an old total of 400 and a new one of 550 the page around 550 is fetched. With 600 and
    // 550 it is the page around 600, and the old rank is kept. With neither an old nor a new score
    // it is the top of the table.
    const auto xOwn = std::ranges::find( axScores, Mireo_GameSpy_GP::GetCurrentProfileID(), &Tovak_OnlineScore::m_iProfile );
    const bool bOwn = xOwn != axScores.end();
    if ( m_xNewScore && ( !bOwn || xOwn->m_iTotal < m_xNewScore->m_iTotal ) )
        return FetchScore( m_xNewScore->m_iTotal, 0 );
    if ( !bOwn )
        return FetchTop();
    m_iOwnRank = xOwn->m_iRank;
    FetchScore( xOwn->m_iTotal, 0 );
}

// One that the service hasn't taken: in place of the player's old row, or as a row that only he sees.
void Tovak_Menu_MissionScores::AddNewScore( std::vector<Tovak_OnlineScore>& axScores ) const
{
    if ( !m_xNewScore )
        return;
    const int iFirstRank = axScores.empty() ? 1 : axScores.front().m_iRank;
    const int iLastRank = iFirstRank + int( axScores.size() ) - 1;
    const auto xOwn = std::ranges::find( axScores, m_xNewScore->m_iProfile, &Tovak_OnlineScore::m_iProfile );
    if ( xOwn != axScores.end() )
    {
        // The service's row is as good or better, perhaps because it has taken the new score
        // already, so the page stays as it is.
        if ( xOwn->m_iTotal >= m_xNewScore->m_iTotal )
            return;
        axScores.erase( xOwn );
    }
    else if ( m_iOwnRank != Tovak_OnlineScore::NO_RANK && ( m_iOwnRank <= iFirstRank || m_iOwnRank >= iLastRank ) )
    {
        // The player's place is known and isn't inside this page, so the row must not appear here
        // as well. On a page of ranks 11 to 20 it is put in only for ranks 12 to 19. An empty page
        // has a last rank of 0, so a known rank from 1 up ends here too.
        return;
    }
    // Relies on totals that fall down the page. Equal totals stay ahead: a new 700 among 900, 700
    // and 500 goes in before the 500. If no total is lower, it goes to the end.
    const auto xPlace = std::ranges::find_if(
        axScores, [this]( const Tovak_OnlineScore& xScore ) { return xScore.m_iTotal < m_xNewScore->m_iTotal; } );
    axScores.insert( xPlace, *m_xNewScore );
    // The first row may be the new score, which has no rank yet, or one that moved up when the old
    // row was erased.
    axScores.front().m_iRank = iFirstRank; // the others are numbered from it
}

// ---- Input ----

void Tovak_Menu_MissionScores::HandleDataElement( int iData )
{
    // The table may be about to be replaced by the page being fetched, so input is dropped until
    // it is there.
    if ( IsWaiting() )
        return;
    switch ( iData )
    {
    case MISSION_SCORES_EVENTS: ShowEvents(); break;
    // A fetch is needed only if rank 1 isn't among the rows already loaded; the next case treats
    // the player's own rank likewise.
    case MISSION_SCORES_TOP: GetLowestRank() > 1 ? FetchTop() : SelectRank( 1 ); break;
    case MISSION_SCORES_OWN:
        if ( m_iOwnRank >= GetLowestRank() && m_iOwnRank <= GetHighestRank() )
            SelectRank( m_iOwnRank );
        else
            FetchProfile( m_iOwnRank );
        break;
    default: MIREO_FAIL( "Unhandled data passed to UseData" );
    }
}

void Tovak_Menu_MissionScores::ShowButtons( bool bShow )
{
    // After a mission m_pxOwnButton is null, so the exception for a player without a rank touches
    // none of the buttons.
    for ( Mireo_Menu_Item_Button* const pxButton : m_apxTableButtons )
        pxButton->SetAvailable( bShow && ( pxButton != m_pxOwnButton || m_iOwnRank != Tovak_OnlineScore::NO_RANK ) );
}

void Tovak_Menu_MissionScores::ShowEvents()
{
    const Tovak_OnlineScore* const pxScore = GetSelectedScore();
    if ( !pxScore || m_pxList->m_bHidden )
        return;
    // The record must be in place before the layer is pushed, because that page's OnEnter would
    // otherwise read the figures of the chosen player. The cast relies on this menu number
    // belonging to that class.
    static_cast<Tovak_Menu_Mission_PointsOfFame*>( Tovak_Menu_System::GetMenu( TOVAK_MENU_POSTMISSION_POINTS_OF_FAME ) )
        ->FillFromRecord( *pxScore );
    Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_PUSH_LAYER, TOVAK_MENU_POSTMISSION_POINTS_OF_FAME } );
}
