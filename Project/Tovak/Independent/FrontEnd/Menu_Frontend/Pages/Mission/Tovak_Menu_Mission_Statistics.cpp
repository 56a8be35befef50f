/*
 * Shows a player's counters in a list, with the favourite weapon below it. Build makes a labelled
 * row for each entry of s_aeShownCounters, and Fill later walks the same table to set the values,
 * so that table decides both what is shown and in which order. Fill runs on entry, and during a
 * game in each update as well.
 */
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_Mission_Statistics.h"

#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListBox.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListRows.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"
#include "Game/Tovak_Game_Options.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Text.h"
#include "Scoring/Tovak_Stats.h"
#include "Weapons/Tovak_Inventory.h"

namespace
{
// The page's texts from 1 on are their labels.
constexpr Tovak_Stats::Counter s_aeShownCounters[] = { Tovak_Stats::SHOTS,     Tovak_Stats::HITS,      Tovak_Stats::KILLS,
                                                       Tovak_Stats::TIMES_HIT, Tovak_Stats::HEAD_HITS, Tovak_Stats::TORSO_HITS,
                                                       Tovak_Stats::ARM_HITS,  Tovak_Stats::LEG_HITS,  Tovak_Stats::DOGTAGS };
// The nine counters use texts 1 to 9, so the table can grow by one before its labels run into
// these: an eleventh counter would be labelled with the heading of the names.
constexpr int STATISTICS_TEXT_NAMES = 11, STATISTICS_TEXT_COUNTS = 12, STATISTICS_TEXT_FAVOURITE = 13;

// Given by its edges, unlike the frame below: 0.7 wide and 0.455 high.
constexpr Mireo_ScreenRectangle STATISTICS_LIST = { 0.15f, 0.245f, 0.85f, 0.7f };
constexpr Mireo_Vector_2 STATISTICS_FRAME_POSITION = { 0.05f, 0.15f }, STATISTICS_FRAME_SIZE = { 0.9f, 0.7f };
constexpr float STATISTICS_HEADINGS_Y = 0.205f, STATISTICS_HEADING_INSET = 0.01f;
constexpr float STATISTICS_FAVOURITE_Y = Tovak_Menu_GetRowY( 9 ), STATISTICS_FAVOURITE_OUTSET = 0.1f;
}

void Tovak_Menu_Mission_Statistics::Build()
{
    constexpr float SIZE = TOVAK_MENU_TEXT_SIZE_COMPACT;
    Tovak_Menu_System::AddTitle( *this );
    for ( Mireo_Menu_Item_Text* const pxHeading :
          { AddLabel( STATISTICS_TEXT_NAMES, { STATISTICS_LIST.m_fLeft + STATISTICS_HEADING_INSET, STATISTICS_HEADINGS_Y }, SIZE,
                      TOVAK_MENU_FORMAT_LEFT ),
            AddLabel( STATISTICS_TEXT_COUNTS, { STATISTICS_LIST.m_fRight - STATISTICS_HEADING_INSET, STATISTICS_HEADINGS_Y },
                      SIZE, TOVAK_MENU_FORMAT_RIGHT ) } )
        pxHeading->SetColours( TOVAK_MENU_COLOUR_HEADING, TOVAK_MENU_COLOUR_HEADING, TOVAK_MENU_COLOUR_HEADING );

    m_pxList = m_pxMenu->Add<Tovak_Menu_ListBox>( Mireo_Vector_2{ STATISTICS_LIST.m_fLeft, STATISTICS_LIST.m_fTop },
                                                  Mireo_Vector_2{ STATISTICS_LIST.GetWidth(), STATISTICS_LIST.GetHeight() } );
    // Nine rows and half a line to spare: 0.455 / 9.5 is about 0.048 for each.
    m_pxList->SetLineSpacing( STATISTICS_LIST.GetHeight() / ( std::size( s_aeShownCounters ) + 0.5f ) );
    m_pxList->SetColours( TOVAK_MENU_COLOUR_WHITE, TOVAK_MENU_COLOUR_WHITE, TOVAK_MENU_COLOUR_WHITE, TOVAK_MENU_COLOUR_WHITE );
    m_pxList->m_bSelectable = false;
    // The label's number is the row's plus one, so the first row, for SHOTS, takes text 1. A
    // counter moved within the table needs its text moved too.
    for ( int iRow = 0; iRow < std::ssize( s_aeShownCounters ); ++iRow )
        m_pxList->AddRow<Tovak_Menu_ListRow_Time>()->SetName( Tovak_Menu_Text_System::GetMenuText( m_eMenuId, iRow + 1 ) );

    // The label is shifted left and the value right by the same 0.1, which leaves more room
    // between them for a weapon's name.
    AddLabel( STATISTICS_TEXT_FAVOURITE, { TOVAK_MENU_COLUMN_LABELS - STATISTICS_FAVOURITE_OUTSET, STATISTICS_FAVOURITE_Y }, SIZE,
              TOVAK_MENU_FORMAT_LEFT );
    // Has no text until Fill finds statistics to take it from.
    m_pxFavouriteWeapon = Tovak_Menu_System::AddText(
        *this, nullptr, { TOVAK_MENU_COLUMN_VALUES + STATISTICS_FAVOURITE_OUTSET, STATISTICS_FAVOURITE_Y }, SIZE,
        TOVAK_MENU_FORMAT_RIGHT );
    AddButtonToSummary();
    m_pxMenu->Add<Tovak_Menu_Item_Frame>( STATISTICS_FRAME_POSITION, STATISTICS_FRAME_SIZE );
}

void Tovak_Menu_Mission_Statistics::OnEnter( bool bBack )
{
    // Filled anew on each visit, as another player may have been chosen, and before the base class
    // enters the page.
    Fill();
    Tovak_Menu::OnEnter( bBack );
}

// A network game goes on behind it.
void Tovak_Menu_Mission_Statistics::Update()
{
    // After the mission the figures no longer change, so the filling on entry is enough.
    if ( m_bInGame )
        Fill();
    Tovak_Menu::Update();
}

void Tovak_Menu_Mission_Statistics::Fill()
{
    const Tovak_Stats* const pxStats = FindStats( Tovak_Menu_System::GetOptionsForMenu().m_iChosenPlayer );
    // Without statistics the rows and the weapon stay as they were last filled, or empty if they
    // never were.
    if ( !pxStats )
        return;

    // Row and counter advance together, which matches only because Build added the rows from the
    // same table. The cast likewise depends on the row type chosen there.
    for ( int iRow = 0; const Tovak_Stats::Counter eCounter : s_aeShownCounters )
        static_cast<Tovak_Menu_ListRow_Time*>( m_pxList->GetItem( iRow++ ) )->SetTime( pxStats->Get( eCounter ), false );
    // The favourite is the item with the most kills, not the one used most.
    m_pxFavouriteWeapon->SetText( Tovak_Inventory::GetItemName( pxStats->GetItemWithMostKills() ) );
}
