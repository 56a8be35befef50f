#pragma once

// The client half of everything that moves by itself. The game's classes answer its messages.

#include "Entity/Object/Mireo_ClientEntity_PhysicalObject.h"

class Mireo_ClientEntity_Actor : public virtual Mireo_ClientEntity_PhysicalObject
{
public:
    bool HandleMessage( const Mireo_Message* /*pxMessage*/ ) override { return false; }

    bool IsDead() const { return GetHealth() <= 0.0f; }

protected:
    Mireo_ClientEntity_Actor() = default;
};
