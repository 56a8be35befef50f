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

void Mireo_Sound_System::ReleaseFinishedSounds()
{
    MIREO_PENDING( "release finished sounds" );
}

float Mireo_Sound_System::GetCategoryVolume( Mireo_Sound_Category )
{
    return MIREO_PENDING( "get category volume" );
}

void Mireo_Sound_System::SetGlobalPitch( bool, float )
{
    MIREO_PENDING( "set global pitch" );
}

void Mireo_Sound_System::SetSoundOutputType( Mireo_Sound_OutputType )
{
    MIREO_PENDING( "set sound output type" );
}

void Mireo_Sound_System::SetReverbType( int )
{
    MIREO_PENDING( "set reverb type" );
}

int Mireo_Sound_System::RegisterSound( int )
{
    MIREO_PENDING( "register sound" );
    return MIREO_INVALID_HANDLE;
}

bool Mireo_Sound_System::LoadSoundData( int )
{
    return MIREO_PENDING( "load sound data" );
}

bool Mireo_Sound_System::RemapSound( int, int )
{
    return MIREO_PENDING( "remap sound" );
}

bool Mireo_Sound_System::UnloadSound( int )
{
    return MIREO_PENDING( "unload sound" );
}

bool Mireo_Sound_System::IsSoundLoaded( int )
{
    return MIREO_PENDING( "is sound loaded" );
}

int Mireo_Sound_System::CreateSound( int )
{
    MIREO_PENDING( "create sound" );
    return MIREO_INVALID_HANDLE;
}

void Mireo_Sound_System::DestroySound( int& )
{
    MIREO_PENDING( "destroy sound" );
}

void Mireo_Sound_System::PauseSound( int )
{
    MIREO_PENDING( "pause sound" );
}

void Mireo_Sound_System::ResumeSound( int )
{
    MIREO_PENDING( "resume sound" );
}

void Mireo_Sound_System::SetSoundVolume( int, float )
{
    MIREO_PENDING( "set sound volume" );
}

void Mireo_Sound_System::SetSoundHardPan( int, int )
{
    MIREO_PENDING( "set sound hard pan" );
}

bool Mireo_Sound_System::IsSoundPlaying( int )
{
    return MIREO_PENDING( "is sound playing" );
}

int Mireo_Sound_System::GetSoundId( int )
{
    return MIREO_PENDING( "get sound id" );
}

int Mireo_Sound_System::PlayLooping3DSound( int, const Mireo_Vector_3*, float, float )
{
    MIREO_PENDING( "play looping 3dsound" );
    return MIREO_INVALID_HANDLE;
}

void Mireo_Sound_System::SetSoundPosition( int, const Mireo_Vector_3& )
{
    MIREO_PENDING( "set sound position" );
}

void Mireo_Sound_System::SetSoundRanges( int, float, float )
{
    MIREO_PENDING( "set sound ranges" );
}

bool Mireo_Sound_System::SetSoundOcclusion( int, bool )
{
    return MIREO_PENDING( "set sound occlusion" );
}

void Mireo_Sound_System::SetSoundBoxRanges( int, const Mireo_Vector_3&, const Mireo_Vector_3& )
{
    MIREO_PENDING( "set sound box ranges" );
}

void Mireo_Sound_System::SetSoundUseBoxRanges( int, bool )
{
    MIREO_PENDING( "set sound use box ranges" );
}

void Mireo_Sound_System::SetSoundPanning( int, bool )
{
    MIREO_PENDING( "set sound panning" );
}

void Mireo_Sound_System::SetSoundListenerBox( int, const Mireo_AABB& )
{
    MIREO_PENDING( "set sound listener box" );
}

void Mireo_Sound_System::SetSoundUseListenerBox( int, bool )
{
    MIREO_PENDING( "set sound use listener box" );
}

void Mireo_Sound_System::SetSoundOrientation( int, const Mireo_Quat& )
{
    MIREO_PENDING( "set sound orientation" );
}

void Mireo_Sound_System::SetSoundUseOrientation( int, bool )
{
    MIREO_PENDING( "set sound use orientation" );
}

void Mireo_Sound_System::SetSoundMinimumVolume( int, float )
{
    MIREO_PENDING( "set sound minimum volume" );
}

void Mireo_Sound_System::SetUseAutomaticSoundCentre( bool )
{
    MIREO_PENDING( "set use automatic sound centre" );
}

void Mireo_Sound_System::SetNumberOfListeners( int )
{
    MIREO_PENDING( "set number of listeners" );
}

void Mireo_Sound_System::SetListener( int, const Mireo_Vector_3&, const Mireo_Matrix_3x3& )
{
    MIREO_PENDING( "set listener" );
}

float Mireo_Sound_System::GetNearestListenerFactor( const Mireo_Vector_3&, float )
{
    return MIREO_PENDING( "get nearest listener factor" );
}

int Mireo_Sound_System::CreateStreamingSound( const char*, Mireo_Sound_Category )
{
    MIREO_PENDING( "create streaming sound" );
    return MIREO_INVALID_HANDLE;
}

void Mireo_Sound_System::PlayStreamingSound( int, bool )
{
    MIREO_PENDING( "play streaming sound" );
}

void Mireo_Sound_System::StopStreamingSound( int )
{
    MIREO_PENDING( "stop streaming sound" );
}

void Mireo_Sound_System::DestroyStreamingSound( int )
{
    MIREO_PENDING( "destroy streaming sound" );
}

bool Mireo_Sound_System::IsStreamingSoundPlaying( int )
{
    return MIREO_PENDING( "is streaming sound playing" );
}

void Mireo_Sound_System::PlatformPauseStream( int )
{
    MIREO_PENDING( "platform pause stream" );
}

void Mireo_Sound_System::PlatformResumeStream( int )
{
    MIREO_PENDING( "platform resume stream" );
}

void Mireo_Sound_System::PlatformSetStreamVolume( int, float )
{
    MIREO_PENDING( "platform set stream volume" );
}

bool Mireo_Sound_System::PlatformIsStreamReady( int )
{
    return MIREO_PENDING( "platform is stream ready" );
}

bool Mireo_Sound_System::PlatformHasStreamFinished( int )
{
    return MIREO_PENDING( "platform has stream finished" );
}

float Mireo_Sound_System::PlatformGetStreamPosition( int )
{
    return MIREO_PENDING( "platform get stream position" );
}

float Mireo_Sound_System::PlatformGetStreamLength( int )
{
    return MIREO_PENDING( "platform get stream length" );
}
