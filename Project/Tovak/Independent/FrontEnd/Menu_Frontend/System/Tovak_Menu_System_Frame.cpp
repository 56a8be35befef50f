// A frame of the menus: the fade, the page, the keys, the pointer, and the drawing.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Parts.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Input_System.h"
#include "Core/Mireo_Timers.h"
#include "Core/Tovak_Interrupt.h"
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
constexpr float OPAQUE_BACKGROUND = -1.0f;

// In the order in which a page gets them.
constexpr uint32_t s_auPressedActions[] = { MIREO_MENU_INPUT_SELECT, MIREO_MENU_INPUT_LEFT, MIREO_MENU_INPUT_RIGHT,
                                            MIREO_MENU_INPUT_UP, MIREO_MENU_INPUT_DOWN };
constexpr uint32_t s_auHeldActions[] = { MIREO_MENU_INPUT_SCROLL_DOWN, MIREO_MENU_INPUT_SCROLL_UP };

struct Frame_State
{
    bool m_bPointerMoved = false;
    std::optional<Mireo_Vector_2> m_xPointer; // as last read; in fractions, so that a new screen size is no movement
};

Frame_State s_xFrame;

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
    if ( xMenu.m_eMenuId == TOVAK_MENU_INGAME && Tovak_Menu_System::GetCurrentLayer() == 0 )
    {
        PressBack( xMenu );
        Tovak_Menu_Stack::Leave( Tovak_Menu_Stack::LEFT_TO_QUIT );
    }
    else if ( xMenu.m_eMenuId == TOVAK_MENU_TITLE )
    {
        xMenu.RunStandardCallback( TOVAK_MENU_CALLBACK_FORWARD );
    }
}

// A click beside it leaves the selection where it was, and means nothing to it.
bool IsSelectionClicked( const Tovak_Menu& xMenu )
{
    const Mireo_Menu_Item* const pxSelected = xMenu.m_pxMenu->GetSelectedItem();
    return ( Mireo_Menu_System::GetPressedActions() & MIREO_MENU_INPUT_CLICK ) && pxSelected &&
           Mireo_Menu_Screen::Contains( pxSelected->GetExtents(), Mireo_Menu_System::GetPointerPosition() );
}

// Once a key has moved the page on, the remaining keys are dropped.
void HandleKeys( Tovak_Menu& xMenu )
{
    const unsigned int uMoves = Tovak_Menu_Stack::GetMoves();
    const auto fnStays = [uMoves] { return Tovak_Menu_Stack::GetMoves() == uMoves; };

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
    if ( fnStays() && IsSelectionClicked( xMenu ) )
        xMenu.HandleInput( MIREO_MENU_INPUT_CLICK );
}

void UpdateTopMenu()
{
    Tovak_Menu* const pxMenu = Tovak_Menu_Stack::GetTopMenu();
    if ( !pxMenu )
        return;

    const unsigned int uMoves = Tovak_Menu_Stack::GetMoves();
    if ( !std::exchange( Tovak_Menu_Stack::Top().m_bUpdated, true ) )
    {
        Tovak_Menu_Stack::MarkDeadEnds( *pxMenu );
        pxMenu->RefreshItems();
    }
    if ( Tovak_Menu_Stack::GetMoves() == uMoves )
        pxMenu->Update();
}

void UpdatePages()
{
    const unsigned int uMoves = Tovak_Menu_Stack::GetMoves();
    const Tovak_Menu* const pxMenu = Tovak_Menu_Stack::GetTopMenu();
    if ( !pxMenu || Tovak_Menu_Stack::HasLeft() )
        return;

    // Until its first update a page doesn't know which of its buttons lead nowhere.
    Mireo_Menu_System::Update( Tovak_Menu_Stack::Top().m_bUpdated &&
                               ( pxMenu->m_bAcceptInput || Tovak_Menu_System::GetOpenSet() == TOVAK_MENU_SET_POST_MISSION ) );
    if ( Tovak_Menu_Stack::HasLeft() )
        return;

    // A page that is fading in gets one update, to look right, and then stands still: its items act already, its own keys don't.
    if ( Tovak_Menu_System::IsFading() )
    {
        Tovak_Menu_Fade::Update();
        if ( Tovak_Menu_Stack::Top().m_bUpdated )
        {
            Mireo_Input_System::KeepTypedCharacters();
            return;
        }
    }
    UpdateTopMenu();
    Tovak_Menu_Stack::UpdateFlaggedPages();

    // The key that led to a page is not for that page.
    if ( Tovak_Menu_Stack::GetMoves() == uMoves && !Tovak_Menu_System::IsMoviePlaying() )
        HandleKeys( *Tovak_Menu_Stack::GetTopMenu() );
    if ( Tovak_Menu_Stack::GetMoves() == uMoves && !Tovak_Menu_System::IsMoviePlaying() )
        Tovak_Menu_Dialogs::ShowQueuedNotice();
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
    if ( const Tovak_Menu* const pxMenu = Tovak_Menu_Stack::GetTopMenu() )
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
    const bool bInput =
        Mireo_Input_System::IsAnyKeyNewlyPressed() || Mireo_Input_System::IsAnyAxisActive() || s_xFrame.m_bPointerMoved;
    Tovak_Menu_System::ChooseMusic( false );

    if ( Tovak_Menu_Movies::Update( s_xFrame.m_bPointerMoved ) || PrepareScene() || Tovak_Menu_Movies::StartWaiting() )
    {
        Tovak_Menu_Stack::UpdateFlaggedPages();
        return;
    }
    Tovak_Menu_Movies::CountIdleTime( bInput );
    Tovak_Platform_Menu::PollFrontEndCharacterLoad();
    Tovak_Interrupt::Update();
    Mireo_Sound_System::Update();
    UpdatePages();
}

