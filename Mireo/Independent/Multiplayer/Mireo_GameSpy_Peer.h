#pragma once

// The lobby: group rooms, staging rooms and their chat.

#include "Network/Mireo_NetAddress.h"

#include <span>

class Mireo_GameSpy_Peer
{
public:
    static bool IsActive(); // it answers the questions that come to the game's socket
    static void ParseQuery( Mireo_NetAddress xFrom, std::span<const uint8_t> aucDatagram );
};
