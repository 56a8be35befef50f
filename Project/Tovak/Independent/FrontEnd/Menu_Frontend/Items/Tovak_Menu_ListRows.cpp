/*
 * Formats and draws the rows of the game's lists. A columned row keeps a text cell for each
 * column, and a constant layout says where the columns stop and how they look; the Set methods
 * fill the cells, and Draw and GetLineCount read cells and layout together. The order of the cells
 * is therefore tied to the stops and formats in the table. The server row is the one that draws
 * the same cells in a second layout.
 */
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListRows.h"

#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_Time_System.h"
#include "Game/Tovak_Mission_System.h"
#include "Scoring/Tovak_PointsOfFame.h"

#include <algorithm>
#include <climits>

namespace
{
constexpr int TEXT_MILLISECONDS = 472;
constexpr int TEXT_EMPTY_SLOT = 596;
constexpr int TEXT_QUICK_SAVE = 627;

constexpr Mireo_Vector_2 TEXT_ROW_SHADOW_OFFSET = { 0.002f, 0.003f };
constexpr size_t SERVER_PING_COLUMN = 1;

using Tovak_Menu_RowLayout = Tovak_Menu_ListRow_Columns::Layout;
using Tovak_Menu_ServerRow = Tovak_Menu_ListRow_Server;

// Short names for the table.
constexpr int LEFT = TOVAK_MENU_FORMAT_TOP_LEFT;
constexpr int CENTRE = TOVAK_MENU_FORMAT_TOP_CENTRE;
constexpr int WRAP_LEFT = TOVAK_MENU_FORMAT_TOP_LEFT | MIREO_TEXTFORMAT_WORDWRAP;
constexpr int WRAP_RIGHT = TOVAK_MENU_FORMAT_TOP_RIGHT | MIREO_TEXTFORMAT_WORDWRAP;
// For up to five columns, the name first. A layout takes one format per column, by index.
constexpr std::array NAME_AND_CENTRED = { LEFT, CENTRE, CENTRE, CENTRE, CENTRE };
// Stops are shares of the row's width, one more than there are columns, as each column runs from
// its stop to the next. In the pair layout the name has 0.01 to 0.67 and the value 0.67 to 0.99.
constexpr float s_afHalves[] = { 0.01f, 0.5f, 0.99f };
constexpr float s_afPairStops[] = { 0.01f, 0.67f, 0.99f };
constexpr float s_afAwardStops[] = { 0.01f, 0.6f, 0.8f, 0.99f };

// clang-format off
constexpr Tovak_Menu_RowLayout
    //                       stops                               inset                        formats                               size                       shadow                    separator
    s_xMissionLayout      = { s_afHalves,                         0.01f,                       { WRAP_LEFT, WRAP_LEFT },             1.0f },
    s_xPairLayout         = { s_afPairStops,                      0.01f,                       { WRAP_LEFT, WRAP_RIGHT },            1.0f,                      TOVAK_MENU_SHADOW_OFFSET, 0xFF3F3F3C },
    s_xAwardLayout        = { s_afAwardStops,                     0.01f,                       { WRAP_LEFT, WRAP_LEFT, WRAP_RIGHT }, 1.0f,                      TOVAK_MENU_SHADOW_OFFSET, 0xFF282B28 },
    s_xTimeLayout         = { s_afHalves,                         0.01f,                       { WRAP_LEFT, WRAP_RIGHT },            1.0f,                      TOVAK_MENU_SHADOW_OFFSET, 0xFF282B28 },
    s_xWideServerLayout   = { Tovak_Menu_ServerRow::WIDE_STOPS,   Tovak_Menu_ServerRow::INSET, NAME_AND_CENTRED,                     TOVAK_MENU_TEXT_SIZE_LIST },
    s_xNarrowServerLayout = { Tovak_Menu_ServerRow::NARROW_STOPS, Tovak_Menu_ServerRow::INSET, NAME_AND_CENTRED,                     TOVAK_MENU_TEXT_SIZE_LIST },
    s_xSummaryLayout      = { Tovak_Menu_ListRow_Summary::STOPS,  0.01f,                       NAME_AND_CENTRED,                     TOVAK_MENU_TEXT_SIZE_LIST };
// clang-format on

size_t GetNumberOfColumns( const Tovak_Menu_RowLayout& xLayout )
{
    return xLayout.m_afStops.size() - 1;
}

Mireo_ScreenRectangle GetColumnBox( const Tovak_Menu_RowLayout& xLayout, size_t uColumn, const Mireo_ScreenRectangle& xRow )
{
    // The stops scale with the row, the inset does not. For a row from 0.1 to 0.9, the second half
    // runs from 0.1 + 0.8 * 0.5 + 0.01 = 0.51 to 0.1 + 0.8 * 0.99 - 0.01 = 0.882.
    return { xRow.m_fLeft + xRow.GetWidth() * xLayout.m_afStops[uColumn] + xLayout.m_fInset, xRow.m_fTop,
             xRow.m_fLeft + xRow.GetWidth() * xLayout.m_afStops[uColumn + 1] - xLayout.m_fInset, xRow.m_fBottom };
}

Tovak_Menu_Cell::Style GetColumnStyle( const Tovak_Menu_RowLayout& xLayout, size_t uColumn )
{
    return { xLayout.m_aiFormats[uColumn], xLayout.m_fSize, xLayout.m_xShadowOffset };
}

// The format is the caller's, as the lists differ in the space before the unit. It has to take a
// number and then a wide text.
void PrintPing( Tovak_Menu_Cell& xCell, const Mireo_UnicodeChar* wszFormat, int iPing )
{
    xCell.Print( wszFormat, iPing, Mireo_LocalisedText::GetText( TEXT_MILLISECONDS ) );
}
}

