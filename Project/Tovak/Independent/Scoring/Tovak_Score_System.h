#pragma once

// Every player's scores, statistics and points of fame, by the slot of his client record. The server half holds the objects that
// the game changes, and makes the messages; the client half holds the copies that these fill, also in single player. Each half
// lives as long as the game's server or client. A player who has no slot has no objects: null, or 0. Main thread only.

#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_Types.h"

class Mireo_Message;
class Tovak_MP_Stats;
class Tovak_PointsOfFame;
class Tovak_Stats;
class Tovak_Team_Score;
struct Tovak_Score;

// A row of the score table.
struct Tovak_Frag_Count
{
    void Fields( Mireo_RecordCursor& xRecord )
    {
        xRecord.Field( m_uPlayer, m_sDeaths, m_sScore, m_usPing, m_usRoleTurns, m_usLives, m_sKills );
    }
    bool operator==( const Tovak_Frag_Count& ) const = default;

    uint32_t m_uPlayer = MIREO_GUID_UNREGISTERED;
    int16_t m_sDeaths = 0;
    int16_t m_sScore = 0;
    uint16_t m_usPing = 0; // milliseconds
    uint16_t m_usRoleTurns = 0;
    uint16_t m_usLives = 0;
    int16_t m_sKills = 0;
};

// Of a player, over the rounds that a match has behind it.
struct Tovak_Match_Totals
{
    int m_iScore = 0;
    int m_iKills = 0;
    int m_iDeaths = 0;
};

class Tovak_Score_System
{
public:
    static constexpr int MAX_SHOWN_PING = 666; // milliseconds

    // ---- The server half (Tovak_Score_System_Server.cpp) ----

    static void InitialiseServer();
    static void ShutdownServer();
    static void ResetServer();
    static void ResetServerFragCounts(); // and the network statistics: between two games of a match
    static void ResetServerTeam( int iTeam );
    static bool IsServerRunning();
    static void CreatePlayerScoreObjects( uint32_t uPlayer ); // fresh ones, for a new server player
    static void UpdateServer();

    static Tovak_Stats* GetStats( uint32_t uPlayer );
    static Tovak_MP_Stats* GetMPStats( uint32_t uPlayer );
    static Tovak_PointsOfFame* GetPointsOfFame( uint32_t uPlayer );
    static const Tovak_Frag_Count* GetServerFragCount( uint32_t uPlayer ); // as of the last RefreshScores
    static Tovak_Team_Score* GetServerTeamScore( int iTeam );              // null for a team that keeps none
    static int GetServerTeamScoreOfPlayer( uint32_t uPlayer );
    static int CountServerPlayersOfTeam( int iTeam );

    // The caller addresses and sends them. Null when there is nothing to say.
    static void RefreshScores(); // before each CreateScoreMessage
    static Mireo_Message* CreateScoreMessage();
    static Mireo_Message* CreateTeamScoreMessage();
    static Mireo_Message* CreateMPStatsMessage( bool bThisRound = true, bool bEarlierRounds = false ); // of the match
    static Mireo_Message* CreateStatsUpdateMessage(); // in a local game it stops the mission's clocks

    // ---- The client half (Tovak_Score_System_Client.cpp) ----

    static void InitialiseClient();
    static void ShutdownClient();
    static void ResetClient();
    static void ResetClientFragCounts(); // and the network statistics and totals: when a match waits for players
    static void ResetClientPlayer( uint32_t uPlayer );
    static bool IsClientRunning();

    static void HandleScoreMessage( const Mireo_Message* pxMessage ); // any of the four
    static bool HaveStatsArrived();
    static void ShowResults(); // at the end of a game: makes each player's Tovak_Score; of a round: adds it to the totals

    // Null until the server has sent it.
    static const Tovak_Score* GetScore( uint32_t uPlayer );
    static const Tovak_Frag_Count* GetFragCount( uint32_t uPlayer );
    static const Tovak_Stats* GetClientStats( uint32_t uPlayer );
    static const Tovak_MP_Stats* GetClientMPStats( uint32_t uPlayer );
    static const Tovak_PointsOfFame* GetClientPointsOfFame( uint32_t uPlayer );
    static const Tovak_Team_Score* GetTeamScore( int iTeam );

    static Tovak_Match_Totals GetTotals( uint32_t uPlayer );
    static int GetPlayerScore( uint32_t uPlayer );
    static int GetTeamScoreOfPlayer( uint32_t uPlayer );
    static int GetHighestPlayerScore();       // at least 0
    static int GetSecondHighestPlayerScore(); // for who leads, to see by how much; the highest, for one who is alone
    static int GetHighestTeamScore();
    static int GetTeamIndex( uint32_t uPlayer );             // 0 or 1 in the table of two teams, else -1
    static int GetShownPing( const Tovak_Frag_Count& xRow ); // the local player's is this machine's own measure
    static int CountClientPlayersOfTeam( int iTeam );

private:
    static constexpr uint32_t MESSAGE_TRAILER = 0x45524353;
};
