/*
 * Draws small cells on the screen under different render states and compares one pixel of each
 * with a colour worked out on the CPU. The first test gives blend, combine and cull modes a row or
 * two each, with the mode's number as the column, and works out its expectations with the channel
 * arithmetic below. The second draws green and then red in the same cell, so that the colour left
 * tells whether the depth and alpha rules let red through. States persist from draw to draw, so
 * the order in which they are set matters.
 */
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_Direct3D_Shaders.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_RenderStates.h"
#include "Rendering/Mireo_Vertices.h"
#include "Support/Test_Drawing.h"
#include "Support/Test_Render.h"

namespace
{
using States = Mireo_RenderStates;

// Channels from 0 to 1, in which the expected colours are worked out.
struct Channels
{
    // Not explicit, so that a plain number can stand in the formulas for four equal channels: 1 -
    // d inverts each channel, alpha included.
    Channels( float fAll ) : m_af{ fAll, fAll, fAll, fAll } {}
    static Channels From( uint32_t uColour )
    {
        Channels x = 0;
        // Byte i becomes channel i, lowest first: 0xFF3070A0 gives blue 0xA0, green 0x70, red 0x30
        // and alpha 0xFF.
        for ( int i = 0; i < 4; ++i )
            x.m_af[i] = static_cast<float>( uColour >> 8 * i & 0xFF ) / 255;
        return x;
    }

    float Alpha() const { return m_af[3]; }
    uint32_t ToOpaque() const
    {
        // Alpha is left out and set to full, and sums outside 0 to 1 are clamped so that no
        // channel spills into the next byte.
        uint32_t uColour = 0xFF000000;
        for ( int i = 0; i < 3; ++i )
            uColour |= std::lround( std::clamp( m_af[i], 0.0f, 1.0f ) * 255 ) << 8 * i;
        return uColour;
    }

    friend Channels operator*( Channels xA, const Channels& xB ) { return xA.Join( xB, std::multiplies() ); }
    friend Channels operator+( Channels xA, const Channels& xB ) { return xA.Join( xB, std::plus() ); }
    friend Channels operator-( Channels xA, const Channels& xB ) { return xA.Join( xB, std::minus() ); }
    // Changes this object, which is why the operators take their left side by value.
    Channels& Join( const Channels& xOther, auto fnJoin )
    {
        std::ranges::transform( m_af, xOther.m_af, m_af, fnJoin );
        return *this;
    }

    float m_af[4]; // blue, green, red, alpha
};

constexpr uint32_t BACKGROUND = 0xFF3070A0, DIFFUSE = 0xC0B06040, TEXTURE0 = 0xA070B0C8, TEXTURE1 = 0x70A05080;
// At 800 by 200 this leaves 20 columns and 5 rows, enough for the 19 combine cells and the five
// rows of the first test.
constexpr float CELL = 40;

class RenderStates : public Test_Render
{
protected:
    RenderStates() : Test_Render( 800, 200 ) {}

    // Two triangles, clockwise on the screen unless mirrored.
    static void DrawCell( int iColumn, int iRow, uint32_t uColour, float fDepth = 0, bool bMirrored = false )
    {
        float fLeft = CELL * static_cast<float>( iColumn ) + 2, fRight = fLeft + CELL - 4;
        const float fTop = CELL * static_cast<float>( iRow ) + 2, fBottom = fTop + CELL - 4;
        // Swapping the sides covers the same pixels but reverses the winding, so only the cull
        // mode can make a difference.
        if ( bMirrored )
            std::swap( fLeft, fRight );
        const Mireo_ScreenVertex axCorners[] = { { fLeft, fTop, fDepth, 1, uColour, 0, 0 },
                                                 { fRight, fTop, fDepth, 1, uColour, 1, 0 },
                                                 { fRight, fBottom, fDepth, 1, uColour, 1, 1 },
                                                 { fLeft, fBottom, fDepth, 1, uColour, 0, 1 } };
        Mireo_Direct3D_Shaders::SetFixedFunctionFormat( Mireo_ScreenVertex::FORMAT );
        Device().DrawPrimitiveUP( D3DPT::TriangleFan, 2, axCorners, sizeof( Mireo_ScreenVertex ) );
    }

    static uint32_t GetCell( const Test_Picture& xPicture, int iColumn, int iRow )
    {
        // The point (10, 20) of a cell lies off its edges and off both possible diagonals. A
        // wireframe cell therefore leaves it untouched.
        return xPicture.At( static_cast<int>( CELL ) * iColumn + 10, static_cast<int>( CELL ) * iRow + 20 );
    }

