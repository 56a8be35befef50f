/*
 * Keeps a page's gadgets on the lines of a scrolling list. The Add methods make a gadget with its
 * text items and wrap it in a row; the row itself draws nothing, the list moves the gadget's items
 * instead. Update works in a fixed order: it takes over the page's selection, lets the base list
 * do its work, then places the rows. Focus passes both ways: SetFocus hands the list's to the
 * page, FollowSelection brings the page's into the list.
 */
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_OptionsList.h"

#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_TextEntry.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Cell.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_TextEntry.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Menus/Mireo_Menu.h"
#include "Rendering/Mireo_PlatformRender.h"

namespace
{
constexpr float OPTIONS_LINE_TEXT_SIZE = 1.0f; // the lines are as high as such a text's
// Arrows scale with the line: at a height of 0.04 one is about 0.019 wide.
constexpr float OPTIONS_ARROW_WIDTH_PER_HEIGHT = 0.47555557f;
constexpr float OPTIONS_VALUE_GAP = 0.005f; // before the right arrow
constexpr uint32_t OPTIONS_SEPARATOR_COLOUR = 0xFF2F2F2C;

// The keys may still lead to a row there, and so bring it into view.
constexpr Mireo_ScreenRectangle OPTIONS_OFF_SCREEN = { -1.0f, -1.0f, -0.9f, -0.97f };
}

// ---- A row

void Tovak_Menu_OptionsRow::SetSelectable( bool bSelectable )
{
    // The gadget and the base row each keep their own state, so both must be told, or the page and
    // the list would disagree about the row.
    m_xGadget.SetEnabled( bSelectable );
    Mireo_Menu_ListRow::SetSelectable( bSelectable );
}

void Tovak_Menu_OptionsRow::SetShown( bool bShown )
{
    // IsHidden reports this flag to the list, which then gives the row no line. Hiding the gadget
    // is a separate step, as its items draw themselves.
    m_bShown = bShown;
    m_xGadget.SetHidden( !bShown );
}

void Tovak_Menu_OptionsRow::Place( const Mireo_ScreenRectangle& xBox, float fLabelShare )
{
    const float fArrow = OPTIONS_ARROW_WIDTH_PER_HEIGHT * xBox.GetHeight();
    const Mireo_ScreenRectangle xValue = { std::lerp( xBox.m_fLeft, xBox.m_fRight, fLabelShare ), xBox.m_fTop,
                                           xBox.m_fRight - fArrow - OPTIONS_VALUE_GAP, xBox.m_fBottom };
    // The value is set flush right, so its position is the right edge of its area, not the left.
    m_xGadget.m_pxItem->m_xPosition = { xValue.m_fRight, xValue.m_fTop };
    m_xGadget.m_pxItem->SetExtents( xValue );
    // Despite its name this item stands at the left, where the caption goes. Its extents are those
    // of the whole row and so overlap the value and both arrows.
    m_xGadget.m_pxValueItem->m_xPosition = { xBox.m_fLeft, xBox.m_fTop };
    m_xGadget.m_pxValueItem->SetExtents( xBox );

    // Rows made by AddTextEntry are not given arrows by this list, hence the tests.
    if ( Mireo_Menu_Item* const pxLeft = m_xGadget.m_apxArrows[TOVAK_MENU_DIRECTION_LEFT] )
        pxLeft->SetExtents( { xValue.m_fLeft - fArrow, xBox.m_fTop, xValue.m_fLeft, xBox.m_fBottom } );
    if ( Mireo_Menu_Item* const pxRight = m_xGadget.m_apxArrows[TOVAK_MENU_DIRECTION_RIGHT] )
        pxRight->SetExtents( { xBox.m_fRight - fArrow, xBox.m_fTop, xBox.m_fRight, xBox.m_fBottom } );
}

// ---- The list

Tovak_Menu_OptionsList::Tovak_Menu_OptionsList( Tovak_Menu& xPage, const Mireo_ScreenRectangle& xBox, float fLabelShare )
    : m_xPage( xPage ), m_xBox( xBox ), m_fLabelShare( fLabelShare )
{
    m_xPosition = { xBox.m_fLeft, xBox.m_fTop };
    SetSize( xBox.GetWidth(), xBox.GetHeight() );
    m_bSelectable = false; // its rows are
    Tovak_Menu_System::AddListScrollBar( xPage, *this );
}

