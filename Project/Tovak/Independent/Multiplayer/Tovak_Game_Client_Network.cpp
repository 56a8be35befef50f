#include "Multiplayer/Tovak_Game_Client_Network.h"

#include "Core/Mireo_Assert.h"
#include "Multiplayer/Tovak_Game_Client.h"

void Tovak_Game_Client_Network::Initialise( const Tovak_Game_Options& /*xOptions*/, float /*fTimeOut*/,
                                            float /*fProblemThreshold*/ )
{
    MIREO_PENDING( "set the client up for a network game" );
}

void Tovak_Game_Client_Network::Connect()
{
    MIREO_PENDING( "start to connect to the server" );
    Tovak_Game_Client::Terminate( TOVAK_TERMINATED_UNABLE_TO_CONNECT );
}

void Tovak_Game_Client_Network::UpdateConnecting()
{
    MIREO_PENDING( "take the connection a step further" );
}

void Tovak_Game_Client_Network::Shutdown()
{
    MIREO_PENDING( "leave the network game" );
}

bool Tovak_Game_Client_Network::IsInitialised()
{
    return MIREO_PENDING( "tell whether the client is set up for a network game" );
}

bool Tovak_Game_Client_Network::IsGamePlaying()
{
    return Tovak_Game_Client::GetGameState() == TOVAK_MATCH_PLAYING;
}

bool Tovak_Game_Client_Network::IsFriendlyPlayer( uint32_t /*uPlayer*/ )
{
    return MIREO_PENDING( "ask the mode's strategy who is a friend" );
}

bool Tovak_Game_Client_Network::CanSpectate( uint32_t )
{
    return MIREO_PENDING( "whether the mode lets the first local player watch him" );
}

int Tovak_Game_Client_Network::GetMarkerPositions( const Tovak_ClientEntity_Player&, Mireo_Vector_3&, Mireo_Vector_3& )
{
    return MIREO_PENDING( "ask the mode's strategy where the compass is to point" );
}
