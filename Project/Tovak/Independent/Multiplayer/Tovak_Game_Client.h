#pragma once

// This machine's view of the game, also on the host and in single player: the connection, the other players, the time played.
// Main thread only.

#include "ChunkSystem/Mireo_ChunkHeader.h"
#include "Multiplayer/Tovak_Game_Info.h"

#include <optional>

class Mireo_Message;
class Mireo_SaveBlock;

class Tovak_Game_Client
{
public:
    static constexpr uint32_t CHUNK_TAG = Mireo_ChunkTag( "scgc" );

    // ---- Life ----

    static void InstallNetworkHooks(); // once, at start-up: the network asks the client records for names

    // Start is for local games; Tovak_Game_Client_Network starts the others. Both times are seconds of the server's silence.
    static void Start( float fTimeOut, float fProblemThreshold );
    static void Shutdown();
    static bool IsInitialised();

    [[nodiscard]] static bool WriteChunk( Mireo_SaveBlock& xBlock );
    static bool ReadChunk( Mireo_RecordCursor& xBody ); // behind the header; the connection stays as it is

    // ---- Frame ----

    static void Update(); // of a local game; while connecting, one step of that
    static void WatchConnection();
    static void UpdateCountdownSound(); // of the last seconds of a match
    static void StopCountdownSound();

    // ---- Messages (Tovak_Game_Client_Messages.cpp) ----

    static bool HandleMessage( const Mireo_Message* pxMessage ); // false for one that isn't the client's

    static void SendJoinRequest();
    static bool SendToServer( Mireo_Message* pxMessage, uint32_t uPlayer, bool bReliable ); // false for null
    static void RequestNewSkin( int iSkinIndex );                                           // among those of network games
    static void RequestSuicide();
    static void RequestShutdown(); // nothing on the host

    // ---- The connection ----

    static void Terminate( uint32_t uReason );
    static Tovak_Connection_Status GetConnectionStatus();
    static bool IsTerminated() { return GetConnectionStatus() == TOVAK_CONNECTION_TERMINATED; }
    static bool HasConnectionEnded(); // takes over what the engine knows
    static bool IsMissionChangeRequired() { return GetTerminationReason() == TOVAK_TERMINATED_WRONG_MISSION; }
    static bool IsShutdownComplete();
    static uint32_t GetTerminationReason(); // a Mireo_TerminationReason or a Tovak_Termination_Reason
    static const Mireo_UnicodeChar* GetTerminationReasonText( uint32_t uReason );

    // ---- The game ----

    static bool IsClientReady(); // the game core has been started for it
    static bool IsGameJoined();  // the server has admitted the local players, and given them bodies
    static bool IsNextMissionRequested();
    static int32_t GetNextMission(); // that the server plays, or is about to
    static Tovak_Match_State GetGameState();
    static int GetGameNumber();      // on this map, from 1
    static float GetTimeRemaining(); // seconds; the time played when there is no limit

    static Tovak_Game_Info& GetClients();
    static int GetNumberOfClients() { return GetClients().GetNumberOfClients(); }

    // -1 for a player who isn't known, or has no lives to count. MIREO_GUID_UNREGISTERED is the first local player.
    static int GetRoleTurns( uint32_t uPlayerGuid );
    static int GetLivesLeft( uint32_t uPlayerGuid );

    static inline std::optional<Tovak_Profile_Slots> s_aiProfileSlots; // only while the client runs
    static inline float s_fOldUpdateTolerance = 1.5f; // seconds: an update that is older than the last by more moves nothing

private:
    static constexpr float SHUTDOWN_SECONDS = 5.0f; // that the server has to answer

    static void UpdateConnectingOnHost();
};
