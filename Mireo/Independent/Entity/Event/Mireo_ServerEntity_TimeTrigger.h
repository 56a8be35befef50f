#pragma once

// Fires once, so many seconds of game time after it was activated, and switches itself off. A reset starts it anew at any time.

#include "Entity/Event/Mireo_ServerEntity_Trigger.h"

class Mireo_ServerEntity_TimeTrigger : public Mireo_ServerEntity_Trigger
{
public:
    explicit Mireo_ServerEntity_TimeTrigger( uint32_t uGuid, bool bActive = false, float fDuration = 0.0f );

    void Process() override;
    bool HandleMessage( const Mireo_Message* pxMessage ) override;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
    bool IsTriggered() override;
    void OnActivated() override { m_fTimeLeft = m_fDuration; }

private:
    float m_fDuration;
    float m_fTimeLeft;
};
