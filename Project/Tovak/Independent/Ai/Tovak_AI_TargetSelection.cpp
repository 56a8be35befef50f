#include "Ai/Tovak_AI_TargetSelection.h"

#include "Core/Mireo_Assert.h"

void Tovak_AI_TargetSelection::Update()
{
    MIREO_PENDING( "choose the target" );
}

Tovak_AI_TargetParams Tovak_AI_TargetSelection::GetSoldierParams() const
{
    return MIREO_PENDING( "weigh the targets" );
}
