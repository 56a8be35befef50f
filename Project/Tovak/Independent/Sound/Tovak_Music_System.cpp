#include "Sound/Tovak_Music_System.h"

#include "Core/Mireo_Assert.h"

void Tovak_Music_System::Initialise()
{
    MIREO_PENDING( "set the missions of each track" );
}

void Tovak_Music_System::Reset()
{
    MIREO_PENDING( "restart the timers of the mission" );
}

void Tovak_Music_System::Update()
{
    MIREO_PENDING( "choose the music by the danger" );
}
