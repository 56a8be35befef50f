/*
 * Holds one AI change and the guids of the soldiers who get it; Fields fills both from the record
 * and Fire sends them out.
 */
#pragma once

// Changes how some soldiers fight, see and hear.

#include "Entity/Tovak_Message_Actor.h"
#include "Entity/Tovak_ServerEntity_Event.h"

class Tovak_ServerEntity_Event_Angrifier : public Tovak_ServerEntity_Event
{
public:
    explicit Tovak_ServerEntity_Event_Angrifier( uint32_t uGuid, bool bActive = true );

    Tovak_Message_ModifyAI m_xChange;
    std::vector<uint32_t> m_auActorGuids;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
    bool Fire() override;
};
