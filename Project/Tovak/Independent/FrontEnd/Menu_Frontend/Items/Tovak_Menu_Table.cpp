#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Table.h"

#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "Menus/Mireo_Menu.h"
#include "Rendering/Mireo_PlatformRender.h"

namespace
{
constexpr float TABLE_TEXT_HEIGHT = 0.95f; // of the row's
constexpr float TABLE_LARGEST_TEXT = 1.2f;
constexpr Mireo_UnicodeChar TABLE_CUT[] = u"...";
constexpr float TABLE_TEXT_INSET = 0.01f; // of a text that begins at the left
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

    const float fSize =
        std::min( TABLE_TEXT_HEIGHT * xPlace.GetHeight() / Tovak_Menu_Cell::GetLineHeight( 1.0f ), TABLE_LARGEST_TEXT );
    Mireo_UnicodeChar wszText[Tovak_Menu_Cell::MAX_LENGTH + std::size( TABLE_CUT )];
    Mireo_String::Copy( wszText, xCell.m_xText.Get() );
    for ( size_t uLength = std::u16string_view( wszText ).size();
          uLength > 0 && Mireo_Menu_Screen::GetTextWidth( wszText, fSize ) > xCell.m_fRoom * xPlace.GetWidth(); )
        std::ranges::copy( TABLE_CUT, wszText + --uLength );

    Tovak_Menu_Cell xText;
    xText.Set( wszText );
    const bool bCentred = xCell.m_iFormat & MIREO_TEXTFORMAT_CENTRE;
    xText.Draw( Mireo_Menu_Screen::Moved( xPlace, { bCentred ? 0.0f : TABLE_TEXT_INSET, 0.0f } ),
                { xCell.m_iFormat, fSize, TOVAK_MENU_SHADOW_OFFSET }, xCell.m_uColour );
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
