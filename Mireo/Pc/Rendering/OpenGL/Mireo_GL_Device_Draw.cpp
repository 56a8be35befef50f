#include "Rendering/OpenGL/Mireo_GL_Device.h"

#include "Core/Mireo_Assert.h"

#define GL_GLEXT_PROTOTYPES
#include <GL/glcorearb.h>

#include <algorithm>

namespace
{
using RenderStates = Mireo_GL_Table<D3DRS, uint32_t>;

// By D3DCMP_, D3DBLEND_, D3DSTENCILOP_, D3DTADDRESS_ and D3DPT.
constexpr GLenum s_aeDrawComparisons[] = { GL_ALWAYS, GL_EQUAL, GL_LEQUAL, GL_GREATER };
constexpr GLenum s_aeDrawFactors[] = {
    GL_ZERO,      GL_ONE,       GL_SRC_COLOR,          GL_ONE_MINUS_SRC_COLOR, GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA,
    GL_DST_ALPHA, GL_DST_COLOR, GL_ONE_MINUS_DST_COLOR
};
constexpr GLenum s_aeDrawStencilOperations[] = { GL_KEEP, GL_INVERT };
constexpr GLenum s_aeDrawAddressModes[] = { GL_REPEAT, GL_CLAMP_TO_EDGE };
constexpr GLenum s_aeDrawPrimitives[] = { GL_LINES, GL_TRIANGLES, GL_TRIANGLE_STRIP, GL_TRIANGLE_FAN };
static_assert( std::size( s_aeDrawComparisons ) == D3DCMP_GREATER + 1 &&
               std::size( s_aeDrawFactors ) == D3DBLEND_INVDESTCOLOR + 1 );

constexpr int DRAW_MAX_STRIDE = 256;

// A step is 1 mm deep at 50 m, but 5 cm at 280 m: with more of them a mark behind a parapet shines through it in the scope.
constexpr float DRAW_DEPTH_STEPS_PER_BIAS = 0.3f;

// How many vertices or indices so many primitives take.
int64_t Draw_CountCorners( D3DPT eType, int64_t iPrimitives )
{
    switch ( eType )
    {
    case D3DPT::LineList: return iPrimitives * 2;
    case D3DPT::TriangleList: return iPrimitives * 3;
    default: return iPrimitives + 2;
    }
}

bool Draw_IsStride( int iStride )
{
    return iStride > 0 && iStride <= DRAW_MAX_STRIDE;
}

D3DResult Draw_Refuse()
{
    MIREO_FAIL( "A draw was refused: it lacks a format, or reaches outside its vertices or indices" );
    return D3DResult::InvalidCall;
}

void Draw_Switch( GLenum eWhat, bool bOn )
{
    ( bOn ? glEnable : glDisable )( eWhat );
}

void Draw_ApplyViewport( const D3DVIEWPORT& xViewport )
{
    glViewport( xViewport.X, xViewport.Y, xViewport.Width, xViewport.Height );
    glDepthRange( xViewport.MinZ, xViewport.MaxZ );
}

void Draw_ApplyDepth( const RenderStates& auStates, bool bHasBuffer )
{
    Draw_Switch( GL_DEPTH_TEST, bHasBuffer && auStates[D3DRS::ZENABLE] );
    glDepthFunc( s_aeDrawComparisons[auStates[D3DRS::ZFUNC]] );
    glDepthMask( auStates[D3DRS::ZWRITEENABLE] != 0 );
}

void Draw_ApplyStencil( const RenderStates& auStates, bool bHasBuffer )
{
    Draw_Switch( GL_STENCIL_TEST, bHasBuffer && auStates[D3DRS::STENCILENABLE] );
    glStencilFunc( s_aeDrawComparisons[auStates[D3DRS::STENCILFUNC]], 0, ~0u );
    glStencilOp( s_aeDrawStencilOperations[auStates[D3DRS::STENCILFAIL]],
                 s_aeDrawStencilOperations[auStates[D3DRS::STENCILZFAIL]],
                 s_aeDrawStencilOperations[auStates[D3DRS::STENCILPASS]] );
}

void Draw_ApplyRaster( const RenderStates& auStates, bool bScreenSpace )
{
    Draw_Switch( GL_CULL_FACE, auStates[D3DRS::CULLMODE] != D3DCULL_NONE );
    glCullFace( auStates[D3DRS::CULLMODE] == D3DCULL_CCW ? GL_FRONT : GL_BACK );
    glPolygonMode( GL_FRONT_AND_BACK, auStates[D3DRS::FILLMODE] == D3DFILL_WIREFRAME ? GL_LINE : GL_FILL );

    const bool bBiased = auStates[D3DRS::ZBIAS] > 0;
    Draw_Switch( GL_POLYGON_OFFSET_FILL, bBiased );
    if ( bBiased )
        glPolygonOffset( -1.0f, -DRAW_DEPTH_STEPS_PER_BIAS * static_cast<float>( auStates[D3DRS::ZBIAS] ) );

    // The edges of 2D rectangles run through pixel centres: sampled many times, each would get a half-covered border.
    Draw_Switch( GL_MULTISAMPLE, !bScreenSpace );
}

void Draw_ApplyBlend( const RenderStates& auStates, bool bTargetHasAlpha )
{
    const auto Factor = [&]( D3DRS eState ) {
        return s_aeDrawFactors[auStates[eState] == D3DBLEND_DESTALPHA && !bTargetHasAlpha ? D3DBLEND_ONE : auStates[eState]];
    };
    Draw_Switch( GL_BLEND, auStates[D3DRS::ALPHABLENDENABLE] );
    glBlendFunc( Factor( D3DRS::SRCBLEND ), Factor( D3DRS::DESTBLEND ) );
}

GLenum Draw_GetMinifyingFilter( bool bSmooth, uint32_t uMipFilter )
{
    switch ( uMipFilter )
    {
    case D3DTEXF_NONE: return bSmooth ? GL_LINEAR : GL_NEAREST;
    case D3DTEXF_POINT: return bSmooth ? GL_LINEAR_MIPMAP_NEAREST : GL_NEAREST_MIPMAP_NEAREST;
    default: return bSmooth ? GL_LINEAR_MIPMAP_LINEAR : GL_NEAREST_MIPMAP_LINEAR;
    }
}

void Draw_ApplySampler( GLuint uSampler, const Mireo_GL_States::Stage& auStage, uint32_t uMaxAnisotropy )
{
    glSamplerParameteri( uSampler, GL_TEXTURE_WRAP_S, s_aeDrawAddressModes[auStage[D3DTSS::ADDRESSU]] );
    glSamplerParameteri( uSampler, GL_TEXTURE_WRAP_T, s_aeDrawAddressModes[auStage[D3DTSS::ADDRESSV]] );
    glSamplerParameteri( uSampler, GL_TEXTURE_MAG_FILTER, auStage[D3DTSS::MAGFILTER] >= D3DTEXF_LINEAR ? GL_LINEAR : GL_NEAREST );
    glSamplerParameteri( uSampler, GL_TEXTURE_MIN_FILTER,
                         Draw_GetMinifyingFilter( auStage[D3DTSS::MINFILTER] >= D3DTEXF_LINEAR, auStage[D3DTSS::MIPFILTER] ) );
    if ( uMaxAnisotropy > 1 )
    {
        const uint32_t uLevel = auStage[D3DTSS::MINFILTER] == D3DTEXF_ANISOTROPIC ? auStage[D3DTSS::MAXANISOTROPY] : 1;
        glSamplerParameterf( uSampler, GL_TEXTURE_MAX_ANISOTROPY,
                             static_cast<float>( std::clamp( uLevel, 1u, uMaxAnisotropy ) ) );
    }
}
}

