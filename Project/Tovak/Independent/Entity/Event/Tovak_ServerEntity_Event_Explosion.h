#pragma once

// A blast at its position.

#include "Damage/Tovak_DamageBlock_Type.h"
#include "Entity/Tovak_ServerEntity_Event.h"
#include "Weapons/Tovak_Item_Type.h"

class Tovak_ServerEntity_Event_Explosion : public Tovak_ServerEntity_Event
{
public:
    explicit Tovak_ServerEntity_Event_Explosion( uint32_t uGuid, bool bActive = true );

    Tovak_DamageBlock_Type m_eBlock = TOVAK_BLOCK_DEMOLITION;
    int32_t m_iExplosionKind = 6; // the effect's template; this one is TNT's
    Tovak_Item_Type m_eWeaponType = TOVAK_ITEM_NULL; // with which the first player sets it off; none: nobody is to blame

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
    bool Fire() override;

private:
    bool m_bExploding = false;
};
