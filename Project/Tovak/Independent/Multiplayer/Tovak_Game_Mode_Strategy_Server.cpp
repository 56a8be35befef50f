#include "Multiplayer/Tovak_Game_Mode_Strategy_Server.h"

#include "Core/Mireo_Assert.h"

void Tovak_Game_Mode_Strategy_Server::OnTargetKilled( uint32_t /*uTarget*/, uint32_t /*uKiller*/ )
{
    MIREO_FAIL( "No assassination target should be present in this game mode." );
}
