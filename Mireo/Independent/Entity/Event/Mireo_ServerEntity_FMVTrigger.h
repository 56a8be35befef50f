#pragma once

// Names a film to show when it is triggered. The PC shows no films within a level, so here it only passes the trigger on.

#include "Entity/Event/Mireo_ServerEntity_Trigger.h"

#include <string>

class Mireo_ServerEntity_FMVTrigger : public Mireo_ServerEntity_Trigger
{
public:
    explicit Mireo_ServerEntity_FMVTrigger( uint32_t uGuid, bool bActive = false, std::string xFMVName = {} );

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
    bool IsTriggered() override { return false; }

private:
    uint32_t m_uPlaybackSetting = 0; // only kept and saved
    std::string m_xFMVName;
};
