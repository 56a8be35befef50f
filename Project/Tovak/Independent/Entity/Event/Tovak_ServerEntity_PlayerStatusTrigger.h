#pragma once

// Notices what any player is, has or does.

#include "Entity/Event/Tovak_ServerEntity_WatchingTrigger.h"
#include "Weapons/Tovak_Item_Type.h"

class Tovak_ServerEntity_Player;

class Tovak_ServerEntity_PlayerStatusTrigger : public Tovak_ServerEntity_WatchingTrigger
{
public:
    // They stand in records.
    enum Test : int32_t
    {
        HEALTH_BELOW,
        CARRIES_AT_LEAST,
        POSTURE_IS,
        HOLDS_ITEM,     // in his hands
        SCOPE_SWAYS,    // as he looks through it; at the easiest level one can't see it
        IS_FASTER_THAN, // metres a second, over the ground
        HEALTH_ABOVE,
        HAS_SAVED, // by key
        HOLDS_BREATH,
        IS_UNDER_FIRE // bullets pass him, or hit
    };

    explicit Tovak_ServerEntity_PlayerStatusTrigger( uint32_t uGuid, bool bActive = false );

    void Process() override;

    Test m_eTest = HEALTH_BELOW;
    Tovak_Item_Type m_eItem = TOVAK_ITEM_NULL;
    float m_fValue = 0.0f;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;

private:
    bool IsMetBy( Tovak_ServerEntity_Player& xPlayer ) const;
};
