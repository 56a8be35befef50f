#include "Entity/Player/Tovak_ServerEntity_Player.h"

#include "Core/Mireo_Assert.h"

bool Tovak_ServerEntity_Player::IsAnyPlayerAlive()
{
    return MIREO_PENDING( "look for a player with health left" );
}

Tovak_Stats* Tovak_ServerEntity_Player::GetStats() const
{
    return MIREO_PENDING( "ask the score system for this player's statistics" );
}
