#pragma once

// Notices who comes near an object, which may move, or near a fixed point.

#include "Entity/Event/Tovak_ServerEntity_WatchingTrigger.h"
#include "Entity/Event/Tovak_Trigger_Subject.h"

class Tovak_ServerEntity_ProximityTrigger : public Tovak_ServerEntity_WatchingTrigger
{
public:
    explicit Tovak_ServerEntity_ProximityTrigger( uint32_t uGuid, bool bActive = false );

    void Process() override;

    Tovak_Trigger_Subject m_xSubject;
    uint32_t m_uCentreGuid = MIREO_GUID_UNREGISTERED; // while that object is gone or inactive, nobody is near
    Mireo_Vector_3 m_xCentre = {};                    // without such an object
    float m_fRadius = 0.0f;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;

private:
    bool IsSubjectNear() const;
};
