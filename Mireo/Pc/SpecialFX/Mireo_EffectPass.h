#pragma once

// The states in which effects are laid over the world, for as long as it lives: blended, unlit, seen from both sides, hidden by
// what is nearer but hiding nothing. Afterwards depth is written again, and camera 0 is current.

#include "Camera/Mireo_Camera.h"
#include "Rendering/Mireo_BlendMode.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_Vertices.h"

#include <span>

class Mireo_EffectPass
{
public:
    Mireo_EffectPass( Mireo_BlendMode eBlendMode, int iTextureID, uint32_t uFormat = Mireo_EffectVertex::FORMAT );
    Mireo_EffectPass( const Mireo_EffectPass& ) = delete;
    ~Mireo_EffectPass();

    // Calls fnDraw( const Mireo_CameraRecord& ) with each active camera current and set up.
    template <class Draw> void ForEachCamera( Draw&& fnDraw ) const
    {
        for ( int iCamera = 0; iCamera < Mireo_Camera::GetNumberOfCameras(); ++iCamera )
        {
            Mireo_Camera::SetCurrentCamera( iCamera );
            if ( !Mireo_Camera::IsCameraActive() )
                continue;
            Mireo_PlatformRender::SetupCamera();
            fnDraw( Mireo_Camera::GetCamera( iCamera ) );
        }
    }

    static Mireo_EffectVertex MakeVertex( const Mireo_Vector_3& xPosition, uint32_t uColour, const Mireo_Vector_2& xCoordinates )
    {
        return { xPosition, {}, uColour, { xCoordinates, {} } };
    }

    void Draw( D3DPT eType, std::span<const Mireo_EffectVertex> axVertices ) const; // triangles of any kind
    void WarmUp() const;                                                            // one triangle without area

private:
    bool m_bAlphaTest;
};
