#pragma once

// Fires after a time that it draws when it is switched on: once, or again and again.

#include "Entity/Event/Mireo_ServerEntity_Trigger.h"

class Tovak_ServerEntity_RandomTrigger : public Mireo_ServerEntity_Trigger
{
public:
    Tovak_ServerEntity_RandomTrigger( uint32_t uGuid, bool bRepeats, bool bActive = false );

    bool HandleMessage( const Mireo_Message* pxMessage ) override; // a reset starts it afresh

    float m_fMinSeconds = 0.0f;
    float m_fMaxSeconds = 0.0f;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
    void OnActivated() override { m_bRunning = false; }
    bool IsTriggered() override;

private:
    float m_fSecondsLeft = 0.0f;
    bool m_bRunning = false; // the time is drawn
};
