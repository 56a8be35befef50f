// The course of a running mission: its state, its scores, and saving it.

#include "Driver/Driver.h"

#include "Core/Mireo_Os.h"
#include "Core/Tovak_Core.h"
#include "Core/Tovak_Platform_Core.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "FrontEnd/Tovak_Platform_Menu.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Game/Tovak_Mission_Data.h"
#include "Game/Tovak_Mission_Goal.h"
#include "Game/Tovak_Mission_State.h"
#include "Game/Tovak_Mission_System.h"
#include "LoadAndSave/Mireo_SaveBlock.h"
#include "LoadAndSave/Tovak_Core_Save_Data.h"
#include "LoadAndSave/Tovak_Save_Game.h"
#include "Multiplayer/Tovak_ConsoleMessage_System.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Network/Mireo_Network.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Scoring/Tovak_Score.h"
#include "Scoring/Tovak_Score_System.h"
#include "Support/Test_MenuTexts.h"

#include <chrono>

namespace
{
// Reports on the running mission and saves, loads, restarts and times it. The first player's
// server entity is the way in: GetFirstBody throws when there is none, so some words call it
// merely to make sure that a mission runs. Loading has two paths, one for a started game and one
// for the front end. A quick load or a level load is first requested and then carried out by the
// frames that follow, which is why the timing word runs frames itself.
Tovak_ServerEntity_Player& GetFirstBody()
{
    Tovak_ServerEntity_Player* const pxBody = Tovak_ServerEntity_Player::FindByGuid( MIREO_GUID_PLAYER_START );
    if ( !pxBody )
        throw Driver_Failure( "no mission runs" );
    return *pxBody;
}

// The profile in the first slot of the client. The call before it is there for its exception: the
// slots are read only once a mission is known to run.
int GetRunningProfile()
{
    GetFirstBody();
    return ( *Tovak_Game_Client::s_aiProfileSlots )[0];
}

// Milliseconds with their fraction, from a clock that never goes back. An exception from the work
// passes through, and then there is no time.
double TakeTime( const std::function<void()>& fnWork )
{
    const auto xStart = std::chrono::steady_clock::now();
    fnWork();
    return std::chrono::duration<double, std::milli>( std::chrono::steady_clock::now() - xStart ).count();
}

// Serves both the score of a running mission and the stored result of the last one, so the two
// print alike. The total comes first, then the events that make it up.
void PrintScore( const char* szWhose, const Tovak_Score& xScore )
{
    const Tovak_Stats& xStats = xScore.m_xStats;
    Driver::Print( "%s: fame %d, shots %d, hits %d, kills %d, times hit %d, seconds %u", szWhose, xScore.GetTotal(),
                   xStats.Get( Tovak_Stats::SHOTS ), xStats.Get( Tovak_Stats::HITS ), xStats.Get( Tovak_Stats::KILLS ),
                   xStats.Get( Tovak_Stats::TIMES_HIT ), xStats.GetMissionTime() );
    for ( int eEvent = 0; eEvent < TOVAK_NUMBER_OF_FAME_EVENTS; ++eEvent )
    {
        // Events without points are left out; those with negative points are printed.
        if ( xScore.m_aiPoints[eEvent] != 0 )
            Driver::Print( "  %s: %d", Test_Narrow( Tovak_PointsOfFame::GetEventName( eEvent ) ).c_str(),
                           xScore.m_aiPoints[eEvent] );
    }
}
}

DRIVER_WORD( "print mission", "", "the pause, how the mission is ending, its saves, clock and objectives" )
{
    // Gives an empty text where the state doesn't hold, so that the line below has no gap. A
    // paused mission that is ending reads "screen 3 paused, delay 2.0 ending".
    const auto fnName = []( bool bHolds, const char* szName ) { return bHolds ? szName : ""; };
    const Tovak_ProfileData* const pxProfile = Tovak_Game_Mode::GetPlayerProfile( 0 );
    // Without a profile the number of saves is 0. Without a mission GetFirstBody throws before
    // this line is printed.
    Driver::Print( "mission %d, difficulty %d, saves %d, seconds %u, entities %d", Tovak_Mission_System::GetCurrentMission(),
                   Tovak_Game_Mode::GetGameOptions().GetDifficultyLevel(), pxProfile ? pxProfile->m_iSavesInMission : 0,
                   GetFirstBody().GetStats()->GetMissionTime(), Mireo_Entity_System::s_xServerEntities.GetCount() );
    Driver::Print( "screen %d%s, delay %.1f%s%s%s", Tovak_Game_Core::GetPauseScreen(),
                   fnName( Tovak_Game_Core::IsPaused(), " paused" ), Tovak_Mission_State::GetEndDelay(),
                   fnName( Tovak_Mission_State::IsMissionEnding(), " ending" ),
                   fnName( Tovak_Mission_State::IsMissionFailed(), " failed" ),
                   fnName( Tovak_Mission_State::IsMissionCompleted(), " completed" ) );
    for ( int iObjective = 0; iObjective < Tovak_Mission_Data::GetNumberOfObjectives(); ++iObjective )
    {
        const Tovak_Mission_Objective& xObjective = *Tovak_Mission_Data::GetObjective( iObjective );
        // Completed is asked first, so a goal with both flags set counts as done.
        Driver::Print( "objective %d %s: %s", iObjective,
                       xObjective.m_pxGoal->m_bCompleted ? "done"
                       : xObjective.m_pxGoal->m_bFailed  ? "failed"
                                                         : "open",
                       Test_Narrow( xObjective.m_pwszTitle ).c_str() );
    }
}

