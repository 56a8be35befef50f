#include "Camera/Tovak_LocalCamera_System.h"

#include "Core/Mireo_Assert.h"

bool Tovak_LocalCamera_System::FindCameraVolume( const Mireo_Vector_3&, Mireo_Vector_3&, float& )
{
    return MIREO_PENDING( "search the camera volumes" );
}
