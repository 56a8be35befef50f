#pragma once

// What a player of a network game carries when he enters it.

#include "Game/Tovak_Game_Types.h"
#include "Weapons/Tovak_Item_Type.h"

#include <array>
#include <optional>

struct Tovak_Spawn_Kit
{
    // By the options of the running game. Only the two armies of a team game have kits; in a deathmatch the team doesn't count.
    static std::optional<Tovak_Spawn_Kit> Get( Tovak_Game_Mode_Type eMode, int eTeam, bool bSpecialRole );

    std::array<int32_t, TOVAK_NUMBER_OF_ITEM_TYPES> m_aiCounts = {};
    Tovak_Item_Type m_eHeldItem = TOVAK_ITEM_NULL;
};
