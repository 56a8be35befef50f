/*
 * Adapts the engine's list box to the game's pages: it records when a row was activated, for the
 * page to pick up and clear, and derives a line height from its text size. The derived boxes add
 * decoration behind the rows. Their Render methods flush the lines and backgrounds before the rows
 * are drawn, so that the text comes out on top.
 */
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListBox.h"

#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListRows.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Tiles.h"
#include "Menus/Mireo_Menu_System.h"
#include "Rendering/Mireo_PlatformRender.h"

namespace
{
constexpr float DIVIDED_LINE_WIDTH = 0.005f;

constexpr uint32_t RULE_COLOUR = 0x7FFFFFFF;
constexpr Mireo_ScreenRectangle RULE_UNDER_HEADINGS = Mireo_Menu_Screen::Box( { 0.1f, 0.24f }, { 0.8f, 0.002f } );
constexpr Mireo_ScreenRectangle RULE_BETWEEN_COLUMNS = Mireo_Menu_Screen::Box( { 0.5f, 0.17f }, { 0.0015f, 0.3f } );

constexpr uint32_t SHADED_BACKGROUND_COLOUR = 0xAA000000;
constexpr float SHADED_LINE_WIDTH = 0.01f;
}

Tovak_Menu_ListBox::Tovak_Menu_ListBox( const Mireo_Vector_2& xPosition, const Mireo_Vector_2& xSize, float fTextSize )
    : m_fTextSize( fTextSize )
{
    m_xPosition = xPosition;
    SetSize( xSize.x, xSize.y );
    SetColours( TOVAK_MENU_COLOUR_WHITE, TOVAK_MENU_COLOUR_NORMAL, TOVAK_MENU_COLOUR_WHITE, TOVAK_MENU_COLOUR_UNSELECTABLE_ROW );
}

void Tovak_Menu_ListBox::ActivateRow( Mireo_Menu_ListRow& xRow )
{
    Mireo_Menu_ListBox::ActivateRow( xRow );
    // A pointer's click goes to the double click check with the selected index; a key counts at
    // once unless the box takes clicks alone. Or-ing keeps an activation that the page has not yet
    // handled.
    m_bActivated |= Mireo_Menu_System::IsPointerMode() ? m_xClicks.Click( GetSelectedIndex() ) : !m_bActivatedByClicks;
}

float Tovak_Menu_ListBox::GetLineSpacing() const
{
    const float fGiven = Mireo_Menu_ListBox::GetLineSpacing();
    return fGiven > 0.0f ? fGiven : Tovak_Menu_Cell::GetLineHeight( m_fTextSize );
}

void Tovak_Menu_ListBox::DrawDividers( std::span<const float> afStops, float fWidth, float fOffset ) const
{
    for ( const float fStop : afStops )
    {
        // In a list 0.8 wide, a stop of 0.5 and a width of 0.005 give a line from 0.398 to 0.402
        // right of the list's edge.
        const Mireo_Vector_2 xCorner = m_xPosition + Mireo_Vector_2{ GetWidth() * ( fStop + fOffset - fWidth / 2 ), 0.0f };
        Tovak_Menu_Tiles::Draw( TOVAK_MENU_TILE_DIVIDER_VERTICAL,
                                Mireo_Menu_Screen::Box( xCorner, { GetWidth() * fWidth, GetHeight() } ) );
    }
    Mireo_PlatformRender::FlushScreenQuads();
}

void Tovak_Menu_ListBox_Divided::Render()
{
    const std::span<const float> afWideStops = Tovak_Menu_ListRow_Server::WIDE_STOPS;
    // Drops the first and last stops, which are the outer edges of the columns. The one flag picks
    // the stops here and the rows' layout below, so lines and columns agree.
    const std::span<const float> afInnerWideStops = afWideStops.subspan( 1, afWideStops.size() - 2 );
    DrawDividers( m_bFiveColumns ? afInnerWideStops : Tovak_Menu_ListRow_Server::NARROW_STOPS, DIVIDED_LINE_WIDTH );
    DrawRows( GetStartingItem(), GetLastItemInView(), m_bFiveColumns );
}

void Tovak_Menu_ListBox_Ruled::Render()
{
    Mireo_Menu_Screen::DrawRectangle( RULE_UNDER_HEADINGS, RULE_COLOUR );
    Mireo_Menu_Screen::DrawRectangle( RULE_BETWEEN_COLUMNS, RULE_COLOUR );
    Mireo_PlatformRender::FlushScreenQuads();
    Tovak_Menu_ListBox::Render();
}

void Tovak_Menu_ListBox_Shaded::Render()
{
    Mireo_Menu_Screen::DrawRectangle( GetExtents(), SHADED_BACKGROUND_COLOUR );
    Mireo_PlatformRender::FlushScreenQuads();
    // The offset moves each line left by half its width, so that it ends at its stop: for 0.2 it
    // covers 0.19 to 0.2.
    DrawDividers( Tovak_Menu_ListRow_Summary::STOPS, SHADED_LINE_WIDTH, -SHADED_LINE_WIDTH / 2 );
    Tovak_Menu_ListBox::Render();
}
