#pragma once

// An effect of up to eight particle generators, which start one after the other, and a flash of light.

#include "SpecialFX/Mireo_Extended_Particle.h"
#include "SpecialFX/Mireo_ParticleEffect.h"

class Mireo_Explosion_Template;
class Mireo_Message;

class Mireo_Explosion final : public Mireo_ParticleEffect
{
public:
    static void Initialise();
    static void Shutdown();

    static Mireo_Explosion_Template* GetTemplateByID( uint32_t uID ); // null for an unknown id

    // Null without a template, and when the table of effects is full.
    static Mireo_Explosion* Create( const Mireo_Explosion_Template* pxTemplate, const Mireo_Vector_3& xPosition,
                                    const Mireo_Vector_3& xDirection, Mireo_Extended_Particle::Callback pfnCallback = nullptr );
    static Mireo_Explosion* HandleCreateMessage( const Mireo_Message* pxMessage );
    static void StopAllExplosions();

    void Update() override;

    void Stop();
    void Kill() override { Stop(); }
    void SetPosition( const Mireo_Vector_3& xPosition ) override;
    void SetDirection( const Mireo_Vector_3& xDirection ) override;
    void SetVelocity( const Mireo_Vector_3& xVelocity );
    void SetCameraMask( uint32_t uMask ) { m_uCameraMask = uMask & MIREO_EFFECT_ALL_CAMERAS; }

    const Mireo_Vector_3* m_pxOwnerMotion = nullptr; // handed to each generator as it starts

private:
    uint32_t m_uCameraMask = MIREO_EFFECT_ALL_CAMERAS;
};
