#pragma once

// The game's characters and their animations.

#include <cstdint>

inline constexpr uint32_t TOVAK_MAX_MP_TEAM_SKINS = 8;

class Tovak_Animation
{
public:
    // The characters that players may be in network games (Tovak_Animation_TeamSkins.cpp). A bad index is reported and gives 0.
    static int GetMultiplayerTeamSkin( uint32_t uIndex ); // a character type
    static int GetMultiplayerTeamSkinTeam( uint32_t uIndex );
};
