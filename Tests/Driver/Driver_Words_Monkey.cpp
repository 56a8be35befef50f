// Somebody who presses everything.

#include "Core/Mireo_LOS.h"
#include "Driver/Driver_Hands.h"
#include "Driver/Driver_Marksman.h"
#include "Driver/Driver_Things.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_Human.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Mission_State.h"

#include <random>

namespace
{
constexpr int LONGEST_HOLD = 60, FRAMES_BETWEEN_SAVES = 500;

constexpr Tovak_Item_Type s_aeEverything[] = {
    TOVAK_ITEM_MP40,      TOVAK_ITEM_ONESHOT_LAUNCHER, TOVAK_ITEM_AMMO_PISTOL,       TOVAK_ITEM_AMMO_RIFLE,
    TOVAK_ITEM_AMMO_MP40, TOVAK_ITEM_STICK_GRENADE,    TOVAK_ITEM_PINEAPPLE_GRENADE, TOVAK_ITEM_SMOKE_GRENADE,
    TOVAK_ITEM_KNIFE,     TOVAK_ITEM_MEDKIT,           TOVAK_ITEM_BANDAGE,           TOVAK_ITEM_TNT,
    TOVAK_ITEM_BOMB,      TOVAK_ITEM_TRIPWIRE_GRENADE
};

// Play() is for a game alone and PlayMatch() for a networked one. Both set the keys and the mouse,
// run one frame and then check where everybody is. Keys stay down over many frames by means of a
// counter for each action, which Calmly() clears when a command needs free hands.
class Monkey
{
public:
    void Play( int iFrames )
    {
        // Saves at once, so that a later F9 has something to load.
        Driver::Run( "key F5" );
        for ( int iFrame = 1; iFrame <= iFrames; ++iFrame )
        {
            // An ending mission goes before everything else, and at most one of these happens in a
            // frame. Saves and the like are due at frames 500, 1000 and so on; menus come about
            // once in 400 frames.
            if ( Tovak_Mission_State::IsMissionEnding() )
                Calmly( "key F9" );
            else if ( iFrame % FRAMES_BETWEEN_SAVES == 0 )
                SaveLoadOrRestart();
            else if ( Pick( 400 ) == 0 )
                LookAtMenus();
            PressSomething();
            Driver::Frame();
            CheckEverybody();
        }
        // Lets go of all keys, so that none is still down when the script goes on.
        Calmly( "frames 1" );
    }

    // Nobody saves in a match, and pages come by themselves.
    void PlayMatch( int iFrames )
    {
        for ( int iFrame = 1; iFrame <= iFrames; ++iFrame )
        {
            // About once in 40 frames, whether a page is open or not.
            if ( Pick( 40 ) == 0 )
                Answer( Tovak_Menu_System::AreMenusActive() ? Tovak_Menu_System::GetCurrentMenuId() : TOVAK_MENU_NONE );
            PressSomething();
            Driver::Frame();
            CheckEverybody();
        }
        Calmly( "frames 1" );
    }

private:
    int Pick( int iChoices ) { return int( m_xRandom() % unsigned( iChoices ) ); }

    void PressSomething()
    {
        // A third of the picks are forward on top of its even share, so that he gets about instead
        // of staying on one spot.
        const auto eAction = Tovak_Action( Pick( 3 ) == 0 ? TOVAK_ACTION_FORWARD : Pick( TOVAK_NUMBER_OF_KEY_ACTIONS ) );
        // The menu and the map or scores are never held here; LookAtMenus() and Answer() deal with
        // pages by single keys.
        if ( Pick( 4 ) == 0 && eAction >= TOVAK_ACTION_FORWARD && eAction != TOVAK_ACTION_MENU &&
             eAction != TOVAK_ACTION_MAP_OR_SCORES )
            m_aiFramesToHold[eAction] = 1 + Pick( LONGEST_HOLD );
        // Each action is told its state in every frame. A count of 3 holds the key for three
        // frames and releases it in the fourth; below zero it simply stays released.
        for ( int iAction = TOVAK_ACTION_FORWARD; iAction < TOVAK_NUMBER_OF_KEY_ACTIONS; ++iAction )
            Driver_Hands::Hold( Tovak_Action( iAction ), m_aiFramesToHold[iAction]-- > 0 );

        // The new speed, up to 20 across and 10 up or down, is kept until the next pick, so the
        // view sweeps rather than trembles.
        if ( Pick( 20 ) == 0 )
            m_aiMouse = { Pick( 41 ) - 20, Pick( 21 ) - 10 };
        Driver_Hands::MoveMouse( m_aiMouse[0], m_aiMouse[1] );
    }

    void Calmly( const std::string& xCommand )
    {
        // The counters have to be cleared too, or the next PressSomething() would press the same
        // keys again.
        m_aiFramesToHold = {};
        Driver_Hands::LetGo();
        Driver::Run( xCommand );
    }

