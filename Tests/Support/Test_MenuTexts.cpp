#include "Support/Test_MenuTexts.h"

#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListRows.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Table.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Text.h"
#include "Menus/Mireo_Menu_ListBox.h"
#include "Menus/Mireo_Menu_System.h"

std::string Test_Narrow( const Mireo_UnicodeChar* wszText )
{
    std::string xResult;
    for ( const char16_t wc : std::u16string_view( wszText ? wszText : u"" ) )
        xResult += wc == u'\n' ? ' ' : wc < 0x80 ? char( wc ) : '?';
    return xResult;
}

static std::string GetRowText( const Mireo_Menu_ListRow& xRow )
{
    if ( const auto* const pxText = dynamic_cast<const Tovak_Menu_ListRow_Text*>( &xRow ) )
        return Test_Narrow( pxText->GetText() );

    std::string xText;
    const auto fnAdd = [&]( const Mireo_UnicodeChar* wszColumn ) {
        if ( const std::string xColumn = Test_Narrow( wszColumn ); !xColumn.empty() )
            xText += ( xText.empty() ? "" : ", " ) + xColumn;
    };
    const auto* const pxColumns = dynamic_cast<const Tovak_Menu_ListRow_Columns*>( &xRow );
    for ( size_t uColumn = 0; pxColumns && uColumn < Tovak_Menu_ListRow_Columns::MAX_COLUMNS; ++uColumn )
        fnAdd( pxColumns->GetText( uColumn ) );
    if ( const auto* const pxTableRow = dynamic_cast<const Tovak_Menu_TableRow*>( &xRow ) )
    {
        for ( const Tovak_Menu_TableRow::Cell& xCell : pxTableRow->m_axCells )
        {
            const Mireo_UnicodeChar* wszText = xCell.m_xText.Get();
            while ( *wszText == u' ' ) // before a number
                ++wszText;
            fnAdd( wszText );
        }
    }
    return xText;
}

static std::string GetItemText( const Mireo_Menu_Item& xItem )
{
    const auto* const pxText = dynamic_cast<const Mireo_Menu_Item_Text*>( &xItem );
    if ( pxText )
    {
        const std::string xText = Test_Narrow( pxText->GetText() );
        const size_t uIndent = xText.find_first_not_of( ' ' );
        return uIndent == xText.npos ? xText : xText.substr( uIndent );
    }

    std::string xRows;
    const auto* const pxList = dynamic_cast<const Mireo_Menu_ListBox*>( &xItem );
    for ( int iRow = 0; pxList && iRow < pxList->GetNumberOfItems(); ++iRow )
    {
        const std::string xRow = GetRowText( *pxList->GetItem( iRow ) );
        if ( !xRow.empty() )
            xRows += ( xRows.empty() ? "" : " | " ) + ( iRow == pxList->GetSelectedIndex() ? "[" + xRow + "]" : xRow );
    }
    return xRows;
}

Mireo_Vector_2 Test_GetMiddle( const Mireo_Menu_Item& xItem )
{
    const Mireo_ScreenRectangle xBox = xItem.GetExtents();
    return { ( xBox.m_fLeft + xBox.m_fRight ) / 2, ( xBox.m_fTop + xBox.m_fBottom ) / 2 };
}

static std::optional<Mireo_Vector_2> FindRow( const Mireo_Menu_ListBox& xList, const std::string& xText )
{
    float fTop = xList.m_xPosition.y;
    for ( int i = 0; i < xList.GetNumberOfItemsInView(); ++i )
    {
        const Mireo_Menu_ListRow& xRow = *xList.GetItem( xList.GetStartingItem() + i );
        if ( GetRowText( xRow ) == xText )
            return Mireo_Vector_2{ Test_GetMiddle( xList ).x, fTop + xList.GetLineSpacing() / 2 };
        fTop += float( xRow.GetLineCount( xList.GetExtents() ) ) * xList.GetLineSpacing();
    }
    return std::nullopt;
}

std::vector<std::string> Test_ReadMenu()
{
    const Tovak_Menu* const pxMenu = Tovak_Menu_System::FindMenu( Tovak_Menu_System::GetCurrentMenuId() );
    const Mireo_Menu* const pxShown = pxMenu ? pxMenu->m_pxMenu.get() : Mireo_Menu_System::GetCurrentMenu(); // that is the map
    std::vector<std::string> axLines = { pxMenu ? "menu " + std::to_string( pxMenu->m_eMenuId ) + " layer " +
                                                      std::to_string( Tovak_Menu_System::GetCurrentLayer() )
                                                : "menu none" };
    if ( !pxShown )
        return axLines;
    for ( const auto& pxItem : pxShown->GetItems() )
    {
        const bool bSelected = pxItem.get() == pxShown->GetSelectedItem();
        const std::string xText = GetItemText( *pxItem );
        if ( !pxItem->m_bHidden && ( bSelected || !xText.empty() ) )
            axLines.push_back( ( bSelected ? "> " : pxItem->m_bEnabled ? "  " : "- " ) + xText );
    }
    return axLines;
}

std::optional<Mireo_Vector_2> Test_FindMenuText( const std::string& xText )
{
    const Tovak_Menu* const pxMenu = Tovak_Menu_System::FindMenu( Tovak_Menu_System::GetCurrentMenuId() );
    if ( !pxMenu )
        return std::nullopt;

    for ( const auto& pxItem : pxMenu->m_pxMenu->GetItems() )
    {
        if ( !pxItem->IsEligible() )
            continue;
        if ( const auto* const pxList = dynamic_cast<const Mireo_Menu_ListBox*>( pxItem.get() ) )
        {
            if ( const std::optional<Mireo_Vector_2> xPlace = FindRow( *pxList, xText ) )
                return xPlace;
        }
        else if ( GetItemText( *pxItem ) == xText )
        {
            return Test_GetMiddle( *pxItem );
        }
    }
    return std::nullopt;
}
