#pragma once

// Moves the state of a local game between the running world and three save blocks in memory:
//
//     quick save   the whole world
//     restart      what the players had when the mission began
//     continuity   what they take into the next one
//
// A block is replaced only by one that is whole. Also the request to load a game, which the core carries out when the mission has
// ended, or when a game starts from the front end. Main thread only.

#include "Game/Tovak_Game_Types.h"

class Mireo_SaveBlock;
struct Tovak_Game_Mode_Data;
struct Tovak_Save_Game_Info;

// A game is saved either as the restart data of a mission, or as the whole world in the middle of one.
enum Tovak_Load_State : int
{
    TOVAK_LOAD_NONE = -1,
    TOVAK_LOAD_RESTART_THIS_MISSION = 2,
    TOVAK_LOAD_RESTART_OTHER_MISSION = 3,
    TOVAK_LOAD_RESTART_FROM_FRONT_END = 4,
    TOVAK_LOAD_IN_GAME_THIS_MISSION = 5, // a quick load too
    TOVAK_LOAD_IN_GAME_OTHER_MISSION = 6,
    TOVAK_LOAD_IN_GAME_FROM_FRONT_END = 7
};

class Tovak_Core_Save_Data
{
public:
    // ---- The blocks. An empty one holds its signature alone. ----

    static void Initialise();
    static void Shutdown();

    static Mireo_SaveBlock* GetQuickSaveBlock(); // null, with a report, before Initialise
    static Mireo_SaveBlock* GetRestartBlock();
    static Mireo_SaveBlock* GetContinuityBlock();
    static void ResetQuickSaveBlock();
    static void ResetRestartBlock();
    static void ResetContinuityBlock();
    static bool HasQuickSave();

    // Takes over those of a saved game, which has no world when it was saved between missions. False, and nothing changes, when
    // either is no stream of chunks that a game of that mode could read.
    static bool AdoptBlocks( Mireo_SaveBlock& xRestart, Mireo_SaveBlock* pxQuickSave, Tovak_Game_Mode_Type eMode );

    // ---- From the world ----

    // Refused while a local player is dead or falls, perhaps to his death, or the mission is ending: that game could not be won.
    static bool QuickSave();
    static bool IsPlayerFalling();
    static void CaptureContinuity();
    static void ClearContinuity();
    static bool StoreContinuityInContinuityBlock();
    static bool StoreContinuityInRestartBlock();

    // ---- Into the world ----

    static bool ReloadWorld();      // as the level's file has it, with new bodies for the players
    static bool StoreRestartData(); // restarts the players with what they have brought along, and stores that
    static bool LoadRestartBlock(); // as what they have brought along
    static bool LoadQuickSave();    // after false the world is of no use, and the player is told
    static bool IsRestoringSavedGame() { return s_bRestoring; } // the records that are being read are no level's

    // ---- The request ----

    // For the game in the blocks, whose difficulty goes into the record of the game that runs or is about to start. After false
    // nothing has changed. A world from another edition of its level can't go on: then the mission begins anew, with what the
    // players had brought into it.
    static bool SetLoadRequest( const Tovak_Save_Game_Info& xInfo, Tovak_Game_Mode_Data& xGame );
    static void ClearLoadRequest();

    static inline Tovak_Load_State s_eLoadState = TOVAK_LOAD_NONE;
    static inline int s_eLoadMission = TOVAK_MISSION_NULL;
    static inline bool s_bLevelHasChanged = false; // since the game was saved: the player is still to be told

private:
    static inline bool s_bRestoring = false;
};
