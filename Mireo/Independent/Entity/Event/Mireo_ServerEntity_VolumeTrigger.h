#pragma once

// Fires once when the current camera is in its box, and switches itself off.

#include "Core/Mireo_Maths.h"
#include "Entity/Event/Mireo_ServerEntity_Trigger.h"

class Mireo_ServerEntity_VolumeTrigger : public Mireo_ServerEntity_Trigger
{
public:
    explicit Mireo_ServerEntity_VolumeTrigger( uint32_t uGuid, bool bActive = false, const Mireo_AABB& xBox = MIREO_EMPTY_AABB );

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
    bool IsTriggered() override;

    Mireo_AABB m_xBox;
};