// ---- One text ----

void Tovak_Menu_ListRow_Text::Draw( const Mireo_ScreenRectangle& xBox, bool, uint32_t uColour )
{
    m_xText.Draw( xBox, GetStyle(), uColour );
}

int Tovak_Menu_ListRow_Text::GetLineCount( const Mireo_ScreenRectangle& xListBox ) const
{
    return m_xText.GetLineCount( xListBox, GetStyle() );
}

Tovak_Menu_Cell::Style Tovak_Menu_ListRow_Text::GetStyle() const
{
    return { m_iFormat, m_fSize, m_bShadow ? TEXT_ROW_SHADOW_OFFSET : Mireo_Vector_2{} };
}

// ---- Columns ----

void Tovak_Menu_ListRow_Columns::Draw( const Mireo_ScreenRectangle& xBox, bool, uint32_t uColour )
{
    for ( size_t i = 0; i < GetNumberOfColumns( m_xLayout ); ++i )
        DrawColumn( m_axColumns[i], i, m_xLayout, xBox, uColour );

    // Zero, as in the layouts that name no separator, means none.
    if ( m_xLayout.m_uSeparatorColour == 0 )
        return;
    // Below the last line of the column that wraps furthest: three lines of 0.03 from a top of 0.2
    // put it at 0.29. A row cut off by the end of its box gets none, since the line would lie
    // outside. It is one pixel high on any screen.
    const float fY =
        xBox.m_fTop + static_cast<float>( GetLineCount( xBox ) ) * Tovak_Menu_Cell::GetLineHeight( m_xLayout.m_fSize );
    if ( fY <= xBox.m_fBottom )
        Mireo_Menu_Screen::DrawRectangle( { xBox.m_fLeft, fY, xBox.m_fRight, fY + 1.0f / Mireo_Menu_Screen::GetSize().y },
                                          m_xLayout.m_uSeparatorColour );
}

int Tovak_Menu_ListRow_Columns::GetLineCount( const Mireo_ScreenRectangle& xListBox ) const
{
    // The column with the most lines decides. A row takes at least one, even when its cells are
    // empty.
    int iLines = 1;
    for ( size_t i = 0; i < GetNumberOfColumns( m_xLayout ); ++i )
        iLines = std::max(
            iLines, m_axColumns[i].GetLineCount( GetColumnBox( m_xLayout, i, xListBox ), GetColumnStyle( m_xLayout, i ) ) );
    return iLines;
}

void Tovak_Menu_ListRow_Columns::DrawColumn( const Tovak_Menu_Cell& xText, size_t uColumn, const Layout& xLayout,
                                             const Mireo_ScreenRectangle& xBox, uint32_t uColour )
{
    xText.Draw( GetColumnBox( xLayout, uColumn, xBox ), GetColumnStyle( xLayout, uColumn ), uColour );
}

// ---- A save slot ----

Tovak_Menu_ListRow_Mission::Tovak_Menu_ListRow_Mission() : Tovak_Menu_ListRow_Columns( s_xMissionLayout ) {}

