#pragma once

// A light as the level's author placed it. Its effect on the level itself is baked into the vertex colours; at run time it
// matters only if it makes a static photon (Mireo_Lighting_System).

#include "Core/Mireo_Maths.h"

class Mireo_RecordCursor;

// What the author sets. Of the fields that are marked "baking", the engine reads none.
struct Mireo_LightSettings
{
    // As files store them.
    enum Flags : uint32_t
    {
        FLAG_KEEPS_INTENSITY = 0x2, // in old files: its intensity is not spread over its cone
        FLAG_MAKES_PHOTON = 0x4,
        FLAG_BAKED = 0x8,
        FLAG_BAKING_OPTION = 0x10,
        FLAG_HAS_BOX = 0x20,
        FLAG_DARK = 0x40,
    };
    static constexpr float FULL_CIRCLE_DEGREES = 360.0f;

    Mireo_Vector_3 m_xPosition = {};
    Mireo_Vector_3 m_xDirection = { 0.0f, 0.0f, 1.0f };         // baking
    float m_fRed = 255.0f, m_fGreen = 255.0f, m_fBlue = 255.0f; // 0 to 255
    float m_fIntensity = 1.0f;
    float m_fRange = 5.0f;
    float m_fInnerRange = 0.0f;                 // baking
    float m_fConeDegrees = FULL_CIRCLE_DEGREES; // baking
    float m_fDarkness = 0.0f;                   // of a dark light: the share of the light that it takes away at its centre
    Mireo_AABB m_xBox = {};                     // outside it the photon has no effect
    uint32_t m_uFlags = FLAG_BAKED;
};

struct Mireo_Light : Mireo_LightSettings
{
    static constexpr size_t RECORD_SIZE = 108;

    void Fields( Mireo_RecordCursor& xRecord );
    void Store( const Mireo_LightSettings& xSettings );

    bool MakesPhoton() const { return ( m_uFlags & FLAG_MAKES_PHOTON ) && m_fRange > 0.0f; }

    float m_fBakingValue = 0.2f;

    // From before the last Store.
    Mireo_Vector_3 m_xPreviousPosition = {};
    float m_fPreviousRange = 5.0f;
    bool m_bChanged = false;
};
