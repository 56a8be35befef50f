#pragma once

// The game server of a network game: it takes Tovak_Game_Server through the connection, the levels and the states of a match.
// The core calls the functions of the first group in their order, once for each map from LoadLevel to StopPlaying. Times are
// seconds. Main thread only.

#include "Game/Tovak_Game_Types.h"
#include "Multiplayer/Tovak_Game_Info.h"

struct Tovak_Game_Mode_Data;

class Tovak_Game_Server_Network
{
public:
    // ---- Life ----

    static void Initialise( const Tovak_Game_Mode_Data& xOptions, float fClientTimeOut );
    static void Connect(); // listens
    static bool LoadLevel();
    static void JoinGame(); // before the host's own client asks to join
    static void StartPlaying();
    static void StopPlaying();
    static void Disconnect();
    static void Shutdown(); // from any of them
    static bool IsInitialised();

    // ---- Frame ----

    static void Update();
    static bool IsLevelChangeRequested(); // the clients have been told: the core loads the next map

    // ---- The match (Tovak_Game_Server_Network_States.cpp) ----

    static constexpr float WAITING_TIME = 20.0f;
    static constexpr float GetScoreboardTime( bool bMatchComplete ) { return bMatchComplete ? 60.0f : 40.0f; }

    static void SetGameState( Tovak_Match_State eState );
    static bool IsGameInProgress(); // the match is being played

    // True when the settings were other ones. They are sent to all clients, and the mode starts anew.
    static bool ChangeServerSettings( const Tovak_Game_Mode_Data& xSettings );

    // The host's commands, and that of a vote. False when it is too late for them.
    static bool RestartGame();
    static bool RestartMap();
    static bool RotateMap();
    static void SetVotedMap( int eMission );

    // ---- The players' requests (Tovak_Game_Server_Network_Players.cpp) ----

    static void AddReadyPlayer( uint32_t uPlayer );
    static void AddContinue( uint32_t uPlayer ); // he has read the scoreboard
    static void RequestTeamChange( uint32_t uPlayer, int iTeam );
    static bool PutPlayerInGame( uint32_t uPlayer ); // false, and he is told, when he hasn't joined
    static void RemovePlayer( uint32_t uPlayer );    // from the lists above

private:
    static void ResetGameValues( bool bFull );
    static void AdvanceMission();
    static void SendNextMissionMessage();
};
