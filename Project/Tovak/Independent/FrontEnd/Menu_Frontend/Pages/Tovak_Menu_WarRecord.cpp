/*
 * Builds a table with one row per run of linked missions, each with the sum of their best fame.
 * Build lays out headings, list, rules and frame once. RefreshItems empties the list and feeds the
 * chosen profile's missions, in order, to a WarRecord_Tally, which carries a running sum from call
 * to call and adds the row when a run ends.
 */
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_WarRecord.h"

#include "Core/Mireo_Assert.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListBox.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListRows.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Game/Tovak_Mission_System.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"

#include <algorithm>

namespace
{
constexpr int PAGE_TEXT_MISSION = 1;
constexpr int PAGE_TEXT_FAME = 2;
constexpr int UNSCORED_MISSION = 1;

constexpr Mireo_Vector_2 RECORD_POSITION = { 0.15f, 0.24f }, RECORD_SIZE = { 0.7f, 0.4f };
constexpr Mireo_Vector_2 RECORD_FRAME_POSITION = { 0.1f, 0.13f }, RECORD_FRAME_SIZE = { 0.8f, 0.55f };
constexpr float RECORD_TEXT_SIZE = 1.0f;
constexpr float RECORD_HEADINGS_Y = 0.19f;
// 0.017 inside the list's left edge at 0.15, as the figures end 0.017 inside its right edge at
// 0.15 + 0.7 = 0.85.
constexpr float RECORD_NAMES_LEFT = 0.167f;
constexpr float RECORD_DIVIDER_X = 0.619f;
constexpr float RECORD_FIGURES_RIGHT = 0.833f;
constexpr float RECORD_RULE_WIDTH = 0.003f;

// Takes the missions in the order of their operations, and makes a row wherever one doesn't run on into the next.
class WarRecord_Tally
{
public:
    WarRecord_Tally( Tovak_Menu_ListBox& xList, const Tovak_ProfileData& xProfile ) : m_xList( xList ), m_xProfile( xProfile ) {}

    void AddMission( int eMission )
    {
        const uint32_t uFlags = Tovak_Mission_System::GetMissionFlags( eMission );
        const int iOperation = Tovak_Mission_System::GetOperationNumber( eMission );
        // The exchange stores the new number and gives back the previous one. The initial -1 lets
        // the first mission count as the start of an operation.
        const bool bSameOperation = std::exchange( m_iOperation, iOperation ) == iOperation;
        if ( uFlags & TOVAK_MISSION_SELECTABLE )
        {
            MIREO_ASSERT( !bSameOperation, "First mission in operation has same whole number as previous mission" );
            m_iSum = 0;
        }
        else
        {
            MIREO_ASSERT( bSameOperation, "Mission has wrong whole number" );
        }

        // Kept within 32 bits after each addition, so that the cast to int below loses nothing.
        m_iSum = std::clamp<int64_t>( m_iSum + m_xProfile.m_aiBestFame[eMission], INT32_MIN, INT32_MAX );
        // A mission that runs on into the next leaves its points in the sum. With 300 points in
        // such a mission and 200 in the one that ends the run, a single row shows 500 under the
        // latter's name, and the sum is back at 0 for the next.
        if ( !( uFlags & TOVAK_MISSION_FOLLOW_ON ) )
            m_xList.AddRow<Tovak_Menu_ListRow_Pair>()->SetMission( eMission, int( std::exchange( m_iSum, 0 ) ) );
    }

private:
    Tovak_Menu_ListBox& m_xList;
    const Tovak_ProfileData& m_xProfile;
    int m_iOperation = -1;
    int64_t m_iSum = 0;
};
}

void Tovak_Menu_WarRecord::Build()
{
    Tovak_Menu_System::AddTitle( *this );
    Tovak_Menu_System::AddText( *this, Tovak_Menu_Text_System::GetMenuText( m_eMenuId, PAGE_TEXT_MISSION ),
                                { RECORD_NAMES_LEFT, RECORD_HEADINGS_Y }, RECORD_TEXT_SIZE, TOVAK_MENU_FORMAT_TOP_LEFT );
    Tovak_Menu_System::AddText( *this, Tovak_Menu_Text_System::GetMenuText( m_eMenuId, PAGE_TEXT_FAME ),
                                { RECORD_FIGURES_RIGHT, RECORD_HEADINGS_Y }, RECORD_TEXT_SIZE, TOVAK_MENU_FORMAT_TOP_RIGHT );

    m_pxRecordList = m_pxMenu->Add<Tovak_Menu_ListBox>( RECORD_POSITION, RECORD_SIZE, RECORD_TEXT_SIZE );
    m_pxRecordList->SetColours( TOVAK_MENU_COLOUR_WHITE, TOVAK_MENU_COLOUR_WHITE, TOVAK_MENU_COLOUR_WHITE,
                                TOVAK_MENU_COLOUR_WHITE );
    m_pxRecordList->m_bSelectable = false;
    Tovak_Menu_System::AddListScrollBar( *this, *m_pxRecordList );

    // The rule lies just above the list, at 0.24 - 0.003 = 0.237, and the divider starts at the
    // same height to meet it.
    const float fRuleY = RECORD_POSITION.y - RECORD_RULE_WIDTH;
    Tovak_Menu_System::AddStrip( *this, { RECORD_POSITION.x, fRuleY }, { RECORD_SIZE.x, RECORD_RULE_WIDTH },
                                 TOVAK_MENU_COLOUR_NORMAL );
    Tovak_Menu_System::AddStrip( *this, { RECORD_DIVIDER_X, fRuleY }, { RECORD_RULE_WIDTH, RECORD_SIZE.y - RECORD_RULE_WIDTH },
                                 TOVAK_MENU_COLOUR_NORMAL );

    SetFocusedGadget( AddButton( TOVAK_MENU_BACK_BUTTON ) );
    // Made last, since what is created first lies in front: the frame must not cover the list, the
    // texts or the button.
    m_pxMenu->Add<Tovak_Menu_Item_Frame>( RECORD_FRAME_POSITION, RECORD_FRAME_SIZE );
}

void Tovak_Menu_WarRecord::RefreshItems()
{
    const int iProfile = Tovak_Menu_System::GetOptionsForMenu().m_aiProfileIndex[0];
    const Tovak_ProfileData* const pxProfile = Tovak_Game_Profile_Manager::GetProfile( iProfile );
    // Emptied before the profile is checked, so that without a profile no rows of an earlier visit
    // stay behind.
    m_pxRecordList->Clear();
    if ( !pxProfile )
        return;

    WarRecord_Tally xTally( *m_pxRecordList, *pxProfile );
    // The tally relies on the order of the calls, as a run's missions must follow one another. The
    // secret mission is left out here and added after the loop, so its row comes last.
    for ( int eMission = 0; eMission < TOVAK_NUMBER_OF_MISSIONS; ++eMission )
    {
        if ( eMission != UNSCORED_MISSION && eMission != Tovak_Mission_System::SECRET_MISSION &&
             Tovak_Mission_System::IsMissionAvailableInMode( eMission, TOVAK_GAME_MODE_SINGLE_PLAYER ) )
            xTally.AddMission( eMission );
    }
    if ( Tovak_Mission_System::IsMissionAvailableInMode( Tovak_Mission_System::SECRET_MISSION, TOVAK_GAME_MODE_SINGLE_PLAYER ) )
        xTally.AddMission( Tovak_Mission_System::SECRET_MISSION );
}
