/*
 * Builds the summary page in one of two layouts, chosen by m_bInGame, and keeps its values up to
 * date. Build makes five rows of label and value, then the buttons and the frame; the values stay
 * empty until Fill writes them, on each entry and each time the next-player button changes
 * m_iPlayer. That index ties the page together: name and fame are looked up by it, and OnSuspend
 * stores it in the menu options for the pages opened from here. OnAccept doesn't use it, and books
 * only for player 0.
 */
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_Mission_Summary.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Tovak_Core.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Button.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_ButtonBar.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Value.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Mission_State.h"
#include "Game/Tovak_Mission_System.h"
#include "Menus/Mireo_Menu.h"
#include "Scoring/Tovak_PointsOfFame.h"

namespace
{
constexpr int SUMMARY_NEXT_PLAYER = 0;

enum Summary_PageText
{
    SUMMARY_TEXT_PLAYER = 1,
    SUMMARY_TEXT_FAME,
    SUMMARY_TEXT_STATE,
    SUMMARY_TEXT_MISSION,
    SUMMARY_TEXT_STATISTICS_BUTTON,
    SUMMARY_TEXT_FAME_BUTTON,
    SUMMARY_TEXT_DIFFICULTY
};

constexpr int TEXT_COMPLETED = 46, TEXT_FAILED = 47, TEXT_IN_PROGRESS = 48, TEXT_FIRST_DIFFICULTY = 81;
constexpr int TEXT_STATISTICS = 1496, TEXT_POINTS_OF_FAME = 1497, TEXT_NEXT_PLAYER = 1660;

// Both columns stand 0.075 further out than the common ones, labels to the left and values to the
// right.
constexpr float SUMMARY_LABELS_X = TOVAK_MENU_COLUMN_LABELS - 0.075f, SUMMARY_VALUES_X = TOVAK_MENU_COLUMN_VALUES + 0.075f;
constexpr float SUMMARY_POST_MISSION_RAISE = 0.0125f; // a row
constexpr int SUMMARY_BUTTON_ROW = 7;
constexpr Mireo_Vector_2 SUMMARY_FRAME_POSITION = { 0.075f, 0.136f };
// After a mission the frame is 0.05 lower in height, which is what the raise takes from the last
// of the five rows: 4 * 0.0125.
constexpr Mireo_Vector_2 SUMMARY_FRAME_SIZE = { 0.85f, 0.45f }, SUMMARY_POST_MISSION_FRAME_SIZE = { 0.85f, 0.4f };

// Shared by both layouts. Its data operation comes back to HandleDataElement, so the value must be
// the one that is tested there.
constexpr Tovak_Menu_Button Summary_NextPlayerButton( int iRow )
{
    return { PLACE_ROW, iRow, Tovak_Menu_Caption::Localised( TEXT_NEXT_PLAYER ),
             Tovak_Menu_Operation::Data( SUMMARY_NEXT_PLAYER ) };
}

// During a game the mission state is asked directly, and completed wins if failed should hold as
// well. Afterwards only the stored flag is read, so the answer is never "in progress".
int Summary_GetStateText( bool bInGame )
{
    if ( !bInGame )
        return Tovak_Core::s_bLastMissionCompleted ? TEXT_COMPLETED : TEXT_FAILED;
    return Tovak_Mission_State::IsMissionCompleted() ? TEXT_COMPLETED
           : Tovak_Mission_State::IsMissionFailed()  ? TEXT_FAILED
                                                     : TEXT_IN_PROGRESS;
}
}

// Fill uses the value items without testing them, so this must have run before the first OnEnter.
void Tovak_Menu_Mission_Summary::Build()
{
    Tovak_Menu_System::AddTitle( *this );
    m_pxMission = AddFigure( 0, SUMMARY_TEXT_MISSION );
    m_pxPlayerName = AddFigure( 1, SUMMARY_TEXT_PLAYER );
    m_pxState = AddFigure( 2, SUMMARY_TEXT_STATE );
    m_pxFame = AddFigure( 3, SUMMARY_TEXT_FAME );
    m_pxDifficulty = AddFigure( 4, SUMMARY_TEXT_DIFFICULTY );
    m_bInGame ? AddInGameButtons() : AddPostMissionButtons();
    m_pxMenu->Add<Tovak_Menu_Item_Frame>( SUMMARY_FRAME_POSITION,
                                          m_bInGame ? SUMMARY_FRAME_SIZE : SUMMARY_POST_MISSION_FRAME_SIZE );

    // Opened from the intermap's set, the page goes back to the intermap and not to the menu set
    // for it otherwise.
    if ( Tovak_Menu_System::GetOpenSet() == TOVAK_MENU_SET_INTERMAP )
        m_eBackMenu = TOVAK_MENU_INTERMAP;
}

