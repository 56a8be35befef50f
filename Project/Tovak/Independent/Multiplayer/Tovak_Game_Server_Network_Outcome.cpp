// Who leads, when a game is over, and what the players are told of it. The leaders are teams in a team deathmatch, and otherwise
// players.

#include "Multiplayer/Tovak_Game_Server_Network.h"

#include "Core/Mireo_Assert.h"
#include "Damage/Tovak_Damage_Message.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Mode.h"
#include "Multiplayer/Tovak_ConsoleMessage_System.h"
#include "Multiplayer/Tovak_Game_Mode_Strategy_Server.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Multiplayer/Tovak_Game_Server_State.h"
#include "Multiplayer/Tovak_Match_Console.h"
#include "Network/Mireo_Network.h"
#include "Scoring/Tovak_MP_Stats.h"
#include "Scoring/Tovak_Score_System.h"
#include "Scoring/Tovak_Team_Score.h"

#include <cmath>

namespace
{
// Works out who leads, whether a limit ends the game, and which messages follow from that.
// FindLeaders rebuilds s_xLeaders from the current scores, and the tests and announcements read
// that result, so it has to run before them. s_xAnnounced remembers what has been told and whether
// sudden death is on; s_uAnnouncedLeader remembers the last leader seen. Play asks IsGameOver each
// frame and calls UpdateAnnouncements while the answer is no. Kills and score events come in
// between frames through OnPlayerKilled and OnScoreEvent and use the same helpers.
constexpr float OUTCOME_ENDLESS_SECONDS = 1000000.0f;
constexpr int OUTCOME_TIME_STEP = 5; // seconds

struct Outcome_TimeWarning
{
    int m_iSecondsLeft;
    int m_eLine;
};
constexpr std::array<Outcome_TimeWarning, 3> s_axOutcomeTimeWarnings = { {
    { 300, TOVAK_CONSOLE_5_MINUTES_LEFT },
    { 60, TOVAK_CONSOLE_1_MINUTE_LEFT },
    { 10, TOVAK_CONSOLE_10_SECONDS_LEFT },
} };

// Keeps the best score and everyone who has it. With scores 3, 5, 5 the 3 is entered first, the
// first 5 empties the list and takes its place, and the second 5 joins it: best 5, count 2. The
// count matters as much as the score, since a count of 1 is a sole leader and 2 or more a tie.
struct Outcome_Leaders
{
    void Consider( uint32_t uWho, int iScore )
    {
        if ( m_iCount > 0 && iScore < m_iBest )
            return;
        // The first entry counts even when it is below the initial best of 0, so a field of
        // negative scores still has a leader.
        if ( iScore > m_iBest || m_iCount == 0 )
            m_iCount = 0;
        m_iBest = iScore;
        m_auWho[m_iCount++] = uWho;
    }

