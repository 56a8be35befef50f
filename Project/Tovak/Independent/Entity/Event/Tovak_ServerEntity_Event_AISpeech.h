#pragma once

// Makes a soldier say one of the level's lines.

#include "Entity/Tovak_ServerEntity_Event.h"

class Tovak_ServerEntity_Event_AISpeech : public Tovak_ServerEntity_Event
{
public:
    explicit Tovak_ServerEntity_Event_AISpeech( uint32_t uGuid, bool bActive = true );

    int32_t m_iLine = 0;
    uint32_t m_uSpeakerGuid = MIREO_GUID_UNREGISTERED;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
    bool Fire() override;
};
