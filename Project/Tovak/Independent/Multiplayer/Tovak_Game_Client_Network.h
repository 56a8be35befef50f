#pragma once

// The game client's life in a network game, on the host as on the machines that join it. The core takes it from step to step:
// Initialise, Connect, LoadLevel, JoinGame, StartGame; UpdatePlaying each frame; StopGame, and for the next map LoadLevel again.
// The host's own client shares the server's network and level. Times are seconds. Main thread only.

#include "Game/Tovak_Game_Types.h"
#include "Multiplayer/Tovak_Game_Info.h"

#include <optional>

class Tovak_ClientEntity_Player;
class Tovak_Game_Mode_Strategy_Client;
struct Mireo_Vector_3;
struct Tovak_Game_Options;

class Tovak_Game_Client_Network
{
public:
    // ---- Life ----

    static void Initialise( const Tovak_Game_Options& xOptions, float fTimeOut, float fProblemThreshold ); // 0: no time-out
    static void Connect();
    static void UpdateConnecting(); // each frame until the connection is valid, or has ended
    static bool LoadLevel();        // on the host the server has
    static void JoinGame();         // asks the server
    static void UpdateJoining();    // each frame until he is admitted, or refused
    static void StartGame();
    static void UpdatePlaying(); // each frame of the game
    static void StopGame();
    static void LoadNextMission(); // makes it the current one; its level is yet to be loaded
    static void Shutdown();        // the termination reason stays, for the menus
    static bool IsInitialised();

    // ---- The match, as the server tells it ----

    static void SetGameState( Tovak_Match_State eState );
    static void OnFirstGameState( Tovak_Match_State eState ); // of the match that he has just joined
    static void SelectModeStrategy();                         // that of the running mode
    static Tovak_Game_Mode_Strategy_Client& GetStrategy();
    static bool IsGamePlaying(); // never in a local game
    static float GetScoreboardTimeLeft();
    static bool IsMatchComplete(); // the game that has ended was the match's last

    // ---- What the local players ask of the server ----

    static void SendReady();    // he wants to enter the match
    static void SendContinue(); // from the scoreboard, once for each
    static void SendTeamRequest( uint32_t uPlayer, int iTeam );
    static std::optional<Tovak_Message_TeamReply> TakeTeamReply(); // the answer, once

    // ---- Questions of the HUD, the camera and the menus ----

    static bool IsFriendlyPlayer( uint32_t uPlayer );   // to the first local player, who may also watch him
    static const Mireo_UnicodeChar* GetObjectiveText(); // null in a mode without one

    // Where the mode wants the two pointers of his compass to point; gives how many of them, 0 to 2.
    static int GetMarkerPositions( const Tovak_ClientEntity_Player& xPlayer, Mireo_Vector_3& xFirst, Mireo_Vector_3& xSecond );
};