    int m_iBest = 0;
    int m_iCount = 0;
    std::array<uint32_t, TOVAK_MAX_CLIENTS> m_auWho = {};
};
Outcome_Leaders s_xLeaders;
// A team or a player's guid, depending on the mode; Outcome_GetNobody gives the matching value for
// a tie. ResetLeaders must therefore run again when the mode changes.
uint32_t s_uAnnouncedLeader = MIREO_GUID_UNREGISTERED;

struct Outcome_Announcements
{
    bool m_b20PointsLeft = false;
    bool m_b10PointsLeft = false;
    std::array<bool, s_axOutcomeTimeWarnings.size()> m_abTimeWarnings = {};
    // More than a note of what was told: while it is set, the limit tests stay open until one side
    // leads alone. ResetAnnouncements thus also ends sudden death.
    bool m_bSuddenDeath = false;
};
Outcome_Announcements s_xAnnounced;

uint32_t Outcome_GetNobody()
{
    return Tovak_Game_Mode::IsTeamDeathmatch() ? uint32_t{ TOVAK_TEAM_NEUTRAL } : MIREO_GUID_UNREGISTERED;
}

int Outcome_GetTeamScore( int eTeam )
{
    const Tovak_Team_Score* const pxTeam = Tovak_Score_System::GetServerTeamScore( eTeam );
    return pxTeam ? pxTeam->GetFrags() : 0;
}

// In a team deathmatch a player's score is that of his team, so comparing it with m_iBest tells
// whether his team leads. A player who can't be found counts as 0.
int Outcome_GetScore( uint32_t uPlayer )
{
    if ( Tovak_Game_Mode::IsTeamDeathmatch() )
    {
        const Tovak_ServerEntity_Player* const pxPlayer = Tovak_ServerEntity_Player::FindByGuid( uPlayer );
        return pxPlayer ? Outcome_GetTeamScore( pxPlayer->m_eTeam ) : 0;
    }
    const Tovak_MP_Stats* const pxStats = Tovak_Score_System::GetMPStats( uPlayer );
    return pxStats ? pxStats->GetScore() : 0;
}

void Outcome_Tell( uint32_t uPlayer, int eLine )
{
    Tovak_ConsoleMessage_System::SendShortConsoleMessage( eLine, 0, MIREO_DEST_PLAYERS_CLIENT, uPlayer );
}

void Outcome_TellAllOnce( bool& bTold, int eLine )
{
    // The exchange sets the flag and returns its old value, so the line goes out on the first call
    // only.
    if ( !std::exchange( bTold, true ) )
        Tovak_ConsoleMessage_System::SendToAllPlayers( eLine );
}

bool Outcome_IsSuddenDeathAllowed()
{
    return Tovak_Game_Mode::GetModeOptions().m_xLimits.m_bSuddenDeath;
}

// At a limit: a tie plays on when the options allow it.
bool Outcome_IsLimitFinal()
{
    if ( s_xLeaders.m_iCount < 2 )
        return true;
    // Latched: a tie at a limit starts sudden death, and later ties keep it going. At 10:10 when
    // time runs out this returns false; at 11:10 the count is 1 and the game is over. Without the
    // option a tie is final at once.
    s_xAnnounced.m_bSuddenDeath |= Outcome_IsSuddenDeathAllowed();
    return !s_xAnnounced.m_bSuddenDeath;
}

void Outcome_AnnounceScoreLimit()
{
    const int iLimit = Tovak_Game_Mode::GetFragLimit();
    // With a limit of 50, a best of 30 leaves 20 and gives the first line, a best of 40 leaves 10
    // and gives the second. A jump from 29 to 40 gives only the second.
    const int iPointsLeft = iLimit - s_xLeaders.m_iBest;
    if ( iLimit == 0 || s_xLeaders.m_iBest < 0 )
        return;

    if ( iPointsLeft <= 10 )
        Outcome_TellAllOnce( s_xAnnounced.m_b10PointsLeft, TOVAK_CONSOLE_10_POINTS_LEFT );
    else if ( iPointsLeft <= 20 )
        Outcome_TellAllOnce( s_xAnnounced.m_b20PointsLeft, TOVAK_CONSOLE_20_POINTS_LEFT );
}

void Outcome_AnnounceTimeLimit()
{
    if ( g_xServerState.m_fTimeLimit == 0.0f )
        return;

    const float fSecondsLeft = g_xServerState.m_fTimeLimit - g_xServerState.m_fElapsedTime;
    // Rounds up to whole steps of five seconds, so each warning has a window that a frame won't
    // miss. For the 60 second line that is from just under 61 down to 56: (60.9 + 4) / 5 is 12 and
    // 12 * 5 is 60. The flag keeps it to one message within the window.
    const int iSteps = static_cast<int>( ( fSecondsLeft + OUTCOME_TIME_STEP - 1 ) / OUTCOME_TIME_STEP );
    for ( size_t uWarning = 0; uWarning < s_axOutcomeTimeWarnings.size(); ++uWarning )
    {
        if ( iSteps * OUTCOME_TIME_STEP == s_axOutcomeTimeWarnings[uWarning].m_iSecondsLeft )
            Outcome_TellAllOnce( s_xAnnounced.m_abTimeWarnings[uWarning], s_axOutcomeTimeWarnings[uWarning].m_eLine );
    }
}

void Outcome_AnnounceLeadingTeam( uint32_t uNew )
{
    // A tie is passed over in silence but still recorded by the caller, so a team that regains the
    // lead is announced again.
    if ( s_xLeaders.m_iBest > 0 && uNew != s_uAnnouncedLeader && uNew != TOVAK_TEAM_NEUTRAL )
        Tovak_ConsoleMessage_System::SendToAllPlayers( uNew == TOVAK_TEAM_RUSSIAN ? TOVAK_CONSOLE_RUSSIANS_LEAD
                                                                                  : TOVAK_CONSOLE_GERMANS_LEAD );
}

void Outcome_AnnounceLeadingPlayer( uint32_t uNew )
{
    const bool bHadLeader = s_uAnnouncedLeader != MIREO_GUID_UNREGISTERED;
    if ( s_xLeaders.m_iBest <= 0 || uNew == s_uAnnouncedLeader )
        return;

    // Reached when a sole lead turns into a tie; only those who share it are told. After that
    // nobody is recorded, so whoever breaks the tie hears that he leads and no one hears that he
    // lost it.
    if ( uNew == MIREO_GUID_UNREGISTERED )
    {
        for ( int iLeader = 0; iLeader < s_xLeaders.m_iCount; ++iLeader )
            Outcome_Tell( s_xLeaders.m_auWho[iLeader], TOVAK_CONSOLE_LEAD_SHARED );
        return;
    }
    if ( bHadLeader )
        Outcome_Tell( s_uAnnouncedLeader, TOVAK_CONSOLE_LEAD_LOST );
    Outcome_Tell( uNew, TOVAK_CONSOLE_YOU_LEAD );
}

void Outcome_AnnounceLeader()
{
    if ( Tovak_Game_Mode::IsObjectiveMode() )
        return;

    const uint32_t uNew = s_xLeaders.m_iCount == 1 ? s_xLeaders.m_auWho[0] : Outcome_GetNobody();
    Tovak_Game_Mode::IsTeamDeathmatch() ? Outcome_AnnounceLeadingTeam( uNew ) : Outcome_AnnounceLeadingPlayer( uNew );
    // Stored even when nothing was said, because the next call compares against it.
    s_uAnnouncedLeader = uNew;
}
}

