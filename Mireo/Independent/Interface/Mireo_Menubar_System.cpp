/*
 * Keeps the menus in sections and works out their layout afresh whenever it is needed, so nothing
 * has to be told when a menu or an entry is added. Update and Render walk the titles with the same
 * function, and so agree on where they are. Update chooses the open menu and keeps a pointer to it
 * with its left edge; its entries are placed, measured and hit from these two. Owners reserve a
 * section first and add menus to it by its number.
 */
#include "Interface/Mireo_Menubar_System.h"

#include "Core/Mireo_String.h"
#include "Interface/Mireo_Cursor.h"
#include "Interface/Mireo_Gadget.h"
#include "Interface/Mireo_Interface.h"

#include <list>

namespace
{
constexpr uint32_t MENUBAR_OPAQUE = 0xFF000000, MENUBAR_HALF = 0x7F000000, MENUBAR_YELLOW = 0xFFFF00;
constexpr float MENUBAR_TITLE_MARGIN = 2.0f, MENUBAR_ENTRY_MARGIN = 3.0f; // cells
constexpr float MENUBAR_ENTRY_ROWS = 1.5f, MENUBAR_PADDING = 0.5f;

struct Menubar_State
{
    // Lists, because the pointers that AddMenu hands out, and m_pxOpenMenu, must survive the
    // adding of further menus.
    std::array<std::list<Mireo_Menubar_Menu>, MIREO_MAX_NO_OF_MENUBAR_SECTIONS> m_axSections;
    int m_iSections = 0;
    bool m_bOpen = false;
    const Mireo_Menubar_Menu* m_pxOpenMenu = nullptr;
    float m_fOpenMenuX = 0.0f;
};
Menubar_State s_xMenubar;

bool Menubar_CheckHandle( int handle )
{
    return MIREO_VERIFY( handle >= 0 && handle < MIREO_MAX_NO_OF_MENUBAR_SECTIONS,
                         "handle>=0 && handle<MIREO_MAX_NO_OF_MENUBAR_SECTIONS" );
}

// With fnVisit( menu, its left edge, its title's width ).
void Menubar_ForEachMenu( auto fnVisit )
{
    float fX = 0.0f;
    for ( const auto& axMenus : s_xMenubar.m_axSections )
    {
        for ( const Mireo_Menubar_Menu& xMenu : axMenus )
        {
            // One cell of margin on either side. Titles of 4 and 6 letters take 6 and 8 cells, so
            // three menus begin at 0, 6 and 14.
            const float fWidth = static_cast<float>( xMenu.m_xTitle.size() ) + MENUBAR_TITLE_MARGIN;
            fnVisit( xMenu, fX, fWidth );
            fX += fWidth;
        }
    }
}

float Menubar_GetOpenWidth()
{
    size_t uLongest = 0;
    for ( const auto& xEntry : s_xMenubar.m_pxOpenMenu->m_axEntries )
        uLongest = std::max( uLongest, xEntry.m_xName.size() );
    // Two cells for the blank and the tick before the name, and one after it.
    return static_cast<float>( uLongest ) + MENUBAR_ENTRY_MARGIN;
}

Mireo_Vector_2 Menubar_GetEntryPlace( size_t uEntry )
{
    // Entries begin at rows 2.5, 4 and 5.5. To the pointer they are one row high, so the half row
    // between two of them belongs to neither.
    return { s_xMenubar.m_fOpenMenuX,
             Mireo_Interface::MENUBAR_ROWS + MENUBAR_PADDING + MENUBAR_ENTRY_ROWS * static_cast<float>( uEntry ) };
}

bool Menubar_IsEnabled( const Mireo_Menubar_Menu::Entry& xEntry )
{
    return !xEntry.m_fnIsEnabled || xEntry.m_fnIsEnabled();
}

// Null for none, and for one that is disabled.
const Mireo_Menubar_Menu::Entry* Menubar_FindEntryUnderPointer()
{
    for ( size_t u = 0; s_xMenubar.m_pxOpenMenu && u < s_xMenubar.m_pxOpenMenu->m_axEntries.size(); ++u )
    {
        const auto& xEntry = s_xMenubar.m_pxOpenMenu->m_axEntries[u];
        if ( Mireo_Cursor::IsInTextRect( Menubar_GetEntryPlace( u ), Menubar_GetOpenWidth(), 1.0f ) &&
             Menubar_IsEnabled( xEntry ) )
            return &xEntry;
    }
    return nullptr;
}

void Menubar_RenderOpenMenu()
{
    const auto& axEntries = s_xMenubar.m_pxOpenMenu->m_axEntries;
    // Three entries give 5 rows: the last text ends 4.5 rows below the bar, and half a row is
    // left.
    const float fHeight = MENUBAR_PADDING + MENUBAR_ENTRY_ROWS * static_cast<float>( axEntries.size() );
    Mireo_Interface::DrawFog( { s_xMenubar.m_fOpenMenuX, Mireo_Interface::MENUBAR_ROWS }, { Menubar_GetOpenWidth(), fHeight },
                              MENUBAR_OPAQUE );

    const auto* const pxUnderPointer = Menubar_FindEntryUnderPointer();
    for ( size_t u = 0; u < axEntries.size(); ++u )
    {
        const auto& xEntry = axEntries[u];
        const uint32_t uColour = ( &xEntry == pxUnderPointer ? MENUBAR_OPAQUE : MENUBAR_HALF ) |
                                 ( Menubar_IsEnabled( xEntry ) ? Mireo_Gadget::COLOUR_ENABLED : Mireo_Gadget::COLOUR_DISABLED );
        const char cMark = xEntry.m_fnIsChecked && xEntry.m_fnIsChecked() ? char{ MireoGlyph_Tick } : ' ';
        // The braces make a string of these two characters; in parentheses the blank would be
        // taken for a count.
        Mireo_Gadget::DrawText( Menubar_GetEntryPlace( u ), uColour, ( std::string{ ' ', cMark } + xEntry.m_xName ).c_str() );
    }
}
}

