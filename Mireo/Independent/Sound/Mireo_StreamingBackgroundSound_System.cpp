#include "Sound/Mireo_StreamingBackgroundSound_System.h"

#include "Core/Mireo_Assert.h"

void Mireo_StreamingBackgroundSound_System::SetVolumeScale( float /*fScale*/ )
{
    MIREO_PENDING( "scale the volume of all of it" );
}
