/*
 * Builds the bell tower out of four equal walls, of which only the front has a door, a winding
 * stair inside, a belfry and a spire, and also makes the bell itself in two grades of detail. The
 * levels derive from a few constants, so the stair ends exactly at the belfry's boards and the rod
 * exactly at CONTENT_TOWER_TIP. The belfry has a floor only over the front half, and the stair's
 * angles are chosen to come up at the open edge of it.
 */
#include "Dynamics/Mireo_Collision_Object.h"
#include "Levels/Content_Boundary.h"
#include "Levels/Content_Buildings.h"
#include "Levels/Content_Facade.h"
#include "Levels/Content_Props.h"

namespace
{
constexpr float TOWER_HALF = 3.1f, TOWER_WALL = 0.5f, TOWER_INNER = TOWER_HALF - TOWER_WALL;
constexpr float TOWER_NEWEL = 1.0f; // the pillar that the stairs wind round
constexpr float TOWER_BOARDS = 0.15f;
// This puts the belfry's floor at 13.5 and the top of the walls at 18.1.
constexpr float TOWER_CLIMB = 13.2f, TOWER_BELFRY = CONTENT_FLOOR_HEIGHT + TOWER_CLIMB, TOWER_TOP = TOWER_BELFRY + 4.6f;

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
        // Each side goes past its right corner only and covers it with a right face. As the sides
        // are turned copies, the left corner is covered by the neighbour.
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

// They wind from beside the door to the belfry, anticlockwise, as wide as the tower: on flights along its walls whoever turned at
// a landing had one right behind him, and the camera in him.
void AddStairs( const Content_Site& xSite )
{
    constexpr int STEPS = 80;
    // 80 steps of 7.5 degrees make 600, from -60 to 540: beside the door at the front, round by
    // the right and the back, and up on the left. One full turn is 48 steps of 0.165, which leaves
    // 7.92 between flights.
    constexpr float FIRST = -60, TURN = 7.5f, RISE = TOWER_CLIMB / STEPS; // degrees from the right; each corner lies between two
    const auto fnOnRay = []( int iStep, float fRadius ) -> Mireo_Vector_2 {
        const float fAngle = Mireo_Maths::DegToRad( FIRST + TURN * float( iStep ) );
        const Mireo_Vector_2 xRay = { std::cos( fAngle ), std::sin( fAngle ) };
        // The smaller of the radius and the way to the square wall: 2.6 straight on, 3.68 into a
        // corner. The divisor is at least 0.707, so it can't be 0.
        return xRay * std::min( fRadius, TOWER_INNER / std::max( std::abs( xRay.x ), std::abs( xRay.y ) ) );
    };
    for ( int iStep = 0; iStep < STEPS; ++iStep )
    {
        std::array<Mireo_Vector_3, 8> axCorners;
        // Bit 0 chooses the outer end, bit 1 the top, bit 2 the ray of the next step. The inner
        // end reaches 0.05 into the pillar, so that its flat sides leave no gap.
        for ( int i = 0; i < 8; ++i )
        {
            const int iRay = iStep + ( i & 4 ? 1 : 0 );
            const Mireo_Vector_2 xPlace = fnOnRay( iRay, i & 1 ? Mireo_Maths::LargeFloat : TOWER_NEWEL - 0.05f );
            // The tread is level, but the underside slants from ray to ray; each step's ends at
            // the height where the next one's begins, which makes a smooth slope.
            const float fUp = i & 2 ? RISE * float( iStep + 1 ) : RISE * float( iRay ) - TOWER_BOARDS;
            axCorners[i] = { xPlace.x, CONTENT_FLOOR_HEIGHT + fUp, xPlace.y };
        }
        xSite.AddBlock( CONTENT_PLANKS.Coarse().Lit( 0.8f ), axCorners, CONTENT_FRONT );
        xSite.AddBlock( CONTENT_PLANKS.Coarse(), axCorners, CONTENT_TOP | CONTENT_BOTTOM );
        if ( iStep == 13 || iStep == 43 ) // further up it is day
        {
            constexpr Mireo_AABB SHAFT = { -TOWER_INNER, TOWER_INNER, -TOWER_BELFRY, TOWER_BELFRY, -TOWER_INNER, TOWER_INNER };
            const Mireo_Vector_2 xHook = fnOnRay( iStep, TOWER_NEWEL + 0.1f );
            // Step 13 has its tread at 2.61, so its lantern hangs at 5.11; that of step 43 hangs
            // at 10.06.
            const Mireo_Vector_3 xLantern = { xHook.x, axCorners[2].y + 2.5f, xHook.y }; // over those on the next steps
            xSite.At( xLantern ).AddBox( CONTENT_TIMBER, { -0.1f, 0.1f, -0.06f, 0, -0.1f, 0.1f }, CONTENT_ALL_SIDES );
            Content_AddLantern( xSite.At( xLantern ), CONTENT_DETAIL_PLAIN );
            xSite.AddLamp( xLantern + Mireo_Vector_3{ 0, 0.15f, 0 }, 5.5f, SHAFT.Grown( 0.05f ) );
        }
    }
    constexpr float TOP = TOWER_BELFRY - 0.01f; // half of it lies in the belfry's boards
    xSite.AddFaceted( TOWER_PLASTER, { { TOWER_NEWEL, CONTENT_FLOOR_HEIGHT }, { TOWER_NEWEL, TOP }, { 0, TOP } }, 12 );
}

void AddBelfry( const Content_Site& xFloor )
{
    constexpr float CEILING = TOWER_TOP - TOWER_BELFRY - 0.2f;
    // Boards only in front of the middle. Behind it the last flight needs the room.
    xFloor.AddBox( CONTENT_PLANKS, { -TOWER_INNER, TOWER_INNER, -TOWER_BOARDS, 0, -TOWER_INNER, 0 },
                   CONTENT_TOP | CONTENT_BOTTOM | CONTENT_BACK );
    xFloor.AddBox( CONTENT_PLANKS.Coarse(), { -TOWER_INNER, TOWER_INNER, CEILING, CEILING, -TOWER_INNER, TOWER_INNER },
                   CONTENT_BOTTOM );
    // The rail follows the open edge from the pillar to the right wall; the gap at the left is
    // where the stairs arrive.
    const Mireo_Vector_3 axPosts[] = { { -TOWER_NEWEL, 0, 0 }, { TOWER_NEWEL, 0, 0 }, { TOWER_INNER - 0.06f, 0, 0 } };
    Content_AddRailing( xFloor, CONTENT_TIMBER, axPosts );

    constexpr float BELL = CONTENT_TOWER_BELL - TOWER_BELFRY;
    xFloor.AddBeam( CONTENT_TIMBER, { 0, BELL, 0 }, { 0, CEILING, 0 }, 0.5f, 0.24f, CONTENT_AROUND | CONTENT_BOTTOM );
    Content_AddBell( xFloor.At( { 0, BELL, 0 } ), CONTENT_DETAIL_PLAIN );
    // This removes the piece added last, so it must directly follow the bell, whose plain form has
    // to remain a single piece.
    xFloor.GetScene().m_axPieces.pop_back(); // seen is the one that swings
}

void AddSpire( const Content_Site& xTop )
{
    // The radius goes to the corners: a square whose sides are 3.6 from the middle has them at
    // 5.09.
    constexpr float EAVES = ( TOWER_HALF + 0.5f ) * 1.41421356f, TIP = 13;
    xTop.AddFaceted( CONTENT_TIMBER, { { 0, 0 }, { EAVES, 0 }, { EAVES, 0.14f } }, 4 );
    xTop.AddFaceted( TOWER_COPPER, { { EAVES, 0.14f }, { 3.1f, 1.2f }, { 1.4f, 3.2f } }, 4 );
    xTop.AddFaceted( TOWER_COPPER, { { 2.75f, 0.8f }, { 1.7f, 3.4f }, { 0, TIP } }, 8 );

    // What remains up to the tip: 32.8 - 18.1 - 12.7 = 2.
    constexpr float FINIAL = TIP - 0.3f, ROD = CONTENT_TOWER_TIP - TOWER_TOP - FINIAL;
    xTop.At( { 0, FINIAL, 0 } )
        .AddRound( TOWER_BRONZE, { { 0, 0 }, { 0.26f, 0.15f }, { 0.26f, 0.4f }, { 0.04f, 0.56f }, { 0.03f, ROD } }, 6 );
}
}

void Content_AddBell( const Content_Site& xSite, Content_Detail eDetail )
{
    // Both profiles run from the axis below to the origin, from which the bell hangs. The plain
    // one closes the mouth with a shallow cone and has no clapper.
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