void Tovak_Menu_ListRow_Mission::Set( int eMission, const Mireo_TimeAndDate& xSaved, bool bQuickSave )
{
    // A mission without a name leaves the row as it was, time included.
    const Mireo_UnicodeChar* wszName = Tovak_Mission_System::GetMissionNameText( eMission );
    if ( !wszName )
        return;
    if ( bQuickSave )
        m_axColumns[0].Print( u"%s: %s", Mireo_LocalisedText::GetText( TEXT_QUICK_SAVE ), wszName );
    else
        m_axColumns[0].Set( wszName );
    m_axColumns[1].Print( u"%s %s", Mireo_Time_System::GetTimeString( xSaved ),
                          Mireo_Time_System::GetDateString( xSaved, MIREO_DATE_STYLE_NUMBERS ) );
}

void Tovak_Menu_ListRow_Mission::SetEmpty()
{
    m_axColumns[0].Print( u"   {%s}", Mireo_LocalisedText::GetText( TEXT_EMPTY_SLOT ) );
    // Both columns say the same, so the slot reads as empty under either heading.
    m_axColumns[1] = m_axColumns[0];
}

// ---- A name and a value ----

Tovak_Menu_ListRow_Pair::Tovak_Menu_ListRow_Pair() : Tovak_Menu_ListRow_Columns( s_xPairLayout ) {}

void Tovak_Menu_ListRow_Pair::Set( const Mireo_UnicodeChar* wszName, int iValue )
{
    m_axColumns[0].Set( wszName );
    m_axColumns[1].Print( u"%d", iValue );
    // No mission or operation belongs to a plain pair; this also wipes the ID of an earlier use of
    // the row.
    m_iID = -1;
}

void Tovak_Menu_ListRow_Pair::SetMission( int eMission, int iValue )
{
    if ( const Mireo_UnicodeChar* wszTitle = Tovak_Mission_System::GetMissionText( eMission ) )
    {
        Set( wszTitle, iValue );
        // After Set, which resets the ID to -1. Without a title neither runs, and the row keeps
        // its contents.
        m_iID = eMission;
    }
}

void Tovak_Menu_ListRow_Pair::SetOperation( int iOperation, const char* szValue )
{
    // Looks for the first mission with that operation number, to borrow its title. The search ends
    // there even if it has no title, and without a match the row is unchanged. The ID kept is the
    // operation's number, not the mission's index as in SetMission.
    for ( int eMission = 0; eMission < TOVAK_NUMBER_OF_MISSIONS; ++eMission )
    {
        if ( Tovak_Mission_System::GetOperationNumber( eMission ) != iOperation )
            continue;
        if ( const Mireo_UnicodeChar* wszTitle = Tovak_Mission_System::GetMissionText( eMission ) )
        {
            m_axColumns[0].Set( wszTitle );
            // %S takes plain char text, unlike %s and %ls in the other formats here, which take
            // wide text.
            m_axColumns[1].Print( u"%S", szValue );
            m_iID = iOperation;
        }
        return;
    }
}

// ---- Points of fame ----

Tovak_Menu_ListRow_Award::Tovak_Menu_ListRow_Award() : Tovak_Menu_ListRow_Columns( s_xAwardLayout ) {}

void Tovak_Menu_ListRow_Award::Set( const Tovak_PointsOfFame& xRecord, int eEvent )
{
    // The middle column is not always printed, so a reused row would otherwise keep its old one.
    Clear();
    m_axColumns[0].Set( Tovak_PointsOfFame::GetEventName( eEvent ) );
    // An event worth 10 points that happened 3 times, at 2 difficulty points, reads "3 x 20". An
    // event without base points shows its total alone.
    if ( const int iPoints = Tovak_PointsOfFame::GetBasePoints( eEvent ); iPoints > 0 )
        m_axColumns[1].Print( u"%d x %d", xRecord.GetEventCount( eEvent ), iPoints * Tovak_PointsOfFame::GetDifficultyPoints() );
    m_axColumns[2].Print( u"%d", xRecord.GetTotalForEvent( eEvent ) );
}

void Tovak_Menu_ListRow_Award::Set( int eEvent, const char* szTotal, int iDifficultyPoints )
{
    Clear();
    m_axColumns[0].Set( Tovak_PointsOfFame::GetEventName( eEvent ) );
    m_axColumns[2].Print( u"%S", szTotal );

    // Both numbers come from the service: their product must not overflow.
    int iTotal = 0;
    // Widened before multiplying, as two ints can exceed an int but not 64 bits. A difficulty
    // below 1 counts as 1.
    const int64_t iPoints = int64_t{ Tovak_PointsOfFame::GetBasePoints( eEvent ) } * std::max( iDifficultyPoints, 1 );
    // Works the count back from the total: "150" at 10 points reads "15 x 10". The order of the
    // tests matters: the points are known to be above zero and the total to be parsed before the
    // division. Where a test fails, the total stands without a count.
    if ( iPoints > 0 && iPoints <= INT_MAX && szTotal && Mireo_String::StringToInt( szTotal, iTotal ) && iTotal / iPoints >= 0 )
        m_axColumns[1].Print( u"%d x %d", static_cast<int>( iTotal / iPoints ), static_cast<int>( iPoints ) );
}

