#pragma once

// A running effect. It lives in the table of Mireo_Particle, which deletes it once it is dead: beyond a frame keep its id, never
// the pointer.

#include "Core/Mireo_Maths.h"

inline constexpr uint32_t MIREO_NO_EFFECT = 0xFFFFFFFF;
inline constexpr uint32_t MIREO_EFFECT_ALL_CAMERAS = 0xF; // a camera mask has a bit for each
inline constexpr Mireo_Vector_3 MIREO_EFFECT_UPWARDS = { 0.0f, -1.0f, 0.0f };

class Mireo_ParticleEffect
{
public:
    virtual ~Mireo_ParticleEffect() = default;

    virtual void Update() = 0;

    virtual void SetActive( bool bActive ) { m_bActive = bActive; }
    virtual void Kill() { m_bDead = true; }
    virtual void SetPosition( const Mireo_Vector_3& ) {}
    virtual void SetDirection( const Mireo_Vector_3& ) {}
    virtual void SetVelocity( const Mireo_Vector_3& ) {} // what its particles take along

    uint32_t m_uId = MIREO_NO_EFFECT;
    bool m_bDead = false;
    bool m_bActive = true;
};
