/*
 * Deals a special role to a share of the clients and keeps count of whose turn it is. The warm-up
 * sorts the clients by the derived mode's IsNextInTurn and gives the role to the first of them;
 * those who join during play may fill a free place. The turns, lives and last role game live in
 * the client records, the role itself in the player's team, so a change of team is also a change
 * of role.
 */
#include "Multiplayer/Tovak_Game_Mode_Strategy_Server_Roles.h"

#include "Core/Mireo_Assert.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Mode.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Multiplayer/Tovak_Game_Server_Network.h"
#include "Multiplayer/Tovak_Game_Server_State.h"
#include "Scoring/Tovak_MP_Stats.h"
#include "Scoring/Tovak_Score_System.h"

#include <cmath>

namespace
{
constexpr float ROLES_LEAST_TIME_FOR_TURN = 60.0f; // seconds

// One less than the fewest that anybody has had, so that a joiner neither waits nor holds the others up.
int Roles_GetTurnsOfJoiner( uint32_t uPlayer )
{
    int iFewest = 0;
    for ( const Tovak_Client_Record& xClient : Tovak_Game_Server::GetClients().GetActiveClients() )
    {
        if ( xClient.m_uGuid != uPlayer && ( xClient.m_iRoleTurns < iFewest || iFewest == 0 ) )
            iFewest = xClient.m_iRoleTurns;
    }
    // With nobody else on the server iFewest stays 0, and the lower bound keeps the result from
    // becoming -1.
    return std::max( iFewest - 1, 0 );
}
}

int Tovak_Game_Mode_Strategy_Server_Roles::GetNumberOfTurns( int iPlayers, float fShare )
{
    // Rounded to the nearest, halves to the even number in the default rounding mode: 10 players
    // at 0.25 give 2.5 and so 2, and 1 player gives 0.25, raised to 1. Without players it is 0.
    return iPlayers > 0 ? std::max( static_cast<int>( std::lrint( static_cast<float>( iPlayers ) * fShare ) ), 1 ) : 0;
}

// ---- The course of a match

void Tovak_Game_Mode_Strategy_Server_Roles::OnWarmUp()
{
    std::array<Tovak_Client_Record*, TOVAK_MAX_CLIENTS> apxClients = {};
    int iClients = 0;
    for ( Tovak_Client_Record& xClient : Tovak_Game_Server::GetClients().GetActiveClients() )
        apxClients[iClients++] = &xClient;

    // Not std::sort: the order needs not be a strict one.
    for ( int iPlace = 0; iPlace < iClients; ++iPlace )
    {
        // After each pass the client at iPlace has been compared with all the later ones. Only the
        // pointers are swapped; the records stay where they are.
        for ( int iLater = iPlace + 1; iLater < iClients; ++iLater )
        {
            if ( IsNextInTurn( *apxClients[iLater], *apxClients[iPlace] ) )
                std::swap( apxClients[iLater], apxClients[iPlace] );
        }
    }

    const int iTurns = GetNumberOfTurns( iClients, Tovak_Game_Mode::GetModeOptions().m_fRoleShare );
    for ( int iPlace = 0; iPlace < iClients; ++iPlace )
        GiveRole( *apxClients[iPlace], iPlace < iTurns );
}

// The warm-up calls it for everybody, a join only for a special role. The reset comes first, so
// that the lives set after it stand.
void Tovak_Game_Mode_Strategy_Server_Roles::GiveRole( Tovak_Client_Record& xClient, bool bSpecial ) const
{
    xClient.ResetForRound();
    xClient.m_iLives = bSpecial ? Tovak_Game_Mode::GetModeOptions().m_xLimits.m_uLives : GetCommonLives();
    if ( bSpecial )
    {
        // Counted even if the client has no player entity at the moment; only the team change
        // below needs one.
        ++xClient.m_iRoleTurns;
        xClient.m_iLastRoleGame = g_xServerState.m_iGameNumber;
    }
    if ( Tovak_ServerEntity_Player* const pxPlayer = Tovak_ServerEntity_Player::FindByGuid( xClient.m_uGuid ) )
        Tovak_Game_Server::SetPlayerTeam( *pxPlayer, bSpecial ? GetTeams().m_eSpecial : GetTeams().m_eCommon );
}

// ---- Players

