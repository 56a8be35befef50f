#pragma once

// The game server's life in a network game. Times are seconds.

struct Tovak_Game_Mode_Data;

class Tovak_Game_Server_Network
{
public:
    static void Initialise( const Tovak_Game_Mode_Data& xOptions, float fClientTimeOut );
    static void Connect();
    static void Shutdown();
    static bool IsInitialised();

    static bool IsGameInProgress(); // the match is being played, and no end is pending

    // The host's commands
    static void RestartGame();
    static void RestartMap();
    static void RotateMap();
};
