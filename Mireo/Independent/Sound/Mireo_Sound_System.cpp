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

int Mireo_Sound_System::GetSoundIdFromHash( uint32_t )
{
    return MIREO_PENDING( "find a sound by its name" );
}

bool Mireo_Sound_System::PlayOneShot3DSound( int, const Mireo_Vector_3*, float, float, float, float )
{
    return MIREO_PENDING( "play a sound once at a position" );
}
