#include "Sound/Mireo_DirectSound.h"

#include "Core/Mireo_Assert.h"

bool Mireo_DirectSound::InitialiseReplaceableSounds( const char* )
{
    return MIREO_PENDING( "start the table of replaceable sounds" );
}

bool Mireo_DirectSound::SetReplaceableSound( int, uint32_t, uint32_t )
{
    MIREO_PENDING( "note where a replaceable sound lies in its file" );
    return true; // false would blame the file
}
