#include "SpecialFX/Mireo_SpecialFX_Manager.h"

#include "Core/Mireo_Assert.h"

void Mireo_SpecialFX_Manager::Initialise()
{
    MIREO_PENDING( "start the effect systems" );
}

void Mireo_SpecialFX_Manager::Shutdown()
{
    MIREO_PENDING( "shut the effect systems down" );
}

void Mireo_SpecialFX_Manager::Reset()
{
    MIREO_PENDING( "reset the effect systems" );
}
