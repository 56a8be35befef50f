#pragma once

// The directions from which a player has lately been shot at, for the HUD. When all slots are in use the oldest gives way.

#include "Core/Mireo_Maths.h"

#include <array>

class Tovak_HitDirections
{
public:
    static constexpr int MAX_MARKERS = 10;
    static constexpr float MARKER_SECONDS = 2.0f;

    struct Marker
    {
        bool IsShown() const { return m_fTimeLeft > 0.0f; }

        float m_fTimeLeft = 0.0f;
        float m_fHeading = 0.0f; // towards where it came from: radians about the vertical, 0 along z
    };

    void Add( const Mireo_Vector_3& xShotDirection ); // one from nearly the same direction is shown anew instead
    void Update( float fSeconds );

    const std::array<Marker, MAX_MARKERS>& GetMarkers() const { return m_axMarkers; } // the free ones too

private:
    std::array<Marker, MAX_MARKERS> m_axMarkers;
};
