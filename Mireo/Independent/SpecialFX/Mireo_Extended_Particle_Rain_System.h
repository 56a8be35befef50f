#pragma once

// Drops of rain in layers around one camera, and the level's shelters, in which none fall.

#include "Core/Mireo_Maths.h"

#include <array>

// The owner's; it must outlive the rain that is made from it.
struct Mireo_RainTemplate
{
    static constexpr int MAX_LAYERS = 8;

    int m_iDropsPerLayer = 0;
    int m_iLayers = 0;
    float m_fNearestLayer = 0.0f; // metres; each further layer is twice as far
    float m_fFallSpeed = 0.0f;
    float m_fWindFactor = 0.0f;
    float m_fConeAngle = 0.0f;
    float m_fTilt = 0.0f;
    std::array<float, MAX_LAYERS> m_afSizeFactors = {};
    uint32_t m_uFirstGeneratorTemplate = 0; // of the nearest layer; the others follow
};

class Mireo_Extended_Particle_Rain_System
{
public:
    explicit Mireo_Extended_Particle_Rain_System( Mireo_RainTemplate* pxTemplate );

    void Update(); // before its camera's view is drawn

    bool IsCameraSheltered() const;
    bool IsPointSheltered( const Mireo_Vector_3& xPoint ) const;

    int m_iCameraIndex = 0;
    Mireo_Vector_3 m_xReferencePosition = {}; // the owner's, every frame

private:
    Mireo_RainTemplate* m_pxTemplate;
};
