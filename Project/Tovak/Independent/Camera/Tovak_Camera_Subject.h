#pragma once

// The body that a camera stands behind, and what of the level comes between the two. What makes way for the camera, as trunks and
// posts do, doesn't count. It is described anew in each frame.

#include "Core/Mireo_Maths.h"

struct Tovak_Camera_Subject
{
    static bool IsInSight( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xPoint );

    // What he looks at, and him from the chest upwards, though something thin may stand before him. What passes may hide him, if
    // it is no wider than a trunk.
    bool IsShownTo( const Mireo_Vector_3& xCamera, bool bPasses ) const;

    // How far from him, on the way to that place, the camera may stand before an edge beside it reaches into the picture.
    float GetReach( const Mireo_Vector_3& xCamera ) const;

    uint32_t m_uGuid;
    bool m_bRagdoll;
    Mireo_Vector_3 m_xFeet;   // or where his ragdoll lies
    Mireo_Vector_3 m_xTarget; // what the camera looks at
    Mireo_Vector_3 m_xHead;   // from where it has a way out
    Mireo_Vector_3 m_xEyes;
    Mireo_Vector_3 m_xChest; // from there upwards he must be seen
    Mireo_Vector_3 m_xNeck;
    Mireo_Vector_3 m_xCap;
};
