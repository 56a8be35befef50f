/*
 * Takes lives from the hunted as they are killed and names the winners at the end. Teams and turn
 * order defined here feed the role dealing of the base class, while the lives lost here decide how
 * many hunted are left, and so when the round is over.
 */
#include "Multiplayer/Tovak_Game_Mode_Strategy_Server_Manhunt.h"

#include "Core/Mireo_Assert.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Mode.h"
#include "Multiplayer/Tovak_ConsoleMessage_System.h"
#include "Multiplayer/Tovak_Game_Info.h"
#include "Multiplayer/Tovak_Match_Console.h"

#include <tuple>

void Tovak_Game_Mode_Strategy_Server_Manhunt::SendGameAwards()
{
    // The round is over only when no hunted is left, so ending in another way, with one still in,
    // is a win for the hunted.
    Tovak_ConsoleMessage_System::SendToAllPlayers( IsGameOver() ? TOVAK_CONSOLE_HUNTERS_WON : TOVAK_CONSOLE_HUNTED_WON );
}

void Tovak_Game_Mode_Strategy_Server_Manhunt::OnPlayerKilled( uint32_t uKiller, uint32_t uVictim )
{
    const Tovak_ServerEntity_Player* const pxVictim = Tovak_ServerEntity_Player::FindByGuid( uVictim );
    // A life is lost only by a hunted player whose killer is found as a player too. A limit of 0
    // lives means that none are counted, so nobody goes out.
    if ( !Tovak_ServerEntity_Player::FindByGuid( uKiller ) || !pxVictim || !HasSpecialRole( *pxVictim ) ||
         Tovak_Game_Mode::GetModeOptions().m_xLimits.m_uLives == 0 )
        return;

    Tovak_Client_Record* const pxClient = FindClient( *pxVictim );
    if ( !MIREO_VERIFY( pxClient, "Invalid client info." ) || !pxClient->LoseLife() )
        return;
    Tovak_ConsoleMessage_System::SendToAllPlayers( TOVAK_CONSOLE_HUNTED_IS_OUT, uVictim );
    Tovak_ConsoleMessage_System::SendShortConsoleMessage( TOVAK_CONSOLE_HUNTED_YOU_ARE_OUT, 0, MIREO_DEST_PLAYERS_CLIENT,
                                                          uVictim );
}

Tovak_Game_Mode_Strategy_Server_Roles::Teams Tovak_Game_Mode_Strategy_Server_Manhunt::GetTeams() const
{
    const Tovak_Manhunt_Options& xOptions = Tovak_Game_Mode::GetGameOptions().m_xManhunt;
    return { xOptions.m_iFirstRoleTeam, xOptions.m_iSecondRoleTeam };
}

bool Tovak_Game_Mode_Strategy_Server_Manhunt::IsNextInTurn( const Tovak_Client_Record& xClient,
                                                            const Tovak_Client_Record& xOther ) const
{
    // Compared from left to right: fewest turns, then the longest time since the last one, then
    // the lowest score. With ( 1, 4, 20 ) against ( 1, 4, 35 ) the score decides, and the first is
    // next.
    return std::tuple( xClient.m_iRoleTurns, xClient.m_iLastRoleGame, GetScore( xClient ) ) <
           std::tuple( xOther.m_iRoleTurns, xOther.m_iLastRoleGame, GetScore( xOther ) );
}
