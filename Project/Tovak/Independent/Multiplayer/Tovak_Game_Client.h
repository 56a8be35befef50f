#pragma once

// This machine's view of the game, also on the host and in single player: the connection, the other players, the time played.

#include "Game/Tovak_Game_Types.h"

#include <optional>

class Tovak_Game_Client
{
public:
    static int GetNumberOfClients();
    static float GetTimeRemaining(); // seconds; the time played when there is no limit

    // -1 for a player who isn't known, or has no lives to count. MIREO_GUID_UNREGISTERED is the first local player.
    static int GetRoleTurns( uint32_t uPlayerGuid );
    static int GetLivesLeft( uint32_t uPlayerGuid );

    static inline std::optional<Tovak_Profile_Slots> s_aiProfileSlots; // only while the client runs
};
