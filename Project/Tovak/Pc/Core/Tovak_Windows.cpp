#include "Core/Tovak_Windows.h"

#include "Core/Mireo_Assert.h"

void Tovak_Windows::MainLoop()
{
    MIREO_PENDING( "run the main loop" );
}
