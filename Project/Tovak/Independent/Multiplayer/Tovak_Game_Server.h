#pragma once

// The game's server, on the machine that hosts a game and on the only machine of a local one. It sets the game up, loads its
// level and admits the players. Initialise is for local games; Tovak_Game_Server_Network starts the others. Main thread only.

class Mireo_Message;
struct Tovak_Game_Mode_Data;

class Tovak_Game_Server
{
public:
    static void ResetStrategies(); // once, at start-up

    // Loads the level behind the loading screen. When that fails the server runs, but admits nobody.
    static void Initialise( const Tovak_Game_Mode_Data& xOptions );
    static void Shutdown();
    static bool IsInitialised() { return s_bInitialised; }

    static bool AdvanceMission(); // to the one that the load request names, or else to the next

    static bool HandleMessage( const Mireo_Message* pxMessage ); // false for one that isn't the server's

private:
    static void StartNetwork();
    static void SetMissionFromOptions();
    static bool LoadMission();
    static void ProcessJoinRequest( const Mireo_Message* pxMessage );

    static inline bool s_bInitialised = false;
    static inline bool s_bGameRunning = false; // its level is loaded
};
