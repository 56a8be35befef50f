#include "Multiplayer/Mireo_GameSpy_GP.h"

#include "Core/Mireo_Assert.h"

bool Mireo_GameSpy_GP::IsInitialised()
{
    return MIREO_PENDING( "tell whether a connection exists" );
}

void Mireo_GameSpy_GP::Shutdown()
{
    MIREO_PENDING( "close the connection" );
}
