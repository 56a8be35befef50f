#include "SpecialFX/Mireo_ScopeBlurEffect_System.h"

#include "Core/Mireo_Assert.h"

void Mireo_ScopeBlurEffect_System::SetEnabled( bool )
{
    MIREO_PENDING( "switch the blur of the scope" );
}

void Mireo_ScopeBlurEffect_System::SetMaskTexture( int, int )
{
    MIREO_PENDING( "set the mask of the blur" );
}

void Mireo_ScopeBlurEffect_System::SetBlurStrength( int, int )
{
    MIREO_PENDING( "set the strength of the blur" );
}
