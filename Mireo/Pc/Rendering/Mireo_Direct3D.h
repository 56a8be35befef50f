#pragma once

// The one owner of the graphics device: makes it at start-up, rebuilds it for a new video mode or when the window comes back,
// opens and presents each frame, and holds the player's graphics settings. Main thread only. Most code reaches it through
// Mireo_PlatformRender; who draws on D3DDevice includes Direct3D8.h, and sets states through Mireo_RenderStates.

#include "Rendering/Direct3D8_Types.h"

#include <string_view>

struct Mireo_QuadBatch;
struct Mireo_Rectangle3D;
struct Mireo_ScreenQuad;
struct Mireo_TexturedTriangle;
struct Mireo_Vector_2;
struct Mireo_Vector_3;

class Mireo_Direct3D
{
public:
    static std::unique_ptr<Direct3D8> D3DObject;
    static std::unique_ptr<Direct3DDevice8> D3DDevice; // null before Initialise and after Shutdown

    // Life
    static bool Initialise(); // the window must exist
    static void Shutdown();
    static bool IsInitialised();

    // With true, for edited present parameters: when the device refuses them, it runs at 640 x 480 and the result is false.
    // With false, after the window has come back: waits for a lost device; false when it can't be had back.
    static bool Reset( bool bParametersChanged );
    static void SetWindowed( bool bWindowed );
    static bool SetVideoModeAndReset( int iWidth, int iHeight );
    static D3DPRESENT_PARAMETERS& GetPresentParameters(); // edits take effect at Reset( true )

    static D3DDISPLAYMODE GetLargestMode(); // that fits the desktop, from 4:3 to 16:9; all zero without a device, or a screen
    static D3DFMT GetDisplayFormat();
    static uint32_t GetNumValidVideoModes();
    static D3DDISPLAYMODE GetVideoMode( uint32_t uModeNo ); // all zero for a mode that doesn't exist

    // Frame
    static void BeginScene();
    static void EndScene(); // and present
    static void Clear();    // depth and stencil; in a frame's first call also the colour, when that was asked for
    static void SetDefaultRenderStates();
    static void SetCameraTransforms();

    // Round a box that interrupts a frame. True when a scene is open.
    static bool EndSceneIfOpen();
    static bool BeginSceneIfOpen();

    // The sky's buffers, made on demand and gone after every reset.
    static constexpr int SKY_VERTEX_BUFFERS = 2;
    static constexpr uint32_t SKY_VERTEX_BYTES = 44;
    static constexpr uint32_t SKY_VERTICES = 12800;
    static constexpr uint32_t SKY_INDICES = 38400;
    static void CreateSkyBuffers();
    static void ReleaseSkyBuffers();
    static const D3DBufferPtr& GetSkyVertexBuffer( int iBuffer );
    static const D3DBufferPtr& GetSkyIndexBuffer();

    // The batches of screen quads (Mireo_Direct3D_Quads.cpp). Releasing drops what is queued.
    static void CreateQuadBuffers();
    static void ReleaseQuadBuffers();
    static void AddQuadToBatch( const Mireo_ScreenQuad& xQuad );
    static void FlushQuadBatch( Mireo_QuadBatch& xBatch );
    static void FlushAllQuadBatches();

    // Drawn at once and alpha-blended (Mireo_Direct3D_Immediate.cpp); 2D in pixels, 3D under the current transforms.
    static void DrawLine2D( float fX1, float fY1, float fX2, float fY2, uint32_t uColour );
    static void DrawLine2DPoints( const Mireo_Vector_2& xFrom, const Mireo_Vector_2& xTo, uint32_t uColour );
    static void DrawLine3D( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo, uint32_t uColour );
    static void DrawTexturedRectangle3D( const Mireo_Rectangle3D& xRectangle, uint32_t uColour, int iTextureID, const float* pfUs,
                                         const float* pfVs, bool bOutline ); // four coordinates each, when there is a texture
    static void DrawDoubleSidedTriangle( const Mireo_TexturedTriangle& xTriangle, int iTextureID, uint32_t uColour );
    static void SetHardwareCursor( float fHotSpotX, float fHotSpotY, int iTextureID ); // its top-left 32 x 32 texels

    // The player's settings (Mireo_Direct3D_Options.cpp)
    static constexpr float NEUTRAL_GAMMA = 0.5f;
    static void SetGamma( float fGamma, bool bRemember, bool bApply ); // 0 (dark) to 1 (bright)
    static float GetGamma();
    static void SetTextureDetail( int iLevel ); // 0, 1, 2: at most 128, 256, 512 texels across; else all
    static int GetTextureDetail();
    static int GetSharpestTexels( std::string_view xTexture ); // that this level allows a texture of that name, across
    static void ApplyTextureDetail();                          // to those that are loaded; the others come with it
    static void SetMultiSample( int iSetting );                // 0 to 4: none, 2, 4, 6, 8 samples, in the next full-screen mode
    static int GetMultiSample();
    static bool IsMultiSampleTypeSupported( int iSetting );
    static void SetAnisotropy( uint32_t uLevel ); // 0 and 1: none
    static uint32_t GetAnisotropy();
    static uint32_t GetMaxAnisotropy();
    static void SetSkinShadows( int iSetting ); // 0 or 1, all three
    static int GetSkinShadows();
    static void SetHierarchyShadows( int iSetting );
    static int GetHierarchyShadows();
    static void SetObjectShadows( int iSetting );
    static int GetObjectShadows();

private:
    static int GetSampleCount( int iSetting );
};
