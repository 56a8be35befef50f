// One half of a head, in centimetres: round from the nose, and above the ground.

#include "People/Content_Outfit.h"
#include "Toolkit/Content_Noise.h"

namespace Content_People
{
namespace
{
// The middle of the eye. Socket, eye, brow and spectacles are placed from it; the bridge and arm
// of the spectacles have their own numbers.
constexpr Mireo_Vector_2 EYE = { 3.47f, 168.5f };
constexpr float MOUTH_HEIGHT = 161.55f;
constexpr Content_Colour SHADE = Content_Rgb( 0x5A3226 ), FLUSH = Content_Rgb( 0xB85A4C );

// Soft blots of shade and flush that give the flat skin its form. Those centred on 0 lie on the
// line of the nose, so just half of each falls on this side.
void PaintRelief( Canvas& xFace )
{
    xFace.Blush( { 5.5f, 165 }, 3.8f, 2.8f, FLUSH.WithAlpha( 0.2f ) );  // cheek
    xFace.Blush( { 0, 165 }, 1.8f, 1.6f, FLUSH.WithAlpha( 0.2f ) );     // tip of the nose
    xFace.Blush( { 7.5f, 162.5f }, 3, 2.6f, SHADE.WithAlpha( 0.16f ) ); // under the cheekbone
    xFace.Blush( EYE + Mireo_Vector_2{ -0.3f, 0.4f }, 3, 1.9f, SHADE.WithAlpha( 0.42f ) );
    xFace.Blush( { 1.8f, 166.3f }, 0.8f, 2.4f, SHADE.WithAlpha( 0.2f ) ); // side of the nose
    xFace.Blush( { 0, 163.9f }, 2.3f, 0.7f, SHADE.WithAlpha( 0.4f ) );    // under it
    xFace.Blush( { 1.05f, 164.15f }, 0.75f, 0.4f, SHADE.Lit( 0.5f ) );    // nostril
    xFace.Blush( { 0, 160.2f }, 2.2f, 0.6f, SHADE.WithAlpha( 0.3f ) );    // under the lip
    xFace.Blush( { 0, 155.3f }, 13, 2.4f, SHADE.WithAlpha( 0.4f ) );      // under the jaw
    xFace.Blush( { 0, 172.5f }, 5, 2, Content_Grey( 1, 0.08f ) );         // forehead
    xFace.Fill( Content_Shape().Stroke( { { 2.3f, 164.4f }, { 3.4f, 163.1f }, { 3.9f, 161.4f } }, 0.3f ),
                SHADE.WithAlpha( 0.13f ) );
}

void PaintEye( Canvas& xFace, const Content_Colour& xHair )
{
    // The parts of the eye are drawn about 0, 0 and then moved into place; negative places round
    // are towards the nose.
    const auto AtEye = []( Content_Shape xShape ) { return xShape.Move( EYE ); };
    // This line is used twice, as the upper edge of the white and as the dark lid, so that the two
    // fit. The lid is painted after the iris and covers its top, which reaches 0.48 against the
    // lid's 0.46.
    const std::vector<Mireo_Vector_2> axUpperLid = {
        { -1.45f, -0.12f }, { -0.8f, 0.33f }, { 0, 0.46f }, { 0.8f, 0.33f }, { 1.5f, -0.05f }
    };
    xFace.Fill( AtEye( Content_Shape().Polygon( axUpperLid ).Ellipse( { 0, -0.08f }, 1.35f, 0.38f ) ), Content_Rgb( 0xD5CBC0 ) );
    xFace.Fill( AtEye( Content_Shape().Ellipse( {}, 0.6f, 0.48f ) ), Content_Rgb( 0x46504E ) );
    xFace.Fill( AtEye( Content_Shape().Circle( {}, 0.25f ) ), Content_Grey( 0.05f ) );
    xFace.Fill( AtEye( Content_Shape().Stroke( axUpperLid, 0.22f ) ), SHADE.Lit( 0.5f ) );
    xFace.Fill( AtEye( Content_Shape().Stroke( { { -1.1f, -0.7f }, { 0.1f, -0.95f }, { 1.4f, -0.6f } }, 0.2f ) ),
                SHADE.WithAlpha( 0.18f ) );
    xFace.Fill( AtEye( Content_Shape()
                           .Taper( { -1.9f, 1.3f }, { 0.6f, 1.7f }, 0.7f, 0.6f )
                           .Taper( { 0.6f, 1.7f }, { 2.4f, 1.2f }, 0.6f, 0.2f ) ),
                xHair.Lit( 0.75f ).WithAlpha( 0.85f ) );
}

void PaintMouth( Canvas& xFace )
{
    xFace.Fill( Content_Shape().Ellipse( { 0, MOUTH_HEIGHT - 0.1f }, 2.7f, 0.72f ), Content_Rgb( 0xA05A50, 0.5f ) );
    xFace.Blush( { 0, MOUTH_HEIGHT - 0.55f }, 1.6f, 0.3f, Content_Grey( 1, 0.15f ) );
    // The line between the lips comes last, over their colour and shine, and reaches a little
    // beyond their corners.
    xFace.Fill( Content_Shape().Ellipse( { 0, MOUTH_HEIGHT }, 3, 0.15f ), SHADE.Lit( 0.6f ) );
}

void PaintEar( Canvas& xFace )
{
    xFace.Blush( { 13.4f, 167.2f }, 2.2f, 3.6f, FLUSH.WithAlpha( 0.3f ) );
    xFace.Blush( { 13.2f, 167.2f }, 1, 1.9f, SHADE.WithAlpha( 0.6f ) );
}

// The height at which the hair begins: brow, temple, side whisker, over the ear, nape.
float GetHairline( float fRound )
{
    // Each step adds its rise or fall gradually, and keeps it from there on. The line thus starts
    // at 174.6 over the nose, is at 175.3 by 5.5 round, 171.3 by 9, 166.3 by 10.4, 170.3 by 12 and
    // 160.8 by 18.5.
    const auto Step = [&]( float fFrom, float fTo, float fBy ) { return fBy * Content_SmoothStep( fFrom, fTo, fRound ); };
    return 174.6f + Step( 2, 5.5f, 0.7f ) + Step( 6, 9, -4 ) + Step( 9.3f, 10.4f, -5 ) + Step( 11.3f, 12, 4 ) +
           Step( 14.5f, 18.5f, -9.5f );
}

void PaintHair( Canvas& xFace, const Outfit& xOutfit )
{
    const Content_Colour xHair = Content_Rgb( xOutfit.m_uHair );
    // Even a shaven chin keeps a faint shadow.
    const float fBeard = xOutfit.Has( STUBBLE ) ? 0.42f : 0.13f;
    xFace.Wash( [&]( float fRound, float fUp ) {
        // Fine round the head and long up and down, like strands. The same noise shifts the
        // hairline by up to 0.6, which frays its edge.
        const float fStrand = Content_Noise{ 11 }.Smooth( fRound * 4, fUp * 0.6f );
        const float fAbove = fUp - GetHairline( fRound ) + fStrand * 0.6f;
        if ( fAbove > 0 )
            return xHair.Lit( 0.75f + 0.5f * fStrand ).WithAlpha( Content_SmoothStep( 0, fRound < 9 ? 0.7f : 2, fAbove ) );

        // The upper edge of the beard: 163.6 at the nose, 162.4 by 5 round, and up to 166.4 by 11,
        // where it meets the whiskers.
        const float fCheek = 163.6f - 1.2f * Content_SmoothStep( 2, 5, fRound ) + 4 * Content_SmoothStep( 6, 11, fRound );
        // Three fades multiplied, so the beard ends softly at the cheek, under the jaw and before
        // the ear.
        const float fShare = Content_SmoothStep( 0.6f, -1, fUp - fCheek ) * Content_SmoothStep( 154, 157, fUp ) *
                             Content_SmoothStep( 12.5f, 10, fRound );
        // Grains an eighth of a centimetre wide. The 99 keeps the number positive for places just
        // before 0, where rounding towards zero would make one double grain.
        const float fGrain = Content_CellValue( int( fRound * 8 + 99 ), int( fUp * 8 ), 5 );
        return Content_Mix( xHair, Content_Rgb( 0x3C3C42 ), 0.5f ).WithAlpha( fBeard * fShare * ( 0.7f + 0.5f * fGrain ) );
    } );
    if ( xOutfit.Has( MOUSTACHE ) )
    {
        xFace.Fill( Content_Shape().Polygon(
                        { { -1, 163.4f }, { 1.6f, 163.4f }, { 3, 162.6f }, { 3.6f, 161.4f }, { 2, 162.05f }, { -1, 162.2f } } ),
                    xHair.WithAlpha( 0.92f ) );
    }
}
}

// Skin tones come first and hair over them; the eye follows, so that its brow is not lost under
// hair. Spectacles go over everything else.
void PaintFace( Content_Image& xSheet, const Outfit& xOutfit )
{
    Canvas xFace( PANEL_HEAD, Content_Rgb( xOutfit.m_uComplexion ) );
    PaintRelief( xFace );
    PaintEar( xFace );
    PaintHair( xFace, xOutfit );
    PaintEye( xFace, Content_Rgb( xOutfit.m_uHair ) );
    PaintMouth( xFace );
    if ( xOutfit.Has( SPECTACLES ) )
    {
        xFace.Fill( Content_Shape().Circle( EYE, 2 ), Content_Grey( 1, 0.12f ) );
        // The ring spans 1.42 to 5.52 round, so bridge and arm, ending at 1.5 and starting at 5.5,
        // just touch it.
        xFace.Fill( Content_Shape()
                        .Ring( EYE, 2.05f, 0.25f )
                        .Line( { -1, 169 }, { 1.5f, 169 }, 0.25f )
                        .Line( { 5.5f, 169 }, { 12, 169.5f }, 0.25f ),
                    Content_Rgb( 0x2E2824 ) );
    }
    xFace.PasteInto( xSheet );
}
}
