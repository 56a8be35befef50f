#include "Network/Mireo_GameSpy_GT2.h"

#include "Core/Mireo_Assert.h"

void Mireo_GameSpy_GT2::SetPort( uint16_t /*usPort*/ )
{
    MIREO_PENDING( "keep the game port" );
}

void Mireo_GameSpy_GT2::SetPassword( const char* /*szPassword*/ )
{
    MIREO_PENDING( "keep the join password's hash" );
}
