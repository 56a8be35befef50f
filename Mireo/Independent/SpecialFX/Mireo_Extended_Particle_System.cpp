#include "SpecialFX/Mireo_Extended_Particle_System.h"

Mireo_Extended_Particle_System& Mireo_Extended_Particle_System::GetInstance()
{
    static Mireo_Extended_Particle_System s_xInstance;
    return s_xInstance;
}
