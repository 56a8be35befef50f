/*
 * Declares a nest that only Create can make, from a client update. Its type, gun and angles can be
 * set by that message or directly through ApplyNestUpdate and SetGunAngles, and the time given
 * with each decides what is newer.
 */
#pragma once

// The client half of a gun nest: the mount, with the gun on it turned as the server half says.

#include "Animation/Tovak_Animation.h"
#include "Entity/Dynamic/Vehicle/Tovak_ClientEntity_Machine.h"
#include "Weapons/Tovak_Item_Type.h"
#include "Weapons/Tovak_MountedGun_Client.h"

class Tovak_ClientEntity_MachineGunNest final : public Tovak_ClientEntity_Machine
{
public:
    static constexpr float TARGET_HEIGHT = 0.5f; // metres

    static void Create( const Mireo_Message* pxMessage );
    ~Tovak_ClientEntity_MachineGunNest() override;

    void Update() override;

    bool HandleMessage( const Mireo_Message* pxMessage ) override;
    void ApplyNestUpdate( int iNestType, int iGunType, float fTime );
    void SetGunAngles( float fRotation, float fElevation ); // as of now
    void OnDamage( const Tovak_ImpactData& xImpact ) override;

    int GetExtentsIndex() const override;
    bool IsHiddenInCutscene() const override { return false; }
    // The height is subtracted from y: a nest at y = 2.0 is aimed at y = 1.5.
    Mireo_Vector_3 GetTargetPoint() const override { return GetPosition() - Mireo_Vector_3{ 0.0f, TARGET_HEIGHT, 0.0f }; }
    bool GetEjectPoint( Mireo_Vector_3& xPosition, Mireo_Matrix_3x3* pxOrientation ) const override;

private:
    Tovak_ClientEntity_MachineGunNest();

    void OnKilled() override;
    void PlayNestAnim( int eState, bool bLooped );
    void LinkGun();

    int m_eNestType = TOVAK_NEST_NULL;
    int m_eGunType = TOVAK_ITEM_NULL;
    // Sending time of the newest type and gun taken; ApplyNestUpdate ignores older ones.
    float m_fNestTime = 0.0f;
    // Destroyed before the body it hangs on, since that belongs to a base class.
    std::unique_ptr<Mireo_Animation> m_pxLinkedGun;
    Tovak_MountedGun_Client m_xMount{ false };
};
