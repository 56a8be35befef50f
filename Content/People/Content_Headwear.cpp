#include "People/Content_Headwear.h"

#include "People/Content_Skeleton.h"
#include "Toolkit/Content_Noise.h"

namespace Content_People
{
namespace
{
struct HatRing
{
    Headwear m_eHeadwear;
    float m_fUp, m_fHalfWidth, m_fFront, m_fBack; // centimetres
    float m_fPitch;                               // degrees
    float m_fAlong;
    Detail m_eCoarsest;
    bool m_bCrease = false;
};

// clang-format off
constexpr HatRing s_axHatRings[] =
{   //                 up  width  front   back  pitch  along
    { SIDE_CAP,       8.9f,  0.9f,  8.6f,  9.0f,   0,  0.05f,    FAR },
    { SIDE_CAP,       6.4f,  5.4f,  9.6f, 10.2f,  -4,  0.35f,    MIDDLE },
    { SIDE_CAP,       4.0f,  7.3f, 10.1f, 10.7f,  -6,  HAT_BAND, NEAR },
    { SIDE_CAP,       0.4f,  8.2f, 10.0f, 10.9f,  -7,  HAT_PEAK, FAR },

    { FIELD_CAP,      7.6f,  6.3f,  8.8f,  7.8f,  -6,  0.2f,     FAR },
    { FIELD_CAP,      4.0f,  7.7f,  9.9f, 10.2f,  -6,  HAT_BAND, NEAR },
    { FIELD_CAP,      0.2f,  8.2f, 10.1f, 10.9f,  -5,  HAT_PEAK, FAR, true },
    { FIELD_CAP,     -0.9f,  8.2f, 14.6f, 10.8f,   1,  0.95f,    MIDDLE },

    { WOOL_CAP,       8.7f,  0,     0,     0,     -8,  0,        FAR },
    { WOOL_CAP,       7.4f,  5.7f,  6.8f,  7.9f,  -8,  0.2f,     FAR },
    { WOOL_CAP,       3.6f,  7.5f,  9.0f, 10.2f,  -9,  0.52f,    MIDDLE },
    { WOOL_CAP,       3.2f,  8.2f,  9.9f, 10.9f,  -9,  HAT_BAND, NEAR },
    { WOOL_CAP,      -1.0f,  8.5f, 10.6f, 11.3f, -10,  HAT_PEAK, FAR },

    { FLAT_CAP,       8.4f,  0,     0,     0,      4,  0,        FAR },
    { FLAT_CAP,       7.0f,  6.4f,  8.2f,  7.8f,   4,  0.25f,    MIDDLE },
    { FLAT_CAP,       3.9f,  9.3f, 13.6f, 11.4f,   5,  HAT_BAND, FAR },
    { FLAT_CAP,       0.4f,  8.1f, 10.4f, 10.8f,  -4,  HAT_PEAK, FAR, true },
    { FLAT_CAP,      -0.4f,  8.1f, 14.8f, 10.7f,   0,  0.95f,    MIDDLE },

    { PEAKED_CAP,     9.2f,  0,     0,     0,     -9,  0,        MIDDLE },
    { PEAKED_CAP,     7.4f, 10.6f, 12.6f, 12.4f,  -9,  0.3f,     FAR, true },
    { PEAKED_CAP,     3.7f,  8.2f, 10.2f, 10.7f,  -5,  HAT_BAND, MIDDLE },
    { PEAKED_CAP,     0.2f,  8.2f, 10.2f, 10.9f,  -4,  HAT_PEAK, FAR, true },
    { PEAKED_CAP,    -1.1f,  8.2f, 14.6f, 10.8f,   3,  0.95f,    MIDDLE },

    { FUR_HAT,       12.6f,  0,     0,     0,     -3,  0,        FAR },
    { FUR_HAT,       11.2f,  5.6f,  6.8f,  7.0f,  -4,  0.3f,     MIDDLE },
    { FUR_HAT,        7.0f,  9.5f, 11.6f, 11.6f,  -7,  HAT_BAND, FAR },
    { FUR_HAT,       -1.2f,  9.5f, 11.5f, 12.0f,  -8,  HAT_PEAK, FAR },

    { RIMMED_HELMET, 10.2f,  0,     0,     0,      0,  0,        FAR },
    { RIMMED_HELMET,  8.6f,  6.0f,  8.6f,  8.8f,  -2,  0.2f,     FAR },
    { RIMMED_HELMET,  4.8f,  8.8f, 11.0f, 11.4f,  -4,  0.4f,     FAR },
    { RIMMED_HELMET,  0.0f,  9.5f, 11.8f, 12.0f,  -9,  HAT_BAND, FAR },
    { RIMMED_HELMET, -3.4f, 10.8f, 15.4f, 13.4f,  -8,  HAT_PEAK, FAR },

    { ROUND_HELMET,  10.6f,  0,     0,     0,      0,  0,        FAR },
    { ROUND_HELMET,   8.8f,  5.8f,  8.4f,  8.6f,  -2,  0.2f,     FAR },
    { ROUND_HELMET,   4.8f,  8.8f, 11.0f, 11.4f,  -4,  0.4f,     FAR },
    { ROUND_HELMET,  -0.4f,  9.9f, 12.2f, 12.4f,  -7,  HAT_BAND, FAR },
    { ROUND_HELMET,  -2.4f, 10.4f, 13.4f, 12.9f,  -8,  HAT_PEAK, FAR },
};
// clang-format on

void PaintRibs( Canvas& xCanvas )
{
    xCanvas.Wash( []( float fRound, float fAlong ) {
        return Content_Grey( 0, ( 1 + std::sin( fRound * 170 ) ) * ( fAlong > HAT_BAND ? 0.11f : 0.06f ) );
    } );
}

void PaintFur( Canvas& xCanvas )
{
    xCanvas.Wash( []( float fRound, float fAlong ) {
        return Content_Grey( Content_Noise{ 7 }.Fractal( fRound * 45, fAlong * 45, 2 ), fAlong > 0.3f ? 0.4f : 0 );
    } );
}
}

Content_Mesh MakeHeadwear( Headwear eHeadwear, const Panel& xPanel, Detail eDetail, float fSize )
{
    const float fScale = fSize / 100;
    Tube xHat = { .m_xPanel = xPanel, .m_aiSides = { 14, 8, 6, 4 }, .m_fSquareness = 0.12f };
    for ( const HatRing& x : s_axHatRings )
    {
        if ( x.m_eHeadwear == eHeadwear )
        {
            xHat.m_axRings.push_back( { { At( 0, x.m_fUp * fScale, 0 ), Turn( 0, x.m_fPitch ) },
                                        x.m_fHalfWidth * fScale,
                                        x.m_fFront * fScale,
                                        x.m_fBack * fScale,
                                        x.m_fAlong,
                                        HEAD,
                                        x.m_eCoarsest,
                                        x.m_bCrease } );
        }
    }
    if ( xHat.m_axRings.empty() )
        return {};

    // From afar a hat is its top, its widest bulge and its rim. Nobody looks into it.
    std::vector<Ring*> apxFar;
    for ( Ring& xRing : xHat.m_axRings )
    {
        if ( xRing.m_eCoarsest == FAR )
            apxFar.push_back( &xRing );
    }
    for ( Ring* pxRing : { apxFar.front(), apxFar[( apxFar.size() - 1 ) / 2], apxFar.back() } )
        pxRing->m_eCoarsest = DISTANT;
    xHat.m_bHiddenEnd = eDetail == DISTANT;
    return xHat.Make( eDetail );
}

void PaintHeadwear( Content_Image& xSheet, const Panel& xPanel, Headwear eHeadwear, const Content_Colour& xColour )
{
    Canvas xCanvas( xPanel, xColour );
    xCanvas.Wash( []( float fRound, float fAlong ) {
        return Content_Grey( 0, 0.2f * Content_Noise{ 3 }.Fractal( fRound * 9, fAlong * 7, 2 ) + 0.1f * fAlong - 0.05f );
    } );
    if ( eHeadwear == WOOL_CAP )
        PaintRibs( xCanvas );
    if ( eHeadwear == FUR_HAT )
        PaintFur( xCanvas );
    if ( eHeadwear == PEAKED_CAP )
    {
        xCanvas.Band( HAT_BAND, HAT_PEAK, xColour.Lit( 0.55f ) );
        xCanvas.Band( HAT_PEAK - 0.05f, 2, Content_Rgb( 0x222020 ) );
    }
    if ( eHeadwear < RIMMED_HELMET )
    {
        xCanvas.Band( HAT_BAND - 0.03f, HAT_BAND, Content_Grey( 0, 0.35f ) );
        xCanvas.Band( HAT_BAND, HAT_BAND + 0.02f, Content_Grey( 1, 0.12f ) );
    }
    xCanvas.Band( HAT_PEAK - 0.025f, HAT_PEAK + 0.02f, Content_Grey( 0, 0.4f ) );
    xCanvas.PasteInto( xSheet );
}
}
