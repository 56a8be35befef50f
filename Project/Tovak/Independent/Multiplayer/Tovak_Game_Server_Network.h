#pragma once

// The game server of a network game: it takes Tovak_Game_Server through the connection, the levels and the states of a match.
// The core calls the functions of the first group in their order, once for each map from LoadLevel to StopPlaying. Times are
// seconds. Main thread only.

#include "Game/Tovak_Game_Types.h"
#include "Multiplayer/Tovak_Game_Info.h"

#include <cstdint>

class Tovak_MP_Stats;
struct Tovak_Game_Mode_Data;
struct Tovak_ImpactData;

// How a player stands.
enum Tovak_Player_Outcome : uint32_t
{
    TOVAK_OUTCOME_BEST = 0x1,
    TOVAK_OUTCOME_SOLE_BEST = 0x2,
    TOVAK_OUTCOME_WON = 0x20,
    TOVAK_OUTCOME_LOST = 0x40,
    TOVAK_OUTCOME_DRAW = 0x80,
    TOVAK_OUTCOME_SUDDEN_DEATH = 0x100,
    TOVAK_OUTCOME_DECIDED = TOVAK_OUTCOME_WON | TOVAK_OUTCOME_LOST | TOVAK_OUTCOME_DRAW
};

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
    static bool IsGameInProgress();   // the match is being played
    static void ResetLevelEntities(); // what the level brought stands again as it did; what has come since is gone

    // True when the settings were other ones. They are sent to all clients, and the mode starts anew.
    static bool ChangeServerSettings( const Tovak_Game_Mode_Data& xSettings );

    // The host's commands, and that of a vote. False when it is too late for them.
    static bool RestartGame();
    static bool RestartMap();
    static bool RotateMap();
    static bool SetVotedMap( int eMission );

    // ---- The players' requests (Tovak_Game_Server_Network_Players.cpp) ----

    static void AddReadyPlayer( uint32_t uPlayer );
    static void AddContinue( int iMachine );                      // its player has read the scoreboard
    static void RequestTeamChange( uint32_t uPlayer, int iTeam ); // Tovak_Game_Server_Network_Teams.cpp
    static bool PutPlayerInGame( uint32_t uPlayer );              // false when he hasn't joined
    static void TellOfEarlierGames( uint32_t uPlayer );           // one who joins while a match runs
    static void BriefJoiner( uint32_t uPlayer );
    static void BriefAllClients();                // soon, and again: on a bad line some of it is lost
    static void ForgetPlayer( uint32_t uPlayer ); // he has left

    static void ResetGameValues( bool bFull ); // clocks; fully, also the leaders and the turns in the special role

    // ---- The outcome (Tovak_Game_Server_Network_Outcome.cpp) ----

    // Called by the states of the match.
    static void ResetLeaders();       // with each full reset of the values of a game
    static void ResetAnnouncements(); // each goes out once between two of these
    static bool IsGameOver();         // every frame of play; it may start sudden death
    static bool IsMatchComplete();    // everybody has had his turns in the special role
    static void UpdateAnnouncements();
    static void SendAwardMessages();

    // Called by the players' statistics, while a game is in progress.
    static void OnPlayerKilled( const Tovak_ImpactData& xImpact, const Tovak_MP_Stats& xKiller, uint32_t uVictim );
    static void OnScoreEvent( const Tovak_MP_Stats& xPlayer );
    static void AnnounceKill( const Tovak_ImpactData& xImpact, uint32_t uVictim ); // alone when the killer has left: nobody scores

    static uint32_t GetPlayerOutcome( const Tovak_MP_Stats& xPlayer ); // of Tovak_Player_Outcome
    static float GetTimeRemaining();                                   // huge without a time limit

private:
    static void UpdateBriefings( float fSeconds );
    static void UpdateGameState();

    static void FindLeaders();
    static bool IsScoreLimitReached();
    static bool IsTimeLimitReached();
};
