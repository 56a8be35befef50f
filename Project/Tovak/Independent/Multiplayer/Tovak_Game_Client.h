#pragma once

// This machine's view of the game, also on the host and in single player: the connection, the other players, the time played.

#include "Multiplayer/Tovak_Game_Info.h"

#include <optional>

class Mireo_Message;

enum Tovak_Connection_Status : int32_t
{
    TOVAK_CONNECTION_IDLE,
    TOVAK_CONNECTION_CONNECTING,
    TOVAK_CONNECTION_VALID,
    TOVAK_CONNECTION_PROBLEMS,
    TOVAK_CONNECTION_TERMINATED
};

class Tovak_Game_Client
{
public:
    // Start is for local games; Tovak_Game_Client_Network starts the others. Both times are seconds of the server's silence.
    static void Start( float fTimeOut, float fProblemThreshold );
    static void Shutdown();
    static bool IsInitialised();

    static void Update(); // while connecting, one step of that

    static bool HandleMessage( const Mireo_Message* pxMessage ); // false for one that isn't the client's
    static void Terminate( uint32_t uReason );

    static Tovak_Connection_Status GetConnectionStatus();
    static bool IsTerminated() { return GetConnectionStatus() == TOVAK_CONNECTION_TERMINATED; }
    static uint32_t GetTerminationReason(); // a Mireo_TerminationReason or a Tovak_Termination_Reason

    static int GetNumberOfClients();
    static float GetTimeRemaining(); // seconds; the time played when there is no limit

    // -1 for a player who isn't known, or has no lives to count. MIREO_GUID_UNREGISTERED is the first local player.
    static int GetRoleTurns( uint32_t uPlayerGuid );
    static int GetLivesLeft( uint32_t uPlayerGuid );

    static inline std::optional<Tovak_Profile_Slots> s_aiProfileSlots; // only while the client runs
    static inline float s_fOldUpdateTolerance = 1.5f; // seconds: an update that is older than the last by more moves nothing
};
