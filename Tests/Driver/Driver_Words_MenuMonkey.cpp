// Somebody who presses everything in the menus, and confirms it.

#include "Core/Tovak_Core.h"
#include "Driver/Driver.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Button.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_System.h"

#include <random>
#include <set>

namespace
{
constexpr const char* s_aszArrows[] = { "Up", "Down", "Left", "Right" };
constexpr const char* s_aszOtherKeys[] = { "Backspace", "Delete", "Home", "End", "Tab", "Space", "F1", "F5", "F9", "a", "7" };

// Each step looks at the state of the program anew and picks something that fits it. Nearly all
// commands go through Run(), which keeps the trail for a failure, and those that confirm go
// through Confirm() first.
class MenuMonkey
{
public:
    void Play( int iSteps )
    {
        // The failure is thrown again with the trail added, as the steps are random and the
        // message alone wouldn't tell how he got there. The list of pages is then not printed.
        try
        {
            for ( int iStep = 0; iStep < iSteps; ++iStep )
                DoSomething();
        }
        catch ( const Driver_Failure& xFailure )
        {
            throw Driver_Failure( xFailure.what() + ( ", after" + m_xLastWords ) );
        }
        PrintPagesSeen();
    }

private:
    int Pick( int iChoices ) { return int( m_xRandom() % unsigned( iChoices ) ); }
    // The length comes from the array's type, so the pick can't leave the array when keys are
    // added to it.
    template <size_t N> const char* PickKey( const char* const ( &aszKeys )[N] ) { return aszKeys[Pick( N )]; }

    void DoSomething()
    {
        // Menus are asked about first, so a page that is open over a running game is used like any
        // other. In the last case a frame has to pass, or the remaining steps would be spent
        // without the program getting any further.
        if ( Tovak_Menu_System::AreMenusActive() )
            UseMenus();
        else if ( Tovak_Core::GetState() == TOVAK_CORE_STATE_BRIEFING )
            PressKey( "Return" );
        else if ( Tovak_Game_Core::IsStarted() )
            PlayOn();
        else
            Driver::Frame();
    }

    void Run( const std::string& xWords )
    {
        constexpr size_t LONGEST_TRAIL = 300;
        // Written before the command runs, so the number is that of the page where it was given,
        // not of the one it led to.
        m_xLastWords += " [" + std::to_string( Tovak_Menu_System::GetCurrentMenuId() ) + " " + xWords + "]";
        // Keeps the last 300 characters: of 340 the first 40 go, of 120 none. The min() keeps the
        // unsigned subtraction from wrapping round.
        m_xLastWords.erase( 0, m_xLastWords.size() - std::min( m_xLastWords.size(), LONGEST_TRAIL ) );
        Driver::Run( xWords );
    }

    void UseMenus()
    {
        m_xPagesSeen.insert( Tovak_Menu_System::GetCurrentMenuId() );
        // The limits add up: 35 in 100 are arrows, 20 Return, 7 Escape, 23 the mouse, 5 text, 5
        // other keys and 5 the wheel. The text is one character from '!' to '~', repeated 1 to 30
        // times, and the wheel turns by -3 to 3.
        const int iChance = Pick( 100 );
        if ( iChance < 35 )
            PressKey( PickKey( s_aszArrows ) );
        else if ( iChance < 55 )
            Confirm( "key Return" );
        else if ( iChance < 62 )
            PressKey( "Escape" );
        else if ( iChance < 85 )
            PointAtSomething();
        else if ( iChance < 90 )
            Run( "type " + std::string( 1 + Pick( 30 ), char( '!' + Pick( 94 ) ) ) );
        else if ( iChance < 95 )
            PressKey( PickKey( s_aszOtherKeys ) );
        else
            Run( "wheel " + std::to_string( Pick( 7 ) - 3 ) );
    }

    void PressKey( const std::string& xKey ) { Run( "key " + xKey ); }

    void PointAtSomething()
    {
        const Mireo_Menu* const pxMenu = Mireo_Menu_System::GetCurrentMenu();
        if ( !pxMenu || pxMenu->GetItems().empty() )
            return Driver::Frame();
        // Any item may be chosen, even one that can't be selected.
        const Mireo_ScreenRectangle xPlace = pxMenu->GetItems()[Pick( int( pxMenu->GetItems().size() ) )]->GetExtents();
        const auto fnWithin = [this]( float fFrom, float fTo ) {
            return std::to_string( std::clamp( std::lerp( fFrom, fTo, float( Pick( 101 ) ) / 100.0f ), 0.0f, 1.0f ) );
        };
        Run( "point " + fnWithin( xPlace.m_fLeft, xPlace.m_fRight ) + " " + fnWithin( xPlace.m_fTop, xPlace.m_fBottom ) );
        // Confirm() judges by the selected item, so the selection has to match the pointer before
        // it is asked. The menu is fetched again, because the page may have changed while the
        // pointer moved.
        if ( Mireo_Menu* const pxPointedAt = Mireo_Menu_System::GetCurrentMenu() )
            pxPointedAt->SelectItemAt( Mireo_Menu_System::GetPointerPosition() ); // as the click will
        Confirm( "button 1" );
    }

    // Only the way out of the program is not for him: the main menu's "Quit".
    void Confirm( const std::string& xCommand )
    {
        const Mireo_Menu* const pxMenu = Mireo_Menu_System::GetCurrentMenu();
        // A null selection passes through the cast as null, and an item that is no button becomes
        // null as well; both are confirmed like anything harmless.
        const auto* const pxButton = pxMenu ? dynamic_cast<const Tovak_Menu_Item_Button*>( pxMenu->GetSelectedItem() ) : nullptr;
        const std::optional<Tovak_Menu_Operation> xOperation = pxButton ? pxButton->GetOperation() : std::nullopt;
        const bool bLeaves = xOperation && xOperation->GetCode() == TOVAK_MENU_OP_LEAVE_ALL;
        // The operation alone doesn't decide: on other pages he may use it.
        if ( bLeaves && Tovak_Menu_System::GetCurrentMenuId() == TOVAK_MENU_MAIN )
            return PressKey( "Escape" );
        Run( xCommand );
    }

    void PlayOn()
    {
        // Outside a networked game, 0 completes the mission and 1 fails it, so one step in six
        // ends it. The other steps press Escape twice as often as Tab.
        const int iChance = Pick( 12 );
        if ( iChance < 2 && !Tovak_Game_Mode::IsGameNetworked() )
            Run( iChance == 0 ? "end mission completed" : "end mission failed" );
        else
            PressKey( Pick( 3 ) == 0 ? "Tab" : "Escape" );
    }

    void PrintPagesSeen() const
    {
        std::string xList;
        for ( const int iPage : m_xPagesSeen )
            xList += " " + std::to_string( iPage );
        Driver::Print( "pages seen:%s", xList.c_str() );
    }

    std::string m_xLastWords; // with the page where each was said
    std::set<int> m_xPagesSeen;
    // Seed and starting frame together fix the whole walk, so a failure can be repeated with the
    // same script and seed.
    std::mt19937 m_xRandom{ Driver::GetSeed() + uint32_t( Driver::GetFrameCount() ) };
};
}

DRIVER_WORD( "menu-monkey", "STEPS",
             "random keys, clicks and texts in the menus, and through them into games and out again; prints the pages seen" )
{
    MenuMonkey().Play( xArguments.Int() );
}
