#pragma once

// A camera behind somebody swings a little with the hips of his body as it moves.

#include "Core/Mireo_Maths.h"

class Tovak_ClientEntity_Player;

struct Tovak_Camera_BodyLean
{
    void Update( const Tovak_ClientEntity_Player& xBody, float fSeconds );

    float GetRoll() const;
    float GetLift() const; // metres in y

    Mireo_Vector_3 m_xLean = {}; // x rolls the camera, y lifts it
    Mireo_Vector_3 m_xLastRoot = { 0.0f, 0.0f, 1.0f };
    float m_fSidewaysChange = 0.0f;
};
