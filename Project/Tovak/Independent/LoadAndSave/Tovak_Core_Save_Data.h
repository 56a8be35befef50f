#pragma once

// The three save blocks in memory, and the request to load a game.

#include "Game/Tovak_Game_Types.h"

class Mireo_SaveBlock;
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
    static void Initialise();
    static void Shutdown();
    static Mireo_SaveBlock* GetQuickSaveBlock();
    static Mireo_SaveBlock* GetRestartBlock();
    static Mireo_SaveBlock* GetContinuityBlock();
    static void ResetQuickSaveBlock();
    static void ResetRestartBlock();
    static void ResetContinuityBlock();
    static bool QuickSave();
    static bool StoreContinuityInContinuityBlock();
    static bool StoreContinuityInRestartBlock();
    static void ClearContinuity();
    static bool ReloadWorld();
    static bool StoreRestartData();
    static bool LoadRestartBlock();
    static bool LoadQuickSave();
    static bool SetLoadRequest( const Tovak_Save_Game_Info* pxInfo );
    static void ClearLoadRequest();
    static void CaptureContinuity();
    static bool IsRestoringSavedGame() { return s_bRestoring; } // the records that are being read are no level's

    static inline Tovak_Load_State s_eLoadState = TOVAK_LOAD_NONE;
    static inline int s_eLoadMission = TOVAK_MISSION_NULL;

private:
    static inline bool s_bRestoring = false;
};
