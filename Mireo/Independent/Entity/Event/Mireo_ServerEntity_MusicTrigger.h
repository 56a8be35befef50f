#pragma once

// When it is triggered, every machine fades to a track of music, or to silence for track 0.

#include "Entity/Event/Mireo_ServerEntity_Activatable.h"

class Mireo_ServerEntity_MusicTrigger : public Mireo_ServerEntity_Activatable
{
public:
    explicit Mireo_ServerEntity_MusicTrigger( uint32_t uGuid, bool bActive = false );

    void OnTriggered() override;

    int m_iTrack = 0;         // up to 255
    float m_fFadeTime = 0.5f; // seconds
    bool m_bLoop = true;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
};
