#pragma once

// When it is triggered, every machine starts or stops a track of meta-music, moves it to another state, or both.

#include "Entity/Event/Mireo_ServerEntity_Activatable.h"

class Mireo_ServerEntity_MetaMusicTrigger : public Mireo_ServerEntity_Activatable
{
public:
    // Bits, as records hold them. Of several states the first holds.
    static constexpr uint32_t FLAG_AT_ONCE = 0x01; // the old track doesn't play to its end
    static constexpr uint32_t FLAG_AMBIENT = 0x02;
    static constexpr uint32_t FLAG_TENSION = 0x04;
    static constexpr uint32_t FLAG_ACTION = 0x08;
    static constexpr uint32_t FLAG_CHANGE_TRACK = 0x10;

    explicit Mireo_ServerEntity_MetaMusicTrigger( uint32_t uGuid, bool bActive = false );

    void OnTriggered() override;

    uint32_t m_uTrackHash = 0; // 0 stops the meta-music
    uint32_t m_uFlags = 0;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
};