// ---- Life

void Tovak_Game_Server_Network::ResetLeaders()
{
    s_xLeaders = {};
    s_uAnnouncedLeader = Outcome_GetNobody();
}

void Tovak_Game_Server_Network::ResetAnnouncements()
{
    s_xAnnounced = {};
}

// ---- The end of a game

void Tovak_Game_Server_Network::FindLeaders()
{
    MIREO_ASSERT( Tovak_Game_Mode::IsGameNetworked(), "Should only occur in networked (multiplayer) games" );
    s_xLeaders = {};
    if ( Tovak_Game_Mode::IsTeamDeathmatch() )
    {
        for ( const Tovak_Team eTeam : { TOVAK_TEAM_GERMAN, TOVAK_TEAM_RUSSIAN } )
            s_xLeaders.Consider( eTeam, Outcome_GetTeamScore( eTeam ) );
        return;
    }
    // Only active clients are entered, so the list can't outgrow m_auWho and one who has left no
    // longer leads.
    for ( const Tovak_Client_Record& xClient : Tovak_Game_Server::GetClients().GetActiveClients() )
        s_xLeaders.Consider( xClient.m_uGuid, Outcome_GetScore( xClient.m_uGuid ) );
}

bool Tovak_Game_Server_Network::IsScoreLimitReached()
{
    const int iLimit = Tovak_Game_Mode::GetFragLimit();
    const bool bReached = iLimit != 0 && s_xLeaders.m_iBest >= iLimit;
    // Once sudden death is on, the limit itself no longer matters: the first sole leader ends the
    // game.
    return ( bReached || s_xAnnounced.m_bSuddenDeath ) && Outcome_IsLimitFinal();
}

bool Tovak_Game_Server_Network::IsTimeLimitReached()
{
    const bool bReached = g_xServerState.m_fTimeLimit > 0.0f && g_xServerState.m_fElapsedTime >= g_xServerState.m_fTimeLimit;
    return ( bReached || s_xAnnounced.m_bSuddenDeath ) && Outcome_IsLimitFinal();
}

bool Tovak_Game_Server_Network::IsGameOver()
{
    FindLeaders();
    // The limit tests below may switch sudden death on. Comparing before and after sends the
    // message once, at the moment it starts.
    const bool bWasSuddenDeath = s_xAnnounced.m_bSuddenDeath;
    const bool bOver = IsScoreLimitReached() || IsTimeLimitReached();
    if ( s_xAnnounced.m_bSuddenDeath && !bWasSuddenDeath )
        Tovak_ConsoleMessage_System::SendToAllPlayers( TOVAK_CONSOLE_SUDDEN_DEATH );
    return bOver || Tovak_Game_Server::GetStrategy().IsGameOver();
}

bool Tovak_Game_Server_Network::IsMatchComplete()
{
    const int iTurns = Tovak_Game_Mode::GetModeOptions().m_xLimits.m_uRoleTurns;
    auto axClients = Tovak_Game_Server::GetClients().GetActiveClients();
    // With no turns to play, each game completes the match. The check for empty is needed because
    // all_of is true for an empty list, which would complete a match without players.
    return iTurns == 0 || ( !axClients.empty() && std::ranges::all_of( axClients, [=]( const Tovak_Client_Record& xClient ) {
               return xClient.m_iRoleTurns >= iTurns;
           } ) );
}

float Tovak_Game_Server_Network::GetTimeRemaining()
{
    const int iLimit = Tovak_Game_Mode::GetRoundTimeLimit();
    // Never below zero, even when sudden death runs past the limit.
    return iLimit == 0 ? OUTCOME_ENDLESS_SECONDS : std::max( static_cast<float>( iLimit ) - g_xServerState.m_fElapsedTime, 0.0f );
}

