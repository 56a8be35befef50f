// The scores that the game changes, and the messages that tell the clients of them.

#include "Scoring/Tovak_Score_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Mode.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"
#include "Scoring/Tovak_MP_Stats.h"
#include "Scoring/Tovak_PointsOfFame.h"
#include "Scoring/Tovak_Stats.h"
#include "Scoring/Tovak_Team_Score.h"

namespace
{
constexpr float SCORE_RESEND_SECONDS = 2.0f; // rows travel unreliably
// Lies below 32767, the most that an int16_t holds, so a value clamped to it survives the
// narrowing.
constexpr int SCORE_ROW_LIMIT = 32000;

// All that the server keeps for one player. The row is a snapshot made by RefreshScores from the
// statistics; changing the statistics doesn't change it until the next refresh.
struct Score_ServerSlot
{
    Tovak_Stats m_xStats{ true };
    Tovak_MP_Stats m_xMPStats{ true };
    Tovak_MP_Stats m_xEarlierRounds{ true }; // of this match
    Tovak_PointsOfFame m_xFame{ true };
    std::optional<Tovak_Frag_Count> m_xRow;
    // Starts at the limit, so the first row is due as soon as it exists.
    float m_fSinceSent = SCORE_RESEND_SECONDS; // as much for a row that has changed

    bool IsDue() const { return m_xRow && m_fSinceSent >= SCORE_RESEND_SECONDS; }
};

struct Score_Server
{
    std::array<std::optional<Score_ServerSlot>, TOVAK_MAX_CLIENTS> m_axSlots; // from the making of the player's body on
    std::array<std::optional<Tovak_Team_Score>, TOVAK_NUMBER_OF_TEAMS> m_axTeams;
    // Begins at the last slot, so that the first step forward lands on slot 0.
    int m_iLastInTurn = TOVAK_MAX_CLIENTS - 1;
    bool m_bRunning = false;
};
Score_Server s_xServerScores;

// Gives references to the filled slots only, in the order of the array. It is worked out while one
// walks it, so nobody may create or empty slots during the walk.
auto Score_GetServerSlots()
{
    return s_xServerScores.m_axSlots | std::views::filter( &std::optional<Score_ServerSlot>::has_value ) |
           std::views::transform( []( std::optional<Score_ServerSlot>& xSlot ) -> Score_ServerSlot& { return *xSlot; } );
}

Score_ServerSlot* Score_FindServerSlot( uint32_t uPlayer )
{
    const int iSlot = Tovak_Game_Server::GetClients().FindClientIndex( uPlayer, true );
    // A client may have an index but no objects yet, as CreatePlayerScoreObjects comes later; that
    // is null as well.
    return iSlot >= 0 && s_xServerScores.m_axSlots[iSlot] ? &*s_xServerScores.m_axSlots[iSlot] : nullptr;
}

Tovak_Frag_Count Score_MakeRow( const Score_ServerSlot& xSlot, const Tovak_Client_Record& xClient )
{
    const auto fnSigned = []( int iValue ) {
        // Clamping comes before the cast: 40000 becomes 32000, where a bare cast would turn it
        // into -25536.
        return static_cast<int16_t>( std::clamp( iValue, -SCORE_ROW_LIMIT, SCORE_ROW_LIMIT ) );
    };
    // A negative value becomes 0 here; a bare cast would make 65535 of -1.
    const auto fnUnsigned = []( int iValue, int iMost ) { return static_cast<uint16_t>( std::clamp( iValue, 0, iMost ) ); };

    const Tovak_MP_Stats& xMatch = xSlot.m_xMPStats;
    // A networked game keeps its counts in the match statistics, a local one in the mission
    // statistics. Each row draws deaths, score and kills from the same one of the two.
    const bool bMatch = Tovak_Game_Mode::IsGameNetworked();
    const int iMatchScore =
        Tovak_Game_Mode::GetGameModeType() == TOVAK_GAME_MODE_ASSASSINATION ? xMatch.GetAssassinationScore() : xMatch.GetScore();
    const int iPing = bMatch ? static_cast<int>( Mireo_Network::GetPlayerPing( xClient.m_uGuid ) ) : 0;
    return { .m_uPlayer = xClient.m_uGuid,
             .m_sDeaths = fnSigned( bMatch ? xMatch.GetDeaths() : xSlot.m_xStats.Get( Tovak_Stats::DEATHS ) ),
             .m_sScore = fnSigned( bMatch ? iMatchScore : xSlot.m_xStats.Get( Tovak_Stats::SCORE ) ),
             .m_usPing = fnUnsigned( iPing, Tovak_Score_System::MAX_SHOWN_PING ),
             .m_usRoleTurns = fnUnsigned( xClient.m_iRoleTurns, SCORE_ROW_LIMIT ),
             .m_usLives = fnUnsigned( xClient.m_iLives, SCORE_ROW_LIMIT ),
             .m_sKills = fnSigned( bMatch ? xMatch.GetKills() : xSlot.m_xStats.Get( Tovak_Stats::KILLS ) ) };
}

// Null when there are no rows.
const Tovak_Frag_Count* Score_TakeRowInTurn()
{
    // Each slot is tried once, beginning behind the last one served and ending with that one
    // itself. With rows in slots 1 and 4, calls give 1, 4, 1 and so on; a single row comes back
    // every time.
    for ( int iTries = 0; iTries < TOVAK_MAX_CLIENTS; ++iTries )
    {
        s_xServerScores.m_iLastInTurn = ( s_xServerScores.m_iLastInTurn + 1 ) % TOVAK_MAX_CLIENTS;
        const std::optional<Score_ServerSlot>& xSlot = s_xServerScores.m_axSlots[s_xServerScores.m_iLastInTurn];
        if ( xSlot && xSlot->m_xRow )
            return &*xSlot->m_xRow;
    }
    return nullptr;
}

// fnWrite is called twice: first to measure.
template <class Write> Mireo_Message* Score_CreateMessage( Tovak_MsgID eMsgID, Write fnWrite )
{
    // Gives the function the form of a record, since CreateMessage asks its argument for Fields.
    // Both calls must write the same number of bytes, so fnWrite must not change anything that it
    // writes.
    struct Record
    {
        void Fields( Mireo_RecordCursor& xRecord ) { m_fnWrite( xRecord ); }
        Write& m_fnWrite;
    };
    return Mireo_Network::CreateMessage( eMsgID, Record{ fnWrite } );
}

uint32_t Score_CountServerSlots()
{
    return static_cast<uint32_t>( std::ranges::distance( Score_GetServerSlots() ) );
}
}

