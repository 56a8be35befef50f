#pragma once

// The profiles of all who play on this machine. They fill the indices from 0 without gaps, and each knows its own index; so
// deleting one gives the last another index. Nothing reaches the disk but by the save functions. Main thread only.

#include <string>

struct Tovak_ProfileData;

class Tovak_Game_Profile_Manager
{
public:
    static constexpr int MAX_PROFILES = 32;

    static void Initialise();
    static void Shutdown();
    static void ClearAll(); // the files stay

    // Adds those on the disk that aren't held yet, in the order of their folders' names. Needs Tovak_Chunk_Loader registered.
    static void EnumerateProfiles();

    static int GetNumberOfProfiles();
    static bool IsTableFull();
    static Tovak_ProfileData* GetProfile( int iIndex ); // null when there is none

    // Both give the index, or TOVAK_PROFILE_NONE. A profile without an index is added, with fresh progress; one with an index
    // replaces the profile there.
    static int CreateProfile();
    static int StoreProfile( const Tovak_ProfileData& xProfile );
    static Tovak_ProfileData* AddLoadedProfile( const Tovak_ProfileData& xProfile ); // as it is; null when the table is full

    static bool DeleteProfile( int iIndex ); // with its folder and its saved games. False: its file stays, and so does it.

    // False when a file couldn't be written. One that couldn't be read is left as it is. Both wait for the disk.
    static bool SaveProfile( int iIndex );
    static bool SaveAllProfiles();

    // As it is now, but in the background, so that no frame waits for the disk. A failure becomes a notice in the menus.
    // Whatever else touches the files waits until it is done, and so does the program's end.
    static void SaveProfileOrTell( int iIndex );
    static void Update(); // every frame: sees how that has gone
    static void FinishSaving();

    // Empty for a profile that was never saved.
    static std::string GetFolderPath( int iIndex );
    static std::string GetProfileFilePath( int iIndex );
    static bool IsSignatureTaken( const char* szSignature );
};
