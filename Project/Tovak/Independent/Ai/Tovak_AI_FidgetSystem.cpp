#include "Ai/Tovak_AI_FidgetSystem.h"

#include "Core/Mireo_Assert.h"

void Tovak_AI_FidgetSystem::Update()
{
    MIREO_PENDING( "advance the fidget timers" );
}
