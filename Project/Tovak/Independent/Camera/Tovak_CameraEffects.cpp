#include "Camera/Tovak_CameraEffects.h"

#include "Core/Mireo_Assert.h"

void Tovak_CameraEffects::Fields( Mireo_RecordCursor& )
{
    MIREO_PENDING( "save shake and sway" );
}

void Tovak_CameraEffects::AddShake( const Mireo_Vector_3&, float, float, float )
{
    MIREO_PENDING( "start a shake" );
}
