/*
 * Puts the sawmill's fixed scenery on the land it is given: buildings and props from a table,
 * fences, walls and ropes, then wood, undergrowth and groves scattered by chance.
 * Content_BuildSawmill runs all the helpers, which keep no state of their own and add what they
 * make through the land. Many places come from the constants in Content_SawmillPlan.h, which the
 * opening cutscene uses too, so both move together. Random generators and noise have fixed seeds,
 * so the same plants come up again. IsFree and GetMostHeight keep the wood off the ways and below
 * the lines of sight.
 */
#include "Sawmill/Content_SawmillPlan.h"

#include "Dynamics/Mireo_Collision_Object.h"
#include "Levels/Content_Boundary.h"
#include "Levels/Content_Buildings.h"
#include "Levels/Content_Plants.h"
#include "Levels/Content_Props.h"
#include "Levels/Content_Rock.h"
#include "Levels/Content_Woods.h"
#include "Sawmill/Content_Sawmill.h"
#include "Sawmill/Content_SawmillBuildings.h"
#include "Toolkit/Content_Noise.h"

// Whatever has a turn of 0 faces south; 90 faces west, 180 north, 270 east.

namespace
{
const Content_House BARRACKS = { 13,
                                 6.5f,
                                 2.8f,
                                 { CONTENT_SURFACE_WOOD, { 0.8f, 0.76f, 0.74f, 1 } },
                                 false,
                                 CONTENT_ROOF_HALF_HIPPED,
                                 CONTENT_OLD_TILES,
                                 Content_Grey( 0.6f ),
                                 CONTENT_INTERIOR_HOME,
                                 { "wdww", "w", ".d..", "w" } };

// clang-format off
constexpr Content_Prop s_axProps[] =
{
    { Content_AddSawHall,          CONTENT_SAW_HALL,      0 },
    { Content_AddWaterTower,       CONTENT_WATER_TOWER,   0 },
    { Content_AddDryingShed,       CONTENT_DRYING_SHED, 180 },
    { Content_AddDam,              CONTENT_LOCK,          0 },
    { Content_AddSearchlightStand, CONTENT_SEARCHLIGHT,   0 },
    { Content_AddRoadblock,        { -119.6f, -11 },     90 },
    { Content_AddRoadblock,        { 119.6f, -32.7f },  270 },

    // Between the wood and the yard.
    { Content_AddLogStack,    { -34,    10 },     8 },
    { Content_AddLogStack,    { -33,    15.5f },  2 },
    { Content_AddLogStack,    { -25,    17 },    96 },
    { Content_AddLogStack,    { -30,    -9.5f }, -6 },
    { Content_AddLogStack,    { -20,    24 },     4 },
    { Content_AddLogStack,    { -46,     5 },    12 },
    { Content_AddPlankStack,  { -14,     7 },    92 },
    { Content_AddPlankStack,  { -15.5f, -9.5f },  5 },
    { Content_AddPlankStack,  {   9,    -9.5f }, -4 },
    { Content_AddPlankStack,  {  14.5f, -9.8f },  3 },
    { Content_AddPlankStack,  {  11,   -11.8f }, 88 },
    { Content_AddPlankStack,  {  27,     7 },    94 },
    { Content_AddPlankStack,  {  30,    13 },    90 },
    { Content_AddPlankStack,  {  33,   -14 },     8 },
    { Content_AddPlankStack,  {  28,   -20 },    -5 },
    { Content_AddWoodpile,    { -17,   -24 },    10 },
    { Content_AddCart,        {  20,   -15 },   160 },
    { Content_AddCrates,      {  52,     2 },     0 },
    { Content_AddCrates,      {  57,    17 },    30 },
    { Content_AddBarrels,     {  40,     9 },     0 },
    { Content_AddBarrels,     {  70,   -12 },    20 },
    { Content_AddHighSandbags,{  43.9f,  6 },    90 },
    { Content_AddHighSandbags,{  74,   -19 },    60 },
    { Content_AddHighSandbags,{  90,    36 },    90 },
    { Content_AddHighSandbags,{  95,    31 },     0 },
    { Content_AddLowSandbags, {  17,   -28 },     0 },
    { Content_AddBoulder,     { -100,   36 },    30 },
    { Content_AddBoulder,     { -97,    24 },   130 },
    { Content_AddBoulder,     { -72,    29 },     0 },
    { Content_AddBoulder,     { -62,     8 },    70 },
    { Content_AddBoulder,     {  78,    24 },   200 },
    { Content_AddBoulder,     {  66,    30 },    40 },
    { Content_AddBoulder,     {  76,    44 },   300 },
};
// clang-format on

// Round all that one can get to, but for the road and the cliff in the east.
const std::initializer_list<Mireo_Vector_2> s_aaxWalls[] = { { { -120, -14.4f }, { -120, -56 }, { 120, -56 }, { 120, -35.9f } },
                                                             { { 120, -29.6f }, { 120, -24.3f } },
                                                             { { 120, 19.5f }, { 120, 56 }, { -120, 56 }, { -120, -7.6f } } };

// Round the gun's height: by night nobody sees where it ends.
const std::initializer_list<Mireo_Vector_2> s_aaxRopes[] = {
    { { 85.4f, 65 }, { 85.4f, 45 }, { 83.5f, 42.5f }, { 77, 41.5f } },
    { { 75, 31.7f }, { 82.5f, 31 }, { 85.4f, 28 }, { 85.4f, 21.7f }, { 101, 21.7f } },
};

// AddWood asks with a room of 2 m. That much is kept from road, water and clearing, and 12 m more
// from the water tower, so that no tree stands within 14 m of it.
bool IsFree( Mireo_Vector_2 xPlace, float fRoom )
{
    // West, east, south, north: from 14 to 95 and from 29 to 40, the strip between tower and gun.
    // It gets no extra room, so a trunk may stand right at its edge.
    constexpr Content_Rectangle TOWERS_VIEW = { CONTENT_WATER_TOWER.x, CONTENT_GUN_PIT.x, CONTENT_WATER_TOWER.y - 4,
                                                CONTENT_GUN_PIT.y + 4 };
    // With a room of 2 m the wood ends at -28 in the west and begins again at 82 in the east.
    constexpr Content_Rectangle CLEARING = { -26, 80, -36, 26 };
    return g_xContentSawmill.GetDistanceToRoad( xPlace ) > fRoom && g_xContentSawmill.GetDistanceToWater( xPlace ) > fRoom &&
           CLEARING.GetDistance( xPlace ) > fRoom && TOWERS_VIEW.GetDistance( xPlace ) > 0 &&
           ( xPlace - CONTENT_WATER_TOWER ).Magnitude() > 12 + fRoom;
}

// From the ridge one looks over the young wood to the yard, the tower and the gun.
float GetMostHeight( const Content_Land& xLand, Mireo_Vector_2 xPlace )
{
    // Fixed here, and so it must be moved by hand if the marksman's place on the ridge moves.
    constexpr Mireo_Vector_2 RIDGE = { -106, 30 };
    // The first two are heights on the land's own scale, the third is a tree's length above its
    // ground.
    constexpr float EYES = 10, SIGHT_LINE = 2.5f, TALLEST = 15;
    const Mireo_Vector_2 xWay = xPlace - RIDGE;
    // The line of sight sinks from 10 m at the ridge to 2.5 m at 95 m farther east, and stays
    // there beyond.
    const float fShare = Content_Saturate( xWay.x / 95 );
    // Metres outside the wedge he looks through, negative within it. At 50 m east of the ridge the
    // wedge reaches from 30.5 m south of him to 12 m north, which is from -0.5 to 42 on the plan.
    const float fOutside = std::max( xWay.y - 9 - 0.06f * xWay.x, -8 - 0.45f * xWay.x - xWay.y );
    // Taking off the ground's height leaves what a tree may measure. Halfway down the line is at
    // 6.25 m, so on ground 2 m high a tree gets 4.25 m. Where the ground rises above the line this
    // is negative, and AddWood plants nothing.
    const float fBelowSight = Content_Mix( EYES, SIGHT_LINE, fShare ) - xLand.GetHeight( xPlace );
    // The limit rises over 6 m outside the wedge, lest the low trees end in a wall of tall ones.
    return Content_Mix( fBelowSight, TALLEST, Content_SmoothStep( 0, 6, fOutside ) );
}

// Goes over a grid and plants a tree where noise, IsFree and the height limit allow it.
void AddWood( const Content_Land& xLand )
{
    constexpr Content_Rectangle RIDGE = { -106, -95, 26, 39 }; // firs there would come between him and the camera
    // One generator serves places and heights, and a height is drawn only where a tree may stand.
    // Whoever changes a condition below therefore shifts the trees that come after it too.
    Content_Random xRandom( 721 );
    // Steps of 4.4 m with up to 1.6 m of shift either way leave neighbours in a row at least 1.2 m
    // apart.
    for ( float fZ = -60; fZ < 62; fZ += 4.4f )
    {
        for ( float fX = -126; fX < 126; fX += 4.4f )
        {
            const Mireo_Vector_2 xPlace = { fX + xRandom.Between( -1.6f, 1.6f ), fZ + xRandom.Between( -1.6f, 1.6f ) };
            // Tested on the grid point before its shift, so a tree may still reach 1.6 m over this
            // edge.
            const bool bOnBluff = fX > 70 && fZ > 12;
            // Noise over 26 m makes thickets and glades instead of an even wood. The 50 keeps its
            // coordinates above zero: the west edge comes to about 45.
            const float fDensity = Content_Noise{ 722 }.Fractal( 50 + fX / 26, 50 + fZ / 26, 2 );
            if ( RIDGE.GetDistance( xPlace ) > 8 && !bOnBluff && fDensity > 0.42f && IsFree( xPlace, 2 ) )
            {
                const float fHeight = std::min( xRandom.Between( 8, 15 ), GetMostHeight( xLand, xPlace ) );
                // Also leaves out the places where GetMostHeight gave a negative limit.
                if ( fHeight > 1.5f )
                    Content_AddForestTree( xLand, xPlace, fHeight );
            }
        }
    }
}

// Long grass round the ridge's marksman, and reeds along ditch and river.
void AddUndergrowth( const Content_Land& xLand )
{
    Content_Random xRandom( 724 );
    for ( int i = 0; i < 90; ++i )
    {
        const Mireo_Vector_2 xPlace = { xRandom.Between( -112, -94 ), xRandom.Between( 20, 40 ) };
        if ( g_xContentSawmill.GetDistanceToRoad( xPlace ) > 0.3f )
            Content_AddTuft( xLand.GetSite( xPlace ), CONTENT_PICTURE_GRASS, 0.9f, xRandom.Between( 0.2f, 0.45f ) );
    }
    // These are throws at the whole stretch, about one to 5 square metres, and most of them miss
    // the narrow strip below. Fewer throws make thinner reeds.
    for ( int i = 0; i < 1600; ++i )
    {
        const Mireo_Vector_2 xPlace = { xRandom.Between( -100, 90 ), xRandom.Between( -38, 4 ) };
        // True for distances between 0 and 0.8 m from the water, so the reeds keep to a narrow
        // edge.
        if ( std::abs( g_xContentSawmill.GetDistanceToWater( xPlace ) - 0.4f ) < 0.4f )
            Content_AddTuft( xLand.GetSite( xPlace ), CONTENT_PICTURE_GRASS, 1.5f, xRandom.Between( 0.6f, 1.2f ) );
    }
}

// It begins behind the site, where a lying man's chest is.
void AddBedroll( const Content_Site& xSite )
{
    constexpr Content_Finish BLANKET = { CONTENT_SURFACE_PLASTER, { 0.5f, 0.46f, 0.4f, 1 }, CONTENT_SHADING_COARSE, false };
    xSite.AddBox( BLANKET, { -0.45f, 0.45f, 0, 0.05f, -1.5f, 0.6f } );
    // The bolster lies at the far end, from 0.32 to 0.6. The turn of 90 in Content_BuildSawmill
    // brings that end to the east, where the sleepers' heads are.
    xSite.AddBox( BLANKET.Lit( 1.7f ), { -0.3f, 0.3f, 0, 0.1f, 0.32f, 0.6f } );
}

// Those who have stretched the wire must find it again.
void AddMarkedStake( const Content_Site& xSite )
{
    constexpr Content_Finish STAKE = { CONTENT_SURFACE_WOOD, Content_Grey( 1.4f ), CONTENT_SHADING_COARSE, false },
                             RAG = { CONTENT_SURFACE_PLASTER, Content_Grey( 1.5f ), CONTENT_SHADING_COARSE, false };
    // It begins 0.3 m under the ground, so that no gap shows below it on a slope.
    xSite.AddPole( STAKE, { 0, -0.3f, 0 }, { 0.04f, 1.15f, 0.05f }, 0.08f, 4, true );
    xSite.AddBox( RAG, { -0.09f, 0.13f, 0.72f, 1.08f, -0.07f, -0.03f }, CONTENT_ALL_SIDES );
}

// Nobody comes near the charge but along the fence, and so nobody touches the wire there.
void AddFenceWithWire( const Content_Land& xLand )
{
    // The wire is about 9.1 m long. The fence covers its first 6.4 m from the charge, which leaves
    // a gap of about 2.7 m for the path.
    constexpr float BEYOND_CHARGE = 1.2f, TO_GAP = 6.4f, SPAN = 2;
    const auto& [xCharge, xEnd] = CONTENT_WIRE;
    const Mireo_Vector_2 xAlong = ( xEnd - xCharge ).Normalised(), xGap = xCharge + xAlong * TO_GAP;
    // Starting 1.2 m behind the charge, the fence has the charge on it and not at its end.
    const Mireo_Vector_2 axFence[] = { xCharge - xAlong * BEYOND_CHARGE, xGap };
    Content_AddRailing( xLand.GetMiddle(), CONTENT_TIMBER, Content_Pace( xLand, axFence, SPAN ) );
    // One stake on either side of the gap, where the wire crosses the path.
    for ( const Mireo_Vector_2 xPlace : { xGap, xEnd } )
        AddMarkedStake( xLand.GetSite( xPlace, 80 ) );
}

// The mission's gun and nest stand here, as solid as they are; the arena has none. Only soldiers' ways must know of them.
void LeadRound( const Content_Site& xSite, float fHalfWidth, float fHalfDepth )
{
    constexpr float HEIGHT = 1.2f;
    for ( const float fTurn : { 0.0f, 90.0f, 180.0f, 270.0f } )
    {
        // Turned by 90 or 270 the wall closes an end, so width and depth change places. For the
        // gun, two walls 2.4 m long stand 1.7 m out and two of 3.4 m stand 1.2 m out.
        const bool bEnd = int( fTurn ) % 180 != 0;
        const float fHalf = bEnd ? fHalfDepth : fHalfWidth, fOut = bEnd ? fHalfWidth : fHalfDepth;
        xSite.Turned( fTurn ).AddSolid( CONTENT_SURFACE_IRON, Content_Site::GetCorners( { -fHalf, fHalf, -0.5f, HEIGHT }, -fOut ),
                                        MIREO_POLY_BARRIER );
        // Marks the solid added last, so nothing else may be added to the scene between AddSolid
        // and this line.
        xSite.GetScene().m_axSolids.back().m_bOnlyForSoldiers = true;
    }
}
}

