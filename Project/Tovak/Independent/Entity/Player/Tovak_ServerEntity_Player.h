#pragma once

// The server's half of a player.

#include "Core/Mireo_HashedList.h"

class Tovak_Stats;

class Tovak_ServerEntity_Player
{
public:
    static bool IsAnyPlayerAlive();

    Tovak_Stats* GetStats() const; // null when he has none

    static inline Mireo_HashedList<Tovak_ServerEntity_Player> s_xPlayerList;
};
