#pragma once

// A thing with a body, as collision, ray and damage code see it, whatever its kind.

#include "Core/Mireo_LOS_Data.h"

class Mireo_Collidable
{
public:
    virtual bool IsSolid() const = 0; // it can be hit and damaged
    virtual const Mireo_Vector_3& GetPosition() const = 0;
    virtual void Kill() = 0;

    // True for a hit nearer than the one that the output holds.
    virtual bool LineCheck( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput ) const = 0;

    virtual void UpdateCollisionExtents() = 0; // takes the collision shape that fits what it is now

protected:
    ~Mireo_Collidable() = default;
};
