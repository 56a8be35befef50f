// A frame of the menus: the fade, the page, the keys, the pointer, and the drawing.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_State.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Input_System.h"
#include "Core/Mireo_Timers.h"
#include "Core/Tovak_Interrupt.h"
#include "Core/Tovak_Platform_Core.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Scene.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Splash_Screen_System.h"
#include "FrontEnd/Tovak_Platform_Menu.h"
#include "Interface/Mireo_Cursor.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_System.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_RenderStates.h"
#include "Sound/Mireo_Sound_System.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr float FADE_LEVELS_PER_SECOND = 5.0f; // 0.2 seconds to black, and 0.2 back
constexpr float OPAQUE_BACKGROUND = -1.0f;

// In the order in which a page gets them.
constexpr uint32_t s_auPressedActions[] = { MIREO_MENU_INPUT_SELECT, MIREO_MENU_INPUT_LEFT, MIREO_MENU_INPUT_RIGHT,
                                            MIREO_MENU_INPUT_UP, MIREO_MENU_INPUT_DOWN };
constexpr uint32_t s_auHeldActions[] = { MIREO_MENU_INPUT_SCROLL_DOWN, MIREO_MENU_INPUT_SCROLL_UP, MIREO_MENU_INPUT_CLICK };

void UpdateFade()
{
    float& fLevel = g_xMenuState.m_fFadeLevel;
    fLevel = std::min( fLevel + FADE_LEVELS_PER_SECOND * Mireo_Timers::GetFrameTime(), Tovak_Menu_State::FADE_END );
    if ( fLevel >= 0.0f )
        g_xMenuState.RunDeferredOperation();
}

void PressBack( Tovak_Menu& xMenu )
{
    const Tovak_Menu_BackKey eKind = xMenu.GetBackKeyKind();
    if ( eKind == TOVAK_MENU_BACK_KEY_NOTHING || !xMenu.m_bAcceptInput ) // Escape is for the gadget that has taken the input
        return;

    if ( eKind == TOVAK_MENU_BACK_KEY_FORWARD )
        MIREO_VERIFY( xMenu.RunStandardCallback( TOVAK_MENU_CALLBACK_FORWARD ), "Forwards operation doesn't exist for menu" );
    else
        MIREO_VERIFY( xMenu.RunStandardCallback( TOVAK_MENU_CALLBACK_BACK ), "Back operation doesn't exist for menu" );
}

void PressStart( Tovak_Menu& xMenu )
{
    if ( xMenu.m_eMenuId == TOVAK_MENU_INGAME && g_xMenuState.m_iLayer == 0 )
    {
        PressBack( xMenu );
        g_xMenuState.m_bQuitRequested = true;
    }
    else if ( xMenu.m_eMenuId == TOVAK_MENU_TITLE )
    {
        xMenu.RunStandardCallback( TOVAK_MENU_CALLBACK_FORWARD );
    }
}

// Once a key has moved the page on, the remaining keys are dropped.
void HandleKeys( Tovak_Menu& xMenu )
{
    const unsigned int uMoves = g_xMenuState.m_uMoves;
    const auto fnStays = [uMoves] { return g_xMenuState.m_uMoves == uMoves; };

    if ( Tovak_Menu_System::IsActionPressed( MIREO_MENU_INPUT_BACK ) )
        PressBack( xMenu );
    if ( fnStays() && Tovak_Menu_System::IsActionPressed( MIREO_MENU_INPUT_START ) )
        PressStart( xMenu );
    if ( xMenu.m_eMenuId == TOVAK_MENU_TITLE )
        return;

    for ( const uint32_t uAction : s_auPressedActions )
    {
        if ( fnStays() && Tovak_Menu_System::IsActionPressed( uAction ) )
            xMenu.HandleInput( uAction );
    }
    for ( const uint32_t uAction : s_auHeldActions )
    {
        if ( fnStays() && Tovak_Menu_System::IsActionHeld( uAction ) )
            xMenu.HandleInput( uAction );
    }
}

