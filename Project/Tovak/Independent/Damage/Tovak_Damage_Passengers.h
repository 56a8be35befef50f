#pragma once

// What a hit on a vehicle does to those who sit in it. For Tovak_Damage_System.

#include "Damage/Tovak_DamageBlock.h"
#include "Damage/Tovak_Damage_Message.h"

class Tovak_Damage_Passengers
{
public:
    // True when a passenger has taken the bullet, and nothing is left for the vehicle. A blast is for both.
    static bool TakeHit( const Tovak_DamageBlock& xBlock, const Tovak_ImpactData& xImpact, uint32_t uVehicle,
                         const Mireo_Vector_3& xSource );
};
