#pragma once

// The server's half of a player.

class Tovak_ServerEntity_Player
{
public:
    static bool IsAnyPlayerAlive();
};
