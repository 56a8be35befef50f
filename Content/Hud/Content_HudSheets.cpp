/*
 * Paints the HUD's four sheets from vector shapes, typeface glyphs and signs, and hands each
 * finished image to the output. Every sheet starts clear, and its painters fill regions that
 * Tovak_HUD_Sheets gives as shares of the sheet. On the two sheets of 1024 texels a Cell turns
 * such a region into an origin in texels; signs take the region as it is and so serve the smaller
 * sheets as well. Later fills lie over earlier ones, so the order within one region matters, while
 * the four sheets don't depend on each other.
 */
#include "Hud/Content_Hud.h"

#include "Content_Output.h"
#include "Hud/Content_Signs.h"
#include "Toolkit/Content_Typeface.h"

#include <climits>
#include <set>

namespace
{
using Shape = Content_Shape;
using Sheets = Tovak_HUD_Sheets;

constexpr int SHEET_SIZE = 1024;                          // at 1920 x 1080 about a texel to the pixel
constexpr int ICON_SHEET_SIZE = 512;                      // of items and the radar: each is drawn smaller than its part of this
constexpr float SHEET_RIM = 1.6f;                         // texels
constexpr Content_Colour SHEET_WHITE = Content_Grey( 1 ); // for what the program colours
constexpr Content_Colour SHEET_ALARM = Content_Rgb( 0xFF3A24 );
constexpr Content_Colour SHEET_NEAR_MISS = Content_Rgb( 0xFFEC3C ); // snow shines through the disc: white would look like it

// One region of a sheet, with the origin at a point of it. Units are texels.
class Content_HudSheets_Cell
{
public:
    // The origin is a share of the region: { 0.5f, 0.5f } is its middle, { 0.5f, 1 } the middle of
    // its bottom edge and {} its top left corner. The scale is SHEET_SIZE and not the image's own
    // width, so a cell fits only sheets of 1024 texels; on one of 512 it would land at twice the
    // distance.
    Content_HudSheets_Cell( Content_Image& xSheet, const Tovak_HUD_Rect& xRegion, Mireo_Vector_2 xOrigin = { 0.5f, 0.5f } )
        : m_fWidth( xRegion.w * SHEET_SIZE ), m_fHeight( xRegion.h * SHEET_SIZE ),
          m_xSheet( xSheet ), m_xOrigin{ xRegion.x * SHEET_SIZE + xOrigin.x * m_fWidth,
                                         xRegion.y * SHEET_SIZE + xOrigin.y * m_fHeight }
    {
    }

    // The shape comes by value, so moving it to the origin leaves the caller's copy in place to be
    // painted again in another cell.
    void Fill( Shape xShape, const Content_Colour& xColour ) const { m_xSheet.Fill( xShape.Move( m_xOrigin ), xColour ); }
    void FillWithRim( Shape xShape, const Content_Colour& xColour, float fRim = SHEET_RIM ) const
    {
        Content_PaintWithRim( m_xSheet, xShape.Move( m_xOrigin ), xColour, fRim );
    }
    // An inset of 3 leaves three texels clear along each side; a negative one reaches past the
    // region.
    Shape Box( float fInset, float fCornerRadius = 0 ) const // of a cell whose origin is its middle
    {
        return Shape().Rectangle( fInset - m_fWidth / 2, fInset - m_fHeight / 2, m_fWidth / 2 - fInset, m_fHeight / 2 - fInset,
                                  fCornerRadius );
    }

    // These must stay declared before m_xOrigin: members are initialised in the order of their
    // declaration, and the origin is worked out from both.
    const float m_fWidth, m_fHeight;

private:
    // Held by reference, so the sheet must outlive the cell.
    Content_Image& m_xSheet;
    const Mireo_Vector_2 m_xOrigin;
};
using Cell = Content_HudSheets_Cell;
}

