#include "Effects/Content_EffectTextures.h"

#include "Content_Output.h"
#include "Menus/Content_Palette.h"
#include "Toolkit/Content_Image.h"
#include "Toolkit/Content_Noise.h"

// Decals and second layers are multiplied with what they lie on, and doubled: this leaves it as it is.
static constexpr Content_Colour EFFECT_NEUTRAL = Content_Rgb( 0x808080 );
static constexpr Content_Colour EFFECT_BLOOD = Content_Rgb( 0x5A0C0A );

// fnPaint( Mireo_Vector_2 ) is asked for places from -1 to 1.
static Content_Image Content_Effects_Paint( int iSize, auto fnPaint )
{
    Content_Image xImage( iSize, iSize );
    xImage.Change( [&, fScale = 2 / float( iSize )]( float fX, float fY, Content_Colour ) {
        return fnPaint( Mireo_Vector_2{ fX * fScale - 1, fY * fScale - 1 } );
    } );
    return xImage;
}

static Content_Image Content_Effects_PaintSheet( int iCellsPerRow, int iCellSize, auto fnPaintCell )
{
    Content_Image xSheet( iCellsPerRow * iCellSize, iCellsPerRow * iCellSize );
    for ( int i = 0; i < iCellsPerRow * iCellsPerRow; ++i )
    {
        xSheet.Paste( Content_Effects_Paint( iCellSize, [&]( Mireo_Vector_2 x ) { return fnPaintCell( i, x ); } ),
                      i % iCellsPerRow * iCellSize, i / iCellsPerRow * iCellSize );
    }
    return xSheet;
}

// 1 in the middle, and 0 a little before the border, whose texels are repeated or meet the next cell.
static float Content_Effects_GetFalloff( float fDistance )
{
    return Content_SmoothStep( 0.95f, 0, std::abs( fDistance ) );
}

static float Content_Effects_GetBillow( Mireo_Vector_2 xPlace, uint32_t uSeed )
{
    const float fLumps = Content_Noise{ uSeed }.Fractal( xPlace.x * 2.6f, xPlace.y * 2.6f, 4 );
    const float fThickness =
        std::max( Content_Effects_GetFalloff( xPlace.Magnitude() ) * ( 4.2f * fLumps - 0.4f ) - 0.06f, 0.0f );
    return 1 - std::exp( -fThickness );
}

// A ragged patch with drops around it.
static float Content_Effects_GetSplatter( Mireo_Vector_2 xPlace, uint32_t uSeed )
{
    const Content_Noise::Cell xDrop = Content_Noise{ uSeed }.Cells( xPlace.x * 6, xPlace.y * 6 );
    const float fDropSize = xDrop.m_fValue * Content_Effects_GetFalloff( xPlace.Magnitude() ) * 1.1f;
    return std::max( Content_SmoothStep( 0.45f, 0.62f, Content_Effects_GetBillow( xPlace, uSeed ) ),
                     Content_SmoothStep( 0, 0.1f, fDropSize - xDrop.m_fDistance ) );
}