// To be called with the finished land, since sites and tree heights are taken from its ground.
void Content_BuildSawmill( const Content_Land& xLand )
{
    // The turn equals the gun's heading in the opening. Turns and headings count from opposite
    // sides, but this ring is the same after half a turn.
    LeadRound( xLand.GetSite( CONTENT_GUN_PIT, 250 ), 1.2f, 1.7f );
    LeadRound( xLand.GetSite( CONTENT_NEST, 270 ), 0.5f, 0.6f );
    xLand.AddProps( s_axProps );
    Content_AddHouse( xLand.GetSite( CONTENT_BARRACKS, 90 ), BARRACKS );
    // These places don't follow the house: whoever moves the barracks must move the bunks too.
    // Their height is that of the floor, counted from the land's middle and not from the ground
    // below them.
    for ( const auto [fEast, fNorth] : CONTENT_BUNKS )
        AddBedroll( xLand.GetMiddle().At( { fEast, CONTENT_FLOOR_HEIGHT, fNorth }, 90 ) );
    for ( const Mireo_Vector_2 xPlace : CONTENT_YARD_LAMPS )
        Content_AddLampPost( xLand.GetSite( xPlace ) );
    AddFenceWithWire( xLand );
    for ( const Content_Places axWall : s_aaxWalls )
        Content_AddFieldWall( xLand, axWall, 1.15f );
    for ( const Content_Places axRope : s_aaxRopes )
        Content_AddRope( xLand, axRope );
    AddWood( xLand );
    AddUndergrowth( xLand );
    // Broader patches than the wood's, 50 m to its 26, and with another seed, so that the two
    // don't coincide.
    Content_AddGroves( xLand, []( Mireo_Vector_2 xPlace ) {
        return Content_Noise{ 723 }.Fractal( 50 + xPlace.x / 50, 50 + xPlace.y / 50, 2 ) > 0.42f;
    } );
    // Works on the scene, so it comes once the groves are in it.
    Content_TintGroves( xLand.GetMiddle().GetScene(), { 0.32f, 0.42f, 0.56f, 1 } );
}