// Before a round he gets no role, for the warm-up deals them anew, and he would lose his turn.
void Tovak_Game_Mode_Strategy_Server_Roles::OnPlayerJoined( Tovak_ServerEntity_Player& xPlayer )
{
    Tovak_Client_Record* const pxClient = FindClient( xPlayer );
    if ( !MIREO_VERIFY( pxClient, "Can;t find client history." ) )
        return;

    xPlayer.m_eTeam = TOVAK_TEAM_NEUTRAL;
    pxClient->ResetForRound();
    pxClient->m_iRoleTurns = Roles_GetTurnsOfJoiner( pxClient->m_uGuid );
    pxClient->m_iLives = GetCommonLives();
    // The present game counts as his last one even if he gets no role, which puts him behind
    // others with equally many turns where the mode compares this.
    pxClient->m_iLastRoleGame = g_xServerState.m_iGameNumber;

    const int iTurns =
        GetNumberOfTurns( Tovak_Game_Server::GetClients().GetNumberOfClients(), Tovak_Game_Mode::GetModeOptions().m_fRoleShare );
    // Who is out no longer counts as left, so his place can go to a joiner. With 8 clients at a
    // share of 0.25 there are 2 places; if one special player is left and more than 60 seconds
    // remain, the joiner gets the other.
    if ( g_xServerState.m_eMatchState == TOVAK_MATCH_PLAYING &&
         Tovak_Game_Server_Network::GetTimeRemaining() > ROLES_LEAST_TIME_FOR_TURN &&
         CountPlayersLeft( GetTeams().m_eSpecial ) < iTurns )
        GiveRole( *pxClient, true );
}

void Tovak_Game_Mode_Strategy_Server_Roles::AdjustEntry( Tovak_MultiplayerPlayerState& eState, Tovak_Team& eTeam ) const
{
    // An allowed team is kept even when limbo turns into spectating; only a team that isn't
    // allowed is replaced by the common one.
    if ( Tovak_Game_Mode::IsTeamAllowed( eTeam ) && eState != TovakPlayer_Limbo )
        return;

    eState = TovakPlayer_Spectate;
    if ( !Tovak_Game_Mode::IsTeamAllowed( eTeam ) )
        eTeam = Tovak_Team{ GetTeams().m_eCommon };
}

bool Tovak_Game_Mode_Strategy_Server_Roles::CanRespawn( uint32_t uPlayer ) const
{
    const Tovak_Client_Record* const pxClient = Tovak_Game_Server::GetClients().FindClientInfo( uPlayer, true );
    // Without a client record there is no respawn.
    return pxClient && !pxClient->m_bOut;
}

std::optional<Tovak_Spawn_Kit> Tovak_Game_Mode_Strategy_Server_Roles::GetSpawnKit(
    const Tovak_ServerEntity_Player& xPlayer ) const
{
    return Tovak_Spawn_Kit::Get( m_eMode, xPlayer.m_eTeam, HasSpecialRole( xPlayer ) );
}

// ---- Questions

bool Tovak_Game_Mode_Strategy_Server_Roles::HasSpecialRole( const Tovak_ServerEntity_PhysicalObject& xPlayer ) const
{
    return xPlayer.m_eTeam == GetTeams().m_eSpecial;
}

int Tovak_Game_Mode_Strategy_Server_Roles::CountPlayersLeft( int eTeam ) const
{
    int iCount = 0;
    for ( const Tovak_Client_Record& xClient : Tovak_Game_Server::GetClients().GetActiveClients() )
    {
        const Tovak_ServerEntity_Player* const pxPlayer = Tovak_ServerEntity_Player::FindByGuid( xClient.m_uGuid );
        // A client without a player entity isn't counted, nor is one who is out, though he still
        // has his team.
        iCount += pxPlayer && pxPlayer->m_eTeam == eTeam && !xClient.m_bOut;
    }
    return iCount;
}

Tovak_Client_Record* Tovak_Game_Mode_Strategy_Server_Roles::FindClient( const Tovak_ServerEntity_Player& xPlayer )
{
    return Tovak_Game_Server::GetClients().FindClientInfo( xPlayer.GetGuid(), true );
}

int Tovak_Game_Mode_Strategy_Server_Roles::GetScore( const Tovak_Client_Record& xClient )
{
    const Tovak_MP_Stats* const pxStats = Tovak_Score_System::GetMPStats( xClient.m_uGuid );
    // Who has no stats yet ranks as if he had scored 0.
    return pxStats ? pxStats->GetScore() : 0;
}
