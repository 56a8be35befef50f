// The table of pages, and the layers that show them.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Parts.h"

#include "Core/Mireo_Assert.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_System.h"

namespace
{
// Owns the menu pages and the stack of layers that shows them, all in s_xStack. Pages are put into
// one slot per id and built together once they exist. EnterMenu and ExitMenu work on the top
// layer: entering starts from the layer's accepted options, and leaving forward accepts what the
// page has edited. PushLayer hands the working options up to a new layer, and CommitLayer hands
// accepted ones down, from the bottom layer to the game. Entering a page, closing a layer and
// leaving the menus each raise m_uMoves, by which a caller sees that a page has moved on.
struct Stack_State
{
    std::array<std::unique_ptr<Tovak_Menu>, TOVAK_MENU_COUNT> m_apxMenus;
    std::array<bool, TOVAK_MENU_COUNT> m_abMenuFlags{};
    std::array<Tovak_Menu_Layer, Tovak_Menu_System::MAX_LAYERS> m_axLayers;
    int m_iLayer = 0;
    unsigned int m_uMoves = 0;
    Tovak_Menu_Stack::Left m_eLeft = Tovak_Menu_Stack::LEFT_NOT;
};

Stack_State s_xStack;

bool IsMenuId( int iMenu )
{
    return iMenu > TOVAK_MENU_NONE && iMenu < TOVAK_MENU_COUNT;
}

void InitLayer( Tovak_Menu_Layer& xLayer, const Tovak_Game_Options& xOptions )
{
    // Clears the page ids, dialog number and flags that an earlier use of this layer has left.
    // Both copies then start equal, so the revert in EnterMenu changes nothing on a new layer.
    xLayer = {};
    xLayer.m_xOptionsSnapshot = xOptions;
    xLayer.m_xWorkingOptions = xOptions;
}
}

// ---- Pages

Tovak_Menu* Tovak_Menu_System::CreateMenu( Tovak_Menu_Id eMenu )
{
    if ( !MIREO_VERIFY( IsMenuId( eMenu ), "Invalid menu number" ) )
        return nullptr;

    // The result is used without a test, so each id that passes IsMenuId needs an entry in the
    // catalogue.
    const Tovak_Menu_Info& xInfo = *Tovak_Menu_Catalogue::Find( eMenu );
    return xInfo.m_pfnCreate ? AddMenu( eMenu, xInfo.m_pfnCreate() ) : nullptr;
}

Tovak_Menu* Tovak_Menu_System::AddMenu( Tovak_Menu_Id eMenu, std::unique_ptr<Tovak_Menu> pxMenu )
{
    if ( !MIREO_VERIFY( IsMenuId( eMenu ), "Invalid menu number" ) )
        return nullptr;

    std::unique_ptr<Tovak_Menu>& pxSlot = s_xStack.m_apxMenus[eMenu];
    // When the slot is taken, the page already there is returned and the new one is deleted with
    // the parameter.
    if ( MIREO_VERIFY( !pxSlot, "Menu already created" ) )
    {
        const Tovak_Menu_Info& xInfo = *Tovak_Menu_Catalogue::Find( eMenu );
        pxSlot = std::move( pxMenu );
        pxSlot->m_eMenuId = eMenu;
        pxSlot->m_eBackMenu = xInfo.m_eBack;
        pxSlot->m_eNextMenu = xInfo.m_eNext;
    }
    return pxSlot.get();
}

Tovak_Menu* Tovak_Menu_System::FindMenu( Tovak_Menu_Id eMenu )
{
    return IsMenuId( eMenu ) ? s_xStack.m_apxMenus[eMenu].get() : nullptr;
}

Tovak_Menu* Tovak_Menu_System::GetMenu( Tovak_Menu_Id eMenu )
{
    Tovak_Menu* const pxMenu = FindMenu( eMenu );
    MIREO_ASSERT( pxMenu, "Menu does not exist!" );
    return pxMenu;
}

Mireo_Menu* Tovak_Menu_System::GetEngineMenu( Tovak_Menu_Id eMenu )
{
    const Tovak_Menu* const pxMenu = FindMenu( eMenu );
    return MIREO_VERIFY( pxMenu, "Menu does not yet exist!" ) ? pxMenu->m_pxMenu.get() : nullptr;
}