void Mireo_Menubar_System::Reset()
{
    // Pointers to menus are dead after this, and sections are handed out from 0 again.
    s_xMenubar = {};
}

int Mireo_Menubar_System::ReserveSection()
{
    return MIREO_VERIFY( s_xMenubar.m_iSections < MIREO_MAX_NO_OF_MENUBAR_SECTIONS, "Ran out of menu space" )
               ? s_xMenubar.m_iSections++
               : MIREO_INVALID_HANDLE;
}

Mireo_Menubar_Menu* Mireo_Menubar_System::AddMenu( int iSection, std::string xTitle )
{
    return Menubar_CheckHandle( iSection )
               ? &s_xMenubar.m_axSections[iSection].emplace_back( Mireo_Menubar_Menu{ std::move( xTitle ) } )
               : nullptr;
}

Mireo_Menubar_Menu* Mireo_Menubar_System::FindMenu( int iSection, std::string_view xTitle )
{
    if ( !Menubar_CheckHandle( iSection ) )
        return nullptr;
    auto& axMenus = s_xMenubar.m_axSections[iSection];
    const auto xFound = std::ranges::find_if(
        axMenus, [&]( const auto& xMenu ) { return Mireo_String::EqualsIgnoreCase( xMenu.m_xTitle, xTitle ); } );
    return xFound != axMenus.end() ? &*xFound : nullptr;
}

void Mireo_Menubar_System::Update()
{
    const bool bInTopRow = Mireo_Cursor::GetTextPosition().y < 1.0f;
    // The bar is two rows high, but it takes the first of them to open it. It then stays open
    // until a click closes it.
    s_xMenubar.m_bOpen |= bInTopRow;
    if ( !s_xMenubar.m_bOpen )
        return;

    // With the pointer on no title the last choice stands, which lets it move down into the
    // entries.
    Menubar_ForEachMenu( []( const Mireo_Menubar_Menu& xMenu, float fX, float fWidth ) {
        if ( !Mireo_Cursor::IsInTextRect( { fX, 0.0f }, fWidth, Mireo_Interface::MENUBAR_ROWS ) )
            return;
        s_xMenubar.m_pxOpenMenu = &xMenu;
        s_xMenubar.m_fOpenMenuX = fX;
    } );

    const auto* const pxEntry = Menubar_FindEntryUnderPointer();
    if ( pxEntry && Mireo_Input_System::IsKeyPressed( MireoKey_MouseLeft ) )
    {
        // New entries could move the vector's contents, and the function with them, while it runs.
        // The bar stays open afterwards.
        if ( const auto fnAction = pxEntry->m_fnAction ) // a copy: it may add entries
            fnAction();
    }
    else if ( Mireo_Interface::IsEitherButtonPressed() && !bInTopRow )
    {
        // A right click on an entry ends here too, and so does a left click on a disabled one. In
        // the top row the bar would open again at the next update.
        s_xMenubar.m_bOpen = false;
        s_xMenubar.m_pxOpenMenu = nullptr;
    }
}

void Mireo_Menubar_System::Render()
{
    if ( !s_xMenubar.m_bOpen )
        return;

    Mireo_Interface::DrawFog( {}, { Mireo_Interface::GetScreenSize().x, Mireo_Interface::MENUBAR_ROWS }, MENUBAR_OPAQUE );
    Menubar_ForEachMenu( []( const Mireo_Menubar_Menu& xMenu, float fX, float ) {
        const uint32_t uAlpha = &xMenu == s_xMenubar.m_pxOpenMenu ? MENUBAR_OPAQUE : MENUBAR_HALF;
        Mireo_Gadget::DrawText( { fX + MENUBAR_TITLE_MARGIN / 2, MENUBAR_PADDING }, uAlpha | MENUBAR_YELLOW,
                                xMenu.m_xTitle.c_str() );
    } );
    if ( s_xMenubar.m_pxOpenMenu )
        Menubar_RenderOpenMenu();
}

bool Mireo_Menubar_System::IsOpen()
{
    return s_xMenubar.m_bOpen;
}
