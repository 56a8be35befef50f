#include "Multiplayer/Tovak_Game_Client_Network.h"

#include "Core/Mireo_Assert.h"
#include "Game/Tovak_Game_Mode.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Multiplayer/Tovak_Game_Mode_Strategy_Client.h"

void Tovak_Game_Client_Network::Initialise( const Tovak_Game_Options&, float, float )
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

bool Tovak_Game_Client_Network::LoadLevel()
{
    return MIREO_PENDING( "load the level that the server plays" );
}

void Tovak_Game_Client_Network::JoinGame()
{
    MIREO_PENDING( "ask the server to admit the players" );
}

void Tovak_Game_Client_Network::UpdateJoining()
{
    MIREO_PENDING( "wait for the server's answer" );
}

void Tovak_Game_Client_Network::StartGame()
{
    MIREO_PENDING( "start to play" );
}

void Tovak_Game_Client_Network::UpdatePlaying()
{
    MIREO_PENDING( "watch the server and the match" );
}

void Tovak_Game_Client_Network::StopGame()
{
    MIREO_PENDING( "stop playing on this map" );
}

void Tovak_Game_Client_Network::LoadNextMission()
{
    MIREO_PENDING( "take the mission that the server has named" );
}

void Tovak_Game_Client_Network::Shutdown()
{
    MIREO_PENDING( "leave the network game" );
}

bool Tovak_Game_Client_Network::IsInitialised()
{
    return MIREO_PENDING( "tell whether the client is set up for a network game" );
}

void Tovak_Game_Client_Network::SetGameState( Tovak_Match_State )
{
    MIREO_PENDING( "follow the server into its match state" );
}

void Tovak_Game_Client_Network::SelectModeStrategy()
{
    MIREO_PENDING( "take the strategy of the running mode" );
}

Tovak_Game_Mode_Strategy_Client& Tovak_Game_Client_Network::GetStrategy()
{
    return Tovak_Game_Mode_Strategy_Client::Get( Tovak_Game_Mode::GetGameModeType() );
}

bool Tovak_Game_Client_Network::IsGamePlaying()
{
    return Tovak_Game_Client::GetGameState() == TOVAK_MATCH_PLAYING;
}

void Tovak_Game_Client_Network::SendReady()
{
    MIREO_PENDING( "tell the server that the player is ready" );
}

void Tovak_Game_Client_Network::SendContinue()
{
    MIREO_PENDING( "tell the server that the player has seen the scores" );
}

void Tovak_Game_Client_Network::SendTeamRequest( uint32_t, int )
{
    MIREO_PENDING( "ask the server for another team" );
}

bool Tovak_Game_Client_Network::IsFriendlyPlayer( uint32_t )
{
    return MIREO_PENDING( "ask the mode's strategy who is a friend" );
}

uint32_t Tovak_Game_Client_Network::FindNextTarget( uint32_t, uint32_t, bool )
{
    MIREO_PENDING( "choose whom a spectator watches" );
    return MIREO_GUID_UNREGISTERED;
}

const Mireo_UnicodeChar* Tovak_Game_Client_Network::GetObjectiveText()
{
    return GetStrategy().GetObjectiveText();
}

int Tovak_Game_Client_Network::GetMarkerPositions( const Tovak_ClientEntity_Player& xPlayer, Mireo_Vector_3& xFirst,
                                                   Mireo_Vector_3& xSecond )
{
    return GetStrategy().GetMarkerPositions( xPlayer, xFirst, xSecond );
}
