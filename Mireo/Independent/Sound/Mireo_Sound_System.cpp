#include "Sound/Mireo_Sound_System.h"

#include "Core/Mireo_Assert.h"

void Mireo_Sound_System::Initialise()
{
    MIREO_PENDING( "start the sound system" );
}

void Mireo_Sound_System::Shutdown()
{
    MIREO_PENDING( "shut the sound system down" );
}

void Mireo_Sound_System::Reset()
{
    MIREO_PENDING( "stop and free the level's sounds" );
}
