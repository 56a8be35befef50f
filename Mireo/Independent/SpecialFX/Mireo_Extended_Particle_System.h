#pragma once

// The pool of all particles, which moves them and draws them from back to front.
class Mireo_Extended_Particle_System
{
public:
    static Mireo_Extended_Particle_System& GetInstance();

    // While it is set, particles advance by that many seconds a frame, whatever the clock says.
    bool m_bManualStep = false;
    float m_fManualStep = 0.0f;
};
