// The players of a match: who has joined it, who is ready, and who has read the scoreboard.

#include "Multiplayer/Tovak_Game_Server_Network.h"

#include "Entity/Mireo_Entity_System.h"
#include "Entity/Mireo_LevelRecords.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Multiplayer/Tovak_Game_Mode_Strategy_Server.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Multiplayer/Tovak_Game_Server_State.h"
#include "Multiplayer/Tovak_Multiplayer_Voting_System.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"
#include "Scoring/Tovak_Score_System.h"

namespace
{
constexpr int PLAYERS_BRIEFINGS = 4;              // one in five may be lost
constexpr float PLAYERS_BRIEFING_INTERVAL = 0.5f; // seconds

// False when it was there.
bool Players_AddOnce( std::vector<uint32_t>& auPlayers, uint32_t uPlayer )
{
    const bool bNew = std::ranges::count( auPlayers, uPlayer ) == 0;
    if ( bNew )
        auPlayers.push_back( uPlayer );
    return bNew;
}
}

// One who came into play by the fire key may still report, but it must not take him away from his enemies.
void Tovak_Game_Server_Network::AddReadyPlayer( uint32_t uPlayer )
{
    if ( !Tovak_Game_Server::GetClients().FindClientInfo( uPlayer, true ) ||
         !Players_AddOnce( g_xServerState.m_auReadyPlayers, uPlayer ) || g_xServerState.m_eMatchState != TOVAK_MATCH_PLAYING )
        return;
    Tovak_ServerEntity_Player* const pxPlayer = Tovak_ServerEntity_Player::FindByGuid( uPlayer );
    if ( pxPlayer && pxPlayer->GetMultiplayerState() == TovakPlayer_Spectate )
        pxPlayer->EnterMatch();
}

void Tovak_Game_Server_Network::AddContinue( int iMachine )
{
    for ( const Tovak_Client_Record& xClient : Tovak_Game_Server::GetClients().GetActiveClients() )
    {
        if ( Mireo_Network::FindMachineOfPlayer( xClient.m_uGuid ) == iMachine )
            Players_AddOnce( g_xServerState.m_auContinuedPlayers, xClient.m_uGuid );
    }
}

// One without a record is no stranger: on a bad line a client may still be in the last map when this machine has the next, and he
// will ask to join.
bool Tovak_Game_Server_Network::PutPlayerInGame( uint32_t uPlayer )
{
    Tovak_ServerEntity_Player* const pxPlayer = Tovak_ServerEntity_Player::FindByGuid( uPlayer );
    if ( !pxPlayer || !Tovak_Game_Server::GetClients().FindClientInfo( uPlayer, true ) )
    {
        if ( pxPlayer )
            pxPlayer->SetMultiplayerState( TovakPlayer_Limbo );
        return false;
    }

    Tovak_MultiplayerPlayerState eState = pxPlayer->GetMultiplayerState();
    Tovak_Team eTeam = pxPlayer->m_eTeam;
    Tovak_Game_Server::GetStrategy().AdjustEntry( eState, eTeam );
    Tovak_Game_Server::SetPlayerTeam( *pxPlayer, eTeam ); // first: the state may ask for it
    pxPlayer->SetMultiplayerState( eState );
    return true;
}

void Tovak_Game_Server_Network::TellOfEarlierGames( uint32_t uPlayer )
{
    const Tovak_Match_State eState = g_xServerState.m_eMatchState;
    const bool bGameOver = eState == TOVAK_MATCH_GAME_ENDED || eState == TOVAK_MATCH_AWARDS || eState == TOVAK_MATCH_SCOREBOARD;
    if ( g_xServerState.m_iGameNumber > 1 || bGameOver )
        Tovak_Game_Info::SendToClients( Tovak_Score_System::CreateMPStatsMessage( bGameOver, true ), uPlayer, true );
    if ( bGameOver && g_xServerState.m_bMatchComplete )
        Tovak_Game_Info::SendToClients( Mireo_Network::AllocateMessage( TOVAK_MSG_GAME_ENDED ), uPlayer, true );
}

void Tovak_Game_Server_Network::BriefJoiner( uint32_t uPlayer )
{
    Tovak_Game_Server::GetStrategy().BriefLateJoiner( uPlayer );
    Mireo_LevelRecords::TellOfLost( Mireo_Network::FindMachineOfPlayer( uPlayer ) );
    Mireo_Entity_System::TellClientsAll();
    BriefAllClients();
}

void Tovak_Game_Server_Network::BriefAllClients()
{
    g_xServerState.m_iBriefingsLeft = PLAYERS_BRIEFINGS;
    g_xServerState.m_fBriefingTimer = PLAYERS_BRIEFING_INTERVAL;
}

void Tovak_Game_Server_Network::UpdateBriefings( float fSeconds )
{
    if ( g_xServerState.m_iBriefingsLeft == 0 || ( g_xServerState.m_fBriefingTimer -= fSeconds ) > 0.0f )
        return;
    --g_xServerState.m_iBriefingsLeft;
    g_xServerState.m_fBriefingTimer = PLAYERS_BRIEFING_INTERVAL;
    Mireo_Entity_System::TellClientsAll();
}

void Tovak_Game_Server_Network::ForgetPlayer( uint32_t uPlayer )
{
    std::erase( g_xServerState.m_auReadyPlayers, uPlayer );
    std::erase( g_xServerState.m_auContinuedPlayers, uPlayer );
    g_xServerState.m_xSecondsOutside.erase( uPlayer );
    Tovak_Multiplayer_Voting_System::RemoveVoter( uPlayer );
}
