#pragma once

// The graphics device that every renderer draws through: fixed-function stages and small assembly shaders, on OpenGL 3.3.
// Main thread only, one device at a time. Row 0 of every surface is its top row.
//
// Setters only remember; a draw hands on what differs from the draw before, so setting what is set already costs nothing.
// Drawing allocates nothing, except that the first draw with a new combination of vertex format or shader, texture stages,
// lighting, alpha test, blending and filters has its program compiled, which takes many milliseconds: see BeginWarmUp.

#include "Rendering/Direct3D8_Types.h"

#include <functional>
#include <span>
#include <string>
#include <vector>

// A level of a texture, a back buffer, a depth buffer, or a picture for the cursor. Keeps its texture alive.
class D3DSurface
{
public:
    virtual ~D3DSurface() = default;

    virtual int GetWidth() const = 0;
    virtual int GetHeight() const = 0;
};

class D3DTexture
{
public:
    virtual ~D3DTexture() = default;

    virtual int GetWidth() const = 0;
    virtual int GetHeight() const = 0;
    virtual int GetLevelCount() const = 0;
    virtual D3DSurfacePtr GetSurfaceLevel( int iLevel ) = 0; // level 0 only

    // For writing level 0 of a managed texture from CreateTexture. The memory holds what was written before.
    virtual D3DResult LockRect( int iLevel, D3DLOCKED_RECT& xRect ) = 0;
    virtual void UnlockRect( int iLevel ) = 0;

    virtual void SetLOD( int iLevel ) = 0; // the largest level that is shown
    virtual int GetLOD() const = 0;
};

// Vertices, or 16-bit indices. Other things may be drawn while a buffer is locked; a draw from the buffer itself is refused.
class D3DBuffer
{
public:
    virtual ~D3DBuffer() = default;

    // For writing; null when it is locked already or the range lies outside. Size 0: up to the end. With D3DLOCK_DISCARD all that
    // the buffer held is lost, and nothing waits for the draws that still use it.
    virtual void* Lock( uint32_t uOffset, uint32_t uSize, uint32_t uFlags ) = 0;
    virtual void Unlock() = 0;
};

class Direct3DDevice8
{
public:
    virtual ~Direct3DDevice8() = default;

    // Life. Reset puts every state back to its default, and is refused while an object of the default pool lives.
    virtual D3DCAPS GetDeviceCaps() const = 0;
    virtual D3DResult TestCooperativeLevel() = 0;
    virtual D3DResult Reset( const D3DPRESENT_PARAMETERS& xParameters ) = 0;
    virtual void ResourceManagerDiscardBytes( uint32_t uBytes ) = 0;

    // Frame. Present fits the back buffer into the window, keeping its shape, and applies the gamma ramp.
    virtual D3DResult BeginScene() = 0;
    virtual D3DResult EndScene() = 0;
    virtual void Clear( uint32_t uFlags, D3DCOLOR uColour, float fDepth, uint32_t uStencil ) = 0; // the whole target
    virtual D3DResult Present() = 0;
    virtual void SetGammaRamp( bool bCalibrate, const D3DGAMMARAMP& xRamp ) = 0;

    // The window system's cursor.
    virtual D3DResult SetCursorProperties( int iHotSpotX, int iHotSpotY, const D3DSurfacePtr& pxPicture ) = 0;
    virtual void ShowCursor( bool bShow ) = 0;

    // Resources; null on failure. Textures made here have one level and 32 bits a texel, and start black.
    virtual D3DTexturePtr CreateTexture( int iWidth, int iHeight, uint32_t uUsage, D3DFMT eFormat, D3DPOOL ePool ) = 0;
    virtual D3DSurfacePtr CreateImageSurface( int iWidth, int iHeight, D3DFMT eFormat ) = 0;
    virtual D3DBufferPtr CreateVertexBuffer( uint32_t uBytes, uint32_t uUsage, D3DPOOL ePool ) = 0;
    virtual D3DBufferPtr CreateIndexBuffer( uint32_t uBytes, uint32_t uUsage, D3DPOOL ePool ) = 0;

    // Targets. Setting one makes the viewport the whole of it. The depth buffer goes only with the back buffer.
    virtual D3DResult SetRenderTarget( const D3DSurfacePtr& pxColour, const D3DSurfacePtr& pxDepth ) = 0;
    virtual D3DSurfacePtr GetRenderTarget() const = 0;
    virtual D3DSurfacePtr GetDepthStencilSurface() const = 0;
    virtual D3DResult CopyRects( const D3DSurfacePtr& pxFrom, const D3DSurfacePtr& pxTo ) = 0; // whole targets of one size
    virtual void SetViewport( const D3DVIEWPORT& xViewport ) = 0;
    virtual D3DVIEWPORT GetViewport() const = 0;

