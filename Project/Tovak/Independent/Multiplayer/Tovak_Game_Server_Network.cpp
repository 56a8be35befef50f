#include "Multiplayer/Tovak_Game_Server_Network.h"

#include "Core/Mireo_Assert.h"

void Tovak_Game_Server_Network::Initialise( const Tovak_Game_Mode_Data& /*xOptions*/, float /*fClientTimeOut*/ )
{
    MIREO_PENDING( "set the server up for a network game" );
}

void Tovak_Game_Server_Network::Connect()
{
    MIREO_PENDING( "start to listen, and advertise the game" );
}

void Tovak_Game_Server_Network::Shutdown()
{
    MIREO_PENDING( "end the hosted game" );
}

bool Tovak_Game_Server_Network::IsInitialised()
{
    return MIREO_PENDING( "tell whether a network game is hosted" );
}

bool Tovak_Game_Server_Network::IsGameInProgress()
{
    return MIREO_PENDING( "tell whether the match is being played" );
}

void Tovak_Game_Server_Network::RestartGame()
{
    MIREO_PENDING( "start the match anew" );
}

void Tovak_Game_Server_Network::RestartMap()
{
    MIREO_PENDING( "start this map anew" );
}

void Tovak_Game_Server_Network::RotateMap()
{
    MIREO_PENDING( "go on to the next map" );
}
