#pragma once

// An ejected casing. Only this machine knows it: it flies, bounces, tinkles once, and is gone after a second. No ray hits it.

#include "Core/Tovak_Recycled.h"
#include "Entity/Tovak_ClientEntity_PhysicalObject.h"
#include "Weapons/Tovak_Item_Type.h"

inline constexpr size_t TOVAK_CASINGS_RECYCLED = 512; // what sixty machine guns keep in the air

class Tovak_ClientEntity_ShellCasing final : public Tovak_ClientEntity_PhysicalObject,
                                             public Tovak_Recycled<Tovak_ClientEntity_ShellCasing, TOVAK_CASINGS_RECYCLED>
{
public:
    Tovak_ClientEntity_ShellCasing( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation,
                                    Tovak_Item_Type eWeaponType, int iIgnoreId );

    void Process() override;

    bool LineCheck( const Mireo_LOS_InputData&, Mireo_LOS_OutputData& ) override { return false; }
    int GetExtentsIndex() const override { return TOVAK_BOX_CASING; }
    bool IsHiddenInCutscene() const override { return true; }
    bool HasOwnDynamics() const override { return true; }

private:
    float m_fLife = 1.0f; // seconds left
    bool m_bTinkled = false;
};
