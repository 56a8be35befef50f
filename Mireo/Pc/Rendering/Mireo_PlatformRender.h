#pragma once

// How the engine's lists, the game's renderer and the 2D code reach the graphics device. Main thread only.
// A frame: BeginFrame; for each view SetupCamera and its drawing; 2D drawing; EndFrame, which shows it.

#include <cstdint>

class Mireo_Hierarchy;
struct Mireo_ScreenQuad;

class Mireo_PlatformRender
{
public:
    // Life. The handler tells the player that there is no device, and ends the program.
    static void SetDeviceFailedHandler( void ( *pfnHandler )() );
    static void Initialise();
    static void Reset(); // between levels
    static void Shutdown();

    // False when the device refuses the size: it then runs at 640 x 480. A wide size gets a wide camera. Whether it is
    // multisampled is settled by Mireo_Direct3D::SetMultiSample alone.
    static bool SetVideoMode( int iWidth, int iHeight, bool bMultiSample );

    // The back buffer, in pixels. SetScreenSize is for start-up, before there is a device.
    static void SetScreenSize( int iWidth, int iHeight );
    static int GetScreenWidth() { return s_iScreenWidth; }
    static int GetScreenHeight() { return s_iScreenHeight; }
    static float GetHalfScreenWidth() { return static_cast<float>( s_iScreenWidth / 2 ); }
    static float GetHalfScreenHeight() { return static_cast<float>( s_iScreenHeight / 2 ); }
    static float GetScreenAspect() { return static_cast<float>( s_iScreenWidth ) / static_cast<float>( s_iScreenHeight ); }

    // Frame
    static void BeginFrame();
    static void EndFrame();
    static void SetupCamera(); // viewport and transforms of the current camera
    static void SetFullScreenViewport();
    static void ClearDepthBuffer(); // for a 3D model over what is drawn already, as in a menu

    // 2D drawing is batched by texture and blend mode, and batches are drawn in no order that a caller could rely on: flush
    // between layers that overlap. EndFrame flushes too. Clearing is of the quad's two flags.
    static void DrawScreenQuad( Mireo_ScreenQuad& xQuad, bool bClearFlags = true );
    static void FlushScreenQuads();

    // Of its character strip, or of its first rigid part; MIREO_MATERIAL_NONE without one.
    static int GetSkinMaterial( const Mireo_Hierarchy& xSkin );

    // Since BeginFrame; the device counts them.
    static uint32_t GetNumberOfDrawCalls();
    static uint32_t GetNumberOfTrianglesDrawn();

    // For measuring: told when a frame's drawing begins, and when its picture is finished, which is then waited for.
    static inline void ( *s_pfnDrawingObserver )( bool bBegins ) = nullptr;

    static inline bool s_bClearColour = false; // frames start black, and no sky is drawn
    static inline bool s_bCutscenePlaying = false;

private:
    static inline int s_iScreenWidth = 1024;
    static inline int s_iScreenHeight = 768;
};
