#pragma once

// What the files of the game client share. Nobody else includes this.

#include "Multiplayer/Tovak_Game_Info.h"

#include <optional>
#include <vector>

// Times are seconds.
struct Tovak_Game_Client_State
{
    void SetConnecting( Tovak_Connecting_State eState, const char* szTrace )
    {
        m_eConnecting = eState;
        m_fConnectTimer = 0.0f;
        Tovak_Game_Info::Log( szTrace );
    }

    bool m_bInitialised = false;
    bool m_bNetwork = false; // Tovak_Game_Client_Network has started it
    char m_szServerAddress[32] = {};
    float m_fTimeOut = 0.0f;
    float m_fProblemThreshold = 0.0f;

    Tovak_Connection_Status m_eStatus = TOVAK_CONNECTION_IDLE;
    Tovak_Connecting_State m_eConnecting = TOVAK_CONNECTING_NONE;
    uint32_t m_uTerminationReason = TOVAK_TERMINATED_NONE; // without a termination: why the server puts the player off
    bool m_bConnected = false;                             // this and the next: in a network game
    bool m_bLevelLoaded = false;
    bool m_bClientReady = false;
    bool m_bGameJoined = false;
    bool m_bShutdownRequested = false;
    bool m_bJoinRequestSent = false;
    float m_fConnectTimer = 0.0f; // in the present step
    float m_fRetryTimer = 0.0f;   // since the last request to join
    float m_fSilenceTimer = 0.0f; // since the server was last heard
    uint32_t m_uMessagesHeard = 0;
    float m_fKeepAliveTimer = 0.0f;
    float m_fShutdownTimer = 0.0f;

    Tovak_Game_Info m_xClients;
    Tovak_Match_State m_eGameState = TOVAK_MATCH_NONE;
    int m_iGamesPlayed = 0;
    float m_fElapsedTime = 0.0f;
    float m_fStartClock = 0.0f; // the total real time when that was 0

    bool m_bNextMissionRequested = false;
    bool m_bNextMissionChosenByServer = false;
    int32_t m_eNextMission = TOVAK_MISSION_NULL;

    bool m_bMatchComplete = false; // the game that has ended was its last
    int m_iCountdownSound = MIREO_INVALID_HANDLE;

    // The scoreboard, which is asked for until it has been shown
    float m_fScoreboardTimeLeft = 0.0f;
    float m_fScoreboardPause = 0.0f;
    bool m_bScoreboardShown = false;
    bool m_bContinueSent = false;

    std::vector<uint16_t> m_ausUnsentRequests;           // for which the pool had no message
    std::optional<Tovak_Message_TeamReply> m_xTeamReply; // until the menu has taken it
};

inline Tovak_Game_Client_State g_xClientState;
