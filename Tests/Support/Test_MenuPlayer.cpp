#include "Support/Test_MenuPlayer.h"

#include "Core/Mireo_Input_System.h"
#include "Core/Tovak_Platform_Core.h"
#include "Input/Mireo_PC_Input.h"
#include "Menus/Mireo_Menu_Screen.h"
#include "Menus/Mireo_Menu_System.h"

Test_MenuPlayer::Test_MenuPlayer( Mireo_Menu& xMenu )
{
    Mireo_Input_System::Initialise();
    Mireo_Menu_System::Reset();
    Mireo_Menu_System::SetKeys( Tovak_Platform_Core::GetMenuKeys() );
    Mireo_Menu_System::s_bPointerEnabled = true;
    Mireo_Menu_System::UpdatePointer( 0.0f, 0.0f, false );
    Mireo_Menu_System::SetMenu( &xMenu );
}

Test_MenuPlayer::~Test_MenuPlayer()
{
    Mireo_Menu_System::Shutdown();
    Mireo_Input_System::Shutdown();
}

void Test_MenuPlayer::RunFrames( int iFrames )
{
    for ( int i = 0; i < iFrames; ++i )
    {
        Test_Clock::Step( 100 );
        Mireo_Input_System::Update();
        Mireo_Menu_System::Update( true );
    }
}

void Test_MenuPlayer::WaitForMenu()
{
    RunFrames( 52 );
}

void Test_MenuPlayer::Tap( int iKey )
{
    if ( !Mireo_Menu_System::GetCurrentMenu() )
        WaitForMenu();
    Mireo_PC_Input::KeyDown( iKey );
    Mireo_PC_Input::KeyUp( iKey );
    RunFrames( 2 );
}

void Test_MenuPlayer::Point( const Mireo_Vector_2& xPlace )
{
    const Mireo_Vector_2 xScreen = Mireo_Menu_Screen::GetSize();
    Mireo_Menu_System::UpdatePointer( xPlace.x * xScreen.x, xPlace.y * xScreen.y, true );
    RunFrames();
}

void Test_MenuPlayer::Click( const Mireo_Vector_2& xPlace )
{
    if ( !Mireo_Menu_System::GetCurrentMenu() )
        WaitForMenu();
    Point( xPlace );
    Tap( MireoKey_MouseLeft );
}
