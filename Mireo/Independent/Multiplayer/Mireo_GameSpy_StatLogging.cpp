#include "Multiplayer/Mireo_GameSpy_StatLogging.h"

#include "Core/Mireo_Assert.h"

void Mireo_GameSpy_StatLogging::Connect()
{
    MIREO_PENDING( "connect to the statistics service" );
}

bool Mireo_GameSpy_StatLogging::NewGame()
{
    return MIREO_PENDING( "begin a game's statistics" );
}

bool Mireo_GameSpy_StatLogging::SendSnapshot( bool )
{
    return MIREO_PENDING( "send a game's statistics" );
}

void Mireo_GameSpy_StatLogging::EndGame()
{
    MIREO_PENDING( "end a game's statistics" );
}

void Mireo_GameSpy_StatLogging::Shutdown()
{
    MIREO_PENDING( "leave the statistics service" );
}
