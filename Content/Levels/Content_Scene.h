#pragma once

// A level while it is being built: what is seen, what is solid, and its lamps, all in the world's coordinates and not yet lit.
// Builders fill it through a Content_Site.

#include "Levels/Content_Surfaces.h"
#include "Toolkit/Content_Colour.h"
#include "Toolkit/Content_Mesh.h"

#include <optional>

enum Content_Shading
{
    CONTENT_SHADING_FINE,   // gets further vertices where shadows cross it
    CONTENT_SHADING_COARSE, // lit at its corners only
    CONTENT_SHADING_LEAFY,  // the sun shines through it
    CONTENT_SHADING_ALOFT,  // coarse, and without a shadow, which would only be a stain: what is small and hangs free
    CONTENT_SHADING_NONE,   // shines, or has the light in its texture
};

struct Content_Finish
{
    Content_Surface m_eSurface;
    Content_Colour m_xTint = Content_Grey( 1 );
    Content_Shading m_eShading = CONTENT_SHADING_FINE;
    bool m_bSolid = true;
    bool m_bPassable = false; // solid, but only for bullets

    constexpr Content_Finish Lit( float fLight ) const
    {
        return { m_eSurface, m_xTint.Lit( fLight ), m_eShading, m_bSolid, m_bPassable };
    }
    constexpr Content_Finish Coarse() const { return { m_eSurface, m_xTint, CONTENT_SHADING_COARSE, m_bSolid, m_bPassable }; }

    // For trimmings no larger than a head, on which bodies would only get caught: bullets pass them, too.
    constexpr Content_Finish Intangible() const { return { m_eSurface, m_xTint, m_eShading, false }; }

    // For what stands out from a wall by no more than a hand, and would hold whoever runs along it.
    constexpr Content_Finish Passable() const { return { m_eSurface, m_xTint, m_eShading, true, true }; }
};

struct Content_Rectangle
{
    float m_fLeft, m_fRight, m_fBottom, m_fTop;

    constexpr Mireo_Vector_2 GetSize() const { return { m_fRight - m_fLeft, m_fTop - m_fBottom }; }
    constexpr Mireo_Vector_2 GetCentre() const { return { ( m_fLeft + m_fRight ) / 2, ( m_fBottom + m_fTop ) / 2 }; }
    constexpr Content_Rectangle Grown( float fBy ) const
    {
        return { m_fLeft - fBy, m_fRight + fBy, m_fBottom - fBy, m_fTop + fBy };
    }

    // From the edge; negative inside.
    constexpr float GetDistance( Mireo_Vector_2 xPoint ) const
    {
        return std::max( std::max( m_fLeft - xPoint.x, xPoint.x - m_fRight ),
                         std::max( m_fBottom - xPoint.y, xPoint.y - m_fTop ) );
    }
};

// Flat, and anticlockwise from the bottom left as it is seen. A triangle has its last corner twice.
using Content_Corners = std::array<Mireo_Vector_3, 4>;

// Places on a panel run from 0 to 1, to the right and upwards.
struct Content_Panel
{
    Content_Finish m_xFinish;
    Content_Corners m_axCorners;
    std::array<Mireo_Vector_2, 4> m_axUVs;
    std::vector<Content_Rectangle> m_axHoles = {};

    Mireo_Vector_3 GetNormal() const;
    Mireo_Vector_3 GetPoint( Mireo_Vector_2 xPlace ) const;
    bool IsHole( Mireo_Vector_2 xPlace ) const;

    // The places of its edges and of those of its holes, in rising order.
    std::vector<float> GetColumns() const;
    std::vector<float> GetRows() const;

    // Cut along those lines, which include the ones above. There is a vertex for each crossing, row by row.
    Content_Mesh MakeMesh( std::span<const float> afColumns, std::span<const float> afRows ) const;
    Content_Mesh MakeMesh() const { return MakeMesh( GetColumns(), GetRows() ); }
};

// Anything that is not flat. It is lit at the vertices that it has.
struct Content_Piece
{
    Content_Finish m_xFinish;
    Content_Mesh m_xMesh;
    std::vector<Content_Colour> m_axTints = {}; // further ones of its vertices, if they differ
};

struct Content_Solid
{
    Content_Corners m_axCorners;
    Content_Surface m_eSurface;
    uint16_t m_usFlags = 0;          // MIREO_POLY_FLAG
    bool m_bOnlyForPlayers = false;  // soldiers' ways and cover are as if it weren't there
    bool m_bOnlyForSoldiers = false; // their ways heed it, and nothing else
};

struct Content_Lamp
{
    Mireo_Vector_3 m_xPosition;
    float m_fRange;
    std::optional<Mireo_AABB> m_xRoom; // it casts no shadows, so indoors this keeps its light in
};

struct Content_Scene
{
    // Both also add the solids of a solid finish.
    void Add( Content_Panel xPanel );
    void Add( Content_Piece xPiece );
    void AddSolids( const Content_Piece& xPiece ); // alone, for what others show or hide

    std::vector<Content_Panel> m_axPanels;
    std::vector<Content_Piece> m_axPieces;
    std::vector<Content_Solid> m_axSolids;
    std::vector<Content_Lamp> m_axLamps;
    std::vector<Mireo_Vector_3> m_axChimneys; // their mouths
    std::vector<Mireo_AABB> m_axThickets;     // what hides a man though rays pass through it
    std::vector<Mireo_AABB> m_axCrowns;       // the same above the ground: they hide who is behind them, and shade nobody
    std::vector<Mireo_AABB> m_axShades;       // out of doors, where no sun reaches a man; known once the scene is lit
    std::vector<Mireo_AABB> m_axVaults;       // out of doors, what is dry in the rain
    std::vector<Content_Corners> m_axWindows; // open ones, where a pane would fit
};
