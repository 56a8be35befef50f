#include "Levels/Content_Woods.h"

#include "Levels/Content_Plants.h"
#include "Toolkit/Content_Noise.h"
#include "Toolkit/Content_Shape.h"

void Content_AddForestTree( const Content_Land& xLand, Mireo_Vector_2 xPlace, float fHeight )
{
    const bool bInReach = xLand.GetRegion().GetPlayArea().GetDistance( xPlace ) < 0;
    ( bInReach ? Content_AddConifer : Content_AddSpruce )( xLand.GetSite( xPlace ), fHeight );
}

// They end at the water: one sees through it, and their cards are cut off straight.
void Content_AddReeds( const Content_Land& xLand, Mireo_Vector_2 xPlace, float fWidth, float fHeight )
{
    constexpr float WET = 0.03f;
    const float fRoots = CONTENT_TUFT_ROOTS * fWidth;
    const float fFoot = std::max( xLand.GetHeight( xPlace ), Content_Region::WATER_LEVEL + fRoots - WET );
    Content_AddTuft( xLand.GetMiddle().At( { xPlace.x, fFoot, xPlace.y } ), CONTENT_PICTURE_GRASS, fWidth, fHeight );
}

void Content_AddTreeline( const Content_Land& xLand, Content_IsWooded pfnIsWooded )
{
    constexpr float SPACING = 4.6f;
    const Content_Rectangle xPlayArea = xLand.GetRegion().GetPlayArea();
    const auto [fCentreX, fCentreZ] = xPlayArea.GetCentre();
    for ( const float fTurn : { 0.0f, 90.0f, 180.0f, 270.0f } )
    {
        const bool bAcross = std::fmod( fTurn, 180.0f ) == 0;
        const Mireo_Vector_2 xReach = xPlayArea.GetSize() / 2;
        const float fHalfLength = bAcross ? xReach.x : xReach.y, fHalfDepth = bAcross ? xReach.y : xReach.x;
        const Content_Site xSide = xLand.GetMiddle().Turned( fTurn );
        Content_Random xRandom( 502 + uint32_t( fTurn ) );
        for ( const float fOut : { 2.5f, 7.0f } )
        {
            for ( float fAlong = -fHalfLength - fOut; fAlong < fHalfLength + fOut;
                  fAlong += SPACING * xRandom.Between( 0.6f, 1.4f ) )
            {
                const Mireo_Vector_3 xOut = xSide.DirectionToWorld( { fAlong, 0, fHalfDepth + fOut + xRandom.Between( 0, 3 ) } );
                const Mireo_Vector_2 xPlace{ fCentreX + xOut.x, fCentreZ + xOut.z };
                if ( pfnIsWooded( xPlace ) && xLand.GetRegion().GetDistanceToRoad( xPlace ) > 2 )
                    Content_AddSpruce( xLand.GetSite( xPlace ), xRandom.Between( 8, 14 ) );
            }
        }
    }
}

// In rings, the nearest first: what they hide is then not drawn.
void Content_AddGroves( const Content_Land& xLand, Content_IsWooded pfnIsWooded )
{
    constexpr float FIRST_RING = 20, LAST_RING = 161, GROVE_WIDTH = 26, GROWTH = 1.13f; // metres beyond the fine ground
    constexpr float SUNK = 1;                                                           // metres
    constexpr float MOST_SLANT = 0.25f; // on a steep slope the picture of a wood would be pulled askew
    const Content_Region& xRegion = xLand.GetRegion();
    const Mireo_Vector_2 xHalf = xRegion.m_xGround.GetSize() / 2;
    const float fHalf = std::max( xHalf.x, xHalf.y );
    Content_Random xRandom( 504 );
    for ( float fRing = fHalf + FIRST_RING; fRing < fHalf + LAST_RING; fRing *= GROWTH )
    {
        // An oval about a long place.
        const Mireo_Vector_2 xRadii = xHalf + Mireo_Vector_2{ fRing - fHalf, fRing - fHalf };
        for ( float fAngle = 0; fAngle < Mireo_Maths::Deg360; fAngle += xRandom.Between( 0.55f, 0.8f ) * GROVE_WIDTH / fRing )
        {
            const Mireo_Vector_2 xOut = Content_Polar( fAngle, xRandom.Between( 1, 1.1f ) );
            const Mireo_Vector_2 xPlace = xRegion.m_xGround.GetCentre() + Mireo_Vector_2{ xOut.x * xRadii.x, xOut.y * xRadii.y };
            const Mireo_Vector_2 xRight =
                Content_Polar( fAngle - Mireo_Maths::Deg90, GROVE_WIDTH / 2 * xRandom.Between( 0.85f, 1.1f ) );
            const auto fnGetFoot = [&]( float fSide ) -> Mireo_Vector_3 {
                const Mireo_Vector_2 xAt = xPlace + xRight * fSide;
                return { xAt.x, xLand.GetHillsHeight( xAt ) - SUNK, xAt.y };
            };
            Mireo_Vector_3 xFrom = fnGetFoot( -1 ), xTo = fnGetFoot( 1 );

            // Its straight foot hangs over no hollow.
            float fHangs = 0;
            for ( const float fSide : { -0.5f, 0.0f, 0.5f } )
                fHangs = std::max( fHangs, Content_Mix( xFrom.y, xTo.y, ( fSide + 1 ) / 2 ) - fnGetFoot( fSide ).y );
            xFrom.y -= fHangs;
            xTo.y -= fHangs;
            if ( pfnIsWooded( xPlace ) && xRegion.GetPlayArea().GetDistance( xPlace ) > 0 &&
                 xRegion.GetDistanceToRoad( xPlace ) > GROVE_WIDTH / 3 && std::abs( xTo.y - xFrom.y ) < MOST_SLANT * GROVE_WIDTH )
                Content_AddGrove( xLand.GetMiddle(), xFrom, xTo, Content_SmoothStep( 50, fHalf + LAST_RING, fRing ) );
        }
    }
}

void Content_TintGroves( Content_Scene& xScene, const Content_Colour& xTint )
{
    for ( Content_Panel& xPanel : xScene.m_axPanels )
    {
        if ( xPanel.m_xFinish.m_eSurface == CONTENT_SURFACE_SPRIGS && xPanel.m_xFinish.m_eShading == CONTENT_SHADING_NONE )
            xPanel.m_xFinish.m_xTint = xTint;
    }
}
