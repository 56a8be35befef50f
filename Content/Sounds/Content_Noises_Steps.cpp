#include "Sounds/Content_Noises.h"

#include "Toolkit/Content_Noise.h"

namespace
{
// Levels are those beside the heel. A real step is dull, and its scuffing is 25 to 30 dB weaker: with more it is a slap. A heel
// that is over at once is a hoof, on what is hard and as soon as somebody runs.
struct Footing
{
    float m_fHeelPitch, m_fHeelHalfLife, m_fDull; // nothing of the heel is heard above the last
    float m_fSolePitch, m_fSoleHalfLife, m_fSoleLevel;
    Content_Grit m_xScuff;
    float m_fScuffLevel;
    std::array<float, 6> m_afOvertones; // of boards and sheets, which ring by their own sound
    float m_fRingSharpness, m_fRingLevel;
};

// clang-format off
constexpr Footing s_axFootings[] =
{   // heel              sole                 scuff: a second, pitch, sharpness, half-life, seconds; level
    { 350, 0.009f, 1200, 1600, 0.008f, 0.025f, { 350, 1250, 0.5f, 0.006f, 0.42f }, 0.03f, {}, 0, 0 }, // stone
    { 300, 0.003f,  900, 1200, 0.015f, 0.05f,  { 250,  900, 0.6f, 0.012f, 0.24f }, 0.05f, {}, 0, 0 }, // earth
    { 300, 0.003f,  900,  900, 0.02f,  0.08f,  { 400, 1000, 0.6f, 0.010f, 0.28f }, 0.12f, {}, 0, 0 }, // snow
    { 400, 0.009f, 1200, 2600, 0.006f, 0.03f,  { 300, 1500, 0.6f, 0.006f, 0.35f }, 0.02f, { 300, 440, 630, 770, 1020, 1410 }, 4.6f, 0.12f }, // metal
    { 400, 0.009f, 1200, 2600, 0.006f, 0.03f,  { 300, 1500, 0.6f, 0.006f, 0.35f }, 0.02f, { 230, 370, 520 }, 5, 0.3f }, // wood
    { 350, 0.009f, 1200, 1600, 0.006f, 0.04f,  { 250, 1500, 0.6f, 0.006f, 0.35f }, 0.06f, {}, 0, 0 }, // gravel
};
// clang-format on
static_assert( std::size( s_axFootings ) == CONTENT_FOOTING_COUNT, "one row per ground, in enum order" );

Content_Grit Footing_VaryScuff( Content_Grit xScuff, Content_Random& xRandom )
{
    xScuff.m_fSeconds *= xRandom.Between( 0.8f, 1.2f );
    return xScuff;
}
}

Content_Wave Content_MakeStep( uint32_t uSeed, Content_Footing eFooting )
{
    const Footing& x = s_axFootings[eFooting];
    Content_Random xRandom( uSeed );
    Content_Wave xStep = Content_MakeHiss( uSeed, x.m_fHeelPitch, 0.8f, x.m_fHeelHalfLife )
                             .LowPass( x.m_fDull )
                             .LowPass( x.m_fDull )
                             .Normalise( 1 );
    const float fSoleAt = 0.09f * xRandom.Between( 0.8f, 1.3f ), fSoleLevel = x.m_fSoleLevel * xRandom.Between( 0.5f, 1.3f );
    xStep.Add( Content_MakeHiss( uSeed + 1, x.m_fSolePitch, 0.7f, x.m_fSoleHalfLife, 0.004f ), fSoleAt, fSoleLevel );

    const float fScuffLevel = x.m_fScuffLevel * xRandom.Between( 0.7f, 1.3f );
    xStep.Add( Content_MakeGrains( uSeed + 2, Footing_VaryScuff( x.m_xScuff, xRandom ) ).Normalise( 1 ), 0.012f, fScuffLevel );

    const Content_Wave xStruck = xStep;
    for ( const float fOvertone : x.m_afOvertones )
    {
        if ( fOvertone > 0 )
            xStep.Add( Content_Wave( xStruck ).BandPass( fOvertone, x.m_fRingSharpness ).Normalise( 1 ), 0, x.m_fRingLevel );
    }
    return xStep;
}

// He drags himself along: cloth, and some of the scuffing, but no heel. It is over before the next begins, or it would be rain.
Content_Wave Content_MakeCrawl( uint32_t uSeed, Content_Footing eFooting )
{
    constexpr float SECONDS = 0.32f;
    Content_Grit xScuff = s_axFootings[eFooting].m_xScuff;
    xScuff.m_fSeconds = SECONDS;
    return Content_Wave::Noise( SECONDS, uSeed )
        .BandPass( 1200, 0.5f )
        .Waver( uSeed, 20, 0.8f )
        .Fade( 0.4f * SECONDS, 0.55f * SECONDS )
        .Normalise( 1 )
        .Add( Content_MakeGrains( uSeed, xScuff ).LowPass( 2500 ).Normalise( 1 ), 0, 0.3f );
}

// The brook, thrown up by a foot or a bullet, and falling back.
Content_Wave Content_MakeSplash( uint32_t uSeed )
{
    constexpr float HALF_LIFE = 0.11f, SWELLS = 0.07f, FALLS_BACK = 0.12f;
    const Content_Wave xWater = Content_MakeWater( uSeed, 0.75f, 86, 1370 ).Decay( SWELLS, HALF_LIFE ).Normalise( 1 );
    return Content_Wave( xWater )
        .Add( xWater, FALLS_BACK, 0.45f )
        .Add( Content_MakeHiss( uSeed, 300, 0.8f, 0.003f ).LowPass( 900 ), 0, 0.09f );
}

// A man's weight, and then his kit.
Content_Wave Content_MakeFall( uint32_t uSeed )
{
    return Content_MakeHiss( uSeed, 130, 0.7f, 0.02f, 0.004f )
        .LowPass( 600 )
        .Normalise( 1 )
        .Add( Content_MakeHiss( uSeed + 1, 180, 0.7f, 0.015f, 0.004f ).LowPass( 700 ).Normalise( 1 ), 0.13f, 0.5f )
        .Add( Content_MakeRustle( uSeed, 0.35f ).Normalise( 1 ), 0.01f, 0.03f );
}
