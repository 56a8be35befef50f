#include "Ai/Tovak_AI_Vision.h"

#include "Core/Mireo_Assert.h"

void Tovak_AI_Vision::UpdateFirstPass()
{
    MIREO_PENDING( "pick who looks for players" );
}

void Tovak_AI_Vision::UpdateSecondPass()
{
    MIREO_PENDING( "pick who looks for others" );
}

void Tovak_AI_Vision::ResetFirstPass()
{
    MIREO_PENDING( "reset the first vision pass" );
}

void Tovak_AI_Vision::ResetSecondPass()
{
    MIREO_PENDING( "reset the second vision pass" );
}
