#pragma once

// A box that hurts: while it is active, every solid object in it takes a block of damage once a period, and once for each
// trigger.

#include "Damage/Tovak_DamageBlock_Type.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_Event_Volume.h"

class Tovak_ServerEntity_DamageSource : public Tovak_ServerEntity_Event_Volume
{
public:
    explicit Tovak_ServerEntity_DamageSource( uint32_t uGuid, bool bActive = true );

    void Process() override;

    Tovak_DamageBlock_Type m_eBlock = TOVAK_BLOCK_SMALL_FIRE;
    float m_fPeriod = 1.0f; // seconds

protected:
    void VolumeFields( Mireo_RecordCursor& xRecord, uint32_t uVersion ) override;
    bool Fire() override;

private:
    float m_fSecondsLeft = 0.0f;
};
