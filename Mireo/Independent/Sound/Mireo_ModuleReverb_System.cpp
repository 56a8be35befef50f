#include "Sound/Mireo_ModuleReverb_System.h"

#include "Core/Mireo_Assert.h"

void Mireo_ModuleReverb_System::Initialise()
{
    MIREO_PENDING( "empty the module reverb table" );
}

void Mireo_ModuleReverb_System::Shutdown()
{
    MIREO_PENDING( "free the module reverb table" );
}

void Mireo_ModuleReverb_System::Reset()
{
    MIREO_PENDING( "drop the level's module reverb" );
}
