#pragma once

// Runs a game once its level is loaded: the local players, the frame and the pauses. Update is a whole frame: it runs every
// system of the game in one fixed order, and draws. A pause is asked for, and begins with the next frame; one screen holds it. In
// a network game the world goes on behind that screen. Main thread only.

#include <cstdint>
#include <memory>
#include <span>

class Tovak_PlayerEntity;
struct Tovak_PlayerKeyConfig;

enum Tovak_Pause_Screen : int
{
    TOVAK_PAUSE_SCREEN_IN_GAME_MENU = 0,
    TOVAK_PAUSE_SCREEN_MAP = 2,
    TOVAK_PAUSE_SCREEN_INTERMAP = 3,
    TOVAK_PAUSE_SCREEN_MODE_MENU = 4, // the scoreboard
    TOVAK_PAUSE_SCREEN_TEAM_SELECT = 5,
    TOVAK_PAUSE_SCREEN_GAME_INFO = 6,
    TOVAK_PAUSE_SCREEN_NONE = 7 // also while an interrupt holds the pause
};

enum Tovak_Pause_Type : int
{
    TOVAK_PAUSE_IN_GAME_MENU = 1, // refused while a local mission is ending
    TOVAK_PAUSE_INTERMAP,
    TOVAK_PAUSE_INTERRUPT,
    TOVAK_PAUSE_MAP,
    TOVAK_PAUSE_MODE_MENU,
    TOVAK_PAUSE_TEAM_SELECT,
    TOVAK_PAUSE_GAME_INFO
};

enum Tovak_Pause_Request : int
{
    TOVAK_PAUSE_REQUEST_CLOSE, // if that screen holds the pause
    TOVAK_PAUSE_REQUEST_OPEN,
    TOVAK_PAUSE_REQUEST_TOGGLE
};

class Tovak_Game_Core
{
public:
    // ---- Life. The players live from Initialise to Shutdown, over any number of games from Start to End. ----

    static void Initialise( int iNumberOfPlayers );
    static void Start();
    static void StartLevel(); // the wind and the level's first messages: part of Start, and due again for a fresh world
    static void Restart();    // goes with a reload of the world
    static void End();
    static void Reset(); // ends a started game, as Shutdown does, but keeps the players
    static void Shutdown();
    static bool LoadLevel(); // a network game's, of the current mission

    static bool IsInitialised() { return s_bInitialised; }
    static bool IsStarted() { return s_bStarted; }

    // ---- Frame (Tovak_Game_Core_Frame.cpp) ----

    static bool Update(); // false when the mission has ended
    static void Render();
    static void RepeatFirstFrame() { s_bFirstFrameDone = false; } // its set-up, for a world that has been replaced

    // ---- Pause (Tovak_Game_Core_Pause.cpp) ----

    static void RequestInGameMenu(); // not in a frame in which a pause began or ended
    static void RequestMap();        // or, from the map, to play on
    static void RequestModePauseMenu( Tovak_Pause_Request eRequest );
    static void RequestTeamSelectMenu( Tovak_Pause_Request eRequest );
    static void RequestGameInfoMenu( Tovak_Pause_Request eRequest ); // opening it closes any other menu
    static void RequestResume();
    static bool AskBeforeClosing(); // the game: in each frame until the answer is there; false when nothing can be lost
    static void ClearPauseRequests();

    static void PauseByType( Tovak_Pause_Type eType );
    static void ClosePauseScreen();
    static void Pause();
    static void Unpause();

    static bool IsPaused();
    static Tovak_Pause_Screen GetPauseScreen();
    static bool IsMapScreenOpen() { return GetPauseScreen() == TOVAK_PAUSE_SCREEN_MAP; }
    static bool IsMissionEndedAwaitingIntermap();

    // ---- Saving by key (Tovak_Game_Core_QuickSave.cpp). Both tell the first player how it went. ----

    static bool QuickSave();
    static bool CanQuickLoad();
    static bool QuickLoad(); // ends the mission with a request to load; false when nothing was saved
    static void AnnounceGameLoaded();
    static void AnnounceChangedLevel(); // if that is why the mission has begun anew

    // ---- Players and their views ----

    static int GetNumberOfPlayers();
    static std::span<const std::unique_ptr<Tovak_PlayerEntity>> GetPlayers();
    static Tovak_PlayerEntity* GetPlayer( int iPlayer );           // null when there is none
    static Tovak_PlayerEntity* FindPlayerByGuid( uint32_t uGuid ); // null when it is no local player's

    static float GetFieldOfView();                // radians, without any zoom
    static void SetPlayerViewport( int iPlayer ); // and that field of view, for his camera, which becomes the current one
    static void SetPlayerKeyConfig( int iPlayer, const Tovak_PlayerKeyConfig& xConfig );

    // ---- Cutscenes and input ----

    static bool IsCutscenePlaying(); // one that takes the game over
    static bool IsAnyCutsceneRunning();
    static bool IsCameraCutscenePlaying();
    static bool IsPlayerInputActive();

    static inline bool s_bStarted = false;   // a game runs, paused or not
    static inline bool s_bInputHeld = false; // the game's key queries answer nothing

private:
    static void RunFirstFrame();
    static void HandleQuickSaveKeys();

    static void ResetPause();
    static void ForgetIntermap();
    static void BeginPauseFrame();
    static void UpdatePause();
    static void UpdatePauseScreen();
    static void RenderPauseScreen();
    static bool IsIntermapOutstanding(); // its menus are open, or have yet to be

    static inline bool s_bInitialised = false;
    static inline bool s_bFirstFrameDone = false;
    static inline bool s_bSavePending = false; // asked for while a bullet is followed, which can't be saved, or in a fall
};
