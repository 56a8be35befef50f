#include "Network/Mireo_GameSpy_Patch.h"

#include "Core/Mireo_Assert.h"

bool Mireo_GameSpy_Patch::Start( const char*, int )
{
    return MIREO_PENDING( "ask the service for a newer version" );
}

std::optional<Mireo_GameSpy_Patch::Answer> Mireo_GameSpy_Patch::Poll()
{
    MIREO_PENDING( "look for the answer about a newer version" );
    return std::nullopt;
}
