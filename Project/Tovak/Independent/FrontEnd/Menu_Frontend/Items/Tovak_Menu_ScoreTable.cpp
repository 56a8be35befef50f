/*
 * Shows the scores of all players or of one team as a table. Refresh picks the players, sorts them
 * and builds the rows anew: a header, the players, empty rows up to a fixed number, and for a team
 * its total. A row holds its player's GUID and looks up his values again before drawing, so
 * numbers stay current while the order and the choice of players wait for the next Refresh. Rows
 * also hold a span of the columns, so the array behind it must outlive them.
 */
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ScoreTable.h"

#include "Core/Mireo_LocalisedText.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Tiles.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Menus/Mireo_Menu.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Scoring/Tovak_Score_System.h"
#include "Scoring/Tovak_Team_Score.h"

namespace
{
using ScoreTable = Tovak_Menu_ScoreTable;

// The array of these is indexed by the column's enum value, so its entries must stand in the
// enum's order. The assertion below it checks their number, not their order.
struct Score_Column
{
    ScoreTable::Column m_eColumn;
    int m_iHeaderText;
    float m_fWidth; // against the others
};

// clang-format off
constexpr Score_Column s_axScoreColumns[] =
{
    { ScoreTable::NAME,         531, 0.55f  },
    { ScoreTable::POINTS,       534, 0.225f },
    { ScoreTable::KILLS,        536, 0.15f  },
    { ScoreTable::DEATHS,       533, 0.15f  },
    { ScoreTable::ROLE_TURNS,   279, 0.15f  },
    { ScoreTable::LIVES,        280, 0.15f  },
    { ScoreTable::TOTAL_POINTS, 534, 0.225f },
    { ScoreTable::TOTAL_KILLS,  536, 0.15f  },
    { ScoreTable::TOTAL_DEATHS, 533, 0.15f  },
};
// clang-format on
static_assert( std::size( s_axScoreColumns ) == ScoreTable::NUMBER_OF_COLUMNS );

constexpr int TEXT_TEAM_TOTAL = 537, TEXT_FIRST_TEAM = 613, TEXT_SECOND_TEAM = 614;
constexpr uint32_t SCORE_FIRST_TEAM_BACKGROUND = 0x40008000, SCORE_SECOND_TEAM_BACKGROUND = 0x40800000;
constexpr uint32_t SCORE_OUTLINE = 0xFF3F3F3F;

constexpr int SCORE_PING_BARS = 5, SCORE_PING_A_BAR = 60; // ms
// Anything from 300 ms up darkens all five bars, so this shows as the worst line.
constexpr int SCORE_UNKNOWN_PING = 10000;
// Five colours suffice for nought to four dark bars; with five dark ones no bar is left that needs
// a colour.
constexpr uint32_t SCORE_PING_COLOURS[] = { 0xFFFFFFA0, 0xFFFFFF40, 0xFFFF8040, 0xFFFF4040, 0xFFFF2020 }; // by dark bars
constexpr float SCORE_NAME_INSET = 0.01f, SCORE_PING_SHARE = 0.15f;                                       // beside the name
constexpr int SCORE_LETTERS = 11, SCORE_LETTERS_IN_TEAMS = 7;
constexpr float SCORE_PING_HEIGHT = 0.7f, SCORE_PING_STEP = 1.1f, SCORE_PING_INSET = 10.0f / 1024.0f;

// Serves for the header and for empty rows as well as for players. The unregistered GUID marks a
// row without a player, which gets neither live values nor ping bars.
class Score_Row : public Tovak_Menu_TableRow
{
public:
    Score_Row( std::span<const ScoreTable::Column> aeColumns, int iRow, uint32_t uPlayer )
        : m_aeColumns( aeColumns ), m_uPlayer( uPlayer )
    {
        const Tovak_PlayerEntity* const pxLocal = Tovak_Game_Core::GetPlayer( 0 );
        const bool bLocal = pxLocal && pxLocal->GetGuid() == uPlayer;
        // Widths are made shares of the row: name, points, kills and deaths add up to 1.075, so
        // the name gets 0.55 / 1.075, about 0.51.
        float fWidths = 0.0f;
        for ( const ScoreTable::Column eColumn : aeColumns )
            fWidths += s_axScoreColumns[eColumn].m_fWidth;
        for ( size_t uCell = 0; uCell < aeColumns.size(); ++uCell )
        {
            // Rows and cells alternate in brightness, and the local player's row is four times as
            // bright: in row 2 the cells take 24 and 48 in turn, in his 96 and 192. Row 0, the
            // header, has one shade throughout.
            const uint32_t uGrey = ( iRow % 2 ? 48 : 24 ) * ( uCell % 2 ? 2 : 1 ) * ( bLocal ? 4 : 1 );
            m_axCells.push_back( { .m_fWidth = s_axScoreColumns[aeColumns[uCell]].m_fWidth / fWidths,
                                   .m_uBackground = iRow == 0 ? GetGrey( 8, 0x80 ) : GetGrey( uGrey, 0x40 ) } );
        }
        // The first column is treated as the name whatever was asked for, so it should be NAME,
        // and there must be at least one column.
        m_axCells[0].m_iFormat = TOVAK_MENU_FORMAT_LEFT;
        m_axCells[0].m_fInset = SCORE_NAME_INSET;
        if ( uPlayer == MIREO_GUID_UNREGISTERED )
            return;
        // Room for the ping bars and the limit on letters concern players' names; headings and the
        // total's caption return before this.
        m_axCells[0].m_fKept = SCORE_PING_SHARE;
        m_axCells[0].m_iMostLetters = Tovak_Game_Mode::IsTeamDeathmatch() ? SCORE_LETTERS_IN_TEAMS : SCORE_LETTERS;
    }

private:
    // A player who has left has an empty row until the table is refreshed.
    void BeforeDrawing() override
    {
        // The header's texts are set once, when it is added, and would be wiped by the loop below.
        if ( m_uPlayer == MIREO_GUID_UNREGISTERED )
            return;
        const Tovak_Client_Record* const pxClient = Tovak_Game_Client::GetClients().FindClientInfo( m_uPlayer, true );
        const Tovak_ClientEntity_Player* const pxBody = Tovak_ClientEntity_Player::FindByGuid( m_uPlayer );
        for ( size_t uCell = 0; uCell < m_axCells.size(); ++uCell )
        {
            // Cleared first, because WriteValue may leave without writing, and an old value would
            // then stay on show.
            m_axCells[uCell].m_xText.Set( nullptr );
            if ( pxClient )
                WriteValue( m_axCells[uCell].m_xText, m_aeColumns[uCell], *pxClient );
            if ( pxBody )
                m_axCells[uCell].m_uColour = Tovak_Game_Mode::GetScoreRowColour(
                    pxBody->GetTeam(), pxBody->GetHealth() <= 0.0f || pxBody->IsHidden() ); // also who only watches
        }
    }

