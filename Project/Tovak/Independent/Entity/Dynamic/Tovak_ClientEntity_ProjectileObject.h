#pragma once

// What is seen and heard of a projectile: its model, the howl of a rocket or the ticking of a bomb, and a rocket's trail of
// smoke.

#include "Core/Tovak_Recycled.h"
#include "Entity/Dynamic/Tovak_Projectile_Info.h"
#include "Entity/Object/Mireo_ClientEntity_Object.h"
#include "Entity/Tovak_ClientEntity_PhysicalObject.h"
#include "SpecialFX/Mireo_ParticleEffect.h"

struct Tovak_Message_Projectile;

class Tovak_ClientEntity_ProjectileObject final : public Tovak_ClientEntity_PhysicalObject,
                                                  public Mireo_ClientEntity_Object,
                                                  public Tovak_Recycled<Tovak_ClientEntity_ProjectileObject, 32>
{
public:
    static void Create( const Mireo_Message* pxMessage ); // from its first update
    ~Tovak_ClientEntity_ProjectileObject() override;

    static inline Mireo_HashedList<Tovak_ClientEntity_ProjectileObject, 8> s_xProjectileList;

    // Throws out a casing, to the left of that orientation. It passes through that dynamics block: the shooter's.
    static void CreateBulletVisual( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation, int eWeaponType,
                                    int iIgnoreId );

    void Process() override;
    void Render() override;
    bool HandleMessage( const Mireo_Message* pxMessage ) override;

    uint32_t GetOwnerGuid() const { return m_uOwnerGuid; } // only a player is known
    int GetExtentsIndex() const override { return m_xInfo.m_iExtentsIndex; }
    bool IsHiddenInCutscene() const override { return true; }

private:
    explicit Tovak_ClientEntity_ProjectileObject( const Tovak_Projectile_Info& xInfo );

    void ApplyFlight( const Tovak_Message_Projectile& xUpdate, float fTime );
    void UpdateTrail();
    void SplashInWater();

    const Tovak_Projectile_Info& m_xInfo;
    uint32_t m_uOwnerGuid = MIREO_GUID_UNREGISTERED;
    std::optional<Mireo_Vector_3> m_xLastPosition; // of the frame before
    int m_iLoopingSound = MIREO_INVALID_HANDLE;
    uint32_t m_uTrailEffect = MIREO_NO_EFFECT;
};
