#pragma once

// The graphics device on OpenGL. All drawing goes into a back buffer of our own, which Present copies to the window: so neither
// the monitor's mode nor the window ever has to change for a new size, sampling or gamma.
//
// A setter stores its value, and when that differs notes which of OpenGL's groups of state is now out of date; a draw brings
// those up to date first.

#include "Rendering/Direct3D8.h"
#include "Rendering/OpenGL/Mireo_GL_Buffer.h"
#include "Rendering/OpenGL/Mireo_GL_Presenter.h"
#include "Rendering/OpenGL/Mireo_GL_ProgramKey.h"
#include "Rendering/OpenGL/Mireo_GL_ShaderStore.h"

#include <unordered_map>

class Mireo_GL_Device final : public Direct3DDevice8
{
public:
    // Life, frame, cursor, resources and targets (Mireo_GL_Device.cpp). It is of use after its first successful Reset.
    Mireo_GL_Device( std::unique_ptr<Mireo_GL_Context> pxContext, const D3DPRESENT_PARAMETERS& xParameters );
    D3DCAPS GetDeviceCaps() const override;
    D3DResult TestCooperativeLevel() override;
    D3DResult Reset( const D3DPRESENT_PARAMETERS& xParameters ) override;
    void ResourceManagerDiscardBytes( uint32_t ) override {} // the driver moves textures in and out by itself

    D3DResult BeginScene() override;
    D3DResult EndScene() override;
    D3DResult Present() override;
    void SetGammaRamp( bool bCalibrate, const D3DGAMMARAMP& xRamp ) override;

    D3DResult SetCursorProperties( int iHotSpotX, int iHotSpotY, const D3DSurfacePtr& pxPicture ) override;
    void ShowCursor( bool bShow ) override;

    D3DTexturePtr CreateTexture( int iWidth, int iHeight, uint32_t uUsage, D3DFMT eFormat, D3DPOOL ePool ) override;
    D3DTexturePtr CreateTextureFromImage( Mireo_Image xImage, bool bMayStayPacked );
    D3DSurfacePtr CreateImageSurface( int iWidth, int iHeight, D3DFMT eFormat ) override;
    D3DBufferPtr CreateVertexBuffer( uint32_t uBytes, uint32_t uUsage, D3DPOOL ePool ) override;
    D3DBufferPtr CreateIndexBuffer( uint32_t uBytes, uint32_t uUsage, D3DPOOL ePool ) override;

    D3DResult SetRenderTarget( const D3DSurfacePtr& pxColour, const D3DSurfacePtr& pxDepth ) override;
    D3DSurfacePtr GetRenderTarget() const override { return m_pxTarget; }
    D3DSurfacePtr GetDepthStencilSurface() const override { return m_bDepthInUse ? m_pxDepthBuffer : nullptr; }
    D3DResult CopyRects( const D3DSurfacePtr& pxFrom, const D3DSurfacePtr& pxTo ) override;

    D3DStatistics GetStatistics() const override { return m_xStatistics; }
    void Finish() override;
    std::vector<D3DCOLOR> ReadPixels( const D3DSurfacePtr& pxSurface ) override;
    std::vector<D3DCOLOR> ReadPresentedPixels() override;
    void SetDropDraws( bool bDrop ) override;
    void SimulateLoss( int iPolls ) override { m_oiPollsWhileLost = iPolls; }
    void SetModeFilter( std::function<bool( const D3DPRESENT_PARAMETERS& )> fnAccept ) override;

    // States (Mireo_GL_Device_States.cpp)
    void SetViewport( const D3DVIEWPORT& xViewport ) override;
    D3DVIEWPORT GetViewport() const override { return m_xStates.m_xViewport; }
    void SetRenderState( D3DRS eState, uint32_t uValue ) override;
    uint32_t GetRenderState( D3DRS eState ) const override { return m_xStates.m_auRender[eState]; }
    void SetTextureStageState( int iStage, D3DTSS eState, uint32_t uValue ) override;
    uint32_t GetTextureStageState( int iStage, D3DTSS eState ) const override;
    void SetTexture( int iStage, const D3DTexturePtr& pxTexture ) override;
    D3DTexturePtr GetTexture( int iStage ) const override;
    void SetTransform( D3DTS eTransform, const D3DMATRIX& xMatrix ) override;
    const D3DMATRIX& GetTransform( D3DTS eTransform ) const override { return m_xStates.m_axTransforms[eTransform]; }
    void SetMaterial( const D3DMATERIAL& xMaterial ) override;
    void SetLight( int iLight, const D3DLIGHT& xLight ) override;
    void LightEnable( int iLight, bool bEnable ) override;

    uint32_t CreateVertexShader( std::span<const D3DVSDT> aeDeclaration, const std::string& xFunction, uint32_t uUsage ) override;
    uint32_t CreatePixelShader( const std::string& xFunction ) override;
    void DeleteVertexShader( uint32_t uHandle ) override;
    void DeletePixelShader( uint32_t uHandle ) override;
    void SetVertexShader( uint32_t uHandleOrFormat ) override;
    void SetPixelShader( uint32_t uHandle ) override;
    void SetVertexShaderConstant( int iFirst, const float* pfValues, int iConstants ) override;
    void SetPixelShaderConstant( int iFirst, const float* pfValues, int iConstants ) override;
    void SetStreamSource( const D3DBufferPtr& pxVertices, int iStride ) override;
    void SetIndices( const D3DBufferPtr& pxIndices, int iBaseVertex ) override;

