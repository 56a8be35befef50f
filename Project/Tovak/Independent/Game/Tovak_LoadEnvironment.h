#pragma once

// Loads a level: its resource file, and then the modules, animations, shapes and textures that this has named. A file that can't
// be read is tried again with the extension ".mro". When that fails too, the loading screen and its bar are taken down, and the
// menus will tell the player. So it goes with a level that is cut short, names a file that is, or has no environment.

#include <string>

class Tovak_LoadEnvironment
{
public:
    static bool LoadEnvironment( const char* szFileName );
    static bool LoadCurrentLevel(); // with the characters of a co-operative game; the test level when none is chosen

    static inline std::string s_szLevelFileName; // the current level; it may stand in double quotes
};
