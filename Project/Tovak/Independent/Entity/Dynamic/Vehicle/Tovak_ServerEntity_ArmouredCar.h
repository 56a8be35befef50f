#pragma once

// The server half of an armoured car: a vehicle that patrols, with a machine gun in a turret that chooses its own targets.

#include "Ai/Tovak_AI_Clock.h"
#include "Entity/Dynamic/Vehicle/Tovak_GunBursts.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_SimpleVehicle.h"

class Tovak_ServerEntity_ArmouredCar final : public Tovak_ServerEntity_SimpleVehicle
{
public:
    explicit Tovak_ServerEntity_ArmouredCar( uint32_t uGuid );

    void ReadChunk( Mireo_RecordCursor& xRecord ) override;

    void Process() override;
    void Update() override;

    float GetTurretRotation() const { return m_pxGun->m_fRotation; }
    float GetTurretElevation() const { return m_pxGun->m_fElevation; }
    Tovak_Weapon_System* GetWeaponSystem() const override { return m_pxGun.get(); }
    Mireo_Matrix_3x3 GetAimOrientation() const override;

private:
    bool HasLostCrew() const; // it is dead or has got out; one that was never given any has it out of sight
    bool ChooseTarget();      // true for one in sight

    const std::unique_ptr<Tovak_Weapon_System_MountedGun> m_pxGun;
    Tovak_GunBursts m_xBursts = { .m_bInBurst = true };
    Tovak_AI_Timer m_xTruce; // after a saved game is loaded, as soldiers keep it
};