void UpdatePointer()
{
    const Mireo_Vector_2 xNow = Mireo_Cursor::GetPosition();
    const Mireo_Vector_2 xBefore = s_xFrame.m_xPointer.value_or( xNow );
    s_xFrame.m_bPointerMoved = xNow.x != xBefore.x || xNow.y != xBefore.y;
    s_xFrame.m_xPointer = xNow;

    int iX, iY;
    Mireo_Cursor::GetPixelPosition( iX, iY );
    Mireo_Menu_System::UpdatePointer( float( iX ), float( iY ), true );
}

void RenderPages()
{
    const Tovak_Menu_Id eMenu = Tovak_Menu_Stack::Top().m_eMenu;
    Mireo_RenderStates::SetDepthWrite( false );
    Mireo_PlatformRender::SetFullScreenViewport();

    // The title's picture is to appear together with the scene.
    const bool bSceneIsComing = Tovak_Menu_Scene::IsWaitingToLoad() || Tovak_Menu_Scene::IsWaitingToStart();
    Tovak_Menu_Splash_Screen_System::DrawBackground( eMenu, OPAQUE_BACKGROUND, eMenu == TOVAK_MENU_TITLE && bSceneIsComing );
    Mireo_PlatformRender::FlushScreenQuads();

    // The engine takes up a new page with its next update.
    const Tovak_Menu* const pxMenu = Tovak_Menu_Stack::GetTopMenu();
    if ( pxMenu && Mireo_Menu_System::GetCurrentMenu() == pxMenu->m_pxMenu.get() )
    {
        Mireo_Menu_System::RenderCurrentMenu();
        Mireo_Menu_System::RenderCurrentMenuOverlay();
        Mireo_PlatformRender::FlushScreenQuads();
    }
    if ( const float fOpacity = Tovak_Menu_Fade::GetOpacity(); fOpacity > 0.0f )
    {
        Tovak_Menu_Splash_Screen_System::DrawBackground( eMenu, fOpacity, true );
        Mireo_PlatformRender::FlushScreenQuads();
    }
    Mireo_Cursor::Draw();
    Mireo_PlatformRender::FlushScreenQuads();
    Mireo_RenderStates::SetDepthWrite( true );
}
}

void Tovak_Menu_Frame::Clear()
{
    s_xFrame = {};
}

void Tovak_Menu_System::Update()
{
    // On the way to black nothing acts on the page; the frame that reaches it goes on with the new one.
    if ( Tovak_Menu_Fade::IsGoingDark() )
    {
        Tovak_Menu_Fade::Update();
        if ( Tovak_Menu_Fade::IsGoingDark() )
        {
            if ( !AreInGameMenusActive() ) // else the game has read it
                Mireo_Input_System::Update();
            Mireo_Input_System::KeepTypedCharacters();
            return;
        }
    }
    if ( !AreMenusActive() || Tovak_Menu_Stack::HasLeft() )
        return;

    if ( AreInGameMenusActive() )
        UpdatePages();
    else if ( GetOpenSet() == TOVAK_MENU_SET_POST_MISSION )
        UpdatePostMission();
    else
        UpdateFrontEnd();

    if ( !Tovak_Menu_Movies::IsSplashRunning() )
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
    return ( Mireo_Menu_System::GetHeldActions() & uAction ) != 0;
}
