#pragma once

// How a player's looking and aiming answer his hands. Part of a profile; the keys are in Tovak_PlayerKeyConfig.

#include <cstdint>

class Mireo_RecordCursor;

struct Tovak_Control_Settings
{
    static constexpr int NUMBER_OF_SCHEMES = 3;
    static constexpr float MIN_SENSITIVITY = 0.05f;

    bool Fields( Mireo_RecordCursor& xRecord );
    bool operator==( const Tovak_Control_Settings& ) const = default;

    int32_t m_iControlScheme = 0;          // how aim help picks its target
    float m_fLookSensitivity = 0.5f;       // up to 1
    float m_fMovementResponse = 1.0f;      // bends the curve of the movement axes, 0 to 1
    float m_fFirstPersonButtonTime = 0.0f; // seconds that tell a tap from a hold; 0 is the usual time
    float m_fSpareTime = 0.0f;             // without effect
    bool m_bInvertLook = false;
    bool m_bAlternativePitchCurve = false;
    bool m_bSpareSwitch = true; // without effect
};
