#pragma once

// What the files of the game server share. Nobody else includes this.

#include "Multiplayer/Tovak_Game_Info.h"

// Times are seconds.
struct Tovak_Game_Server_State
{
    bool m_bInitialised = false;
    bool m_bGameRunning = false; // its level is loaded
    bool m_bNextMissionSent = false;
    Tovak_Game_Info m_xClients;
    float m_fClientTimeOut = 30.0f;

    float m_fElapsedTime = 0.0f; // of this game
    float m_fLevelTime = 0.0f;
    float m_fScoreTimer = 0.0f;
    float m_fGameInfoTimer = 0.0f;

    Tovak_Match_State m_eMatchState = TOVAK_MATCH_NONE;
    int m_iGamesPlayed = 0; // on this map
};

inline Tovak_Game_Server_State g_xServerState;
