#include "Network/Mireo_GameSpy_Available.h"

#include "Core/Mireo_Assert.h"

bool Mireo_GameSpy_Available::IsServiceConfigured()
{
    return MIREO_PENDING( "tell whether the settings name a service" );
}

void Mireo_GameSpy_Available::Start( const char* )
{
    MIREO_PENDING( "send the question" );
}

Mireo_Availability Mireo_GameSpy_Available::Poll()
{
    return MIREO_PENDING( "look for the answer" );
}

void Mireo_GameSpy_Available::Cancel()
{
    MIREO_PENDING( "close the socket of the question" );
}
