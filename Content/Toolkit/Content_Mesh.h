#pragma once

// A surface of triangles, for levels, things and people alike. Metres, y down. A triangle A B C is seen from the side to which
// (B - A) x (C - A) points: from there its corners run anticlockwise. Content_Geometry.h writes meshes into chunk files.

#include "Animation/Mireo_Hierarchy.h"
#include "Core/Mireo_Maths.h"

#include <array>
#include <initializer_list>
#include <span>
#include <vector>

// The bones that a vertex follows: the strongest first, and the weights sum to 1.
struct Content_Binding
{
    struct Share
    {
        int m_iBone = 0;
        float m_fWeight = 0;
    };

    Content_Binding( int iBone = 0 ) : m_axShares{ { { iBone, 1 } } } {}

    // xA at 0, xB at 1. Of more than four bones the weakest are dropped.
    static Content_Binding Mix( const Content_Binding& xA, const Content_Binding& xB, float fShare );

    std::array<Share, 4> m_axShares;
};

struct Content_Vertex
{
    static constexpr uint32_t NEUTRAL_COLOUR = 0xFF808080;

    Mireo_Vector_3 m_xPosition = {};
    Mireo_Vector_2 m_xUV = {};
    Mireo_Vector_3 m_xNormal = {};
    uint32_t m_uColour = NEUTRAL_COLOUR; // only level modules keep it
    Content_Binding m_xBinding = {};     // only skins keep it
};

class Content_Mesh
{
public:
    using Triangle = std::array<uint32_t, 3>;

    // Flat and convex; it gets its normal from its corners.
    void AddPolygon( std::span<const Content_Vertex> axCorners );
    void AddPolygon( std::initializer_list<Content_Vertex> axCorners );

    // A smooth sheet, given row by row; it is seen from the side to which (along a row) x (from row to row) points. Normals are
    // made here. Vertices of one row that lie on each other share theirs, which closes tubes and their tips; a row that is given
    // twice makes a crease. Triangles without an area are left out.
    void AddGrid( std::span<const Content_Vertex> axVertices, size_t uColumns );

    void Add( const Content_Mesh& xOther, const Mireo_BonePose& xPlace = {} );

    [[nodiscard]] Content_Mesh Mirrored() const; // left for right, still seen from outside
    Mireo_AABB GetBox() const;

    // All triangles as one strip, its pieces joined by triangles without an area. Reported and empty when 16 bits can't name
    // every vertex.
    std::vector<uint16_t> MakeStrip() const;

    std::vector<Content_Vertex> m_axVertices;
    std::vector<Triangle> m_axTriangles;

private:
    Mireo_Vector_3 GetAreaNormal( const Triangle& xTriangle ) const; // as long as twice the area
    void AddSmoothTriangle( const Triangle& xTriangle );
};
