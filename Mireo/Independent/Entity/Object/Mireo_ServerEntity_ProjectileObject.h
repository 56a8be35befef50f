#pragma once

// The server half of something thrown or fired: it spins, and has a fuse. A `public virtual` base with a dynamics block of the
// moving kind. The game's class gives it its classification, its messages and its updates, and goes on to its physical object's
// share of frame and record.

#include "Entity/Object/Mireo_ServerEntity_PhysicalObject.h"

class Mireo_ServerEntity_ProjectileObject : public virtual Mireo_ServerEntity_PhysicalObject
{
public:
    void SetAnglesFromBlock(); // once the block is turned, so that the spin starts from there

    void Process() override;
    bool HandleMessage( const Mireo_Message* /*pxMessage*/ ) override { return false; }

    uint32_t m_uOwnerGuid = MIREO_GUID_UNREGISTERED;
    Mireo_Vector_3 m_xAngularVelocity = {}; // radians a second, added to the angles
    Mireo_Euler_3 m_xAngles = {};
    float m_fFuse = 0.0f; // seconds left; 0: it has none

protected:
    Mireo_ServerEntity_ProjectileObject();

    void Fields( Mireo_RecordCursor& xRecord ) override;

    virtual void OnFuseExpired() {}
    virtual void OnCollision() {} // in every frame after a move that met something
};
