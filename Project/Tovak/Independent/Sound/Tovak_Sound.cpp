#include "Sound/Tovak_Sound.h"

#include "Core/Mireo_Assert.h"

bool Tovak_Sound::PlaySoundAtPosition( int, const Mireo_Vector_3&, const Tovak_SoundParams& )
{
    return MIREO_PENDING( "play a game sound at a position" );
}

bool Tovak_Sound::LoadSoundBank()
{
    return MIREO_PENDING( "load sound bank" );
}

bool Tovak_Sound::StartSound( int, float, float, float, bool, bool )
{
    return MIREO_PENDING( "start sound" );
}

bool Tovak_Sound::PlaySound( int, float, float )
{
    return MIREO_PENDING( "play sound" );
}

bool Tovak_Sound::PlayRandomSoundAtPosition( int, int, const Mireo_Vector_3&, float )
{
    return MIREO_PENDING( "play random sound at position" );
}

void Tovak_Sound::PlaySoundFromTable( int, const Mireo_Vector_3&, bool )
{
    MIREO_PENDING( "play sound from table" );
}

void Tovak_Sound::PlayWeaponHandlingSound( int, int, const Mireo_Vector_3&, int, bool )
{
    MIREO_PENDING( "play weapon handling sound" );
}

void Tovak_Sound::PlayWeaponFireSound( int, int, const Mireo_Vector_3&, bool, bool )
{
    MIREO_PENDING( "play weapon fire sound" );
}

bool Tovak_Sound::PlayPickupSound( int )
{
    return MIREO_PENDING( "play pickup sound" );
}

bool Tovak_Sound::PlayKnifeSound( int, int, const Mireo_Vector_3&, uint32_t, float )
{
    return MIREO_PENDING( "play knife sound" );
}

bool Tovak_Sound::PlayInterfaceSound2001()
{
    return MIREO_PENDING( "play interface sound 2001" );
}

bool Tovak_Sound::PlayInterfaceSound2002()
{
    return MIREO_PENDING( "play interface sound 2002" );
}

void Tovak_Sound::SetRangeScales( int, float, float )
{
    MIREO_PENDING( "set range scales" );
}

void Tovak_Sound::GetSoundRanges( int, int, float, float, float&, float& )
{
    MIREO_PENDING( "get sound ranges" );
}

void Tovak_Sound::GetFireSoundVolumeAndPitch( int, int, bool, bool, float&, float& )
{
    MIREO_PENDING( "get fire sound volume and pitch" );
}
