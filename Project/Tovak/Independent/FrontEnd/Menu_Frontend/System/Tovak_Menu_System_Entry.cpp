// Opening and closing a set of menus.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Parts.h"

#include "Core/Mireo_Assert.h"
#include "Core/Tovak_Core.h"
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_PostMissionPass.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Scene.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Splash_Screen_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"
#include "FrontEnd/Tovak_Platform_Menu.h"
#include "Menus/Mireo_Menu_System.h"
#include "Sound/Mireo_Music.h"

// Opens one set of menus at a time and closes it again. Each way in calls OpenSet, which tears
// down the old set, resets the engine's menu system and creates the pages that belong to the new
// one; only then is a first page entered. The two variables here remember the open set and the
// page it began with, and AreInGameMenusActive tests the first of them for the steps that differ
// in game. Exit tears down without opening anything.
static Tovak_Menu_Set s_eOpenSet = TOVAK_MENU_SET_NONE;
// Stays at none after EnterFrontEnd, and after OpenInGameMenu has shown a pending interrupt,
// because only EnterFirstMenu records a page here.
static Tovak_Menu_Id s_eFirstMenu = TOVAK_MENU_NONE;

static void CloseSet()
{
    Tovak_Menu_Movies::Stop();
    Tovak_Platform_Menu::AbortFrontEndCharacterLoad();
    Mireo_Menu_System::Shutdown(); // first: it points into the pages
    Tovak_Menu_Stack::Clear();
    Tovak_Menu_Fade::Clear();
    Tovak_Menu_Dialogs::Clear();
    Tovak_Menu_Frame::Clear();
    s_eOpenSet = TOVAK_MENU_SET_NONE;
    s_eFirstMenu = TOVAK_MENU_NONE;
    Tovak_Menu_System::s_bTransitionsEnabled = true;
}

static void CreatePages( Tovak_Menu_Set eSet )
{
    for ( const Tovak_Menu_Info& xInfo : Tovak_Menu_Catalogue::GetAll() )
    {
        // m_uSets is a mask of set bits, so one page can belong to several sets.
        if ( xInfo.m_uSets & eSet )
            Tovak_Menu_System::CreateMenu( xInfo.m_eId );
    }
    Tovak_Menu_Stack::BuildPages();
}

void Tovak_Menu_System::OpenSet( Tovak_Menu_Set eSet )
{
    // The old set has to go first, since CloseSet puts s_eOpenSet back to none. The new value must
    // then be in place before AreInGameMenusActive is asked about the camera below.
    CloseSet();
    s_eOpenSet = eSet;

    if ( !AreInGameMenusActive() )
        Tovak_Menu_Scene::SetUpCamera();
    if ( eSet != TOVAK_MENU_SET_REENTRY )
        Tovak_Menu_Splash_Screen_System::PreloadFrontEndTextures();
    if ( eSet == TOVAK_MENU_SET_FRONT_END || eSet == TOVAK_MENU_SET_POST_MISSION )
        Tovak_Menu_Splash_Screen_System::PreloadTextures();

    Mireo_Menu_System::Reset();
    Mireo_Menu_System::s_iSelectSound = TOVAK_MENU_SOUND_SELECT;
    Mireo_Menu_System::s_iMoveSound = TOVAK_MENU_SOUND_MOVE;
    Tovak_Platform_Menu::SetMenuKeys();
    Tovak_Platform_Menu::SetUpPlatformMenus();
    if ( eSet != TOVAK_MENU_SET_REENTRY )
        Tovak_Menu_Text_System::Initialise();

    Tovak_Menu_Stack::InitialiseBottomLayer();
    CreatePages( eSet );
}

void Tovak_Menu_System::EnterFrontEnd( Tovak_Menu_Id eFirstMenu )
{
    OpenSet( TOVAK_MENU_SET_FRONT_END );
    Tovak_Menu_Dialogs::SetInterruptReturnMenu( TOVAK_MENU_MAIN );

    const bool bFirstEntry = eFirstMenu == TOVAK_MENU_TITLE;
    if ( bFirstEntry )
    {
        Tovak_Platform_Menu::StartAvailabilityCheck();
        Tovak_Menu_Splash_Screen_System::PrepareSplash();
        Tovak_Menu_Movies::StartSplash();
    }
    Tovak_Platform_Menu::StartFrontEndCharacterLoad();
    Tovak_Menu_Scene::Request();
    ChooseMusic( bFirstEntry );

    MIREO_ASSERT( bFirstEntry || eFirstMenu == TOVAK_MENU_MAIN || eFirstMenu == TOVAK_MENU_CREDITS,
                  "Parameters not set for this menu system entry point" );
    EnterMenu( eFirstMenu, false );
}

static void EnterFirstMenu( Tovak_Menu_Id eMenu )
{
    s_eFirstMenu = eMenu;
    Tovak_Menu_System::EnterMenu( eMenu, false );
}

void Tovak_Menu_System::OpenInGameMenu( Tovak_Menu_Id eMenu )
{
    OpenSet( TOVAK_MENU_SET_IN_GAME );
    if ( IsInterruptPending() )
        ShowPendingInterrupt();
    else
        EnterFirstMenu( eMenu );
}

void Tovak_Menu_System::OpenIntermapMenus()
{
    OpenSet( TOVAK_MENU_SET_INTERMAP );
    EnterFirstMenu( TOVAK_MENU_INTERMAP );
}

void Tovak_Menu_System::EnterPostMission()
{
    OpenSet( TOVAK_MENU_SET_POST_MISSION );
    const bool bPlayedOut = Tovak_Core::s_bLastMissionPlayedOut;
    // False only when the last mission was both played out and completed. The pass page gets this
    // flag before any page is entered, even when the summary comes first.
    static_cast<Tovak_Menu_PostMissionPass*>( GetMenu( TOVAK_MENU_POST_MISSION_PASS ) )->m_bLeaveToFrontEnd =
        !( bPlayedOut && Tovak_Core::s_bLastMissionCompleted );
    EnterFirstMenu( bPlayedOut ? TOVAK_MENU_POSTMISSION_SUMMARY : TOVAK_MENU_POST_MISSION_PASS );
    ChooseMusic( false );
}

void Tovak_Menu_System::ReenterFrontEnd( Tovak_Menu_Id eFirstMenu )
{
    OpenSet( TOVAK_MENU_SET_REENTRY );
    EnterFirstMenu( eFirstMenu );
}

void Tovak_Menu_System::Exit()
{
    if ( !AreMenusActive() )
        return;

    // This has to be asked before CloseSet, which forgets the open set. For the in-game and
    // intermap sets the music is left alone.
    if ( !AreInGameMenusActive() )
        Mireo_Music::Stop( 0.0f );
    Tovak_Menu_Scene::Stop();
    CloseSet();
}

Tovak_Menu_Set Tovak_Menu_System::GetOpenSet()
{
    return s_eOpenSet;
}

Tovak_Menu_Id Tovak_Menu_System::GetFirstMenu()
{
    return s_eFirstMenu;
}

bool Tovak_Menu_System::AreInGameMenusActive()
{
    return GetOpenSet() == TOVAK_MENU_SET_IN_GAME || GetOpenSet() == TOVAK_MENU_SET_INTERMAP;
}

void Tovak_Menu_System::ShowPlayerModel( bool bShow )
{
    Tovak_Menu_Scene::ShowPlayerModel( bShow );
}
