/*
 * Lists the events that earn points of fame, with a total below. Build makes one empty row for
 * each event, and the rows are then filled from one of two sources. Normally OnEnter reads the
 * chosen player's points; but if FillFromRecord was called before the visit, its figures stay,
 * because it clears m_bRefresh. Leaving the page sets the flag again, so a record lasts for one
 * visit.
 */
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_Mission_PointsOfFame.h"

#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Value.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListBox.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListRows.h"
#include "Game/Tovak_Game_Options.h"
#include "Menus/Mireo_Menu.h"
#include "Multiplayer/Tovak_OnlineScore.h"

namespace
{
enum Fame_PageText
{
    FAME_TEXT_EVENT = 1,
    FAME_TEXT_COUNT,
    FAME_TEXT_POINTS,
    FAME_TEXT_TOTAL
};

constexpr Mireo_Vector_2 FAME_LIST_POSITION = { 0.075f, 0.235f }, FAME_LIST_SIZE = { 0.85f, 0.53f };
constexpr Mireo_Vector_2 FAME_FRAME_POSITION = { 0.05f, 0.15f }, FAME_FRAME_SIZE = { 0.9f, 0.7f };
// The outer two bound the text and the inner two are the rules between the columns. The middle
// heading is centred between those, at 0.075 + ( 0.51 + 0.68 ) / 2 = 0.67.
constexpr float FAME_STOPS[] = { 0.0085f, 0.51f, 0.68f, 0.8415f }; // from the list's left edge
constexpr float FAME_HEADINGS_Y = 0.2f, FAME_TOTAL_Y = 0.795f, FAME_INSET = 0.01f, FAME_RULE_WIDTH = 0.0015f;
}

void Tovak_Menu_Mission_PointsOfFame::Build()
{
    constexpr float SIZE = TOVAK_MENU_TEXT_SIZE_COMPACT;
    constexpr float LEFT = FAME_LIST_POSITION.x + FAME_STOPS[0] + FAME_INSET,
                    RIGHT = FAME_LIST_POSITION.x + FAME_STOPS[3] - FAME_INSET;
    constexpr float MIDDLE = FAME_LIST_POSITION.x + ( FAME_STOPS[1] + FAME_STOPS[2] ) / 2;
    Tovak_Menu_System::AddTitle( *this );
    for ( Mireo_Menu_Item_Text* const pxHeading :
          { AddLabel( FAME_TEXT_EVENT, { LEFT, FAME_HEADINGS_Y }, SIZE, TOVAK_MENU_FORMAT_LEFT ),
            AddLabel( FAME_TEXT_COUNT, { MIDDLE, FAME_HEADINGS_Y }, SIZE, TOVAK_MENU_FORMAT_CENTRE ),
            AddLabel( FAME_TEXT_POINTS, { RIGHT, FAME_HEADINGS_Y }, SIZE, TOVAK_MENU_FORMAT_RIGHT ) } )
        pxHeading->SetColours( TOVAK_MENU_COLOUR_HEADING, TOVAK_MENU_COLOUR_HEADING, TOVAK_MENU_COLOUR_HEADING );

    m_pxList = m_pxMenu->Add<Tovak_Menu_ListBox>( FAME_LIST_POSITION, FAME_LIST_SIZE );
    // Makes all rows fit the list's height with a tenth of a line to spare.
    m_pxList->SetLineSpacing( FAME_LIST_SIZE.y / ( float( TOVAK_NUMBER_OF_FAME_EVENTS ) + 0.1f ) );
    m_pxList->SetColours( TOVAK_MENU_COLOUR_WHITE, TOVAK_MENU_COLOUR_WHITE, TOVAK_MENU_COLOUR_WHITE, TOVAK_MENU_COLOUR_WHITE );
    // The rows are only for reading; the focus goes to the button that AddButtonToSummary adds.
    m_pxList->m_bSelectable = false;
    // The rows are made once and only overwritten later, so GetRow can count on one for each
    // event.
    for ( int iRow = 0; iRow < TOVAK_NUMBER_OF_FAME_EVENTS; ++iRow )
        m_pxList->AddRow<Tovak_Menu_ListRow_Award>();
    for ( const float fStop : { FAME_STOPS[1], FAME_STOPS[2] } )
        Tovak_Menu_System::AddStrip( *this, FAME_LIST_POSITION + Mireo_Vector_2{ fStop, 0.0f },
                                     { FAME_RULE_WIDTH, FAME_LIST_SIZE.y }, TOVAK_MENU_COLOUR_NORMAL );

    AddLabel( FAME_TEXT_TOTAL, { LEFT, FAME_TOTAL_Y }, SIZE, TOVAK_MENU_FORMAT_LEFT );
    m_pxTotal = m_pxMenu->Add<Tovak_Menu_Item_Value>( Mireo_Vector_2{ RIGHT, FAME_TOTAL_Y }, SIZE, TOVAK_MENU_FORMAT_RIGHT );
    AddButtonToSummary();
    m_pxMenu->Add<Tovak_Menu_Item_Frame>( FAME_FRAME_POSITION, FAME_FRAME_SIZE );
}