    void WriteValue( Tovak_Menu_Cell& xText, ScoreTable::Column eColumn, const Tovak_Client_Record& xClient ) const
    {
        // Without a count the whole row stays empty, even the name.
        const Tovak_Frag_Count* const pxRow = Tovak_Score_System::GetFragCount( m_uPlayer );
        if ( !pxRow )
            return;
        // The totals do not include the running count, so the TOTAL columns add the two: 120
        // points from before and 15 now show as 135.
        const Tovak_Match_Totals xTotals = Tovak_Score_System::GetTotals( m_uPlayer );
        switch ( eColumn )
        {
        case ScoreTable::NAME: return xText.Set( xClient.m_wszName );
        case ScoreTable::POINTS: return xText.Print( u"%5d", pxRow->m_sScore );
        case ScoreTable::KILLS: return xText.Print( u"%3d", pxRow->m_sKills );
        case ScoreTable::DEATHS: return xText.Print( u"%3d", pxRow->m_sDeaths );
        case ScoreTable::ROLE_TURNS: return xText.Set( Tovak_Game_Mode::GetRoleTurnsText( m_uPlayer ) );
        case ScoreTable::LIVES: return xText.Set( Tovak_Game_Mode::GetLivesText( m_uPlayer ) );
        case ScoreTable::TOTAL_POINTS: return xText.Print( u"%5d", xTotals.m_iScore + pxRow->m_sScore );
        case ScoreTable::TOTAL_KILLS: return xText.Print( u"%3d", xTotals.m_iKills + pxRow->m_sKills );
        case ScoreTable::TOTAL_DEATHS: return xText.Print( u"%3d", xTotals.m_iDeaths + pxRow->m_sDeaths );
        case ScoreTable::NUMBER_OF_COLUMNS: return;
        }
    }

