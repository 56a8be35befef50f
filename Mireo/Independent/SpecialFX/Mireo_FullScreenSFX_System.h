#pragma once

// What is drawn over the finished picture of a frame: fades, the trail of earlier frames, and the glow.

#include <cstdint>

class Mireo_FullScreenSFX_System
{
public:
    // As cutscenes store them.
    enum FadeType : int32_t
    {
        FADE_NONE,
        FADE_TO_COLOUR, // up to the colour's alpha, which then holds
        FADE_FROM_COLOUR
    };

    static void StartFade( FadeType eType, float fSeconds, uint32_t uColour );
    static void CancelFade();

    static bool SetGlowEnabled( bool bOn );
    static bool IsGlowEnabled();
    static void SetTrailEnabled( bool bOn );
    static void SetTrailAmount( int iAmount ); // 0 to 127

    // Before and after a reset of the render device.
    static void OnDeviceLost();
    static void OnDeviceReset();
};
