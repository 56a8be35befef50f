#pragma once

// Every player's scores, statistics and points of fame: the server's own, and the copies that clients show.

#include <cstdint>

class Tovak_PointsOfFame;

class Tovak_Score_System
{
public:
    static void InitialiseServer();
    static void ShutdownServer();
    static void ResetServer();
    static void InitialiseClient();
    static void ShutdownClient();
    static void ResetClient();
    static bool IsClientRunning();
    static void ShowResults(); // at the end of a game

    static Tovak_PointsOfFame* GetPointsOfFame( uint32_t uPlayerGuid ); // the server's; null for a player without a slot
};
