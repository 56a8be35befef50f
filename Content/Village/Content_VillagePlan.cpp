/*
 * Builds the village in two ways: from constant tables, which fix houses, props, trees, walls and
 * fences by hand, and from scatter functions, which draw places at random and refuse those that
 * don't suit. Content_BuildVillage goes through the tables first, then calls the scatter functions
 * and shuts the edges of the land. The scatter functions share no generator; each makes its own
 * Content_Random from a fixed number. What they refuse depends on distances from g_xContentVillage
 * and, for woods, on the sun of g_xContentMorning. IsWooded is the one answer to where forest
 * stands, shared by the treeline, the groves and the single far trees.
 */
#include "Village/Content_VillagePlan.h"

#include "Levels/Content_Boundary.h"
#include "Levels/Content_Buildings.h"
#include "Levels/Content_Plants.h"
#include "Levels/Content_Props.h"
#include "Levels/Content_Rock.h"
#include "Levels/Content_Woods.h"
#include "Toolkit/Content_Noise.h"
#include "Toolkit/Content_Shape.h"
#include "Village/Content_Village.h"

// Whatever has a turn of 0 faces south; 90 faces west, 180 north, 270 east.

namespace
{
// clang-format off
constexpr Content_Finish WHITE = { CONTENT_SURFACE_PLASTER, { 1.10f, 1.04f, 0.92f, 1 } };
constexpr Content_Finish OCHRE = { CONTENT_SURFACE_PLASTER, { 1.10f, 0.92f, 0.62f, 1 } };
constexpr Content_Finish ROSE =  { CONTENT_SURFACE_PLASTER, { 1.08f, 0.84f, 0.74f, 1 } };
constexpr Content_Finish SAGE =  { CONTENT_SURFACE_PLASTER, { 0.90f, 0.98f, 0.86f, 1 } };
constexpr Content_Finish TARRED = { CONTENT_SURFACE_WOOD,   { 0.86f, 0.70f, 0.62f, 1 } };
constexpr Content_Colour GREEN = { 0.42f, 0.66f, 0.52f, 1 }, BLUE = { 0.45f, 0.62f, 0.80f, 1 }, RED = { 0.82f, 0.40f, 0.32f, 1 };

// One house of the table: the place and turn become a site, and m_xHouse goes unchanged to
// Content_AddHouse.
struct Plot
{
    // The second number is the world's z, not a height: AddLongGrass makes such places from
    // xPoint.x and xPoint.z.
    Mireo_Vector_2 m_xPlace;
    float m_fTurn; // a quarter turn for those with rooms: their lamps are kept in by boxes along the world's axes
    Content_House m_xHouse;
};

// The rows with an interior turn by 0, 180 or 270; the odd angles, 6, 96, -4 and 20, belong to
// rows with CONTENT_INTERIOR_NONE. Other places are set by hand to fit these rows: the officer's
// post at (-17.8, 6.6) and the wireless at (-18, 8) lie in the inn, so moving the inn means moving
// them too.
constexpr Plot s_axPlots[] =
{   // place           turn  width depth storey walls          timber roof                      roofing            paint  inside                    front          right      back           left
    { { -20,    9 },     0, { 11, 7.5f, 2.9f, OCHRE,          true,  CONTENT_ROOF_HALF_HIPPED, CONTENT_RED_TILES, GREEN, CONTENT_INTERIOR_INN,   { "fwdwf/fwfwf", "w.w/w.w", "w...d/w...w", ".w./.w." } } },
    { { 12.1f, 18 },     0, { 14, 8.5f, 5.6f, WHITE,          false, CONTENT_ROOF_GABLED,      CONTENT_SLATES,    RED,   CONTENT_INTERIOR_NAVE,  { "paaa",        "a.a",     "aaap",        "."       } } },
    { { 10.5f, -12.5f }, 180, { 8, 7,   2.9f, CONTENT_STONE,  false, CONTENT_ROOF_FLAT,        CONTENT_SLATES,    BLUE,  CONTENT_INTERIOR_STORE, { "wdw",         ".",       ".d.",         ".w."     } } },
    { { -22,   -8.5f }, 180, { 8, 6,    2.8f, WHITE,          false, CONTENT_ROOF_HALF_HIPPED, CONTENT_OLD_TILES, BLUE,  CONTENT_INTERIOR_HOME,  { "fdf",         "w",       ".d.",         "w"       } } },
    { { 34.5f, -10 },   180, { 8, 6,    2.8f, ROSE,           false, CONTENT_ROOF_GABLED,      CONTENT_OLD_TILES, GREEN, CONTENT_INTERIOR_HOME,  { "wdf",         "w",       ".d.",         "w"       } } },
    { { -27,   27 },    270, { 12, 8,   4.2f, TARRED,         false, CONTENT_ROOF_HALF_HIPPED, CONTENT_OLD_TILES, RED,   CONTENT_INTERIOR_BARN,  { "wgw",         "w",       ".d.",         "w"       } } },
    { { -6.6f, 17.5f }, 270, { 9, 6.6f, 2.8f, ROSE,           true,  CONTENT_ROOF_GABLED,      CONTENT_OLD_TILES, BLUE,  CONTENT_INTERIOR_NONE,  { "w.w/.w.",     "w.w/.w.", "wdw/w.l",     "ldf/flf" } } },
    { { -33.5f, 10 },     6, { 8, 6,    2.8f, SAGE,           false, CONTENT_ROOF_HIPPED,      CONTENT_RED_TILES, RED,   CONTENT_INTERIOR_NONE,  { "ldf",         "w",       "w.w",         "w"       } } },
    { { -9.5f, -12.5f }, 180, { 9.5f, 7, 2.8f, WHITE,         false, CONTENT_ROOF_HIPPED,      CONTENT_SLATES,    RED,   CONTENT_INTERIOR_NONE,  { "lwdw/wffl",   "w.w/.l.", "w.dw/wlfw",   "w.l/f.w" } } },
    { { -33,   -8 },     96, { 8.5f, 6.5f, 2.8f, CONTENT_STONE, true, CONTENT_ROOF_GABLED,     CONTENT_RED_TILES, RED,   CONTENT_INTERIOR_NONE,  { "w.w/.w.",     "w.w/.l.", "w.l/w.w",     "wdl/f.f" } } },
    { { 29.5f,  9 },     -4, { 9, 6.6f, 2.8f, SAGE,           true,  CONTENT_ROOF_HALF_HIPPED, CONTENT_RED_TILES, RED,   CONTENT_INTERIOR_NONE,  { "fdwl/wl.f",   "w.w/.w.", "w..w/.ww.",   "l.w/.f." } } },
    { { -5,    32 },     90, { 8, 6,    2.8f, WHITE,          false, CONTENT_ROOF_GABLED,      CONTENT_RED_TILES, GREEN, CONTENT_INTERIOR_NONE,  { "fdl",         "l",       "w.w",         "w"       } } },
    { { 31,    28 },     20, { 8, 6,    2.8f, ROSE,           false, CONTENT_ROOF_HALF_HIPPED, CONTENT_SLATES,    BLUE,  CONTENT_INTERIOR_NONE,  { "ldw",         "w",       "w.w",         "f"       } } },
};

// Each row names the function that builds the thing, then its place and turn, so a new kind of
// prop needs a row here and no change in Content_BuildVillage. The bell tower at (2, 18) has
// company elsewhere: the lookout's post at (2.7, 16.4) and the crow's sound at (2, 18) must move
// with it.
constexpr Content_Prop s_axProps[] =
{
    { Content_AddBellTower,    {   2,     18    },   0 },
    { Content_AddRuin,         {  21.5f,  -9    }, 176 },
    { Content_AddWell,         {  -5.5f,   5.5f },  15 },
    { Content_AddStall,        {   9,      7.5f },  12 },
    { Content_AddFieldKitchen, {   9.5f,  -4.9f },   5 },
    { Content_AddInnSign,      { -17.8f,   5.25f },  0 },
    { Content_AddCart,         {  -7.5f,  -5.2f },   8 },
    { Content_AddCart,         { -19,     33.5f }, 110 },
    { Content_AddStreetLamp,   { -13,      3.9f },   0 },
    { Content_AddStreetLamp,   {   3.2f,  -7.8f },   0 },
    { Content_AddStreetLamp,   {  14.5f,   4.2f },   0 },
    { Content_AddStreetLamp,   {  -2.9f, -28.6f },   0 },
    { Content_AddStreetLamp,   { -28,     -3.2f },   0 },
    { Content_AddCrates,       {  12.6f,  -7.9f },   0 },
    { Content_AddCrates,       {  11.8f,   7.6f },  70 },
    { Content_AddCrates,       { -26.6f,   8.5f },  90 },
    { Content_AddCrates,       {  -4,    -14.6f },  85 },
    { Content_AddCrates,       {  36,      3.8f },  20 },
    { Content_AddBarrels,      { -13.8f,   9    },  90 },
    { Content_AddBarrels,      {   8,     -8.4f },   0 },
    { Content_AddBarrels,      { -17.3f,  -7.2f },  80 },
    { Content_AddBarrels,      { -22.2f,  22.2f },  90 },
    { Content_AddBench,        {  -8,     12.4f },   0 },
    { Content_AddBench,        {  22,    -29.5f }, 190 },
    { Content_AddWoodpile,     { -21.5f,  13.3f },   0 },
    { Content_AddWoodpile,     {  39.3f, -10    },  90 },
    { Content_AddWoodpile,     { -11.5f, -18    },   5 },
    { Content_AddBales,        { -19.5f,  20.5f },  30 },
    { Content_AddHaystack,     { -34,     19    },   0 },
    { Content_AddHaystack,     {  14,     44    },   0 },
    { Content_AddHaystack,     {  25,     47    },  40 },
    { Content_AddHaystack,     {  33,     43    },  80 },
    { Content_AddHaystack,     {  12,    -49    },   0 },
    { Content_AddHaystack,     {  22,    -52    },  50 },
    { Content_AddGrave,        {   8,     25    },   4 },
    { Content_AddGrave,        {  10.4f,  24.8f },  -5 },
    { Content_AddGrave,        {  12.6f,  25.2f },   2 },
    { Content_AddGrave,        {  15.2f,  24.7f },   8 },
    { Content_AddBoulder,      { -15,    -50.5f },   0 },
    { Content_AddBoulder,      { -34,    -44    }, 100 },
    { Content_AddBoulder,      { -52,    -28    }, 200 },
    { Content_AddBoulder,      {  46,     18    },  50 },
    { Content_AddBoulder,      {  -6,     47    }, 300 },
    { Content_AddBoulder,      { -47,    -12    }, 160 },
    { Content_AddHighSandbags, {   3.9f, -27    },   8 },
    { Content_AddHighSandbags, {  -2.6f, -19.5f },  -5 },
    { Content_AddHighSandbags, {   6,      1.5f }, 275 },
    { Content_AddHighSandbags, {  21.5f,   5    }, 265 },
    { Content_AddHighSandbags, { -15.5f,  -3    },  85 },
    { Content_AddHighSandbags, { -37.5f,  -1.8f },  95 },
    { Content_AddHighSandbags, {  40.5f,   3.2f }, 268 },
    { Content_AddHighSandbags, { -11.4f,  36    }, 170 },
    { Content_AddLowSandbags,  {  16,    -22.5f },  -8 },
    { Content_AddLowSandbags,  { -15,    -22    },  12 },
};

// One species with its places, so that a further tree of the same kind costs one more pair of
// numbers.
struct Tree
{
    Content_Species m_eSpecies;
    // A middle height, not the final one: Content_BuildVillage multiplies it by 0.85 to 1.15, so a
    // lime of 11.5 comes out between about 9.8 and 13.2.
    float m_fHeight;
    // The list only refers to its numbers. They last here because the table has static storage; a
    // Tree filled in inside a function and returned would be left with a list that refers to
    // nothing.
    std::initializer_list<Mireo_Vector_2> m_axPlaces;
};

const Tree s_axTrees[] =
{
    { CONTENT_SPECIES_LIME,   11.5f, { { 44, 12 }, { -17, -28.5f }, { -42, 13 }, { 20, 33 }, { -36, 39 }, { 42, 30 }, { -27, -46 }, { 7, 34 } } },
    { CONTENT_SPECIES_APPLE,   5.0f, { { -33, -22.5f }, { -25, -28 }, { -7, -21.1f }, { 6.5f, -20.6f }, { 19.6f, 8 }, { 33, -20 }, { -20, 17.5f },
                                       { -45, -17 }, { 37, 19 }, { -5, 41 } } },
    { CONTENT_SPECIES_POPLAR, 15.0f, { { 43, 4 }, { 48, 3.2f }, { 53, 2.4f }, { 59, 1.6f }, { -44, -3 }, { -49.5f, -2 }, { -21, -52 },
                                       { -37, -41 }, { -42, -39 }, { 25.5f, 19 }, { 48, -42 } } },
    { CONTENT_SPECIES_BUSH,    1.7f, { { -5, -31 }, { 5.7f, -31 }, { 5, -41.5f }, { -10, -40.5f }, { -22, -39.5f }, { -27, -32 }, { -36, -30.5f },
                                       { 14, -33 }, { 20, -43.5f }, { 30, -29.5f }, { 43, -28.5f }, { 46.5f, -34 }, { -47, -25 }, { -52, -33 },
                                       { -16, -12 }, { 16.2f, -14.5f }, { 25.5f, -13 }, { -27.5f, -10 }, { -28, 13 }, { -11, 24 }, { 20.5f, 16 },
                                       { 23.5f, 6 }, { 35.5f, 9.5f }, { 40, -15 }, { -38.5f, 7 }, { 0, 27.5f }, { 27, 23.5f }, { -19, -50 },
                                       { 2, -50 }, { 46, -9 }, { 50, 12 }, { -46, 40 }, { -10, 46 }, { 44, 44 }, { -49, -45 }, { 38, -49 } } },
};

// A wall or fence along a line of corners, read both by AddBoundary, which builds it, and by
// AddLongGrass, which lays tufts beside it.
struct Boundary
{
    float m_fWallHeight; // 0: a fence
    // The corners in order, joined as one run. An opening therefore needs two rows: the wall along
    // z 10.6 ends at x 10 and goes on in the next row at 12.6, which leaves 2.6 to walk through.
    std::initializer_list<Mireo_Vector_2> m_axCourse;
};

// A row added or changed here also changes the grass: AddLongGrass draws from one generator along
// the whole table, so the tufts of the later rows, and the reeds after them, fall differently.
const Boundary s_axBoundaries[] =
{
    { 0.6f, { { 4.6f, 10.6f }, { 10, 10.6f } } },
    { 0.6f, { { 12.6f, 10.6f }, { 14.5f, 10.6f } } },
    { 0.6f, { { 24, 14 }, { 24, 22 } } },
    { 0.6f, { { 2, 29 }, { 10, 30.2f }, { 18, 29.4f } } },
    { 1.0f, { { 3.2f, -17.5f }, { 3.2f, -23.4f }, { 12, -24.2f } } },
    { 1.0f, { { -3.2f, -22.8f }, { -11, -22.6f } } },
    { 1.0f, { { 4, -44.6f }, { 16, -45 } } },
    { 1.0f, { { 21, -45.4f }, { 32, -45.8f }, { 33, -53 } } },
    { 1.0f, { { -37, 13.5f }, { -36.5f, 25 } } },
    { 1.0f, { { -36.5f, 29 }, { -37.5f, 37 }, { -50, 38 } } },
    { 1.0f, { { 40, -6 }, { 52, -7.6f } } },
    { 1.0f, { { -12, -47.5f }, { -22, -43 } } },
    { 0,    { { -24, -13 }, { -30.5f, -13.5f }, { -30.5f, -21.5f }, { -17.5f, -21.5f }, { -17.5f, -13 } } },
    { 0,    { { 4, 38.5f }, { 19, 38.5f } } },
    { 0,    { { 23, 38.5f }, { 41, 38.5f } } },
    { 0,    { { -16.6f, 15 }, { -17, 21 } } },
    { 0,    { { -40, 5.6f }, { -53, 7.4f } } },
    { 0,    { { 2.9f, -46 }, { -0.5f, -50 }, { -6, -54.5f } } },
    { 0,    { { 30, -15.5f }, { 30, -24 }, { 39, -24 } } },
};

constexpr Mireo_Vector_3 WALL_FOOTING = { 0, 0.9f, 0 }; // below the ground, which is not straight
// It has its own height, 0, and goes in by way of At, not GetSite like the houses.
constexpr Mireo_Vector_3 BRIDGE = { 0, 0, -36 };
// Fitted to the inn by hand. The inn's middle is at (-20, 9) with a depth of 7.5, so its front is
// at z 9 - 3.75 = 5.25, where the pavement ends. Its width of 11 reaches from x -25.5 to -14.5,
// and the pavement goes half a unit further on both sides.
constexpr Mireo_AABB INN_PAVEMENT = { -26, -14, -0.1f, CONTENT_FLOOR_HEIGHT, 3.4f, 5.25f };

constexpr Content_Start s_axMissionStarts[] = { { { -6.5f, -51 }, 7 }, { { -9, -49.5f }, 20 }, { { -28.5f, -54.5f }, 30 }, { { 17, -54 }, -10 } };
// clang-format on

void AddBoundary( const Content_Land& xLand, const Boundary& xBoundary )
{
    // The exact comparison works because the heights come straight from the table and not from a
    // sum. A fence takes no height from its row.
    if ( xBoundary.m_fWallHeight == 0 )
        Content_AddFence( xLand, CONTENT_PLANKS.Coarse(), xBoundary.m_axCourse );
    else
        Content_AddFieldWall( xLand, xBoundary.m_axCourse, xBoundary.m_fWallHeight );
}

// Long grass where no scythe comes: along walls and fences, and reeds at the water's edge.
void AddLongGrass( const Content_Land& xLand )
{
    // One generator serves both the tufts and the reeds below, so the number of draws made for
    // tufts decides where the reeds fall.
    Content_Random xRandom( 501 );
    for ( const Boundary& xBoundary : s_axBoundaries )
    {
        for ( const Mireo_Vector_3& xPoint : Content_Pace( xLand, xBoundary.m_axCourse, 4 ) )
        {
            // The braces matter: they fix the order of the two draws, x before z. As arguments of
            // an ordinary call their order would be left to the compiler, and the grass could
            // differ between builds.
            const Mireo_Vector_2 xPlace{ xPoint.x + xRandom.Between( -0.8f, 0.8f ), xPoint.z + xRandom.Between( -0.8f, 0.8f ) };
            // Tested after the shift of up to 0.8, which can carry a point from beside a wall on
            // to the road. A refused place doesn't draw a size, so a moved road also rearranges
            // the tufts that come later.
            if ( g_xContentVillage.GetDistanceToPaving( xPlace ) > 0.5f && g_xContentVillage.GetDistanceToRoad( xPlace ) > 0.2f )
                Content_AddTuft( xLand.GetSite( xPlace ), CONTENT_PICTURE_GRASS, 1.3f, xRandom.Between( 0.4f, 0.7f ) );
        }
    }
    // 800 is the number of tries, not of reeds: most of the thinning is left to the test below,
    // and a higher number makes the edge denser without widening it.
    for ( int i = 0; i < 800; ++i )
    {
        const Mireo_Vector_2 xPlace{ xRandom.Between( -55, 50 ), xRandom.Between( -46, -25 ) };
        // Keeps distances between -0.1 and 0.7 from the water. At 0.6 the difference is 0.3 and
        // reeds grow; at 0.8 it is 0.5 and they don't.
        if ( std::abs( g_xContentVillage.GetDistanceToWater( xPlace ) - 0.3f ) < 0.4f &&
             g_xContentVillage.GetDistanceToRoad( xPlace ) > 1.5f )
            Content_AddReeds( xLand, xPlace, 1.6f, xRandom.Between( 0.9f, 1.4f ) );
    }
}

// Where a marksman lies, the ground is close to his eyes.
void AddUndergrowth( const Content_Land& xLand )
{
    // Circles strewn with small things. The first holds two of the mission's starts: (-6.5, -51)
    // is about 5.5 from its middle and (-9, -49.5) about 4.5, both within 7. Whoever moves those
    // starts should look at this table as well.
    constexpr struct
    {
        Mireo_Vector_2 m_xMiddle;
        float m_fRadius;
        // The number of tries, which doesn't grow with the radius: a wider circle needs more of
        // them to look as dense. Tries that fall near water are lost.
        int m_iThings;
    } s_axHides[] = { { { -7, -45.5f }, 7, 130 }, { { -5, -29.5f }, 4, 30 }, { { 6, -29.5f }, 4, 30 }, { { -21, -41 }, 4, 30 } };

    Content_Random xRandom( 505 );
    for ( const auto& [xMiddle, fRadius, iThings] : s_axHides )
    {
        for ( int i = 0; i < iThings; ++i )
        {
            // Drawn in a statement of its own, so that the angle is certain to come before the
            // radius.
            const float fAngle = xRandom.Between( 0, Mireo_Maths::Deg360 );
            // The root spreads things evenly over the circle's area. A draw of 0.25 gives half the
            // radius, and within half the radius lies a quarter of the area; without the root,
            // half of the things would crowd in there.
            const Mireo_Vector_2 xPlace = xMiddle + Content_Polar( fAngle, fRadius * std::sqrt( xRandom.Between( 0, 1 ) ) );
            const Content_Site xSite = xLand.GetSite( xPlace, xRandom.Between( 0, 360 ) );
            if ( g_xContentVillage.GetDistanceToWater( xPlace ) < 0.3f )
                continue;
            // On the road there are stones and no grass. Elsewhere a stone comes at i = 0, 9, 18
            // and so on, which in 30 tries is at most four. The count includes tries lost to
            // water.
            if ( g_xContentVillage.GetDistanceToRoad( xPlace ) < 0 || i % 9 == 0 )
                Content_AddStone( xSite, xRandom.Between( 0.03f, 0.11f ) );
            else
                Content_AddTuft( xSite, CONTENT_PICTURE_GRASS, 0.6f, xRandom.Between( 0.12f, 0.28f ) );
        }
    }
}

// None stand close by where they would take the village's sun, nor where they would hide the waiting truck from the store's roof.
bool IsWooded( Mireo_Vector_2 xPlace )
{
    // A negative distance means inside, and there the answer is no whatever the noise says.
    constexpr Content_Rectangle VIEW_OF_TRUCK = { -70, -56, 6, 15 };
    if ( VIEW_OF_TRUCK.GetDistance( xPlace ) < 0 )
        return false;
    const Mireo_Vector_3& xToSun = g_xContentMorning.m_xTowardsSun;
    // The sun's direction loses its height here but isn't brought back to length 1. The largest
    // value fSunward can reach thus depends on how high the sun stands, and the limits 0.55 and
    // 0.87 below have to suit it.
    const float fSunward = Mireo_Vector_2::DotProduct( xPlace.Normalised(), { xToSun.x, xToSun.z } );
    // The limits run backwards: the value is 1 up to 60 from the middle, one half at 87.5, and 0
    // from 115 on.
    const float fNear = Content_SmoothStep( 115, 60, xPlace.Magnitude() );
    // The noise has to pass 0.56 far out. Close by and away from the sun the 0.24 helps, so 0.32
    // is enough; close by and fully sunward the sum is 0.24 - 0.5 = -0.26, so it would take 0.82.
    // The seed is fixed and nothing is stored, so the same place gets the same answer from each
    // caller.
    return Content_Noise{ 503 }.Fractal( 30 + xPlace.x / 55, 30 + xPlace.y / 55, 2 ) +
               fNear * ( 0.24f - 0.5f * Content_SmoothStep( 0.55f, 0.87f, fSunward ) ) >
           0.56f;
}

// What a scope finds behind its target: single trees and rocks on the open slopes.
void AddFarThings( const Content_Land& xLand )
{
    // Numbers of tries, not of things: a place in the woods or near a road is dropped and not
    // drawn again. The first 90 are for trees and the remaining 16 for rocks.
    constexpr int TREES = 90, ROCKS = 16;
    Content_Random xRandom( 506 );
    for ( int i = 0; i < TREES + ROCKS; ++i )
    {
        // A ring around the village, from about 1.18 to 2.74 times CONTENT_VILLAGE_REACH. The root
        // is taken of the squared limits, 1.4 and 7.5, so that the outer part doesn't get thinner.
        const Mireo_Vector_2 xPlace = Content_Polar( xRandom.Between( 0, Mireo_Maths::Deg360 ),
                                                     CONTENT_VILLAGE_REACH * std::sqrt( xRandom.Between( 1.4f, 7.5f ) ) );
        // Sunk by 0.6, since on a slope the downhill side of a foot set level with its middle
        // would hang in the air.
        const Content_Site xSite = xLand.GetMiddle().At( xLand.GetPoint( xPlace ) - Mireo_Vector_3{ 0, 0.6f, 0 } );
        if ( IsWooded( xPlace ) || g_xContentVillage.GetDistanceToRoad( xPlace ) < 6 )
            continue;
        if ( i < TREES )
            Content_AddSpruce( xSite, xRandom.Between( 5, 12 ) );
        else
            Content_AddCrag( xSite, { xRandom.Between( 2, 5 ), xRandom.Between( 2, 4 ) }, xRandom.Between( 2, 4.5f ) );
    }
}

// Where the way ends there is a wall, or a block on the road. But a truck comes from the west, and one leaves by the east.
void AddEdge( const Content_Land& xLand, float fTurn )
{
    // These are directions of the local z axis, which points away from the front: a house turned
    // by 90 faces west, yet the side reached here with 90 is the east. They are compared exactly
    // with fTurn, so the caller must pass 270 for the west and not -90.
    constexpr float WALL_SPAN = 7, WALL_HEIGHT = 1.15f, WEST = 270, EAST = 90;
    // Takes a distance along one side of the square to a place on the ground. The height is
    // dropped because GetPoint and GetSite find it from the land.
    const auto fnPlace = [&]( float fAlong ) {
        const Mireo_Vector_3 xOut = xLand.GetMiddle().Turned( fTurn ).DirectionToWorld( { fAlong, 0, CONTENT_PLAY_REACH } );
        return Mireo_Vector_2{ xOut.x, xOut.z };
    };
    // The last span begins before the corner and may end beyond it, so neighbouring sides overlap
    // there and leave no gap.
    for ( float fAlong = -CONTENT_PLAY_REACH; fAlong < CONTENT_PLAY_REACH; fAlong += WALL_SPAN )
    {
        // The middle of the span decides for its whole length of 7.
        if ( g_xContentVillage.GetDistanceToRoad( fnPlace( fAlong + WALL_SPAN / 2 ) ) > 1 )
        {
            // Both ends go down by 0.9 and the height grows by as much, to 2.05, so the top stays
            // 1.15 above the ground at the ends. Between them the foot runs straight, and the
            // ground may dip by up to 0.9 before light shows under the wall.
            Content_AddBank( xLand.GetMiddle(), CONTENT_STONE.Coarse(), xLand.GetPoint( fnPlace( fAlong ) ) - WALL_FOOTING,
                             xLand.GetPoint( fnPlace( fAlong + WALL_SPAN ) ) - WALL_FOOTING, WALL_HEIGHT + WALL_FOOTING.y, 0.6f,
                             0.44f );
        }
        else if ( fTurn != WEST && fTurn != EAST )
        {
            // Reached for the north and south sides. On the other two a span on the road gets
            // nothing, so that the trucks can pass.
            Content_AddRoadblock( xLand.GetSite( fnPlace( fAlong + WALL_SPAN / 2 ), fTurn ) );
        }
    }
}
}

