#pragma once

// The player's account with the online service.

class Mireo_GameSpy_GP
{
public:
    static void Shutdown(); // ends the connection: nobody is logged in then

    static inline bool s_bInitialised = false;
};
