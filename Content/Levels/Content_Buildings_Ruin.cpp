#include "Levels/Content_Boundary.h"
#include "Levels/Content_Buildings.h"
#include "Levels/Content_Props.h"

namespace
{
constexpr float RUIN_WALL = 0.45f;

// A wall of stumps side by side, each a metre wide and of its own height; 0 leaves a gap.
void AddBrokenWall( const Content_Site& xSite, std::initializer_list<float> afHeights )
{
    constexpr float BREAK = 0.3f; // share of the step to the next stump over which the top slopes
    float fX = -float( afHeights.size() ) / 2;
    for ( const float* pfHeight = afHeights.begin(); pfHeight != afHeights.end(); ++pfHeight, ++fX )
    {
        if ( *pfHeight == 0 )
            continue;
        const float fLeft = Content_Mix( *pfHeight, pfHeight == afHeights.begin() ? *pfHeight : pfHeight[-1], BREAK );
        const float fRight = Content_Mix( *pfHeight, pfHeight + 1 == afHeights.end() ? *pfHeight : pfHeight[1], BREAK );
        std::array<Mireo_Vector_3, 8> axCorners;
        for ( int i = 0; i < 8; ++i )
            axCorners[i] = { fX + float( i & 1 ), i & 2 ? ( i & 1 ? fRight : fLeft ) : -0.1f, i & 4 ? RUIN_WALL : 0 };
        xSite.AddBlock( CONTENT_STONE, axCorners, CONTENT_STANDING );
        Content_StopPlayersAround( xSite.At( { fX + 0.5f, 0, RUIN_WALL / 2 } ), 1, RUIN_WALL );
    }
}
}

void Content_AddRuin( const Content_Site& xSite )
{
    // The end walls stand between the long ones.
    constexpr float HALF_WIDTH = 3.5f, HALF_DEPTH = 2.5f + RUIN_WALL;
    AddBrokenWall( xSite.At( { 0, 0, -HALF_DEPTH } ), { 2.9f, 2.3f, 0, 0, 1.2f, 0.9f, 1.7f } );
    AddBrokenWall( xSite.At( { 0, 0, HALF_DEPTH }, 180 ), { 1.3f, 0.7f, 0, 1.0f, 2.4f, 3.0f, 3.1f } );
    AddBrokenWall( xSite.At( { HALF_WIDTH, 0, 0 }, -90 ), { 1.9f, 1.0f, 0.9f, 1.5f, 1.2f } );
    AddBrokenWall( xSite.At( { -HALF_WIDTH, 0, 0 }, 90 ), { 3.6f, 4.6f, 5.4f, 4.5f, 3.3f } );

    // Nobody runs into a gap between one of them and a wall: the first lies along the back, the second is too low to pass under.
    constexpr Content_Finish CHARRED = CONTENT_TIMBER.Lit( 0.55f );
    xSite.AddBeam( CHARRED, { -3.2f, 3, 2.3f }, { 0.4f, 0, 2.35f }, 0.2f, 0.22f, CONTENT_ALL_SIDES );
    Content_StopPlayersAround( xSite.At( { -1.7f, 0, 2.33f } ), 3, 0.2f ); // on it a runner would get over the wall
    xSite.AddBeam( CHARRED, { -3.2f, 1.5f, -0.2f }, { -0.5f, 0, 0.8f }, 0.18f, 0.2f, CONTENT_ALL_SIDES );
    for ( const Mireo_Vector_3& xHeap : { Mireo_Vector_3{ 2, 0, 1.6f }, { 2.2f, -0.15f, -3.6f } } )
        xSite.At( xHeap ).AddRound( CONTENT_STONE, { { 1.5f, -0.1f }, { 0.7f, 0.4f }, { 0, 0.55f } }, 7 );
}
