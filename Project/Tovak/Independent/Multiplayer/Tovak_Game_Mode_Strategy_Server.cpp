/*
 * Finds the server's rules object for a game mode in a fixed table, logs the choice, starts the
 * object and hands it out. The objects are static and serve one match after another, so what they
 * remember has to be reset by their own start or warm-up.
 */
#include "Multiplayer/Tovak_Game_Mode_Strategy_Server.h"

#include "Core/Mireo_Assert.h"
#include "Multiplayer/Tovak_Game_Info.h"
#include "Multiplayer/Tovak_Game_Mode_Strategy_Server_Assassination.h"
#include "Multiplayer/Tovak_Game_Mode_Strategy_Server_Deathmatch.h"
#include "Multiplayer/Tovak_Game_Mode_Strategy_Server_Manhunt.h"
#include "Multiplayer/Tovak_Game_Mode_Strategy_Server_TeamDeathmatch.h"

namespace
{
Tovak_Game_Mode_Strategy_Server s_xLocalStrategy; // and that of co-operative play over the network
Tovak_Game_Mode_Strategy_Server_Deathmatch s_xDeathmatchStrategy;
Tovak_Game_Mode_Strategy_Server_TeamDeathmatch s_xTeamDeathmatchStrategy;
Tovak_Game_Mode_Strategy_Server_Manhunt s_xManhuntStrategy;
Tovak_Game_Mode_Strategy_Server_Assassination s_xAssassinationStrategy;

struct Strategy_Row
{
    Tovak_Game_Mode_Type m_eMode;
    Tovak_Game_Mode_Strategy_Server& m_xStrategy;
    const char* m_szName;
};

// The first row doubles as the fallback of Select, so it has to stay the plain, non-multiplayer
// one.
const Strategy_Row s_axStrategies[] = {
    { TOVAK_GAME_MODE_SINGLE_PLAYER, s_xLocalStrategy, "non-multiplayer" },
    { TOVAK_GAME_MODE_COOP_LOCAL, s_xLocalStrategy, "non-multiplayer" },
    { TOVAK_GAME_MODE_COOP_NETWORK, s_xLocalStrategy, "non-multiplayer" },
    { TOVAK_GAME_MODE_DEATHMATCH, s_xDeathmatchStrategy, "deathmatch" },
    { TOVAK_GAME_MODE_TEAM_DEATHMATCH, s_xTeamDeathmatchStrategy, "team deathmatch" },
    { TOVAK_GAME_MODE_MANHUNT, s_xManhuntStrategy, "manhunt" },
    { TOVAK_GAME_MODE_ASSASSINATION, s_xAssassinationStrategy, "assassination" },
};
}

Tovak_Game_Mode_Strategy_Server& Tovak_Game_Mode_Strategy_Server::Select( Tovak_Game_Mode_Type eMode )
{
    const auto* pxRow = std::ranges::find( s_axStrategies, eMode, &Strategy_Row::m_eMode );
    if ( !MIREO_VERIFY( pxRow != std::end( s_axStrategies ), "Unrecognised multiplayer mode." ) )
        pxRow = s_axStrategies;

    Tovak_Game_Info::Log( "GAME SERVER : Starting a %s game.", pxRow->m_szName );
    // Started before it is returned, so the caller never holds an object that still awaits its
    // Start.
    pxRow->m_xStrategy.Start();
    return pxRow->m_xStrategy;
}

// Reached only in a mode that doesn't override it; the assassination mode does, and scores the
// kill there.
void Tovak_Game_Mode_Strategy_Server::OnTargetKilled( uint32_t /*uTarget*/, uint32_t /*uKiller*/ )
{
    MIREO_FAIL( "No assassination target should be present in this game mode." );
}