static Content_Image Content_HudSheets_Blank( int iSize = SHEET_SIZE )
{
    // Clear texels still carry the colour of ink, which is what texture filtering mixes in along
    // the edges of the things painted here.
    return Content_Image( iSize, iSize, CONTENT_INK.WithAlpha( 0 ) );
}

// Each tick is drawn at the top and turned clockwise about the origin. Counting from 1 puts the
// last tick at the full turn, back at the top, so iSkipEvery also leaves that one out: 24 ticks
// with 6 skipped lose those at 90, 180, 270 and 360 degrees. INT_MAX is beyond any count and skips
// none; 0 would divide by zero.
static Shape Content_HudSheets_Ticks( int iNumber, float fInner, float fOuter, float fWidth, int iSkipEvery = INT_MAX )
{
    Shape xTicks;
    for ( int i = 1; i <= iNumber; ++i )
    {
        if ( i % iSkipEvery != 0 )
        {
            xTicks.Add( Shape()
                            .Rectangle( -fWidth / 2, -fOuter, fWidth / 2, -fInner )
                            .Turn( Mireo_Maths::Deg360 * float( i ) / float( iNumber ) ) );
        }
    }
    return xTicks;
}

// Angles in degrees, clockwise from the right.
static Shape Content_HudSheets_Arc( float fInner, float fOuter, float fFrom, float fTo )
{
    constexpr int STEPS = 8;
    // Nine points lie on each edge. The outer ones fill 0 to 8 forwards and the inner ones 17 down
    // to 9, so the outline goes out along one edge and back along the other without crossing
    // itself.
    std::array<Mireo_Vector_2, 2 * STEPS + 2> axCorners;
    for ( int i = 0; i <= STEPS; ++i )
    {
        const float fAngle = Mireo_Maths::DegToRad( Content_Mix( fFrom, fTo, float( i ) / STEPS ) );
        axCorners[i] = Content_Polar( fAngle, fOuter );
        axCorners[2 * STEPS + 1 - i] = Content_Polar( fAngle, fInner );
    }
    return Shape().Polygon( axCorners );
}

// The health bar lies beneath it, and is seen through a slit.
static void Content_HudSheets_PaintDisc( Content_Image& xSheet )
{
    const Cell xDisc( xSheet, Sheets::COMPASS_DISC );
    const float fSize = xDisc.m_fWidth;
    // A positive inset makes the slit smaller, a negative one larger. The panel's hole has inset
    // 1, and the brass frame runs from -1 to 1.5, so it covers the cut edge from both sides and no
    // gap shows between them.
    const auto fnSlit = [&]( float fInset ) {
        return Shape().Rectangle( -0.27f * fSize + fInset, -0.22f * fSize + fInset, -0.09f * fSize - fInset,
                                  0.19f * fSize - fInset );
    };
    xDisc.Fill( Shape().Circle( {}, 123 ).Cut( fnSlit( 1 ) ), CONTENT_PANEL );
    xDisc.Fill( Shape().Ring( {}, 119, 3 ), CONTENT_BRASS );
    xDisc.Fill( Shape().Ring( {}, 89, 1.5f ), CONTENT_BRASS.WithAlpha( 0.4f ) );
    xDisc.Fill( fnSlit( -1 ).Cut( fnSlit( 1.5f ) ), CONTENT_BRASS );
    for ( const float fShare : { 0.25f, 0.5f, 0.75f } )
    {
        // The slit is 0.19 + 0.22 = 0.41 of the disc high and begins at -0.22, so the mark for a
        // half lies at 0.205 - 0.22 = -0.015, just above the disc's middle.
        const float fY = ( 0.41f * fShare - 0.22f ) * fSize;
        xDisc.Fill( Shape().Rectangle( -0.265f * fSize, fY - 1, -0.095f * fSize, fY + 1 ), CONTENT_INK.WithAlpha( 0.55f ) );
    }

    Cell( xSheet, Sheets::HEALTH_LEFT ).Fill( Shape().Rectangle( -5, -5, 5, 5 ), Content_Rgb( 0x9CFF5A ) );
    Cell( xSheet, Sheets::HEALTH_LOST ).Fill( Shape().Rectangle( -5, -5, 5, 5 ), Content_Rgb( 0x700A04 ) );
}

