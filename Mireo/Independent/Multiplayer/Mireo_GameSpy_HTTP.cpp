#include "Multiplayer/Mireo_GameSpy_HTTP.h"

#include "Core/Mireo_Assert.h"

void Mireo_GameSpy_HTTP::Initialise()
{
    MIREO_PENDING( "start the web requests" );
}

void Mireo_GameSpy_HTTP::Shutdown()
{
    MIREO_PENDING( "stop the web requests" );
}
