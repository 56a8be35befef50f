#include "Cutscene/Mireo_Cutscene.h"

#include "Core/Mireo_Assert.h"

void Mireo_Cutscene::Start()
{
    MIREO_PENDING( "start the time line, the actors and the soundtrack" );
}

void Mireo_Cutscene::Stop()
{
    MIREO_PENDING( "stop the actors, the events and the soundtrack" );
}

bool Mireo_Cutscene::IsPlaying() const
{
    return MIREO_PENDING( "tell whether it is between Start and Stop" );
}

Mireo_Cutscene_Actor* Mireo_Cutscene::FindActor( const char* /*szName*/ ) const
{
    return MIREO_PENDING( "look among the cutscene's actors" );
}

void Mireo_Cutscene::Skip()
{
    MIREO_PENDING( "fire the remaining events, and stop" );
}

bool Mireo_Cutscene::HoldsCamera() const
{
    return MIREO_PENDING( "ask the cutscene's flags" );
}
