#include "Pass/Content_PassPlan.h"

#include "Levels/Content_Airs.h"
#include "Levels/Content_Boundary.h"
#include "Levels/Content_Buildings.h"
#include "Levels/Content_Plants.h"
#include "Levels/Content_Props.h"
#include "Levels/Content_Rock.h"
#include "Levels/Content_Woods.h"
#include "Pass/Content_PassBuildings.h"
#include "Pass/Content_PassLand.h"
#include "Toolkit/Content_Noise.h"

// Whatever has a turn of 0 faces south; 90 faces west, 180 north, 270 east.

namespace
{
constexpr Content_Start s_axStarts[] = { { { -142.5f, 47.5f }, 95 }, { { -142.5f, 44 }, 95 } };

// clang-format off
constexpr Content_House BORDER_HUT =
{
    8, 6, 2.8f, { CONTENT_SURFACE_WOOD, { 0.86f, 0.74f, 0.66f, 1 } }, false, CONTENT_ROOF_GABLED, CONTENT_SLATES, { 0.82f, 0.4f, 0.32f, 1 },
    CONTENT_INTERIOR_HOME, { "wdw", "w", ".d.", "w" },
};
// clang-format on

constexpr Content_Finish SNOW_CAP = { CONTENT_SURFACE_PLASTER, { 1.2f, 1.28f, 1.42f, 1 }, CONTENT_SHADING_COARSE };

struct Crag
{
    Mireo_Vector_2 m_xPlace;
    float m_fTurn;
    Mireo_Vector_2 m_xHalfSize;
    float m_fHeight;
};

// clang-format off
constexpr Crag s_axCrags[] =
{   // place          turn  half size      height
    { { -137,   53.5f }, 86, { 1.3f, 0.8f }, 0.9f }, // three hides along the ledge
    { { -136.8f, 46.2f }, 98, { 1.5f, 0.9f }, 1   },
    { { -136.9f, 39.6f }, 78, { 1.2f, 0.8f }, 0.9f },
    { { -148,   55 },   70, { 4,    2 },    6.5f }, // and the wall behind them
    { { -149.5f, 45 },  95, { 3.6f, 1.8f }, 5   },
    { { -148,   36 },  100, { 3.4f, 2 },    6   },
    { { -137,   63 },   10, { 5,    2.4f }, 8   },
    { { 8.9f,   28.3f }, 88, { 2.4f, 0.9f }, 2.1f }, // between the overlook and the marksman on the tower
    { { -33,    24 },   15, { 3.5f, 2.2f }, 3.5f },
    { { -17,    14 },   60, { 2.2f, 1.6f }, 1.6f },
    { { -48,    -8 },   30, { 2.8f, 1.8f }, 2.2f },
    { { -76,   -20 },  -20, { 3.2f, 2 },    2.6f },
    { { -92,     6 },   50, { 3.6f, 2.4f }, 3.2f },
    { { 14,    -44 },    0, { 3.5f, 3 },    5   }, // by the bridge
    { { 45,    -43 },   30, { 3.5f, 3 },    5.5f },
    { { 50,    -24 },   80, { 2.6f, 2 },    2.4f },
    { { 13,     44 },   15, { 4,    3 },    6   },
    { { 52,     30 },   70, { 4,    3 },    5   },
    { { 90,     44 },    0, { 5,    3.5f }, 8   },
    { { 126,    42 },  -25, { 5,    3.4f }, 7   },
    { { 62.9f,  66.7f },  0, { 3.4f, 2.4f }, 4.5f }, // between the gorge and the wall below the high hill
};
// clang-format on

// Round all that one can get to, but for the road. In the east the tank waits at the edge. The two hills there rise above the
// heights that matches can send.
const std::initializer_list<Mireo_Vector_2> s_aaxWalls[] = {
    { { -152, -41.5f }, { -152, -88 }, { 11.3f, -88 } },
    { { 23.7f, -88 }, { 33, -88 } }, // across the gorge, whose cliffs need none
    { { 47.7f, -88 }, { 66, -88 }, { 96, -83 }, { 124, -82 }, { 152, -72 }, { 152, 10.7f } },
    { { 153.6f, 17.1f }, { 153.6f, 28 }, { 152, 29 }, { 152, 58 }, { 140, 62 }, { 92, 66 }, { 82, 62 }, { 72, 66 }, { 63, 66 } },
    { { -152, 48 }, { -152, -35.1f } },
    { { 30, 88 }, { 43, 88 } },
};

// They keep whoever runs down to the hut on the path. The ground beside it is already lower.
constexpr float ABOVE_RUNNERS = 1.75f;
const std::initializer_list<Mireo_Vector_2> s_aaxPathWalls[] = {
    { { -137.9f, 41 }, { -140.8f, 23 }, { -140.8f, 16 }, { -139.2f, 9.5f }, { -136.3f, 1 } },
    { { -146.7f, 53 },
      { -146.8f, 46.5f },
      { -146.2f, 41 },
      { -144.9f, 36 },
      { -144.4f, 28 },
      { -144, 16 },
      { -143.3f, 8 },
      { -140.6f, -1 },
      { -137.6f, -9 } },
};

// Where snow hides the rim from whoever runs towards it. The first goes from the ledge to the first post, and round its height.
const std::initializer_list<Mireo_Vector_2> s_aaxRopes[] = {
    { { -138.3f, 41 },
      { -137.8f, 43.2f },
      { -137.8f, 49.5f },
      { -138, 52.2f },
      { -137.6f, 54.6f },
      { -135.8f, 55.1f },
      { -125, 55.2f },
      { -107, 48.4f },
      { -84.5f, 42.5f },
      { -62.2f, 39.4f },
      { -36.3f, 37.5f },
      { -14.6f, 31.8f },
      { -2.5f, 30 },
      { 2.2f, 27.4f },
      { 3.6f, 23 },
      { 4.5f, 20.5f },
      { 2.4f, 17.5f },
      { 0, 14.5f } },
    { { 9.6f, 12.5f }, { 10.5f, 16.5f }, { 10.3f, 38 }, { 9.6f, 40 } },
    { { -128.3f, -7.5f }, { -132, -2.7f }, { -134, 0.5f }, { -136.3f, 1 } }, // where the path to the hut leaves its walls
    { { -137.6f, -9 }, { -135.4f, -13.2f } },
    { { 13, -87.4f }, // the gorge, on either side of the bridge
      { 12.8f, -74 },
      { 13.2f, -65 },
      { 14.4f, -59 },
      { 15.5f, -50.5f },
      { 15.6f, -46.6f },
      { 14.9f, -44.9f } }, // at a crag, and on from there
    { { 15, -44.6f }, { 16.1f, -45.2f }, { 19.3f, -45.2f }, { 18.4f, -41 }, { 16.3f, -38.5f } },
    { { 17.4f, -29.5f },
      { 17.4f, -24 },
      { 18.6f, -17 },
      { 19.6f, -13.6f },
      { 21.2f, -10.6f },
      { 22, -8 },
      { 22, -5.6f },
      { 22.8f, -3.8f },
      { 25.8f, -2 },
      { 26.3f, 3.8f } },
    { { 21.2f, 19.6f }, // beyond the way down into it
      { 21, 26 },
      { 23, 28.6f },
      { 24.6f, 33 },
      { 26.6f, 39 },
      { 26.6f, 45 },
      { 24.8f, 49 },
      { 24.9f, 55 },
      { 21.6f, 61 },
      { 21.4f, 66.5f } },
    { { 60.6f, 64 },
      { 59.8f, 59.5f },
      { 57.4f, 55.5f },
      { 55.6f, 51 },
      { 51.8f, 43.5f },
      { 48.8f, 36 },
      { 48.4f, 26 },
      { 47.6f, 18 },
      { 46, 11 },
      { 43.8f, 5 },
      { 42.3f, -6 },
      { 42.3f, -22 },
      { 39.6f, -29.5f } },
    { { 36.6f, -38.5f }, { 35.9f, -48 } },
    { { 70.9f, 40 }, { 70.6f, 26 }, { 67, 20 }, { 64.2f, 16 }, { 64.2f, 8 }, { 66, 1 } }, // the way to the second post
    { { 70.2f, 7 }, { 70, 13 }, { 72.3f, 19 }, { 74.6f, 25 }, { 78, 29.2f }, { 82, 31 }, { 92, 32.2f } },
};

// From the ledge one has to see what is aimed at, and from the hut and the first post what comes down the last bends.
bool HidesTarget( Mireo_Vector_2 xPlace, float fTop )
{
    constexpr Mireo_Vector_3 LEDGE = { -137, 35, 46 }, YARD = { -108, 13.8f, -18 }, OVERLOOK = { 5, 23, 29 };
    constexpr float CLEAR = 7;
    constexpr std::pair<Mireo_Vector_3, Mireo_Vector_3> axVIEWS[] = {
        { LEDGE, { CONTENT_PASS_FIRST_POST.x, 24, CONTENT_PASS_FIRST_POST.y } },
        { LEDGE, { CONTENT_PASS_SECOND_POST.x, 28, CONTENT_PASS_SECOND_POST.y } },
        { LEDGE, { CONTENT_PASS_TOWER.x, 32, CONTENT_PASS_TOWER.y } },
        { LEDGE, { -24, 14.6f, -30 } },
        { LEDGE, CONTENT_PASS_GALLERY },
        { LEDGE, CONTENT_PASS_BRIDGE },
        { YARD, CONTENT_PASS_BEND },
        { OVERLOOK, CONTENT_PASS_BEND }
    };
    return std::ranges::any_of( axVIEWS, [&]( const auto& xView ) {
        const auto& [xEye, xTarget] = xView;
        const Mireo_Vector_2 xWay{ xTarget.x - xEye.x, xTarget.z - xEye.z }, xOffset = xPlace - Mireo_Vector_2{ xEye.x, xEye.z };
        const float fShare = Mireo_Vector_2::DotProduct( xOffset, xWay ) / xWay.MagnitudeSquared();
        return fShare > 0 && fShare < 1.02f && ( xOffset - xWay * fShare ).Magnitude() < CLEAR &&
               fTop > Content_Mix( xEye.y, xTarget.y, fShare ) - 1;
    } );
}

bool IsWooded( Mireo_Vector_2 xPlace )
{
    constexpr float TREE_LINE = 46, STEP = 3;
    const float fHeight = Content_GetPassHeight( xPlace );
    const float fSlope = std::max( std::abs( Content_GetPassHeight( xPlace + Mireo_Vector_2{ STEP, 0 } ) - fHeight ),
                                   std::abs( Content_GetPassHeight( xPlace + Mireo_Vector_2{ 0, STEP } ) - fHeight ) ) /
                         STEP;
    return fSlope < 0.9f && Content_Noise{ 711 }.Fractal( 30 + xPlace.x / 38, 30 + xPlace.y / 38, 2 ) >
                                0.48f + 0.2f * Content_SmoothStep( 22, TREE_LINE, fHeight );
}

bool IsInCrag( Mireo_Vector_2 xPlace )
{
    return std::ranges::any_of( s_axCrags, [&]( const Crag& xCrag ) {
        return ( xPlace - xCrag.m_xPlace ).Magnitude() < std::max( xCrag.m_xHalfSize.x, xCrag.m_xHalfSize.y );
    } );
}

void AddWoods( const Content_Land& xLand )
{
    constexpr float SPACING = 6.5f, CLEAR = 4.5f;
    constexpr float BEHIND_BRAZIER = 17; // or a fir would seem to grow out of it
    const Content_Region& xRegion = xLand.GetRegion();
    const Content_Rectangle xArea = xRegion.m_xGround.Grown( -2 );
    Content_Random xRandom( 712 );
    for ( float fZ = xArea.m_fBottom; fZ < xArea.m_fTop; fZ += SPACING )
    {
        for ( float fX = xArea.m_fLeft; fX < xArea.m_fRight; fX += SPACING )
        {
            const float fEast = xRandom.Between( 0, SPACING ), fNorth = xRandom.Between( 0, SPACING );
            const Mireo_Vector_2 xPlace = { fX + fEast, fZ + fNorth };
            const float fHeight = xRandom.Between( 5, 12 );
            if ( IsWooded( xPlace ) && !IsInCrag( xPlace ) && xRegion.GetDistanceToRoad( xPlace ) > CLEAR &&
                 ( xPlace - CONTENT_PASS_HUT ).Magnitude() > 9 &&
                 ( xPlace - CONTENT_PASS_FIRST_POST ).Magnitude() > BEHIND_BRAZIER &&
                 !HidesTarget( xPlace, xLand.GetHeight( xPlace ) + fHeight ) )
                Content_AddForestTree( xLand, xPlace, fHeight );
        }
    }
}
}

