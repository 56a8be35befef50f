#pragma once

// The game's top-level state machine. The main loop calls Frame once per pass; all else that the game does runs inside the
// update of the current state. A change of state is a request, carried out at the start of the next frame: the old state's exit
// handler, then the new one's enter handler. Of several requests the last one counts. Main thread only.
//
// A local game goes   front end -> start game -> briefing -> mission -> post-mission,
// a network game      front end -> start game -> network start -> network join -> multiplayer -> network post-game.

#include "Core/Mireo_Types.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Id.h"
#include "Game/Tovak_Game_Types.h"

#include <optional>

struct Tovak_Game_Mode_Data;

enum Tovak_Core_State : int
{
    TOVAK_CORE_STATE_STARTUP,
    TOVAK_CORE_STATE_FRONT_END,
    TOVAK_CORE_STATE_START_GAME,
    TOVAK_CORE_STATE_NETWORK_START,
    TOVAK_CORE_STATE_NETWORK_JOIN,
    TOVAK_CORE_STATE_BRIEFING,
    TOVAK_CORE_STATE_MISSION,
    TOVAK_CORE_STATE_MULTIPLAYER,
    TOVAK_CORE_STATE_POST_MISSION,
    TOVAK_CORE_STATE_NETWORK_POST_GAME,
    TOVAK_CORE_STATE_QUIT
};

class Tovak_Core
{
public:
    static void Initialise(); // once, after the engine's systems
    static void Shutdown();

    static bool Frame(); // false once the state is quit
    static void SetState( Tovak_Core_State eState ) { s_eNextState = eState; }
    static Tovak_Core_State GetState() { return s_eState; } // an enter handler sees its own state already

    static void RestartMission();       // the running one, from its restart data
    static void BookCompletedMission(); // the running one, in the player's profile and on the disk

    static Tovak_Game_Mode_Data& GetGameModeOptions(); // what the local server starts its game with
    static bool IsFeatureAvailable() { return true; }  // this is the full game

    static void SetDefaultPlayerName( const Mireo_UnicodeChar* wszName );
    static const Mireo_UnicodeChar* GetDefaultPlayerName() { return s_wszDefaultPlayerName; }

    static inline bool s_bQuitForUpdate = false; // menus and missions end in order, and the game quits

    // The mission that ended last, for the menus after it.
    static inline int s_eLastMission = TOVAK_MISSION_NULL;
    static inline int s_iLastMissionTitleTextId = 0;
    static inline bool s_bLastMissionCompleted = false;
    static inline bool s_bLastMissionPlayedOut = false; // failed or completed, and not quit
    static Tovak_Game_Mode_Data s_xLastGameModeData;

private:
    struct Handlers
    {
        void ( *m_pfnEnter )();
        void ( *m_pfnUpdate )();
        void ( *m_pfnExit )( Tovak_Core_State eNext );
    };
    static const Handlers& GetHandlers( Tovak_Core_State eState );
    static void Update();

    // Steps that several states share
    static void ResetLevelState();
    static void StartLocalServer();
    static void ShutDownLocalGame();
    static void ShutDownNetworkGame();
    static void StartMissionClocks();

    // The way into a game and out of it (_States.cpp)
    static void UpdateStateStartUp();
    static void EnterStateFrontEnd();
    static void UpdateStateFrontEnd();
    static void ExitStateFrontEnd( Tovak_Core_State eNext );
    static void StartGameFromFrontEnd();
    static bool StartLocalGame();
    static void EnterStateStartGame();
    static void UpdateStateStartGame();
    static void UpdateLocalStart();
    static void UpdateNetworkConnection();
    static void ExitStateStartGame( Tovak_Core_State eNext );
    static void ExitStateNetworkStart( Tovak_Core_State eNext );
    static void UpdateStateBriefing();
    static void ExitStateBriefing( Tovak_Core_State eNext );
    static void EnterStatePostMission();
    static void UpdateStatePostMission();
    static void StartNextMission();
    static void EnterStateNetworkPostGame();
    static void UpdateStateNetworkPostGame();
    static void ExitStateNetworkPostGame( Tovak_Core_State eNext );
    static void EnterStateQuit();

    // A running mission and what follows its end (_Mission.cpp)
    static void UpdateStateMissionRunning();
    static void ExitStateMissionRunning( Tovak_Core_State eNext );
    static void RememberLastMission();
    static void EndMissionCommon();
    static void LeaveLevel( Tovak_Core_State eNext );
    static void GoToPostMission( bool bPlayedOut );
    static void LoadRequestedGame();
    static bool StartChosenMission();
    static bool StartFromRestartData( bool bRestartCurrent );
    static bool ReloadInGameState();
    static bool LoadInGameStateOfOtherMission();

    // A network game (Tovak_Core_Network.cpp)
    static bool UpdateNetworkMenus(); // true when they have had the frame
    static void UpdateStateNetworkStart();
    static void EnterStateNetworkJoin();
    static void UpdateStateNetworkJoin();
    static void ExitStateNetworkJoin( Tovak_Core_State eNext );
    static void EnterStateNetworkGame();
    static void UpdateStateNetworkGame();
    static void ExitStateNetworkGame( Tovak_Core_State eNext );

    static inline Tovak_Core_State s_eState = TOVAK_CORE_STATE_STARTUP;
    static inline std::optional<Tovak_Core_State> s_eNextState; // while a change is asked for
    static inline int s_iNumCalls = 0;                          // of Initialise
    static inline Tovak_Menu_Id s_iFrontEndStartMenu = TOVAK_MENU_TITLE;
    static inline Mireo_UnicodeChar s_wszDefaultPlayerName[32] = u"Player";
};
