#pragma once

// Blurs a camera's picture where its mask says: all around the lens of a scope. For the first two cameras.
class Mireo_ScopeBlurEffect_System
{
public:
    static void SetEnabled( bool bOn );
    static void SetMaskTexture( int iCameraNum, int iMaskTexID );
    static void SetBlurStrength( int iCameraNum, int iStrength ); // 0 to 255
};