DRIVER_WORD( "print score", "", "the first player's fame and statistics: now, or as the last mission has left them" )
{
    // While the game runs, a score is put together from the body's present points and statistics.
    if ( Tovak_Game_Core::IsStarted() )
        return PrintScore( "score", Tovak_Score( *GetFirstBody().GetPointsOfFame(), *GetFirstBody().GetStats() ) );

    // The score system is asked only while its client part runs. If it doesn't, or has no score
    // for the first player, there is no result, and that is no failure.
    const Tovak_Score* const pxScore =
        Tovak_Score_System::IsClientRunning() ? Tovak_Score_System::GetScore( MIREO_GUID_PLAYER_START ) : nullptr;
    if ( pxScore )
        PrintScore( "result", *pxScore );
    else
        Driver::Print( "no result" );
}

DRIVER_WORD( "print notices", "", "the lines of the first player's console for general messages" )
{
    // The console belongs to the player, not to his body, so the GUID leads from one to the other.
    const Tovak_ConsoleMessage_System& xConsole =
        *Tovak_Game_Core::FindPlayerByGuid( GetFirstBody().GetGuid() )->GetMessageConsole();
    Driver::Print( "notices %d", xConsole.GetNumberOfLines() );
    for ( int iLine = 0; iLine < xConsole.GetNumberOfLines(); ++iLine )
        Driver::Print( "  %s", Test_Narrow( xConsole.GetLineText( iLine ) ).c_str() );
}

DRIVER_WORD( "new profile", "DIFFICULTY",
             "in the front end: makes a profile with the screen's present size, and chooses it and that difficulty" )
{
    Tovak_Game_Options& xOptions = Tovak_Menu_System::GetOptionsForMenu();
    // The index has to be stored first: the next line finds the new profile by it.
    xOptions.m_aiProfileIndex[0] = Tovak_Game_Profile_Manager::CreateProfile();
    Tovak_Graphics_Options& xGraphics = Tovak_Game_Profile_Manager::GetProfile( xOptions.m_aiProfileIndex[0] )->m_xGraphics;
    xGraphics.m_iWidth = Mireo_PlatformRender::GetScreenWidth();
    xGraphics.m_iHeight = Mireo_PlatformRender::GetScreenHeight();
    // Reads the width and height that were set just before.
    xGraphics.m_bWidescreen = Tovak_Graphics_Options::IsWide( xGraphics.m_iWidth, xGraphics.m_iHeight );
    xOptions.m_bProfileChosen = true;
    Tovak_Mode_Options& xMode = Tovak_Game_Options::GetModeOptions( xOptions.m_xServerOptions );
    xMode.m_iDifficulty = xArguments.Int();
    // The preset is applied to the same options that hold the number, so that the single settings
    // agree with it.
    xMode.m_xDifficultyOptions.ApplyPreset( xMode.m_iDifficulty );
}

DRIVER_WORD( "save slot", "N [over]", "saves the running game as its menu would; over: as the end of a completed mission would" )
{
    const int iSlot = xArguments.Int();
    // The second word is read only if there is one. Any word other than "over" makes an ordinary
    // save.
    const bool bOver = xArguments.HasMore() && xArguments.Word() == "over";
    // Must come before the save, so that what it captures is there when the save is made.
    if ( bOver )
        Tovak_Core_Save_Data::CaptureContinuity();
    Driver::Print( Tovak_Save_Game::SaveRunningGame( GetRunningProfile(), iSlot, bOver ) ? "saved" : "not saved" );
}

DRIVER_WORD( "load slot", "N [anyway]",
             "loads a saved game of the first profile as the menus would, in the front end or in a mission; -1: the quick save; "
             "anyway: in the front end, also into another edition of its level" )
{
    const int iSlot = xArguments.Int();
    if ( Tovak_Game_Core::IsStarted() )
    {
        // In a mission this only places the request; later frames do the loading. That is why it
        // says "loading" and not "loaded".
        const auto xInfo = Tovak_Save_Game::RequestSavedGame( GetRunningProfile(), iSlot, Tovak_Game_Mode::GetGameOptions() );
        return Driver::Print( xInfo ? "loading" : "not loaded" );
    }
    // The profiles are listed before a slot is loaded from one of them.
    Tovak_Game_Profile_Manager::EnumerateProfiles();
    Tovak_Platform_Menu::LoadFromSlotFrontEnd( iSlot );
    // The flag is read and cleared in one step, and only when "anyway" was given; without that
    // word it stays as the load has left it. If it was set, the load state is put to what starts
    // the load all the same.
    if ( xArguments.HasMore() && xArguments.Word() == "anyway" &&
         std::exchange( Tovak_Core_Save_Data::s_bLevelHasChanged, false ) )
        Tovak_Core_Save_Data::s_eLoadState = TOVAK_LOAD_IN_GAME_FROM_FRONT_END;
}