void Mireo_GL_Device::Clear( uint32_t uFlags, D3DCOLOR uColour, float fDepth, uint32_t uStencil )
{
    if ( m_bDropDraws )
        return;

    GLbitfield uBuffers = 0;
    if ( uFlags & D3DCLEAR_TARGET )
    {
        const auto [fRed, fGreen, fBlue, fAlpha] = Mireo_GL_UnpackColour( uColour );
        glClearColor( fRed, fGreen, fBlue, fAlpha );
        uBuffers |= GL_COLOR_BUFFER_BIT;
    }
    if ( m_bDepthInUse && ( uFlags & D3DCLEAR_ZBUFFER ) )
    {
        glClearDepth( fDepth );
        glDepthMask( true ); // a clear doesn't heed ZWRITEENABLE
        m_uStale |= STALE_DEPTH;
        uBuffers |= GL_DEPTH_BUFFER_BIT;
    }
    if ( m_bDepthInUse && ( uFlags & D3DCLEAR_STENCIL ) )
    {
        glClearStencil( static_cast<GLint>( uStencil ) );
        uBuffers |= GL_STENCIL_BUFFER_BIT;
    }
    ApplyTarget();
    glClear( uBuffers );
}

int64_t Mireo_GL_Device::CountStreamVertices() const
{
    return m_pxVertices && m_pxVertices->IsReadyToDraw() && Draw_IsStride( m_iStride ) ? m_pxVertices->GetSize() / m_iStride : 0;
}

