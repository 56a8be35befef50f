#pragma once

// Server advertising: answers browsers' questions on the game's socket, and tells the matchmaking service of the game.

#include "Network/Mireo_NetAddress.h"

#include <span>

class Mireo_NetSocket;

class Mireo_GameSpy_QR2
{
public:
    static bool Initialise( bool bLanOnly, Mireo_NetSocket& xSocket );
    static void Shutdown();
    static void Think();
    static void SendStateChanged();

    static bool IsActive();
    static void ProcessQuery( Mireo_NetAddress xFrom, std::span<const uint8_t> aucDatagram );
};
