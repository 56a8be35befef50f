/*
 * Turns panels and meshes into what is drawn and what is solid. A panel's holes become rising
 * lines that cut it into cells, each of them in a hole or beside it. Both the mesh and the solids
 * are made from these cells, so that what stops a body agrees with what is seen. The solids are
 * derived before the panel or piece is moved into its list.
 */
#include "Levels/Content_Scene.h"

#include "Dynamics/Mireo_Collision_Object.h"

namespace
{
uint16_t GetFlags( const Content_Finish& xFinish )
{
    return xFinish.m_bPassable ? MIREO_POLY_NO_DYNAMICS | MIREO_POLY_MARKED : 0;
}

// Bodies and rays take a solid as flat. Of one that is twisted, as a wall's top that bends uphill, each half becomes a solid: the
// two triangles that are drawn of it.
void AddSolid( std::vector<Content_Solid>& axSolids, const Content_Corners& axCorners, const Content_Finish& xFinish )
{
    // In metres: how far the fourth corner may stand off the plane of the others. A triangle,
    // whose last two corners are one, stays a single solid.
    constexpr float FLAT = 0.001f;
    const auto& [xA, xB, xC, xD] = axCorners;
    const Mireo_Vector_3 xNormal = Mireo_Vector_3::CrossProduct( xB - xA, xC - xA ).Normalised();
    if ( std::abs( Mireo_Vector_3::DotProduct( xD - xA, xNormal ) ) < FLAT )
    {
        axSolids.push_back( { axCorners, xFinish.m_eSurface, GetFlags( xFinish ) } );
        return;
    }
    // The cut runs from the second corner to the fourth, as in MakeMesh; along the other diagonal,
    // the solid would stand off from what is drawn.
    for ( const Content_Corners& axHalf : { Content_Corners{ xA, xB, xD, xD }, { xD, xB, xC, xC } } )
        axSolids.push_back( { axHalf, xFinish.m_eSurface, GetFlags( xFinish ) } );
}

template <class T> T Interpolate( const std::array<T, 4>& axCorners, Mireo_Vector_2 xPlace )
{
    // The top pair is read as 3 and 2, since corners run round the panel: the place { 1, 1 } gives
    // corner 2.
    return Mireo_Maths::Lerp( Mireo_Maths::Lerp( axCorners[0], axCorners[1], xPlace.x ),
                              Mireo_Maths::Lerp( axCorners[3], axCorners[2], xPlace.x ), xPlace.y );
}

std::vector<float> GetLines( std::span<const Content_Rectangle> axHoles, float Content_Rectangle::*pfLow,
                             float Content_Rectangle::*pfHigh )
{
    constexpr float SAME_LINE = 1e-4f;
    std::vector<float> afLines = { 0, 1 };
    for ( const Content_Rectangle& xHole : axHoles )
        afLines.insert( afLines.end(), { Content_Saturate( xHole.*pfLow ), Content_Saturate( xHole.*pfHigh ) } );
    std::ranges::sort( afLines );
    // Lines that all but coincide would leave slivers. This needs the sorted order, and the lowest
    // of a group stays.
    afLines.erase( std::unique( afLines.begin(), afLines.end(), []( float fA, float fB ) { return fB - fA < SAME_LINE; } ),
                   afLines.end() );
    return afLines;
}
}

Mireo_Vector_3 Content_Panel::GetNormal() const
{
    // The diagonals keep their length where the top edge has shrunk to a point, and for a twisted
    // panel they give a direction between those of its halves.
    return Mireo_Vector_3::CrossProduct( m_axCorners[2] - m_axCorners[0], m_axCorners[3] - m_axCorners[1] ).Normalised();
}

Mireo_Vector_3 Content_Panel::GetPoint( Mireo_Vector_2 xPlace ) const
{
    return Interpolate( m_axCorners, xPlace );
}

bool Content_Panel::IsHole( Mireo_Vector_2 xPlace ) const
{
    return std::ranges::any_of( m_axHoles, [&]( const Content_Rectangle& xHole ) { return xHole.GetDistance( xPlace ) < 0; } );
}

std::vector<float> Content_Panel::GetColumns() const
{
    return GetLines( m_axHoles, &Content_Rectangle::m_fLeft, &Content_Rectangle::m_fRight );
}