Tovak_Menu_Item_Value* Tovak_Menu_Mission_Summary::AddFigure( int iRow, int iLabel )
{
    // The raise grows with the row: row 0 keeps its place, row 2 moves up by 0.025 and row 4 by
    // 0.05. The rows of the page are counted one higher than those of the figures.
    const float fY = Tovak_Menu_GetRowY( iRow + 1 ) - ( m_bInGame ? 0.0f : SUMMARY_POST_MISSION_RAISE * float( iRow ) );
    AddLabel( iLabel, { SUMMARY_LABELS_X, fY }, TOVAK_MENU_TEXT_SIZE_BUTTON, TOVAK_MENU_FORMAT_LEFT );
    return m_pxMenu->Add<Tovak_Menu_Item_Value>( Mireo_Vector_2{ SUMMARY_VALUES_X, fY }, TOVAK_MENU_TEXT_SIZE_BUTTON,
                                                 TOVAK_MENU_FORMAT_RIGHT );
}

void Tovak_Menu_Mission_Summary::AddInGameButtons()
{
    Mireo_Menu_Item* const pxBack = AddButton( TOVAK_MENU_BACK_BUTTON );
    Mireo_Menu_Item* const pxFame = AddButton( { PLACE_POSITION,
                                                 BUTTON_POSITION_CENTRE,
                                                 SUMMARY_TEXT_FAME_BUTTON,
                                                 { TOVAK_MENU_OP_PUSH_LAYER, TOVAK_MENU_INGAME_POINTS_OF_FAME } } );
    Mireo_Menu_Item* const pxStatistics = AddButton( { PLACE_POSITION,
                                                       BUTTON_POSITION_RIGHT,
                                                       SUMMARY_TEXT_STATISTICS_BUTTON,
                                                       { TOVAK_MENU_OP_PUSH_LAYER, TOVAK_MENU_INGAME_STATISTICS } } );
    LinkLeftAndRight( { pxBack, pxFame, pxStatistics }, RING );
    // With a single player there is nobody to change to, so the button and its links are left out.
    // It stands in row 8 and is reached from Back with up and down.
    if ( GetNumberOfPlayers() > 1 )
        LinkUpAndDown( { pxBack, AddButton( Summary_NextPlayerButton( SUMMARY_BUTTON_ROW + 1 ) ) }, RING );
    SetFocusedGadget( pxBack );
}

// Three of one width, with equal gaps.
void Tovak_Menu_Mission_Summary::AddPostMissionButtons()
{
    constexpr float PADDING = 0.015f;
    // Both ways end at the pass menu, which saves the profile: OnEnter makes it the next menu of
    // the online scores.
    constexpr Tovak_Menu_Operation GO_ON = Tovak_Menu_Operation::Conditional(
        TOVAK_MENU_CONDITION_ONLINE_SCORE, TOVAK_MENU_MISSION_ONLINE_SCORES, TOVAK_MENU_POST_MISSION_PASS );
    // clang-format off
    constexpr Tovak_Menu_Button axBUTTONS[] =
    {
        { PLACE_ROW, SUMMARY_BUTTON_ROW, Tovak_Menu_Caption::Localised( TEXT_STATISTICS ),     { TOVAK_MENU_OP_PUSH_LAYER, TOVAK_MENU_POSTMISSION_STATISTICS } },
        { PLACE_ROW, SUMMARY_BUTTON_ROW, Tovak_Menu_Caption::Localised( TEXT_POINTS_OF_FAME ), { TOVAK_MENU_OP_PUSH_LAYER, TOVAK_MENU_POSTMISSION_POINTS_OF_FAME } },
        { PLACE_ROW, SUMMARY_BUTTON_ROW, STANDARD_BUTTON_OK,                                   GO_ON, AS_FORWARD },
    };
    // clang-format on
    const std::vector<Mireo_Menu_Item_Button*> apxButtons = AddButtons( axBUTTONS );
    Mireo_Menu_Item_Button* const pxNextPlayer =
        GetNumberOfPlayers() > 1 ? AddButton( Summary_NextPlayerButton( SUMMARY_BUTTON_ROW + 1 ) ) : nullptr;

    // The widest button sets the width for all three, and the next-player button counts too,
    // though it isn't moved. With a widest button of 0.25 the width is 0.265, the gap ( 1 - 0.795
    // ) / 4 = 0.05125, and the centres come to 0.18375, 0.5 and 0.81625.
    float fWidth = pxNextPlayer ? pxNextPlayer->GetWidth() + PADDING : 0.0f;
    for ( const Mireo_Menu_Item_Button* pxButton : apxButtons )
        fWidth = std::max( fWidth, pxButton->GetWidth() + PADDING );
    const float fGap = ( 1.0f - 3 * fWidth ) / 4;
    // std::exchange hands out the present centre and moves fX on to the next one in the same step.
    for ( float fX = fGap + fWidth / 2; Mireo_Menu_Item_Button * pxButton : apxButtons )
        pxButton->m_xPosition.x = std::exchange( fX, fX + fGap + fWidth );

    LinkLeftAndRight( apxButtons, RING );
    // This and the focus rely on the order of the table: index 1 is the fame button in the middle,
    // and the last is OK, which goes on.
    if ( pxNextPlayer )
        LinkUpAndDown( { apxButtons[1], pxNextPlayer }, RING );
    SetFocusedGadget( apxButtons.back() );
}

