/*
 * Each function hands MIREO_PENDING a short text on its task and does nothing else. Those with a
 * result return what it gives back, so the same expression has to convert to bool, to int and to
 * the pointer types used here. No state is kept in these functions, and none of them reads its
 * arguments.
 */
#include "Scoring/Tovak_Score_System.h"

#include "Core/Mireo_Assert.h"

void Tovak_Score_System::InitialiseServer()
{
    MIREO_PENDING( "make the server's score objects" );
}

void Tovak_Score_System::ShutdownServer()
{
    MIREO_PENDING( "free the server's score objects" );
}

void Tovak_Score_System::ResetServer()
{
    MIREO_PENDING( "clear the server's scores" );
}

void Tovak_Score_System::InitialiseClient()
{
    MIREO_PENDING( "make the client's score objects" );
}

void Tovak_Score_System::ShutdownClient()
{
    MIREO_PENDING( "free the client's score objects" );
}

void Tovak_Score_System::ResetClient()
{
    MIREO_PENDING( "clear the client's scores" );
}

bool Tovak_Score_System::IsClientRunning()
{
    return MIREO_PENDING( "tell whether the client half is set up" );
}

void Tovak_Score_System::ShowResults()
{
    MIREO_PENDING( "bring the client's scores up to date" );
}

Tovak_PointsOfFame* Tovak_Score_System::GetPointsOfFame( uint32_t /*uPlayerGuid*/ )
{
    return MIREO_PENDING( "find the list in the player's slot" );
}

void Tovak_Score_System::ResetServerFragCounts()
{
    MIREO_PENDING( "reset server frag counts" );
}

void Tovak_Score_System::ResetServerTeam( int )
{
    MIREO_PENDING( "reset server team" );
}

bool Tovak_Score_System::IsServerRunning()
{
    return MIREO_PENDING( "is server running" );
}

void Tovak_Score_System::CreatePlayerScoreObjects( uint32_t )
{
    MIREO_PENDING( "create player score objects" );
}

void Tovak_Score_System::UpdateServer()
{
    MIREO_PENDING( "update server" );
}

Tovak_Stats* Tovak_Score_System::GetStats( uint32_t )
{
    return MIREO_PENDING( "get stats" );
}

Tovak_MP_Stats* Tovak_Score_System::GetMPStats( uint32_t )
{
    return MIREO_PENDING( "get mpstats" );
}

const Tovak_Frag_Count* Tovak_Score_System::GetServerFragCount( uint32_t )
{
    return MIREO_PENDING( "get server frag count" );
}

Tovak_Team_Score* Tovak_Score_System::GetServerTeamScore( int )
{
    return MIREO_PENDING( "get server team score" );
}

int Tovak_Score_System::GetServerTeamScoreOfPlayer( uint32_t )
{
    return MIREO_PENDING( "get server team score of player" );
}

int Tovak_Score_System::CountServerPlayersOfTeam( int )
{
    return MIREO_PENDING( "count server players of team" );
}

void Tovak_Score_System::RefreshScores()
{
    MIREO_PENDING( "refresh scores" );
}

Mireo_Message* Tovak_Score_System::CreateScoreMessage()
{
    return MIREO_PENDING( "create score message" );
}

Mireo_Message* Tovak_Score_System::CreateTeamScoreMessage()
{
    return MIREO_PENDING( "create team score message" );
}

Mireo_Message* Tovak_Score_System::CreateMPStatsMessage()
{
    return MIREO_PENDING( "create mpstats message" );
}

Mireo_Message* Tovak_Score_System::CreateStatsUpdateMessage()
{
    return MIREO_PENDING( "create stats update message" );
}

void Tovak_Score_System::ResetClientFragCounts()
{
    MIREO_PENDING( "reset client frag counts" );
}

void Tovak_Score_System::ResetClientPlayer( uint32_t )
{
    MIREO_PENDING( "reset client player" );
}

void Tovak_Score_System::HandleScoreMessage( const Mireo_Message* )
{
    MIREO_PENDING( "handle score message" );
}

bool Tovak_Score_System::HaveStatsArrived()
{
    return MIREO_PENDING( "have stats arrived" );
}

const Tovak_Score* Tovak_Score_System::GetScore( uint32_t )
{
    return MIREO_PENDING( "get score" );
}

const Tovak_Frag_Count* Tovak_Score_System::GetFragCount( uint32_t )
{
    return MIREO_PENDING( "get frag count" );
}

const Tovak_Stats* Tovak_Score_System::GetClientStats( uint32_t )
{
    return MIREO_PENDING( "get client stats" );
}

const Tovak_MP_Stats* Tovak_Score_System::GetClientMPStats( uint32_t )
{
    return MIREO_PENDING( "get client mpstats" );
}

const Tovak_PointsOfFame* Tovak_Score_System::GetClientPointsOfFame( uint32_t )
{
    return MIREO_PENDING( "get client points of fame" );
}

const Tovak_Team_Score* Tovak_Score_System::GetTeamScore( int )
{
    return MIREO_PENDING( "get team score" );
}

int Tovak_Score_System::GetPlayerScore( uint32_t )
{
    return MIREO_PENDING( "get player score" );
}

int Tovak_Score_System::GetTeamScoreOfPlayer( uint32_t )
{
    return MIREO_PENDING( "get team score of player" );
}

int Tovak_Score_System::GetTeamIndex( uint32_t )
{
    return MIREO_PENDING( "get team index" );
}

int Tovak_Score_System::GetHighestPlayerScore()
{
    return MIREO_PENDING( "get highest player score" );
}

int Tovak_Score_System::GetSecondHighestPlayerScore()
{
    return MIREO_PENDING( "get second highest player score" );
}

int Tovak_Score_System::GetHighestTeamScore()
{
    return MIREO_PENDING( "get highest team score" );
}

int Tovak_Score_System::GetShownPing( const Tovak_Frag_Count& )
{
    return MIREO_PENDING( "get shown ping" );
}

int Tovak_Score_System::CountClientPlayersOfTeam( int )
{
    return MIREO_PENDING( "count client players of team" );
}