D3DResult Mireo_GL_Device::DrawPrimitive( D3DPT eType, int iFirstVertex, int iPrimitives )
{
    if ( iPrimitives == 0 )
        return D3DResult::Ok;
    if ( iPrimitives < 0 || iFirstVertex < 0 || iFirstVertex + Draw_CountCorners( eType, iPrimitives ) > CountStreamVertices() )
        return Draw_Refuse();
    return Draw( { eType, iPrimitives, m_pxVertices->GetObject(), m_iStride, iFirstVertex } );
}

// The range of vertices that the caller names may come from a file, so the indices themselves are checked instead.
D3DResult Mireo_GL_Device::DrawIndexedPrimitive( D3DPT eType, int, int, int iFirstIndex, int iPrimitives )
{
    if ( iPrimitives == 0 )
        return D3DResult::Ok;
    if ( iPrimitives < 0 || m_iBaseVertex < 0 || !m_pxIndices || !m_pxIndices->IsReadyToDraw() ||
         !m_pxIndices->AreAllBelow( iFirstIndex, Draw_CountCorners( eType, iPrimitives ),
                                    CountStreamVertices() - m_iBaseVertex ) )
        return Draw_Refuse();
    return Draw(
        { eType, iPrimitives, m_pxVertices->GetObject(), m_iStride, m_iBaseVertex, &m_pxIndices->GetObject(), iFirstIndex } );
}

D3DResult Mireo_GL_Device::DrawPrimitiveUP( D3DPT eType, int iPrimitives, const void* pVertices, int iStride )
{
    if ( iPrimitives == 0 )
        return D3DResult::Ok;
    if ( iPrimitives < 0 || !pVertices || !Draw_IsStride( iStride ) )
        return Draw_Refuse();

    const int iFirstVertex = m_xVertexStream.Append( pVertices, Draw_CountCorners( eType, iPrimitives ), iStride );
    return Draw( { eType, iPrimitives, m_xVertexStream.GetObject(), iStride, iFirstVertex } );
}

D3DResult Mireo_GL_Device::DrawIndexedPrimitiveUP( D3DPT eType, int iMinIndex, int iVertices, int iPrimitives,
                                                   const uint16_t* pusIndices, const void* pVertices, int iStride )
{
    if ( iPrimitives == 0 )
        return D3DResult::Ok;
    if ( iPrimitives < 0 || !pusIndices || !pVertices || !Draw_IsStride( iStride ) )
        return Draw_Refuse();
    const std::span ausIndices( pusIndices, Draw_CountCorners( eType, iPrimitives ) );
    const int iVerticesUsed = std::ranges::max( ausIndices ) + 1;
    if ( iVerticesUsed > int64_t{ iMinIndex } + iVertices )
        return Draw_Refuse();

    const int iFirstVertex = m_xVertexStream.Append( pVertices, iVerticesUsed, iStride );
    const int iFirstIndex = m_xIndexStream.Append( pusIndices, ausIndices.size(), sizeof( uint16_t ) );
    return Draw(
        { eType, iPrimitives, m_xVertexStream.GetObject(), iStride, iFirstVertex, &m_xIndexStream.GetObject(), iFirstIndex } );
}

D3DResult Mireo_GL_Device::Draw( const Batch& xBatch )
{
    if ( m_xStates.m_xViewport.Width <= 0 || m_xStates.m_xViewport.Height <= 0 )
        return D3DResult::Ok;
    if ( m_uStale )
        ApplyStates();
    if ( !m_pxProgram || xBatch.m_iStride < m_xVertexInput.GetLayout().m_iSize )
        return Draw_Refuse();

    ++m_xStatistics.m_uDrawCalls;
    if ( xBatch.m_eType != D3DPT::LineList )
        m_xStatistics.m_uTriangles += xBatch.m_iPrimitives;
    if ( m_bDropDraws )
        return D3DResult::Ok;

    const GLenum ePrimitive = s_aeDrawPrimitives[static_cast<size_t>( xBatch.m_eType )];
    const auto iCorners = static_cast<GLsizei>( Draw_CountCorners( xBatch.m_eType, xBatch.m_iPrimitives ) );
    m_xVertexInput.SetVertices( xBatch.m_xVertices, xBatch.m_iStride );
    if ( xBatch.m_pxIndices )
    {
        m_xVertexInput.SetIndices( *xBatch.m_pxIndices );
        glDrawElementsBaseVertex( ePrimitive, iCorners, GL_UNSIGNED_SHORT,
                                  reinterpret_cast<const void*>( xBatch.m_iFirstIndex * sizeof( uint16_t ) ),
                                  xBatch.m_iFirstVertex );
    }
    else
    {
        glDrawArrays( ePrimitive, xBatch.m_iFirstVertex, iCorners );
    }
    m_uTrianglesWaiting += static_cast<uint32_t>( xBatch.m_iPrimitives );
    if ( m_uTrianglesWaiting > m_pxContext->GetLimits().m_uTrianglesAtOnce )
    {
        glFlush();
        m_uTrianglesWaiting = 0;
    }
    return D3DResult::Ok;
}