// The online scores get their neighbours here, on every entry, as Back must lead to this page and
// the way on to the pass menu. FindMenu may give null, and then there is nothing to link.
void Tovak_Menu_Mission_Summary::OnEnter( bool bBack )
{
    if ( Tovak_Menu* const pxOnlineScores = Tovak_Menu_System::FindMenu( TOVAK_MENU_MISSION_ONLINE_SCORES ) )
    {
        pxOnlineScores->m_eBackMenu = m_eMenuId;
        pxOnlineScores->m_eNextMenu = TOVAK_MENU_POST_MISSION_PASS;
    }
    Fill();
    Tovak_Menu::OnEnter( bBack );
}

void Tovak_Menu_Mission_Summary::Fill()
{
    ShowPlayerName();
    if ( const Tovak_PointsOfFame* const pxFame = FindPointsOfFame( m_iPlayer ) )
        m_pxFame->Print( u"%d", pxFame->GetTotal() );
    m_pxState->SetText( Mireo_LocalisedText::GetText( Summary_GetStateText( m_bInGame ) ) );
    m_pxMission->SetText( Tovak_Mission_System::GetMissionNameText( m_bInGame ? Tovak_Mission_System::GetCurrentMission()
                                                                              : Tovak_Core::s_eLastMission ) );
    // The difficulty names are consecutive texts, so level 2 shows text 83. Their order must match
    // that of the levels.
    m_pxDifficulty->SetText(
        Mireo_LocalisedText::GetText( TEXT_FIRST_DIFFICULTY + Tovak_Game_Mode::GetGameOptions().GetDifficultyLevel() ) );
}

// One that is too wide for the right half begins in the middle.
void Tovak_Menu_Mission_Summary::ShowPlayerName()
{
    const Tovak_ProfileData* const pxProfile = Tovak_Game_Mode::GetPlayerProfile( m_iPlayer );
    if ( !pxProfile )
        return;

    m_pxPlayerName->Print( u"%s", pxProfile->m_wszName );
    // Measured after Print, as the width has to be that of the new name. Format and position are
    // both set each time, because the player shown before may have had a name of the other kind.
    const bool bFits = m_pxPlayerName->GetWidth() <= SUMMARY_VALUES_X - TOVAK_MENU_COLUMN_CENTRE;
    m_pxPlayerName->SetTextFormat( bFits ? TOVAK_MENU_FORMAT_RIGHT : TOVAK_MENU_FORMAT_LEFT );
    m_pxPlayerName->m_xPosition.x = bFits ? SUMMARY_VALUES_X : TOVAK_MENU_COLUMN_CENTRE;
}

void Tovak_Menu_Mission_Summary::OnAccept()
{
    const int eMission = Tovak_Core::s_eLastMission;
    Tovak_ProfileData* const pxProfile = Tovak_Game_Mode::GetPlayerProfile( 0 );
    // Booking needs a completed single-player mission with a valid number and a profile to write
    // to. The in-game summary never books, since its mission isn't over.
    if ( m_bInGame || !Tovak_Core::s_bLastMissionCompleted || !pxProfile || !Tovak_Mission_System::IsMission( eMission ) ||
         Tovak_Game_Mode::GetGameModeType() != TOVAK_GAME_MODE_SINGLE_PLAYER )
        return;

    const Tovak_PointsOfFame* const pxFame = FindPointsOfFame( 0 );
    // Without points of fame the mission is booked with a total of 0.
    pxProfile->BookCompletedMission( eMission, pxFame ? pxFame->GetTotal() : 0 );
}

// The statistics show the player whom the summary shows, so the choice has to be stored before
// another page covers this one.
void Tovak_Menu_Mission_Summary::OnSuspend()
{
    Tovak_Menu_System::GetOptionsForMenu().m_iChosenPlayer = m_iPlayer;
}

void Tovak_Menu_Mission_Summary::HandleDataElement( int iData )
{
    if ( !MIREO_VERIFY( iData == SUMMARY_NEXT_PLAYER, "Unhandled data item" ) )
        return;
    // Wraps round after the last: with two players the index goes 0, 1, 0. Fill then rewrites all
    // figures, not just those of the player.
    m_iPlayer = m_iPlayer + 1 < GetNumberOfPlayers() ? m_iPlayer + 1 : 0;
    Fill();
}

// After the mission there is nowhere to go back to: who leaves the page goes on.
Tovak_Menu_BackKey Tovak_Menu_Mission_Summary::GetBackKeyKind() const
{
    return m_bInGame ? Tovak_Menu::GetBackKeyKind() : TOVAK_MENU_BACK_KEY_FORWARD;
}