static void Content_HudSheets_PaintRose( Content_Image& xSheet )
{
    const Cell xRose( xSheet, Sheets::COMPASS_ROSE );
    // The brass ticks stand 15 degrees apart and leave out the four main points. Of the eight
    // paper ones only the odd remain, at 45, 135, 225 and 315 degrees; they are wider and longer,
    // and cover the brass ticks beneath them.
    xRose.Fill( Content_HudSheets_Ticks( 24, 108, 118, 2.2f, 6 ), CONTENT_BRASS );
    xRose.Fill( Content_HudSheets_Ticks( 8, 99, 118, 3, 2 ), CONTENT_PAPER );

    const Content_Typeface xFace( CONTENT_FACE_SERIF_BOLD );
    float fAngle = 0;
    for ( const std::u16string_view wszPoint : { u"N", u"E", u"S", u"W" } )
    {
        // Moved out first and turned afterwards, so each letter travels round the disc with its
        // top outwards. The other way about, all four would land in the same place.
        xRose.Fill( xFace.WriteCentred( wszPoint, { 30 } ).Move( { 0, -95 } ).Turn( fAngle ),
                    fAngle == 0 ? CONTENT_LAMPLIGHT : CONTENT_PAPER );
        fAngle += Mireo_Maths::Deg90;
    }
}

// The origin is the middle of the region's bottom edge. The hand starts half its width above that
// and ends two texels below the top, narrowing to a third: one 6 wide runs from 3 texels above the
// bottom and is 2 wide at its tip.
static void Content_HudSheets_PaintHand( Content_Image& xSheet, const Tovak_HUD_Rect& xRegion, float fWidth,
                                         const Content_Colour& xColour )
{
    const Cell xHand( xSheet, xRegion, { 0.5f, 1 } );
    xHand.Fill( Shape().Taper( { 0, -fWidth / 2 }, { 0, 2 - xHand.m_fHeight }, fWidth, fWidth / 3 ), xColour );
}

// The arcs are centred on the top left corner of their regions, so their angles must stay between
// 0 and 90 degrees to lie inside. The first spans 1 to 35 degrees. The second spans only 3 to 33,
// which leaves room for its rim: at radius 90 its edge is 4.7 texels below the region's top, and
// the rim takes 1.6.
static void Content_HudSheets_PaintDirections( Content_Image& xSheet )
{
    constexpr float MIDDLE = 18; // degrees
    Cell( xSheet, Sheets::HIT_MARKER, {} ).Fill( Content_HudSheets_Arc( 22, 124, MIDDLE - 17, MIDDLE + 17 ), SHEET_ALARM );
    Cell( xSheet, Sheets::NEAR_MISS_MARKER, {} )
        .FillWithRim( Content_HudSheets_Arc( 90, 122, MIDDLE - 15, MIDDLE + 15 ), SHEET_NEAR_MISS );

    // It points up and lies wholly above the origin, the middle of its cell. Both pointers use the
    // same outline and differ in colour alone.
    const Shape xDart = Shape().Polygon( { { 0, -33 }, { 17, -2 }, { 0, -9 }, { -17, -2 } } );
    Cell( xSheet, Sheets::FIRST_POINTER ).FillWithRim( xDart, CONTENT_LAMPLIGHT );
    Cell( xSheet, Sheets::SECOND_POINTER ).FillWithRim( xDart, CONTENT_STEEL );
}