void UpdateTopMenu()
{
    Tovak_Menu* const pxMenu = g_xMenuState.GetTopMenu();
    if ( !pxMenu )
        return;

    const unsigned int uMoves = g_xMenuState.m_uMoves;
    if ( !std::exchange( g_xMenuState.Top().m_bUpdated, true ) )
    {
        Tovak_Menu_State::MarkDeadEnds( *pxMenu );
        pxMenu->RefreshItems();
    }
    if ( g_xMenuState.m_uMoves == uMoves )
        pxMenu->Update();
}

void UpdateFlaggedMenus()
{
    for ( int iMenu = 0; iMenu < TOVAK_MENU_COUNT; ++iMenu )
    {
        if ( g_xMenuState.m_abMenuFlags[iMenu] && g_xMenuState.m_apxMenus[iMenu] )
            g_xMenuState.m_apxMenus[iMenu]->UpdateFlagged();
    }
}

void UpdatePages()
{
    const unsigned int uMoves = g_xMenuState.m_uMoves;
    const Tovak_Menu* const pxMenu = g_xMenuState.GetTopMenu();
    if ( !pxMenu || g_xMenuState.HasLeft() )
        return;

    // Until its first update a page doesn't know which of its buttons lead nowhere.
    Mireo_Menu_System::Update( g_xMenuState.Top().m_bUpdated &&
                               ( pxMenu->m_bAcceptInput || g_xMenuState.m_eSet == TOVAK_MENU_SET_POST_MISSION ) );
    if ( g_xMenuState.HasLeft() )
        return;

    // A page that is fading in gets one update, to look right, and then stands still.
    if ( Tovak_Menu_System::IsFading() )
    {
        UpdateFade();
        if ( g_xMenuState.Top().m_bUpdated )
            return;
    }
    UpdateTopMenu();
    UpdateFlaggedMenus();

    // The key that led to a page is not for that page.
    if ( g_xMenuState.m_uMoves == uMoves && !Tovak_Menu_System::IsMoviePlaying() )
        HandleKeys( *g_xMenuState.GetTopMenu() );
    if ( g_xMenuState.m_uMoves == uMoves && !Tovak_Menu_System::IsMoviePlaying() )
        g_xMenuState.ShowQueuedNotice();
}

void UpdatePostMission()
{
    Mireo_Input_System::Update();
    Tovak_Interrupt::Update();
    Mireo_Sound_System::Update();
    Tovak_Menu_System::ChooseMusic( false );
    UpdatePages();
}

void StartScene()
{
    // The engine takes up the first page, so that it appears together with the scene.
    if ( const Tovak_Menu* const pxMenu = g_xMenuState.GetTopMenu() )
        Mireo_Menu_System::Update( pxMenu->m_bAcceptInput );
    Tovak_Menu_Scene::Start();
}

// True when it has had the frame.
bool PrepareScene()
{
    if ( Tovak_Menu_Scene::IsWaitingToLoad() )
        Tovak_Menu_Scene::Load();
    else if ( Tovak_Menu_Scene::IsWaitingToStart() )
        StartScene();
    else
        return false;
    return true;
}

void UpdateFrontEnd()
{
    Mireo_Input_System::Update();
    if ( Mireo_Input_System::IsAnyKeyNewlyPressed() || Mireo_Input_System::IsAnyAxisActive() || g_xMenuState.m_bPointerMoved )
        g_xMenuState.m_fIdleTime = 0.0f;
    Tovak_Menu_System::ChooseMusic( false );

    if ( g_xMenuState.UpdateMovies() || PrepareScene() || g_xMenuState.StartWaitingMovie() )
    {
        UpdateFlaggedMenus();
        return;
    }
    g_xMenuState.m_fIdleTime += Mireo_Timers::GetGameFrameTime();
    Tovak_Platform_Menu::PollFrontEndCharacterLoad();
    Tovak_Interrupt::Update();
    Mireo_Sound_System::Update();
    UpdatePages();
}

