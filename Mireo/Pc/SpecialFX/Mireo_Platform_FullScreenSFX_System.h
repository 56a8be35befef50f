#pragma once

// The passes over the whole picture. All work from one copy of the back buffer, taken as seldom as can be; glow and scope blur
// share two small targets in which they blur it. Each pass leaves the states as it found them, and the viewport the whole screen.
// What the device refuses to make switches the pass off.

#include "Core/Mireo_Maths.h"

class Mireo_Platform_FullScreenSFX_System
{
public:
    static bool IsGlowSupported(); // the scope blur needs the same

    static bool CreateGlowResources();
    static void ReleaseGlowResources(); // and the copy
    static bool CreateScopeBlurResources();
    static void ReleaseScopeBlurResources();
    static void OnDeviceLost();
    static void OnDeviceReset();

    // In the order of a frame. The trail is the previous frame's copy; it takes this frame's itself unless the glow will.
    static void RenderTrail( uint32_t uOpacity, bool bTakeCopy );
    static void RenderScopeBlur( float fStrength, int iMaskTextureID );
    static bool RenderGlow( const Mireo_Vector_3& xChannelWeights, float fFactor ); // false when it can't

    static void WarmUp(); // trail and scope blur
    static void ForgetBackBufferCopy();
};