static Content_Colour Content_Effects_PaintParticle( int iParticle, Mireo_Vector_2 xPlace )
{
    const float fDistance = xPlace.Magnitude(), fFalloff = Content_Effects_GetFalloff( fDistance );
    const float fBillow = Content_Effects_GetBillow( xPlace, iParticle );
    const float fX = std::abs( xPlace.x ), fY = std::abs( xPlace.y );
    switch ( iParticle )
    {
    case CONTENT_PARTICLE_DOT: return Content_Grey( 1, fFalloff * fFalloff );
    case CONTENT_PARTICLE_SPARK: return Content_Grey( 1, Content_Effects_GetFalloff( Mireo_Vector_2{ fX, fY * 6 }.Magnitude() ) );
    case CONTENT_PARTICLE_RING: return Content_Grey( 1, Content_Effects_GetFalloff( ( fDistance - 0.72f ) * 5 ) );
    case CONTENT_PARTICLE_STAR: return Content_Grey( 1, Content_Saturate( fFalloff * 1.3f / ( 1 + 90 * fX * fY ) ) );
    case CONTENT_PARTICLE_MARK:
        return Content_Grey( Content_SmoothStep( 0.65f, 0.5f, fDistance ), Content_SmoothStep( 0.95f, 0.8f, fDistance ) );
    case CONTENT_PARTICLE_SPLINTER:
        return Content_Grey(
            xPlace.y < xPlace.x * 0.1f ? 0.9f : 0.6f,
            Content_SmoothStep( 0.9f, 0.84f,
                                fX + std::abs( xPlace.y * 2.6f - fX * 0.6f ) +
                                    1.4f * ( Content_Noise{ 8 }.Fractal( xPlace.x * 4, xPlace.y * 7, 2 ) - 0.4f ) ) );
    case CONTENT_PARTICLE_CASE:
        return CONTENT_BRASS.Lit( 1.3f - std::abs( xPlace.y + 0.06f ) * 3 )
            .WithAlpha( Content_SmoothStep( 0.8f, 0.77f, fX ) *
                        Content_SmoothStep( 0.02f, 0, fY - ( xPlace.x > 0.5f ? 0.12f : 0.18f ) ) );
    case CONTENT_PARTICLE_BLOOD: return EFFECT_BLOOD.Lit( 1.4f ).WithAlpha( Content_Effects_GetSplatter( xPlace, iParticle ) );
    }
    if ( iParticle < CONTENT_PARTICLE_FLAME )
    {
        const float fAbove = Content_Effects_GetBillow( xPlace - Mireo_Vector_2{ 0, 0.1f }, iParticle );
        return Content_Grey( Content_Saturate( 0.85f + 0.35f * ( fBillow - fAbove ) ), fBillow ); // lit from above
    }
    const float fHeat = fBillow * ( 1.25f - 0.22f * float( iParticle - CONTENT_PARTICLE_FLAME ) );
    return { Content_Saturate( 0.6f + fHeat ), Content_Saturate( 0.12f + fHeat * 0.9f ), fHeat * fHeat * fHeat * 0.8f, fBillow };
}

// A beam runs along the diagonal of its cell: a thin one, a tracer with a bright head, a wide one and a dashed one.
static Content_Colour Content_Effects_PaintBeam( int iBeam, Mireo_Vector_2 xPlace )
{
    const float fAlong = ( xPlace.x + xPlace.y ) / 2, fAcross = xPlace.x - xPlace.y;
    const float afBrightness[] = { 1, Content_SmoothStep( -0.9f, 0.6f, fAlong ), 0.7f,
                                   Content_SmoothStep( -0.3f, 0.3f, std::cos( fAlong * 18 ) ) };
    const float fCore = Content_Effects_GetFalloff( fAcross * ( iBeam == 2 ? 1.1f : 1.8f ) );
    const float fBorder = Content_SmoothStep( 0.97f, 0.7f, std::max( std::abs( xPlace.x ), std::abs( xPlace.y ) ) );
    return Content_Grey( afBrightness[iBeam] * fCore * fCore * fBorder );
}

// In walls and in grass: anything darker is a black dot where no sun shines.
static Content_Colour Content_Effects_PaintBulletHole( Mireo_Vector_2 xPlace )
{
    constexpr Content_Colour DEPTH = Content_Rgb( 0x2E2822 );
    const float fRagged = xPlace.Magnitude() + 0.3f * ( Content_Noise{}.Fractal( xPlace.x * 4, xPlace.y * 4, 2 ) - 0.5f );
    const Content_Colour xChipped =
        Content_Mix( EFFECT_NEUTRAL, Content_Grey( 0.62f ), Content_SmoothStep( 0.76f, 0.6f, fRagged ) );
    return Content_Mix( xChipped, DEPTH, Content_SmoothStep( 0.55f, 0.22f, fRagged ) );
}