DRIVER_WORD( "damage slot", "N OFFSET", "changes a byte in the file of the running profile's save; again, and it is as it was" )
{
    const int iProfile = GetRunningProfile();
    const Tovak_Save_Game_Info* const pxInfo =
        Tovak_Game_Profile_Manager::GetProfile( iProfile )->GetSaveSlotInfo( xArguments.Int() );
    // A slot without a save gives a path that ends in the backslash, with no file name to read.
    const std::string xPath =
        Tovak_Game_Profile_Manager::GetFolderPath( iProfile ) + '\\' + ( pxInfo ? pxInfo->m_szFileName : "" );
    // A negative offset turns into a huge unsigned number, and the test of the size refuses it.
    const size_t uOffset = xArguments.Int();
    std::vector<uint8_t> aucFile;
    // The size is looked at only after the file was read. An empty file has no valid offset, not
    // even 0.
    if ( !Mireo_Os::ReadFile( xPath.c_str(), aucFile ) || uOffset >= aucFile.size() )
        throw Driver_Failure( "there is no such byte" );
    // Flips a single bit: 0x41 becomes 0x51, and the second time 0x41 again.
    aucFile[uOffset] ^= 0x10;
    Mireo_Os::WriteFile( xPath.c_str(), aucFile.data(), aucFile.size() );
}

DRIVER_WORD( "restart mission", "", "from its beginning, as the in-game menu would" )
{
    // Called for its exception only, so that nothing is restarted when no mission runs.
    GetFirstBody();
    Tovak_Core::RestartMission();
}

DRIVER_WORD( "copy level", "FROM TO", "puts a level into the home folder under another name" )
{
    // FROM and TO are read in two statements, which keeps them in the order of the script.
    const std::string xFrom = "environments\\" + xArguments.Word();
    const std::string xTo = "environments\\" + xArguments.Word();
    Mireo_Os::CreateFolder( "environments" );
    for ( const char* szExtension : { ".pc", ".ent" } )
    {
        std::vector<uint8_t> aucFile;
        // Writing is tried only after reading has worked, so a missing source leaves no empty
        // copy.
        if ( !Mireo_Os::ReadFile( ( xFrom + szExtension ).c_str(), aucFile ) ||
             !Mireo_Os::WriteFile( ( xTo + szExtension ).c_str(), aucFile.data(), aucFile.size() ) )
            throw Driver_Failure( "it can't be copied" );
    }
}

DRIVER_WORD( "print times", "", "saves the mission by key, loads that, restarts it and loads its level anew, each by the clock" )
{
    // Counted before anything is loaded, so the number belongs to the mission that is saved.
    const int iEntities = Mireo_Entity_System::s_xServerEntities.GetCount();
    const double dSave = TakeTime( Tovak_Game_Core::QuickSave );
    // Asked for after the save, outside the measured time.
    const int iBytes = Tovak_Core_Save_Data::GetQuickSaveBlock()->GetSize();
    // This only asks for the load, so it isn't timed; the work is done in the two frames measured
    // below.
    if ( !Tovak_Game_Core::QuickLoad() )
        throw Driver_Failure( "it could not be saved" );

    // Each with the frame that ends the old game and the first of the new one.
    const auto fnTwoFrames = [] {
        Driver::Frame();
        Driver::Frame();
    };
    const double dLoad = TakeTime( fnTwoFrames );
    // Here the call itself is measured as well, with one frame after it.
    const double dRestart = TakeTime( [] {
        Tovak_Core::RestartMission();
        Driver::Frame();
    } );
    // State and mission have to be set before the load is requested. The mission is the current
    // one, so this time is for the same level as the others.
    Tovak_Core_Save_Data::s_eLoadState = TOVAK_LOAD_RESTART_OTHER_MISSION;
    Tovak_Core_Save_Data::s_eLoadMission = Tovak_Mission_System::GetCurrentMission();
    Tovak_Mission_State::RequestLoad();
    const double dLevel = TakeTime( fnTwoFrames );
    Driver::Print( "%d entities: quick save %.1f ms (%d bytes), quick load %.0f ms, restart %.0f ms, level %.0f ms", iEntities,
                   dSave, iBytes, dLoad, dRestart, dLevel );
}
