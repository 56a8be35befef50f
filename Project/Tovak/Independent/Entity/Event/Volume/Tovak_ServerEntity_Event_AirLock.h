#pragma once

// Two doors of which only one is ever open. Triggering closes the open one, waits until it is shut and a little longer, and opens
// the other; with both shut, the first. Triggered again in between, it opens the one that it has closed.

#include "Entity/Tovak_ServerEntity_Event.h"

#include <array>

class Tovak_ServerEntity_Event_AirLock : public Tovak_ServerEntity_Event
{
public:
    explicit Tovak_ServerEntity_Event_AirLock( uint32_t uGuid, bool bActive = true );

    void Process() override;

    std::array<uint32_t, 2> m_auDoorGuids = { MIREO_GUID_UNREGISTERED, MIREO_GUID_UNREGISTERED };
    float m_fHoldSeconds = 0.0f;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
    bool Fire() override;

private:
    static constexpr int32_t NO_DOOR = -1;

    bool IsShut( int iDoor ) const; // so is one that is gone

    int32_t m_iDoorToOpen = NO_DOOR;
    float m_fSecondsHeld = 0.0f; // not saved
};
