#include "SpecialFX/Mireo_FullScreenSFX_System.h"

#include "Core/Mireo_Assert.h"

bool Mireo_FullScreenSFX_System::SetGlowEnabled( bool )
{
    return MIREO_PENDING( "create or release the glow's resources" );
}

bool Mireo_FullScreenSFX_System::IsGlowEnabled()
{
    return MIREO_PENDING( "tell whether the glow is on" );
}

void Mireo_FullScreenSFX_System::SetTrailEnabled( bool )
{
    MIREO_PENDING( "switch the trail of earlier frames" );
}

void Mireo_FullScreenSFX_System::SetTrailAmount( int )
{
    MIREO_PENDING( "set the strength of the trail" );
}

void Mireo_FullScreenSFX_System::OnDeviceLost()
{
    MIREO_PENDING( "release the render targets of the full-screen effects" );
}

void Mireo_FullScreenSFX_System::OnDeviceReset()
{
    MIREO_PENDING( "create the render targets of the full-screen effects again" );
}

void Mireo_FullScreenSFX_System::StartFade( FadeType, float, uint32_t )
{
    MIREO_PENDING( "start a fade of the whole picture" );
}

void Mireo_FullScreenSFX_System::CancelFade()
{
    MIREO_PENDING( "end the fade" );
}