void Tovak_Menu_System::SetMenuFlag( Tovak_Menu_Id eMenu, bool bFlag )
{
    // An unchanged flag ends here, so OnMenuFlag runs only when the flag goes from false to true.
    // The flag is kept even while the id has no page.
    if ( !IsMenuId( eMenu ) || s_xStack.m_abMenuFlags[eMenu] == bFlag )
        return;

    s_xStack.m_abMenuFlags[eMenu] = bFlag;
    if ( Tovak_Menu* const pxMenu = FindMenu( eMenu ); pxMenu && bFlag )
        pxMenu->OnMenuFlag();
}

void Tovak_Menu_System::SetTransit( Tovak_Menu_Id eBack, Tovak_Menu_Id eNext )
{
    // EnterMenu copies both ids to the layer, so they must be set before the transit page is
    // entered; a layer that already shows it keeps its old copies.
    if ( Tovak_Menu* const pxTransit = GetMenu( TOVAK_MENU_PC_TRANSIT ) )
    {
        pxTransit->m_eBackMenu = eBack;
        pxTransit->m_eNextMenu = eNext;
    }
}

void Tovak_Menu_System::EnterMenu( Tovak_Menu_Id eMenu, bool bBack )
{
    Tovak_Menu* const pxMenu = FindMenu( eMenu );
    if ( !MIREO_VERIFY( pxMenu, "NULL MENU" ) )
        return;

    // Drops what the last page on this layer edited without accepting. After a forward exit both
    // copies are equal, so nothing is lost.
    RevertOptionsForMenu();
    Tovak_Menu_Layer& xLayer = Tovak_Menu_Stack::Top();
    xLayer.m_eMenu = eMenu;
    xLayer.m_eBackMenu = pxMenu->m_eBackMenu;
    xLayer.m_eNextMenu = pxMenu->m_eNextMenu;
    xLayer.m_bUpdated = false;
    Mireo_Menu_System::SetMenu( pxMenu->m_pxMenu.get() );

    // OnEnter may itself move to another page. The counter then differs, and the automatic
    // operation of this page, which is no longer the one shown, is left out.
    const unsigned int uMoves = ++s_xStack.m_uMoves;
    pxMenu->OnEnter( bBack );
    if ( s_xStack.m_uMoves == uMoves )
        pxMenu->RunAutoOperationOnEnter();
}

void Tovak_Menu_System::ExitMenu( Tovak_Menu_Id eMenu, bool bBack )
{
    Tovak_Menu* const pxMenu = FindMenu( eMenu );
    Tovak_Menu_Layer& xLayer = Tovak_Menu_Stack::Top();
    if ( !MIREO_VERIFY( pxMenu, "Trying to exit a menu that doesn't exist" ) ||
         !MIREO_VERIFY( eMenu == xLayer.m_eMenu, "Trying to exit a menu that isn't the current menu" ) )
        return;

    // A page that was entered but left before its first update gets no OnLeave.
    if ( xLayer.m_bUpdated )
        pxMenu->OnLeave( bBack );
    if ( !bBack )
    {
        // Comes before the copy, so that what OnAccept writes to the working options is accepted
        // with the rest.
        pxMenu->OnAccept();
        xLayer.m_xOptionsSnapshot = xLayer.m_xWorkingOptions;
    }
    pxMenu->OnExit();
    pxMenu->ExitItems( bBack );
    pxMenu->RunAutoOperationOnExit();
}

int Tovak_Menu_System::GetCurrentLayer()
{
    return s_xStack.m_iLayer;
}

Tovak_Menu_Id Tovak_Menu_System::GetMenuOnLayer( int iLayer )
{
    if ( !MIREO_VERIFY( iLayer >= 0 && iLayer <= s_xStack.m_iLayer, "Bad layer index" ) )
        return TOVAK_MENU_NONE;
    return s_xStack.m_axLayers[iLayer].m_eMenu;
}

Tovak_Game_Options& Tovak_Menu_System::GetOptionsForMenu()
{
    return Tovak_Menu_Stack::Top().m_xWorkingOptions;
}

void Tovak_Menu_System::RevertOptionsForMenu()
{
    GetOptionsForMenu() = Tovak_Menu_Stack::Top().m_xOptionsSnapshot;
}

void Tovak_Menu_Stack::Clear()
{
    s_xStack = {};
}

// All exist before the first is built, so that a page may reach for another whatever their order.
void Tovak_Menu_Stack::BuildPages()
{
    for ( const std::unique_ptr<Tovak_Menu>& pxMenu : s_xStack.m_apxMenus )
    {
        if ( pxMenu )
            pxMenu->Build();
    }
}

