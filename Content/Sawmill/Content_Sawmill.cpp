#include "Sawmill/Content_Sawmill.h"

#include "Levels/Content_Airs.h"
#include "Levels/Content_Level.h"
#include "Levels/Content_Map.h"
#include "People/Content_People.h"
#include "Sawmill/Content_SawmillArena.h"
#include "Sawmill/Content_SawmillMission.h"
#include "Sawmill/Content_SawmillPlan.h"
#include "Sawmill/Content_SawmillScenes.h"
#include "Toolkit/Content_Noise.h"

namespace
{
constexpr int SAWMILL_MISSION = 4, SAWMILL_ARENA = 40;

constexpr Content_Rectangle SAWMILL_GROUND = { -128, 128, -64, 64 };
constexpr Content_Rectangle LEVEL_YARD = { -22, 76, -30, 22 };

constexpr Mireo_Vector_2 s_axValleyRoad[] = {
    { -128, -10 }, { -96, -14 }, { -70, -11 }, { -44, -5 }, { -20, -3 },  { 30, -4 },
    { 58, -7 },    { 72, -16 },  { 84, -28 },  { 92, -31 }, { 108, -31 }, { 128, -34 }
};
constexpr Mireo_Vector_2 s_axYard[] = { { -14, -3 }, { 52, -4 } };
constexpr Mireo_Vector_2 s_axGunRoad[] = { { 44, -2 }, { 45, 14 }, { 50, 32 }, { 58, 36.5f }, { 84, 36.5f }, { 92, 36 } };
constexpr Mireo_Vector_2 s_axForestPath[] = { { -106, 30 }, { -94, 28 }, { -82, 21 }, { -68, 22 },
                                              { -54, 16 },  { -40, 15 }, { -24, 4 } };
constexpr Mireo_Vector_2 s_axFootPath[] = { { -106, 30 }, { -105, 14 }, { -98, 4 }, { -89, -2 } };
constexpr Content_Course s_axRoads[] = {
    { s_axValleyRoad, 2.1f }, { s_axYard, 7 }, { s_axGunRoad, 1.8f }, { s_axForestPath, 0.7f }, { s_axFootPath, 0.5f }
};

constexpr Mireo_Vector_2 s_axRiver[] = { { -128, -46 }, { -96, -43 }, { -60, -45 }, { -24, -42 },
                                         { 12, -44 },   { 50, -42 },  { 86, -43 },  { 128, -44 } };

// It begins beyond the ridge: water levels the ground around it, and whoever ran down the slope that this left was hurt.
constexpr Mireo_Vector_2 s_axDitch[] = { { -88, -2.5f }, { -84, -5 }, { -64, -22 }, { -44, -27 },
                                         { -20, -28 },   { -2, -30 }, { 8, -40 } };
constexpr Content_Course s_axWaters[] = { { s_axRiver, 5.5f }, { s_axDitch, 0.8f } };

// Rises from 0 to 1 within so many metres of the rectangle's edge.
float GetTable( const Content_Rectangle& xArea, Mireo_Vector_2 xPlace, float fSlope )
{
    return Content_SmoothStep( fSlope, 0, xArea.GetDistance( xPlace ) );
}

float GetSawmillHeight( Mireo_Vector_2 xPlace )
{
    constexpr Content_Rectangle BLUFF = { 86, 140, 22, 80 }, CLIFF = { 105, 150, -16, 15 };
    constexpr float RAMP_FROM = 58, RAMP_TO = 85, RAMP_AT = 36.5f;
    const auto [fX, fZ] = xPlace;
    const float fRolling = 2.6f * Content_Noise{ 711 }.Fractal( 50 + fX / 22, 50 + fZ / 22, 3 ) - 0.9f;
    float fHeight = std::max( fRolling, -0.2f ) * Content_SmoothStep( 0, 12, LEVEL_YARD.GetDistance( xPlace ) );

    // The ridge on which the mission begins, and the wood's edge in the north.
    fHeight += 8.5f * Content_SmoothStep( -72, -100, fX + 0.12f * fZ ) * Content_SmoothStep( -8, 20, fZ );
    fHeight += 5 * Content_SmoothStep( 44, 62, fZ ) * Content_SmoothStep( 80, 50, fX );

    // The bluff, and the way up.
    float fBluff = CONTENT_BLUFF_HEIGHT * GetTable( BLUFF, xPlace, 7 );
    const float fRamp = CONTENT_BLUFF_HEIGHT * Content_Saturate( ( fX - RAMP_FROM ) / ( RAMP_TO - RAMP_FROM ) );
    fBluff = Content_Mix( fBluff, fRamp,
                          Content_SmoothStep( 9.5f, 4.6f, std::abs( fZ - RAMP_AT ) ) *
                              Content_SmoothStep( RAMP_TO + 6, RAMP_TO, fX ) );
    fHeight = std::max( fHeight, std::max( fBluff, 16 * GetTable( CLIFF, xPlace, 8 ) ) );

    const float fOut = SAWMILL_GROUND.Grown( -8 ).GetDistance( xPlace );
    const float fHills =
        8 * Content_SmoothStep( 0, 30, fOut ) +
        46 * Content_SmoothStep( 10, 170, fOut ) * Content_Noise{ 712 }.Fractal( 50 + fX / 110, 50 + fZ / 110, 3 );
    return fHeight + fHills;
}

// Where no grass holds on to the slope.
float GetSawmillRockShare( Mireo_Vector_2 xPlace )
{
    constexpr float STEP = 2.5f, UNEVEN = 2; // or a cliff's foot would be a green bank with a straight edge
    const auto fnRise = [&]( Mireo_Vector_2 xStep ) {
        return GetSawmillHeight( xPlace + xStep ) - GetSawmillHeight( xPlace - xStep );
    };
    const float fSlope = Mireo_Vector_2{ fnRise( { STEP, 0 } ), fnRise( { 0, STEP } ) }.Magnitude() / ( 2 * STEP );
    const float fPatches = Content_Noise{ 713 }.Fractal( 50 + xPlace.x / 4, 50 + xPlace.y / 4, 4 ) - 0.5f;
    const float fSlides = Content_SmoothStep( 0.6f, 0.75f, fSlope ); // below that a lone rock would be a blot in the grass
    return fSlides * Content_SmoothStep( 0.6f, 1.0f, fSlope + UNEVEN * fPatches );
}

constexpr Content_GroundColours SAWMILL_EARTH = { .m_xLush = Content_Rgb( 0x4A6240 ),
                                                  .m_xDry = Content_Rgb( 0x76704A ),
                                                  .m_xDust = Content_Rgb( 0x8A755C ),
                                                  .m_xSoil = Content_Rgb( 0x4E4438 ),
                                                  .m_xStubble = Content_Rgb( 0x5E6446 ) };
}