// ---- Life

void Tovak_Score_System::InitialiseServer()
{
    MIREO_ASSERT( !IsServerRunning(), "Forgot to shutdown score system" );
    ShutdownServer();
    // Must be set before the reset, because ResetServer makes team scores only for a running
    // server.
    s_xServerScores.m_bRunning = true;
    ResetServer();
}

void Tovak_Score_System::ShutdownServer()
{
    s_xServerScores = {};
}

void Tovak_Score_System::ResetServer()
{
    for ( Score_ServerSlot& xSlot : Score_GetServerSlots() )
    {
        xSlot.m_xStats.Reset();
        xSlot.m_xFame.Reset();
    }
    // This also adds the round's statistics to those of the earlier rounds, so the earlier rounds
    // can be cleared only afterwards. The other way round, the last round of the old match would
    // be counted in the new one.
    ResetServerFragCounts();
    for ( Score_ServerSlot& xSlot : Score_GetServerSlots() )
        xSlot.m_xEarlierRounds.Reset();

    s_xServerScores.m_axTeams = {};
    // The mode is asked only of a running server. In other modes no team keeps a score, and
    // CreateTeamScoreMessage gives null.
    if ( IsServerRunning() && Tovak_Game_Mode::IsTeamDeathmatch() )
    {
        ResetServerTeam( TOVAK_TEAM_GERMAN );
        ResetServerTeam( TOVAK_TEAM_RUSSIAN );
    }
}

void Tovak_Score_System::ResetServerFragCounts()
{
    for ( Score_ServerSlot& xSlot : Score_GetServerSlots() )
    {
        // The round is put away before it is wiped; in the other order it would be lost to the
        // match.
        xSlot.m_xEarlierRounds.Add( xSlot.m_xMPStats );
        xSlot.m_xMPStats.Reset();
        xSlot.m_fSinceSent = SCORE_RESEND_SECONDS;
        // A row that exists is kept with its GUID and zeros, and is due at once, so clients hear
        // of the fresh start even before the next RefreshScores. A player without a row doesn't
        // get one here.
        if ( xSlot.m_xRow )
            xSlot.m_xRow = { .m_uPlayer = xSlot.m_xRow->m_uPlayer };
    }
}

void Tovak_Score_System::ResetServerTeam( int iTeam )
{
    // Also gives a score to a team that had none, not only a fresh one to a team that had.
    if ( MIREO_VERIFY( iTeam >= 0 && iTeam < TOVAK_NUMBER_OF_TEAMS, "Invalid team" ) )
        s_xServerScores.m_axTeams[iTeam].emplace( Tovak_Team{ iTeam }, true );
}

bool Tovak_Score_System::IsServerRunning()
{
    return s_xServerScores.m_bRunning;
}

