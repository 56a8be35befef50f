#pragma once

// The server half of a placed object that rarely changes. A `public virtual` base, and that of pickups and lights.
//
// Like the other kinds it handles no message and does only its own share of the frame and of the record: the game's class goes on
// to its physical object's.

#include "Entity/Object/Mireo_ServerEntity_PhysicalObject.h"

class Mireo_ServerEntity_StaticObject : public virtual Mireo_ServerEntity_PhysicalObject
{
public:
    void Process() override {}
    void Update() override; // once; in a network game, or once it is destroyed, every time
    bool HandleMessage( const Mireo_Message* /*pxMessage*/ ) override { return false; }

protected:
    explicit Mireo_ServerEntity_StaticObject( bool bCreateDynamics = true ); // a block of the static kind

    void Fields( Mireo_RecordCursor& xRecord ) override;

private:
    bool m_bUpdateSent = false;
};
