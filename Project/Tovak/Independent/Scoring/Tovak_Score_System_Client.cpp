// The copies of the scores that this machine shows.

#include "Scoring/Tovak_Score_System.h"

#include "Core/Mireo_Assert.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"
#include "Scoring/Tovak_MP_Stats.h"
#include "Scoring/Tovak_Score.h"
#include "Scoring/Tovak_Team_Score.h"

#include <climits>

namespace
{
// What this machine knows of one player. Each optional stays empty until a message, or ShowResults
// in the case of the score, has filled it; the GUID tells whose copies these are.
struct Score_ClientSlot
{
    uint32_t m_uPlayer = MIREO_GUID_UNREGISTERED;
    std::optional<Tovak_Score> m_xScore;
    std::optional<Tovak_Frag_Count> m_xRow;
    std::optional<Tovak_Stats> m_xStats;
    std::optional<Tovak_MP_Stats> m_xMPStats;
    std::optional<Tovak_PointsOfFame> m_xFame;
    Tovak_Match_Totals m_xTotals;
};

struct Score_Client
{
    // Indexed by this machine's own client index, which needn't be the server's. That is why
    // messages name players by GUID.
    std::array<Score_ClientSlot, TOVAK_MAX_CLIENTS> m_axSlots;
    std::array<std::optional<Tovak_Team_Score>, TOVAK_NUMBER_OF_TEAMS> m_axTeams;
    bool m_bStatsArrived = false;
    bool m_bRunning = false;
};
Score_Client s_xClientScores;

// What an earlier player has left in the slot goes.
Score_ClientSlot* Score_FindClientSlot( uint32_t uPlayer )
{
    const int iSlot = Tovak_Game_Client::GetClients().FindClientIndex( uPlayer, true );
    if ( !MIREO_VERIFY( s_xClientScores.m_bRunning, "Didn't call Initialise" ) || iSlot < 0 )
        return nullptr;

    Score_ClientSlot& xSlot = s_xClientScores.m_axSlots[iSlot];
    // A slot can pass from one player to the next, so a GUID that differs wipes everything in it,
    // totals included. Even a mere question such as GetScore does this: if slot 2 still holds A's
    // copies and B now has that index, the first call for B empties it.
    if ( xSlot.m_uPlayer != uPlayer )
    {
        xSlot = {};
        xSlot.m_uPlayer = uPlayer;
    }
    return &xSlot;
}

template <class T> const T* Score_GetCopy( uint32_t uPlayer, std::optional<T> Score_ClientSlot::*pxMember )
{
    const Score_ClientSlot* const pxSlot = Score_FindClientSlot( uPlayer );
    // The pointer leads into the slot itself. It is good only until that copy is reset or the slot
    // is wiped, so callers should ask again and not keep it.
    return pxSlot && pxSlot->*pxMember ? &*( pxSlot->*pxMember ) : nullptr;
}

// Those of players whom this machine doesn't know are passed over.
template <class T>
void Score_ReadCopies( Mireo_RecordCursor& xRecord, uint32_t uCount, std::optional<T> Score_ClientSlot::*pxMember )
{
    for ( ; uCount > 0 && !xRecord.HasFailed(); --uCount )
    {
        // False makes it a client object. For Tovak_Stats this decides whose client list turns the
        // GUIDs inside the record into slots, so it must be set before the fields are read.
        T xCopy( false );
        xRecord.Field( xCopy );
        // The owner is known only once the record has been read. An unknown player's record is
        // therefore read in full and then dropped, which leaves the cursor at the start of the
        // next one. A copy that failed half way isn't stored.
        if ( Score_ClientSlot* const pxSlot = xRecord.HasFailed() ? nullptr : Score_FindClientSlot( xCopy.GetOwner() ) )
            pxSlot->*pxMember = xCopy;
    }
}

void Score_ReadRows( Mireo_RecordCursor& xRecord, uint32_t uCount )
{
    for ( ; uCount > 0; --uCount )
    {
        const auto xRow = xRecord.Read<Tovak_Frag_Count>();
        // Role turns and lives belong to the client record, not to the score slot, so the row
        // needs both. A row without a known client is skipped after it has been read.
        Tovak_Client_Record* const pxClient = Tovak_Game_Client::GetClients().FindClientInfo( xRow.m_uPlayer, true );
        if ( !pxClient || xRecord.HasFailed() )
            continue;

        pxClient->m_iRoleTurns = xRow.m_usRoleTurns;
        pxClient->m_iLives = xRow.m_usLives;
        // There is no test for null here: it relies on both lookups finding the same client by
        // GUID, and on HandleScoreMessage having checked that the client half runs.
        Score_FindClientSlot( xRow.m_uPlayer )->m_xRow = xRow;
    }
}

void Score_ReadTeams( Mireo_RecordCursor& xRecord, uint32_t uCount )
{
    for ( ; uCount > 0; --uCount )
    {
        // The team's number travels in the record and then serves as the array index, so its range
        // is checked before the copy is stored.
        Tovak_Team_Score xTeam;
        xRecord.Field( xTeam );
        if ( !xRecord.HasFailed() &&
             MIREO_VERIFY( xTeam.GetTeam() >= 0 && xTeam.GetTeam() < TOVAK_NUMBER_OF_TEAMS, "Invalid team" ) )
            s_xClientScores.m_axTeams[xTeam.GetTeam()] = xTeam;
    }
}

// From the statistics, which come reliably at the end of each round; the row may be a bit older.
void Score_AddRoundToTotals( Score_ClientSlot& xSlot )
{
    // Taking the statistics away afterwards makes a second call harmless: a total of 10 and a
    // round of 5 give 15, and the next call finds no statistics and leaves 15. The row goes too,
    // so GetPlayerScore gives 0 until the next row comes.
    if ( xSlot.m_xMPStats )
    {
        xSlot.m_xTotals.m_iScore += xSlot.m_xMPStats->GetScore();
        xSlot.m_xTotals.m_iKills += xSlot.m_xMPStats->GetKills();
        xSlot.m_xTotals.m_iDeaths += xSlot.m_xMPStats->GetDeaths();
    }
    xSlot.m_xMPStats.reset();
    xSlot.m_xRow.reset();
}

// The first that one hears who joins a match late are of the rounds before.
void Score_ReadMatchStats( Mireo_RecordCursor& xRecord, uint32_t uCount )
{
    Score_ReadCopies( xRecord, uCount, &Score_ClientSlot::m_xMPStats );
    if ( Tovak_Game_Client::GetGameState() != TOVAK_MATCH_NONE )
        return;
    // Outside a running match the copies just read are moved into the totals at once. Each total
    // is set to zero first, so that hearing the same rounds again replaces the sum and doesn't
    // double it.
    for ( Score_ClientSlot& xSlot : s_xClientScores.m_axSlots )
    {
        xSlot.m_xTotals = {}; // he may be told twice
        Score_AddRoundToTotals( xSlot );
    }
}

int Score_GetTeamOfPlayer( uint32_t uPlayer )
{
    const Tovak_ClientEntity_Player* const pxPlayer = Tovak_ClientEntity_Player::FindByGuid( uPlayer );
    return pxPlayer ? pxPlayer->GetTeam() : TOVAK_TEAM_NEUTRAL;
}

// The highest first; a player without a row has 0.
std::array<int, TOVAK_MAX_CLIENTS> Score_GetSortedScores()
{
    std::array<int, TOVAK_MAX_CLIENTS> aiScores;
    // Places without a player must sort behind every real score, negative ones too. With -3 and -5
    // the result begins -3, -5, INT_MIN; a filler of 0 would put an empty place in front of both.
    aiScores.fill( INT_MIN );
    std::ranges::transform( Tovak_Game_Client::GetClients().GetActiveClients(), aiScores.begin(),
                            Tovak_Score_System::GetPlayerScore, &Tovak_Client_Record::m_uGuid );
    std::ranges::sort( aiScores, std::greater() );
    return aiScores;
}
}

