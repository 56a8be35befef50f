#include "Sound/Mireo_StreamingBackgroundSound_System.h"

#include "Core/Mireo_Assert.h"

void Mireo_StreamingBackgroundSound_System::SetVolumeScale( float /*fScale*/ )
{
    MIREO_PENDING( "scale the volume of all of it" );
}

void Mireo_StreamingBackgroundSound_System::CloseSlots()
{
    MIREO_PENDING( "destroy the streams that play" );
}
