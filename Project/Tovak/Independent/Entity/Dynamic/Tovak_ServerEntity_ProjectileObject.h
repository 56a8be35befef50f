#pragma once

// The server half of everything that is thrown or launched; its classification says which (Tovak_Projectile_Info). It flies and
// bounces with its dynamics block, and explodes when its fuse runs out, when it is shot, or, a rocket or shell, when it touches
// anything. Its client half is made by its first update.

#include "Core/Tovak_Recycled.h"
#include "Entity/Dynamic/Tovak_Projectile_Info.h"
#include "Entity/Object/Mireo_ServerEntity_ProjectileObject.h"
#include "Entity/Tovak_ServerEntity_PhysicalObject.h"

class Tovak_ServerEntity_ProjectileObject : public Tovak_ServerEntity_PhysicalObject,
                                            public virtual Mireo_ServerEntity_ProjectileObject,
                                            public Tovak_Recycled<Tovak_ServerEntity_ProjectileObject, 32, 16>
{
public:
    static constexpr float LOST_DEPTH = 10000.0f; // metres: what is lower has fallen out of the world, and is removed

    // ---- Life ----

    // Gives its GUID; MIREO_GUID_UNREGISTERED, with a report, for a class that is no projectile's. It may have gone off already.
    static uint32_t Spawn( uint16_t usClassification, const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation,
                           float fSpeed, uint32_t uOwner );

    Tovak_ServerEntity_ProjectileObject( uint32_t uGuid, uint16_t usClassification ); // that of a projectile
    ~Tovak_ServerEntity_ProjectileObject() override;

    static inline Mireo_HashedList<Tovak_ServerEntity_ProjectileObject, 8> s_xProjectileList;
    static Tovak_ServerEntity_ProjectileObject* FindByGuid( uint32_t uGuid ) { return s_xProjectileList.FindObject( uGuid ); }

    // ---- Frame ----

    void Process() override;
    void Update() override;

    // ---- Events ----

    bool HandleMessage( const Mireo_Message* pxMessage ) override;
    void Kill() override { OnFuseExpired(); }
    void SetPlaced() { m_bPlaced = true; } // an objective has claimed it

    // The same explosions, of one that is carried or lies about.
    static void DetonateStickGrenade( const Mireo_Vector_3& xPosition, uint32_t uOwner );
    static void DetonateSmokeGrenade( const Mireo_Vector_3& xPosition, uint32_t uOwner );
    static void DetonatePineapple( const Mireo_Vector_3& xPosition, uint32_t uOwner );
    static void DetonateTBomb( const Mireo_Vector_3& xPosition, uint32_t uOwner );
    static void DetonateTNT( const Mireo_Vector_3& xPosition, uint32_t uOwner );
    static void DetonateLauncherRocket( const Mireo_Vector_3& xPosition, uint32_t uOwner );
    static void DetonateLauncherRocketReloadable( const Mireo_Vector_3& xPosition, uint32_t uOwner );

    // ---- Questions ----

    bool IsThrown() const { return m_xInfo.m_eKind != Tovak_Projectile_Info::MISSILE; }
    bool HasLanded() const { return m_bLanded; } // it has touched something
    bool IsPlaced() const { return m_bPlaced; }
    const Mireo_Vector_3& GetVelocity() const { return m_xVelocity; } // from where it was a frame ago
    Tovak_Item_Type GetPickupItemType() const;                        // TOVAK_ITEM_NULL: it can't be picked up

    bool IsAlwaysHostile() const override { return m_xInfo.m_bAlwaysHostile; }
    int GetMaterialID() const override;
    int GetMaterialIDForDirection( const Mireo_Vector_3& xLocalPosition ) const override;
    float GetLocationDamageScale( int iBone ) const override;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;

    void OnFuseExpired() override;
    void OnCollision() override;

private:
    void Launch( Mireo_Vector_3 xStart, const Mireo_Matrix_3x3& xOrientation, float fSpeed );
    bool IsHeldStill();
    void ShortenFuse();
    void MeasureMotion();
    void LieDown();
    void BreakGlassAhead( float fSeconds ) const;
    int GetBounceSoundID() const;
    bool IsThrownExplosive() const { return IsThrown() && m_xInfo.m_eKind != Tovak_Projectile_Info::ROCK; }

    const Tovak_Projectile_Info& m_xInfo;
    bool m_bLanded = false;
    bool m_bPlaced = false;
    Mireo_Vector_3 m_xVelocity = {};

    // As the last frame left them.
    bool m_bWasInContact = false;
    Mireo_Vector_3 m_xLastBlockVelocity = {};
    Mireo_Vector_3 m_xLastPosition = {};
    float m_fMovedSeconds = 1.0f / 60.0f; // the frame in which it has flown on from there
};
