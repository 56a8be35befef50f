/*
 * Fills the list with a header and one row per event, showing the count and total that the score
 * system holds for player 0. Refresh throws the rows away and makes them anew, so newer figures
 * show only after another call. The player's team decides both the order of the rows and which are
 * coloured. The shade of a row comes from the number of rows before it, so the header has to be
 * added first.
 */
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_StatsTable.h"

#include "Core/Mireo_LocalisedText.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Game/Tovak_Game_Core.h"
#include "Scoring/Tovak_MP_Stats.h"
#include "Scoring/Tovak_Score_System.h"

#include <numeric>

namespace
{
constexpr int TEXT_DEED = 558, TEXT_COUNT = 559, TEXT_POINTS = 560;
// There are as many cells in a row as widths here, and the widths add up to 1, the whole row.
constexpr float s_afStatsWidths[] = { 0.5f, 0.25f, 0.25f };
constexpr float STATS_ROOM = 0.9f, STATS_INSET = 0.02f;
constexpr uint32_t STATS_ASSASSINS_COLOUR = 0xFFFF8080;

using Stats_Events = std::array<int, TOVAK_NUMBER_OF_MP_EVENTS>;

// -1 for a deed of the guards alone, 1 for one of the assassins alone, 0 for both.
int Stats_GetSide( int eEvent )
{
    return int( Tovak_MP_Stats::IsAssassinEvent( eEvent ) ) - int( Tovak_MP_Stats::IsBodyguardEvent( eEvent ) );
}

Stats_Events Stats_GetOrder( Tovak_Team eTeam )
{
    const int iWay = eTeam == TOVAK_TEAM_RUSSIAN ? -1 : 1;
    Stats_Events aeEvents;
    std::iota( aeEvents.begin(), aeEvents.end(), 0 );
    // The stable sort leaves three groups, each in the order of the event numbers. For the Russian
    // team the sign is turned: the assassins' own deeds (-1), the shared ones (0), then the
    // guards' (1).
    std::ranges::stable_sort( aeEvents, {}, [=]( int eEvent ) { return iWay * Stats_GetSide( eEvent ); } );
    return aeEvents;
}

bool Stats_IsHighlighted( int eEvent, Tovak_Team eTeam )
{
    // For the Russian team shared deeds are coloured too; for others only those of the assassins
    // alone, so a deed of side 0 stays white.
    return eTeam == TOVAK_TEAM_RUSSIAN ? Tovak_MP_Stats::IsAssassinEvent( eEvent ) : Stats_GetSide( eEvent ) > 0;
}

Tovak_Menu_TableRow& Stats_AddRow( Tovak_Menu_StatsTable& xTable )
{
    const int iRow = xTable.GetNumberOfItems();
    Tovak_Menu_TableRow& xRow = xTable.AddTableRow<Tovak_Menu_TableRow>();
    for ( size_t uCell = 0; uCell < std::size( s_afStatsWidths ); ++uCell )
    {
        // Rows alternate, and the middle cell is twice as bright: 96, 192, 96 in row 1 and 48, 96,
        // 48 in row 2.
        const uint32_t uGrey = ( iRow % 2 ? 96 : 48 ) * ( uCell % 2 ? 2 : 1 );
        xRow.m_axCells.push_back(
            { .m_fWidth = s_afStatsWidths[uCell],
              .m_uBackground = iRow == 0 ? xRow.GetGrey( 8, 0x80 ) : Tovak_Menu_TableRow::GetGrey( uGrey, 0x40 ),
              .m_iFormat = uCell == 0 ? TOVAK_MENU_FORMAT_LEFT : TOVAK_MENU_FORMAT_CENTRE,
              .m_fRoom = STATS_ROOM,
              .m_fInset = uCell == 0 ? STATS_INSET : 0.0f } );
    }
    return xRow;
}
}

Tovak_Menu_StatsTable::Tovak_Menu_StatsTable( const Mireo_ScreenRectangle& xBox )
    : Tovak_Menu_Table( xBox, TOVAK_NUMBER_OF_MP_EVENTS + 1 )
{
}

void Tovak_Menu_StatsTable::Refresh()
{
    // Cleared before the checks, so that without a player, a body or statistics the table is empty
    // and shows no old figures.
    Clear();
    const Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::GetPlayer( 0 );
    const Tovak_ClientEntity_Player* const pxBody = pxPlayer ? pxPlayer->GetClientEntity() : nullptr;
    const Tovak_MP_Stats* const pxStats = pxBody ? Tovak_Score_System::GetClientMPStats( pxPlayer->GetGuid() ) : nullptr;
    if ( !pxStats )
        return;

    Tovak_Menu_TableRow& xHeader = Stats_AddRow( *this );
    for ( size_t uCell = 0; const int iText : { TEXT_DEED, TEXT_COUNT, TEXT_POINTS } )
        xHeader.m_axCells[uCell++].m_xText.Set( Mireo_LocalisedText::GetText( iText ) );
    for ( const int eEvent : Stats_GetOrder( pxBody->GetTeam() ) )
    {
        Tovak_Menu_TableRow& xRow = Stats_AddRow( *this );
        xRow.m_axCells[0].m_xText.Set( Tovak_MP_Stats::GetEventName( eEvent ) );
        xRow.m_axCells[1].m_xText.Print( u"%d", pxStats->GetEventCount( Tovak_MP_Event( eEvent ) ) );
        xRow.m_axCells[2].m_xText.Print( u"%d", pxStats->GetEventTotal( Tovak_MP_Event( eEvent ) ) );
        for ( Tovak_Menu_TableRow::Cell& xCell : xRow.m_axCells )
            xCell.m_uColour = Stats_IsHighlighted( eEvent, pxBody->GetTeam() ) ? STATS_ASSASSINS_COLOUR : TOVAK_MENU_COLOUR_WHITE;
    }
}
