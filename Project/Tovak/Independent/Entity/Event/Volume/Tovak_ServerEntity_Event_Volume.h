#pragma once

// The base of events that do nothing but hold for a box while they are active.

#include "Entity/Tovak_ServerEntity_Event.h"

class Tovak_ServerEntity_Event_Volume : public Tovak_ServerEntity_Event
{
public:
    bool IsInside( const Mireo_Vector_3& xPoint ) const { return m_bActive && m_xBox.ContainsPoint( xPoint ); }

    Mireo_AABB m_xBox = {};

protected:
    explicit Tovak_ServerEntity_Event_Volume( bool bActive ) : Tovak_ServerEntity_Event( bActive ) {}

    static constexpr uint32_t VERSION_WITH_LEAVES = 1; // the newest

    void Fields( Mireo_RecordCursor& xRecord ) final;
    virtual void VolumeFields( Mireo_RecordCursor& xRecord, uint32_t uVersion ) = 0; // what follows the box

    bool Fire() override { return true; }
};
