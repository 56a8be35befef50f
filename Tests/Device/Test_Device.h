#pragma once

// What the tests of the graphics device draw with.

#include "Camera/Mireo_Camera.h"
#include "Rendering/D3DX8.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_Direct3D_Shaders.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_RenderStates.h"
#include "Rendering/Mireo_Vertices.h"
#include "Support/Test_Render.h"

// A device of 64 x 48 pixels, and camera 0 at the origin with a right angle of view: at depth 32, a unit of the world is a pixel,
// and (0, 0) is pixel (32, 24). Cameras and graphics settings are put back afterwards.
class Test_Device : public Test_Render
{
protected:
    static constexpr int WIDTH = 64, HEIGHT = 48;
    static constexpr float PIXEL_DEPTH = 32.0f;

    Test_Device();
    ~Test_Device() override;

    static D3DTexturePtr MakeTexture( int iWidth, const std::vector<D3DCOLOR>& auTexels );
    static D3DBufferPtr MakeIndices( const std::vector<uint16_t>& ausIndices );
    template <class Vertex> static D3DBufferPtr MakeVertices( const std::vector<Vertex>& axVertices )
    {
        const auto uBytes = static_cast<uint32_t>( axVertices.size() * sizeof( Vertex ) );
        return Fill( Device().CreateVertexBuffer( uBytes, D3DUSAGE_WRITEONLY, D3DPOOL::Managed ), axVertices.data(), uBytes );
    }

    // Clockwise on the screen, with texture coordinates from 0 to 1. In pixels, and in the world.
    static void DrawRectangle( float fLeft, float fTop, float fRight, float fBottom, D3DCOLOR uColour, float fDepth = 0.0f );
    static void DrawWall( float fLeft, float fTop, float fRight, float fBottom, D3DCOLOR uColour, float fZ = PIXEL_DEPTH );
    static void FillScreen( D3DCOLOR uColour, float fDepth = 0.0f )
    {
        DrawRectangle( -0.5f, -0.5f, 9999, 9999, uColour, fDepth );
    }

    // Left, top, right and bottom of the pixels that aren't black; the last two lie outside.
    using Bounds = std::array<int, 4>;
    static Bounds FindDrawn( const Test_Picture& xPicture );

private:
    static D3DBufferPtr Fill( D3DBufferPtr pxBuffer, const void* pData, uint32_t uBytes );

    Mireo_CameraRecord m_xEarlierCamera = Mireo_Camera::GetCamera( 0 );
};
