/*
 * Describes the village as data and writes the levels, map, soundtrack and sky that belong to it.
 * The courses, fields, paved areas, height function and morning air are gathered in one region,
 * from which a single level object is built. Both the mission and the arena are written from that
 * object, so they share their ground and buildings and differ in starts, people and what is placed
 * in them. The sky is written separately, but from the same air as the region uses.
 */
#include "Village/Content_Village.h"

#include "Levels/Content_Map.h"
#include "Levels/Content_Sky.h"
#include "People/Content_People.h"
#include "Toolkit/Content_Noise.h"
#include "Village/Content_VillageArena.h"
#include "Village/Content_VillageClosing.h"
#include "Village/Content_VillageMission.h"
#include "Village/Content_VillagePlan.h"

namespace
{
constexpr int VILLAGE_MISSION = 2; // the arena has the same map

// Ground inside this area is at height 0, as GetVillageHeight multiplies by the distance from it.
constexpr Content_Rectangle VILLAGE_LEVEL_AREA = { -40, 40, -27, 38 };
constexpr Content_Rectangle s_axPavedAreas[] = { { -13, 14, -7.5f, 12 }, { -27, 24, -2.6f, 3.4f }, { 0.4f, 3.6f, 10, 15 } };

constexpr Mireo_Vector_2 s_axHighStreet[] = { { -120, 40 }, { -76, 12 }, { -56, 4 },  { -40, 2 },  { -26, 0.4f }, { 24, 0.4f },
                                              { 40, -1 },   { 56, -3 },  { 90, -12 }, { 150, -8 }, { 256, -50 } };
constexpr Mireo_Vector_2 s_axBridgeRoad[] = { { 0, 0 }, { 0, -43 }, { -3, -48 }, { -10, -54 }, { -22, -66 }, { -50, -110 } };
constexpr Mireo_Vector_2 s_axFarmLane[] = { { -11, 8 }, { -13, 16 }, { -14, 27 }, { -15, 38 }, { -21, 48 }, { -34, 70 } };
constexpr Mireo_Vector_2 s_axBarnYard[] = { { -14, 27 }, { -23, 27 } };
constexpr Mireo_Vector_2 s_axPondPath[] = { { 27, -1 },   { 27.5f, -16 }, { 24, -23 }, { 12, -26 }, { 0, -25 },
                                            { -20, -24 }, { -36, -19 },   { -41, -8 }, { -40, 2 } };
constexpr Mireo_Vector_2 s_axChurchPath[] = { { 11, 11 }, { 22, 12 }, { 22.5f, 24 }, { 14, 28 }, { 4, 26 }, { -13, 25 } };

constexpr Content_Course s_axRoads[] = { { s_axHighStreet, 2.3f }, { s_axBridgeRoad, 1.9f }, { s_axFarmLane, 1.5f },
                                         { s_axBarnYard, 3.2f },   { s_axPondPath, 0.55f },  { s_axChurchPath, 0.5f } };

constexpr Mireo_Vector_2 s_axBrook[] = { { -50, -29 }, { -40, -34 }, { -30, -37 }, { -19, -34 },
                                         { -8, -36 },  { 8, -36 },   { 18, -39 },  { 28, -38 } };
constexpr Mireo_Vector_2 s_axMouth[] = { { 25, -38.4f }, { 31, -37.5f } };
constexpr Mireo_Vector_2 s_axPond[] = { { 31, -37.5f }, { 39, -36 } };
// The brook stops 3 m short of the pond's first point. The mouth overlaps both, and its 3.6 lies
// between their 2.2 and 5.5, so the water widens in steps.
constexpr Content_Course s_axWaters[] = { { s_axBrook, 2.2f }, { s_axMouth, 3.6f }, { s_axPond, 5.5f } };

// Each rectangle is west, east, south, north in metres from the middle: the first lies 6 to 40 m
// east and 40 to 55 m north.
constexpr Content_Field s_axFields[] = {
    { { 6, 40, 40, 55 }, CONTENT_AUTUMN.m_xStubble, CONTENT_AUTUMN.m_xDry },
    { { 7, 30, -58, -46 }, CONTENT_AUTUMN.m_xStubble, CONTENT_AUTUMN.m_xDry },
    { { -55, -38, 15, 36 }, CONTENT_AUTUMN.m_xDust, CONTENT_AUTUMN.m_xSoil },
    { { -29, -19, -20.5f, -14.5f }, CONTENT_AUTUMN.m_xLush, CONTENT_AUTUMN.m_xSoil },
};

// Gives the height of the dry land alone. Water plays no part in it; the region receives the
// waters beside this function.
float GetVillageHeight( Mireo_Vector_2 xPlace )
{
    const auto [fX, fZ] = xPlace;
    const float fOut = std::sqrt( std::sqrt( fX * fX * fX * fX + fZ * fZ * fZ * fZ ) );
    const float fRolling = 3.6f * Content_Noise{ 301 }.Fractal( 50 + fX / 30, 50 + fZ / 30, 3 ) - 0.9f;
    // The first slope adds 7 m between 42 and 76 m out, the second up to 44 m times the noise
    // between 70 and 230 m.
    const float fHills =
        7 * Content_SmoothStep( 42, 76, fOut ) +
        44 * Content_SmoothStep( 70, 230, fOut ) * Content_Noise{ 302 }.Fractal( 50 + fX / 120, 50 + fZ / 120, 3 );

    // The valley opens to the south-east, and lets the low sun in.
    const float fOpening =
        Content_SmoothStep( 0.45f, 0.95f, Mireo_Vector_2::DotProduct( xPlace.Normalised(), { 0.92f, -0.39f } ) );
    // Where the valley is fully open, 28 percent of the hills remains. The last factor brings in
    // the relief over 14 m: at (47, 0), 7 m outside the level area, half of it is there.
    return ( std::max( fRolling, -0.3f ) + fHills * ( 1 - 0.72f * fOpening ) ) *
           Content_SmoothStep( 0, 14, VILLAGE_LEVEL_AREA.GetDistance( xPlace ) );
}
}

