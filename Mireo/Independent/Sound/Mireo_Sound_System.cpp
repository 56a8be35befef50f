#include "Sound/Mireo_Sound_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Types.h"
#include "Sound/Mireo_Mixer.h"

static void ( *s_pfnSoundDeviceFailed )() = nullptr;

void Mireo_Sound_System::SetDeviceFailedHandler( void ( *pfnHandler )() )
{
    s_pfnSoundDeviceFailed = pfnHandler;
}

void Mireo_Sound_System::Initialise()
{
    if ( !Mireo_Mixer::Initialise() && s_pfnSoundDeviceFailed )
        s_pfnSoundDeviceFailed();
    MIREO_PENDING( "set up the sound tables and load the game's sounds" );
}

void Mireo_Sound_System::Shutdown()
{
    MIREO_PENDING( "stop and free all sounds" );
    Mireo_Mixer::Shutdown();
}

void Mireo_Sound_System::Reset()
{
    MIREO_PENDING( "stop and free the level's sounds" );
}

bool Mireo_Sound_System::LoadSound( std::span<const uint8_t>, int, uint32_t )
{
    return MIREO_PENDING( "load a sound" );
}

void Mireo_Sound_System::MapSound( int, int )
{
    MIREO_PENDING( "give a loaded sound a second id" );
}

Mireo_LoadedSoundInfo* Mireo_Sound_System::GetLoadedSoundById( int )
{
    return MIREO_PENDING( "find a loaded sound" );
}

int Mireo_Sound_System::Create3DSound( int, const Mireo_Vector_3&, float, float, bool )
{
    MIREO_PENDING( "create a sound at a position" );
    return MIREO_INVALID_HANDLE;
}

void Mireo_Sound_System::SetSoundPitch( int, float )
{
    MIREO_PENDING( "set a sound's pitch" );
}

bool Mireo_Sound_System::PlaySound( int, bool )
{
    return MIREO_PENDING( "start a sound" );
}

void Mireo_Sound_System::FinishedWithSound( int& )
{
    MIREO_PENDING( "give up the handle of a sound" );
}

int Mireo_Sound_System::GetSoundIdFromHash( uint32_t )
{
    return MIREO_PENDING( "find a sound by its name" );
}

bool Mireo_Sound_System::PlayOneShotSound( int, float )
{
    return MIREO_PENDING( "play a sound once" );
}

bool Mireo_Sound_System::PlayOneShot3DSound( int, const Mireo_Vector_3*, float, float, float, float )
{
    return MIREO_PENDING( "play a sound once at a position" );
}

void Mireo_Sound_System::Update()
{
    MIREO_PENDING( "run the sounds and the music for a frame" );
}

void Mireo_Sound_System::PauseAllSounds()
{
    MIREO_PENDING( "pause every sound" );
}

void Mireo_Sound_System::ResumeAllSounds()
{
    MIREO_PENDING( "resume every sound" );
}

void Mireo_Sound_System::StopAllStreamingSounds()
{
    MIREO_PENDING( "stop every stream" );
}

void Mireo_Sound_System::SetCategoryVolume( Mireo_Sound_Category /*eCategory*/, float /*fVolume*/ )
{
    MIREO_PENDING( "set the volume of a category" );
}
