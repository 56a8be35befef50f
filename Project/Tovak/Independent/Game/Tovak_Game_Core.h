#pragma once

// Runs a game once its level is loaded: the local players, the frame and the pauses.

#include <cstdint>

class Tovak_PlayerEntity;
struct Tovak_PlayerKeyConfig;

class Tovak_Game_Core
{
public:
    // The players live from Initialise to Shutdown, over any number of games from Start to End.
    static void Initialise( int iNumberOfPlayers );
    static void Start();
    static void Restart();
    static void End();
    static void Reset(); // ends a started game, as Shutdown does, but keeps the players
    static void Shutdown();
    static bool IsInitialised() { return s_bInitialised; }

    static bool Update(); // a whole frame; false when the mission has ended

    static Tovak_PlayerEntity* GetPlayer( int iPlayer );           // null when there is none
    static Tovak_PlayerEntity* FindPlayerByGuid( uint32_t uGuid ); // null when it is no local player's

    static void SetPlayerKeyConfig( int iPlayer, const Tovak_PlayerKeyConfig& xConfig );
    static bool IsMapScreenOpen();
    static void RequestResume();
    static bool IsStarted() { return s_bStarted; }

    static inline bool s_bStarted = false;   // a game runs, paused or not
    static inline bool s_bInputHeld = false; // the game's key queries answer nothing

private:
    static inline bool s_bInitialised = false;
};