void Tovak_Score_System::CreatePlayerScoreObjects( uint32_t uPlayer )
{
    const int iSlot = Tovak_Game_Server::GetClients().FindClientIndex( uPlayer, true );
    if ( iSlot < 0 || !IsServerRunning() )
        return;

    // Whatever the slot held is destroyed, so pointers from GetStats and its like must not be kept
    // across this. The earlier rounds get no owner, because they are only ever added to a copy of
    // the match statistics, which have one.
    Score_ServerSlot& xSlot = s_xServerScores.m_axSlots[iSlot].emplace();
    xSlot.m_xStats.SetOwner( uPlayer );
    xSlot.m_xMPStats.SetOwner( uPlayer );
    xSlot.m_xFame.SetOwner( uPlayer );
}

// ---- Frame

void Tovak_Score_System::UpdateServer()
{
    // Walks the bare array and not Score_GetServerSlots, since it needs the index and empties
    // slots on the way.
    for ( int iSlot = 0; iSlot < TOVAK_MAX_CLIENTS; ++iSlot )
    {
        // Clients have no slot for one who has left, and would read no further than his record.
        std::optional<Score_ServerSlot>& xSlot = s_xServerScores.m_axSlots[iSlot];
        if ( Tovak_Game_Server::GetClients().GetClientGuid( iSlot ) == MIREO_GUID_UNREGISTERED )
            xSlot.reset();
        if ( !xSlot )
            continue;

        xSlot->m_xFame.Update();
        xSlot->m_fSinceSent += Mireo_Timers::GetFrameTime();
    }
}

// ---- Questions

Tovak_Stats* Tovak_Score_System::GetStats( uint32_t uPlayer )
{
    // Points into the slot. It goes stale when UpdateServer clears the slot of a player who has
    // left, or when new objects are made for him.
    Score_ServerSlot* const pxSlot = Score_FindServerSlot( uPlayer );
    return pxSlot ? &pxSlot->m_xStats : nullptr;
}

Tovak_MP_Stats* Tovak_Score_System::GetMPStats( uint32_t uPlayer )
{
    Score_ServerSlot* const pxSlot = Score_FindServerSlot( uPlayer );
    return pxSlot ? &pxSlot->m_xMPStats : nullptr;
}

Tovak_PointsOfFame* Tovak_Score_System::GetPointsOfFame( uint32_t uPlayer )
{
    Score_ServerSlot* const pxSlot = Score_FindServerSlot( uPlayer );
    return pxSlot ? &pxSlot->m_xFame : nullptr;
}

const Tovak_Frag_Count* Tovak_Score_System::GetServerFragCount( uint32_t uPlayer )
{
    const Score_ServerSlot* const pxSlot = Score_FindServerSlot( uPlayer );
    return pxSlot && pxSlot->m_xRow ? &*pxSlot->m_xRow : nullptr;
}

Tovak_Team_Score* Tovak_Score_System::GetServerTeamScore( int iTeam )
{
    const bool bKept = iTeam >= 0 && iTeam < TOVAK_NUMBER_OF_TEAMS && s_xServerScores.m_axTeams[iTeam];
    return bKept ? &*s_xServerScores.m_axTeams[iTeam] : nullptr;
}

int Tovak_Score_System::GetServerTeamScoreOfPlayer( uint32_t uPlayer )
{
    const Tovak_ServerEntity_Player* const pxPlayer = Tovak_ServerEntity_Player::FindByGuid( uPlayer );
    if ( !MIREO_VERIFY( pxPlayer, "Player doesn't exist" ) )
        return 0;

    const Tovak_Team_Score* const pxTeam = GetServerTeamScore( pxPlayer->m_eTeam );
    return MIREO_VERIFY( pxTeam, "Team has no score object" ) ? pxTeam->GetFrags() : 0;
}

int Tovak_Score_System::CountServerPlayersOfTeam( int iTeam )
{
    int iCount = 0;
    Tovak_ServerEntity_Player::s_xPlayerList.ForEach(
        [&]( const Tovak_ServerEntity_Player& xPlayer ) { iCount += xPlayer.m_eTeam == iTeam; } );
    return iCount;
}

// ---- Messages

void Tovak_Score_System::RefreshScores()
{
    for ( const Tovak_Client_Record& xClient : Tovak_Game_Server::GetClients().GetActiveClients() )
    {
        Score_ServerSlot* const pxSlot = Score_FindServerSlot( xClient.m_uGuid );
        if ( !pxSlot )
            continue;

        const Tovak_Frag_Count xRow = Score_MakeRow( *pxSlot, xClient );
        // The exchange stores the new row and hands back the old one. An empty old one counts as
        // different, so a first row is due at once; so is one in which nothing but the ping has
        // moved.
        if ( std::exchange( pxSlot->m_xRow, xRow ) != xRow )
            pxSlot->m_fSinceSent = SCORE_RESEND_SECONDS;
    }
}

