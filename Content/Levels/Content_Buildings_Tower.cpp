#include "Dynamics/Mireo_Collision_Object.h"
#include "Levels/Content_Boundary.h"
#include "Levels/Content_Buildings.h"
#include "Levels/Content_Facade.h"
#include "Levels/Content_Props.h"

namespace
{
constexpr float TOWER_HALF = 3.1f, TOWER_WALL = 0.5f, TOWER_INNER = TOWER_HALF - TOWER_WALL;
constexpr float TOWER_STAIR_WIDTH = 1.2f, TOWER_WELL = TOWER_INNER - TOWER_STAIR_WIDTH;
constexpr float TOWER_FLIGHT = 2.2f; // a man stands upright on the last landing, under the belfry's floor
constexpr int TOWER_FLIGHTS = 6;
constexpr float TOWER_BOARDS = 0.15f;
constexpr float TOWER_BELFRY = CONTENT_FLOOR_HEIGHT + TOWER_FLIGHTS * TOWER_FLIGHT, TOWER_TOP = TOWER_BELFRY + 4.6f;

constexpr Content_Finish TOWER_PLASTER = { CONTENT_SURFACE_PLASTER, { 1.1f, 1.04f, 0.92f, 1 } };
constexpr Content_Finish TOWER_TRIM = CONTENT_CUT_STONE.Coarse().Intangible();
constexpr Content_Finish TOWER_COPPER = { CONTENT_SURFACE_TILES, { 0.42f, 0.62f, 0.62f, 1 }, CONTENT_SHADING_COARSE };
constexpr Content_Finish TOWER_BRONZE = { CONTENT_SURFACE_IRON, { 1.5f, 1.15f, 0.6f, 1 }, CONTENT_SHADING_COARSE };

void AddSide( const Content_Site& xSite, bool bFront )
{
    constexpr float MIDDLE = 6.2f, QUOIN = 0.46f, CLOCK = TOWER_BELFRY - 1.7f;
    Content_Facade xFacade{ TOWER_HALF, TOWER_WALL, {} };
    if ( bFront )
        xFacade.m_axOpenings.push_back( { { -0.85f, 0.85f, CONTENT_FLOOR_HEIGHT, 3.3f }, nullptr, true } );
    xFacade.m_axOpenings.push_back( { { -0.3f, 0.3f, 7.6f, 9.2f }, &CONTENT_PICTURE_LEADED, true } );
    xFacade.m_axOpenings.push_back( { { -1.2f, 1.2f, TOWER_BELFRY + 0.8f, TOWER_TOP - 0.7f }, nullptr, true } );

    // Trimmings have no faces that would be dark hairlines from where it is looked at through a scope.
    for ( const auto& [fBottom, fTop] : { std::pair( -0.1f, MIDDLE ), { MIDDLE, TOWER_BELFRY }, { TOWER_BELFRY, TOWER_TOP } } )
    {
        xFacade.AddOutside( xSite, TOWER_PLASTER, fBottom, fTop );
        xFacade.AddInside( xSite, TOWER_PLASTER, std::max( fBottom, CONTENT_FLOOR_HEIGHT ), fTop );
        xSite.AddBox( TOWER_TRIM, { -TOWER_HALF, TOWER_HALF + 0.14f, fTop - 0.25f, fTop, -0.14f, 0 },
                      CONTENT_FRONT | CONTENT_RIGHT | CONTENT_TOP );
    }
    xFacade.AddOpenings( xSite, TOWER_PLASTER );
    xFacade.AddPlinth( xSite, 1.2f );
    xSite.AddBox( CONTENT_STONE.Passable(), { TOWER_HALF - QUOIN, TOWER_HALF + 0.04f, 1.2f, TOWER_TOP, -0.04f, QUOIN },
                  CONTENT_FRONT | CONTENT_RIGHT );
    xSite.AddPicture( CONTENT_JOINERY.Passable(), Content_Site::GetCorners( { -0.9f, 0.9f, CLOCK - 0.9f, CLOCK + 0.9f }, -0.04f ),
                      CONTENT_PICTURE_CLOCK );
}

// Each flight climbs along the right wall of its own site, to a landing in the corner.
void AddStairs( const Content_Site& xSite )
{
    for ( int i = 0; i < TOWER_FLIGHTS; ++i )
    {
        const Content_Site xFlight = xSite.At( { 0, CONTENT_FLOOR_HEIGHT + TOWER_FLIGHT * float( i ), 0 }, -90 * float( i ) );
        Content_AddStairs( xFlight.At( { TOWER_INNER - TOWER_STAIR_WIDTH / 2, 0, -TOWER_WELL } ), CONTENT_PLANKS,
                           TOWER_STAIR_WIDTH, TOWER_FLIGHT, 2 * TOWER_WELL );
        xFlight.AddBox( CONTENT_PLANKS.Coarse(),
                        { TOWER_WELL, TOWER_INNER, TOWER_FLIGHT - TOWER_BOARDS, TOWER_FLIGHT, TOWER_WELL, TOWER_INNER },
                        CONTENT_TOP | CONTENT_BOTTOM );
        constexpr float RAIL = TOWER_WELL - 0.03f;
        xFlight.AddBeam( CONTENT_TIMBER, { RAIL, 1.05f, -RAIL }, { RAIL, 1.05f + TOWER_FLIGHT, RAIL }, 0.06f, 0.08f );
        Content_StopPlayers( xFlight,
                             { { { RAIL, 0, -RAIL },
                                 { RAIL, TOWER_FLIGHT, RAIL },
                                 { RAIL, 1.05f + TOWER_FLIGHT, RAIL },
                                 { RAIL, 1.05f, -RAIL } } },
                             MIREO_POLY_DOUBLE_SIDED ); // who lies would slip under the rail
        xFlight.AddBeam( CONTENT_TIMBER, { RAIL, -TOWER_BOARDS, -RAIL }, { RAIL, 1.2f, -RAIL }, 0.1f, 0.1f, CONTENT_ALL_SIDES );
        if ( i % 2 == 0 )
        {
            constexpr Mireo_AABB SHAFT = { -TOWER_INNER, TOWER_INNER, -TOWER_BELFRY, TOWER_BELFRY, -TOWER_INNER, TOWER_INNER };
            Content_AddLantern( xFlight.At( { RAIL, 1.2f, -RAIL } ), CONTENT_DETAIL_PLAIN );
            xFlight.AddLamp( { RAIL, 1.35f, -RAIL }, 5.5f, SHAFT.Grown( 0.05f ) );
        }
    }
}

void AddBelfry( const Content_Site& xFloor )
{
    constexpr float CEILING = TOWER_TOP - TOWER_BELFRY - 0.2f, RAIL = TOWER_WELL - 0.06f;
    xFloor.AddBox( CONTENT_PLANKS, { -TOWER_INNER, TOWER_INNER, -TOWER_BOARDS, 0, -TOWER_INNER, TOWER_WELL },
                   CONTENT_TOP | CONTENT_BOTTOM | CONTENT_BACK );
    xFloor.AddBox( CONTENT_PLANKS.Coarse(), { -TOWER_INNER, TOWER_INNER, CEILING, CEILING, -TOWER_INNER, TOWER_INNER },
                   CONTENT_BOTTOM );
    const Mireo_Vector_3 axPosts[] = { { -RAIL, 0, RAIL }, { 0.6f, 0, RAIL }, { TOWER_INNER - 0.06f, 0, RAIL } };
    Content_AddRailing( xFloor, CONTENT_TIMBER, axPosts );

    constexpr float BELL = CONTENT_TOWER_BELL - TOWER_BELFRY;
    xFloor.AddBeam( CONTENT_TIMBER, { 0, BELL, 0 }, { 0, CEILING, 0 }, 0.5f, 0.24f, CONTENT_AROUND | CONTENT_BOTTOM );
    Content_AddBell( xFloor.At( { 0, BELL, 0 } ), CONTENT_DETAIL_PLAIN );
    xFloor.GetScene().m_axPieces.pop_back(); // seen is the one that swings
}

void AddSpire( const Content_Site& xTop )
{
    constexpr float EAVES = ( TOWER_HALF + 0.5f ) * 1.41421356f, TIP = 13;
    xTop.AddFaceted( CONTENT_TIMBER, { { 0, 0 }, { EAVES, 0 }, { EAVES, 0.14f } }, 4 );
    xTop.AddFaceted( TOWER_COPPER, { { EAVES, 0.14f }, { 3.1f, 1.2f }, { 1.4f, 3.2f } }, 4 );
    xTop.AddFaceted( TOWER_COPPER, { { 2.75f, 0.8f }, { 1.7f, 3.4f }, { 0, TIP } }, 8 );

    constexpr float FINIAL = TIP - 0.3f, ROD = CONTENT_TOWER_TIP - TOWER_TOP - FINIAL;
    xTop.At( { 0, FINIAL, 0 } )
        .AddRound( TOWER_BRONZE, { { 0, 0 }, { 0.26f, 0.15f }, { 0.26f, 0.4f }, { 0.04f, 0.56f }, { 0.03f, ROD } }, 6 );
}
}

