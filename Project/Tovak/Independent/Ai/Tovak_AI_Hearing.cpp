#include "Ai/Tovak_AI_Hearing.h"

#include "Core/Mireo_Assert.h"

void Tovak_AI_Hearing::ResetCounters()
{
    MIREO_PENDING( "reset the hearing counters" );
}

void Tovak_AI_Hearing::Reset()
{
    MIREO_PENDING( "reset the hearing" );
}

void Tovak_AI_Hearing::End()
{
    MIREO_PENDING( "end the hearing" );
}
