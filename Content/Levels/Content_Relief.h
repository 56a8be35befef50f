#pragma once

// The rock that stands out of steep slopes. Painted on them it would be but streaks to whoever looks along the slope, and from
// below or through a scope one mostly does.

#include "Toolkit/Content_Mesh.h"

class Content_Land;

struct Content_Relief
{
    float m_fEvenness;   // metres that the middle of an edge may lie beside it before the edge is bent there
    float m_fBed;        // metres from one bed of rock to the next
    float m_fMost;       // metres that it stands out
    float m_fLeastSlope; // metres of rise in one, from where on there is any
    bool m_bInReach;     // bullets meet it, and close to where men walk it keeps to the slope, which is all that bodies know
};

// The slope is a piece of the land's ground, with its normals. Gives for each of its triangles whether rock hides all of it.
std::vector<bool> Content_AddRelief( const Content_Land& xLand, const Content_Mesh& xSlope, const Content_Relief& xRelief );