void Tovak_Menu_Mission_PointsOfFame::OnEnter( bool bBack )
{
    // Null has two meanings here: a record is to be shown, or the player has no points. In both
    // cases the rows and the total keep what they hold.
    const Tovak_PointsOfFame* const pxFame =
        m_bRefresh ? FindPointsOfFame( Tovak_Menu_System::GetOptionsForMenu().m_iChosenPlayer ) : nullptr;
    if ( pxFame )
    {
        // The row number is a place on the screen and must be turned into an event first;
        // FillFromRecord does the same, so both sources give the same order.
        for ( int iRow = 0; iRow < TOVAK_NUMBER_OF_FAME_EVENTS; ++iRow )
            GetRow( iRow ).Set( *pxFame, Tovak_PointsOfFame::GetEventInDisplayOrder( iRow ) );
        m_pxTotal->Print( u"%d", pxFame->GetTotal() );
    }
    Tovak_Menu::OnEnter( bBack );
}

void Tovak_Menu_Mission_PointsOfFame::ExitItems( bool bBack )
{
    // Done on leaving and not in OnEnter, so that a FillFromRecord between two visits still counts
    // for the second.
    m_bRefresh = true;
    Tovak_Menu::ExitItems( bBack );
}

void Tovak_Menu_Mission_PointsOfFame::FillFromRecord( const Tovak_OnlineScore& xScore )
{
    // A difficulty beyond the last known one is not looked up and counts for 0 points.
    const int iDifficultyPoints =
        xScore.m_iDifficulty <= TOVAK_DIFFICULTY_CUSTOM ? Tovak_PointsOfFame::GetDifficultyPoints( xScore.m_iDifficulty ) : 0;
    for ( int iRow = 0; iRow < TOVAK_NUMBER_OF_FAME_EVENTS; ++iRow )
    {
        const Tovak_Fame_Event eEvent = Tovak_PointsOfFame::GetEventInDisplayOrder( iRow );
        // The points are stored by event, not by row, hence eEvent as the index.
        GetRow( iRow ).Set( eEvent, std::to_string( xScore.m_aiEventPoints[eEvent] ).c_str(), iDifficultyPoints );
    }
    m_pxTotal->Print( u"%d", xScore.m_iTotal );
    // Holds until ExitItems, so the record must be filled in after the last visit has ended and
    // before the next begins.
    m_bRefresh = false;
}

// The cast is right only while Build adds no other kind of row. iRow must be below
// TOVAK_NUMBER_OF_FAME_EVENTS, and Build must have run.
Tovak_Menu_ListRow_Award& Tovak_Menu_Mission_PointsOfFame::GetRow( int iRow ) const
{
    return *static_cast<Tovak_Menu_ListRow_Award*>( m_pxList->GetItem( iRow ) );
}
