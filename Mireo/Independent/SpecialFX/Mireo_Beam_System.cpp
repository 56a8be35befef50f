#include "SpecialFX/Mireo_Beam_System.h"

#include "Core/Mireo_Assert.h"

void Mireo_Beam_System::HandleCreateMessage( const Mireo_Message* )
{
    MIREO_PENDING( "create the beam that a message describes" );
}

Mireo_Beam* Mireo_Beam_System::CreateBeam( const Mireo_Vector_3&, const Mireo_Vector_3&, const Mireo_BeamTemplate&, uint32_t,
                                           uint32_t )
{
    return MIREO_PENDING( "create a beam" );
}

void Mireo_Beam_System::DestroyBeam( uint32_t )
{
    MIREO_PENDING( "remove a beam" );
}

void Mireo_Beam_System::AdvanceBeam( uint32_t, float )
{
    MIREO_PENDING( "age a beam" );
}
