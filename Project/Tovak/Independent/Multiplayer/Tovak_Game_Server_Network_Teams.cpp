// The players' requests to change their team.

#include "Multiplayer/Tovak_Game_Server_Network.h"

#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Mode.h"
#include "Multiplayer/Tovak_Game_Mode_Strategy_Server_TeamDeathmatch.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"

// A request from an unknown player, in another mode or for a team out of range ends without a
// reply. Past that check the player gets an answer even when refused.
void Tovak_Game_Server_Network::RequestTeamChange( uint32_t uPlayer, int iTeam )
{
    using Rules = Tovak_Game_Mode_Strategy_Server_TeamDeathmatch;

    Tovak_ServerEntity_Player* const pxPlayer = Tovak_ServerEntity_Player::FindByGuid( uPlayer );
    if ( !pxPlayer || !Tovak_Game_Mode::IsTeamDeathmatch() || iTeam < TOVAK_TEAM_GERMAN || iTeam > Rules::EITHER_TEAM )
        return;

    // EITHER_TEAM is resolved here, so the reply names the team that was really picked. That
    // choice skips MayJoin and is accepted at once; a named team must pass it.
    Tovak_Message_TeamReply xReply = { iTeam == Rules::EITHER_TEAM ? Rules::ChooseSmallerTeam() : iTeam };
    xReply.m_bAccepted = iTeam == Rules::EITHER_TEAM || Rules::MayJoin( *pxPlayer, iTeam );
    if ( xReply.m_bAccepted )
        Tovak_Game_Server::SetPlayerTeam( *pxPlayer, xReply.m_iTeam );

    Tovak_Game_Info::SendToClients( Mireo_Network::CreateMessage( TOVAK_MSG_TEAM_REPLY, xReply ), uPlayer, true );
}