constinit const Content_Region g_xContentSawmill = {
    .m_szFolder = "sawmill",
    .m_xOrigin = { 30, 0, -51 }, // so all of it lies in the first window of the mission's map, and on the arena's
    .m_xGround = SAWMILL_GROUND,
    .m_fSquareSize = 32,
    .m_iMapSize = 256,
    .m_fShadowDetail = 0.12f,
    .m_iCellsOfSquare = 8,
    .m_fHighestPlace = CONTENT_BLUFF_HEIGHT,
    .m_pfnGetHeight = GetSawmillHeight,
    .m_axRoads = s_axRoads,
    .m_axWaters = s_axWaters,
    .m_xColours = SAWMILL_EARTH,
    .m_pfnGetRockShare = GetSawmillRockShare,
    .m_xAir = g_xContentRainyNight,
    .m_axChanges = CONTENT_BY_NIGHT,
};

void Content_WriteSawmill( Content_Output& xOutput )
{
    Content_WriteSawmillSoundtrack( xOutput );
    const Content_Level xLevel( xOutput, g_xContentSawmill, Content_BuildSawmill );
    for ( const int eMission : { SAWMILL_MISSION, SAWMILL_ARENA } )
        Content_WriteMap( xOutput, xLevel.GetLand(), eMission );
    xLevel.Write( { "level02b", Content_GetSawmillStarts(), CONTENT_RAIN_PEOPLE_FILE, Content_PopulateSawmillMission } );
    xLevel.Write( { "mp_02a", Content_GetSawmillMatchStarts(), nullptr, Content_PopulateSawmillArena } );
}