    Test_DrawingSystems m_xSystems;
};

TEST_F( RenderStates, EveryBlendCombineAndCullModeGivesItsColour )
{
    const Channels b = Channels::From( BACKGROUND ), d = Channels::From( DIFFUSE ), t0 = Channels::From( TEXTURE0 ),
                   t1 = Channels::From( TEXTURE1 );
    const float da = d.Alpha(), a0 = t0.Alpha(), a1 = t1.Alpha();
    // Texture 0 spread from 0..1 to -1..1 and squared. The sum of its three colours is about 0.48,
    // so the third combine mode should add about 0.02 to the diffuse colour.
    const Channels xSigned = ( t0 - 0.5f ) * ( t0 - 0.5f ) * 4;
    const float fDot = xSigned.m_af[0] + xSigned.m_af[1] + xSigned.m_af[2];

    // In the order of the enum. For the second, red is 176 * 192/255 + 48 * 63/255, which rounds
    // to 144.
    const Channels axBlended[MireoBlend_Count] = {
        d, d * da + b * ( 1 - da ), b * ( 1 - d ), d * b, d * b * 2, b + d * da, d * ( 1 - b ), b, d, b + d * b
    };
    // clang-format off
    const std::pair<Channels, float> axCombined[MireoCombine_Count + 1] =
    {
        { t0 * d,                       a0 * da      },
        { t0 * d * 2,                   a0 * da      },
        { d + ( 0.5f - fDot ),          a1 * da      },
        { t0 * d * t1,                  a0 * da      },
        { t0 * d * t1,                  a0 * da * da },
        { t0 * d * 2 + t1 * a0,         a1           },
        { t0 * d * t1,                  a0 * da      },
        { t1 * d,                       a0           },
        { t0,                           a0           },
        { t0 * d * t1,                  a0           },
        { t0 * t1 * 2,                  a0           },
        { Channels::From( 0x50FF80 ),   da           },
        { t1 * a0 + ( 1 - a0 ),         a0           },
        { d,                            a0           },
        { 1,                            da           },
        { t0 * t1 * 2 * d * 2,          a0           },
        { t0 + t1 * ( 1 - a0 ),         a0           },
        { ( t0 + t1 * ( 1 - a0 ) ) * d * 2, a0       },
        { t0 * d,                       a0 * da      }, // a mode that doesn't exist
    };
    // clang-format on
    const std::pair<bool, bool> abClockwiseAndOtherShown[] = { { true, true }, { false, true }, { true, false }, { true, true } };

    enum
    {
        BLEND_ROW,
        COMBINE_ROW,
        COMBINE_ALPHA_ROW,
        CLOCKWISE_ROW,
        MIRRORED_ROW
    };
    // With a single texel the whole cell has one colour, whatever the texture coordinates are.
    const int iTexture0 = Test_AddTexture( 1, { TEXTURE0 } ), iTexture1 = Test_AddTexture( 1, { TEXTURE1 } );
    const Test_Picture xPicture = DrawFrame( [&] {
        Device().Clear( D3DCLEAR_TARGET, BACKGROUND, 1, 0 );
        // Blend and cull cells come before the textures are set, as their expected colours use the
        // diffuse colour alone.
        for ( int iMode = 0; iMode < MireoBlend_Count; ++iMode )
        {
            States::SetBlendMode( Mireo_BlendMode{ iMode } );
            DrawCell( iMode, BLEND_ROW, DIFFUSE );
        }
        // The loop above leaves its last blend mode set, which would mix the background into the
        // cells that follow.
        States::SetBlendMode( MireoBlend_Opaque );
        for ( int iMode = 0; iMode < 4; ++iMode )
        {
            States::SetCullMode( Mireo_CullMode{ iMode } );
            DrawCell( iMode, CLOCKWISE_ROW, DIFFUSE );
            DrawCell( iMode, MIRRORED_ROW, DIFFUSE, 0, true );
        }
        States::SetTexture( 0, iTexture0 );
        States::SetTexture( 1, iTexture1 );
        // The last cull mode set shows both windings, so none of these cells is culled. The extra
        // round tries a number past the last mode, which should look like the first.
        for ( int iMode = 0; iMode <= MireoCombine_Count; ++iMode )
        {
            States::SetTextureCombineMode( Mireo_TextureCombineMode{ iMode } );
            // Needed in each round, since the one before ended with alpha blending. The opaque row
            // shows the combined colour, and the other makes the combined alpha visible.
            States::SetBlendMode( MireoBlend_Opaque );
            DrawCell( iMode, COMBINE_ROW, DIFFUSE );
            States::SetBlendMode( MireoBlend_Alpha );
            DrawCell( iMode, COMBINE_ALPHA_ROW, DIFFUSE );
        }
    } );
    Test_KeepPicture( xPicture, "modes" );

    for ( int iMode = 0; iMode < MireoBlend_Count; ++iMode )
        EXPECT_THAT( GetCell( xPicture, iMode, BLEND_ROW ), Test_IsColour( axBlended[iMode].ToOpaque() ) ) << "blend " << iMode;
    for ( int iMode = 0; const auto& [xColour, fAlpha] : axCombined )
    {
        // The colour is rounded to bytes before it is blended. For the first mode red is 77 with
        // an alpha of 0.472, and over the background's 48 that gives 62.
        const Channels xSeen = Channels::From( xColour.ToOpaque() ) * fAlpha + b * ( 1 - fAlpha );
        EXPECT_THAT( GetCell( xPicture, iMode, COMBINE_ROW ), Test_IsColour( xColour.ToOpaque() ) ) << "combine " << iMode;
        EXPECT_THAT( GetCell( xPicture, iMode, COMBINE_ALPHA_ROW ), Test_IsColour( xSeen.ToOpaque() ) ) << "alpha " << iMode;
        ++iMode;
    }
    for ( int iMode = 0; const auto& [bClockwise, bOther] : abClockwiseAndOtherShown )
    {
        EXPECT_EQ( GetCell( xPicture, iMode, CLOCKWISE_ROW ) != BACKGROUND, bClockwise ) << "cull " << iMode;
        EXPECT_EQ( GetCell( xPicture, iMode, MIRRORED_ROW ) != BACKGROUND, bOther ) << "cull " << iMode;
        ++iMode;
    }
}

TEST_F( RenderStates, DepthAndAlphaDecideWhetherAPixelIsDrawn )
{
    // Each case draws green at depth 0.5 under its first states, and then red under its second.
    constexpr auto Defaults = [] {};
    // Depths equal to what is there pass and greater ones fail. A target kept by blending still
    // gets its depth written, so red at 0.6 fails there and the cell stays black. The alpha test
    // lets 0x0B through but not 0x0A.
    const struct
    {
        void ( *m_pfnFirst )();
        void ( *m_pfnSecond )();
        float m_fDepth;
        uint32_t m_uRed;
        uint32_t m_uExpected;
    } axCases[] = {
        { Defaults, Defaults, 0.5f, RED, RED },
        { Defaults, Defaults, 0.6f, RED, GREEN },
        { Defaults, [] { States::SetDepthTest( false ); }, 0.6f, RED, RED },
        { Defaults, [] { States::SetDepthCompare( MireoDepth_Always ); }, 0.6f, RED, RED },
        { Defaults, [] { States::SetDepthCompare( MireoDepth_Equal ); }, 0.4f, RED, GREEN },
        { [] { States::SetDepthWrite( false ); }, Defaults, 0.6f, RED, RED },
        { [] { States::SetBlendMode( MireoBlend_KeepTarget ); }, Defaults, 0.6f, RED, 0xFF000000 },
        { Defaults, Defaults, 0.4f, 0x0AFF0000, GREEN },
        { Defaults, Defaults, 0.4f, 0x0BFF0000, RED },
        { Defaults, [] { States::SetAlphaTest( false ); }, 0.4f, 0x00FF0000, RED },
        { Defaults, [] { States::SetWireframe( true ); }, 0.4f, RED, GREEN },
    };
    const Test_Picture xPicture = DrawFrame( [&] {
        for ( int iCase = 0; const auto& xCase : axCases )
        {
            xCase.m_pfnFirst();
            DrawCell( iCase, 0, GREEN, 0.5f );
            // Green's states must not reach red, nor red's the next case.
            States::Reset();
            xCase.m_pfnSecond();
            DrawCell( iCase++, 0, xCase.m_uRed, xCase.m_fDepth );
            States::Reset();
        }
    } );
    for ( int iCase = 0; iCase < std::ssize( axCases ); ++iCase )
        EXPECT_THAT( GetCell( xPicture, iCase, 0 ), Test_IsColour( axCases[iCase].m_uExpected ) ) << "case " << iCase;
}
}
