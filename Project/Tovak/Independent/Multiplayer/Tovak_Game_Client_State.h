#pragma once

// What the files of the game client share. Nobody else includes this.

#include "Multiplayer/Tovak_Game_Info.h"

// Times are seconds.
struct Tovak_Game_Client_State
{
    bool m_bInitialised = false;
    float m_fTimeOut = 0.0f;
    float m_fProblemThreshold = 0.0f;

    Tovak_Connection_Status m_eStatus = TOVAK_CONNECTION_IDLE;
    Tovak_Connecting_State m_eConnecting = TOVAK_CONNECTING_NONE;
    uint32_t m_uTerminationReason = TOVAK_TERMINATED_NONE;
    bool m_bClientReady = false;
    bool m_bGameJoined = false;
    bool m_bShutdownRequested = false;
    float m_fConnectTimer = 0.0f; // in the present step
    float m_fSilenceTimer = 0.0f; // since the server last told its time
    float m_fKeepAliveTimer = 0.0f;
    float m_fShutdownTimer = 0.0f;

    Tovak_Game_Info m_xClients;
    Tovak_Match_State m_eGameState = TOVAK_MATCH_NONE;
    int m_iGamesPlayed = 0;
    float m_fElapsedTime = 0.0f;
    float m_fStartClock = 0.0f; // the network clock when that was 0

    bool m_bNextMissionRequested = false;
    bool m_bNextMissionChosenByServer = false;
    int32_t m_eNextMission = TOVAK_MISSION_NULL;
};

inline Tovak_Game_Client_State g_xClientState;