// The arms' regions share their corners, which stay clear.
static void Content_HudSheets_PaintCrosshair( Content_Image& xSheet )
{
    Shape xArms;
    for ( int i = 0; i < 4; ++i )
    {
        // Turn acts on all that has been gathered so far. Each pass adds an arm on the right and
        // then turns the lot by a quarter, so after four passes the first arm has come full circle
        // and the others stand at the remaining quarters. The bar reaches 27, one texel into the
        // arc that begins at 26, which joins the two.
        xArms.Add( Content_HudSheets_Arc( 26, 31, -22, 22 ) ).Rectangle( 17, -2.4f, 27, 2.4f ).Turn( Mireo_Maths::Deg90 );
    }
    // The top arm's region gives the full width and the left arm's the full height, so this frames
    // all four arms about one middle.
    const Tovak_HUD_Rect xWhole = { Sheets::CROSSHAIR_TOP.x, Sheets::CROSSHAIR_TOP.y, Sheets::CROSSHAIR_TOP.w,
                                    Sheets::CROSSHAIR_LEFT.h };
    constexpr float RIM = 2.4f;               // as wide as the corners allow
    for ( int iCoat = 0; iCoat < 3; ++iCoat ) // it is small, and often on a pale wall
    {
        Cell( xSheet, xWhole ).FillWithRim( xArms, SHEET_WHITE, RIM );
    }
    Cell( xSheet, Sheets::CROSSHAIR_DOT ).FillWithRim( Shape().Circle( {}, 3.4f ), SHEET_WHITE );
}

static void Content_HudSheets_PaintBadges( Content_Image& xSheet )
{
    // The emblem is placed in texels from the badge's middle and isn't scaled to the region, so a
    // change to the region's size calls for new coordinates. It is one shape, so the rim follows
    // its outline as a whole.
    const auto fnPaint = [&]( const Tovak_HUD_Rect& xRegion, const Content_Colour& xColour, const Shape& xEmblem ) {
        const Cell xBadge( xSheet, xRegion );
        xBadge.Fill( xBadge.Box( 1, 5 ), xColour.Lit( 0.6f ) );
        xBadge.FillWithRim( xEmblem, CONTENT_PAPER );
    };
    fnPaint( Sheets::GERMAN_BADGE, CONTENT_MOSS,
             Shape().Polygon( { { 0, -40 }, { 56, 16 }, { 56, 40 }, { 0, -8 }, { -56, 40 }, { -56, 16 } } ) );
    fnPaint( Sheets::RUSSIAN_BADGE, CONTENT_RUST, Content_HudSheets_Ticks( 12, 27, 42, 7 ).Circle( {}, 20 ) );
}

// Drawn upright about its dial, and laid on its side.
static void Content_HudSheets_PaintBomb( Content_Image& xSheet )
{
    // This origin is the centre of the dial, and the shapes below are placed around it.
    const Cell xBomb( xSheet, Sheets::BOMB_DIAL, { 0.5625f, 0.4670659f } );
    // A quarter turn clockwise: what is drawn to the right ends up below, and what is drawn at the
    // top ends up on the right.
    const auto fnLaid = []( Shape xShape ) { return xShape.Turn( Mireo_Maths::Deg90 ); };
    // The sticks are 62 wide and 66 apart, which leaves 4 texels between them. Together they span
    // -96 to 98, and the bands painted next go 5 further on both sides.
    for ( const float fTop : { -96.0f, -30.0f, 36.0f } )
    {
        xBomb.FillWithRim( fnLaid( Shape().Rectangle( -250, fTop, 250, fTop + 62, 14 ) ), CONTENT_RUST.Lit( 0.85f ) );
        xBomb.Fill( fnLaid( Shape().Rectangle( -238, fTop + 9, 238, fTop + 18, 4 ) ), CONTENT_PAPER.WithAlpha( 0.2f ) );
    }
    xBomb.FillWithRim( fnLaid( Shape().Rectangle( -205, -101, -170, 103, 4 ).Rectangle( 170, -101, 205, 103, 4 ) ),
                       CONTENT_INK.Lit( 3 ) );
    // The dial covers the sticks and bands, so it must come after them. The paper disc, 13 smaller
    // in radius, leaves a brass ring uncovered. Circles and these ticks look the same after a
    // quarter turn, and so do without fnLaid.
    xBomb.FillWithRim( Shape().Circle( {}, 138 ), CONTENT_BRASS );
    xBomb.FillWithRim( Shape().Circle( {}, 125 ), CONTENT_PAPER );
    xBomb.Fill( Content_HudSheets_Ticks( 60, 113, 121, 2 ).Add( Content_HudSheets_Ticks( 12, 103, 121, 4.5f ) ).Circle( {}, 10 ),
                CONTENT_INK );

    const Content_Typeface xFace( CONTENT_FACE_SERIF_BOLD );
    float fAngle = -Mireo_Maths::Deg90;
    for ( const std::u16string_view wszMinutes : { u"0", u"15", u"30", u"45" } )
    {
        // Polar angles start at the right, so -90 degrees puts the 0 at the top of the upright
        // drawing, and laying it down brings it to the right. The 11 texels downwards centre a
        // numeral of size 30 on its point. Unlike the letters of the rose, the numerals all face
        // the same way.
        xBomb.Fill(
            fnLaid( xFace.WriteCentred( wszMinutes, { 30 } ).Move( Content_Polar( fAngle, 79 ) + Mireo_Vector_2{ 0, 11 } ) ),
            CONTENT_INK );
        fAngle += Mireo_Maths::Deg90;
    }
    Content_HudSheets_PaintHand( xSheet, Sheets::BOMB_HAND, 12, CONTENT_RUST );
}

