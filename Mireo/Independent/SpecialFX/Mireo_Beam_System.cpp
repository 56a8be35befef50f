#include "SpecialFX/Mireo_Beam_System.h"

#include "Core/Mireo_Assert.h"

void Mireo_Beam_System::HandleCreateMessage( const Mireo_Message* )
{
    MIREO_PENDING( "create the beam that a message describes" );
}
