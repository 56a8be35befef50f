#include "Pass/Content_PassPlan.h"

#include "Levels/Content_Buildings.h"
#include "Levels/Content_Plants.h"
#include "Levels/Content_Props.h"
#include "Pass/Content_PassBuildings.h"
#include "Pass/Content_PassLand.h"
#include "Toolkit/Content_Noise.h"

// Whatever has a turn of 0 faces south; 90 faces west, 180 north, 270 east.

namespace
{
constexpr Content_Start s_axStarts[] = { { { -141, 53 }, 95 }, { { -144, 53 }, 95 } };

// clang-format off
constexpr Content_House HUT =
{
    8, 6, 2.8f, { CONTENT_SURFACE_WOOD, { 0.86f, 0.74f, 0.66f, 1 } }, false, CONTENT_ROOF_GABLED, CONTENT_SLATES, { 0.82f, 0.4f, 0.32f, 1 },
    CONTENT_INTERIOR_HOME, { "wdw", "w", ".d.", "w" },
};
// clang-format on

bool IsWooded( Mireo_Vector_2 xPlace )
{
    constexpr float TREE_LINE = 44, STEP = 3;
    const float fHeight = Content_GetPassHeight( xPlace );
    const float fSlope = std::max( std::abs( Content_GetPassHeight( xPlace + Mireo_Vector_2{ STEP, 0 } ) - fHeight ),
                                   std::abs( Content_GetPassHeight( xPlace + Mireo_Vector_2{ 0, STEP } ) - fHeight ) ) /
                         STEP;
    return fSlope < 0.8f && Content_Noise{ 711 }.Fractal( 30 + xPlace.x / 38, 30 + xPlace.y / 38, 2 ) >
                                0.5f + 0.15f * Content_SmoothStep( 20, TREE_LINE, fHeight );
}

void AddWoods( const Content_Land& xLand )
{
    constexpr float SPACING = 7, CLEAR = 5;
    const Content_Region& xRegion = xLand.GetRegion();
    const Content_Rectangle xArea = xRegion.m_xGround.Grown( -2 );
    Content_Random xRandom( 712 );
    for ( float fZ = xArea.m_fBottom; fZ < xArea.m_fTop; fZ += SPACING )
    {
        for ( float fX = xArea.m_fLeft; fX < xArea.m_fRight; fX += SPACING )
        {
            const Mireo_Vector_2 xPlace = { fX + xRandom.Between( 0, SPACING ), fZ + xRandom.Between( 0, SPACING ) };
            const float fHeight = xRandom.Between( 5, 12 );
            if ( IsWooded( xPlace ) && xRegion.GetDistanceToRoad( xPlace ) > CLEAR )
                Content_AddSpruce( xLand.GetSite( xPlace ), fHeight );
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
    Content_AddHouse( xLand.GetSite( CONTENT_PASS_HUT, 180 ), HUT );
    AddWoods( xLand );
}

std::span<const Content_Start> Content_GetPassStarts()
{
    return s_axStarts;
}
