#pragma once

// The server half of people, vehicles and mounted guns. A `public virtual` base, with a dynamics block of the moving kind.
// Messages, the frame's work and all but one word of the record are left to the game's classes, which call the physical object's
// themselves.

#include "Entity/Object/Mireo_ServerEntity_PhysicalObject.h"

class Mireo_ServerEntity_Actor : public virtual Mireo_ServerEntity_PhysicalObject
{
public:
    ~Mireo_ServerEntity_Actor() override;

    void Process() override {}
    bool HandleMessage( const Mireo_Message* /*pxMessage*/ ) override { return false; }

    static inline Mireo_HashedList<Mireo_ServerEntity_Actor, 1> s_xActorList;

protected:
    Mireo_ServerEntity_Actor();

    void Fields( Mireo_RecordCursor& xRecord ) override;
};
