#pragma once

// What the files of the game server share. Nobody else includes this.

#include "Multiplayer/Tovak_Game_Info.h"

#include <map>
#include <vector>

class Tovak_Game_Mode_Strategy_Server;

// Times are seconds.
struct Tovak_Game_Server_State
{
    bool m_bInitialised = false; // in either kind of game
    bool m_bGameRunning = false; // its level is loaded
    bool m_bNextMissionSent = false;
    Tovak_Game_Info m_xClients;
    float m_fClientTimeOut = 30.0f;

    float m_fElapsedTime = 0.0f; // of this game
    float m_fLevelTime = 0.0f;
    float m_fScoreTimer = 0.0f;
    float m_fGameInfoTimer = 0.0f;

    Tovak_Match_State m_eMatchState = TOVAK_MATCH_NONE;
    int m_iGamesPlayed = 0;                                  // complete matches, on this map
    Tovak_Game_Mode_Strategy_Server* m_pxStrategy = nullptr; // of the mode

    // ---- Of a network game ----

    bool m_bNetwork = false;
    bool m_bConnected = false;
    bool m_bLevelLoaded = false;
    bool m_bLevelChangeRequested = false;
    bool m_bLeavingState = false;
    bool m_bMatchComplete = false; // as was announced at the last game's end; who joins later doesn't change it

    float m_fStateTimer = 0.0f; // of the match state's wait; faster while players shorten it
    float m_fTimeLimit = 0.0f;  // as of the start of play; 0 is none
    int m_iGameNumber = 0;      // of this match, from 1
    int m_eVotedMission = TOVAK_MISSION_NULL;

    // How often the clients are still to be sent all records whole, and when next.
    int m_iBriefingsLeft = 0;
    float m_fBriefingTimer = 0.0f;
    std::array<uint32_t, TOVAK_MAX_CLIENTS> m_auMessagesHeard = {}; // from each client's machine, at the last look

    // Their machines are still connected, so that they learn why.
    struct Leaver
    {
        uint32_t m_uPlayer;
        float m_fSecondsLeft;
    };
    std::vector<Leaver> m_axLeavers;
    std::map<uint32_t, float> m_xSecondsOutside; // for which each connected player hasn't joined

    std::vector<uint32_t> m_auReadyPlayers;
    std::vector<uint32_t> m_auContinuedPlayers; // they have read the scoreboard
};

inline Tovak_Game_Server_State g_xServerState;