void Content_BuildPass( const Content_Land& xLand )
{
    const auto fnSite = [&]( const Mireo_Vector_3& xPoint ) { return xLand.GetMiddle().At( xPoint ); };
    Content_AddSnowGallery( fnSite( CONTENT_PASS_GALLERY ) );
    Content_AddViaduct( fnSite( CONTENT_PASS_BRIDGE ) );
    Content_AddTollTower( xLand.GetSite( CONTENT_PASS_TOWER ) );
    for ( const Mireo_Vector_2 xPost : { CONTENT_PASS_FIRST_POST, CONTENT_PASS_SECOND_POST } )
        Content_AddSignalPost( xLand.GetSite( xPost ) );
    Content_AddHouse( xLand.GetSite( CONTENT_PASS_HUT, 180 ), BORDER_HUT );
    for ( const auto& [xRoadEnd, fTurn] :
          { std::pair( Mireo_Vector_2{ -152.6f, -38.3f }, 92.0f ), { { 152.8f, 13.9f }, 78.0f } } )
        Content_AddRoadblock( xLand.GetSite( xRoadEnd, fTurn ) );
    for ( const auto& [xPlace, fTurn, xHalfSize, fHeight] : s_axCrags )
        Content_AddCrag( xLand.GetSite( xPlace, fTurn ), xHalfSize, fHeight, SNOW_CAP );
    for ( const Content_Places axWall : s_aaxWalls )
        Content_AddFieldWall( xLand, axWall, 1.15f, true );
    for ( const Content_Places axWall : s_aaxPathWalls )
        Content_AddFieldWall( xLand, axWall, ABOVE_RUNNERS, true );
    for ( const Content_Places axRope : s_aaxRopes )
        Content_AddRope( xLand, axRope );
    AddWoods( xLand );
    Content_AddGroves( xLand, IsWooded );
    Content_TintGroves( xLand.GetMiddle().GetScene(), { 0.8f, 0.86f, 0.95f, 1 } ); // in a haze their snow would glow
}

std::span<const Content_Start> Content_GetPassStarts()
{
    return s_axStarts;
}
