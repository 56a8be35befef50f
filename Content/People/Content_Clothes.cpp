// A person's texture but for the face. Places are centimetres round from the front, and along the part (Content_Outfit.h).

#include "People/Content_Outfit.h"
#include "Toolkit/Content_Noise.h"

namespace Content_People
{
namespace
{
// Black or white at low strength rather than colours of their own: they darken or lighten whatever
// lies under them, so the same values serve cloth and leather of different colours.
constexpr Content_Colour SEAM = Content_Grey( 0, 0.3f ), CAST_SHADOW = Content_Grey( 0, 0.24f ), EDGE = Content_Grey( 1, 0.1f );
constexpr Content_Colour METAL = Content_Rgb( 0x9C9888 ), HORN = Content_Rgb( 0x2E2822 ), WEBBING = Content_Rgb( 0x8A7F5C );
// Heights that several painters must agree on: the braces end where the belt begins, and lapels
// and collar share their lower edge towards the back. PaintCreases has the belt's middle, 107, as
// a plain number, so it must be moved along with the belt.
constexpr float BELT_TOP = 109.5f, BELT_BOTTOM = 104.5f, COLLAR_BOTTOM = 149.6f;

// Something sewn or laid on, with the shadow that it casts downwards.
void Patch( Canvas& xCanvas, const Content_Shape& xShape, const Content_Colour& xColour, float fShadow = 0.6f )
{
    // The shadow is a copy of the shape, moved down and a third as far round: 0.6 down and 0.2
    // round by default. It goes first, so that the patch leaves only a thin rim of it in sight.
    // This is downwards only where places along the panel grow upwards, as on coat and leg.
    xCanvas.Fill( Content_Shape( xShape ).Move( { fShadow / 3, -fShadow } ), CAST_SHADOW );
    xCanvas.Fill( xShape, xColour );
}

void Seam( Canvas& xCanvas, std::initializer_list<Mireo_Vector_2> axPoints )
{
    xCanvas.Fill( Content_Shape().Stroke( axPoints, 0.35f ), SEAM );
}

void Button( Canvas& xCanvas, Mireo_Vector_2 xPlace, const Outfit& xOutfit )
{
    Patch( xCanvas, Content_Shape().Circle( xPlace, 0.8f ), xOutfit.Has( CIVILIAN ) ? HORN : METAL, 0.4f );
}

void Pocket( Canvas& xCoat, float fLeft, float fTop, float fWidth, float fHeight, const Outfit& xOutfit )
{
    const float fRight = fLeft + fWidth, fMiddle = fLeft + fWidth / 2, fBottom = fTop - fHeight;
    xCoat.Fill( Content_Shape().Rectangle( fLeft, fBottom, fRight, fTop, 1 ), Content_Grey( 1, 0.04f ) );
    // The stitches cut the lower corners and leave the top open, because the flap painted next
    // covers that edge. The flap overhangs by 0.3 on either side and comes to a point 4.4 below
    // the top, 1.8 under its button.
    Seam( xCoat, { { fLeft, fTop },
                   { fLeft, fBottom + 1 },
                   { fLeft + 1, fBottom },
                   { fRight - 1, fBottom },
                   { fRight, fBottom + 1 },
                   { fRight, fTop } } );
    Patch( xCoat,
           Content_Shape().Polygon( { { fLeft - 0.3f, fTop },
                                      { fRight + 0.3f, fTop },
                                      { fRight + 0.3f, fTop - 3 },
                                      { fMiddle, fTop - 4.4f },
                                      { fLeft - 0.3f, fTop - 3 } } ),
           Content_Rgb( xOutfit.m_uCoat ).Lit( 1.08f ), 0.8f );
    Button( xCoat, { fMiddle, fTop - 2.6f }, xOutfit );
}

Canvas CutCloth( const Panel& xPanel, const Outfit& xOutfit )
{
    const Content_Colour xCloth = Content_Rgb( xOutfit.m_uCoat );
    Canvas xCanvas( xPanel, xCloth );
    if ( xOutfit.Has( MOTTLED ) )
    {
        xCanvas.Wash( [&]( float fRound, float fAlong ) {
            // With a half taken off, the noise lies about zero, and its sign picks one of two
            // colours. Within 0.07 of zero the blot is transparent, so the change of colour never
            // shows and bare cloth runs between the blots: 0.62 gives 0.12, a full blot, and 0.45
            // gives -0.05, plain cloth.
            const float fPattern = Content_Noise{ 21 }.Fractal( fRound / 6, fAlong / 5, 2 ) - 0.5f;
            const Content_Colour xBlot = Content_Mix( xCloth, Content_Rgb( fPattern > 0 ? 0x2E3A26 : 0x5A4430 ), 0.6f );
            return xBlot.WithAlpha( Content_SmoothStep( 0.07f, 0.1f, std::abs( fPattern ) ) );
        } );
    }
    return xCanvas;
}

// Works from the inside out: shirt, then the strip of the tie, then the lapels over both. The
// shapes begin at -2, before the middle of the front at 0, so that no coat shows along that line.
void PaintLapels( Canvas& xCoat, const Outfit& xOutfit )
{
    const Content_Colour xShirt = Content_Rgb( xOutfit.m_uTrim );
    xCoat.Fill( Content_Shape().Polygon( { { -2, 158 }, { 14, 158 }, { 12, 150 }, { 6, 143 }, { 0, 126 }, { -2, 126 } } ),
                xShirt );
    xCoat.Fill( Content_Shape().Polygon( { { -2, 153 }, { 2.5f, 153 }, { 1, 148 }, { 1.6f, 131 }, { 0, 126 }, { -2, 126 } } ),
                Content_Rgb( 0x4E2E2A ) );
    // The last points retrace the outer edge of the shirt, 0, 126 to 12, 150, so that lapel and
    // shirt meet without a gap. Move them together.
    Patch( xCoat,
           Content_Shape().Polygon( { { 14, 158 },
                                      { 55, 158 },
                                      { 55, COLLAR_BOTTOM },
                                      { 19, 149 },
                                      { 10.5f, 143.5f },
                                      { 11, 140 },
                                      { 0, 123 },
                                      { 0, 126 },
                                      { 6, 143 },
                                      { 12, 150 } } ),
           Content_Rgb( xOutfit.m_uCoat ).Lit( 1.1f ), 1 );
}

void PaintCollar( Canvas& xCoat, const Outfit& xOutfit )
{
    const Content_Colour xTrim = Content_Rgb( xOutfit.m_uTrim );
    if ( xOutfit.Has( SCARF ) )
    {
        Patch( xCoat,
               Content_Shape().Polygon(
                   { { -2, 158 }, { 55, 158 }, { 55, 149 }, { 16, 148.6f }, { 6, 145 }, { 0, 139 }, { -2, 139 } } ),
               xTrim, 1 );
        Seam( xCoat, { { 0, 149.5f }, { 14, 152 }, { 50, 152.6f } } );
        Seam( xCoat, { { 0, 144.5f }, { 9, 148.6f }, { 30, 150.6f } } );
        // A scarf takes the place of the collar; it reaches across the front, where the collar
        // would stand open by half a centimetre.
        return;
    }
    Patch( xCoat,
           Content_Shape().Polygon(
               { { 0.5f, 158 }, { 55, 158 }, { 55, COLLAR_BOTTOM }, { 17, COLLAR_BOTTOM }, { 7, 145.5f }, { 0.5f, 152 } } ),
           xTrim, 0.9f );
}

// The braces go on first, so that the belt lies over their lower ends.
void PaintBelt( Canvas& xCoat, const Outfit& xOutfit )
{
    const Content_Colour xLeather = Content_Rgb( xOutfit.m_uLeather );
    if ( xOutfit.Has( BRACES ) )
    {
        // Up the chest, over the shoulder, where the rings are small, and down to the small of the back.
        Patch( xCoat,
               Content_Shape()
                   .Stroke( { { 9, BELT_TOP }, { 9.6f, 134 }, { 10, 143 }, { 14, 147 } }, 2.6f )
                   .Stroke( { { 36, 147 }, { 41, 143 }, { 49.5f, 126 }, { 49.5f, BELT_TOP } }, 2.6f )
                   .Rectangle( 13, 147.3f, 37, 148.5f ),
               xLeather );
        xCoat.Fill( Content_Shape().Rectangle( 8, 121, 10.6f, 122.2f ), METAL );
    }
    Patch( xCoat, Content_Shape().Rectangle( -2, BELT_BOTTOM, 55, BELT_TOP ), xLeather, 1 );
    xCoat.Band( BELT_TOP - 0.6f, BELT_TOP, EDGE );
    // A buckle is a metal plate with leather laid back into it. The leather stops 0.9 short of the
    // plate at the top, the bottom and the side, and that leaves a frame.
    xCoat.Fill( Content_Shape().Rectangle( -2, BELT_BOTTOM - 0.2f, 2.8f, BELT_TOP + 0.2f, 0.6f ), METAL );
    xCoat.Fill( Content_Shape().Rectangle( -2, BELT_BOTTOM + 0.7f, 1.9f, BELT_TOP - 0.7f ), xLeather );
}

// Tent cloth, dark with wet. What light there is lies on the shoulders and runs down the folds.
void PaintCape( Canvas& xCoat )
{
    constexpr Content_Colour CLOTH = Content_Rgb( 0x4E523E ), WET = Content_Rgb( 0xB4C0C4 );
    // Opaque between the cape's edges and transparent beyond them, so it hides the belt, buttons
    // and pockets painted there before and leaves the skirt of the coat as it was.
    xCoat.Wash( [&]( float fRound, float fAlong ) {
        const float fStain = Content_Noise{ 41 }.Fractal( fRound / 12, fAlong / 9, 3 );
        // Stretched to 22 along against 1.7 round, the noise makes long narrow runs of water. Only
        // its upper half shines, and less the lower it lies: midway down the cape, the strongest
        // run has a sheen of 0.5 and so takes 0.2 of the wet colour.
        const float fRuns = Content_Noise{ 42 }.Smooth( fRound / 1.7f, fAlong / 22 );
        const float fSheen = Content_SmoothStep( 0.5f, 0.95f, fRuns ) * Content_SmoothStep( CAPE_BOTTOM, CAPE_TOP, fAlong );
        return Content_Mix( CLOTH.Lit( 0.7f + 0.6f * fStain ), WET, 0.4f * fSheen )
            .WithAlpha( fAlong > CAPE_BOTTOM - 0.5f && fAlong < CAPE_TOP + 0.5f ? 1 : 0 );
    } );
    Seam( xCoat, { { 1.2f, CAPE_TOP }, { 1.2f, CAPE_BOTTOM } } );
    // Five studs, at 143, 135, 127, 119 and 111.
    for ( float fUp = 143; fUp > 110; fUp -= 8 )
        Patch( xCoat, Content_Shape().Circle( { 0, fUp }, 0.7f ), METAL, 0.4f );
    xCoat.Band( CAPE_BOTTOM + 1.4f, CAPE_BOTTOM + 1.8f, SEAM );
}

// Layers go on in the order in which they are worn: cloth and seams, pockets and buttons, belt,
// collar, and the cape over them. Later paint hides earlier paint, so a new piece has to be put in
// at its proper depth.
void PaintCoat( Content_Image& xSheet, const Outfit& xOutfit )
{
    // The outfit gives its heights in metres, and the panel is measured in centimetres: 0.7
    // becomes 70.
    const float fHem = xOutfit.m_fHem * 100;
    Canvas xCoat = CutCloth( PANEL_COAT, xOutfit );
    Seam( xCoat, { { 0, 150 }, { 0, 50 } } );
    Seam( xCoat, { { 25, 140 }, { 25, 50 } } );
    Seam( xCoat, { { 50, 100 }, { 50, 50 } } );
    Seam( xCoat, { { 27, 139 }, { 52, 138 } } );
    Pocket( xCoat, 6.5f, 99.5f, 12, 13.5f, xOutfit );
    // A civilian's buttons start at 121, just under the point where the lapels close at 123, and
    // come to three: 121, 111.5 and 102. Others have six, from 143 down to 95.5; the belt, painted
    // later, covers most of the one at 105.
    for ( float fUp = xOutfit.Has( CIVILIAN ) ? 121 : 143; fUp > 95; fUp -= 9.5f )
        Button( xCoat, { 0, fUp }, xOutfit );
    if ( xOutfit.Has( CIVILIAN ) )
    {
        PaintLapels( xCoat, xOutfit );
    }
    else
    {
        Pocket( xCoat, 4, 137, 10, 12.5f, xOutfit );
        PaintBelt( xCoat, xOutfit );
        PaintCollar( xCoat, xOutfit );
    }
    if ( xOutfit.Has( CAPE ) )
        PaintCape( xCoat );
    xCoat.Band( fHem + 2, fHem + 2.3f, SEAM );
    xCoat.Band( 0, fHem + 0.5f, Content_Grey( 0, 0.2f ) ); // the lining: black, it would look like a rifle across his knees
    xCoat.PasteInto( xSheet );
}

// Places along the sleeve grow downwards, from the shoulder to the hand. A seam at 47.2 sets off a
// lighter cuff, and from 53.5 on the cloth is half black, which gives the cuff a dark end.
void PaintSleeve( Content_Image& xSheet, const Outfit& xOutfit )
{
    Canvas xSleeve = CutCloth( PANEL_SLEEVE, xOutfit );
    Seam( xSleeve, { { 17, -6 }, { 17, 55 } } );
    xSleeve.Band( 47.2f, 47.8f, SEAM );
    xSleeve.Band( 47.8f, 53.5f, Content_Grey( 1, 0.05f ) );
    xSleeve.Band( 53.5f, 60, Content_Grey( 0, 0.5f ) );
    xSleeve.PasteInto( xSheet );
}

void PaintLeg( Content_Image& xSheet, const Outfit& xOutfit )
{
    constexpr float SHORTEST_GAITER = 20, TALLEST_GAITER = 30;
    const float fTop = xOutfit.m_fBootTop * 100, fHem = xOutfit.m_fHem * 100;
    const float fShadow = xOutfit.IsOpenInFront() ? 0.15f : 0.4f;
    Canvas xLeg( PANEL_LEG, Content_Rgb( xOutfit.m_uTrousers ) );
    Seam( xLeg, { { 11.5f, 100 }, { 11.5f, 0 } } );
    // The shadow of the coat on the trousers: nothing 9 below the hem, and full from the hem
    // upwards. A coat that is open in front lets in more light.
    xLeg.Wash( [&]( float, float fUp ) { return Content_Grey( 0, fShadow * Content_SmoothStep( fHem - 9, fHem, fUp ) ); } );
    // The leather runs from the ground to the top in either case. A gaiter is laid over it from 11
    // upwards, so that the shoe still shows below.
    xLeg.Band( 0, fTop + 0.3f, Content_Rgb( xOutfit.m_uLeather ) );
    // The height alone tells gaiters from boots: a top of 0.25 metres is 25 and gets webbing with
    // two straps, while exactly 20 or 30 counts as plain leather and gets a shine instead.
    if ( fTop > SHORTEST_GAITER && fTop < TALLEST_GAITER )
    {
        xLeg.Band( 11, fTop + 0.3f, Content_Mix( WEBBING, Content_Rgb( xOutfit.m_uTrousers ), 0.35f ) );
        for ( const float fUp : { 14.0f, 21.0f } )
            Patch( xLeg, Content_Shape().Rectangle( -2, fUp, 25, fUp + 1.3f ), Content_Rgb( xOutfit.m_uLeather ) );
    }
    else
    {
        xLeg.Blush( { 4, fTop - 12 }, 3, 13, EDGE );
    }
    xLeg.Band( fTop - 0.4f, fTop + 1, SEAM );
    xLeg.PasteInto( xSheet );
}

void PaintFoot( Content_Image& xSheet, const Outfit& xOutfit )
{
    Canvas xFoot( PANEL_FOOT, Content_Rgb( xOutfit.m_uLeather ) );
    xFoot.Blush( { 1, 16 }, 5, 4, Content_Grey( 1, 0.14f ) );
    xFoot.Band( 13, 13.4f, SEAM );
    // Five laces, at 4, 5.4, 6.8, 8.2 and 9.6, short of the toecap's seam at 13.
    for ( float fForward = 4; fForward < 10; fForward += 1.4f )
        Seam( xFoot, { { -1, fForward }, { 1.4f, fForward } } );
    // Round the foot, 0 is the top and higher places lie towards the ground: first a pale welt,
    // then the dark sole. Painted last, they cover the toecap's seam where it would run on under
    // the foot.
    xFoot.Fill( Content_Shape().Rectangle( 7.6f, -10, 8.2f, 25 ), Content_Rgb( 0x70604A, 0.6f ) );
    xFoot.Fill( Content_Shape().Rectangle( 8.2f, -10, 20, 25 ), Content_Rgb( 0x26211D ) );
    xFoot.PasteInto( xSheet );
}

void PaintHand( Content_Image& xSheet, const Outfit& xOutfit )
{
    const Content_Colour xSkin = Content_Rgb( xOutfit.m_uComplexion );
    Canvas xHand( PANEL_HAND, xSkin.Lit( 0.95f ) );
    // Three gaps make four fingers; they widen towards the tips.
    for ( const float fGap : { 2.9f, 5.0f, 7.1f } )
        xHand.Fill( Content_Shape().Taper( { fGap, 9 }, { fGap, 19 }, 0.15f, 0.4f ), xSkin.Lit( 0.5f ) );
    xHand.Blush( { 5, 9 }, 7, 1.5f, Content_Rgb( 0xB85A4C, 0.2f ) );
    xHand.Blush( { 5, -3 }, 12, 4, Content_Grey( 0, 0.5f ) );
    xHand.PasteInto( xSheet );
}

// The front reaches to a quarter of the way round.
void PaintBag( Content_Image& xSheet, const Panel& xPanel, const Content_Colour& xColour )
{
    // Places here are shares of the bag and not centimetres, so that one drawing fits both the
    // pouch and the bag. The strap, at 0.11 to 0.15, is thus near the middle of the front.
    Canvas xBag( xPanel, xColour );
    xBag.Band( 0.55f, 0.63f, SEAM );
    xBag.Band( -1, 0.55f, Content_Grey( 1, 0.08f ) );
    xBag.Fill( Content_Shape().Rectangle( 0.11f, 0.3f, 0.15f, 0.85f ), xColour.Lit( 0.55f ) );
    xBag.Fill( Content_Shape().Rectangle( 0.105f, 0.62f, 0.155f, 0.7f ), METAL );
    xBag.Band( 0.95f, 2, SEAM );
    xBag.PasteInto( xSheet );
}

// Dark in the folds and light on their ridges, for fnRelief from -1 to 1; and the grain of the cloth.
void PaintVeil( Content_Image& xSheet, const Panel& xPanel, auto fnRelief )
{
    Canvas xVeil( xPanel, {} );
    xVeil.Wash( [&]( float fRound, float fAlong ) {
        // The two noises together run from 0 to 3, so 1.5 is taken off below to centre the grain;
        // it then shifts the light by 0.45 at most.
        const float fGrain = Content_Noise{ 31 }.Smooth( fRound * 2.5f, fAlong * 2.5f ) +
                             Content_Noise{ 32 }.Fractal( fRound / 7, fAlong / 7, 3 ) * 2;
        const float fLight = fnRelief( fRound, fAlong ) + 0.3f * ( fGrain - 1.5f );
        // Folds darken more than ridges lighten: a light of -1 gives black at 0.34, and 1 gives a
        // warm white at 0.13. The minus sign turns the negative light into a positive strength.
        return fLight > 0 ? Content_Rgb( 0xFFF6E0, 0.13f * fLight ) : Content_Grey( 0, -0.34f * fLight );
    } );
    xVeil.PasteInto( xSheet );
}

float Near( float fValue, float fPlace, float fReach )
{
    // One at fPlace, falling smoothly to nothing at fReach on either side. Near 107 with a reach
    // of 17, a height of 98.5 gives 0.5, and 90 or 124 gives 0.
    return Content_SmoothStep( fReach, 0, std::abs( fValue - fPlace ) );
}

// Folds that run round a limb, at a slant; and those that hang.
float Bunched( float fRound, float fAlong )
{
    // Long round the limb and short along it, so the folds form rings; the slant shifts them 3.5
    // along for 10 round.
    return 2 * Content_Noise{ 33 }.Smooth( fRound / 7, ( fAlong + 0.35f * fRound ) / 1.7f ) - 1;
}

float Draped( float fRound, float fAlong )
{
    return 2 * Content_Noise{ 34 }.Smooth( fRound / 1.9f, fAlong / 16 ) - 1;
}
}

// Nothing here depends on the outfit, so one sheet can serve for many people. It has the size and
// panels of a person's sheet and must keep them, as PaintPerson lays it on at 0, 0.
Content_Image PaintCreases()
{
    Content_Image xSheet( PERSON_SHEET_SIZE, PERSON_SHEET_SIZE );
    PaintVeil( xSheet, PANEL_COAT, []( float fRound, float fUp ) {
        // Folds are faint over most of the coat, strongest about the belt, and grow again in the
        // skirt below 95.
        const float fGathered = 0.2f + 0.8f * Near( fUp, 107, 17 ) + 0.5f * Content_SmoothStep( 95, 70, fUp );
        // Flattens the folds where the belt lies: none within 2 of its middle, and all of them
        // back from 3.5 on.
        const float fBelt = Content_SmoothStep( 2, 3.5f, std::abs( fUp - 107 ) );
        return Draped( fRound, fUp ) * fGathered * fBelt - Near( fRound, 25, 9 ) * Near( fUp, 131, 16 ) +
               0.5f * Near( fUp, 145, 9 );
    } );
    PaintVeil( xSheet, PANEL_SLEEVE, []( float fRound, float fDown ) {
        return Bunched( fRound, fDown ) * ( 0.25f + 0.8f * Near( fDown, 28, 13 ) + 0.4f * Near( fDown, 45, 6 ) ) +
               0.4f * Near( fDown, 0, 10 );
    } );
    PaintVeil( xSheet, PANEL_LEG, []( float fRound, float fUp ) {
        return Bunched( fRound, fUp ) * ( 0.2f + 0.7f * Near( fUp, 47, 14 ) + 0.4f * Near( fUp, 14, 7 ) ) +
               0.5f * Draped( fRound, fUp ) * Near( fUp, 72, 25 ) + 0.7f * Near( fUp, 53, 8 ) * Near( fRound, 0, 7 );
    } );
    return xSheet;
}

Content_Image PaintPerson( const Outfit& xOutfit, const Content_Image& xCreases )
{
    Content_Image xSheet( PERSON_SHEET_SIZE, PERSON_SHEET_SIZE );
    PaintFace( xSheet, xOutfit );
    PaintHeadwear( xSheet, PANEL_HAT, xOutfit.m_eHeadwear, Content_Rgb( xOutfit.m_uHat ) );
    PaintCoat( xSheet, xOutfit );
    PaintSleeve( xSheet, xOutfit );
    PaintHand( xSheet, xOutfit );
    PaintLeg( xSheet, xOutfit );
    PaintFoot( xSheet, xOutfit );
    PaintBag( xSheet, PANEL_POUCH, Content_Rgb( xOutfit.m_uLeather ).Lit( 1.15f ) );
    PaintBag( xSheet, PANEL_BAG, WEBBING.Lit( 0.9f ) );
    // The creases come last, as they only tint what is already there; anything painted after them
    // would look flat.
    xSheet.Draw( xCreases, 0, 0 );
    return xSheet;
}
}
