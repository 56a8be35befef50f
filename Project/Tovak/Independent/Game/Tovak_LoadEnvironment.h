#pragma once

// Loads a level.

class Tovak_LoadEnvironment
{
public:
    static bool LoadEnvironment( const char* szFileName );
};
