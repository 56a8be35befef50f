#pragma once

// A skin stretched over a row of rings: nearly all of a body and of what it carries.

#include "People/Content_Panel.h"
#include "Toolkit/Content_Mesh.h"

#include <functional>

namespace Content_People
{
enum Detail
{
    NEAR,
    MIDDLE,
    FAR,
    DISTANT,
    NUMBER_OF_DETAILS
};

// It lies in the x and z of its place, and the next ring towards its y.
struct Ring
{
    Mireo_BonePose m_xPlace;
    float m_fHalfWidth, m_fFront, m_fBack;
    float m_fAlong = 0; // in the panel's measure
    Content_Binding m_xBinding = {};
    Detail m_eCoarsest = FAR; // that still has it
    bool m_bCrease = false;
};

struct Tube
{
    Panel m_xPanel;
    std::array<int, NUMBER_OF_DETAILS> m_aiSides; // even numbers
    std::vector<Ring> m_axRings = {};
    float m_fSquareness = 0; // 0: ellipses; towards 1: rectangles

    // In place of even steps: degrees from the front, 0 to 180, of the vertices of one half.
    std::span<const float> m_afAngles = {};

    // May change each vertex; it is told the ring, and the degrees from the front.
    std::function<void( Content_Vertex&, const Ring&, float )> m_fnTouchUp = {};

    // An end that is no tip gets a flat lid, unless it is hidden in something else.
    bool m_bHiddenStart = false, m_bHiddenEnd = false;

    Content_Mesh Make( Detail eDetail ) const;
};
}
