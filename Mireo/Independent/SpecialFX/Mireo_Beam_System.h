#pragma once

// Beams: tracers and other streaks of light. At most 64 live at a time.

#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"

#include <array>

class Mireo_Message;

inline constexpr uint32_t MIREO_NO_BEAM = 0;

// A beam's life runs from 1 down to 0.
struct Mireo_BeamTemplate
{
    using Colour = std::array<float, 4>; // red, green, blue and alpha, 0 to 1

    float m_fWidthAtFullLife = 0.0f;
    float m_fWidthAtZeroLife = 0.0f;
    float m_fStartSpeed = 0.0f; // of its two ends, along the beam
    float m_fEndSpeed = 0.0f;
    float m_fDecayRate = 0.0f; // life lost in a second
    int32_t m_iTextureQuadrant = 0;
    Colour m_afStartColourAtFullLife = {};
    Colour m_afEndColourAtFullLife = {};
    Colour m_afStartColourAtZeroLife = {};
    Colour m_afEndColourAtZeroLife = {};
};

struct Mireo_Beam
{
    Mireo_Vector_3 m_xStart = {};
    Mireo_Vector_3 m_xEnd = {};
    float m_fDecayRate = 0.0f;
    uint32_t m_uBeamID = MIREO_NO_BEAM;
};

class Mireo_Beam_System
{
public:
    // Null when both ends are the same, and when there is no room. The GUIDs choose the cameras that show it, by who views them.
    static Mireo_Beam* CreateBeam( const Mireo_Vector_3& xStart, const Mireo_Vector_3& xEnd, const Mireo_BeamTemplate& xTemplate,
                                   uint32_t uOnlyViewer = MIREO_GUID_UNREGISTERED,
                                   uint32_t uExcludedViewer = MIREO_GUID_UNREGISTERED );
    static void HandleCreateMessage( const Mireo_Message* pxMessage );

    // Both ignore MIREO_NO_BEAM.
    static void DestroyBeam( uint32_t uBeamID );
    static void AdvanceBeam( uint32_t uBeamID, float fSeconds ); // its next update takes this time in place of the frame's
};
