/*
 * Lets a script wait for the menus, read them and work them with the mouse, and look at the
 * profiles and the screen size. The words that wait hand Driver::RunUntil a condition and a number
 * of frames. Those that use the mouse turn a place, in fractions of the screen, into a relative
 * movement in pixels, and a click is only made once that movement has run. A step that can't be
 * done ends in a Driver_Failure.
 */
#include "Driver/Driver.h"

#include "Core/Mireo_Os.h"
#include "Core/Mireo_Windows.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Scene.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Splash_Screen_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Game/Tovak_ProfileData.h"
#include "Interface/Mireo_Cursor.h"
#include "Menus/Mireo_Menu.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Support/Test_MenuTexts.h"

#include <set>

// Turns a failed script into an exception, so that "click" doesn't press the button after a
// movement that failed.
static void RunWords( const std::string& xScript )
{
    std::istringstream xLines( xScript );
    if ( !Driver::RunScript( xLines ) )
        throw Driver_Failure( "a step of it has failed" );
}

static void PointAt( const Mireo_Vector_2& xPlace )
{
    // The movement is relative: from 0.25 to 0.75 across a window 800 wide it is 400. The two
    // frames after it let the pointer arrive before the caller goes on.
    const Mireo_Vector_2 xWay = xPlace - Mireo_Cursor::GetPosition();
    const Mireo_Windows::Rectangle xWindow = Mireo_Windows::GetRectangle();
    RunWords( "move " + std::to_string( std::lround( xWay.x * float( xWindow.m_iWidth ) ) ) + " " +
              std::to_string( std::lround( xWay.y * float( xWindow.m_iHeight ) ) ) + "\nframes 2" );
}

DRIVER_WORD( "skip splash", "", "at the start of a script: on to the title page, without notice and movies" )
{
    constexpr int iFRAMES = 5;
    // Waits for a movie to play before stopping it, then for it to be gone.
    Driver::RunUntil( iFRAMES, Tovak_Menu_System::IsMoviePlaying );
    Tovak_Menu_Splash_Screen_System::StopSplash();
    Driver::RunUntil( iFRAMES, [] { return !Tovak_Menu_System::IsMoviePlaying(); } );
}

DRIVER_WORD( "until text", "FRAMES TEXT", "runs until a line of `print menu` has this text in it" )
{
    // Read in a statement of its own, because C++ doesn't fix the order in which the arguments of
    // a call are evaluated. The text is whatever is left after it.
    const int iFrames = xArguments.Int();
    Driver::RunUntil( iFrames, [xText = xArguments.Rest()] {
        return std::ranges::any_of( Test_ReadMenu(), [&]( const std::string& x ) { return x.find( xText ) != x.npos; } );
    } );
}

DRIVER_WORD( "until menu", "N FRAMES", "runs until this page is shown and takes input: no fade, splash or movie" )
{
    // At 60 frames a second this is 30, and the page must then be seen in 31 frames running.
    const int iQuietFrames = Driver::GetFramesPerSecond() / 2; // where something can be lost, nothing decides before
    const int iMenu = xArguments.Int();
    bool bSceneWasComing = false;
    int iFramesShown = 0;
    const auto fnIsShown = [&] {
        // The page has its first update in the frame after the scene has started.
        const bool bSceneIsComing = Tovak_Menu_Scene::IsWaitingToLoad() || Tovak_Menu_Scene::IsWaitingToStart();
        // The exchange stands on the left so that it runs every time: it returns the last frame's
        // value and stores this one's. The first frame after the scene has come is therefore still
        // refused.
        if ( std::exchange( bSceneWasComing, bSceneIsComing ) || bSceneIsComing )
            return false;

        const Tovak_Menu* const pxMenu = Tovak_Menu_System::FindMenu( Tovak_Menu_System::GetCurrentMenuId() );
        return pxMenu && pxMenu->m_eMenuId == iMenu && pxMenu->m_pxMenu->IsActive() && !Tovak_Menu_System::IsFading() &&
               !Tovak_Menu_System::IsMoviePlaying();
    };
    // The quiet frames are added to the limit, so they don't use up the script's own. With 10 and
    // 30, a page that is up from the 10th frame has its 31 by the 40th.
    Driver::RunUntil( xArguments.Int() + iQuietFrames, [&] {
        // A single frame in which the page isn't ready starts the count again.
        iFramesShown = fnIsShown() ? iFramesShown + 1 : 0;
        return iFramesShown > iQuietFrames;
    } );
}

DRIVER_WORD( "print menu", "",
             "id and layer, then a line per text shown: '> ' before the selected one, '- ' before a disabled one" )
{
    for ( const std::string& xLine : Test_ReadMenu() )
        Driver::Print( "%s", xLine.c_str() );
}

DRIVER_WORD( "print profiles", "", "how many the game holds, how many files of them are in the home folder, and their names" )
{
    // Has to come before the files are counted, or a profile still being saved could be missing
    // from them.
    Tovak_Game_Profile_Manager::FinishSaving();
    int iFiles = 0;
    // With an error code, a folder that doesn't exist gives an empty walk and 0 files instead of
    // an exception.
    std::error_code xNoFolderYet;
    for ( const auto& xEntry : std::filesystem::recursive_directory_iterator( Mireo_Os::GetUserFolder(), xNoFolderYet ) )
        iFiles += xEntry.path().filename() == "prof.prf";

    // Sorted, so the output doesn't depend on the order of the profiles, and a multiset, so that
    // two of the same name count as two.
    std::multiset<std::string> xNames;
    for ( int i = 0; i < Tovak_Game_Profile_Manager::GetNumberOfProfiles(); ++i )
        xNames.insert( Test_Narrow( Tovak_Game_Profile_Manager::GetProfile( i )->m_wszName ) );

    std::string xList;
    for ( const std::string& xName : xNames )
        xList += ( xList.empty() ? ": " : ", " ) + xName;
    Driver::Print( "%zu profiles in %d files%s", xNames.size(), iFiles, xList.c_str() );
}

DRIVER_WORD( "point", "X Y", "moves the mouse until the pointer is there, in fractions of the screen; three frames" )
{
    // X is taken before Y here; a braced list is evaluated from left to right, but this keeps the
    // order plain.
    const float fX = xArguments.Float();
    PointAt( { fX, xArguments.Float() } );
}

DRIVER_WORD( "click", "TEXT", "moves the mouse to the page's button or row with this text, and clicks" )
{
    const std::optional<Mireo_Vector_2> xPlace = Test_FindMenuText( xArguments.Rest() );
    if ( !xPlace )
        throw Driver_Failure( "nothing with this text can be selected" );
    PointAt( *xPlace );
    RunWords( "button 1" );
}

DRIVER_WORD( "goto menu", "N", "goes forwards to this page, as a button would" )
{
    Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_GOTO, xArguments.Int() } );
}

DRIVER_WORD( "resize", "W H", "gives the screen this size" )
{
    // The width needs its own statement, as in a call the height could be read first.
    const int iWidth = xArguments.Int();
    if ( !Mireo_PlatformRender::SetVideoMode( iWidth, xArguments.Int(), false ) )
        throw Driver_Failure( "the screen can't have this size" );
}
