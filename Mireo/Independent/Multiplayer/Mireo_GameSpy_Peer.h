#pragma once

// The lobby: group rooms, staging rooms and their chat.

#include "Network/Mireo_NetAddress.h"

#include <span>

class Mireo_GameSpy_Peer
{
public:
    // A staging room is hosted: then the lobby answers the questions that come to the game's socket, and not the running server.
    static bool IsActive() { return s_bHostsStagingRoom; }
    static void ParseQuery( Mireo_NetAddress xFrom, std::span<const uint8_t> aucDatagram );

    static inline bool s_bHostsStagingRoom = false;
};