std::vector<float> Content_Panel::GetRows() const
{
    return GetLines( m_axHoles, &Content_Rectangle::m_fBottom, &Content_Rectangle::m_fTop );
}

Content_Mesh Content_Panel::MakeMesh( std::span<const float> afColumns, std::span<const float> afRows ) const
{
    Content_Mesh xMesh;
    const Mireo_Vector_3 xNormal = GetNormal();
    for ( const float fRow : afRows )
    {
        // Crossings inside a hole get a vertex, too, so that an index follows from row and column
        // alone.
        for ( const float fColumn : afColumns )
            xMesh.m_axVertices.push_back( { GetPoint( { fColumn, fRow } ), Interpolate( m_axUVs, { fColumn, fRow } ), xNormal } );
    }

    const auto uColumns = uint32_t( afColumns.size() );
    for ( uint32_t uRow = 0; uRow + 1 < afRows.size(); ++uRow )
    {
        // The last row of a triangle falls wholly on its tip, where the second half of each cell
        // would have no area.
        const bool bEndsInTip = uRow + 2 == afRows.size() && m_axCorners[2] == m_axCorners[3];
        for ( uint32_t u = 0; u + 1 < uColumns; ++u )
        {
            // The middle speaks for the whole cell, since the holes' edges are among the lines. A
            // wall with one window has nine cells, and the fifth is left out.
            if ( IsHole( Mireo_Vector_2{ afColumns[u] + afColumns[u + 1], afRows[uRow] + afRows[uRow + 1] } / 2 ) )
                continue;
            const uint32_t uHere = uRow * uColumns + u, uAbove = uHere + uColumns;
            xMesh.m_axTriangles.push_back( { uHere, uHere + 1, uAbove } );
            if ( !bEndsInTip )
                xMesh.m_axTriangles.push_back( { uAbove, uHere + 1, uAbove + 1 } );
        }
    }
    return xMesh;
}

void Content_Scene::Add( Content_Panel xPanel )
{
    // One solid for each stretch of a row between holes.
    const std::vector<float> afColumns = xPanel.GetColumns(), afRows = xPanel.GetRows();
    for ( size_t uRow = 0; xPanel.m_xFinish.m_bSolid && uRow + 1 < afRows.size(); ++uRow )
    {
        const float fBottom = afRows[uRow], fTop = afRows[uRow + 1];
        for ( size_t uFirst = 0, u = 0; u < afColumns.size(); ++u )
        {
            if ( u + 1 < afColumns.size() &&
                 !xPanel.IsHole( Mireo_Vector_2{ afColumns[u] + afColumns[u + 1], fBottom + fTop } / 2 ) )
                continue;
            if ( const float fLeft = afColumns[uFirst], fRight = afColumns[u]; u > uFirst )
            {
                AddSolid( m_axSolids,
                          { xPanel.GetPoint( { fLeft, fBottom } ), xPanel.GetPoint( { fRight, fBottom } ),
                            xPanel.GetPoint( { fRight, fTop } ), xPanel.GetPoint( { fLeft, fTop } ) },
                          xPanel.m_xFinish );
            }
            uFirst = u + 1;
        }
    }
    m_axPanels.push_back( std::move( xPanel ) );
}

void Content_Scene::Add( Content_Piece xPiece )
{
    if ( xPiece.m_xFinish.m_bSolid )
        AddSolids( xPiece );
    m_axPieces.push_back( std::move( xPiece ) );
}

void Content_Scene::AddSolids( const Content_Piece& xPiece )
{
    // The finish is not asked here whether it is solid; that is up to the caller. Triangles are
    // flat by nature and need no test.
    const auto fnGet = [&]( uint32_t uVertex ) { return xPiece.m_xMesh.m_axVertices[uVertex].m_xPosition; };
    for ( const auto [uA, uB, uC] : xPiece.m_xMesh.m_axTriangles )
        m_axSolids.push_back( { { fnGet( uA ), fnGet( uB ), fnGet( uC ), fnGet( uC ) },
                                xPiece.m_xFinish.m_eSurface,
                                GetFlags( xPiece.m_xFinish ) } );
}