    // States. A stage or a value that doesn't exist is reported and changes nothing.
    virtual void SetRenderState( D3DRS eState, uint32_t uValue ) = 0;
    virtual uint32_t GetRenderState( D3DRS eState ) const = 0;
    virtual void SetTextureStageState( int iStage, D3DTSS eState, uint32_t uValue ) = 0;
    virtual uint32_t GetTextureStageState( int iStage, D3DTSS eState ) const = 0;
    virtual void SetTexture( int iStage, const D3DTexturePtr& pxTexture ) = 0;
    virtual D3DTexturePtr GetTexture( int iStage ) const = 0;
    virtual void SetTransform( D3DTS eTransform, const D3DMATRIX& xMatrix ) = 0;
    virtual const D3DMATRIX& GetTransform( D3DTS eTransform ) const = 0;
    virtual void SetMaterial( const D3DMATERIAL& xMaterial ) = 0;
    virtual void SetLight( int iLight, const D3DLIGHT& xLight ) = 0; // there is one light, number 0
    virtual void LightEnable( int iLight, bool bEnable ) = 0;

    // Shaders, from what D3DXAssembleShader gave; handle 0 on failure. A declaration lists the registers v0, v1 ... as they lie
    // in the vertex. A constant is four floats.
    virtual uint32_t CreateVertexShader( std::span<const D3DVSDT> aeDeclaration, const std::string& xFunction,
                                         uint32_t uUsage ) = 0;
    virtual uint32_t CreatePixelShader( const std::string& xFunction ) = 0;
    virtual void DeleteVertexShader( uint32_t uHandle ) = 0;
    virtual void DeletePixelShader( uint32_t uHandle ) = 0;
    virtual void SetVertexShader( uint32_t uHandleOrFormat ) = 0; // D3DFVF_ bits select the fixed function
    virtual void SetPixelShader( uint32_t uHandle ) = 0;          // 0 selects the texture stages
    virtual void SetVertexShaderConstant( int iFirst, const float* pfValues, int iConstants ) = 0;
    virtual void SetPixelShaderConstant( int iFirst, const float* pfValues, int iConstants ) = 0;

    // Drawing. A draw that would read outside its vertices or indices is reported and refused. "UP": from the caller's memory.
    virtual void SetStreamSource( const D3DBufferPtr& pxVertices, int iStride ) = 0;
    virtual void SetIndices( const D3DBufferPtr& pxIndices, int iBaseVertex ) = 0;
    virtual D3DResult DrawPrimitive( D3DPT eType, int iFirstVertex, int iPrimitives ) = 0;
    virtual D3DResult DrawIndexedPrimitive( D3DPT eType, int iMinIndex, int iVertices, int iFirstIndex, int iPrimitives ) = 0;
    virtual D3DResult DrawPrimitiveUP( D3DPT eType, int iPrimitives, const void* pVertices, int iStride ) = 0;
    virtual D3DResult DrawIndexedPrimitiveUP( D3DPT eType, int iMinIndex, int iVertices, int iPrimitives,
                                              const uint16_t* pusIndices, const void* pVertices, int iStride ) = 0;

    // For the end of a level's loading: between the two, run the renderers over what the level will show. Every draw then has
    // its program compiled, whether it is in view or not; no pixel changes and Present shows nothing. EndWarmUp waits for all.
    virtual void BeginWarmUp() = 0;
    virtual void EndWarmUp() = 0;

    // Looking on, for tests and tools. Pixels come top row first.
    virtual D3DStatistics GetStatistics() const = 0;
    virtual void Finish() = 0; // waits until all that was asked for is drawn
    virtual std::vector<D3DCOLOR> ReadPixels( const D3DSurfacePtr& pxSurface ) = 0;
    virtual std::vector<D3DCOLOR> ReadPresentedPixels() = 0; // the back buffer as Present shows it, after gamma
    virtual void SetDropDraws( bool bDrop ) = 0;             // draws are still checked and counted, but change no pixel

    // Trouble on demand. The device is lost for so many calls of TestCooperativeLevel, and then waits for Reset.
    virtual void SimulateLoss( int iPolls ) = 0;
    virtual void SetModeFilter( std::function<bool( const D3DPRESENT_PARAMETERS& )> fnAccept ) = 0; // Reset asks it
};

enum class D3DCREATE
{
    MixedVertexProcessing,
    SoftwareVertexProcessing,
};

// The display adapter. The monitor's mode never changes: a mode is a size of the back buffer.
class Direct3D8
{
public:
    virtual ~Direct3D8() = default;

    virtual D3DResult GetAdapterDisplayMode( D3DDISPLAYMODE& xMode ) const = 0; // the desktop's
    virtual int GetAdapterModeCount() const = 0;
    virtual D3DResult EnumAdapterModes( int iMode, D3DDISPLAYMODE& xMode ) const = 0; // by rising width, then height

    // Null when the window offers no OpenGL 3.3.
    virtual std::unique_ptr<Direct3DDevice8> CreateDevice( D3DCREATE eBehaviour, const D3DPRESENT_PARAMETERS& xParameters ) = 0;

    // The answers are known once a device has been created.
    virtual bool CheckDeviceMultiSampleType( D3DFMT eFormat, bool bWindowed, int iSamples ) const = 0;
    virtual bool CheckDeviceFormat( D3DFMT eAdapterFormat, uint32_t uUsage, D3DFMT eTextureFormat ) const = 0;
};

// Null when the video system is not running.
std::unique_ptr<Direct3D8> Direct3DCreate8( int iSdkVersion );
