#include "Sound/Mireo_Music.h"

#include "Core/Mireo_Assert.h"

void Mireo_Music::Play( uint32_t, bool, float )
{
    MIREO_PENDING( "play a track" );
}

void Mireo_Music::Stop( float )
{
    MIREO_PENDING( "stop the music" );
}

uint32_t Mireo_Music::GetCurrentTrack()
{
    return MIREO_PENDING( "name the track that plays" );
}

void Mireo_Music::Pause( bool /*bAtOnce*/ )
{
    MIREO_PENDING( "pause the music" );
}

void Mireo_Music::Resume( bool /*bAtOnce*/ )
{
    MIREO_PENDING( "resume the music" );
}
