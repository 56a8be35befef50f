#pragma once

// The client half of a loose thing, such as a projectile, whose flight can be reckoned far ahead. The game's classes answer its
// messages.

#include "Entity/Object/Mireo_ClientEntity_PhysicalObject.h"

class Mireo_ClientEntity_Object : public virtual Mireo_ClientEntity_PhysicalObject
{
public:
    bool HandleMessage( const Mireo_Message* /*pxMessage*/ ) override { return false; }

protected:
    Mireo_ClientEntity_Object() { SetTimeLagType( MIREO_TIME_LAG_LONG ); }
};
