// The life of the game server in a network game.

#include "Multiplayer/Tovak_Game_Server_Network.h"

#include "Core/Mireo_Assert.h"
#include "Multiplayer/Tovak_Game_Server_State.h"

void Tovak_Game_Server_Network::Initialise( const Tovak_Game_Mode_Data& /*xOptions*/, float /*fClientTimeOut*/ )
{
    MIREO_PENDING( "set the server up for a network game" );
}

void Tovak_Game_Server_Network::Connect()
{
    MIREO_PENDING( "start to listen, and advertise the game" );
}

bool Tovak_Game_Server_Network::LoadLevel()
{
    return MIREO_PENDING( "load the level of the match" );
}

void Tovak_Game_Server_Network::JoinGame()
{
    MIREO_PENDING( "make ready for the players who join" );
}

void Tovak_Game_Server_Network::StartPlaying()
{
    MIREO_PENDING( "start the match" );
}

void Tovak_Game_Server_Network::StopPlaying()
{
    MIREO_PENDING( "end the match" );
}

void Tovak_Game_Server_Network::Disconnect()
{
    MIREO_PENDING( "close the connection" );
}

void Tovak_Game_Server_Network::Shutdown()
{
    MIREO_PENDING( "end the hosted game" );
}

bool Tovak_Game_Server_Network::IsInitialised()
{
    return g_xServerState.m_bNetwork;
}

void Tovak_Game_Server_Network::Update()
{
    MIREO_PENDING( "run a frame of the match" );
}

bool Tovak_Game_Server_Network::IsLevelChangeRequested()
{
    return g_xServerState.m_bLevelChangeRequested;
}