// AddLongGrass, AddUndergrowth and AddFarThings ask about roads, paving and water, not about
// houses or props. A house moved on to a hide or across a wall's line can therefore have grass
// inside it.
void Content_BuildVillage( const Content_Land& xLand )
{
    for ( const Plot& xPlot : s_axPlots )
        Content_AddHouse( xLand.GetSite( xPlot.m_xPlace, xPlot.m_fTurn ), xPlot.m_xHouse );
    xLand.AddProps( s_axProps );
    Content_AddBridge( xLand.GetMiddle().At( BRIDGE ) );
    xLand.GetMiddle().AddBox( CONTENT_STONE, INN_PAVEMENT );
    for ( const Boundary& xBoundary : s_axBoundaries )
        AddBoundary( xLand, xBoundary );

    // One generator for the whole table: a tree put in the middle changes the heights of those
    // after it, though not their places.
    Content_Random xRandom( 500 );
    for ( const Tree& xTree : s_axTrees )
    {
        for ( const Mireo_Vector_2 xPlace : xTree.m_axPlaces )
            Content_AddTree( xLand.GetSite( xPlace ), xTree.m_eSpecies, xTree.m_fHeight * xRandom.Between( 0.85f, 1.15f ) );
    }
    AddLongGrass( xLand );
    AddUndergrowth( xLand );
    for ( const float fTurn : { 0.0f, 90.0f, 180.0f, 270.0f } )
        AddEdge( xLand, fTurn );
    // The treeline and the groves must get the same function that AddFarThings asks, or single
    // trees would come up within the woods.
    Content_AddTreeline( xLand, IsWooded );
    Content_AddGroves( xLand, IsWooded );
    AddFarThings( xLand );
}

std::span<const Content_Start> Content_GetVillageStarts()
{
    // The table has static storage, so the span stays good after the call.
    return s_axMissionStarts;
}
