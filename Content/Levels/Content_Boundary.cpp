#include "Levels/Content_Boundary.h"

#include "Dynamics/Mireo_Collision_Object.h"
#include "Levels/Content_Props.h"

#include <ranges>

std::vector<Mireo_Vector_3> Content_Pace( const Content_Land& xLand, Content_Places axCourse, float fLongest )
{
    std::vector<Mireo_Vector_3> axPoints = { xLand.GetPoint( axCourse[0] ) };
    for ( size_t u = 1; u < axCourse.size(); ++u )
    {
        const float fSteps = std::ceil( ( axCourse[u] - axCourse[u - 1] ).Magnitude() / fLongest );
        for ( float f = 1; f <= fSteps; ++f )
            axPoints.push_back( xLand.GetPoint( Content_Mix( axCourse[u - 1], axCourse[u], f / fSteps ) ) );
    }
    return axPoints;
}

std::vector<Mireo_Vector_3> Content_GetAcross( std::span<const Mireo_Vector_3> axPoints )
{
    const auto fnGetRight = [&]( size_t uFrom ) {
        const Mireo_Vector_3 xAlong = axPoints[uFrom + 1] - axPoints[uFrom];
        return Mireo_Vector_3{ xAlong.z, 0, -xAlong.x }.Normalised();
    };
    std::vector<Mireo_Vector_3> axAcross;
    for ( size_t u = 0; u < axPoints.size(); ++u )
    {
        const Mireo_Vector_3 xBefore = fnGetRight( u > 0 ? u - 1 : 0 ), xAfter = fnGetRight( std::min( u, axPoints.size() - 2 ) );
        const Mireo_Vector_3 xMiddle = ( xBefore + xAfter ).Normalised();
        axAcross.push_back( xMiddle / Mireo_Vector_3::DotProduct( xMiddle, xBefore ) );
    }
    return axAcross;
}

namespace
{
// Where the ground bends on the way there, as at the foot of a cliff, there are points between: a straight wall would hang above
// it, and one would see and shoot under it.
void FollowGround( const Content_Land& xLand, const Mireo_Vector_3& xTo, std::vector<Mireo_Vector_3>& axPoints )
{
    constexpr float MOST_BEND = 0.3f; // in the middle; elsewhere it may be twice that, which a wall's footing covers
    const Mireo_Vector_3 xMiddle = Content_Mix( axPoints.back(), xTo, 0.5f ),
                         xGround = xLand.GetPoint( { xMiddle.x, xMiddle.z } );
    if ( std::abs( xGround.y - xMiddle.y ) > MOST_BEND )
    {
        FollowGround( xLand, xGround, axPoints );
        FollowGround( xLand, xTo, axPoints );
    }
    else
    {
        axPoints.push_back( xTo );
    }
}
}

void Content_AddFence( const Content_Land& xLand, const Content_Finish& xFinish, Content_Places axCourse )
{
    constexpr float SPAN = 2.7f, GAP = 0.5f; // for who lies
    const std::vector<Mireo_Vector_3> axPosts = Content_Pace( xLand, axCourse, SPAN );
    Content_AddBars( xLand.GetMiddle(), xFinish, axPosts );
    Content_StopPlayersAtBars( xLand.GetMiddle(), axPosts, GAP, CONTENT_FENCE_BARS[1] );
    // Who runs into a post sideways meets the bars behind it, whose tops slant.
    for ( const Mireo_Vector_2& xEnd : { axCourse.front(), axCourse.back() } )
        Content_StopPlayersAround( xLand.GetSite( xEnd ), 0.15f, 0.15f );
}

void Content_AddFieldWall( const Content_Land& xLand, Content_Places axCourse, float fHeight, bool bSnowy )
{
    constexpr float SPAN = 6, PIER = 0.29f;
    constexpr float FOOTING = 0.9f; // below the ground, which is not straight
    constexpr float SNOW_SLIDES_OFF = 1;
    std::vector<Mireo_Vector_3> axPoints = { xLand.GetPoint( axCourse[0] ) };
    for ( const Mireo_Vector_3& xPoint : Content_Pace( xLand, axCourse, SPAN ) | std::views::drop( 1 ) )
        FollowGround( xLand, xPoint, axPoints );
    const std::vector<Mireo_Vector_3> axAcross = Content_GetAcross( axPoints );
    const auto fnAddBank = [&]( const Content_Finish& xFinish, float fFrom, float fTo, float fFootWidth, float fTopWidth,
                                float fSteepest = Mireo_Maths::LargeFloat ) {
        for ( size_t u = 1; u < axPoints.size(); ++u )
        {
            const Mireo_Vector_3 xAlong = axPoints[u] - axPoints[u - 1];
            if ( std::abs( xAlong.y ) > fSteepest * xAlong.Horizontal().Magnitude() )
                continue;
            std::array<Mireo_Vector_3, 8> axCorners;
            for ( int i = 0; i < 8; ++i )
            {
                const size_t uPoint = i & 4 ? u : u - 1;
                axCorners[i] = axPoints[uPoint] +
                               axAcross[uPoint] * ( ( i & 1 ? 0.5f : -0.5f ) * ( i & 2 ? fTopWidth : fFootWidth ) ) +
                               Mireo_Vector_3{ 0, i & 2 ? fTo : fFrom, 0 };
            }
            xLand.GetMiddle().AddBlock( xFinish, axCorners, CONTENT_LEFT | CONTENT_RIGHT | CONTENT_TOP );
        }
    };
    fnAddBank( CONTENT_STONE, -FOOTING, fHeight, 0.52f, 0.4f );
    if ( bSnowy )
        fnAddBank( CONTENT_SNOW.Intangible(), fHeight, fHeight + 0.12f, 0.4f, 0.36f, SNOW_SLIDES_OFF );

    // Piers close the ends; at the bends one runs past them.
    for ( const Mireo_Vector_2& xPlace : axCourse )
    {
        const bool bAtEnd = &xPlace == &axCourse.front() || &xPlace == &axCourse.back();
        const Content_Finish xStone = CONTENT_STONE.Coarse();
        xLand.GetSite( xPlace ).AddBox( bAtEnd ? xStone : xStone.Passable(),
                                        { -PIER, PIER, -FOOTING, fHeight + 0.15f, -PIER, PIER } );
    }
}