// The sun's direction has length 1, and its y is negative because up is negative in the world.
// Seen from above it lies well within the opening that GetVillageHeight leaves in the hills, so
// turning the sun means turning that opening too.
constinit const Content_Air g_xContentMorning = {
    .m_szSkyFolder = "village",
    .m_xTowardsSun = { 0.7705f, -0.3907f, -0.5036f }, // south-east, 23 degrees up
    .m_xSunlight = { 2.1f, 1.4f, 0.6f },
    .m_xSkylight = { 0.17f, 0.32f, 0.51f },
    .m_xGroundGlow = { 0.12f, 0.125f, 0.12f },
    .m_xLeastLight = { 0.07f, 0.095f, 0.13f },
    .m_xSunColour = Content_Rgb( 0xFFD094 ),
    .m_fSunIntensity = 1.1f,
    .m_xAmbient = { 0.27f, 0.3f, 0.36f },
    .m_xMist = Content_Rgb( 0x9EA69D ),
    .m_xZenith = Content_Rgb( 0x375A74 ),
    .m_xMidSky = Content_Rgb( 0x76949B ),
    .m_xWarmHorizon = Content_Rgb( 0xE3C386 ),
    .m_xCoolHorizon = Content_Rgb( 0xC7B99E ),
    .m_xSunDisc = Content_Rgb( 0xFFF6DA ),
    .m_xHillShade = Content_Rgb( 0x3A565F ),
};

// The ground reaches 64 m from the middle on either axis, which squares of 32 m divide evenly,
// four to a side. A new reach or square size should keep that division whole.
constinit const Content_Region g_xContentVillage = {
    .m_szFolder = "village",
    .m_xOrigin = CONTENT_VILLAGE_MIDDLE,
    .m_xGround = Content_Rectangle{}.Grown( CONTENT_VILLAGE_REACH ),
    .m_fSquareSize = 32,
    .m_iMapSize = 512,
    .m_fShadowDetail = 0.07f,
    .m_pfnGetHeight = GetVillageHeight,
    .m_axRoads = s_axRoads,
    .m_axWaters = s_axWaters,
    .m_axPavedAreas = s_axPavedAreas,
    .m_axFields = s_axFields,
    .m_xColours = CONTENT_AUTUMN,
    .m_xAir = g_xContentMorning,
};

void Content_WriteVillage( Content_Output& xOutput )
{
    Content_WriteVillageClosingSoundtrack( xOutput );
    // Built once for both levels. It has to exist before the map is written, as that takes its
    // land from here.
    const Content_Level xLevel( xOutput, g_xContentVillage, Content_BuildVillage );
    Content_WriteMap( xOutput, xLevel.GetLand(), VILLAGE_MISSION );
    xLevel.Write( { "level01a", Content_GetVillageStarts(), CONTENT_PEOPLE_FILE, Content_PopulateVillageMission } );
    // Matches have no file of people, hence the null pointer.
    xLevel.Write( { "mp_01a", Content_GetMatchStarts(), nullptr, Content_PopulateVillageArena } );
}

void Content_WriteMorningSky( Content_Output& xOutput )
{
    Content_WriteSky( xOutput, g_xContentMorning );
}
