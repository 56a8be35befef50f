/*
 * Paints small pictures of joinery and of foliage by arithmetic and gathers them on square sheets,
 * one opaque and one cut out, with a snowy variant of the latter. PaintSheet hands each painter an
 * image of its own, already in the colour of the ground, and pastes the result at the picture's
 * place. Within a painter later fills cover earlier ones, so the order of the calls runs from back
 * to front. The foliage is painted twice as fine through FillFinely, then its alpha is cut to all
 * or nothing, and only after that do colours bleed into the clear texels. Random numbers start
 * from fixed seeds, so a sheet comes out the same each time.
 */
#include "Levels/Content_Surfaces.h"
#include "Toolkit/Content_Image.h"
#include "Toolkit/Content_Noise.h"

namespace
{
// The iron is also the ground of the joinery sheet: it shows wherever no picture is pasted.
constexpr Content_Colour SHEET_IRON = Content_Rgb( 0x2A2C2E ), SHEET_GOLD = Content_Rgb( 0xC8A04E );
constexpr Content_Colour SHEET_PAINTED = Content_Rgb( 0xA09C94 ), SHEET_DEAL = Content_Rgb( 0x9A7E56 );
constexpr Content_Colour SHEET_SHADOW = Content_Grey( 0, 0.4f );

Content_Shape Rectangle( float fLeft, float fTop, float fRight, float fBottom )
{
    return Content_Shape().Rectangle( fLeft, fTop, fRight, fBottom );
}

// Upright ones.
void PaintBoards( Content_Image& xImage, const Content_Colour& xColour, float fBoardWidth )
{
    // The number of the board seeds its grain, so the grain breaks off at each joint instead of
    // running on across it. Dividing by 2.5 across but by 40 down draws the noise out into upright
    // fibres. With boards 21.4 wide, x = 50 lies in board 2, 7.2 texels from its left edge, and so
    // beyond the dark joint of 1.3.
    xImage.Fill( [&]( float fX, float fY ) {
        const auto uBoard = uint32_t( fX / fBoardWidth );
        const float fGrain = Content_Noise{ uBoard }.Fractal( fX / 2.5f, fY / 40, 3 );
        const float fJoint = std::fmod( fX, fBoardWidth ) < 1.3f ? 0.55f : 1;
        return xColour.Lit( fJoint * ( 0.74f + 0.36f * fGrain + 0.14f * Content_CellValue( int( uBoard ), 0, 5 ) ) );
    } );
}

// Something nailed on, with its shadow.
void PaintRaised( Content_Image& xImage, const Content_Shape& xShape, const Content_Colour& xColour )
{
    // The shadow goes first, one texel right and two down, so that only a rim of it is left to
    // see. Move changes the shape it is called on, hence the copy. Parts gathered in one shape
    // cast one shadow and none on each other; parts that should shade each other need calls of
    // their own.
    xImage.Fill( Content_Shape( xShape ).Move( { 1, 2 } ), SHEET_SHADOW );
    xImage.Fill( xShape, [&]( float fX, float fY ) {
        return xColour.Lit( 0.86f + 0.28f * Content_Noise{ 6 }.Fractal( fX / 9, fY / 5, 3 ) );
    } );
}

// A border along the edges of the whole image. What a caller adds to the returned shape comes
// after the cut, so bars may cross the opening.
Content_Shape ShapeFrame( const Content_Image& xImage, float fWidth )
{
    const float fRight = float( xImage.GetWidth() ), fBottom = float( xImage.GetHeight() );
    return Rectangle( 0, 0, fRight, fBottom ).Cut( Rectangle( fWidth, fWidth, fRight - fWidth, fBottom - fWidth ) );
}

// Made for a picture 128 wide and 176 high: the curtains and bars have fixed places, and only the
// outer frame follows the size of the image. The pane must be painted before, as the curtains may
// be half clear and the frame goes over both.
void PaintCasement( Content_Image& xImage, const Content_Colour& xCurtain, const Content_Colour& xFrame )
{
    Content_Shape xCurtains =
        Content_Shape().Polygon( { { 0, 0 }, { 56, 0 }, { 44, 60 }, { 22, 112 }, { 27, 176 }, { 0, 176 } } );
    // The right curtain is the left one mirrored: x becomes 128 - x, so the corner at 44 comes to
    // lie at 84. The copy is mirrored, and the left one stays where it is.
    xCurtains.Add( Content_Shape( xCurtains ).Scale( -1, 1 ).Move( { 128, 0 } ) );
    // Folds: the sine repeats about every 7.9 texels and moves the light between 0.8 and 1.
    xImage.Fill( xCurtains, [&]( float fX, float ) { return xCurtain.Lit( 0.9f + 0.1f * std::sin( fX * 0.8f ) ); } );
    PaintRaised( xImage,
                 ShapeFrame( xImage, 10 ).Rectangle( 59, 0, 69, 176 ).Rectangle( 0, 58, 128, 64 ).Rectangle( 0, 114, 128, 118 ),
                 xFrame );
}

void PaintWindow( Content_Image& xImage )
{
    // Darkens downwards and, less steeply, to the right, so that the glass doesn't look like a
    // flat board. The range begins at -30, so even the top left corner is already a sixth of the
    // way into it.
    xImage.Fill( []( float fX, float fY ) {
        return Content_Mix( Content_Rgb( 0x4E6674 ), Content_Rgb( 0x141C24 ), Content_SmoothStep( -30, 150, fY + 0.4f * fX ) );
    } );
    PaintCasement( xImage, Content_Rgb( 0x9A9A90, 0.35f ), Content_Rgb( 0xB0ACA0 ) );
}

void PaintLamplight( Content_Image& xImage )
{
    const Mireo_Vector_2 xSize{ float( xImage.GetWidth() ), float( xImage.GetHeight() ) };
    xImage.Fill( [&]( float fX, float fY ) {
        // Measured in parts of the width and height, so the glow fits a window and a lantern
        // alike. Its middle lies a little below that of the picture.
        const float fOut = Mireo_Vector_2{ fX / xSize.x - 0.5f, fY / xSize.y - 0.6f }.Magnitude();
        return Content_Mix( Content_Rgb( 0xFFE6A0 ), Content_Rgb( 0xE08A34 ), Content_SmoothStep( 0.05f, 0.65f, fOut ) );
    } );
}

void PaintLitWindow( Content_Image& xImage )
{
    PaintLamplight( xImage );
    PaintCasement( xImage, Content_Rgb( 0xB85E24, 0.55f ), Content_Rgb( 0x5A4A3C ) );
}

void PaintLantern( Content_Image& xImage )
{
    PaintLamplight( xImage );
    xImage.Fill( ShapeFrame( xImage, 6 ), SHEET_IRON );
}

void PaintShutter( Content_Image& xImage )
{
    // Slats 9 texels high: each brightens from 0.5 at its top to almost 1 at its lower edge, and
    // the jump back to 0.5 draws the line between two.
    xImage.Fill( []( float, float fY ) { return SHEET_PAINTED.Lit( 0.5f + 0.055f * std::fmod( fY, 9.0f ) ); } );
    PaintRaised( xImage, ShapeFrame( xImage, 9 ).Rectangle( 0, 84, 64, 93 ), SHEET_PAINTED );
}

void PaintLeadedGlass( Content_Image& xImage )
{
    xImage.Fill( []( float fX, float fY ) {
        // Two families of slanted lines cross and make the diamonds; the whole parts of fA and fB
        // number the pane. The 20 added keeps fB above zero down to a height of 700, since a cast
        // to int rounds towards zero: without it, -0.3 and 0.3 would both give 0, and two panes
        // would share a colour.
        const float fA = ( fX + 0.6f * fY ) / 21, fB = ( fX - 0.6f * fY ) / 21 + 20;
        const bool bLead = std::min( fA - std::floor( fA ), fB - std::floor( fB ) ) < 0.13f;
        const float fOwn = Content_CellValue( int( fA ), int( fB ), 7 );
        // Squaring keeps more panes near the dark blue: a value of 0.5 mixes in only a quarter of
        // the yellow.
        return bLead ? SHEET_IRON : Content_Mix( Content_Rgb( 0x2C4254 ), Content_Rgb( 0x8C8460 ), fOwn * fOwn );
    } );
    xImage.Fill( ShapeFrame( xImage, 5 ).Rectangle( 0, 90, 128, 94 ).Rectangle( 0, 172, 128, 176 ), SHEET_IRON );
}

void PaintDoor( Content_Image& xImage )
{
    // Six boards of 21.4 make 128.4, so no sliver of a seventh shows in a width of 128.
    PaintBoards( xImage, SHEET_PAINTED.Lit( 0.85f ), 21.4f );
    PaintRaised( xImage, ShapeFrame( xImage, 9 ), SHEET_PAINTED );
    Content_Shape xIronwork = Content_Shape().Ring( { 104, 142 }, 7, 2.5f ).Circle( { 104, 134 }, 4 );
    for ( const float fY : { 48.0f, 206.0f } )
        xIronwork.Taper( { 4, fY }, { 84, fY }, 9, 4 ).Circle( { 86, fY }, 5 );
    PaintRaised( xImage, xIronwork, SHEET_IRON );
}

void PaintCrate( Content_Image& xImage )
{
    PaintBoards( xImage, SHEET_DEAL.Lit( 0.88f ), 25.6f );
    // The brace comes before the frame, which then covers both of its ends.
    PaintRaised( xImage, Content_Shape().Line( { 8, 120 }, { 120, 8 }, 15 ), SHEET_DEAL );
    PaintRaised( xImage, ShapeFrame( xImage, 15 ), SHEET_DEAL.Lit( 1.06f ) );
    // The nails sit at 8, about the middle of a frame 15 wide.
    for ( const float fX : { 8.0f, 120.0f } )
        xImage.Fill( Content_Shape().Circle( { fX, 8 }, 1.8f ).Circle( { fX, 120 }, 1.8f ), SHEET_IRON );
}

// An open side, drawn 128 high: the shells stand in the dark behind the battens.
void PaintShells( Content_Image& xImage )
{
    // The middles come to 24.2, 44.1, 64, 83.9 and 103.8, and the next, 123.7, ends the loop. Five
    // shells thus reach from 15.8 to 112.2, just inside the opening of the frame from 15 to 113.
    // Changing one of these numbers means checking the others.
    constexpr float SQUEEZED = 80.0f / 128, FIRST = 24.2f, APART = 19.9f, HALF_WIDTH = 8.4f;
    constexpr Content_Colour STEEL = Content_Rgb( 0x5C6458 ), COPPER = Content_Rgb( 0x9C5430 );
    xImage.Fill( []( float, float ) { return Content_Rgb( 0x14110E ); } );
    for ( float fMiddle = FIRST; fMiddle < 113; fMiddle += APART )
    {
        const Content_Shape xShell = Content_Shape().Polygon( { { fMiddle - HALF_WIDTH, 116 },
                                                                { fMiddle - HALF_WIDTH, 60 },
                                                                { fMiddle - 0.7f * HALF_WIDTH, 40 },
                                                                { fMiddle, 21 },
                                                                { fMiddle + 0.7f * HALF_WIDTH, 40 },
                                                                { fMiddle + HALF_WIDTH, 60 },
                                                                { fMiddle + HALF_WIDTH, 116 } } );
        xImage.Fill( Content_Shape( xShell ).Scale( 1, SQUEEZED ), [&]( float fX, float fY ) {
            // The paint is asked in squeezed texels, so the height is stretched back before it is
            // compared with the heights of the polygon. Heights grow downwards: below 66 comes the
            // case, from 60 to 66 the copper band, above that the steel.
            const float fHeight = fY / SQUEEZED, fAside = ( fX - fMiddle ) / HALF_WIDTH;
            const Content_Colour& xMetal = fHeight > 66 ? SHEET_GOLD : fHeight > 60 ? COPPER : STEEL;
            // Round metal lit from the left: brightest a quarter of the half width left of the
            // middle, with 1.35, falling to 0.64 at the left edge and 0.16 at the right.
            return xMetal.Lit( 1.35f - 0.95f * std::abs( fAside + 0.25f ) );
        } );
    }
    // Painted last, as the shells go down to 116 and the lower batten, from 113 on, has to hide
    // their feet. It is squeezed like them, so the battens above and below are thinner than those
    // at the sides.
    PaintRaised( xImage, Rectangle( 0, 0, 128, 128 ).Cut( Rectangle( 15, 15, 113, 113 ) ).Scale( 1, SQUEEZED ), SHEET_DEAL );
}

void PaintClock( Content_Image& xImage )
{
    constexpr Mireo_Vector_2 MIDDLE = { 64, 64 };
    constexpr float HOUR = Mireo_Maths::Deg360 / 12;
    xImage.Fill( []( float, float ) { return Content_Rgb( 0x24384A ); } );
    // Rings, marks and hands are gathered into one shape, so that the gilding throws a single
    // shadow on the dial and the hands none on the rings.
    Content_Shape xGilding = ShapeFrame( xImage, 4 ).Ring( MIDDLE, 55, 3 ).Ring( MIDDLE, 37, 1.5f ).Circle( MIDDLE, 5 );
    for ( float fHour = 0; fHour < 12; ++fHour )
        xGilding.Line( MIDDLE + Content_Polar( fHour * HOUR, 41 ), MIDDLE + Content_Polar( fHour * HOUR, 51 ), 4 );
    // Both hands are turned in twelfths from the same zero as the marks: the short one stands 0.8
    // of the way from mark 3 to mark 4, the long one right on mark 7.
    xGilding.Taper( MIDDLE, MIDDLE + Content_Polar( 3.8f * HOUR, 30 ), 7, 3 );
    xGilding.Taper( MIDDLE, MIDDLE + Content_Polar( 7 * HOUR, 46 ), 5, 2 );
    PaintRaised( xImage, xGilding, SHEET_GOLD );
}

// Sawn across: the year rings, and the cracks that come as it dries.
void PaintLogEnd( Content_Image& xImage )
{
    constexpr Mireo_Vector_2 MIDDLE = { 32, 40 };
    constexpr float BARK = 28, RINGS = 11;
    xImage.Fill( [&]( float fX, float fY ) {
        const Mireo_Vector_2 xOut = Mireo_Vector_2{ fX, fY } - MIDDLE;
        // The noise bends the distance a little, so that neither the rings nor the edge of the
        // bark are true circles.
        const float fOut = xOut.Magnitude() * ( 0.94f + 0.12f * Content_Noise{ 107 }.Fractal( fX / 16, fY / 16, 2 ) );
        // The root spaces the rings unevenly: ring n lies at 28 * n * n / 121, so the fifth is at
        // 5.8, the tenth at 23.1 and the eleventh at the bark. They crowd together in the middle.
        const float fRing = 0.5f + 0.5f * std::sin( Mireo_Maths::Deg360 * RINGS * std::sqrt( fOut / BARK ) );
        const Content_Colour xWood = Content_Mix( Content_Rgb( 0xB4946C ), Content_Rgb( 0x846444 ), 0.7f * fRing );
        return Content_Mix( xWood, Content_Rgb( 0x4A3C30 ), Content_SmoothStep( BARK - 2, BARK, fOut ) );
    } );
    // Angles in radians, unevenly spread. Each crack starts 4 texels from the middle and widens
    // outwards.
    for ( const float fTurn : { 0.4f, 2.3f, 4.6f } )
        xImage.Fill( Content_Shape().Taper( MIDDLE + Content_Polar( fTurn, 4 ), MIDDLE + Content_Polar( fTurn, 24 ), 0.4f, 1 ),
                     Content_Rgb( 0x5A4028 ) );
}

void PaintRug( Content_Image& xImage )
{
    xImage.Fill( []( float fX, float fY ) {
        constexpr Content_Colour WOOLS[] = { Content_Rgb( 0x7C3A30 ), Content_Rgb( 0xA08C64 ), Content_Rgb( 0x7C3A30 ),
                                             Content_Rgb( 0x364A56 ) };
        const float fX0 = std::abs( fX - 64 ), fY0 = std::abs( fY - 64 ), fOut = std::max( fX0, fY0 );
        // More than 44 from the middle the greater distance counts, which gives square bands 5
        // wide; within that the sum of both does, which gives diamonds in steps of 11. At 20
        // across and 10 down the sum is 30, so step 2 and the third wool. The red stands twice in
        // the list, so every second band is red.
        return WOOLS[int( fOut > 44 ? fOut / 5 : ( fX0 + fY0 ) / 11 ) % 4].Lit(
            0.88f + 0.2f * Content_CellValue( int( fX ), int( fY ), 8 ) );
    } );
}

// The rising sun.
void PaintInnSign( Content_Image& xImage )
{
    constexpr Mireo_Vector_2 SUN = { 64, 82 };
    PaintBoards( xImage, Content_Rgb( 0x34504A ), 32 );
    Content_Shape xSun = Content_Shape().Circle( SUN, 22 );
    // Nine rays, as both ends count: a half circle in steps of 22.5 degrees. The angles are
    // negative because y grows downwards.
    for ( float fRay = 0; fRay <= 8; ++fRay )
    {
        const float fAngle = -fRay * Mireo_Maths::Pi / 8;
        xSun.Taper( SUN + Content_Polar( fAngle, 27 ), SUN + Content_Polar( fAngle, 48 ), 7, 1 );
    }
    PaintRaised( xImage, xSun, SHEET_GOLD );
    // Hills after the sun and the frame after both, so that each covers what it overlaps.
    PaintRaised( xImage, Content_Shape().Ellipse( { 40, 122 }, 60, 32 ).Ellipse( { 104, 122 }, 50, 28 ),
                 Content_Rgb( 0x24362E ) );
    PaintRaised( xImage, ShapeFrame( xImage, 6 ), SHEET_GOLD.Lit( 0.8f ) );
}

void PaintStaves( Content_Image& xImage )
{
    PaintBoards( xImage, Content_Rgb( 0x84684A ), 16 );
    // The hoops run past both sides of the picture, so no end of them shows. Starting at -2 leaves
    // room for the shadow too, which lies one texel further right.
    for ( const float fY : { 18.0f, 42.0f, 79.0f, 103.0f } )
        PaintRaised( xImage, Rectangle( -2, fY, 256, fY + 7 ), Content_Rgb( 0x44464A ) );
}

// Drawn 400 high, from its tip at the origin, and then scaled.
// A scope shows the edges of what is cut out. So it is painted in the texels of its plan, but stands on a sheet twice as fine.
constexpr int SPRIGS_FINENESS = 2;

// The shape is taken by value because Scale changes it. All that is painted on the sprigs goes
// through these two functions: a plain Fill would land at half its size near the top left corner.
void FillFinely( Content_Image& xImage, Content_Shape xShape, const Content_Colour& xColour )
{
    xImage.Fill( xShape.Scale( SPRIGS_FINENESS ), xColour );
}

// The shape is scaled up and the coordinates are scaled back, so that fnPaint also thinks in
// texels of the plan and needn't know of the fineness.
void FillFinely( Content_Image& xImage, Content_Shape xShape, Content_Paint auto fnPaint )
{
    xImage.Fill( xShape.Scale( SPRIGS_FINENESS ),
                 [&]( float fX, float fY ) { return fnPaint( fX / SPRIGS_FINENESS, fY / SPRIGS_FINENESS ); } );
}

void PaintSpruceAt( Content_Image& xImage, Content_Random& xRandom, Mireo_Vector_2 xTip, Mireo_Vector_2 xScale, float fLight )
{
    const auto fnPlace = [&]( Content_Shape xShape ) { return xShape.Scale( xScale.x, xScale.y ).Move( xTip ); };
    FillFinely( xImage, fnPlace( Content_Shape().Taper( { 0, 400 }, { 0, 0 }, 12, 2 ) ), Content_Rgb( 0x38382C ) );
    // From the lowest bough upwards, so that the higher ones hang over those below. The steps
    // shrink towards the tip: 1.9 to 4.4 at the bottom, about 0.7 to 1.7 near the top. They stay
    // above zero, so the loop ends.
    for ( float fY = 330; fY > 6; fY -= xRandom.Between( 0.6f, 1.4f ) * ( 1.2f + fY / 170 ) )
    {
        // Boughs that point towards the eye look short.
        const float fSide = std::sin( xRandom.Between( -2, 2 ) ), fReach = fY * 0.33f * xRandom.Between( 0.72f, 1 );
        // A bough sinks by 0.3 of its reach: at a height of 300 it is at most 99 long to the side
        // and then ends 29.7 lower.
        const Mireo_Vector_2 xRoot{ 0, fY }, xEnd = xRoot + Mireo_Vector_2{ fSide * fReach, fReach * 0.3f };
        Content_Shape xBough = Content_Shape().Taper( xRoot, xEnd, 3 + fReach * 0.12f, 2 );
        // Twigs about 4 apart: a reach of 92 gives steps of 0.04 and 22 twigs. The 8 keeps the
        // short boughs at the tip from being crowded with them.
        for ( float fAlong = 0.15f; fAlong < 1; fAlong += 4 / ( fReach + 8 ) )
        {
            const Mireo_Vector_2 xFrom = Content_Mix( xRoot, xEnd, fAlong );
            // Twigs near the trunk may hang 25 down, those at the end only 8, so the bough tapers.
            // Every draw here shifts all later ones: one more or fewer changes the rest of this
            // tree and, in the grove, the trees after it.
            const Mireo_Vector_2 xHang{ fSide * 4 + xRandom.Between( -4, 4 ), xRandom.Between( 4, 8 + 20 * ( 1 - fAlong ) ) };
            xBough.Taper( xFrom, xFrom + xHang, 6, 0.5f );
        }
        // Drawn once outside the paint, so that a bough has one shade of its own and stands out
        // from its neighbours.
        const float fOwn = xRandom.Between( 0, 0.5f );
        FillFinely( xImage, fnPlace( xBough ), [&]( float fX, float ) {
            // 0 at the trunk and about 1 at the end of the bough, which is lighter there. The
            // reach is scaled like the shape, since fX is already in texels of the picture.
            const float fOut = std::abs( fX - xTip.x ) / ( ( fReach + 4 ) * xScale.x );
            return Content_Mix( Content_Rgb( 0x263E36 ), Content_Rgb( 0x506C4C ), fOwn + 0.5f * fOut ).Lit( fLight );
        } );
    }
}

void PaintSpruce( Content_Image& xImage )
{
    Content_Random xRandom( 101 );
    PaintSpruceAt( xImage, xRandom, { 128, 16 }, { 1, 0.91f }, 1 );
}

void PaintGrove( Content_Image& xImage )
{
    Content_Random xRandom( 105 );
    // Not from left to right: later trees stand in front, and this order mixes which of them
    // overlap.
    for ( const float fX : { 76.0f, 146.0f, 196.0f, 112.0f, 30.0f, 226.0f, 56.0f, 168.0f, 98.0f, 132.0f, 182.0f, 211.0f } )
    {
        // The scale follows from the top, so that every tree has its foot at 134: a top at 14
        // gives 0.3, and 14 + 400 * 0.3 is 134.
        const float fTop = xRandom.Between( 3, 40 ), fScale = ( 134 - fTop ) / 400;

        // Its heart is dark: between the boughs a lighter hill would show, as crumbs that hang in the wood.
        Content_Shape xHeart;
        xHeart.Polygon( { { 0, 20 }, { 56, 345 }, { -56, 345 } } ).Scale( fScale ).Move( { fX, fTop } );
        FillFinely( xImage, xHeart, Content_Rgb( 0x263E36 ) );
        PaintSpruceAt( xImage, xRandom, { fX, fTop }, { 0.8f * fScale, fScale }, xRandom.Between( 0.85f, 1.15f ) );
    }
}

// The leaf is drawn from -1 to 1, so fLength is half of what it measures: 6 gives a leaf 12 long.
void PaintLeaf( Content_Image& xImage, Content_Random& xRandom, Mireo_Vector_2 xPlace, float fLength, float fLight )
{
    const float fAngle = xRandom.Between( 0, Mireo_Maths::Pi );
    const Content_Shape xLeaf =
        Content_Shape().Polygon( { { -1, 0 }, { -0.4f, -0.55f }, { 0.3f, -0.5f }, { 1, 0 }, { 0.3f, 0.5f }, { -0.4f, 0.55f } } );
    FillFinely( xImage, Content_Shape( xLeaf ).Scale( fLength ).Turn( fAngle ).Move( xPlace ),
                Content_Mix( Content_Rgb( 0x324A2E ), Content_Rgb( 0x748A4A ), fLight + xRandom.Between( -0.15f, 0.15f ) ) );
}

void PaintBough( Content_Image& xImage )
{
    constexpr int CLUMPS = 34, LEAVES = 46;
    Content_Random xRandom( 102 );
    for ( int iClump = 0; iClump < CLUMPS; ++iClump )
    {
        // Clumps go from the rim inwards, from 94 down to 16 before the random part, so that the
        // middle ones lie on top. The root spreads them evenly over the area instead of heaping
        // them in the middle.
        const float fOut = 94 * std::sqrt( 1 - float( iClump ) / CLUMPS ) * xRandom.Between( 0.8f, 1 );
        // 2.4 radians is close to the golden angle, so clumps that follow one another don't line
        // up in spokes.
        const Mireo_Vector_2 xClump = Mireo_Vector_2{ 128, 128 } + Content_Polar( float( iClump ) * 2.4f, fOut );
        for ( int iLeaf = 0; iLeaf < LEAVES; ++iLeaf )
        {
            const float fAngle = xRandom.Between( 0, Mireo_Maths::Deg360 );
            // The root again, for an even disc: a draw of 0.25 gives a radius of 12, and that
            // circle holds a quarter of the area.
            const Mireo_Vector_2 xOffset = Content_Polar( fAngle, 24 * std::sqrt( xRandom.Between( 0, 1 ) ) );
            // Later leaves lie on top and are lighter, and so are those higher in the clump: an
            // offset of -24 adds 0.3. This makes each clump look round and lit from above.
            PaintLeaf( xImage, xRandom, xClump + xOffset, 6, 0.3f + 0.35f * float( iLeaf ) / LEAVES - xOffset.y / 80 );
        }
    }
}

void PaintGrass( Content_Image& xImage )
{
    Content_Random xRandom( 103 );
    for ( int i = 0; i < 110; ++i )
    {
        // Blades at the sides are up to half as long, which rounds the tuft.
        const float fOut = xRandom.Between( -1, 1 ), fLength = xRandom.Between( 50, 122 ) * ( 1 - 0.5f * fOut * fOut );
        const float fLean = 0.35f * fOut + xRandom.Between( -0.25f, 0.25f ), fDry = xRandom.Between( 0.5f, 1 );
        // At 0.6 of its height a blade has made only 0.35 of its lean, so it curves over. One 100
        // long with a lean of 0.4 bends at 14 aside and 60 up, and ends at 40 aside and 100 up.
        const Mireo_Vector_2 xRoot{ 128 + 84 * fOut, 128 }, xBend = xRoot + Mireo_Vector_2{ fLean * 0.35f, -0.6f } * fLength;
        FillFinely( xImage,
                    Content_Shape()
                        .Taper( xRoot, xBend, 3.5f, 2.2f )
                        .Taper( xBend, xRoot + Mireo_Vector_2{ fLean, -1 } * fLength, 2.2f, 0 ),
                    [&]( float, float fY ) {
                        // Green at the root, where fY is 128, and drier towards the tip.
                        return Content_Mix( Content_Rgb( 0x4A6030 ), Content_Rgb( 0xA8A458 ), fDry * ( 1 - fY / 128 ) );
                    } );
    }
}

void PaintFlowers( Content_Image& xImage )
{
    constexpr int LEAVES = 300, BLOOMS = 46;
    Content_Random xRandom( 104 );
    // One loop for both, with the leaves first, so that no leaf covers a bloom.
    for ( int i = 0; i < LEAVES + BLOOMS; ++i )
    {
        const float fOut = xRandom.Between( -1, 1 ), fUp = xRandom.Between( i < LEAVES ? 0 : 0.3f, 1 );
        // The top of the bush is an arch: y = 16 in the middle, 66 at either side.
        const Mireo_Vector_2 xPlace{ 128 + 110 * fOut, 116 - 100 * fUp * ( 1 - 0.5f * fOut * fOut ) };
        if ( i < LEAVES )
            PaintLeaf( xImage, xRandom, xPlace, 10, 0.5f * fUp );
        else
            FillFinely( xImage, Content_Shape().Circle( xPlace, 7 ),
                        Content_Rgb( 0xC04038 ).Lit( xRandom.Between( 0.7f, 1.2f ) ) );
    }
}

// A place on the sheet and the function that fills it. The function gets only the image, so it
// keeps its own seeds and sizes.
struct Painter
{
    Content_Picture m_xPicture;
    void ( *m_pfnPaint )( Content_Image& );
};

Content_Image PaintSheet( const Content_Colour& xGround, std::initializer_list<Painter> axPainters, int iFineness = 1 )
{
    Content_Image xSheet( iFineness * Content_Picture::SHEET_SIZE, iFineness * Content_Picture::SHEET_SIZE, xGround );
    for ( const auto& [xPicture, pfnPaint] : axPainters )
    {
        // A separate image lets each painter count from 0 and cuts off what runs over its edge,
        // before it could reach the next picture.
        Content_Image xImage( iFineness * int( xPicture.m_fWidth ), iFineness * int( xPicture.m_fHeight ), xGround );
        pfnPaint( xImage );
        xSheet.Paste( xImage, iFineness * int( xPicture.m_fLeft ), iFineness * int( xPicture.m_fTop ) );
    }
    return xSheet;
}

// The filter mixes clear texels into the edges of what is painted: each takes the colour of its painted neighbours, ring by ring.
void BleedUnderCutOut( Content_Image& xSheet )
{
    constexpr int RINGS = 8;
    const int iSize = xSheet.GetWidth();
    // Alpha can't tell what is done, since filled texels stay clear; these flags do. The sheet has
    // to be square, as iSize serves for both sides.
    std::vector<uint8_t> abDone( size_t( iSize ) * iSize );
    for ( int i = 0; i < iSize * iSize; ++i )
        abDone[i] = xSheet.At( i % iSize, i / iSize ).a > 0;
    for ( int iRing = 0; iRing < RINGS; ++iRing )
    {
        // Neighbours are looked up as they were before this ring. With the live flags a colour
        // would run on through the whole row in a single pass, in the order of the loop.
        const std::vector<uint8_t> abBefore = abDone;
        // Without the first and last rows, the eight neighbours stay within the sheet: the first
        // index looks back to 0, the last ahead to iSize * iSize - 1.
        for ( int i = iSize + 1; i < iSize * ( iSize - 1 ) - 1; ++i )
        {
            if ( abBefore[i] )
                continue;
            Content_Colour xSum = Content_Grey( 0 );
            float fNeighbours = 0;
            for ( const int iStep : { -iSize - 1, -iSize, -iSize + 1, -1, 1, iSize - 1, iSize, iSize + 1 } )
            {
                if ( abBefore[i + iStep] )
                {
                    xSum = xSum + xSheet.At( ( i + iStep ) % iSize, ( i + iStep ) / iSize );
                    ++fNeighbours;
                }
            }
            if ( fNeighbours > 0 )
            {
                // The sum divided by the count is the mean colour. Alpha stays 0, so the outline
                // doesn't grow.
                xSheet.At( i % iSize, i / iSize ) = xSum.Lit( 1 / fNeighbours ).WithAlpha( 0 );
                abDone[i] = true;
            }
        }
    }
}
}