Tovak_Menu_Gadget_Numerical* Tovak_Menu_OptionsList::AddNumerical( int iKey, int& iValue,
                                                                   const Tovak_Menu_Gadget_Numerical::Range& xRange )
{
    return AddRow( iKey, m_xPage.AddGadget<Tovak_Menu_Gadget_Numerical>( AddValueText(), iValue, xRange ) );
}

Tovak_Menu_Gadget_Toggle* Tovak_Menu_OptionsList::AddToggle( int iKey, bool& bFlag,
                                                             const Tovak_Menu_Gadget_Toggle::TextIDs& aiTextIDs )
{
    return AddRow( iKey, m_xPage.AddGadget<Tovak_Menu_Gadget_Toggle>( AddValueText(), bFlag, aiTextIDs ) );
}

Tovak_Menu_Gadget_OptionSelector* Tovak_Menu_OptionsList::AddOptionSelector( int iKey, int& iIndex,
                                                                             std::span<const int> aiTextIDs )
{
    return AddRow( iKey, m_xPage.AddGadget<Tovak_Menu_Gadget_OptionSelector>( AddValueText(), iIndex, aiTextIDs ) );
}

Tovak_Menu_Gadget_TextEntry* Tovak_Menu_OptionsList::AddTextEntry( int iKey, std::span<Mireo_UnicodeChar> awcBuffer )
{
    // Goes straight to SetUpRow, not through AddRow, which would also create arrows.
    auto* const pxGadget =
        m_xPage.AddGadget<Tovak_Menu_Gadget_TextEntry>( Tovak_Menu_Item_TextEntry::Create( *m_xPage.m_pxMenu ) );
    pxGadget->SetBuffer( awcBuffer );
    SetUpRow( iKey, *pxGadget );
    return pxGadget;
}

void Tovak_Menu_OptionsList::ShowRow( int iKey, bool bShown )
{
    if ( Tovak_Menu_OptionsRow* const pxRow = FindRow( iKey ) )
        pxRow->SetShown( bShown );
}

void Tovak_Menu_OptionsList::RefreshRows()
{
    // Runs what the gadgets do when their page is entered, for hidden rows too, so that a row
    // shown later is up to date.
    for ( int iRow = 0; iRow < GetNumberOfItems(); ++iRow )
        GetRow( iRow ).m_xGadget.OnMenuEnter();
}

void Tovak_Menu_OptionsList::Update()
{
    // The selection comes first, so that a row it scrolls to is placed in this same update.
    // Placing comes last, because it depends on which rows are in view by then.
    FollowSelection();
    Mireo_Menu_ScrollList::Update();
    PlaceRows();
}

void Tovak_Menu_OptionsList::Render()
{
    const float fPixel = 1.0f / Mireo_Menu_Screen::GetSize().y;
    // The lines belong to the box, not to the rows, and are drawn even where no row stands. From
    // 0.2 to 0.52 with a spacing of 0.05 they lie at 0.25, 0.30, 0.35, 0.40 and 0.45. The spacing
    // must be above zero for the loop to end.
    for ( float fY = m_xBox.m_fTop + GetLineSpacing(); fY < m_xBox.m_fBottom - GetLineSpacing(); fY += GetLineSpacing() )
        Mireo_Menu_Screen::DrawRectangle( { m_xBox.m_fLeft, fY, m_xBox.m_fRight, fY + fPixel }, OPTIONS_SEPARATOR_COLOUR );
    Mireo_PlatformRender::FlushScreenQuads();
}

int Tovak_Menu_OptionsList::SetFocus( int iIndex, bool bEnsureVisible )
{
    // The base class may settle on another row than the one asked for, or on none, so its answer
    // decides which gadget gets the page's focus.
    const int iFocus = Mireo_Menu_ScrollList::SetFocus( iIndex, bEnsureVisible );
    if ( iFocus != NO_ROW )
        m_xPage.SetFocusedGadget( &GetRow( iFocus ).m_xGadget );
    return iFocus;
}

// Searches hidden rows too, as ShowRow must find them to show them again. If two rows had the same
// key, the first would be found.
Tovak_Menu_OptionsRow* Tovak_Menu_OptionsList::FindRow( int iKey ) const
{
    for ( int iRow = 0; iRow < GetNumberOfItems(); ++iRow )
    {
        if ( GetRow( iRow ).m_iKey == iKey )
            return &GetRow( iRow );
    }
    return nullptr;
}

