#pragma once

// The machines and players of the running game, and what is sent between them.

class Mireo_Network
{
public:
    static bool IsExternalNetworkActive() { return s_bExternalNetworkActive; }

    static inline bool s_bExternalNetworkActive = false; // the game is played between machines
};