    // Beside the name: the fewer dark bars, the better his line.
    void DrawOver( size_t uCell, const Mireo_ScreenRectangle& xPlace ) const override
    {
        // Called for a cell at a time; the bars belong to the first.
        if ( uCell > 0 || m_uPlayer == MIREO_GUID_UNREGISTERED )
            return;
        const Tovak_Frag_Count* const pxRow = Tovak_Score_System::GetFragCount( m_uPlayer );
        const int iPing = pxRow ? Tovak_Score_System::GetShownPing( *pxRow ) : SCORE_UNKNOWN_PING;
        // Whole steps of 60 ms count: 130 ms gives two dark bars, and the other three take the
        // third colour. The clamp keeps the index from going below zero and the count within the
        // bars.
        const int iDark = std::clamp( iPing / SCORE_PING_A_BAR, 0, SCORE_PING_BARS );
        // A bar takes 0.7 of the row's height and is centred in it: in a row 0.04 high it is 0.028
        // high and about 0.005 wide.
        const float fHeight = SCORE_PING_HEIGHT * xPlace.GetHeight(), fWidth = 0.18f * fHeight;
        const float fTop = xPlace.m_fTop + 0.5f * ( xPlace.GetHeight() - fHeight );
        for ( int iBar = 0; iBar < SCORE_PING_BARS; ++iBar )
        {
            // Counted back from the right edge: the last bar begins 1.1 widths before the inset,
            // the first 5.5. The dark ones are thus at the left.
            const float fLeft = xPlace.m_fRight - SCORE_PING_INSET - float( SCORE_PING_BARS - iBar ) * SCORE_PING_STEP * fWidth;
            Tovak_Menu_Tiles::Draw( TOVAK_MENU_TILE_TEXT_CURSOR, { fLeft, fTop, fLeft + fWidth, fTop + fHeight },
                                    iBar < iDark ? TOVAK_MENU_COLOUR_BLACK : SCORE_PING_COLOURS[iDark] );
        }
        Mireo_PlatformRender::FlushScreenQuads();
    }

    const std::span<const ScoreTable::Column> m_aeColumns;
    const uint32_t m_uPlayer;
};

// Passes the unregistered GUID to its base, so it is laid out like an empty row and draws no ping
// bars.
class Score_TotalRow final : public Score_Row
{
public:
    Score_TotalRow( std::span<const ScoreTable::Column> aeColumns, int iRow, Tovak_Team eTeam )
        : Score_Row( aeColumns, iRow, MIREO_GUID_UNREGISTERED ), m_eTeam( eTeam )
    {
        m_axCells[0].m_xText.Set( Mireo_LocalisedText::GetText( TEXT_TEAM_TOTAL ) );
    }

private:
    // Replaces the base's look-up of a player. The sum goes into the second cell whatever its
    // column is, so a team's table needs at least two columns, with the points second.
    void BeforeDrawing() override
    {
        if ( const Tovak_Team_Score* const pxScore = Tovak_Score_System::GetTeamScore( m_eTeam ) )
            m_axCells[1].m_xText.Print( u"%5d", pxScore->GetFrags() );
    }

    const Tovak_Team m_eTeam;
};

// Leaves out clients who have no player entity. The neutral team stands for everyone.
std::vector<uint32_t> Score_FindPlayers( Tovak_Team eTeam )
{
    std::vector<uint32_t> auPlayers;
    for ( const Tovak_Client_Record& xClient : Tovak_Game_Client::GetClients().GetActiveClients() )
    {
        const Tovak_ClientEntity_Player* const pxBody = Tovak_ClientEntity_Player::FindByGuid( xClient.m_uGuid );
        if ( pxBody && ( eTeam == TOVAK_TEAM_NEUTRAL || pxBody->GetTeam() == eTeam ) )
            auPlayers.push_back( xClient.m_uGuid );
    }
    return auPlayers;
}
}

