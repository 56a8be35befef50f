#include "Driver/Driver.h"

#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListRows.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Splash_Screen_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Text.h"
#include "Menus/Mireo_Menu_ListBox.h"

// Characters beyond ASCII become '?'.
static std::string Narrow( const Mireo_UnicodeChar* wszText )
{
    std::string xResult;
    for ( const char16_t wc : std::u16string_view( wszText ? wszText : u"" ) )
        xResult += wc == u'\n' ? ' ' : wc < 0x80 ? char( wc ) : '?';
    return xResult;
}

static std::string GetRowText( const Mireo_Menu_ListRow& xRow )
{
    if ( const auto* const pxText = dynamic_cast<const Tovak_Menu_ListRow_Text*>( &xRow ) )
        return Narrow( pxText->GetText() );

    std::string xText;
    const auto* const pxColumns = dynamic_cast<const Tovak_Menu_ListRow_Columns*>( &xRow );
    for ( size_t uColumn = 0; pxColumns && uColumn < Tovak_Menu_ListRow_Columns::MAX_COLUMNS; ++uColumn )
    {
        if ( const std::string xColumn = Narrow( pxColumns->GetText( uColumn ) ); !xColumn.empty() )
            xText += ( xText.empty() ? "" : ", " ) + xColumn;
    }
    return xText;
}

// A list is one line: "Ann | [Bob] | Carl", with the selected row in brackets.
static std::string GetItemText( const Mireo_Menu_Item& xItem )
{
    const auto* const pxText = dynamic_cast<const Mireo_Menu_Item_Text*>( &xItem );
    if ( pxText )
        return Narrow( pxText->GetText() );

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

DRIVER_WORD( "skip splash", "", "at the start of a script: on to the title page, without notice and movies" )
{
    constexpr int iFRAMES = 5;
    Driver::RunUntil( iFRAMES, Tovak_Menu_System::IsMoviePlaying );
    Tovak_Menu_Splash_Screen_System::StopSplash();
    Driver::RunUntil( iFRAMES, [] { return !Tovak_Menu_System::IsMoviePlaying(); } );
}

DRIVER_WORD( "until menu", "N FRAMES", "runs until this page is shown and takes input: no fade, splash or movie" )
{
    const int iMenu = xArguments.Int();
    Driver::RunUntil( xArguments.Int(), [iMenu] {
        const Tovak_Menu* const pxMenu = Tovak_Menu_System::FindMenu( Tovak_Menu_System::GetCurrentMenuId() );
        return pxMenu && pxMenu->m_eMenuId == iMenu && pxMenu->m_pxMenu->IsActive() && !Tovak_Menu_System::IsFading() &&
               !Tovak_Menu_System::IsMoviePlaying();
    } );
}

DRIVER_WORD( "print menu", "",
             "id and layer, then a line per text shown: '> ' before the selected one, '- ' before a disabled one" )
{
    const Tovak_Menu* const pxMenu = Tovak_Menu_System::FindMenu( Tovak_Menu_System::GetCurrentMenuId() );
    if ( !pxMenu )
    {
        Driver::Print( "menu none" );
        return;
    }
    Driver::Print( "menu %d layer %d", pxMenu->m_eMenuId, Tovak_Menu_System::GetCurrentLayer() );
    for ( const auto& pxItem : pxMenu->m_pxMenu->GetItems() )
    {
        const bool bSelected = pxItem.get() == pxMenu->m_pxMenu->GetSelectedItem();
        const std::string xText = GetItemText( *pxItem );
        if ( !pxItem->m_bHidden && ( bSelected || !xText.empty() ) )
            Driver::Print( "%s %s", bSelected ? ">" : pxItem->m_bEnabled ? " " : "-", xText.c_str() );
    }
}
