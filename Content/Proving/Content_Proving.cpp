/*
 * Describes a flat test field and writes it out as a level with one mission. The region record
 * holds the ground, roads, colours and air, and two callbacks fill it: one builds the fixed
 * scenery, the other names places and adds the things that act. Both read the same table of
 * plates, so a plate's name always lies on the plate that was built.
 */
#include "Proving/Content_Proving.h"

#include "Levels/Content_Buildings.h"
#include "Levels/Content_Level.h"
#include "Levels/Content_Mission.h"
#include "Levels/Content_Plants.h"
#include "Levels/Content_Props.h"
#include "People/Content_People.h"
#include "Proving/Content_ProvingObjects.h"
#include "Proving/Content_ProvingVehicles.h"
#include "Village/Content_Village.h"

namespace
{
// West, east, south and north edges. The sides of 128 and 384 are whole multiples of the region's
// square size of 64.
constexpr Content_Rectangle PROVING_GROUND = { -64, 64, -64, 320 };

// The first point comes again at the end to close the ring.
constexpr Mireo_Vector_2 s_axRing[] = { { -32, -16 }, { 32, -16 },  { 40, -24 },  { 40, -40 }, { 32, -48 },
                                        { -32, -48 }, { -40, -40 }, { -40, -24 }, { -32, -16 } };
constexpr Content_Course s_axProvingRoads[] = { { s_axRing, 3 } };
constexpr Content_Rectangle s_axProvingPaving[] = { { -3, 3, -3, 2 } };

constexpr Mireo_Vector_2 s_axPlates[] = { { -8, 10 }, { -4, 25 }, { 0, 50 }, { 4, 100 }, { 8, 200 }, { 12, 300 } };
constexpr Content_Start s_axProvingStarts[] = { { { 0, 0 }, 0 }, { { 2, 0 }, 0 } };

// The field lies at height 0. Beyond its edge the land climbs smoothly to 30 over 150 m, and is
// about 15 high halfway.
float GetProvingHeight( Mireo_Vector_2 xPlace )
{
    return 30 * Content_SmoothStep( 0, 150, PROVING_GROUND.GetDistance( xPlace ) );
}

void AddPlate( const Content_Site& xSite )
{
    constexpr Content_Finish WHITE_IRON = { CONTENT_SURFACE_IRON, Content_Grey( 2 ), CONTENT_SHADING_COARSE };
    xSite.AddBox( WHITE_IRON, { -1.5f, 1.5f, 0, 3, 0, 0.1f } );
    xSite.AddBox( CONTENT_BLACK_IRON.Intangible(), { -0.15f, 0.15f, 1.35f, 1.65f, -0.02f, 0 }, CONTENT_FRONT );
}

void BuildProvingGround( const Content_Land& xLand )
{
    for ( const Mireo_Vector_2 xPlace : s_axPlates )
        AddPlate( xLand.GetSite( xPlace ) );

    Content_AddHouse( xLand.GetSite( { -24, 12 } ), { 8,
                                                      7,
                                                      2.9f,
                                                      CONTENT_STONE,
                                                      false,
                                                      CONTENT_ROOF_FLAT,
                                                      CONTENT_SLATES,
                                                      Content_Grey( 0.6f ),
                                                      CONTENT_INTERIOR_STORE,
                                                      { "wdw", ".", ".d.", ".w." } } );
    xLand.GetSite( { -40, 12 } ).AddBox( CONTENT_STONE, { -3, 3, 0, 6, -3, 3 } );
    // The stairs start at z = -1 and run 10 to z = 9, the south edge of the platform, whose height
    // of 6 they also climb. Platform and stairs must change together.
    Content_AddStairs( xLand.GetSite( { -40, -1 } ), CONTENT_STONE, 1.6f, 6, 10 );
    xLand.GetSite( { -12, 4 } ).AddBox( CONTENT_STONE, { -2, 2, 0, 2.5f, 0, 0.5f } );
    Content_AddHighSandbags( xLand.GetSite( { -12, -2 } ) );
    Content_AddLowSandbags( xLand.GetSite( { -17, -2 } ) );
    Content_AddTable( xLand.GetSite( { -22, -2 } ) );
    Content_AddTree( xLand.GetSite( { -27, -2 } ), CONTENT_SPECIES_BUSH, 1.5f );
    Content_AddConifer( xLand.GetSite( { -39.4f, 24 } ), 12 );

    // Blocks of all that levels are built of, but for what house and bush have.
    for ( int i = CONTENT_SURFACE_PLASTER; i <= CONTENT_SURFACE_LEAVES; ++i )
        xLand.GetSite( { -56, 2.2f * float( i ) - 6 } )
            .AddBox( { Content_Surface( i ) }, { -0.7f, 0.7f, -0.3f, 1.6f, -0.7f, 0.7f } );
}

void PopulateProvingGround( Content_Mission& x )
{
    // The name takes the whole metres of the distance, such as "plate25", so two plates may not
    // share one.
    for ( const auto [fEast, fNorth] : s_axPlates )
        x.Name( "plate" + std::to_string( int( fNorth ) ), x.Point( { fEast, fNorth }, 1.5f ) );
    // The 6 is the top of the stone box, so the footing is on the platform and not beneath it.
    x.Name( "platform", x.Footing( { -40, 12, 6 } ) );
    Content_AddProvingObjects( x );
    Content_AddProvingVehicles( x );
}
}

// With constinit the compiler refuses any value that would have to be worked out at start-up, so
// other files can use the region during their own initialisation.
constinit const Content_Region g_xContentProving = {
    .m_szFolder = "proving",
    .m_xOrigin = {},
    .m_xGround = PROVING_GROUND,
    .m_fSquareSize = 64,
    .m_iMapSize = 256,
    .m_fShadowDetail = 0.25f,
    .m_pfnGetHeight = GetProvingHeight,
    .m_axRoads = s_axProvingRoads,
    .m_axPavedAreas = s_axProvingPaving,
    .m_xColours = CONTENT_AUTUMN,
    .m_xAir = g_xContentMorning,
};

void Content_WriteProvingLevel( Content_Output& xOutput )
{
    const Content_Level xLevel( xOutput, g_xContentProving, BuildProvingGround );
    Content_WriteProvingTracks( xOutput );
    xLevel.Write( { "test", s_axProvingStarts, CONTENT_PEOPLE_FILE, PopulateProvingGround } );
}
