#pragma once

// The files of saved games on the PC.

#include "LoadAndSave/Tovak_Save_Game_Info.h"

#include <optional>
#include <string>

class Tovak_Platform_Save_Game
{
public:
    static std::string GetFilePath( const std::string& xFolder, const Tovak_Save_Game_Info& xInfo );

    // Reads no more than the head of the file. Nothing when it is missing, or damaged there.
    static std::optional<Tovak_Save_Game_Info> ReadSaveInfo( const char* szPath );

    // Whether the folder holds this very save, and for an in-game save its restart file too.
    static bool IsSaveOnDisk( const std::string& xFolder, const Tovak_Save_Game_Info& xInfo );

    static void DeleteAllSaves( const std::string& xFolder ); // whatever has the name of one, listed in the profile or not

    static bool LoadGame( int iProfile, int iSlot, Tovak_Game_Mode_Type eMode );
};
