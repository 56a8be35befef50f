#pragma once

// Fires when it has been triggered so many times, and switches itself off. Only a reset starts the count anew.

#include "Entity/Event/Mireo_ServerEntity_Trigger.h"

class Mireo_ServerEntity_CountedTrigger : public Mireo_ServerEntity_Trigger
{
public:
    explicit Mireo_ServerEntity_CountedTrigger( uint32_t uGuid, bool bActive = false, int iCount = 0 );

    bool HandleMessage( const Mireo_Message* pxMessage ) override;
    void OnTriggered() override;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
    bool IsTriggered() override;

private:
    int m_iCount;
    int m_iCountLeft;
};
