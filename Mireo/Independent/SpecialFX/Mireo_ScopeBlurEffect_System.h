#pragma once

// Blurs a camera's picture where its mask says: all around the lens of a scope. For the first two cameras; another is reported
// and ignored. Without pixel shaders, or against the player's wish, nothing is blurred.
class Mireo_ScopeBlurEffect_System
{
public:
    static void Initialise();
    static void Reset(); // off, no masks, full strength
    static void Shutdown();

    static void SetEnabled( bool bOn );
    static void SetMaskTexture( int iCameraNum, int iMaskTexID ); // sharp where its blue is
    static void SetBlurStrength( int iCameraNum, int iStrength ); // 0 to 255; below 128 the blur reaches into the lens
    static int GetBlurStrength( int iCameraNum );

    static void Render(); // by Mireo_FullScreenSFX_System
};