// ---- A time ----

Tovak_Menu_ListRow_Time::Tovak_Menu_ListRow_Time() : Tovak_Menu_ListRow_Columns( s_xTimeLayout ) {}

void Tovak_Menu_ListRow_Time::SetTime( int iSeconds, bool bAsClock )
{
    // 3725 seconds read "01 : 02 : 05" and 125 read "02 : 05". The minutes are reduced below 60
    // just where hours are shown. The name in the first column is left to the caller.
    const int iMinutes = iSeconds / 60, iHours = iMinutes / 60;
    if ( !bAsClock )
        m_axColumns[1].Print( u"%d", iSeconds );
    else if ( iHours > 0 )
        m_axColumns[1].Print( u"%02d : %02d : %02d", iHours, iMinutes % 60, iSeconds % 60 );
    else
        m_axColumns[1].Print( u"%02d : %02d", iMinutes, iSeconds % 60 );
}

// ---- A server ----

Tovak_Menu_ListRow_Server::Tovak_Menu_ListRow_Server() : Tovak_Menu_ListRow_Columns( s_xWideServerLayout ) {}

void Tovak_Menu_ListRow_Server::Set( const Mireo_UnicodeChar* wszName, int iPing, int iPlayers, int iMaxPlayers,
                                     const Mireo_UnicodeChar* wszMap, const Mireo_UnicodeChar* wszMode )
{
    // Kept as a number beside the printed text. Whether the ping is known is a separate flag,
    // which is not set here.
    m_iPing = iPing;
    m_axColumns[0].Set( wszName );
    PrintPing( m_axColumns[SERVER_PING_COLUMN], u"%d%ls", iPing );
    m_axColumns[2].Print( u"%d/%d", iPlayers, iMaxPlayers );
    m_axColumns[3].Set( wszMap );
    m_axColumns[4].Set( wszMode );
}

void Tovak_Menu_ListRow_Server::Set( const Mireo_UnicodeChar* wszName, int iPing, int iPlayers, int iMaxPlayers,
                                     const char* szMap, const char* szMode )
{
    // Turns the char texts into wide ones and passes them on, so that the columns are filled in
    // one place. The cells live until that call has returned.
    Tovak_Menu_Cell xMap, xMode;
    xMap.Print( u"%S", szMap );
    xMode.Print( u"%S", szMode );
    Set( wszName, iPing, iPlayers, iMaxPlayers, xMap.Get(), xMode.Get() );
}

void Tovak_Menu_ListRow_Server::Draw( const Mireo_ScreenRectangle& xBox, bool bLayoutFlag, uint32_t uColour )
{
    // The wide layout is the one given to the base class, which can draw it alone. The narrow one
    // uses the leading cells with its own stops, so the order of the cells in Set decides what it
    // shows.
    if ( bLayoutFlag )
    {
        Tovak_Menu_ListRow_Columns::Draw( xBox, bLayoutFlag, uColour );
        return;
    }

    // Stands in for the ping column while drawing; the row's own cell is not overwritten, and
    // shows as soon as the flag is set.
    Tovak_Menu_Cell xNoPing;
    xNoPing.Set( u"---" );
    for ( size_t i = 0; i < GetNumberOfColumns( s_xNarrowServerLayout ); ++i )
        DrawColumn( i == SERVER_PING_COLUMN && !m_bPingKnown ? xNoPing : m_axColumns[i], i, s_xNarrowServerLayout, xBox,
                    uColour );
}

// ---- A server's player ----

Tovak_Menu_ListRow_Summary::Tovak_Menu_ListRow_Summary() : Tovak_Menu_ListRow_Columns( s_xSummaryLayout ) {}

// Fills the cells in the order of the summary stops, which the shaded list box also uses for its
// dividers.
void Tovak_Menu_ListRow_Summary::Set( const Mireo_UnicodeChar* wszName, const Mireo_UnicodeChar* wszTeam, int iPoints,
                                      int iDeaths, int iPing )
{
    m_axColumns[0].Set( wszName );
    m_axColumns[1].Set( wszTeam );
    m_axColumns[2].Print( u"%d", iPoints );
    m_axColumns[3].Print( u"%d", iDeaths );
    PrintPing( m_axColumns[4], u"%d %ls", iPing );
}