// One row in turn, and all that are due.
Mireo_Message* Tovak_Score_System::CreateScoreMessage()
{
    // This row goes out whether or not it is due, so that a lost one is made good in time. If it
    // is also due it is written twice, and the count of one plus the due rows allows for that:
    // three due rows give 4.
    const Tovak_Frag_Count* const pxInTurn = Score_TakeRowInTurn();
    if ( !pxInTurn )
        return nullptr;

    // The filter asks IsDue while it is walked, so the times may be set back only after the
    // message has been measured and written. A row sent just because its turn has come keeps its
    // time.
    auto axDue = Score_GetServerSlots() | std::views::filter( &Score_ServerSlot::IsDue );
    Mireo_Message* const pxMessage = Score_CreateMessage( TOVAK_MSG_FRAGCOUNTS, [&]( Mireo_RecordCursor& xRecord ) {
        xRecord.Write( static_cast<uint32_t>( 1 + std::ranges::distance( axDue ) ) );
        xRecord.Write( *pxInTurn );
        for ( const Score_ServerSlot& xSlot : axDue )
            xRecord.Write( *xSlot.m_xRow );
    } );
    for ( Score_ServerSlot& xSlot : axDue )
        xSlot.m_fSinceSent = 0.0f;
    return pxMessage;
}

Mireo_Message* Tovak_Score_System::CreateTeamScoreMessage()
{
    auto axKept = s_xServerScores.m_axTeams | std::views::filter( &std::optional<Tovak_Team_Score>::has_value );
    if ( axKept.empty() )
        return nullptr;

    return Score_CreateMessage( TOVAK_MSG_TEAMSCORES, [&]( Mireo_RecordCursor& xRecord ) {
        xRecord.Write( static_cast<uint32_t>( std::ranges::distance( axKept ) ) );
        for ( const std::optional<Tovak_Team_Score>& xTeam : axKept )
            xRecord.Write( *xTeam );
    } );
}

Mireo_Message* Tovak_Score_System::CreateMPStatsMessage( bool bThisRound, bool bEarlierRounds )
{
    if ( !Tovak_Game_Mode::IsGameNetworked() )
        return nullptr;

    return Score_CreateMessage( TOVAK_MSG_MPSTATS, [=]( Mireo_RecordCursor& xRecord ) {
        xRecord.Write( Score_CountServerSlots() );
        // The client reads a second count from both messages that end in a trailer. No points of
        // fame go with this one, but their count must still have its place.
        xRecord.Skip( 4 );
        for ( const Score_ServerSlot& xSlot : Score_GetServerSlots() )
        {
            // Works on a copy, so leaving out this round or adding the earlier ones doesn't touch
            // what the game is counting. With only the earlier rounds chosen, the message fits
            // what a client does who hears it outside a running match.
            Tovak_MP_Stats xStats = xSlot.m_xMPStats;
            if ( !bThisRound )
                xStats.Reset();
            if ( bEarlierRounds )
                xStats.Add( xSlot.m_xEarlierRounds );
            xRecord.Write( xStats );
        }
        xRecord.Write( MESSAGE_TRAILER );
    } );
}

Mireo_Message* Tovak_Score_System::CreateStatsUpdateMessage()
{
    for ( Score_ServerSlot& xSlot : Score_GetServerSlots() )
    {
        // Done before the message is made, so that it carries the final time. Asking first whether
        // the clock runs allows a second call, which StopMissionTimer itself would complain about.
        if ( !Tovak_Game_Mode::IsGameNetworked() && xSlot.m_xStats.IsMissionTimerRunning() )
            xSlot.m_xStats.StopMissionTimer();
    }

    return Score_CreateMessage( TOVAK_MSG_PLAYERSTATS, []( Mireo_RecordCursor& xRecord ) {
        // Both counts come first and are equal, since each slot holds both objects. Then follow
        // all the statistics and after them all the points of fame, the order in which
        // HandleScoreMessage reads them.
        xRecord.Write( std::array{ Score_CountServerSlots(), Score_CountServerSlots() } );
        for ( const Score_ServerSlot& xSlot : Score_GetServerSlots() )
            xSlot.m_xStats.WriteChunk( xRecord );
        for ( const Score_ServerSlot& xSlot : Score_GetServerSlots() )
            xSlot.m_xFame.WriteChunk( xRecord );
        xRecord.Write( MESSAGE_TRAILER );
    } );
}