static Content_Image Content_HudSheets_PaintPanels()
{
    Content_Image xSheet = Content_HudSheets_Blank();
    Content_HudSheets_PaintDisc( xSheet );
    Content_HudSheets_PaintRose( xSheet );
    Content_HudSheets_PaintHand( xSheet, Sheets::SECONDS_HAND, 3.5f, CONTENT_LAMPLIGHT.WithAlpha( 0.8f ) );
    Content_HudSheets_PaintHand( xSheet, Sheets::MINUTES_HAND, 6, CONTENT_PAPER );
    Content_HudSheets_PaintHand( xSheet, Sheets::HOURS_HAND, 8, CONTENT_PAPER );
    Content_HudSheets_PaintDirections( xSheet );
    Content_HudSheets_PaintCrosshair( xSheet );
    Content_HudSheets_PaintBadges( xSheet );
    Content_HudSheets_PaintBomb( xSheet );

    const Tovak_HUD_Rect& xPanel = Sheets::HEART_PANEL;
    // The heart panel is painted in texels of whatever image it is given, so the shares are
    // multiplied out here.
    Content_PaintHeartPanel( xSheet,
                             { xPanel.x * SHEET_SIZE, xPanel.y * SHEET_SIZE, xPanel.w * SHEET_SIZE, xPanel.h * SHEET_SIZE } );
    const Cell xPen( xSheet, Sheets::HEART_PEN );
    // One texel beyond the region on every side, so that its border is solid ink with no softened
    // edge.
    xPen.Fill( xPen.Box( -1 ), CONTENT_INK );

    // One figure serves both orders. Assigning the accent replaces the arrow with the two bars, so
    // the first order must be painted before that.
    Content_Sign xOrder = { { 60, 60 },
                            Shape().Circle( { 20, 10 }, 7 ).Rectangle( 9, 19, 31, 40, 4 ).Rectangle( 13, 38, 27, 58, 2 ) };
    xOrder.m_xAccent = Shape().Rectangle( 35, 26, 46, 34 ).Polygon( { { 45, 17 }, { 59, 30 }, { 45, 43 } } );
    xOrder.Paint( xSheet, Sheets::ORDER_TO_FOLLOW );
    xOrder.m_xAccent = Shape().Rectangle( 38, 18, 45, 42 ).Rectangle( 50, 18, 57, 42 );
    xOrder.Paint( xSheet, Sheets::ORDER_TO_WAIT );
    return xSheet;
}

