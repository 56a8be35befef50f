#pragma once

// What the renderers of characters and of rigid hierarchies share. All of it is about the current object of
// Mireo_Hierarchy_System, and so only good within a render hook.

#include "Camera/Mireo_Camera.h"
#include "Rendering/Mireo_MeshStates.h"
#include "Rendering/Mireo_PlatformRender.h"

#include <optional>

class Mireo_Animation;

class Mireo_SkinDrawing
{
public:
    // Calls fnDraw() with each active camera of the mask current and set up.
    template <class Draw> static void ForEachCamera( uint32_t uCameraMask, Draw&& fnDraw )
    {
        for ( int iCamera = Mireo_Camera::GetNumberOfCameras() - 1; iCamera >= 0; --iCamera )
        {
            Mireo_Camera::SetCurrentCamera( iCamera );
            if ( !Mireo_Camera::IsCameraActive() || !( uCameraMask & Mireo_Camera::GetCurrentCameraBit() ) )
                continue;
            Mireo_PlatformRender::SetupCamera();
            fnDraw();
        }
    }

    // Nothing when the pose flags forbid a shadow, or when there is no ground below it. Changes the current lighting solution.
    // xDown: into the ground that it stands or lies on.
    static std::optional<Mireo_ShadowFall> FindShadow( Mireo_Animation& xAnimation, uint32_t uPoseFlags,
                                                       const Mireo_Vector_3& xDown = { 0.0f, 1.0f, 0.0f } );

    // Makes the photons around a box at that place the current lighting solution. Gives the box's centre in the world.
    static Mireo_Vector_3 ComputeLighting( Mireo_AABB xBox, const Mireo_Vector_3& xPosition );

    static Mireo_Vector_3 GetAmbient(); // of the current lighting solution
};
