#pragma once

// Straight streaks of light with pointed ends. A beam stays where it is in memory until it has decayed or is destroyed, so the
// owner of one that lasts may keep its address and move its ends.

#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"

#include <array>
#include <optional>

class Mireo_Message;
class Mireo_RecordCursor;

inline constexpr uint32_t MIREO_NO_BEAM = 0;

// A beam's life runs from 1 down to 0.
struct Mireo_BeamTemplate
{
    using Colour = std::array<float, 4>; // red, green, blue and alpha, 0 to 1

    void Fields( Mireo_RecordCursor& xRecord );

    float m_fWidthAtFullLife = 0.0f;
    float m_fWidthAtZeroLife = 0.0f;
    float m_fStartSpeed = 0.0f; // of its two ends, along the beam
    float m_fEndSpeed = 0.0f;
    float m_fDecayRate = 0.0f; // life lost in a second; with 0 it lasts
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
    Mireo_Vector_3 m_xDirection = {}; // as it was made, even after its ends have crossed
    Mireo_BeamTemplate m_xTemplate = {};
    float m_fLife = 1.0f;
    float m_fDecayRate = 0.0f;
    std::optional<float> m_fNextStep = {}; // seconds, in place of the frame's
    uint32_t m_uBeamID = MIREO_NO_BEAM;
    uint32_t m_uOnlyViewer = MIREO_GUID_UNREGISTERED;
    uint32_t m_uExcludedViewer = MIREO_GUID_UNREGISTERED;
};

// MIREO_MSG_CREATE_BEAM
struct Mireo_Message_CreateBeam
{
    void Fields( Mireo_RecordCursor& xRecord );

    Mireo_Vector_3 m_xStart = {};
    Mireo_Vector_3 m_xEnd = {};
    Mireo_BeamTemplate m_xTemplate = {};
    float m_fDecayRate = 0.0f; // 0: the template's
};

class Mireo_Beam_System
{
public:
    static constexpr int MAX_BEAMS = 64;

    static void Initialise();
    static void Reset(); // ids start anew
    static void Shutdown() { Reset(); }

    // Null when both ends are the same, and when there is no room. The GUIDs choose the cameras that show it, by who views them.
    static Mireo_Beam* CreateBeam( const Mireo_Vector_3& xStart, const Mireo_Vector_3& xEnd, const Mireo_BeamTemplate& xTemplate,
                                   uint32_t uOnlyViewer = MIREO_GUID_UNREGISTERED,
                                   uint32_t uExcludedViewer = MIREO_GUID_UNREGISTERED );
    static void HandleCreateMessage( const Mireo_Message* pxMessage );

    // Both ignore MIREO_NO_BEAM.
    static void DestroyBeam( uint32_t uBeamID );
    static void AdvanceBeam( uint32_t uBeamID, float fSeconds ); // its next update takes this time in place of the frame's

    static void Update();
    static void Render();
    static void WarmUp();

    static int GetNumberOfBeams();
};
