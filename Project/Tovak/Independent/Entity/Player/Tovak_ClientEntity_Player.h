#pragma once

// The client's half of a player.

class Tovak_ClientEntity_Player
{
public:
    float GetRenderShade() const; // 0 to 1: how brightly he sees his own body
};