uint32_t Tovak_Game_Server_Network::GetPlayerOutcome( const Tovak_MP_Stats& xPlayer )
{
    if ( !IsInitialised() || xPlayer.GetOwner() == MIREO_GUID_UNREGISTERED )
        return 0;

    FindLeaders();
    const int iLimit = Tovak_Game_Mode::GetFragLimit();
    const bool bBest = Outcome_GetScore( xPlayer.GetOwner() ) == s_xLeaders.m_iBest;
    const bool bAlone = s_xLeaders.m_iCount == 1;
    // Only the score limit and sudden death under one decide here; a game ended by time alone is
    // left to IsGameOver.
    const bool bDecided = iLimit != 0 && ( s_xLeaders.m_iBest >= iLimit || s_xAnnounced.m_bSuddenDeath );
    if ( bDecided && !bBest )
        return TOVAK_OUTCOME_LOST;
    // At a limit of 50 with 50:50, both get DRAW without sudden death. With it they fall through
    // and get SUDDEN_DEATH and BEST together. With 50:48 the first gets WON, and the second was
    // already returned as LOST.
    if ( bDecided && ( bAlone || !Outcome_IsSuddenDeathAllowed() ) )
        return bAlone ? TOVAK_OUTCOME_WON : TOVAK_OUTCOME_DRAW;

    uint32_t uOutcome = bDecided ? TOVAK_OUTCOME_SUDDEN_DEATH : 0u;
    if ( bBest )
        uOutcome |= bAlone ? TOVAK_OUTCOME_BEST | TOVAK_OUTCOME_SOLE_BEST : TOVAK_OUTCOME_BEST;
    return uOutcome;
}

// ---- What the players are told

void Tovak_Game_Server_Network::AnnounceKill( const Tovak_ImpactData& xImpact, uint32_t uVictim )
{
    if ( Mireo_Message* const pxMessage = Tovak_Game_Info::CreateKillMessage( { .m_uAttacker = xImpact.m_uAttacker,
                                                                                .m_uVictim = uVictim,
                                                                                .m_usFlags = xImpact.m_usFlags,
                                                                                .m_eWeaponType = xImpact.m_eWeaponType,
                                                                                .m_sBone = xImpact.m_sBone } ) )
        Mireo_Network::SendMessage( pxMessage );
}

void Tovak_Game_Server_Network::UpdateAnnouncements()
{
    FindLeaders();
    Outcome_AnnounceScoreLimit();
    Outcome_AnnounceTimeLimit();
    Outcome_AnnounceLeader();
}

void Tovak_Game_Server_Network::SendAwardMessages()
{
    FindLeaders();
    // A best score below 1 means nobody has earned anything, so no one is told that he won or
    // lost.
    if ( s_xLeaders.m_iBest < 1 || Tovak_Game_Mode::GetGameModeType() == TOVAK_GAME_MODE_ASSASSINATION )
        return;

    for ( const Tovak_Client_Record& xClient : Tovak_Game_Server::GetClients().GetActiveClients() )
    {
        const bool bBest = Outcome_GetScore( xClient.m_uGuid ) == s_xLeaders.m_iBest;
        Outcome_Tell( xClient.m_uGuid, !bBest                     ? TOVAK_CONSOLE_YOU_HAVE_LOST
                                       : s_xLeaders.m_iCount == 1 ? TOVAK_CONSOLE_YOU_HAVE_WON
                                                                  : TOVAK_CONSOLE_LEAD_SHARED );
    }
}

// ---- Events

void Tovak_Game_Server_Network::OnPlayerKilled( const Tovak_ImpactData& xImpact, const Tovak_MP_Stats& xKiller, uint32_t uVictim )
{
    if ( !IsInitialised() || !Tovak_ServerEntity_Player::FindByGuid( xKiller.GetOwner() ) ||
         !Tovak_ServerEntity_Player::FindByGuid( uVictim ) )
        return;

    Tovak_Game_Server::GetStrategy().OnPlayerKilled( xKiller.GetOwner(), uVictim );
    // Asked after the strategy has heard of the kill, so its verdict includes it. The state isn't
    // changed here: Match_UpdatePlay asks again and ends the game.
    const bool bOver = IsGameOver();
    AnnounceKill( xImpact, uVictim );
    // A decided game gets no more news of leads and points left.
    if ( !bOver && !( GetPlayerOutcome( xKiller ) & TOVAK_OUTCOME_DECIDED ) )
        UpdateAnnouncements();
}

void Tovak_Game_Server_Network::OnScoreEvent( const Tovak_MP_Stats& xPlayer )
{
    if ( !IsInitialised() || xPlayer.GetOwner() == MIREO_GUID_UNREGISTERED )
        return;

    // Any decided outcome ends the game, a lost one too: it means that somebody has reached the
    // limit.
    if ( GetPlayerOutcome( xPlayer ) & TOVAK_OUTCOME_DECIDED )
        SetGameState( TOVAK_MATCH_GAME_ENDED );
    else
        UpdateAnnouncements();
}