void Content_AddBell( const Content_Site& xSite, Content_Detail eDetail )
{
    if ( eDetail != CONTENT_DETAIL_FULL )
    {
        xSite.AddRound( TOWER_BRONZE,
                        { { 0, -0.65f },
                          { 0.68f, -1.15f },
                          { 0.68f, -1.15f },
                          { 0.46f, -0.85f },
                          { 0.36f, -0.25f },
                          { 0.24f, -0.05f },
                          { 0, 0 } },
                        10 );
        return;
    }
    // Its clapper, its inside, and the outside.
    xSite.AddRound( TOWER_BRONZE,
                    { { 0, -1.23f },
                      { 0.12f, -1.17f },
                      { 0.12f, -1.08f },
                      { 0.03f, -0.98f },
                      { 0.03f, -0.3f },
                      { 0.27f, -0.32f },
                      { 0.35f, -0.8f },
                      { 0.5f, -1.04f },
                      { 0.68f, -1.15f },
                      { 0.68f, -1.15f },
                      { 0.46f, -0.85f },
                      { 0.36f, -0.25f },
                      { 0.24f, -0.05f },
                      { 0, 0 } },
                    16 );
}

void Content_AddBellTower( const Content_Site& xSite )
{
    for ( const float fTurn : { 0.0f, 90.0f, 180.0f, 270.0f } )
        AddSide( xSite.Turned( fTurn ).At( { 0, 0, -TOWER_HALF } ), fTurn == 0 );
    xSite.AddBox( CONTENT_STONE, { -TOWER_INNER, TOWER_INNER, 0, CONTENT_FLOOR_HEIGHT, -TOWER_INNER, TOWER_INNER }, CONTENT_TOP );
    AddStairs( xSite );
    AddBelfry( xSite.At( { 0, TOWER_BELFRY, 0 } ) );
    AddSpire( xSite.At( { 0, TOWER_TOP, 0 } ) );
}
