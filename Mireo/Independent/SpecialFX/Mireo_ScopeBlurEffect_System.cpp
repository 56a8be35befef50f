/*
 * Keeps a switch, and a mask and a strength for each camera, and turns them into one full-screen
 * blur pass per camera. The setters only store; Render reads the state each time and draws for
 * active cameras that have a mask. Initialise and Shutdown also create and release the platform's
 * resources, which Reset leaves alone.
 */
#include "SpecialFX/Mireo_ScopeBlurEffect_System.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Types.h"
#include "SpecialFX/Mireo_Platform_FullScreenSFX_System.h"

#include <algorithm>

namespace
{
constexpr int SCOPEBLUR_CAMERAS = 2;
constexpr int SCOPEBLUR_FULL_STRENGTH = 255;

struct Mireo_ScopeBlurState
{
    struct Camera
    {
        int m_iMaskTextureID = MIREO_TEXTURE_NONE;
        int m_iStrength = SCOPEBLUR_FULL_STRENGTH;
    };

    bool m_bEnabled = false;
    Camera m_axCameras[SCOPEBLUR_CAMERAS];
};

Mireo_ScopeBlurState s_xScopeBlur;

// Has to pass before a camera number is used as an index: the setters ignore a bad one, and the
// getter answers 0.
bool ScopeBlur_CheckCamera( int iCameraNum )
{
    return MIREO_VERIFY( iCameraNum >= 0 && iCameraNum < SCOPEBLUR_CAMERAS, "Invalid camera" );
}
}

void Mireo_ScopeBlurEffect_System::Initialise()
{
    Reset();
    Mireo_Platform_FullScreenSFX_System::CreateScopeBlurResources();
}

void Mireo_ScopeBlurEffect_System::Reset()
{
    s_xScopeBlur = {};
}

void Mireo_ScopeBlurEffect_System::Shutdown()
{
    Reset();
    Mireo_Platform_FullScreenSFX_System::ReleaseScopeBlurResources();
}

void Mireo_ScopeBlurEffect_System::SetEnabled( bool bOn )
{
    s_xScopeBlur.m_bEnabled = bOn;
}

void Mireo_ScopeBlurEffect_System::SetMaskTexture( int iCameraNum, int iMaskTexID )
{
    MIREO_ASSERT( iMaskTexID != MIREO_TEXTURE_NONE, "Masking texture should not be none" );
    if ( ScopeBlur_CheckCamera( iCameraNum ) )
        s_xScopeBlur.m_axCameras[iCameraNum].m_iMaskTextureID = iMaskTexID;
}

void Mireo_ScopeBlurEffect_System::SetBlurStrength( int iCameraNum, int iStrength )
{
    // The clamp keeps the share that Render passes on between 0 and 1.
    if ( ScopeBlur_CheckCamera( iCameraNum ) )
        s_xScopeBlur.m_axCameras[iCameraNum].m_iStrength = std::clamp( iStrength, 0, SCOPEBLUR_FULL_STRENGTH );
}

int Mireo_ScopeBlurEffect_System::GetBlurStrength( int iCameraNum )
{
    return ScopeBlur_CheckCamera( iCameraNum ) ? s_xScopeBlur.m_axCameras[iCameraNum].m_iStrength : 0;
}

void Mireo_ScopeBlurEffect_System::Render()
{
    if ( !s_xScopeBlur.m_bEnabled )
        return;

    // There may be more cameras than there are entries here; those beyond the second get no blur.
    for ( int iCamera = 0; iCamera < std::min( Mireo_Camera::GetNumberOfCameras(), SCOPEBLUR_CAMERAS ); ++iCamera )
    {
        // The names are bound in order of declaration. Both fields are ints, so swapping them in
        // Camera would still compile, and mix up mask and strength.
        const auto [iMaskTextureID, iStrength] = s_xScopeBlur.m_axCameras[iCamera];
        // The cast comes before the division: 128 gives about 0.5, where whole numbers would give
        // 0 for everything below 255.
        if ( Mireo_Camera::GetCamera( iCamera ).m_bActive && iMaskTextureID != MIREO_TEXTURE_NONE )
            Mireo_Platform_FullScreenSFX_System::RenderScopeBlur( static_cast<float>( iStrength ) / SCOPEBLUR_FULL_STRENGTH,
                                                                  iMaskTextureID );
    }
}