void Mireo_GL_Device::ApplyStates()
{
    const RenderStates& auRender = m_xStates.m_auRender;
    ApplyTarget();
    if ( m_uStale & STALE_VIEWPORT )
        Draw_ApplyViewport( m_xStates.m_xViewport );
    if ( m_uStale & STALE_DEPTH )
        Draw_ApplyDepth( auRender, m_bDepthInUse );
    if ( m_uStale & STALE_STENCIL )
        Draw_ApplyStencil( auRender, m_bDepthInUse );
    if ( m_uStale & STALE_RASTER )
        Draw_ApplyRaster( auRender, m_pxTarget->GetSamples() > 0 && m_xStates.IsScreenSpace() );
    if ( m_uStale & STALE_BLEND )
        Draw_ApplyBlend( auRender, m_pxTarget->HasAlpha() );

    for ( int iStage = 0; iStage < D3D_TEXTURE_STAGES; ++iStage )
    {
        // A stage without a texture keeps the one before: its program doesn't read it.
        if ( Mireo_GL_Texture* const pxTexture = m_xStates.m_apxTextures[iStage].get();
             pxTexture && ( m_uStale & STALE_TEXTURE << iStage ) )
        {
            if ( !m_bDropDraws )
                pxTexture->Fill();
            pxTexture->BindToUnit( iStage );
        }
        if ( m_uStale & STALE_SAMPLER << iStage )
            Draw_ApplySampler( m_axSamplers[iStage].GetName(), m_xStates.m_axStages[iStage],
                               m_pxContext->GetLimits().m_iMaxAnisotropy );
    }

    if ( m_uStale & STALE_LAYOUT )
        ApplyLayout();
    if ( m_uStale & STALE_PROGRAM )
        ApplyProgram();
    if ( m_pxProgram && ( m_uStale & ( STALE_PROGRAM | STALE_UNIFORMS ) ) )
        m_pxProgram->UpdateUniforms( m_xStates, m_auUniformVersions );
    m_uStale = 0;
}

void Mireo_GL_Device::ApplyTarget()
{
    if ( m_uStale & STALE_TARGET )
        m_pxTarget->BindForDrawing();
    m_uStale &= ~STALE_TARGET;
}

void Mireo_GL_Device::ApplyLayout()
{
    const uint32_t uSelected = m_xStates.m_uVertexShader;
    if ( !Mireo_GL_ShaderStore::IsHandle( uSelected ) )
        m_xVertexInput.SetLayout( Mireo_GL_VertexLayout::FromFormat( uSelected ) );
    else if ( const Mireo_GL_Shader* const pxShader = m_xVertexShaders.Find( uSelected ) )
        m_xVertexInput.SetLayout( pxShader->m_xLayout );
    else
        m_xVertexInput.SetLayout( {} );
}

void Mireo_GL_Device::ApplyProgram()
{
    m_pxProgram = nullptr;
    const Mireo_GL_Shader* const pxVertexShader = m_xVertexShaders.Find( m_xStates.m_uVertexShader );
    const Mireo_GL_Shader* const pxPixelShader = m_xPixelShaders.Find( m_xStates.m_uPixelShader );
    if ( m_xVertexInput.GetLayout().m_iSize == 0 || ( m_xStates.m_uPixelShader != 0 && !pxPixelShader ) )
        return;

    const Mireo_GL_ProgramKey xKey = Mireo_GL_ProgramKey::FromStates( m_xStates, pxPixelShader );
    auto xFound = m_xPrograms.find( xKey );
    if ( xFound == m_xPrograms.end() )
    {
        const bool bAnisotropic = m_pxContext->GetLimits().m_iMaxAnisotropy > 1;
        xFound = m_xPrograms
                     .try_emplace( xKey, xKey.WriteVertexText( pxVertexShader ),
                                   xKey.WriteFragmentText( pxPixelShader, bAnisotropic ), 0 )
                     .first;
        ++m_xStatistics.m_uProgramsBuilt;
    }
    if ( xFound->second.IsLinked() )
    {
        m_pxProgram = &xFound->second;
        m_pxProgram->Use();
    }
}

// Drivers make their machine code at the first real draw with a set of states. So the draws are real, through an empty scissor.
void Mireo_GL_Device::BeginWarmUp()
{
    m_bWarmingUp = true;
    glEnable( GL_SCISSOR_TEST );
}

void Mireo_GL_Device::EndWarmUp()
{
    m_bWarmingUp = false;
    glDisable( GL_SCISSOR_TEST );
    Finish();
    if ( m_pxContext->GetLimits().m_bReleasesCompiler )
        glReleaseShaderCompiler();
}