// Laid out on a plan of 280 x 138 and stretched to the given rectangle, separately in each
// direction. Scaling comes before moving, as otherwise the position would be scaled too. The rim's
// width isn't scaled and stays the same in texels at any size.
void Content_PaintHeartPanel( Content_Image& xImage, const Tovak_HUD_Rect& xTexels )
{
    const auto fnPlaced = [&]( Shape xShape ) {
        return xShape.Scale( xTexels.w / 280, xTexels.h / 138 ).Move( { xTexels.x, xTexels.y } );
    };
    Content_PaintWithRim( xImage, fnPlaced( Shape().Rectangle( 3, 3, 277, 135, 9 ) ), CONTENT_BRASS, SHEET_RIM );
    xImage.Fill( fnPlaced( Shape().Rectangle( 8, 8, 272, 130, 5 ) ), CONTENT_PAPER.Lit( 0.92f ) );

    // The lines are gathered into one shape and filled once, so the faint colour isn't laid on
    // twice where they cross. They stand 24.5 apart both ways and stop near 213, which leaves the
    // right of the panel to the heart and the knob.
    Shape xGrid;
    for ( int i = 0; i < 9; ++i )
    {
        xGrid.Rectangle( 16 + 24.5f * float( i ), 8, 17.5f + 24.5f * float( i ), 130 );
    }
    for ( int i = 0; i < 5; ++i )
    {
        xGrid.Rectangle( 8, 27.5f + 24.5f * float( i ), 213, 29 + 24.5f * float( i ) );
    }
    xImage.Fill( fnPlaced( xGrid ), CONTENT_RUST.WithAlpha( 0.22f ) );
    xImage.Fill( fnPlaced( Shape().Circle( { 264, 70 }, 7 ) ), CONTENT_INK );
    xImage.Fill( fnPlaced( Shape()
                               .Circle( { 238, 28 }, 8 )
                               .Circle( { 252, 28 }, 8 )
                               .Polygon( { { 231.5f, 33 }, { 258.5f, 33 }, { 245, 47 } } ) ),
                 CONTENT_RUST );
}

// A round is 12 texels high, below a head of 16.
static void Content_HudSheets_PaintMagazine( Content_Image& xSheet )
{
    constexpr int ROUNDS = 5;
    // The magazine is measured from its middle and the rounds from the top of their region, hence
    // the move by half the height below: it gives the faint places and the bright rounds the same
    // distance from the top.
    const Cell xMagazine( xSheet, Sheets::MAGAZINE ), xRounds( xSheet, Sheets::GetRounds( ROUNDS ), { 0.5f, 0 } );
    xMagazine.Fill( xMagazine.Box( 3, 7 ), CONTENT_PANEL );
    xMagazine.Fill( xMagazine.Box( 5, 5 ).Cut( xMagazine.Box( 7.5f, 3 ) ), CONTENT_BRASS );
    for ( int i = 0; i < ROUNDS; ++i )
    {
        // The first round is centred at 16 + 12 / 2 = 22 and the last at 70. A case is only 8.4
        // high, so the borders between rounds, such as 28, fall in the gap from 26.2 to 29.8 and a
        // cut there touches neither.
        const float fY = 22 + 12 * float( i );
        const Shape xCase = Shape().Rectangle( -32, fY - 4.2f, 12, fY + 4.2f, 1 ),
                    xBullet = Shape().Taper( { 14, fY }, { 31, fY }, 6.5f, 2 );
        xMagazine.Fill( Shape( xCase ).Add( xBullet ).Move( { 0, -xMagazine.m_fHeight / 2 } ), CONTENT_PAPER.WithAlpha( 0.12f ) );
        xRounds.Fill( xCase, CONTENT_LAMPLIGHT );
        xRounds.Fill( xBullet, CONTENT_PAPER );
    }
}

