#pragma once

// What is drawn over the finished picture of a frame: fades, the trail of earlier frames, and the glow.
class Mireo_FullScreenSFX_System
{
public:
    static bool SetGlowEnabled( bool bOn );
    static bool IsGlowEnabled();
    static void SetTrailEnabled( bool bOn );
    static void SetTrailAmount( int iAmount ); // 0 to 127

    // Before and after a reset of the render device.
    static void OnDeviceLost();
    static void OnDeviceReset();
};