void Content_StopPlayers( const Content_Site& xSite, const Content_Corners& axCorners, uint16_t usMoreFlags )
{
    xSite.AddSolid( CONTENT_SURFACE_WOOD, axCorners, MIREO_POLY_BARRIER | usMoreFlags );
    xSite.GetScene().m_axSolids.back().m_bOnlyForPlayers = true;
}

void Content_StopPlayersAround( const Content_Site& xSite, float fWidth, float fDepth )
{
    constexpr float KEPT_HEIGHT = 2.5f, BEFORE = 0.04f; // what he met first would lift him
    const float fAcross = fWidth / 2 + BEFORE, fThrough = fDepth / 2 + BEFORE;
    for ( const float fTurn : { 0.0f, 180.0f } )
    {
        Content_StopPlayers( xSite.Turned( fTurn ),
                             Content_Site::GetCorners( { -fAcross, fAcross, 0, KEPT_HEIGHT }, -fThrough ) );
        Content_StopPlayers( xSite.Turned( fTurn + 90 ),
                             Content_Site::GetCorners( { -fThrough, fThrough, 0, KEPT_HEIGHT }, -fAcross ) );
    }
}

void Content_AddRope( const Content_Land& xLand, Content_Places axCourse )
{
    constexpr Content_Finish ROPE = { CONTENT_SURFACE_PLASTER, { 0.62f, 0.5f, 0.34f, 1 }, CONTENT_SHADING_ALOFT, false };
    constexpr Content_Finish CORE = { CONTENT_SURFACE_WIRE, ROPE.m_xTint, CONTENT_SHADING_ALOFT, false };
    constexpr float SPAN = 2.6f, SAG = 0.08f;
    constexpr float THICKNESS = 0.013f, POST = 0.04f; // in the scope of whoever lies behind them, thicker ones hid his target
    constexpr float HEIGHT = 0.65f;     // whoever crouches aims over it, and whoever lies, under it; too low for cover
    constexpr float KEPT_HEIGHT = 2.5f; // from a slope a runner would get over the rope itself
    const Content_Site& xSite = xLand.GetMiddle();
    const std::vector<Mireo_Vector_3> axPosts = Content_Pace( xLand, axCourse, SPAN );
    const auto fnAbove = []( const Mireo_Vector_3& xFoot, float fHeight ) { return xFoot + Mireo_Vector_3{ 0, fHeight, 0 }; };
    for ( size_t u = 0; u < axPosts.size(); ++u )
    {
        const Mireo_Vector_3& xPost = axPosts[u];
        xSite.AddPole( CONTENT_TIMBER.Intangible(), fnAbove( xPost, -0.4f ), fnAbove( xPost, HEIGHT + 0.04f ), POST, 3, true );
        if ( u == 0 )
            continue;

        const Mireo_Vector_3 &xLast = axPosts[u - 1], xMiddle = fnAbove( ( xLast + xPost ) * 0.5f, HEIGHT - SAG );
        for ( const Mireo_Vector_3& xEnd : { fnAbove( xLast, HEIGHT ), fnAbove( xPost, HEIGHT ) } )
        {
            xSite.AddPole( ROPE, xEnd, xMiddle, THICKNESS, 3 );

            // Only its edges are drawn, so one face is enough, and its back.
            const Mireo_Vector_3 xBelow = fnAbove( xMiddle, -THICKNESS / 2 );
            xSite.AddFace( CORE, { xEnd, xMiddle, xBelow, xBelow } );
            xSite.AddFace( CORE, { xMiddle, xEnd, xBelow, xBelow } );
        }
        const auto fnGetCorners = [&]( float fFrom, float fTo ) -> Content_Corners {
            return { fnAbove( xPost, fFrom ), fnAbove( xLast, fFrom ), fnAbove( xLast, fTo ), fnAbove( xPost, fTo ) };
        };
        xSite.AddSolid( CONTENT_SURFACE_WOOD, fnGetCorners( -1, HEIGHT ), MIREO_POLY_BARRIER ); // soldiers go round it
        Content_StopPlayers( xSite, fnGetCorners( HEIGHT, KEPT_HEIGHT ) );
    }
}