void Tovak_Menu_Stack::UpdateFlaggedPages()
{
    for ( int iMenu = 0; iMenu < TOVAK_MENU_COUNT; ++iMenu )
    {
        if ( s_xStack.m_abMenuFlags[iMenu] && s_xStack.m_apxMenus[iMenu] )
            s_xStack.m_apxMenus[iMenu]->UpdateFlagged();
    }
}

Tovak_Menu_Layer& Tovak_Menu_Stack::Top()
{
    return s_xStack.m_axLayers[s_xStack.m_iLayer];
}

Tovak_Menu_Layer* Tovak_Menu_Stack::FindBelow()
{
    return s_xStack.m_iLayer > 0 ? &s_xStack.m_axLayers[s_xStack.m_iLayer - 1] : nullptr;
}

Tovak_Menu* Tovak_Menu_Stack::GetTopMenu()
{
    return s_xStack.m_apxMenus[Top().m_eMenu].get();
}

unsigned int Tovak_Menu_Stack::GetMoves()
{
    return s_xStack.m_uMoves;
}

void Tovak_Menu_Stack::NoteMove()
{
    ++s_xStack.m_uMoves;
}

void Tovak_Menu_Stack::Leave( Left eLeft )
{
    s_xStack.m_eLeft = eLeft;
    NoteMove();
}

Tovak_Menu_Stack::Left Tovak_Menu_Stack::GetLeft()
{
    return s_xStack.m_eLeft;
}

void Tovak_Menu_Stack::InitialiseBottomLayer()
{
    InitLayer( s_xStack.m_axLayers[0], Tovak_Menu_Text_System::GetGameOptions() );
}

void Tovak_Menu_Stack::PushLayer()
{
    if ( !MIREO_VERIFY( s_xStack.m_iLayer + 1 < Tovak_Menu_System::MAX_LAYERS, "Out of menu layers" ) )
        return;

    // Takes the working options, so the new layer also sees edits that the page below has not
    // accepted yet. This must come before the index is raised, while Top is still the layer below.
    InitLayer( s_xStack.m_axLayers[s_xStack.m_iLayer + 1], Top().m_xWorkingOptions );
    ++s_xStack.m_iLayer;
}

void Tovak_Menu_Stack::CommitLayer()
{
    // Hands down the snapshot, not the working copy, so edits of a page that was left by going
    // back don't get through. From layer 1 it goes to the working options of layer 0, which still
    // has to accept it; from layer 0 it goes to the game's options.
    Tovak_Menu_Layer* const pxBelow = FindBelow();
    ( pxBelow ? pxBelow->m_xWorkingOptions : Tovak_Menu_Text_System::GetGameOptions() ) = Top().m_xOptionsSnapshot;
}

void Tovak_Menu_Stack::LeaveTopMenu( bool bBack )
{
    if ( GetTopMenu() )
        Tovak_Menu_System::ExitMenu( Top().m_eMenu, bBack );
}

bool Tovak_Menu_Stack::CloseTopLayer( bool bBack, bool bCommit )
{
    if ( !MIREO_VERIFY( s_xStack.m_iLayer > 0, "Cannot down layer from bottom" ) )
        return false;

    LeaveTopMenu( bBack );
    if ( s_xStack.m_iLayer == 0 ) // the page has closed its layer itself, on its way out
        return false;

    if ( bCommit )
        CommitLayer();
    // Needs the number of the closing layer, so it comes before the index is lowered.
    Tovak_Menu_Dialogs::OnLayerClosed( s_xStack.m_iLayer );
    --s_xStack.m_iLayer;
    NoteMove();

    // The page below is only shown again, not entered: EnterMenu would revert its working options
    // and so lose what CommitLayer has just handed down.
    if ( const Tovak_Menu* const pxBelow = GetTopMenu() )
        Mireo_Menu_System::SetMenu( pxBelow->m_pxMenu.get() );
    return true;
}

void Tovak_Menu_Stack::CloseLayersAbove( int iLayer, bool bBack, bool bCommit )
{
    // The index is read afresh each time, as a page may close layers itself on its way out. iLayer
    // must be at least 0: the bottom layer can't be closed, and the loop would not end.
    while ( s_xStack.m_iLayer > iLayer )
        CloseTopLayer( bBack, bCommit );
}
