#pragma once

// Saved games: their names, the info chunk that follows the signature in each file, and their way into a profile's slot. They lie
// in their profile's folder. A save that fails, or is cut off at any moment, leaves the slot's older one as it was.
//
// Beyond the free ones a save in a mission costs fame, which is taken once it is written: who loads it has that back.

#include "ChunkSystem/Mireo_ChunkHeader.h"
#include "LoadAndSave/Tovak_Save_Game_Info.h"

#include <optional>
#include <string>

class Mireo_SaveBlock;
struct Tovak_Game_Mode_Data;
struct Tovak_ProfileData;

class Tovak_Save_Game
{
public:
    static constexpr uint32_t INFO_CHUNK_TAG = Mireo_ChunkTag( "ssif" );

    // For the menus. When the mission is over, what is saved is the start of its follow-on.
    [[nodiscard]] static bool SaveRunningGame( int iProfile, int iSlot, bool bMissionOver );

    // For the key: into memory, and from there into the profile's folder while the game goes on. It can do without a profile.
    [[nodiscard]] static bool QuickSave( Tovak_ProfileData* pxProfile );

    static std::optional<Tovak_Save_Game_Info> FindQuickSave( int iProfile, Tovak_Game_Mode_Type eMode ); // the one on the disk

    // Reads the slot or the quick save, and asks the core to restore it. The record is that of the game that runs or is about to
    // start. Nothing, and nothing has changed, when there is none or its files are damaged.
    static std::optional<Tovak_Save_Game_Info> RequestSavedGame( int iProfile, int iSlot, Tovak_Game_Mode_Data& xGame );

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

    // Of the blocks of a save; one between missions has no world.
    static Mireo_MD5Digest Digest( const Mireo_SaveBlock& xRestart, const Mireo_SaveBlock* pxWorld );

    // Both save the profile too.
    static bool SaveInGame( Mireo_SaveBlock* pxRestartBlock, Mireo_SaveBlock* pxQuickSaveBlock, int iMission, int iProfile,
                            int iSlot, int iPointsOfFame );
    static bool SaveIntermission( Mireo_SaveBlock* pxContinuityBlock, int iNextMission, int iProfile, int iSlot,
                                  int iPointsOfFame );
};