// The row count must match what Refresh adds: the header and the players' rows, and for a team one
// more for the total.
Tovak_Menu_ScoreTable::Tovak_Menu_ScoreTable( const Mireo_ScreenRectangle& xBox, std::span<const Column> aeColumns,
                                              Tovak_Team eTeam )
    : Tovak_Menu_Table( xBox, PLAYER_ROWS + ( eTeam == TOVAK_TEAM_NEUTRAL ? 1 : 2 ) ), m_aeColumns( aeColumns ), m_eTeam( eTeam )
{
}

void Tovak_Menu_ScoreTable::Refresh()
{
    std::vector<uint32_t> auPlayers = Score_FindPlayers( m_eTeam );
    // The order follows what the table shows: with a column of total points, earlier points count
    // too.
    const bool bTotals = std::ranges::count( m_aeColumns, TOTAL_POINTS ) > 0;
    // Highest first; being stable, the sort leaves players with equal scores in the order of the
    // client list, so they do not swap places at random.
    std::ranges::stable_sort( auPlayers, std::greater(), [=]( uint32_t uPlayer ) {
        return Tovak_Score_System::GetPlayerScore( uPlayer ) +
               ( bTotals ? Tovak_Score_System::GetTotals( uPlayer ).m_iScore : 0 );
    } );
    // Fills up with empty rows or cuts off the surplus. It must come after the sort, so that the
    // lowest scores are the ones cut and the empty rows stay at the end.
    auPlayers.resize( PLAYER_ROWS, MIREO_GUID_UNREGISTERED );

    Clear();
    AddHeader();
    // The header is item 0, so the first player gets row number 1; the number picks the shade of
    // the row.
    for ( const uint32_t uPlayer : auPlayers )
        AddTableRow<Score_Row>( m_aeColumns, GetNumberOfItems(), uPlayer );
    if ( m_eTeam != TOVAK_TEAM_NEUTRAL )
        AddTableRow<Score_TotalRow>( m_aeColumns, GetNumberOfItems(), m_eTeam );
}

void Tovak_Menu_ScoreTable::AddHeader()
{
    Score_Row& xHeader = AddTableRow<Score_Row>( m_aeColumns, 0, MIREO_GUID_UNREGISTERED );
    for ( size_t uCell = 0; uCell < m_aeColumns.size(); ++uCell )
        xHeader.m_axCells[uCell].m_xText.Set(
            Mireo_LocalisedText::GetText( s_axScoreColumns[m_aeColumns[uCell]].m_iHeaderText ) );
    // In a team's table the team's name takes the place of the first heading, so this must follow
    // the loop.
    if ( m_eTeam != TOVAK_TEAM_NEUTRAL )
        xHeader.m_axCells[0].m_xText.Set(
            Mireo_LocalisedText::GetText( m_eTeam == TOVAK_TEAM_GERMAN ? TEXT_FIRST_TEAM : TEXT_SECOND_TEAM ) );
}

void Tovak_Menu_ScoreTable::Render()
{
    Tovak_Menu_Table::Render();
    // One table of the pair draws the dividing line, one pixel wide along its right edge, so this
    // team's table belongs at the left.
    if ( m_eTeam != TOVAK_TEAM_GERMAN )
        return;
    const Mireo_ScreenRectangle xBox = GetExtents(); // what parts the two teams' tables
    Mireo_Menu_Screen::DrawRectangle(
        { xBox.m_fRight - 1.0f / Mireo_Menu_Screen::GetSize().x, xBox.m_fTop, xBox.m_fRight, xBox.m_fBottom }, SCORE_OUTLINE );
}

Tovak_Menu_Item_Frame* Tovak_Menu_ScoreTable::AddTeamsFrame( Mireo_Menu& xMenu, const Mireo_ScreenRectangle& xBox )
{
    constexpr float UNIT = Tovak_Menu_Item_Frame::UNIT;
    // The frame reaches one unit beyond the box on all sides, hence the two units added to its
    // width and height.
    auto* const pxFrame =
        xMenu.Add<Tovak_Menu_Item_Frame>( Mireo_Vector_2{ xBox.m_fLeft - UNIT, xBox.m_fTop - UNIT },
                                          Mireo_Vector_2{ xBox.GetWidth() + 2 * UNIT, xBox.GetHeight() + 2 * UNIT } );
    pxFrame->SetBackground( SCORE_FIRST_TEAM_BACKGROUND, SCORE_SECOND_TEAM_BACKGROUND );
    return pxFrame;
}
