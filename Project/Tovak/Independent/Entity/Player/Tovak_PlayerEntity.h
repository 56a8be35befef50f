#pragma once

// A player who sits at this machine: his input, camera and HUD.

#include "Core/Mireo_Maths.h"

class Tovak_ClientEntity_Player;

class Tovak_PlayerEntity
{
public:
    Mireo_Vector_3 GetPosition() const;
    Tovak_ClientEntity_Player* GetClientEntity() const; // his body; null while he has none
    int GetCameraIndex() const;
};
