#include "Multiplayer/Tovak_GameSpy_QR2.h"

#include "Core/Mireo_Assert.h"

void Tovak_GameSpy_QR2::SetDistribution( const char* /*szDistribution*/ )
{
    MIREO_PENDING( "keep the distribution index" );
}

const char* Tovak_GameSpy_QR2::GetGameName()
{
    return MIREO_PENDING( "give the name under which the service knows the game" );
}
