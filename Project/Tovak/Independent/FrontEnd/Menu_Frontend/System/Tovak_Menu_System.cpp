// The table of pages, and the layers that show them.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_State.h"

#include "Core/Mireo_Assert.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_System.h"

Tovak_Menu_State g_xMenuState;

static bool IsMenuId( int iMenu )
{
    return iMenu > TOVAK_MENU_NONE && iMenu < TOVAK_MENU_COUNT;
}

Tovak_Menu* Tovak_Menu_System::CreateMenu( Tovak_Menu_Id eMenu )
{
    if ( !MIREO_VERIFY( IsMenuId( eMenu ), "Invalid menu number" ) )
        return nullptr;

    const Tovak_Menu_Info& xInfo = *Tovak_Menu_Catalogue::Find( eMenu );
    return xInfo.m_pfnCreate ? AddMenu( eMenu, xInfo.m_pfnCreate() ) : nullptr;
}

Tovak_Menu* Tovak_Menu_System::AddMenu( Tovak_Menu_Id eMenu, std::unique_ptr<Tovak_Menu> pxMenu )
{
    if ( !MIREO_VERIFY( IsMenuId( eMenu ), "Invalid menu number" ) )
        return nullptr;

    std::unique_ptr<Tovak_Menu>& pxSlot = g_xMenuState.m_apxMenus[eMenu];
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
    return IsMenuId( eMenu ) ? g_xMenuState.m_apxMenus[eMenu].get() : nullptr;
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
    if ( !IsMenuId( eMenu ) || g_xMenuState.m_abMenuFlags[eMenu] == bFlag )
        return;

    g_xMenuState.m_abMenuFlags[eMenu] = bFlag;
    if ( Tovak_Menu* const pxMenu = FindMenu( eMenu ); pxMenu && bFlag )
        pxMenu->OnMenuFlag();
}

void Tovak_Menu_System::SetTransit( Tovak_Menu_Id eBack, Tovak_Menu_Id eNext )
{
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

    RevertOptionsForMenu();
    Tovak_Menu_Layer& xLayer = g_xMenuState.Top();
    xLayer.m_eMenu = eMenu;
    xLayer.m_eBackMenu = pxMenu->m_eBackMenu;
    xLayer.m_eNextMenu = pxMenu->m_eNextMenu;
    xLayer.m_bUpdated = false;
    Mireo_Menu_System::SetMenu( pxMenu->m_pxMenu.get() );

    const unsigned int uMoves = ++g_xMenuState.m_uMoves;
    pxMenu->OnEnter( bBack );
    if ( g_xMenuState.m_uMoves == uMoves )
        pxMenu->RunAutoOperationOnEnter();
}

void Tovak_Menu_System::ExitMenu( Tovak_Menu_Id eMenu, bool bBack )
{
    Tovak_Menu* const pxMenu = FindMenu( eMenu );
    Tovak_Menu_Layer& xLayer = g_xMenuState.Top();
    if ( !MIREO_VERIFY( pxMenu, "Trying to exit a menu that doesn't exist" ) ||
         !MIREO_VERIFY( eMenu == xLayer.m_eMenu, "Trying to exit a menu that isn't the current menu" ) )
        return;

    if ( xLayer.m_bUpdated )
        pxMenu->OnLeave( bBack );
    if ( !bBack )
    {
        pxMenu->OnAccept();
        xLayer.m_xOptionsSnapshot = xLayer.m_xWorkingOptions;
    }
    pxMenu->OnExit();
    pxMenu->ExitItems( bBack );
    pxMenu->RunAutoOperationOnExit();
}

int Tovak_Menu_System::GetCurrentLayer()
{
    return g_xMenuState.m_iLayer;
}

Tovak_Menu_Id Tovak_Menu_System::GetMenuOnLayer( int iLayer )
{
    if ( !MIREO_VERIFY( iLayer >= 0 && iLayer <= g_xMenuState.m_iLayer, "Bad layer index" ) )
        return TOVAK_MENU_NONE;
    return g_xMenuState.m_axLayers[iLayer].m_eMenu;
}

Tovak_Game_Options& Tovak_Menu_System::GetOptionsForMenu()
{
    return g_xMenuState.Top().m_xWorkingOptions;
}

void Tovak_Menu_System::RevertOptionsForMenu()
{
    GetOptionsForMenu() = g_xMenuState.Top().m_xOptionsSnapshot;
}

static void InitLayer( Tovak_Menu_Layer& xLayer, const Tovak_Game_Options& xOptions )
{
    xLayer = {};
    xLayer.m_xOptionsSnapshot = xOptions;
    xLayer.m_xWorkingOptions = xOptions;
}

void Tovak_Menu_State::InitialiseBottomLayer()
{
    InitLayer( m_axLayers[0], Tovak_Menu_Text_System::GetGameOptions() );
}

void Tovak_Menu_State::PushLayer()
{
    if ( !MIREO_VERIFY( m_iLayer + 1 < Tovak_Menu_System::MAX_LAYERS, "Out of menu layers" ) )
        return;

    InitLayer( m_axLayers[m_iLayer + 1], Top().m_xWorkingOptions );
    ++m_iLayer;
}

void Tovak_Menu_State::CommitLayer()
{
    Tovak_Game_Options& xBelow =
        m_iLayer > 0 ? m_axLayers[m_iLayer - 1].m_xWorkingOptions : Tovak_Menu_Text_System::GetGameOptions();
    xBelow = Top().m_xOptionsSnapshot;
}

void Tovak_Menu_State::LeaveTopMenu( bool bBack )
{
    if ( GetTopMenu() )
        Tovak_Menu_System::ExitMenu( Top().m_eMenu, bBack );
}

bool Tovak_Menu_State::CloseTopLayer( bool bBack, bool bCommit )
{
    if ( !MIREO_VERIFY( m_iLayer > 0, "Cannot down layer from bottom" ) )
        return false;

    LeaveTopMenu( bBack );
    if ( m_iLayer == 0 ) // the page has closed its layer itself, on its way out
        return false;

    if ( bCommit )
        CommitLayer();
    if ( m_iBackgroundDialogLayer == m_iLayer )
        m_iBackgroundDialogLayer.reset();
    if ( m_iInterruptLayer == m_iLayer )
        m_iInterruptLayer.reset();
    --m_iLayer;
    ++m_uMoves;

    if ( const Tovak_Menu* const pxBelow = GetTopMenu() )
        Mireo_Menu_System::SetMenu( pxBelow->m_pxMenu.get() );
    return true;
}

void Tovak_Menu_State::CloseLayersAbove( int iLayer, bool bBack, bool bCommit )
{
    while ( m_iLayer > iLayer )
        CloseTopLayer( bBack, bCommit );
}
