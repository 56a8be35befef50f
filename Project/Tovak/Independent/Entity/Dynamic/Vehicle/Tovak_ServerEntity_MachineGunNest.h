#pragma once

// The server half of a machine gun on a fixed mount. It has no crew and no senses: it follows the target that its record names,
// up to 60 degrees to each side, and fires whenever it points at him.

#include "Ai/Tovak_AI_Clock.h"
#include "Animation/Tovak_Animation.h"
#include "Entity/Dynamic/Tovak_ServerEntity_Actor.h"
#include "Weapons/Tovak_Weapon_System_MountedGun.h"

class Tovak_ServerEntity_MachineGunNest final : public Tovak_ServerEntity_Actor
{
public:
    explicit Tovak_ServerEntity_MachineGunNest( uint32_t uGuid );

    void SetNestType( Tovak_Nest_Type eType ); // another type gets a new gun

    void Process() override;
    void Update() override;

    bool IsMachineGunNest() const override { return true; }
    Tovak_Weapon_System_MountedGun* GetWeaponSystem() const override { return m_pxWeaponSystem.get(); }
    Mireo_Vector_3 GetTargetPosition() const override;
    float GetMaxTurnRate() const override { return Mireo_Maths::Pi / 18; }
    uint32_t ConvertAnimToHash( int iAnim ) const override;
    int ConvertHashToAnim( uint32_t uHash ) const override;

private:
    void Fields( Mireo_RecordCursor& xRecord ) override;

    Tovak_Nest_Type m_eNestType = TOVAK_NEST_NULL;
    std::unique_ptr<Tovak_Weapon_System_MountedGun> m_pxWeaponSystem;
    Tovak_AI_Timer m_xTruce; // after a saved game is loaded, as soldiers keep it
};