static Content_Image Content_HudSheets_PaintGuns()
{
    Content_Image xSheet = Content_HudSheets_Blank();
    std::set<std::pair<float, float>> xPainted; // some weapons share a picture: the first of them gives it
    for ( int iType = 0; iType < TOVAK_NUMBER_OF_ITEM_TYPES; ++iType )
    {
        const Tovak_HUD_Picture xPicture = Sheets::GetWeapon( Tovak_Item_Type{ iType } );
        // The sheet is tested first, so that places on other sheets don't enter the set. Regions
        // count as the same when their corners are exactly equal, and emplace reports true only
        // for the first of them.
        if ( xPicture.m_eSheet == TOVAK_SHEET_GUNS && xPainted.emplace( xPicture.m_xRegion.x, xPicture.m_xRegion.y ).second )
        {
            Content_GetItemSign( Tovak_Item_Type{ iType } ).Paint( xSheet, xPicture.m_xRegion );
        }
    }
    for ( int iPosture = 0; iPosture < std::ssize( Sheets::POSTURES ); ++iPosture )
    {
        Content_GetPostureSign( iPosture ).Paint( xSheet, Sheets::POSTURES[iPosture].m_xRegion );
    }
    Content_GetWallHugSign().Paint( xSheet, Sheets::WALL_HUG.m_xRegion );
    Content_HudSheets_PaintMagazine( xSheet );

    // The size of the drawing comes first, then the main shape, then the accent: here a camera,
    // with one arrow up and one down.
    const Content_Sign xCamera = {
        { 46, 34 },
        Shape().Rectangle( 0, 7, 22, 27, 3 ).Polygon( { { 21, 17 }, { 31, 9 }, { 31, 25 } } ),
        Shape().Polygon( { { 34, 14 }, { 40, 3 }, { 46, 14 } } ).Polygon( { { 34, 20 }, { 40, 31 }, { 46, 20 } } )
    };
    xCamera.Paint( xSheet, Sheets::CAMERA_DISTANCE );
    return xSheet;
}

static Content_Image Content_HudSheets_PaintItems()
{
    // Keeps a tenth of the region clear on each side, which separates neighbours when the sheet is
    // filtered. A region 0.25 wide gives a picture 0.2 wide, starting 0.025 further in.
    const auto fnInner = []( const Tovak_HUD_Rect& x ) {
        return Tovak_HUD_Rect{ x.x + x.w / 10, x.y + x.h / 10, x.w * 0.8f, x.h * 0.8f };
    };
    Content_Image xSheet = Content_HudSheets_Blank( ICON_SHEET_SIZE );
    for ( const Tovak_Item_Type eType :
          { TOVAK_ITEM_BOMB, TOVAK_ITEM_MEDKIT, TOVAK_ITEM_ROCK, TOVAK_ITEM_BINOCULARS, TOVAK_ITEM_TNT,
            TOVAK_ITEM_TRIPWIRE_GRENADE, TOVAK_ITEM_BANDAGE, TOVAK_ITEM_FOODCRATE } )
    {
        Content_GetItemSign( eType ).Paint( xSheet, fnInner( Sheets::GetItem( eType ) ) );
    }
    Content_GetItemSign( TOVAK_ITEM_DOGTAG ).Paint( xSheet, fnInner( Sheets::GetPickup( TOVAK_ITEM_DOGTAG ).m_xRegion ) );
    Content_GetHeadSign().Paint( xSheet, fnInner( Sheets::HEAD ) );
    // Head and grass share the whole region, without a margin. The grass must come second, to
    // stand in front of the head.
    for ( int iLevel = 0; iLevel < 4; ++iLevel )
    {
        Content_GetHeadSign().Paint( xSheet, Sheets::GetConcealment( iLevel ) );
        Content_GetGrassSign( iLevel ).Paint( xSheet, Sheets::GetConcealment( iLevel ) );
    }
    return xSheet;
}