static Content_Colour Content_Effects_PaintScorch( Mireo_Vector_2 xPlace )
{
    const Mireo_Vector_2 xWay = xPlace.Normalised() * 6;
    const float fRays = Content_Effects_GetFalloff( xPlace.Magnitude() ) * Content_Noise{}.Fractal( xWay.x, xWay.y, 2 );
    return Content_Mix( EFFECT_NEUTRAL, Content_Rgb( 0x14110E ),
                        Content_Saturate( fRays + 0.6f * Content_Effects_GetBillow( xPlace, 1 ) ) );
}

static Content_Colour Content_Effects_PaintBloodStain( int iStain, Mireo_Vector_2 xPlace )
{
    return Content_Mix( EFFECT_NEUTRAL, EFFECT_BLOOD, 0.9f * Content_Effects_GetSplatter( xPlace, 20 + iStain ) );
}

// What shiny things mirror: a sky over dark ground.
static Content_Colour Content_Effects_PaintSphereMap( Mireo_Vector_2 xPlace )
{
    const Content_Colour xSky =
        Content_Mix( Content_Rgb( 0x2C3C4C ), Content_Rgb( 0x8C8674 ), Content_SmoothStep( -0.9f, 0, xPlace.y ) );
    const float fSun = Content_Effects_GetFalloff( ( xPlace - Mireo_Vector_2{ -0.4f, -0.45f } ).Magnitude() * 3 );
    return Content_Mix( Content_Mix( xSky, Content_Rgb( 0x12140F ), Content_SmoothStep( 0, 0.15f, xPlace.y ) ), CONTENT_PAPER,
                        fSun );
}

static Content_Colour Content_Effects_PaintDetail( Mireo_Vector_2 xPlace )
{
    // Grain, and grit with a bright side and a dark one, which is sharp before a man who lies. What is coarser is in the
    // surface's own texture. On far land all this is twenty times as large, and passes for tussocks.
    const Content_Noise xGrit{ 7, 36, 36 };
    const auto fnHeight = [&]( float fX, float fY ) {
        const Content_Noise::Cell xStone = xGrit.Cells( fX, fY );
        return xStone.m_fValue > 0.45f ? xStone.m_fValue * Content_SmoothStep( 0.5f, 0.15f, xStone.m_fDistance ) : 0.0f;
    };
    const float fX = xPlace.x * 18, fY = xPlace.y * 18;
    const float fSlope = fnHeight( fX, fY ) - fnHeight( fX - 0.12f, fY - 0.16f );
    return EFFECT_NEUTRAL.Lit( 0.69f + 0.62f * Content_Noise{ 3, 44, 44 }.Fractal( xPlace.x * 22, xPlace.y * 22, 4 ) +
                               0.5f * fSlope );
}

static Content_Colour Content_Effects_PaintRipples( Mireo_Vector_2 xPlace )
{
    const Content_Noise::Cell xDrop = Content_Noise{ 4, 8, 8 }.Cells( xPlace.x * 4, xPlace.y * 4 );
    const float fRing = Content_Effects_GetFalloff( ( xDrop.m_fDistance - 0.1f - 0.3f * xDrop.m_fValue ) * 14 );
    return EFFECT_NEUTRAL.Lit( 1 + 0.4f * fRing * ( 1 - 0.7f * xDrop.m_fValue ) );
}

static Content_Colour Content_Effects_PaintLensDrop( Mireo_Vector_2 xPlace )
{
    const float fDistance = xPlace.Magnitude();
    return Content_Grey( 0.55f + 0.45f * xPlace.y,
                         Content_SmoothStep( 0.92f, 0.8f, fDistance ) * ( 0.2f + 0.7f * fDistance * fDistance ) );
}

static Content_Colour Content_Effects_PaintRain( Mireo_Vector_2 xPlace )
{
    return CONTENT_STEEL.WithAlpha(
        0.4f * Content_SmoothStep( 0.78f, 1, Content_Noise{ 5, 192, 8 }.Smooth( xPlace.x * 96, xPlace.y * 4 ) ) );
}

