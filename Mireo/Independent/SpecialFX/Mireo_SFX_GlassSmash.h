#pragma once

// Cuts a pane of glass into shards, and sets them flying.

#include "Core/Mireo_Maths.h"

struct Mireo_GlassPane;

class Mireo_SFX_GlassSmash
{
public:
    // The coordinates run from 0 to 1 across the pane; the direction is that of what has hit it.
    static void SmashAtPoint( const Mireo_GlassPane& xPane, int iTextureID, float fStrength,
                              const Mireo_Vector_2& xHitCoordinates, const Mireo_Vector_3& xDirection );
    static void SmashFromCentre( const Mireo_GlassPane& xPane, int iTextureID, float fStrength, bool bAlongNormal );
};
