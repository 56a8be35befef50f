#pragma once

// The three save blocks in memory, and the request to load a game.

class Mireo_SaveBlock;
struct Tovak_Save_Game_Info;

class Tovak_Core_Save_Data
{
public:
    static Mireo_SaveBlock* GetQuickSaveBlock();
    static Mireo_SaveBlock* GetRestartBlock();
    static Mireo_SaveBlock* GetContinuityBlock();
    static bool QuickSave();
    static bool StoreContinuityInContinuityBlock();
    static bool SetLoadRequest( const Tovak_Save_Game_Info* pxInfo );
};