    // Drawing (Mireo_GL_Device_Draw.cpp)
    void Clear( uint32_t uFlags, D3DCOLOR uColour, float fDepth, uint32_t uStencil ) override;
    D3DResult DrawPrimitive( D3DPT eType, int iFirstVertex, int iPrimitives ) override;
    D3DResult DrawIndexedPrimitive( D3DPT eType, int iMinIndex, int iVertices, int iFirstIndex, int iPrimitives ) override;
    D3DResult DrawPrimitiveUP( D3DPT eType, int iPrimitives, const void* pVertices, int iStride ) override;
    D3DResult DrawIndexedPrimitiveUP( D3DPT eType, int iMinIndex, int iVertices, int iPrimitives, const uint16_t* pusIndices,
                                      const void* pVertices, int iStride ) override;
    void BeginWarmUp() override;
    void EndWarmUp() override;

private:
    // OpenGL's groups of state, a bit for each.
    enum : uint32_t
    {
        STALE_TARGET = 1 << 0,
        STALE_VIEWPORT = 1 << 1,
        STALE_DEPTH = 1 << 2,
        STALE_STENCIL = 1 << 3,
        STALE_RASTER = 1 << 4,
        STALE_BLEND = 1 << 5,
        STALE_LAYOUT = 1 << 6,
        STALE_PROGRAM = 1 << 7,
        STALE_UNIFORMS = 1 << 8,
        STALE_TEXTURE = 1 << 9,                              // shifted by the stage
        STALE_SAMPLER = STALE_TEXTURE << D3D_TEXTURE_STAGES, // likewise
        STALE_ALL = ( STALE_SAMPLER << D3D_TEXTURE_STAGES ) - 1,
    };

    // One draw, checked, with its vertices and indices in buffers.
    struct Batch
    {
        D3DPT m_eType;
        int m_iPrimitives;
        const Mireo_GL_Object& m_xVertices;
        int m_iStride;
        int m_iFirstVertex;
        const Mireo_GL_Object* m_pxIndices = nullptr;
        int m_iFirstIndex = 0;
    };

    struct Sampler : Mireo_GL_Object
    {
        Sampler() : Mireo_GL_Object( Kind::Sampler ) {}
    };

    bool IsPossibleSize( int iWidth, int iHeight ) const;
    bool HasBackBufferFor( const D3DPRESENT_PARAMETERS& xParameters ) const;
    bool MakeBackBuffer( const D3DPRESENT_PARAMETERS& xParameters );
    void AdaptWindow( const D3DPRESENT_PARAMETERS& xParameters );
    void RestoreDefaults();
    void SwapWindow();
    void WaitForPictureBefore();
    void ShowBackBuffer( const Mireo_GL_Texture* pxTarget, int iWidth, int iHeight );
    Mireo_GL_PoolTicket GetTicket( D3DPOOL ePool ) const { return ePool == D3DPOOL::Default ? m_pxPoolTicket : nullptr; }

    void Touch( Mireo_GL_Uniform eUniform );
    void NoteRenderState( D3DRS eState );

    int64_t CountStreamVertices() const;
    D3DResult Draw( const Batch& xBatch );
    void ApplyStates();
    void ApplyTarget();
    void ApplyLayout();
    void ApplyProgram();

    std::unique_ptr<Mireo_GL_Context> m_pxContext; // first, so that it goes last
    SDL_Window* m_pxWindow;
    bool m_bWindowed;
    void* m_pLastPicture = nullptr; // OpenGL's mark behind its draws
    uint64_t m_uLastSwap = 0;       // milliseconds; of an inactive window
    uint64_t m_uSwapRest = 0;       // that must pass before the next
    Mireo_GL_PoolTicket m_pxPoolTicket = std::make_shared<int>();
    Mireo_GL_Presenter m_xPresenter;
    std::shared_ptr<Mireo_GL_Texture> m_pxBackBuffer;
    std::shared_ptr<Mireo_GL_DepthSurface> m_pxDepthBuffer;

    // What the caller has set
    Mireo_GL_States m_xStates;
    std::shared_ptr<Mireo_GL_Texture> m_pxTarget;
    bool m_bDepthInUse = false;
    std::shared_ptr<Mireo_GL_VertexBuffer> m_pxVertices;
    int m_iStride = 0;
    std::shared_ptr<Mireo_GL_IndexBuffer> m_pxIndices;
    int m_iBaseVertex = 0;
    bool m_bInScene = false;
    bool m_bWarmingUp = false;
    bool m_bDropDraws = false;

    // What OpenGL has been given
    uint32_t m_uStale = STALE_ALL;
    Mireo_GL_UniformVersions m_auUniformVersions;
    uint64_t m_uLastUniformVersion = 0;
    Mireo_GL_ShaderStore m_xVertexShaders;
    Mireo_GL_ShaderStore m_xPixelShaders;
    std::unordered_map<Mireo_GL_ProgramKey, Mireo_GL_Program, Mireo_GL_ProgramKey::Hash> m_xPrograms;
    Mireo_GL_Program* m_pxProgram = nullptr; // null while the states select nothing that can draw
    std::array<Sampler, D3D_TEXTURE_STAGES> m_axSamplers;
    Mireo_GL_VertexInput m_xVertexInput;
    Mireo_GL_StreamBuffer m_xVertexStream;
    Mireo_GL_StreamBuffer m_xIndexStream;

    D3DStatistics m_xStatistics = {};
    uint32_t m_uTrianglesWaiting = 0;      // for the driver to begin with them
    std::optional<int> m_oiPollsWhileLost; // set while the device is lost
    std::function<bool( const D3DPRESENT_PARAMETERS& )> m_fnAcceptMode;
};
