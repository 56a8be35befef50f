#include "Scoring/Tovak_Stats.h"

#include "Core/Mireo_Assert.h"

void Tovak_Stats::StartMissionTimer()
{
    MIREO_PENDING( "note the game time as the mission's start" );
}