Content_Image Content_PaintJoinery()
{
    return PaintSheet( SHEET_IRON, { { CONTENT_PICTURE_WINDOW, PaintWindow },
                                     { CONTENT_PICTURE_LIT_WINDOW, PaintLitWindow },
                                     { CONTENT_PICTURE_SHUTTER, PaintShutter },
                                     { CONTENT_PICTURE_LANTERN, PaintLantern },
                                     { CONTENT_PICTURE_LOG_END, PaintLogEnd },
                                     { CONTENT_PICTURE_LEADED, PaintLeadedGlass },
                                     { CONTENT_PICTURE_DOOR, PaintDoor },
                                     { CONTENT_PICTURE_CRATE, PaintCrate },
                                     { CONTENT_PICTURE_SHELLS, PaintShells },
                                     { CONTENT_PICTURE_CLOCK, PaintClock },
                                     { CONTENT_PICTURE_RUG, PaintRug },
                                     { CONTENT_PICTURE_INN_SIGN, PaintInnSign },
                                     { CONTENT_PICTURE_STAVES, PaintStaves } } );
}

// Snow lies on whatever the light reaches from above.
Content_Image Content_PaintSnowySprigs()
{
    Content_Image xSheet = Content_PaintSprigs();
    xSheet.Change( []( float fX, float fY, const Content_Colour& xTexel ) {
        // Clumps twice as wide as high, counted in the fine texels of the finished sheet. They
        // shift the threshold below, so that the snow has ragged edges.
        const float fClumps = Content_Noise{ 106 }.Fractal( fX / 14, fY / 7, 3 ) - 0.5f;
        // Green stands for brightness here: lighter texels turn white, dark ones stay bare. Clear
        // texels are changed as well, so the colours bled into them match the snow beside them,
        // while the alpha and thus the outline remain.
        return Content_Mix( xTexel, Content_Rgb( 0xC8D0D6 ), Content_SmoothStep( 0.3f, 0.42f, xTexel.g + 0.6f * fClumps ) )
            .WithAlpha( xTexel.a );
    } );
    return xSheet;
}

Content_Image Content_PaintSprigs()
{
    // The clear ground is green as well, for the texels that the bleeding doesn't reach.
    Content_Image xSheet = PaintSheet( Content_Rgb( 0x466036, 0 ),
                                       { { CONTENT_PICTURE_SPRUCE, PaintSpruce },
                                         { CONTENT_PICTURE_GROVE, PaintGrove },
                                         { CONTENT_PICTURE_BOUGH, PaintBough },
                                         { CONTENT_PICTURE_GRASS, PaintGrass },
                                         { CONTENT_PICTURE_FLOWERS, PaintFlowers } },
                                       SPRIGS_FINENESS );

    // A half-clear texel hides what is drawn behind it later, and would show the sky in its place.
    xSheet.Change( []( float, float, const Content_Colour& xTexel ) { return xTexel.WithAlpha( xTexel.a > 0.6f ? 1 : 0 ); } );
    // Only after the cut: the bleeding takes any alpha above 0 as painted, and before it the soft
    // edges would count as such and keep their colour.
    BleedUnderCutOut( xSheet );
    return xSheet;
}
