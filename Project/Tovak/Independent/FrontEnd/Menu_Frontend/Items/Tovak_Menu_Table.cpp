/*
 * Draws table rows cell by cell and fits each text to its cell at the moment of drawing. A row
 * lays its cells out from left to right by their shares of the width; each gets its background,
 * then what a derived row draws over it, then its text. The table itself only sets up the list's
 * geometry and keeps an optional frame in step with its visibility.
 */
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Table.h"

#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "Menus/Mireo_Menu.h"
#include "Rendering/Mireo_PlatformRender.h"

namespace
{
constexpr float TABLE_FULL_ROOM = 0.9f; // a name that takes more of it is a long one
// A cell's m_iMostLetters counts letters of the first string, so it must not exceed that string's
// length.
constexpr Mireo_UnicodeChar TABLE_WIDE_LETTERS[] = u"WWWWWWWWWWW", TABLE_CUT[] = u"...";
}

void Tovak_Menu_TableRow::Draw( const Mireo_ScreenRectangle& xBox, bool, uint32_t )
{
    BeforeDrawing();
    float fLeft = xBox.m_fLeft;
    for ( size_t uCell = 0; uCell < m_axCells.size(); ++uCell )
    {
        const float fRight = fLeft + m_axCells[uCell].m_fWidth * xBox.GetWidth();
        const Mireo_ScreenRectangle xPlace = { fLeft, xBox.m_fTop, fRight, xBox.m_fTop + m_fHeight };
        Mireo_Menu_Screen::DrawRectangle( xPlace, m_axCells[uCell].m_uBackground );
        Mireo_PlatformRender::FlushScreenQuads(); // quads are drawn in no order
        DrawOver( uCell, xPlace );
        DrawText( m_axCells[uCell], xPlace );
        fLeft = fRight;
    }
}

void Tovak_Menu_TableRow::DrawText( const Cell& xCell, const Mireo_ScreenRectangle& xPlace )
{
    if ( !*xCell.m_xText.Get() )
        return;

    const float fLargest = xCell.m_fRoom * xPlace.GetHeight() / Tovak_Menu_Cell::GetLineHeight( 1.0f );
    const float fWidth = Mireo_Menu_Screen::GetTextWidth( xCell.m_xText.Get(), fLargest );
    // The text gets the smaller of its share and what is left beside the kept part and the inset.
    // With a cell 0.2 wide, a room of 0.95, 0.25 kept and an inset of 0.01, that is min( 0.19,
    // 0.14 ) = 0.14.
    const float fRoom =
        std::min( xCell.m_fRoom * xPlace.GetWidth(), ( 1.0f - xCell.m_fKept ) * xPlace.GetWidth() - xCell.m_fInset );
    // Texts are only ever made smaller: one 0.28 wide in a room of 0.14 is drawn at half the size,
    // a short one at the largest.
    const float fSize = fLargest * std::min( fRoom / fWidth, 1.0f );

    // The cut is made in a copy, so the cell keeps its whole text for the next drawing.
    Tovak_Menu_Cell xText = xCell.m_xText;
    if ( xCell.m_iMostLetters > 0 && fWidth > TABLE_FULL_ROOM * fRoom )
        CutText( xText, fSize, Mireo_Menu_Screen::GetTextWidth( TABLE_WIDE_LETTERS, fSize, xCell.m_iMostLetters ) );
    xText.Draw( Mireo_Menu_Screen::Moved( xPlace, { xCell.m_fInset, 0.0f } ),
                { xCell.m_iFormat, fSize, TOVAK_MENU_SHADOW_OFFSET }, xCell.m_uColour );
}

void Tovak_Menu_TableRow::CutText( Tovak_Menu_Cell& xText, float fSize, float fWidth )
{
    const size_t uWhole = std::u16string_view( xText.Get() ).size();
    size_t uLength = uWhole;
    // Letters go from the end until the rest fits. The dots are not measured; they come on top of
    // fWidth.
    while ( Mireo_Menu_Screen::GetTextWidth( xText.Get(), fSize, int( uLength ) ) > fWidth )
        --uLength;
    if ( uLength == uWhole )
        return;

    // The size of TABLE_CUT includes its terminator, so the dots fit even behind a text of full
    // length. The copy below brings that terminator along, which ends the string after the dots.
    Mireo_UnicodeChar wszShort[Tovak_Menu_Cell::MAX_LENGTH + std::size( TABLE_CUT )];
    Mireo_String::Copy( wszShort, xText.Get() );
    std::ranges::copy( TABLE_CUT, wszShort + uLength );
    xText.Set( wszShort );
}

Tovak_Menu_Table::Tovak_Menu_Table( const Mireo_ScreenRectangle& xBox, int iRows )
{
    constexpr float ROUNDING = 0.001f; // so that the last row counts as in view
    m_xPosition = { xBox.m_fLeft, xBox.m_fTop };
    SetSize( xBox.GetWidth(), xBox.GetHeight() + ROUNDING );
    SetLineSpacing( xBox.GetHeight() / float( iRows ) );
    m_bSelectable = false;
}

void Tovak_Menu_Table::AddFrame( Mireo_Menu& xMenu, uint32_t uBackground )
{
    constexpr float UNIT = Tovak_Menu_Item_Frame::UNIT;
    // The height is rounded to whole units before the border is added: a table 10.4 units high
    // gets a frame of 10 + 2 = 12.
    m_pxFrame = xMenu.Add<Tovak_Menu_Item_Frame>(
        m_xPosition - Mireo_Vector_2{ UNIT, UNIT },
        Mireo_Vector_2{ GetWidth() + 2 * UNIT, std::round( GetHeight() / UNIT ) * UNIT + 2 * UNIT } );
    m_pxFrame->SetBackground( uBackground );
}

void Tovak_Menu_Table::Show( bool bShow )
{
    m_bHidden = !bShow;
    if ( m_pxFrame )
        m_pxFrame->m_bHidden = !bShow;
}
