/*
 * Builds things piece by piece in centimetres, and paints the sheet of materials they share. Carve
 * and Lathe fill a tube with rings, Rod is a lathe with two of them, and Box makes its six faces
 * itself; all add to one mesh in metres and return the bench, so that calls can be chained. Mesh
 * and sheet meet in GetPanel: a piece takes its UVs from the same panel that PaintStuff fills for
 * its material.
 */
#include "People/Content_Workbench.h"

#include "People/Content_Skeleton.h"
#include "Toolkit/Content_Noise.h"

#include <utility>

namespace Content_People
{
namespace
{
// This gives 8 columns and 4 rows, so room for 32 materials.
constexpr int SHEET_SIZE = 256, PANEL_WIDTH = 32, PANEL_HEIGHT = 64;
constexpr float OVER_ANOTHER_HAT = 1.07f;

// How one material is painted. With headwear set, only the colour counts, and the hat's own
// painter does the rest.
struct Finish
{
    uint32_t m_uColour;
    float m_fGrainRound, m_fGrainAlong; // features across the panel
    float m_fRoughness;
    Headwear m_eHeadwear = BARE_HEAD;
};

// clang-format off
constexpr Finish s_axFinishes[] =
{
    { 0x6A4226, 14, 2, 0.7f },  { 0x96693A, 14, 2, 0.55f }, { 0x383B40, 3, 9, 0.5f },   { 0x85898C, 3, 9, 0.35f },
    { 0xB08F42, 3, 5, 0.3f },   { 0x3E2A20, 2, 24, 0.6f },  { 0x555C3A, 5, 9, 0.35f },  { 0x4A5236, 8, 10, 1.0f },
    { 0x94855A, 5, 9, 0.35f },  { 0x553A26, 6, 10, 0.45f }, { 0x7E7554, 9, 14, 0.4f },  { 0xCFC9B8, 9, 14, 0.2f },
    { 0x40606E, 2, 2, 0.5f },   { 0x858078, 7, 12, 0.7f },  { 0x566036, 14, 26, 0.8f }, { 0x4E120E, 5, 5, 0.8f },
    { 0x4E6E48, 12, 1, 0.6f },  { 0x557490, 12, 1, 0.6f },  { 0x573822, 12, 1, 0.6f },  { 0x68623A, 12, 1, 0.6f },
    { 0x666E69, 0, 0, 0, FIELD_CAP }, { 0x5F676C, 0, 0, 0, PEAKED_CAP }, { 0x545C5C, 0, 0, 0, RIMMED_HELMET },
    { 0x8A784A, 0, 0, 0, SIDE_CAP },  { 0x74663F, 0, 0, 0, PEAKED_CAP }, { 0x5C623C, 0, 0, 0, ROUND_HELMET },
    { 0x756A5E, 0, 0, 0, FUR_HAT },   { 0x625A3C, 0, 0, 0, WOOL_CAP },
};
// clang-format on
static_assert( std::size( s_axFinishes ) == NUMBER_OF_STUFFS );

// The number of the material picks its place, row by row: number 10 is in column 2 of row 1, at
// pixel 64, 64. The finishes must therefore stand in the order of the enum; the assertion checks
// only their count.
Panel GetPanel( Stuff eStuff )
{
    constexpr int COLUMNS = SHEET_SIZE / PANEL_WIDTH;
    return { SHEET_SIZE, eStuff % COLUMNS * PANEL_WIDTH, eStuff / COLUMNS * PANEL_HEIGHT, PANEL_WIDTH, PANEL_HEIGHT };
}

// Spreads the panel over the rings.
Content_Mesh Stretch( Tube xTube )
{
    // Rings share the panel evenly by their number, not by their distance: four get 0, 1/3, 2/3
    // and 1. There must be at least two, or this divides by zero.
    for ( size_t u = 0; u < xTube.m_axRings.size(); ++u )
        xTube.m_axRings[u].m_fAlong = float( u ) / float( xTube.m_axRings.size() - 1 );
    // Only NEAR will do, since the callers set only the first number of sides and leave the others
    // 0.
    return xTube.Make( NEAR );
}

void PaintStuff( Content_Image& xSheet, Stuff eStuff )
{
    const Finish& xFinish = s_axFinishes[eStuff];
    const Content_Colour xColour = Content_Rgb( xFinish.m_uColour );
    if ( xFinish.m_eHeadwear != BARE_HEAD )
        return PaintHeadwear( xSheet, GetPanel( eStuff ), xFinish.m_eHeadwear, xColour );

    Canvas xCanvas( GetPanel( eStuff ), xColour );
    xCanvas.Wash( [&]( float fRound, float fAlong ) {
        const float fGrain = Content_Noise{ eStuff }.Fractal( fRound * xFinish.m_fGrainRound, fAlong * xFinish.m_fGrainAlong, 2 );
        // Light falls from 1.1 at the front of a tube to 0.9 at its back; the grain varies around
        // that.
        return xColour.Lit( 1.1f - 0.2f * fRound + xFinish.m_fRoughness * ( fGrain - 0.5f ) );
    } );
    // On an eye the panel runs from the rim of the iris to its tip, so the dark end is the pupil.
    if ( eStuff >= GREEN_IRIS && eStuff <= OLIVE_IRIS )
        xCanvas.Band( 0.58f, 2, Content_Grey( 0.03f ) );
    xCanvas.PasteInto( xSheet );
}
}

Workbench& Workbench::Carve( Stuff eStuff, std::initializer_list<Slice> axSlices, float fSquareness )
{
    Tube xTube = { .m_xPanel = GetPanel( eStuff ), .m_aiSides = { 8 }, .m_fSquareness = fSquareness };
    // The quarter turn lays the ring's y along forward, so that its front and back become up and
    // down; both get the same half height.
    for ( const Slice& x : axSlices )
        xTube.m_axRings.push_back( { { At( 0, x.m_fUp, x.m_fForward ) * CM, Turn( 0, -90 ) },
                                     x.m_fHalfWidth * CM,
                                     x.m_fHalfHeight * CM,
                                     x.m_fHalfHeight * CM } );
    m_xThing.m_xMesh.Add( Stretch( xTube ) );
    return *this;
}

Workbench& Workbench::Lathe( Stuff eStuff, const Mireo_Vector_3& xStart, const Mireo_Vector_3& xAxis,
                             std::initializer_list<Turning> axProfile, int iSides )
{
    Tube xTube = { .m_xPanel = GetPanel( eStuff ), .m_aiSides = { iSides } };
    for ( const Turning& x : axProfile )
        xTube.m_axRings.push_back( { { At( 0, -x.m_fAlong * CM, 0 ) }, x.m_fRadius * CM, x.m_fRadius * CM, x.m_fRadius * CM } );

    // The top of the panel, which is the lighter, faces up unless the axis does.
    const Mireo_Vector_3 xFront = xAxis.Horizontal().MagnitudeSquared() > 0 ? At( 0, 1, 0 ) : At( 0, 0, 1 );
    m_xThing.m_xMesh.Add( Stretch( xTube ), { xStart * CM, Along( xAxis, xFront ) * Turn( 0, 0, -90 ) } );
    return *this;
}

Workbench& Workbench::Rod( Stuff eStuff, const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo, float fRadius, int iSides )
{
    // The axis may have any length, as the distances come from the profile.
    return Lathe( eStuff, xFrom, xTo - xFrom, { { 0, fRadius }, { ( xTo - xFrom ).Magnitude(), fRadius } }, iSides );
}

Workbench& Workbench::Box( Stuff eStuff, const Mireo_Vector_3& xCentre, const Mireo_Vector_3& xSize, float fPitch )
{
    constexpr int s_aaiFaces[][4] = { { 0, 2, 3, 1 }, { 4, 5, 7, 6 }, { 0, 1, 5, 4 },
                                      { 2, 6, 7, 3 }, { 0, 4, 6, 2 }, { 1, 3, 7, 5 } };
    // Halved, as the box is made from its centre. It is tilted about that centre below, before it
    // is moved into place.
    const Mireo_AABB xBox = Mireo_AABB::FromCentre( {}, xSize * ( CM / 2 ) );
    Content_Mesh xMesh;
    for ( const auto& aiCorners : s_aaiFaces )
    {
        std::array<Content_Vertex, 4> axCorners;
        // Each face shows the whole panel, its corners going round from 0, 0 by way of 0, 1 and 1,
        // 1 to 1, 0.
        for ( int i = 0; i < 4; ++i )
            axCorners[i] = { xBox.GetCorner( aiCorners[i] ), GetPanel( eStuff ).GetUV( float( i / 2 ), i == 1 || i == 2 ) };
        xMesh.AddPolygon( axCorners );
    }
    m_xThing.m_xMesh.Add( xMesh, { xCentre * CM, Turn( 0, fPitch ) } );
    return *this;
}

Workbench& Workbench::Hat( Stuff eStuff, Headwear eHeadwear, Detail eDetail )
{
    m_xThing.m_xMesh.Add( MakeHeadwear( eHeadwear, GetPanel( eStuff ), eDetail, OVER_ANOTHER_HAT ) );
    return *this;
}

Workbench& Workbench::Muzzle( float fUp, float fForward )
{
    m_xThing.m_xMuzzle = At( 0, fUp, fForward ) * CM;
    return *this;
}

Workbench& Workbench::Move( const Mireo_Vector_3& xBy, const Mireo_Quat& xTurn )
{
    // The mesh is taken out first, so that the turned copy replaces it and does not join it. The
    // muzzle is not moved along.
    m_xThing.m_xMesh.Add( std::exchange( m_xThing.m_xMesh, {} ), { xBy * CM, xTurn } );
    return *this;
}

Content_Image PaintThings()
{
    Content_Image xSheet( SHEET_SIZE, SHEET_SIZE, Content_Grey( 0.3f ) );
    for ( int iStuff = 0; iStuff < NUMBER_OF_STUFFS; ++iStuff )
        PaintStuff( xSheet, Stuff( iStuff ) );
    return xSheet;
}
}
