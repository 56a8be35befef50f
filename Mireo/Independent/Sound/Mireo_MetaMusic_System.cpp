#include "Sound/Mireo_MetaMusic_System.h"

#include "Core/Mireo_Assert.h"

void Mireo_MetaMusic_System::PlayTrackByHash( uint32_t, bool )
{
    MIREO_PENDING( "start a meta-music track" );
}

void Mireo_MetaMusic_System::Stop( bool )
{
    MIREO_PENDING( "stop the meta-music" );
}

void Mireo_MetaMusic_System::ChangeState( uint8_t )
{
    MIREO_PENDING( "lead the meta-music to another state" );
}
