#include "Pass/Content_PassLand.h"

#include "Levels/Content_Airs.h"
#include "Toolkit/Content_Noise.h"

namespace
{
// East, height, north.
struct Way
{
    std::span<const Mireo_Vector_3> m_axPoints;
    float m_fHalfWidth, m_fShoulder; // level across, then so far down or up to the slope beside it
    float m_fSteepest = 20;          // metres that the land beside it rises or falls in one
};

// clang-format off
constexpr Mireo_Vector_3 s_axWestRoad[] = { { -240, 5, -30 }, { -160, 10, -38 }, { -120, 11, -40 }, { -70, 12.5f, -37 },
                                            { -34, 14.3f, -34.3f },
                                            { 15, 15.3f, -34 } };
constexpr Mireo_Vector_3 s_axEastRoad[] = { { 41, 15.3f, -34 }, { 60, 16.8f, -35 }, { 84, 18.6f, -38 }, { 106, 20.6f, -33 },
                                            { 119, 22.8f, -20 }, { 113, 25, -4 }, { 119, 27.2f, 9 }, { 134, 29, 15 },
                                            { 152, 30, 14 }, { 180, 29, 8 }, { 250, 18, -14 } };
constexpr Mireo_Vector_3 s_axLedge[] = { { -142, 34, 57 }, { -141, 34, 38 } };
constexpr Mireo_Vector_3 s_axDescent[] = { { -141, 34, 49 }, { -141, 34, 39 }, { -143, 28.5f, 24 }, { -141, 22.5f, 8 }, { -134, 16, -8 },
                                           { -122, 12.3f, -18 } }; // seen from where the player starts
constexpr Mireo_Vector_3 s_axGoatPath[] = { { -141, 34, 56 }, { -124, 30, 58 }, { -106, 26.5f, 51 }, { -84, 25.5f, 45 }, { -62, 25, 42 },
                                            { -36, 24.5f, 40 }, { -14, 24, 34 }, { 5, 24, 33 }, { 9, 21, 20 }, { -2, 17.5f, 4 },
                                            { -10, 15, -14 }, { -12, 14.5f, -28 } };
constexpr Mireo_Vector_3 s_axIntoGorge[] = { { 4, 15.2f, -22 }, { 14, 14.4f, -14 }, { 23, 9.5f, 8 }, { 32, 4.8f, 32 } };
constexpr Mireo_Vector_3 s_axOutOfGorge[] = { { 25, 2.5f, -48 }, { 29, 3.5f, -62 }, { 41, 9.5f, -76 }, { 54, 15.5f, -58 }, { 60, 16.8f, -38 } };
constexpr Mireo_Vector_3 s_axEastPath[] = { { 64, 17, -30 }, { 70, 21, -8 }, { 66, 25, 14 }, { 78, 28, 34 }, { 104, 29, 36 }, { 130, 30, 31 } };

constexpr float LEANING = 1.9f; // the ground's cells are too large for upright walls: a map would be smeared over them

constexpr Way s_axWays[] =
{
    { s_axLedge,      5,    2, LEANING },
    { s_axIntoGorge,  3, 2 },
    { s_axOutOfGorge, 3, 3 },
    { s_axDescent,    3.6f, 4, LEANING },
    { s_axGoatPath,   3.6f, 4, LEANING },
    { s_axEastPath,   1.6f, 5 },
    { s_axWestRoad,   5.2f, 5 },
    { s_axEastRoad,   4.2f, 6 },
};

struct Terrace
{
    Mireo_Vector_2 m_xMiddle;
    float m_fHeight, m_fRadius, m_fShoulder;
};

constexpr Terrace s_axTerraces[] =
{
    { CONTENT_PASS_FIRST_POST,  24,  6, 5 },
    { CONTENT_PASS_SECOND_POST, 28,  6, 6 },
    { CONTENT_PASS_TOWER,   30,   11, 8 },
    { CONTENT_PASS_HUT,     12,   10, 8 },
    { { 22.5f, -6 },            12.5f, 3, 3 }, // or the ways into the gorge would leave spikes at its rim
    { { 25.6f, 3.2f },          10.2f, 1, 2 },
    { { 43, -61 },              17, 4, 5 },
};
// clang-format on

constexpr float ROAD_HALF_WIDTH = 2.6f, PATH_HALF_WIDTH = 0.5f;

template <size_t uCOUNT> constexpr std::array<Mireo_Vector_2, uCOUNT> Flatten( const Mireo_Vector_3 ( &axPoints )[uCOUNT] )
{
    std::array<Mireo_Vector_2, uCOUNT> axPlaces = {};
    for ( size_t u = 0; u < uCOUNT; ++u )
        axPlaces[u] = { axPoints[u].x, axPoints[u].z };
    return axPlaces;
}

constexpr auto s_axWestCourse = Flatten( s_axWestRoad );
constexpr auto s_axEastCourse = Flatten( s_axEastRoad );
constexpr auto s_axDescentCourse = Flatten( s_axDescent );
constexpr auto s_axGoatCourse = Flatten( s_axGoatPath );
constexpr auto s_axEastPathCourse = Flatten( s_axEastPath );
constexpr Content_Course s_axRoads[] = { { s_axWestCourse, ROAD_HALF_WIDTH },
                                         { s_axEastCourse, ROAD_HALF_WIDTH },
                                         { s_axDescentCourse, PATH_HALF_WIDTH },
                                         { s_axGoatCourse, PATH_HALF_WIDTH },
                                         { s_axEastPathCourse, PATH_HALF_WIDTH } };

// Of the nearest point of a way.
struct Nearest
{
    float m_fDistance, m_fHeight;
};

Nearest FindNearest( std::span<const Mireo_Vector_3> axPoints, Mireo_Vector_2 xPlace )
{
    Nearest xNearest{ Mireo_Maths::LargeFloat, 0 };
    for ( size_t u = 0; u + 1 < axPoints.size(); ++u )
    {
        const Mireo_Vector_2 xFrom = { axPoints[u].x, axPoints[u].z };
        const Mireo_Vector_2 xAlong = Mireo_Vector_2{ axPoints[u + 1].x, axPoints[u + 1].z } - xFrom;
        const float fShare = Content_Saturate( Mireo_Vector_2::DotProduct( xPlace - xFrom, xAlong ) / xAlong.MagnitudeSquared() );
        const float fDistance = ( xPlace - xFrom - xAlong * fShare ).Magnitude();
        if ( fDistance < xNearest.m_fDistance )
            xNearest = { fDistance, Content_Mix( axPoints[u].y, axPoints[u + 1].y, fShare ) };
    }
    return xNearest;
}

// Sharp crests between rounded hollows.
float GetRidges( uint32_t uSeed, Mireo_Vector_2 xPlace, float fSize )
{
    const float fNoise = Content_Noise{ uSeed }.Fractal( 50 + xPlace.x / fSize, 50 + xPlace.y / fSize, 3 );
    return 1 - std::min( std::abs( fNoise - 0.5f ) * 5, 1.0f );
}

// It climbs to the saddle in the east, and falls away behind it: so the tower there stands against the sky.
float GetMountains( Mireo_Vector_2 xPlace )
{
    const auto [fX, fZ] = xPlace;
    const float fFloor = 11 + 5 * Content_SmoothStep( -140, 60, fX ) + 13 * Content_SmoothStep( 50, 145, fX ) -
                         22 * Content_SmoothStep( 168, 330, fX ) - 8 * Content_SmoothStep( -150, -300, fX );
    const float fOpening = Content_SmoothStep( 120, 260, std::abs( fX ) );
    const float fNorth = 58 * Content_SmoothStep( 26, 108, fZ ) + 80 * Content_SmoothStep( 90, 270, fZ );
    const float fOverhang = 24 * Content_SmoothStep( -92, -120, fX ) * Content_SmoothStep( 50, 60, fZ ); // behind the ledge
    const float fSouth = 26 * Content_SmoothStep( -41, -92, fZ ) + 46 * Content_SmoothStep( -110, -280, fZ );
    const float fHigh = ( fNorth + fOverhang + fSouth ) * ( 1 - 0.35f * fOpening );
    const float fRough = Content_SmoothStep( 3, 30, fHigh );
    return fFloor + fHigh + fRough * ( 9 + 0.16f * fHigh ) * ( GetRidges( 701, xPlace, 64 ) - 0.5f ) +
           1.6f * ( Content_Noise{ 702 }.Fractal( 50 + fX / 19, 50 + fZ / 19, 3 ) - 0.5f );
}

// In the south it opens into a hollow: the land beyond the map is too coarse for its walls.
float CutGorge( Mireo_Vector_2 xPlace, float fHeight )
{
    constexpr float HALF_BED = 4.5f;
    const float fMiddle = 33 + 7 * std::sin( xPlace.y / 38 );
    const float fBed = 2 + 0.025f * ( xPlace.y + 96 ) + 16 * Content_SmoothStep( 66, 120, xPlace.y ) +
                       30 * Content_SmoothStep( -80, -170, xPlace.y );
    const float fAcross =
        std::abs( xPlace.x - fMiddle ) + 4 * ( Content_Noise{ 703 }.Fractal( 50 + xPlace.x / 9, 50 + xPlace.y / 9, 2 ) - 0.5f );
    const float fSteepness = Content_Mix( 2.3f, 0.9f, Content_SmoothStep( -84, -125, xPlace.y ) );
    return std::min( fHeight, fBed + fSteepness * std::max( fAcross - HALF_BED, 0.0f ) );
}
}

