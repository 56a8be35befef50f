#pragma once

// Loads a level: its resource file, and then the modules, animations, shapes and textures that this has named. A file that can't
// be read is tried again with the extension ".mro". When that fails too, the loading screen and its bar are taken down, and the
// menus will tell the player. So it goes with a level that is cut short, names a file that is, or has no environment.

#include "Core/Mireo_MD5.h"

#include <string>

class Mireo_RecordCursor;

class Tovak_LoadEnvironment
{
public:
    static constexpr uint32_t USUAL_LEVEL_BYTES = 10'000'000; // for the bar, when the file doesn't state its size
    static constexpr float LEVEL_FILE_SHARE = 0.8f;           // of the bar; the rest is for textures and shaders

    static bool ChooseLevelOfMission( int eMission ); // makes it the current level; false, with a report, when it has none

    static bool LoadEnvironment( const char* szFileName );
    static bool LoadCurrentLevel(); // with the characters of a co-operative game; the test level when none is chosen
    static bool LoadEntityFile();   // the current level's once more, into a world without entities

    // The current level's path, as saved games hold it. Reading passes over it: no file is opened by a name from a save.
    static void LevelPathField( Mireo_RecordCursor& xRecord );

    // Of a mission's level, from its files, and of the one that is loaded. In another edition the same people, messages and ways
    // may have other numbers, by which a game that was saved in the middle knows them.
    static Mireo_MD5Digest GetEdition( int eMission );
    static inline Mireo_MD5Digest s_aucEdition = {};

    static inline std::string s_szLevelFileName; // the current level; it may stand in double quotes
};
