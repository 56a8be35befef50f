#include "Multiplayer/Tovak_Game_Client.h"

#include "Core/Mireo_Assert.h"

int Tovak_Game_Client::GetNumberOfClients()
{
    return MIREO_PENDING( "count the client records" );
}

float Tovak_Game_Client::GetTimeRemaining()
{
    return MIREO_PENDING( "keep the time played" );
}

int Tovak_Game_Client::GetRoleTurns( uint32_t /*uPlayerGuid*/ )
{
    MIREO_PENDING( "read the role turns from the client record" );
    return -1;
}

int Tovak_Game_Client::GetLivesLeft( uint32_t /*uPlayerGuid*/ )
{
    MIREO_PENDING( "read the lives from the client record" );
    return -1;
}