void UpdatePointer()
{
    const Mireo_Vector_2 xNow = Mireo_Cursor::GetPosition();
    const Mireo_Vector_2 xBefore = g_xMenuState.m_xPointer.value_or( xNow );
    g_xMenuState.m_bPointerMoved = xNow.x != xBefore.x || xNow.y != xBefore.y;
    g_xMenuState.m_xPointer = xNow;

    int iX, iY;
    Mireo_Cursor::GetPixelPosition( iX, iY );
    Mireo_Menu_System::UpdatePointer( float( iX ), float( iY ), true );
}

float GetFadeOpacity()
{
    const float fDistance = std::abs( g_xMenuState.m_fFadeLevel );
    return 1.0f - fDistance * fDistance * ( 3.0f - 2.0f * fDistance );
}

void RenderPages()
{
    const Tovak_Menu_Id eMenu = g_xMenuState.Top().m_eMenu;
    Mireo_RenderStates::SetDepthWrite( false );
    Mireo_PlatformRender::SetFullScreenViewport();

    // The title's picture is to appear together with the scene.
    const bool bSceneIsComing = Tovak_Menu_Scene::IsWaitingToLoad() || Tovak_Menu_Scene::IsWaitingToStart();
    Tovak_Menu_Splash_Screen_System::DrawBackground( eMenu, OPAQUE_BACKGROUND, eMenu == TOVAK_MENU_TITLE && bSceneIsComing );
    Mireo_PlatformRender::FlushScreenQuads();

    // The engine takes up a new page with its next update.
    const Tovak_Menu* const pxMenu = g_xMenuState.GetTopMenu();
    if ( pxMenu && Mireo_Menu_System::GetCurrentMenu() == pxMenu->m_pxMenu.get() )
    {
        Mireo_Menu_System::RenderCurrentMenu();
        Mireo_Menu_System::RenderCurrentMenuOverlay();
        Mireo_PlatformRender::FlushScreenQuads();
    }
    if ( const float fOpacity = GetFadeOpacity(); fOpacity > 0.0f )
    {
        Tovak_Menu_Splash_Screen_System::DrawBackground( eMenu, fOpacity, true );
        Mireo_PlatformRender::FlushScreenQuads();
    }
    Mireo_Cursor::Draw();
    Mireo_PlatformRender::FlushScreenQuads();
    Mireo_RenderStates::SetDepthWrite( true );
}
}

void Tovak_Menu_System::Update()
{
    // No input is read on the way to black; the frame that reaches it goes on with the new page.
    if ( g_xMenuState.m_xDeferredOperation )
    {
        UpdateFade();
        if ( g_xMenuState.m_xDeferredOperation )
            return;
    }
    if ( !AreMenusActive() || g_xMenuState.HasLeft() )
        return;

    if ( AreInGameMenusActive() )
        UpdatePages();
    else if ( GetOpenSet() == TOVAK_MENU_SET_POST_MISSION )
        UpdatePostMission();
    else
        UpdateFrontEnd();

    if ( !g_xMenuState.m_bSplashRunning )
        UpdatePointer();
}

void Tovak_Menu_System::Render()
{
    if ( AreInGameMenusActive() )
    {
        RenderPages();
        return;
    }
    if ( !AreMenusActive() || IsMoviePlaying() || IsGameStartRequested() || GetCurrentMenuId() == TOVAK_MENU_POST_MISSION_PASS )
        return;

    Mireo_PlatformRender::BeginFrame();
    if ( GetOpenSet() != TOVAK_MENU_SET_REENTRY && Tovak_Menu_Scene::IsRunning() )
        Tovak_Menu_Scene::UpdateAndRender();
    RenderPages();
    Mireo_PlatformRender::EndFrame();
}

bool Tovak_Menu_System::IsActionPressed( uint32_t uAction )
{
    return ( Mireo_Menu_System::GetActions() & uAction ) != 0;
}

bool Tovak_Menu_System::IsActionHeld( uint32_t uAction )
{
    return std::ranges::any_of( Tovak_Platform_Core::GetMenuKeys(), [uAction]( const Mireo_Menu_Key& xKey ) {
        return xKey.m_uActions == uAction && Mireo_Input_System::IsKeyDown( xKey.m_iKey );
    } );
}
