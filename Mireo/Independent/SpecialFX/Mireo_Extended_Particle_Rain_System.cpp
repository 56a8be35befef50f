#include "SpecialFX/Mireo_Extended_Particle_Rain_System.h"

#include "Core/Mireo_Assert.h"

Mireo_Extended_Particle_Rain_System::Mireo_Extended_Particle_Rain_System( Mireo_RainTemplate* pxTemplate )
    : m_pxTemplate( pxTemplate )
{
    MIREO_PENDING( "make room for the drops" );
}

void Mireo_Extended_Particle_Rain_System::Update()
{
    MIREO_PENDING( "let the rain fall" );
}

bool Mireo_Extended_Particle_Rain_System::IsCameraSheltered() const
{
    return MIREO_PENDING( "look for the camera in the shelters" );
}

bool Mireo_Extended_Particle_Rain_System::IsPointSheltered( const Mireo_Vector_3& ) const
{
    return MIREO_PENDING( "look for a point in the shelters" );
}