// ---- Life

void Tovak_Score_System::InitialiseClient()
{
    MIREO_ASSERT( !IsClientRunning(), "Forgot to shutdown score system" );
    // The flag has to be set before the reset, because ResetClient carries its present value over
    // into the fresh state.
    s_xClientScores.m_bRunning = true;
    ResetClient();
}

void Tovak_Score_System::ShutdownClient()
{
    s_xClientScores = {};
}

void Tovak_Score_System::ResetClient()
{
    // The running flag is read before the assignment and so survives it. The flag for arrived
    // statistics isn't named and falls back to false, so ShowResults waits for a new message.
    s_xClientScores = { .m_axSlots = {}, .m_axTeams = {}, .m_bRunning = IsClientRunning() };
    // The mode may not be known yet when the client half starts, so that is asked first. Without
    // these two objects GetTeamScore gives null until the server sends team scores.
    if ( Tovak_Game_Mode::IsGameModeSet() && Tovak_Game_Mode::IsTeamDeathmatch() )
    {
        for ( const Tovak_Team eTeam : { TOVAK_TEAM_GERMAN, TOVAK_TEAM_RUSSIAN } )
            s_xClientScores.m_axTeams[eTeam].emplace( eTeam );
    }
}

void Tovak_Score_System::ResetClientFragCounts()
{
    // Mission statistics, points of fame, finished scores and team scores stay as they are.
    for ( Score_ClientSlot& xSlot : s_xClientScores.m_axSlots )
    {
        xSlot.m_xRow.reset();
        xSlot.m_xMPStats.reset();
        xSlot.m_xTotals = {};
    }
}

