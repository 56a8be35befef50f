#pragma once

// The player's account with the online service.

class Mireo_GameSpy_GP
{
public:
    static bool IsInitialised();
    static void Shutdown();
};
