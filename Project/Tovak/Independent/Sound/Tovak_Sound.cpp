#include "Sound/Tovak_Sound.h"

#include "Core/Mireo_Assert.h"

bool Tovak_Sound::PlaySoundAtPosition( int, const Mireo_Vector_3&, const Tovak_SoundParams& )
{
    return MIREO_PENDING( "play a game sound at a position" );
}