    // He keeps his other keys down, and what he leaves is never confirmed.
    void LookAtMenus()
    {
        const std::string xKey = Pick( 2 ) == 0 ? "Escape" : "Tab";
        Driver::Run( "key " + xKey );
        // At most five arrow keys, and none if the key didn't pause the game.
        for ( int iKeys = Pick( 6 ); iKeys > 0 && Tovak_Game_Core::IsPaused(); --iKeys )
            Calmly( std::string( "key " ) + std::array{ "Up", "Down", "Left", "Right" }[Pick( 4 )] );
        // The key that opened the page also closes it, with 24 frames after each try for the pause
        // to end. After 40 tries in vain it is a failure. An ending mission is left to Play(),
        // which loads.
        for ( int iTry = 0; Tovak_Game_Core::IsPaused() && !Tovak_Mission_State::IsMissionEnding(); ++iTry )
        {
            if ( iTry == 40 )
                throw Driver_Failure( "the pause doesn't end" );
            Calmly( "key " + xKey );
            Driver::Run( "frames 24" );
        }
    }

    // Escape also ends a line of chat. Return only where it doesn't lead out of the match.
    void Answer( int iPage )
    {
        const bool bGamesOwn = iPage == TOVAK_MENU_MP_GAME_INFO || iPage == TOVAK_MENU_MP_SCOREBOARD ||
                               iPage == TOVAK_MENU_MP_TEAM_SELECT || iPage == TOVAK_MENU_MP_SKIN_SELECT;
        // On the game's own pages Return is pressed two times in three. On other pages, and one
        // time in ten with none open, it is an arrow or, half the time, Escape.
        if ( bGamesOwn && Pick( 3 ) > 0 )
            Calmly( "key Return" );
        else if ( iPage != TOVAK_MENU_NONE || Pick( 10 ) == 0 )
            Calmly( std::string( "key " ) + std::array{ "Up", "Down", "Escape", "Escape" }[Pick( 4 )] );
    }

    // Saving stands twice, so it has half the chances; loading and restarting have a quarter each.
    void SaveLoadOrRestart() { Calmly( std::array{ "key F5", "key F5", "key F9", "restart mission" }[Pick( 4 )] ); }

    static void CheckEverybody()
    {
        Tovak_ServerEntity_Human::s_xHumanList.ForEach( []( const Tovak_ServerEntity_Human& xHuman ) {
            // The ray towards the ground runs along +y, so this start lies one unit above the
            // position: for y = 5 it is 4. A human whose position is level with the ground
            // therefore still finds it.
            const Mireo_Vector_3 xHips = xHuman.GetPosition() - Mireo_Vector_3{ 0, 1, 0 };
            // The finite test comes first, which keeps a broken position out of the ray test.
            // Inactive humans need no ground, only a finite position.
            if ( !std::isfinite( xHips.MagnitudeSquared() ) ||
                 ( !xHuman.IsInactive() && !Mireo_LOS::TestStaticLOS( { xHips, { 0, 1, 0 } } ).m_bHitWorld ) )
                throw Driver_Failure( std::to_string( xHuman.GetGuid() ) + " has no ground below " + Driver::ToText( xHips ) );
        } );
    }

    std::mt19937 m_xRandom{ Driver::GetSeed() + uint32_t( Driver::GetFrameCount() ) };
    std::array<int, TOVAK_NUMBER_OF_KEY_ACTIONS> m_aiFramesToHold = {};
    std::array<int, 2> m_aiMouse = {};
};
}

DRIVER_WORD( "monkey", "FRAMES",
             "random keys, mouse and menus, and but for a match saves, loads and restarts; VANTAR_FUZZ multiplies the frames" )
{
    const char* const szFactor = std::getenv( "VANTAR_FUZZ" );
    // A factor that is unset, not a number or below 1 counts as 1. With 3, a script's 1000 frames
    // become 3000.
    const int iFrames = xArguments.Int() * std::max( szFactor ? std::atoi( szFactor ) : 1, 1 );
    // Chosen once, before the first frame, and kept for the whole run.
    Tovak_Game_Mode::IsGameNetworked() ? Monkey().PlayMatch( iFrames ) : Monkey().Play( iFrames );
}

DRIVER_WORD( "pack", "", "the player finds one of each kind of weapon and item, and rounds" )
{
    // The amount depends on the order of the enum: types up to TOVAK_ITEM_AMMO_DP28 are given 60,
    // later ones 1.
    for ( const Tovak_Item_Type eItem : s_aeEverything )
        Driver::Run( "give " + std::to_string( eItem ) + ( eItem <= TOVAK_ITEM_AMMO_DP28 ? " 60" : " 1" ) );
}

DRIVER_WORD( "place-at", "NAME", "puts the player at that place of the level" )
{
    Driver::Run( "place " + Driver::ToText( Driver_Thing::Find( xArguments.Word() ).m_xPoint ) + " 0" );
}