void Tovak_Score_System::ResetClientPlayer( uint32_t uPlayer )
{
    // Row, points of fame and totals stay, unless the lookup finds an earlier player's copies in
    // the slot; then all of it goes.
    if ( Score_ClientSlot* const pxSlot = Score_FindClientSlot( uPlayer ) )
    {
        pxSlot->m_xStats.reset();
        pxSlot->m_xMPStats.reset();
    }
}

bool Tovak_Score_System::IsClientRunning()
{
    return s_xClientScores.m_bRunning;
}

// ---- Messages

void Tovak_Score_System::HandleScoreMessage( const Mireo_Message* pxMessage )
{
    if ( !MIREO_VERIFY( pxMessage && IsClientRunning(), "Something wrong with message" ) ||
         !MIREO_VERIFY( pxMessage->GetDataSize() > 0, "Empty Message" ) )
        return;

    Mireo_RecordCursor xRecord = pxMessage->GetReader();
    // All four messages begin with a count. The two that end in a trailer have a second count
    // straight after it, which must be read before the first list.
    const uint32_t uCount = xRecord.ReadCount( sizeof( uint32_t ) );
    switch ( pxMessage->GetMsgID() )
    {
    case TOVAK_MSG_FRAGCOUNTS: Score_ReadRows( xRecord, uCount ); break;
    case TOVAK_MSG_TEAMSCORES: Score_ReadTeams( xRecord, uCount ); break;
    case TOVAK_MSG_MPSTATS:
    case TOVAK_MSG_PLAYERSTATS: {
        const uint32_t uLists = xRecord.ReadCount( sizeof( uint32_t ) );
        if ( pxMessage->GetMsgID() == TOVAK_MSG_MPSTATS )
            Score_ReadMatchStats( xRecord, uCount );
        else
            Score_ReadCopies( xRecord, uCount, &Score_ClientSlot::m_xStats );
        // The points of fame lie behind the first list, so they can be found only when that list
        // has been read to its end.
        Score_ReadCopies( xRecord, uLists, &Score_ClientSlot::m_xFame );
        MIREO_VERIFY( xRecord.Marker( MESSAGE_TRAILER ), "Trailer check failed" );
        // Only these two kinds of message set this; rows and team scores don't. ShowResults does
        // nothing before it.
        s_xClientScores.m_bStatsArrived = true;
        return;
    }
    default: MIREO_FAIL( "Something wrong with message" ); return;
    }
    // Only rows and team scores get here. They have no trailer, so their end is checked by the
    // bytes left over.
    MIREO_ASSERT( !xRecord.HasFailed() && xRecord.GetBytesLeft() == 0, "Incorrect number of bytes read" );
}

bool Tovak_Score_System::HaveStatsArrived()
{
    return s_xClientScores.m_bStatsArrived;
}

void Tovak_Score_System::ShowResults()
{
    if ( !HaveStatsArrived() ) // he has quit
        return;

    for ( const Tovak_Client_Record& xClient : Tovak_Game_Client::GetClients().GetActiveClients() )
    {
        Score_ClientSlot* const pxSlot = Score_FindClientSlot( xClient.m_uGuid );
        // A networked game only adds the round to the totals and makes no Tovak_Score. A local
        // game needs both copies for it; a missing slot ends up in the check below in either case.
        if ( pxSlot && Tovak_Game_Mode::IsGameNetworked() )
            Score_AddRoundToTotals( *pxSlot );
        else if ( MIREO_VERIFY( pxSlot && pxSlot->m_xFame && pxSlot->m_xStats,
                                "No POF Object or no Stats Object for this player" ) )
            pxSlot->m_xScore.emplace( *pxSlot->m_xFame, *pxSlot->m_xStats );
    }
}

// ---- Questions

const Tovak_Score* Tovak_Score_System::GetScore( uint32_t uPlayer )
{
    return Score_GetCopy( uPlayer, &Score_ClientSlot::m_xScore );
}

const Tovak_Frag_Count* Tovak_Score_System::GetFragCount( uint32_t uPlayer )
{
    return Score_GetCopy( uPlayer, &Score_ClientSlot::m_xRow );
}

