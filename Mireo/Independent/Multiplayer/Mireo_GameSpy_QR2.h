#pragma once

// Server advertising: answers browsers' questions on the game's socket, and tells the matchmaking service of the game. The game
// describes itself through the hooks, anew for each question.

#include "Core/Mireo_Types.h"
#include "Network/Mireo_NetAddress.h"

#include <span>
#include <string>
#include <vector>

struct Mireo_AdvertisedGame
{
    struct Team
    {
        std::u16string m_xName;
        int m_iScore = 0;
    };

    std::u16string m_xMissionName, m_xModeName;
    int m_iMission = 0;
    int m_iMode = 0;
    int m_iScoreLimit = 0;
    int m_iTimeLimit = 0;        // seconds
    std::vector<Team> m_axTeams; // none when everybody plays for himself
};

struct Mireo_AdvertisedPlayer
{
    int m_iTeam = 0;
    int m_iScore = 0;
    int m_iDeaths = 0;
};

struct Mireo_AdvertisingHooks
{
    Mireo_AdvertisedGame ( *m_pfnDescribeGame )() = nullptr;
    Mireo_AdvertisedPlayer ( *m_pfnDescribePlayer )( uint32_t uPlayer ) = nullptr;
};

class Mireo_GameSpy_QR2
{
public:
    static constexpr int NO_GROUP_ROOM = -1;

    static void Initialise( bool bLanOnly ); // on the game's socket
    static void Shutdown();
    static void Think();
    static void SendStateChanged();

    static bool IsActive();
    static void ProcessQuery( Mireo_NetAddress xFrom, std::span<const uint8_t> aucDatagram );
    static bool MayAnswer( uint32_t uIP ); // counts, for whatever answers questions on the game's socket

    static inline Mireo_AdvertisingHooks s_xProjectHooks;
    static inline int s_iGroupRoom = NO_GROUP_ROOM; // the lobby room that the game was made in
};
