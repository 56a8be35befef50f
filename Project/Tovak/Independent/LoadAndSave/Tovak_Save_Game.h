#pragma once

// Saved games: their names, and the info chunk that follows the signature in each file. They lie in their profile's folder.

#include "LoadAndSave/Tovak_Save_Game_Info.h"

#include <optional>
#include <string>

class Mireo_SaveBlock;

class Tovak_Save_Game
{
public:
    static std::string GetFileName( const Tovak_Save_Game_Info& xInfo ); // by kind, mode and slot: "IgSp3.sav"

    // For a save of the running game, now; without its digest. Nothing when there is no such profile.
    static std::optional<Tovak_Save_Game_Info> FillSaveInfo( Tovak_Save_Kind eKind, int iMission, int iProfile, int iSlot,
                                                             int iPointsOfFame );

    // Slot, file name and weekday don't count.
    static bool Equals( const Tovak_Save_Game_Info& xInfo, const Tovak_Save_Game_Info& xOther );

    // The whole chunk, with its header.
    static constexpr int GetInfoChunkSize() { return 124; }
    static void WriteInfoChunk( Mireo_RecordCursor& xRecord, const Tovak_Save_Game_Info& xInfo );
    static bool ReadInfoChunk( Mireo_RecordCursor& xRecord, Tovak_Save_Game_Info& xInfo );

    static bool SaveInGame( Mireo_SaveBlock* pxRestartBlock, Mireo_SaveBlock* pxQuickSaveBlock, int iMission, int iProfile,
                            int iSlot, int iPointsOfFame );
    static bool SaveIntermission( Mireo_SaveBlock* pxContinuityBlock, int iNextMission, int iProfile, int iSlot,
                                  int iPointsOfFame );
};
