/*
 * Copies a finished picture into a window or a target, scaled to fit, and corrects its colours by
 * a gamma ramp. SetRamp turns the ramp into a texture of 256 by 1 and notes whether it changes
 * anything. Show then picks the way: a blit for a neutral ramp, otherwise DrawThroughRamp, which
 * looks each colour channel up in that texture. Both ways turn the picture over, because its row 0
 * is the top one and OpenGL's is the bottom one.
 */
#include "Rendering/OpenGL/Mireo_GL_Presenter.h"

#define GL_GLEXT_PROTOTYPES
#include <GL/glcorearb.h>

namespace
{
constexpr int PRESENTER_LEVELS = 256;
constexpr int PRESENTER_PICTURE_UNIT = Mireo_GL_Texture::SPARE_UNIT;
// Has to follow the picture's unit directly, as Mireo_GL_Program gives stage1 the unit after
// stage0's.
constexpr int PRESENTER_RAMP_UNIT = PRESENTER_PICTURE_UNIT + 1;

// One triangle that covers the viewport.
constexpr const char* PRESENTER_VERTEX_TEXT = R"(#version 330 core
out vec2 uv;
void main()
{
    vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
    gl_Position = vec4(corner * 2.0 - 1.0, 0.0, 1.0);
    uv = vec2(corner.x, 1.0 - corner.y);
}
)";

// Adding 0.5 before the cut to an integer rounds to the nearest level, so 128 / 255 finds texel
// 128 even if the division was inexact. texelFetch reads that texel without filtering, which would
// mix neighbouring levels.
constexpr const char* PRESENTER_FRAGMENT_TEXT = R"(#version 330 core
in vec2 uv;
out vec4 result;
uniform sampler2D stage0, stage1; // the picture, the ramp
void main()
{
    ivec3 level = ivec3(texture(stage0, uv).rgb * 255.0 + 0.5);
    result = vec4(texelFetch(stage1, ivec2(level.r, 0), 0).r, texelFetch(stage1, ivec2(level.g, 0), 0).g,
                  texelFetch(stage1, ivec2(level.b, 0), 0).b, 1.0);
}
)";

uint32_t Presenter_ToLevel( uint16_t usEntry )
{
    // Scales 0..65535 to 0..255 and rounds to nearest: 128 gives 65407 / 65535 = 0, 129 gives
    // 65662 / 65535 = 1, and 65535 gives 255.
    return ( usEntry * 255u + 0x7FFF ) / 0xFFFF;
}
}

Mireo_GL_Presenter::Mireo_GL_Presenter() : m_xRamp( PRESENTER_LEVELS, 1, D3DFMT::A8R8G8B8, nullptr )
{
    // Without clamping, linear filtering at an edge would mix in pixels from the opposite edge.
    glSamplerParameteri( m_xSampler.GetName(), GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE );
    glSamplerParameteri( m_xSampler.GetName(), GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE );
    glBindSampler( PRESENTER_PICTURE_UNIT, m_xSampler.GetName() );
}

void Mireo_GL_Presenter::SetRamp( const D3DGAMMARAMP& xRamp )
{
    D3DLOCKED_RECT xLocked = {};
    m_xRamp.LockRect( 0, xLocked );
    D3DCOLOR* const puColours = static_cast<D3DCOLOR*>( xLocked.pBits );

    m_bRampIsNeutral = true;
    for ( uint32_t uLevel = 0; uLevel < PRESENTER_LEVELS; ++uLevel )
    {
        puColours[uLevel] = Presenter_ToLevel( xRamp.red[uLevel] ) << 16 | Presenter_ToLevel( xRamp.green[uLevel] ) << 8 |
                            Presenter_ToLevel( xRamp.blue[uLevel] );
        // A neutral entry has its own level in all three channels, such as 0x808080 at level 128.
        // The test runs on rounded values, so a ramp that is off by less than a level still counts
        // as neutral.
        m_bRampIsNeutral &= puColours[uLevel] == uLevel * 0x010101;
    }
    m_xRamp.UnlockRect( 0 );
}

void Mireo_GL_Presenter::Show( const Mireo_GL_Texture& xPicture, const Mireo_GL_Texture* pxTarget, int iWidth, int iHeight )
{
    xPicture.BindForReading();
    if ( pxTarget )
        pxTarget->BindForDrawing();
    else
        glBindFramebuffer( GL_DRAW_FRAMEBUFFER, 0 );

    const Mireo_Windows::Rectangle xPlace =
        Mireo_Windows::FitPicture( xPicture.GetWidth(), xPicture.GetHeight(), iWidth, iHeight );
    if ( xPlace.m_iWidth < iWidth || xPlace.m_iHeight < iHeight )
    {
        // The picture leaves part of the area free, so all of it is made black first.
        glClearColor( 0.0f, 0.0f, 0.0f, 1.0f );
        glClear( GL_COLOR_BUFFER_BIT );
    }

    const bool bSameSize = xPlace.m_iWidth == xPicture.GetWidth() && xPlace.m_iHeight == xPicture.GetHeight();
    const GLenum eFilter = bSameSize ? GL_NEAREST : GL_LINEAR;
    if ( m_bRampIsNeutral )
    {
        // The target's upper and lower edges are swapped, which turns the picture over: with a
        // place at 0 and 600 high, source row 0 lands at the upper edge, 600.
        glBlitFramebuffer( 0, 0, xPicture.GetWidth(), xPicture.GetHeight(), xPlace.m_iLeft, xPlace.m_iTop + xPlace.m_iHeight,
                           xPlace.m_iLeft + xPlace.m_iWidth, xPlace.m_iTop, GL_COLOR_BUFFER_BIT, eFilter );
        return;
    }
    glSamplerParameteri( m_xSampler.GetName(), GL_TEXTURE_MIN_FILTER, eFilter );
    glSamplerParameteri( m_xSampler.GetName(), GL_TEXTURE_MAG_FILTER, eFilter );
    DrawThroughRamp( xPicture, xPlace );
}

void Mireo_GL_Presenter::DrawThroughRamp( const Mireo_GL_Texture& xPicture, const Mireo_Windows::Rectangle& xPlace )
{
    if ( !m_oxProgram )
        m_oxProgram.emplace( PRESENTER_VERTEX_TEXT, PRESENTER_FRAGMENT_TEXT, PRESENTER_PICTURE_UNIT );
    // A program that failed stays in m_oxProgram, so it is not compiled again for each picture.
    if ( !m_oxProgram->IsLinked() )
        return;

    // The device may have left these on, and each could drop or alter pixels of the triangle.
    // Wireframe mode would do so too.
    for ( const GLenum eSwitch : { GL_BLEND, GL_CULL_FACE, GL_DEPTH_TEST, GL_STENCIL_TEST } )
        glDisable( eSwitch );
    glPolygonMode( GL_FRONT_AND_BACK, GL_FILL );
    glViewport( xPlace.m_iLeft, xPlace.m_iTop, xPlace.m_iWidth, xPlace.m_iHeight );
    xPicture.BindToUnit( PRESENTER_PICTURE_UNIT );
    m_xRamp.BindToUnit( PRESENTER_RAMP_UNIT );
    m_oxProgram->Use();
    // The core profile refuses to draw without a vertex array, even though the shader makes its
    // corners from gl_VertexID alone.
    glBindVertexArray( m_xNoVertices.GetName() );
    glDrawArrays( GL_TRIANGLES, 0, 3 );
}
