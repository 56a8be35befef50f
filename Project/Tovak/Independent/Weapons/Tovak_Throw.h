#pragma once

// How a soldier throws: the nearer the target, the flatter. It comes down a little before it, for a grenade rolls on.

#include "Core/Mireo_Maths.h"

#include <optional>

class Tovak_Throw
{
public:
    static constexpr float SHORTFALL = 0.15f; // of the distance, below the target

    Tovak_Throw( const Mireo_Vector_3& xWay, float fLaunchSpeed ); // from his hand to the target

    float GetPitch() const { return m_fPitch; } // radians above the line of sight
    // None for what is steeply above him; the top speed for what is too far.
    std::optional<float> GetSpeed() const { return m_fSpeed; }

    // From his hand, after that share of the distance, when he throws so many times as fast as he should. Not for what is out of
    // reach.
    Mireo_Vector_3 GetPlaceAt( float fShare, float fSpeedFactor ) const;

private:
    Mireo_Vector_3 m_xWay;
    float m_fPitch, m_fAngle;
    std::optional<float> m_fSpeed;
};
