#include "Cutscene/Mireo_Cutscene_System.h"

#include "Core/Mireo_Assert.h"

void Mireo_Cutscene_System::Initialise()
{
    MIREO_PENDING( "set up the cutscene tables" );
}

void Mireo_Cutscene_System::Shutdown()
{
    MIREO_PENDING( "free the cutscenes" );
}

void Mireo_Cutscene_System::Reset()
{
    MIREO_PENDING( "drop the level's cutscenes" );
}
