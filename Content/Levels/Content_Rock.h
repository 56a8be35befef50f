#pragma once

// Bare rock: the texture of cliffs, and the crags and boulders that lie about.

#include "Levels/Content_Site.h"
#include "Toolkit/Content_Image.h"

inline constexpr Content_Finish CONTENT_ROCK = { CONTENT_SURFACE_ROCK, Content_Grey( 1 ), CONTENT_SHADING_COARSE };

// A tint that makes rock look like something that lies on it, and lets its cracks show through.
constexpr Content_Colour Content_CoverRock( const Content_Colour& xCover )
{
    constexpr float BRIGHTNESS = 0.5f; // of the texture, on the average
    return xCover.Lit( 1 / BRIGHTNESS ).WithAlpha( 1 );
}

// What weather has made of bare rock at a place of the world: pale and dark beds, and dark streaks where water runs.
Content_Colour Content_GetRockTint( const Mireo_Vector_3& xPoint );

// Bare rock as it comes out of a slope. Its texture lies on it from the side or from above, whichever it faces most.
class Content_Cliff
{
public:
    Content_Cliff();

    // The alpha tells how well a cover of snow or grass holds there.
    Content_Colour GetFace( const Mireo_Vector_3& xPoint, const Mireo_Vector_3& xNormal ) const;

private:
    Content_Image m_xFace;
};

// A triangle's texture lies on it from the east, the north or above, whichever it faces most; the finer, the smaller it repeats.
void Content_WrapInRock( std::span<Content_Vertex, 3> axCorners, float fFineness = 1 );

// A rock of any size. The cover is what lies on its top.
void Content_AddCrag( const Content_Site& xSite, Mireo_Vector_2 xHalfSize, float fHeight,
                      const Content_Colour& xCover = Content_Grey( 0.5f ) );
void Content_AddBoulder( const Content_Site& xSite );
