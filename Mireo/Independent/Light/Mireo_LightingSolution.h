#pragma once

// Which photons light a box, strongest first. An object of this class is a cached solution, kept by an animation or a shape
// instance; renderers read the one current solution.

#include "Core/Mireo_Maths.h"

inline constexpr uint32_t MIREO_LIGHTING_SOLUTION_MAX_PHOTON = 3;

class Mireo_LightingSolution
{
public:
    void Init( bool bWantsStatic, bool bWantsDynamic ); // which kinds of photon it keeps
    void Invalidate();                                  // its owner has moved

    // Both make it the current solution. Update first gathers what is asked for and not kept.
    void Apply() const;
    void Update( const Mireo_AABB& xBox, const Mireo_Vector_3& xCentre, bool bStatic, bool bDynamic,
                 uint32_t uMaxNumberOfPhotons );

    bool IsComplete() const; // the static and the dynamic part are both valid
};
