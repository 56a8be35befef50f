#pragma once

// An effect of up to eight particle generators, its phases, which start one after the other, and a flash of light. Most effects
// are such: impacts, muzzle flashes and fires too. It dies when all of that is over. A phase for which the table of effects has
// no room waits.
//
// The class also holds the explosion templates, from start-up to shutdown. Main thread only.

#include "Core/Mireo_Types.h"
#include "SpecialFX/Mireo_Extended_Particle.h"
#include "SpecialFX/Mireo_ParticleEffect.h"

class Mireo_Explosion_Template;
class Mireo_Message;
class Mireo_Photon;
struct Mireo_EffectRecord;

class Mireo_Explosion final : public Mireo_ParticleEffect
{
public:
    using PhaseCallback = void ( * )( uint32_t uOwner, int iPhase, uint32_t uGeneratorID );

    static void Initialise();
    static void Shutdown();

    static Mireo_Explosion_Template* GetTemplateByID( uint32_t uID ); // null for an unknown id

    // Null without a template, and when the table of effects is full.
    static Mireo_Explosion* Create( const Mireo_Explosion_Template* pxTemplate, const Mireo_Vector_3& xPosition,
                                    const Mireo_Vector_3& xDirection, Mireo_Extended_Particle::Callback pfnCallback = nullptr );

    // One that has only so many seconds left to emit; with a negative time, a new one.
    static Mireo_Explosion* CreateFromRecord( const Mireo_EffectRecord& xRecord, float fTimeLeft );
    static Mireo_Explosion* HandleCreateMessage( const Mireo_Message* pxMessage );
    static void StopAllExplosions();

    ~Mireo_Explosion() override;

    void Update() override;

    void Stop(); // its particles live on
    void Kill() override { Stop(); }
    void SetPosition( const Mireo_Vector_3& xPosition ) override; // the light stays where it is
    void SetDirection( const Mireo_Vector_3& xDirection ) override;
    void SetVelocity( const Mireo_Vector_3& xVelocity ) override;
    void SetCameraMask( uint32_t uMask ) { m_uCameraMask = uMask & MIREO_EFFECT_ALL_CAMERAS; }

    uint32_t GetTemplateID() const;
    const Mireo_Vector_3& GetPosition() const { return m_xPosition; }
    const Mireo_Photon* GetLight() const { return m_pxPhoton; } // null while it doesn't shine

    const Mireo_Vector_3* m_pxOwnerMotion = nullptr; // handed to each generator as it starts

    // Called as each phase starts, for whoever wants to lead its generator or let something happen with it.
    PhaseCallback m_pfnOnPhaseStarted = nullptr;
    uint32_t m_uOwner = MIREO_GUID_UNREGISTERED; // what the caller wants to hear again

private:
    friend class Mireo_Particle;

    struct Phase
    {
        uint32_t m_uGenerator = MIREO_NO_EFFECT;
        bool m_bStarted = false;
    };

    explicit Mireo_Explosion( const Mireo_Explosion_Template& xTemplate );

    void CatchUp( float fTimeLeft );
    void StartPhase( int iPhase, float fAge );
    void UpdateLight();
    void ReleaseLight();
    bool IsOver();
    template <class Visit> void ForEachGenerator( Visit&& fnVisit );

    const Mireo_Explosion_Template& m_xTemplate;
    std::array<Phase, 8> m_axPhases;
    float m_fAge = 0.0f;
    Mireo_Vector_3 m_xPosition = {}, m_xDirection = {}, m_xVelocity = {};
    uint32_t m_uCameraMask = MIREO_EFFECT_ALL_CAMERAS;
    Mireo_Extended_Particle::Callback m_pfnParticleCallback = nullptr;
    Mireo_Photon* m_pxPhoton = nullptr;
};
