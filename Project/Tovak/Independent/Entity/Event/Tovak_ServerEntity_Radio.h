#pragma once

// Shows every player a hashed text: on his console, as a hint screen, or as the reason for a failure.

#include "Entity/Tovak_ServerEntity_Event.h"
#include "Multiplayer/Tovak_ConsoleMessage_System.h"

class Tovak_ServerEntity_Radio : public Tovak_ServerEntity_Event
{
public:
    explicit Tovak_ServerEntity_Radio( uint32_t uGuid, bool bActive = true );

    Tovak_Console_TextReference m_xText;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
    bool Fire() override;
};