const Tovak_Stats* Tovak_Score_System::GetClientStats( uint32_t uPlayer )
{
    return Score_GetCopy( uPlayer, &Score_ClientSlot::m_xStats );
}

const Tovak_MP_Stats* Tovak_Score_System::GetClientMPStats( uint32_t uPlayer )
{
    return Score_GetCopy( uPlayer, &Score_ClientSlot::m_xMPStats );
}

const Tovak_PointsOfFame* Tovak_Score_System::GetClientPointsOfFame( uint32_t uPlayer )
{
    return Score_GetCopy( uPlayer, &Score_ClientSlot::m_xFame );
}

const Tovak_Team_Score* Tovak_Score_System::GetTeamScore( int iTeam )
{
    // The range is tested before the array is touched, so any number may be asked for, also that
    // of a player without a team.
    const bool bKept = iTeam >= 0 && iTeam < TOVAK_NUMBER_OF_TEAMS && s_xClientScores.m_axTeams[iTeam];
    return bKept ? &*s_xClientScores.m_axTeams[iTeam] : nullptr;
}

Tovak_Match_Totals Tovak_Score_System::GetTotals( uint32_t uPlayer )
{
    const Score_ClientSlot* const pxSlot = Score_FindClientSlot( uPlayer );
    return pxSlot ? pxSlot->m_xTotals : Tovak_Match_Totals{};
}

int Tovak_Score_System::GetPlayerScore( uint32_t uPlayer )
{
    const Tovak_Frag_Count* const pxRow = GetFragCount( uPlayer );
    return pxRow ? pxRow->m_sScore : 0;
}

int Tovak_Score_System::GetTeamScoreOfPlayer( uint32_t uPlayer )
{
    const Tovak_Team_Score* const pxTeam = GetTeamScore( Score_GetTeamOfPlayer( uPlayer ) );
    return pxTeam ? pxTeam->GetFrags() : 0; // before the server's first word, and when the mode has just become a team mode
}

int Tovak_Score_System::GetTeamIndex( uint32_t uPlayer )
{
    const int eTeam = MIREO_VERIFY( IsClientRunning(), "Didn't call Initialise" ) ? Score_GetTeamOfPlayer( uPlayer ) : -1;
    // The subtraction gives 0 and 1 only as long as the two teams have neighbouring values in that
    // order.
    return eTeam == TOVAK_TEAM_GERMAN || eTeam == TOVAK_TEAM_RUSSIAN ? eTeam - TOVAK_TEAM_GERMAN : -1;
}

int Tovak_Score_System::GetHighestPlayerScore()
{
    // With no clients the first place holds INT_MIN, and a lone player may stand at -3; both
    // become 0.
    return std::max( Score_GetSortedScores()[0], 0 );
}

int Tovak_Score_System::GetSecondHighestPlayerScore()
{
    // The second place isn't raised to 0: scores of 7 and -2 give -2. For one player alone at 7
    // the answer is 7, since the second place would hold only the filler.
    return Tovak_Game_Client::GetNumberOfClients() > 1 ? Score_GetSortedScores()[1] : GetHighestPlayerScore();
}

int Tovak_Score_System::GetHighestTeamScore()
{
    // Starting from an empty value instead of 0 keeps negative results: teams at -4 and -2 give
    // -2. Only when no team has an object is the answer 0.
    std::optional<int> iHighest;
    for ( const std::optional<Tovak_Team_Score>& xTeam : s_xClientScores.m_axTeams )
    {
        if ( xTeam )
            iHighest = std::max( iHighest.value_or( INT_MIN ), xTeam->GetFrags() );
    }
    return iHighest.value_or( 0 );
}

int Tovak_Score_System::GetShownPing( const Tovak_Frag_Count& xRow )
{
    if ( !Tovak_Game_Core::FindPlayerByGuid( xRow.m_uPlayer ) )
        return xRow.m_usPing;
    // The measure is in seconds: 0.045 becomes 45, and 0.9 becomes 900 and is cut to 666, the same
    // limit that the server puts on the pings in its rows.
    return std::min( static_cast<int>( std::lround( 1000.0f * Mireo_Network::GetServerPing() ) ), MAX_SHOWN_PING );
}

int Tovak_Score_System::CountClientPlayersOfTeam( int iTeam )
{
    // This counts player bodies, not client records, so a client who has no body yet isn't
    // included.
    int iCount = 0;
    Tovak_ClientEntity_Player::s_xPlayerList.ForEach(
        [&]( const Tovak_ClientEntity_Player& xPlayer ) { iCount += xPlayer.GetTeam() == iTeam; } );
    return iCount;
}
