// The states of a match.

#include "Multiplayer/Tovak_Game_Server_Network.h"

#include "Core/Mireo_Assert.h"
#include "Game/Tovak_Game_Mode.h"
#include "Multiplayer/Tovak_Game_Server_State.h"

void Tovak_Game_Server_Network::SetGameState( Tovak_Match_State /*eState*/ )
{
    MIREO_PENDING( "leave the present state of the match for another" );
}

bool Tovak_Game_Server_Network::IsGameInProgress()
{
    MIREO_ASSERT( Tovak_Game_Mode::IsGameNetworked(), "Wrong game mode." );
    return g_xServerState.m_eMatchState == TOVAK_MATCH_PLAYING;
}

bool Tovak_Game_Server_Network::ChangeServerSettings( const Tovak_Game_Mode_Data& /*xSettings*/ )
{
    return MIREO_PENDING( "go on with other settings" );
}

bool Tovak_Game_Server_Network::RestartGame()
{
    return MIREO_PENDING( "start the match anew" );
}

bool Tovak_Game_Server_Network::RestartMap()
{
    return MIREO_PENDING( "start this map anew" );
}

bool Tovak_Game_Server_Network::RotateMap()
{
    return MIREO_PENDING( "go on to the next map" );
}

void Tovak_Game_Server_Network::SetVotedMap( int /*eMission*/ )
{
    MIREO_PENDING( "go on to the map that was voted for" );
}