float Content_GetPassHeight( Mireo_Vector_2 xPlace )
{
    float fHeight = CutGorge( xPlace, GetMountains( xPlace ) );
    for ( const auto& [xMiddle, fLevel, fRadius, fShoulder] : s_axTerraces )
        fHeight =
            Content_Mix( fHeight, fLevel, Content_SmoothStep( fRadius + fShoulder, fRadius, ( xPlace - xMiddle ).Magnitude() ) );
    for ( const auto& [axPoints, fHalfWidth, fShoulder, fSteepest] : s_axWays )
    {
        const auto [fDistance, fLevel] = FindNearest( axPoints, xPlace );
        fHeight = Content_Mix( fHeight, fLevel, Content_SmoothStep( fHalfWidth + fShoulder, fHalfWidth, fDistance ) );

        const float fMost = 0.5f + fSteepest * std::max( fDistance - fHalfWidth, 0.0f );
        fHeight = std::clamp( fHeight, fLevel - fMost, fLevel + fMost );
    }
    return fHeight;
}

// Snow slides off whatever is steep.
static float Content_GetPassRockShare( Mireo_Vector_2 xPlace )
{
    constexpr float STEP = 1.5f;
    const auto fnRise = [&]( Mireo_Vector_2 xStep ) {
        return Content_GetPassHeight( xPlace + xStep ) - Content_GetPassHeight( xPlace - xStep );
    };
    const float fSlope = Mireo_Vector_2{ fnRise( { STEP, 0 } ), fnRise( { 0, STEP } ) }.Magnitude() / ( 2 * STEP );
    const float fPatches = Content_Noise{ 704 }.Fractal( 50 + xPlace.x / 5, 50 + xPlace.y / 5, 4 ) - 0.5f;
    const float fFar = Content_SmoothStep( -4, 16, g_xContentPass.m_xGround.GetDistance( xPlace ) );
    const float fSlides = Content_SmoothStep( 0.55f, 0.75f, fSlope ); // below that a lone rock would be a blot in the snow
    return fSlides * Content_SmoothStep( 0.75f, 1.05f, fSlope + Content_Mix( 1.3f, 0.3f, fFar ) * fPatches + 0.15f * fFar );
}

constinit const Content_Region g_xContentPass = {
    .m_szFolder = "pass",
    .m_xOrigin = { 16, 20, 0 }, // matches send no height beyond 32 metres above or below the world's zero
    .m_xGround = { -160, 160, -96, 96 },
    .m_fSquareSize = 64,
    .m_iMapSize = 1024,
    .m_fShadowDetail = 0.14f,
    .m_iCellsOfSquare = 20,
    .m_iCellsOfHills = 32,
    .m_fHighestPlace = 40,
    .m_pfnGetHeight = Content_GetPassHeight,
    .m_axRoads = s_axRoads,
    .m_xColours = CONTENT_UNDER_SNOW,
    .m_pfnGetRockShare = Content_GetPassRockShare,
    .m_xAir = g_xContentSnowyNoon,
    .m_axChanges = CONTENT_SNOWED_IN,
};
