#pragma once

// Bare rock: the texture of cliffs, and the crags and boulders that lie about.

#include "Levels/Content_Site.h"
#include "Toolkit/Content_Image.h"

inline constexpr Content_Finish CONTENT_ROCK = { CONTENT_SURFACE_ROCK, Content_Grey( 1 ), CONTENT_SHADING_COARSE };

// What weather has made of bare rock at a place of the world: pale and dark beds, brown and blue patches.
Content_Colour Content_GetRockTint( const Mireo_Vector_3& xPoint );

// Bare rock as it comes out of a slope. Its texture lies on it from the side or from above, whichever it faces most.
class Content_Cliff
{
public:
    Content_Cliff();

    // As a picture shows it whose texels are so many metres wide. The alpha tells how well a cover of snow or grass holds there.
    Content_Colour GetFace( const Mireo_Vector_3& xPoint, const Mireo_Vector_3& xNormal, float fTexel ) const;

private:
    std::vector<Content_Image> m_axFaces; // each half as wide as the one before
};

// A rock of any size. The cover is what lies on its top.
void Content_AddCrag( const Content_Site& xSite, Mireo_Vector_2 xHalfSize, float fHeight,
                      const std::optional<Content_Finish>& xCover = {} );
void Content_AddBoulder( const Content_Site& xSite );