static Content_Image Content_HudSheets_PaintRadar()
{
    Content_Image xSheet = Content_HudSheets_Blank( ICON_SHEET_SIZE );
    for ( const Tovak_Item_Type eType :
          { TOVAK_ITEM_AMMO_RIFLE, TOVAK_ITEM_ROCKET, TOVAK_ITEM_STICK_GRENADE, TOVAK_ITEM_MEDKIT, TOVAK_ITEM_PINEAPPLE_GRENADE,
            TOVAK_ITEM_TNT, TOVAK_ITEM_MP40, TOVAK_ITEM_MACHGUN, TOVAK_ITEM_P38, TOVAK_ITEM_DP28, TOVAK_ITEM_MG42,
            TOVAK_ITEM_ROCKET_LAUNCHER, TOVAK_ITEM_ONESHOT_LAUNCHER, TOVAK_ITEM_MAUSER_SCOPE, TOVAK_ITEM_DOGTAG } )
    {
        // The item gives both the sign and, through GetPickupRadarIcon, its place. Two types in
        // this list with the same icon would be painted on top of each other.
        Content_GetItemSign( eType ).Paint( xSheet, Sheets::GetRadarIcon( Sheets::GetPickupRadarIcon( eType ) ) );
    }

    // Shapes are given about the origin and moved to the middle of a drawing of 60 x 60, so they
    // must stay within 30 of it to fit.
    const auto fnPaint = [&]( const Tovak_HUD_Rect& xRegion, Shape xShape ) {
        Content_Sign{ { 60, 60 }, xShape.Move( { 30, 30 } ) }.Paint( xSheet, xRegion );
    };
    fnPaint( Sheets::GetRadarIcon( Sheets::RADAR_PLAYER ), Shape().Polygon( { { 0, -17 }, { 12, 13 }, { 0, 6 }, { -12, 13 } } ) );
    fnPaint( Sheets::GetRadarIcon( Sheets::RADAR_TARGET ),
             Content_HudSheets_Ticks( 4, 10, 22, 3 ).Ring( {}, 15, 3.5f ).Circle( {}, 4 ) );
    fnPaint( Sheets::GetRadarIcon( Sheets::RADAR_CHARGE ), Content_HudSheets_Ticks( 8, 0, 22, 5 ).Circle( {}, 13 ) );
    fnPaint( Sheets::GetRadarIcon( Sheets::RADAR_OTHER ), Shape().Circle( {}, 9 ) );
    // The drawing uses the full width from -30 to 30; the gap from 2 to 8 keeps its halves apart.
    fnPaint( Sheets::BAD_CONNECTION, Shape()
                                         .Rectangle( -30, -2.5f, -18, 2.5f )
                                         .Rectangle( -20, -12, -6, 12, 3 )
                                         .Rectangle( -6, -8, 2, -4 )
                                         .Rectangle( -6, 4, 2, 8 )
                                         .Rectangle( 8, -12, 20, 12, 3 )
                                         .Rectangle( 18, -2.5f, 30, 2.5f ) );
    return xSheet;
}

void Content_WriteHudSheets( Content_Output& xOutput )
{
    // The file and the painter must be of the same sheet, as nothing here checks it. DXT5 stores
    // two key colours for each block of 4 x 4 texels, so fine coloured detail comes out coarser on
    // the sheets that use it.
    xOutput.WriteTexture( Sheets::FILES[TOVAK_SHEET_PANELS], Content_HudSheets_PaintPanels(), CONTENT_TEXTURE_ARGB );
    xOutput.WriteTexture( Sheets::FILES[TOVAK_SHEET_GUNS], Content_HudSheets_PaintGuns(), CONTENT_TEXTURE_DXT5 );
    xOutput.WriteTexture( Sheets::FILES[TOVAK_SHEET_ITEMS], Content_HudSheets_PaintItems(), CONTENT_TEXTURE_DXT5 );
    xOutput.WriteTexture( Sheets::FILES[TOVAK_SHEET_RADAR], Content_HudSheets_PaintRadar(), CONTENT_TEXTURE_ARGB );
}
