/*
 * Holds the sky's settings and has the platform draw it for each active camera. The setters mark
 * the state dirty, and the next Render that draws reloads the textures once, however many changes
 * there were.
 */
#include "SpecialFX/Mireo_Skybox.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Assert.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "SpecialFX/Mireo_Platform_Skybox.h"

#include <utility>

void Mireo_Skybox::Initialise()
{
    s_xColour = DEFAULT_COLOUR;
    s_fRotation = 0.0f;
    s_bDomeLayer = true;
    s_bFirstFaceOrientation = s_bSecondFaceOrientation = false;
    Reset();
}

void Mireo_Skybox::Reset()
{
    s_axTextureNames = {};
    s_bDirty = true;
}

void Mireo_Skybox::SetColour( float fRed, float fGreen, float fBlue )
{
    s_xColour = { fRed, fGreen, fBlue };
    s_bDirty = true;
}

void Mireo_Skybox::SetRotation( float fAngle )
{
    s_fRotation = fAngle;
    s_bDirty = true;
}

void Mireo_Skybox::SetTextureName( const char* szName, int iIndex )
{
    if ( !MIREO_VERIFY( iIndex >= 0 && iIndex < NUMBER_OF_TEXTURES, "Invalid sky texture index" ) )
        return;
    // A std::string must not be assigned a null pointer.
    s_axTextureNames[iIndex] = szName ? szName : "";
    s_bDirty = true;
}

void Mireo_Skybox::Render()
{
    // Leaves before the dirty flag is cleared, so the textures are loaded when the sky is next
    // drawn.
    if ( Mireo_PlatformRender::s_bClearColour )
        return;
    if ( std::exchange( s_bDirty, false ) )
        Mireo_Platform_Skybox::LoadTextures();

    for ( int iCamera = 0; iCamera < Mireo_Camera::GetNumberOfCameras(); ++iCamera )
    {
        // IsCameraActive asks about the current camera, so this goes first.
        Mireo_Camera::SetCurrentCamera( iCamera );
        if ( Mireo_Camera::IsCameraActive() )
            Mireo_Platform_Skybox::DrawForCurrentCamera();
    }
}
