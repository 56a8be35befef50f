// What the players of a match ask of the server.

#include "Multiplayer/Tovak_Game_Server_Network.h"

#include "Core/Mireo_Assert.h"

void Tovak_Game_Server_Network::AddReadyPlayer( uint32_t /*uPlayer*/ )
{
    MIREO_PENDING( "note who is ready to play" );
}

void Tovak_Game_Server_Network::AddContinue( uint32_t /*uPlayer*/ )
{
    MIREO_PENDING( "note who has read the scoreboard" );
}

bool Tovak_Game_Server_Network::PutPlayerInGame( uint32_t /*uPlayer*/ )
{
    return MIREO_PENDING( "put the player into the match" );
}

void Tovak_Game_Server_Network::RemovePlayer( uint32_t /*uPlayer*/ )
{
    MIREO_PENDING( "forget a player who has left" );
}
