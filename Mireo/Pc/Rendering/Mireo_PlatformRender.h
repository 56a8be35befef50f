#pragma once

// How the engine's lists, the game's renderer and the 2D code reach the graphics device. Main thread only.
// A frame: BeginFrame; for each view SetupCamera and its drawing; 2D drawing; EndFrame, which shows it.

#include <cstdint>

class Mireo_Animation;
class Mireo_Hierarchy;
class Mireo_RecordCursor;
class Mireo_Shape;
class Mireo_ShapeInstance;
struct Mireo_ScreenQuad;

// Of the last RenderModules, all cameras together.
struct Mireo_ModuleStatistics
{
    uint32_t m_uModules = 0;      // that were drawn
    uint32_t m_uPhotonPasses = 0; // one for each of those and each photon near it
};

class Mireo_PlatformRender
{
public:
    // Life. The handler tells the player that there is no device, and ends the program.
    static void SetDeviceFailedHandler( void ( *pfnHandler )() );
    static void Initialise();
    static void Reset(); // between levels
    static void Shutdown();

    // The last step of loading a level: has every program compiled that the level will be drawn with. It shows nothing.
    static void WarmUp();

    // False when the device refuses the size: it then runs at 640 x 480. A wide size gets a wide camera. Only a full screen is
    // multisampled, as Mireo_Direct3D::SetMultiSample says.
    static bool SetVideoMode( int iWidth, int iHeight, bool bMultiSample );

    // The back buffer, in pixels. SetScreenSize is for start-up, before there is a device.
    static void SetScreenSize( int iWidth, int iHeight );
    static int GetScreenWidth() { return s_iScreenWidth; }
    static int GetScreenHeight() { return s_iScreenHeight; }
    static float GetHalfScreenWidth() { return static_cast<float>( s_iScreenWidth / 2 ); }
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

    // The level's modules (Mireo_PlatformRender_Modules.cpp). Rendering draws those that each active camera sees, and then lets
    // water and scrolling surfaces move on.
    static void ClearModuleRenderData();
    static void LoadModuleRenderData( Mireo_RecordCursor& xRecord ); // in place of what there is
    static void FreeModuleRenderData();
    static void RenderModules();
    static void UpdateWater();
    static void UpdateSurfaceScroll();
    static const Mireo_ModuleStatistics& GetModuleStatistics();

    // Shapes (Mireo_PlatformRenderObject.cpp). Camera 0 is current afterwards.
    static void DrawShapeInstance( const Mireo_Shape& xShape, Mireo_ShapeInstance& xInstance, uint32_t uColour,
                                   uint32_t uCameraMask );
    static bool IsMaterialTranslucent( int iMaterialID );
    static bool IsMaterialAdditive( int iMaterialID );
    static bool IsMaterialSorted( int iMaterialID ); // either: what lies behind it shows, so it is drawn back to front

    // For the render hooks: the current object of Mireo_Hierarchy_System, with its shadow. Camera 0 is current afterwards.
    static void DrawAnimatedSkin( Mireo_Animation& xAnimation, float fAlpha, uint32_t uCameraMask, uint32_t uPoseFlags );
    static void DrawHierarchy( Mireo_Animation& xAnimation, uint32_t uCameraMask, uint32_t uPoseFlags );

    // Of its character strip, or of its first rigid part; MIREO_MATERIAL_NONE without one.
    static int GetSkinMaterial( const Mireo_Hierarchy& xSkin );
    static int GetSkinTexture( const Mireo_Hierarchy& xSkin );

    // Since BeginFrame; the device counts them.
    static uint32_t GetNumberOfDrawCalls();
    static uint32_t GetNumberOfTrianglesDrawn();

    // For measuring: told when a frame's drawing begins, and when its picture is finished, which is then waited for.
    static inline void ( *s_pfnDrawingObserver )( bool bBegins ) = nullptr;

    static inline bool s_bClearColour = false; // frames start black, and no sky is drawn

private:
    static void WarmUpModules();

    static inline int s_iScreenWidth = 1024;
    static inline int s_iScreenHeight = 768;
};
