#pragma once

// The files of saved games on the PC: signature, info chunk, and a save block's packed contents.
//
// A save is up to two files and an entry in the profile, and must replace the slot's older save all at once. So its files are
// staged under other names, then the profile is saved, and then they take their places. The profile decides: until it is on the
// disk the older save is untouched, and from then on the new one is found under either name.

#include "LoadAndSave/Tovak_Save_Game_Info.h"

#include <optional>
#include <string>

class Mireo_SaveBlock;

class Tovak_Platform_Save_Game
{
public:
    static std::string GetFilePath( const std::string& xFolder, const Tovak_Save_Game_Info& xInfo );

    // ---- Writing ----

    // The file of that info, beside its place.
    [[nodiscard]] static bool StageSaveFile( const std::string& xFolder, const Tovak_Save_Game_Info& xInfo,
                                             const Mireo_SaveBlock& xBlock );

    // Puts the staged files of the save that the profile lists in their places. False when one stays where it is.
    static bool CommitStagedFiles( const std::string& xFolder, const Tovak_Save_Game_Info& xListed );

    // Of the slot that the first info names, all files but those of the save that the profile lists there, if any.
    static void DeleteUnlistedFiles( const std::string& xFolder, const Tovak_Save_Game_Info& xSlot,
                                     const Tovak_Save_Game_Info* pxListed );

    static void DeleteAllSaves( const std::string& xFolder ); // whatever has the name of one, listed in the profile or not

    // ---- The quick save. It is one file, which a rename replaces all at once, and no profile lists it. A game for two on one
    // screen has its own. ----

    static std::string GetQuickSavePath( const std::string& xFolder, Tovak_Game_Mode_Type eMode );
    static void SortQuickSaves( const std::string& xFolder ); // both once had the same name

    // Copies the blocks, and writes them in the background, in turn with the profiles (Tovak_Platform_Chunk_Profile).
    static void StartQuickSave( const std::string& xFolder, const Tovak_Save_Game_Info& xInfo, const Mireo_SaveBlock& xRestart,
                                const Mireo_SaveBlock& xWorld );
    static bool TakeQuickSaveFailure(); // true once for each that couldn't be written

    // ---- Reading ----

    // Reads no more than the head of the file. Nothing when it is missing, or damaged there.
    static std::optional<Tovak_Save_Game_Info> ReadSaveInfo( const char* szPath );

    // Whether its files are there, even if damaged: then loading says so, and the slot isn't taken for an empty one.
    static bool IsSaveOnDisk( const std::string& xFolder, const Tovak_Save_Game_Info& xInfo );

    // Into the blocks of Tovak_Core_Save_Data, which stay as they are unless the save is whole.
    static bool LoadGame( int iProfile, int iSlot, Tovak_Game_Mode_Type eMode );
    static bool LoadQuickSave( int iProfile, const Tovak_Save_Game_Info& xInfo ); // the info that heads its file
};
