#pragma once

// The client half of a tank.

#include "Entity/Dynamic/Tovak_ClientEntity_Vehicle.h"

class Tovak_ClientEntity_Tank : public Tovak_ClientEntity_Vehicle
{
public:
    void SetGunAngles( int iGun, float fRotation, float fElevation ); // as of now; a gun that it hasn't got is ignored
};