static Content_Colour Content_Effects_PaintRaindrop( Mireo_Vector_2 xPlace )
{
    return CONTENT_STEEL.WithAlpha( 0.85f * Content_Effects_GetFalloff( xPlace.x * 14 ) *
                                    Content_Effects_GetFalloff( xPlace.y ) );
}

static Content_Colour Content_Effects_PaintFog( Mireo_Vector_2 xPlace )
{
    return CONTENT_STEEL.Lit( 0.3f + 0.4f * Content_Noise{ 6, 4, 4 }.Fractal( xPlace.x * 2, xPlace.y * 2, 4 ) );
}

// A bright core in a wide, faint veil.
static Content_Colour Content_Effects_PaintHalo( Mireo_Vector_2 xPlace )
{
    const float fInside = std::max( 1 - xPlace.Magnitude(), 0.0f );
    return Content_Grey( 1, 0.55f * fInside * fInside + 0.45f * std::pow( fInside, 5.0f ) );
}

namespace
{
struct Content_EffectTexture
{
    const char* m_szName;
    int m_iSize;
    Content_Colour ( *m_pfnPaint )( Mireo_Vector_2 xPlace );
};
}

// clang-format off
static constexpr Content_EffectTexture s_axEffectTextures[] =
{
    { "\\graphicnovel\\detail",         256, Content_Effects_PaintDetail },
    { "\\specialfx\\spheremap1",         64, Content_Effects_PaintSphereMap },
    { "\\specialfx\\splash",            128, Content_Effects_PaintRipples },
    { "\\specialfx\\bullet_decal",       64, Content_Effects_PaintBulletHole },
    { "\\specialfx\\blast",             128, Content_Effects_PaintScorch },
    { "\\specialfx\\droplet1",           32, Content_Effects_PaintLensDrop },
    { "\\specialfx\\halo",               64, Content_Effects_PaintHalo },
    { "\\tools\\fog",                    64, Content_Effects_PaintFog },
};
// clang-format on

// The levels with rain have a texture each.
static void Content_Effects_WriteRain( Content_Output& xOutput, const std::string& xNameStart, const Content_Image& xImage )
{
    xOutput.WriteTexture( xNameStart + "tst", xImage, CONTENT_TEXTURE_ARGB );
    for ( const char* szLevel : { "01a", "01b", "04a", "04b", "04c", "06a", "08a" } )
    {
        xOutput.RepeatTexture( xNameStart + szLevel );
    }
}

void Content_WriteEffectTextures( Content_Output& xOutput )
{
    // Nothing is compressed: neutral grey and black must stay exact.
    for ( const auto& [szName, iSize, pfnPaint] : s_axEffectTextures )
    {
        xOutput.WriteTexture( szName, Content_Effects_Paint( iSize, pfnPaint ), CONTENT_TEXTURE_ARGB );
    }
    static_assert( CONTENT_PARTICLE_COUNT == CONTENT_PARTICLES_PER_ROW * CONTENT_PARTICLES_PER_ROW );
    xOutput.WriteTexture( "\\specialfx\\partclfx",
                          Content_Effects_PaintSheet( CONTENT_PARTICLES_PER_ROW, 128, Content_Effects_PaintParticle ),
                          CONTENT_TEXTURE_ARGB );
    xOutput.WriteTexture( "\\specialfx\\beams", Content_Effects_PaintSheet( 2, 64, Content_Effects_PaintBeam ),
                          CONTENT_TEXTURE_ARGB );
    xOutput.WriteTexture( "\\specialfx\\gorepc", Content_Effects_PaintSheet( 2, 128, Content_Effects_PaintBloodStain ),
                          CONTENT_TEXTURE_ARGB );
    Content_Effects_WriteRain( xOutput, "\\specialfx\\rain_", Content_Effects_Paint( 256, Content_Effects_PaintRain ) );
    Content_Effects_WriteRain( xOutput, "\\specialfx\\rn_p", Content_Effects_Paint( 64, Content_Effects_PaintRaindrop ) );
}
