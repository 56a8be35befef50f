#include "Entity/Player/Tovak_ServerEntity_Player.h"

#include "Core/Mireo_Assert.h"

bool Tovak_ServerEntity_Player::IsAnyPlayerAlive()
{
    return MIREO_PENDING( "look for a player with health left" );
}
