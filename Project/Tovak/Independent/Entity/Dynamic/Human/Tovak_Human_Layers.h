#pragma once

// What a human plays on top of his primary animation, and the timers of his face. Made anew with each body, whose slots it names.

#include "Animation/Tovak_Animation_Blended.h"
#include "Animation/Tovak_Animation_HumanTurret.h"

struct Tovak_Human_Layers
{
    // Seconds, by which the pauses between blinks and between looks around differ.
    static constexpr float BLINK_SPREAD = 14.0f;
    static constexpr float GAZE_SPREAD = 25.0f;

    Tovak_Animation_BlendedPair m_xUpperBody; // carries or aims the weapon
    Tovak_Animation_Blended m_xAim;           // fires it
    Tovak_Animation_Blended m_xReload;
    Tovak_Animation_Blended m_xSecondary; // what the server asks for
    Tovak_Animation_Blended m_xFlinch;
    Tovak_Animation_Blended m_xSling;
    Tovak_Animation_Blended m_xPutDown;
    Tovak_Animation_Blended m_xFacial;
    Tovak_Animation_Blended m_xOverride; // picks something up
    Tovak_Animation_HumanTurret m_xLook; // turns the hips towards where he goes

    int m_eSecondaryWanted = TOVAK_ANIM_NULL; // asked for anew in each frame
    bool m_bAimReady = false;
    bool m_bProneBusy = false; // he needs his arms to move
    bool m_bStabHeard = false;

    float m_fBlinkTimer = Mireo_Maths::RandomFloatInRange( 0.0f, BLINK_SPREAD ); // seconds to the next
    float m_fEyeTimer = Mireo_Maths::RandomFloatInRange( 0.0f, GAZE_SPREAD );
    int m_iBlinkAnimHandle = MIREO_INVALID_HANDLE;
    bool m_bEyesAtRest = false;
};
