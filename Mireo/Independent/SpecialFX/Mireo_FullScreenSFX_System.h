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

    static void Initialise();
    static void Reset() { CancelFade(); }
    static void Shutdown();

    static void Update();
    static void Render(); // fade, trail, scope blur, glow
    static void WarmUp();

    // It replaces a running fade. That is reported, unless it comes back from the colour that the other has led to.
    static void StartFade( FadeType eType, float fSeconds, uint32_t uColour );
    static void CancelFade();
    static uint32_t GetFadeColour(); // as it is drawn now

    static bool IsGlowSupported();
    static bool SetGlowEnabled( bool bOn ); // false when the device can't
    static bool IsGlowEnabled();
    static void SetTrailEnabled( bool bOn );
    static void SetTrailAmount( int iAmount );                        // 0 to 127
    static uint32_t GetTrailOpacity( int iAmount, float fFrameRate ); // of 255; such that it is equally long at any rate

    // Before and after a reset of the render device.
    static void OnDeviceLost();
    static void OnDeviceReset();
};
