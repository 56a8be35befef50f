#include "Entity/Player/Tovak_ServerEntity_Player.h"

#include "Network/Tovak_Msg_Player_Commands.h"

void Tovak_ServerEntity_Player::Plant( const Tovak_Msg_Player_Commands& )
{
    MIREO_PENDING( "plant what the command names" );
}

void Tovak_ServerEntity_Player::MoveToStartPosition()
{
    MIREO_PENDING( "move him to the nearest free start position" );
}