Tovak_Menu_Elements Tovak_Menu_OptionsList::GetRows() const
{
    Tovak_Menu_Elements axRows;
    for ( int iRow = 0; iRow < GetNumberOfItems(); ++iRow )
        axRows.emplace_back( &GetRow( iRow ).m_xGadget );
    return axRows;
}

float Tovak_Menu_OptionsList::GetLineSpacing() const
{
    return Tovak_Menu_Cell::GetLineHeight( OPTIONS_LINE_TEXT_SIZE );
}

float Tovak_Menu_OptionsList::GetHeight() const
{
    // With a base height of 0.30 and lines of 0.05 this gives 0.25: a row that begins there still
    // ends inside the box.
    return Mireo_Menu_ScrollList::GetHeight() - GetLineSpacing();
}

Mireo_Menu_Item_Text& Tovak_Menu_OptionsList::AddValueText()
{
    return *m_xPage.m_pxMenu->Add<Mireo_Menu_Item_Text>();
}

// Hands the gadget back in its own type, so that the Add methods can return it without a cast.
template <class Gadget> Gadget* Tovak_Menu_OptionsList::AddRow( int iKey, Gadget* pxGadget )
{
    SetUpRow( iKey, *pxGadget );
    Tovak_Menu_System::CreateGadgetArrows( *pxGadget, m_xPage );
    return pxGadget;
}

void Tovak_Menu_OptionsList::SetUpRow( int iKey, Tovak_Menu_Gadget& xGadget )
{
    Tovak_Menu_System::SetUpListGadget( xGadget, m_xPage, iKey, 1, STYLE_COMPACT | STYLE_TWO_COLUMNS );
    // These formats belong to the positions that Place sets, the right edge for the one item and
    // the left edge for the other; change them together. The casts need both items to be texts.
    static_cast<Mireo_Menu_Item_Text*>( xGadget.m_pxItem )->SetTextFormat( TOVAK_MENU_FORMAT_TOP_RIGHT );
    static_cast<Mireo_Menu_Item_Text*>( xGadget.m_pxValueItem )->SetTextFormat( TOVAK_MENU_FORMAT_TOP_LEFT );
    // The base class must be named, since this class's own AddRow hides the base's.
    Mireo_Menu_ScrollList::AddRow<Tovak_Menu_OptionsRow>( xGadget, iKey );
}

Tovak_Menu_OptionsRow& Tovak_Menu_OptionsList::GetRow( int iIndex ) const
{
    // The cast holds because SetUpRow adds nothing but this type; a row of another type must not
    // be put into this list.
    return static_cast<Tovak_Menu_OptionsRow&>( *GetItem( iIndex ) );
}

// Only when it has moved: the view may have been scrolled away from it.
void Tovak_Menu_OptionsList::FollowSelection()
{
    for ( int iRow = 0; iRow < GetNumberOfItems(); ++iRow )
    {
        // Calls the base's SetFocus, as the page has the selection already and need not be told
        // again. If the selected row is the focused one, no row matches and the view stays as it
        // is.
        if ( iRow != GetFocusIndex() && GetRow( iRow ).m_xGadget.IsSelected() )
            return void( Mireo_Menu_ScrollList::SetFocus( iRow, true ) );
    }
}

void Tovak_Menu_OptionsList::PlaceRows()
{
    // Starts at the top of the box and moves down by one line for each row placed. If row 0 is
    // scrolled out and row 1 hidden, row 2 gets the first line and row 3 the second.
    Mireo_ScreenRectangle xLine = m_xBox;
    for ( int iRow = 0; iRow < GetNumberOfItems(); ++iRow )
    {
        if ( IsRowHidden( iRow ) )
            continue;
        if ( !IsRowInView( iRow ) )
        {
            GetRow( iRow ).Place( OPTIONS_OFF_SCREEN, m_fLabelShare );
            continue;
        }
        xLine.m_fBottom = xLine.m_fTop + GetLineSpacing();
        GetRow( iRow ).Place( xLine, m_fLabelShare );
        xLine.m_fTop = xLine.m_fBottom;
    }
}
