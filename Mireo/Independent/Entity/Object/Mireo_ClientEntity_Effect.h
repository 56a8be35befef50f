#pragma once

// The client halves of the level's explosions and particle generators. Each starts and stops its effect as its server half says;
// cutscenes do so too, and move it. The effect ends with the entity.

#include "Core/Mireo_HashedList.h"
#include "Entity/Mireo_ClientEntity.h"
#include "SpecialFX/Mireo_Extended_Particle_Generator.h"

struct Mireo_Message_Effect;

class Mireo_ClientEntity_Effect : public Mireo_ClientEntity
{
public:
    ~Mireo_ClientEntity_Effect() override;

    void Restart( bool bStart ); // stops what runs; and may start anew, without a word to the game
    void Refresh() const;        // what runs takes the place, direction and velocity below

    bool IsRunning() const;

    Mireo_EffectRecord m_xEffect;
    Mireo_Vector_3 m_xVelocity = {};

protected:
    explicit Mireo_ClientEntity_Effect( uint16_t usClassification ) { m_usClassification = usClassification; }

    bool Obey( const Mireo_Message_Effect& xMessage ); // true when it has started an effect

    virtual Mireo_ParticleEffect* CreateEffect( float fTimeLeft ) const = 0;
    virtual void OnStopped() const {} // by its server half

private:
    bool Start( float fTimeLeft );
    bool Stop(); // true when something ran

    uint32_t m_uEffectID = MIREO_NO_EFFECT;
};

class Mireo_ClientEntity_Explosion final : public Mireo_ClientEntity_Effect
{
public:
    // The game's; they may be null.
    static inline void ( *s_pfnStartedHook )( uint32_t uGuid ) = nullptr;
    static inline void ( *s_pfnStoppedHook )( uint32_t uGuid ) = nullptr;

    Mireo_ClientEntity_Explosion();
    ~Mireo_ClientEntity_Explosion() override;

    bool HandleMessage( const Mireo_Message* pxMessage ) override;

    static void StopAll();
    static Mireo_ClientEntity_Explosion* FindByGuid( uint32_t uGuid ) { return s_xExplosionList.FindObject( uGuid ); }

private:
    Mireo_ParticleEffect* CreateEffect( float fTimeLeft ) const override;
    void OnStopped() const override;

    static inline Mireo_HashedList<Mireo_ClientEntity_Explosion> s_xExplosionList;
};

class Mireo_ClientEntity_Extended_Particle_Generator final : public Mireo_ClientEntity_Effect
{
public:
    Mireo_ClientEntity_Extended_Particle_Generator();
    ~Mireo_ClientEntity_Extended_Particle_Generator() override;

    bool HandleMessage( const Mireo_Message* pxMessage ) override;

    static void StopAll();
    static Mireo_ClientEntity_Extended_Particle_Generator* FindByGuid( uint32_t uGuid )
    {
        return s_xGeneratorList.FindObject( uGuid );
    }

private:
    Mireo_ParticleEffect* CreateEffect( float fTimeLeft ) const override;

    static inline Mireo_HashedList<Mireo_ClientEntity_Extended_Particle_Generator> s_xGeneratorList;
};
