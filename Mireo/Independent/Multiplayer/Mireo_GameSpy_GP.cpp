#include "Multiplayer/Mireo_GameSpy_GP.h"

#include "Core/Mireo_Assert.h"

void Mireo_GameSpy_GP::Shutdown()
{
    MIREO_PENDING( "end the connection to the account service" );
}
