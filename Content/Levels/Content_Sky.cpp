/*
 * Paints the six pictures of a sky box and writes them as textures. PaintFace turns each texel
 * into a direction from the middle of a cube, and PaintSky chooses by its slope between mist,
 * hills and air. GetCrests gives the heights of the ridges for a bearing; PaintFace asks for them
 * once per column and hands them to PaintSky for the rows. Up is negative y throughout.
 * Content_Air holds the colours and the sun's place, and is only read.
 */
#include "Levels/Content_Sky.h"

#include "Content_Output.h"
#include "Levels/Content_Region.h"
#include "Toolkit/Content_Image.h"
#include "Toolkit/Content_Noise.h"

namespace
{
struct Face
{
    // The cube reaches from -1 to 1 on each axis. The first face has y = 1, which is below: its
    // slopes are -0.7 or steeper, so PaintSky gives it mist alone and 4 by 4 texels are enough.
    Mireo_Vector_3 m_xTopLeft, m_xAcross, m_xDown;
    int m_iWidth, m_iHeight; // crests and clouds lie level, so the rows matter most
};

// clang-format off
constexpr Face s_axFaces[CONTENT_SKY_FACES] =
{
    { {  1,  1, -1 }, { -2, 0,  0 }, {  0, 0, 2 },   4,    4 },
    { {  1, -1, -1 }, { -2, 0,  0 }, {  0, 2, 0 }, 512, 1024 },
    { {  1, -1,  1 }, {  0, 0, -2 }, {  0, 2, 0 }, 512, 1024 },
    { { -1, -1,  1 }, {  2, 0,  0 }, {  0, 2, 0 }, 512, 1024 },
    { { -1, -1, -1 }, {  0, 0,  2 }, {  0, 2, 0 }, 512, 1024 },
    { {  1, -1,  1 }, { -2, 0,  0 }, { 0, 0, -2 }, 256,  256 },
};

// Heights in the sky are slopes: the rise for each metre of distance.
struct Ridge
{
    float m_fHeight, m_fRise;
    float m_fHills; // about how many to a radian
    float m_fNearness;
};

// From the farthest to the nearest: PaintSky lays them over one another in this order.
constexpr Ridge s_axRidges[] =
{   // height  rise  hills nearness
    { 0.200f, 0.26f, 2.6f, 0.20f },
    { 0.140f, 0.17f, 3.1f, 0.38f },
    { 0.085f, 0.12f, 3.7f, 0.58f },
};
// clang-format on

using Crests = std::array<float, std::size( s_axRidges )>;

// 1 below the sun, 0 opposite.
float GetSunward( const Content_Air& xAir, const Mireo_Vector_3& xBearing )
{
    return 0.5f + 0.5f * Mireo_Vector_3::DotProduct( xBearing, xAir.m_xTowardsSun.Horizontal().Normalised() );
}

// The valley opens towards the sun.
Crests GetCrests( const Content_Air& xAir, const Mireo_Vector_3& xBearing )
{
    Crests afCrests;
    for ( uint32_t u = 0; const Ridge& xRidge : s_axRidges )
    {
        // Sampled on a circle instead of by angle, so the outline closes without a seam. The 9
        // keeps both coordinates above 5, as the widest circle has a radius of 3.7.
        const float fHill =
            Content_Noise{ 200 + u }.Fractal( 9 + xBearing.x * xRidge.m_fHills, 9 + xBearing.z * xRidge.m_fHills, 5 );
        afCrests[u++] = xAir.m_fPeaks * ( xRidge.m_fHeight + xRidge.m_fRise * ( fHill - 0.5f ) ) *
                        ( 1 - 0.45f * Content_SmoothStep( 0.6f, 1, GetSunward( xAir, xBearing ) ) );
    }
    return afCrests;
}

Content_Colour PaintAir( const Content_Air& xAir, const Mireo_Vector_3& xDirection )
{
    const float fUp = -xDirection.y, fFromSun = ( xDirection - xAir.m_xTowardsSun ).Magnitude();
    const float fWarmth = Content_SmoothStep( 1.7f, 0.1f, fFromSun );
    const Content_Colour xHorizon = Content_Mix( xAir.m_xCoolHorizon, xAir.m_xWarmHorizon, fWarmth );
    Content_Colour xColour = Content_Mix( xAir.m_xMidSky, xAir.m_xZenith, Content_SmoothStep( 0.25f, 0.95f, fUp ) );
    xColour = Content_Mix( xColour, xHorizon, Content_SmoothStep( 0.42f + 0.3f * fWarmth, 0.08f + 0.1f * fWarmth, fUp ) );

    // Long streaks that lie level all round, and grow thinner towards the horizon. The sun lights them from below.
    constexpr int STREAKS_AROUND = 14;
    // Runs from 7 to 21, once round the noise's period of 14, so the streaks meet where atan2
    // jumps from one end to the other.
    const float fAround = STREAKS_AROUND * ( 1 + std::atan2( xDirection.x, xDirection.z ) / Mireo_Maths::Deg360 );
    const auto fnDensity = [&]( float fAt ) {
        // The root packs the streaks closer near the horizon. The limit of 0 is for the sample
        // taken just below fUp, which may fall under the horizon, where the root would be no
        // number.
        return Content_Noise{ 210, STREAKS_AROUND, 64 }.Fractal( fAround, 15 * std::sqrt( std::max( fAt, 0.0f ) ), 5 ) - 0.54f +
               0.4f * xAir.m_fCover - 0.3f * Content_SmoothStep( 0.42f, 0.8f, fAt );
    };
    if ( const float fDensity = fUp < 0.8f || xAir.m_fCover > 0 ? fnDensity( fUp ) : 0; fDensity > 0 )
    {
        // Denser here than just below means an underside, which gets the light; a difference of
        // 0.07 either way gives full light or full shade.
        const float fUnderside = Content_Saturate( 0.5f + 7 * ( fDensity - fnDensity( fUp - 0.012f ) ) );
        const Content_Colour xLit = Content_Mix( Content_Rgb( 0xF0D4B4 ), Content_Rgb( 0xFFEAB8 ), fWarmth );
        xColour = Content_Mix( xColour, Content_Mix( Content_Rgb( 0x84989E ), xLit, fUnderside ).Tinted( xAir.m_xCloudTint ),
                               0.68f * Content_SmoothStep( 0, 0.1f, fDensity ) );
    }

    const float fGlow = Content_SmoothStep( 0.6f, 0, fFromSun );
    xColour = Content_Mix( xColour, xAir.m_xSunDisc, xAir.m_fGlare * fGlow * fGlow * fGlow );

    const float fPlain =
        xAir.m_fPlains *
        Content_SmoothStep( 0.38f, 0.66f, Content_Noise{ 211 }.Fractal( 99 + 46 * xDirection.x, 99 + 46 * xDirection.y, 3 ) );
    return Content_Mix( xColour, xAir.m_xSunDisc.Tinted( Content_Grey( 1 - fPlain ) ),
                        ( 1 - xAir.m_fCover ) * Content_SmoothStep( 0.046f, 0.04f, fFromSun ) );
}

// Snow covers the heights, and runs down in gullies.
Content_Colour PaintHill( const Content_Air& xAir, const Mireo_Vector_3& xDirection, uint32_t uRidge, float fBelowCrest )
{
    if ( xAir.m_xSnow.a == 0 )
        return xAir.m_xHillShade;
    const Mireo_Vector_3 xBearing = xDirection.Horizontal().Normalised();
    const float fAround = 60 * ( 1 + std::atan2( xBearing.x, xBearing.z ) / Mireo_Maths::Deg360 );
    const float fGully = Content_Noise{ 230 + uRidge, 60, 64 }.Fractal( fAround, 4 + 12 * fBelowCrest, 4 ) - 0.5f;
    // The alpha of m_xSnow is the amount of snow, not an opacity, so the colour itself is made
    // opaque.
    return Content_Mix( xAir.m_xHillShade, xAir.m_xSnow.Lit( 0.85f + 0.9f * fGully ).WithAlpha( 1 ),
                        xAir.m_xSnow.a * Content_SmoothStep( 0.09f, 0.03f, fBelowCrest / xAir.m_fPeaks - 0.2f * fGully ) );
}

Content_Colour PaintSky( const Content_Air& xAir, const Mireo_Vector_3& xDirection, const Crests& afCrests )
{
    constexpr float CREST_BLUR = 0.0015f, MIST_DEPTH = 0.1f;
    const float fSlope = -xDirection.y / std::max( xDirection.Horizontal().Magnitude(), 0.01f );
    if ( fSlope < -MIST_DEPTH )
        return xAir.m_xMist;

    const float fHighest = std::ranges::max( afCrests );
    // At or below this limit the highest ridge covers the texel fully, so air would be painted in
    // vain, and the mist put here never shows.
    Content_Colour xColour = fSlope > fHighest - CREST_BLUR ? PaintAir( xAir, xDirection.Normalised() ) : xAir.m_xMist;
    if ( fSlope > fHighest + CREST_BLUR )
        return xColour;

    const float fWarmth = Content_SmoothStep( 0.6f, 1, GetSunward( xAir, xDirection.Horizontal().Normalised() ) );
    const Content_Colour xMist =
        Content_Mix( xAir.m_xMist, xAir.m_xWarmHorizon, 0.55f * fWarmth * Content_SmoothStep( -MIST_DEPTH, 0, fSlope ) );
    for ( size_t u = 0; u < afCrests.size(); ++u )
    {
        const float fBelow = afCrests[u] - fSlope;
        // 1 at the crest and 0 before the slope reaches -MIST_DEPTH, where the early return paints
        // plain mist. For a crest of 0.2 the hill is gone 0.23 below it, at a slope of -0.03.
        const float fClear = Content_SmoothStep( afCrests[u] + MIST_DEPTH, 0, 1.3f * fBelow ) * s_axRidges[u].m_fNearness;
        xColour = Content_Mix( xColour, Content_Mix( xMist, PaintHill( xAir, xDirection, uint32_t( u ), fBelow ), fClear ),
                               Content_SmoothStep( -CREST_BLUR, CREST_BLUR, fBelow ) );
    }
    return xColour;
}

// The outermost texels lie on the cube's edges, so that neighbours agree there.
Content_Image PaintFace( const Content_Air& xAir, const Face& xFace )
{
    Content_Image xImage( xFace.m_iWidth, xFace.m_iHeight );
    std::vector<Mireo_Vector_3> axColumnTops;
    std::vector<Crests> aafCrests;
    for ( int iX = 0; iX < xFace.m_iWidth; ++iX )
    {
        axColumnTops.push_back( xFace.m_xTopLeft + xFace.m_xAcross * ( float( iX ) / float( xFace.m_iWidth - 1 ) ) );
        // Down a column of the four side faces the bearing stays the same, so one set of crests
        // serves all its rows.
        aafCrests.push_back( GetCrests( xAir, axColumnTops.back().Horizontal().Normalised() ) );
    }
    xImage.Change( [&]( float fX, float fY, Content_Colour ) {
        // Change hands over the middles of texels: in a face of 1024 rows fY runs from 0.5 to
        // 1023.5, which becomes 0 to 1.
        const Mireo_Vector_3 xDown = xFace.m_xDown * ( ( fY - 0.5f ) / float( xFace.m_iHeight - 1 ) );
        return PaintSky( xAir, axColumnTops[size_t( fX )] + xDown, aafCrests[size_t( fX )] );
    } );
    return xImage;
}
}

std::string Content_GetSkyTexture( const Content_Air& xAir, int iFace )
{
    return std::string( "\\" ) + xAir.m_szSkyFolder + "\\sky" + std::to_string( iFace ) + ".dds";
}

void Content_WriteSky( Content_Output& xOutput, const Content_Air& xAir )
{
    for ( int i = 0; i < CONTENT_SKY_FACES; ++i )
        xOutput.WriteTexture( Content_GetSkyTexture( xAir, i ), PaintFace( xAir, s_axFaces[i] ), CONTENT_TEXTURE_ARGB,
                              CONTENT_MIPS_NONE );
}
