#pragma once

// The light in a scene: the sun, the sky from many directions, and the lamps. Each direction has a map of what stands nearest to
// it, which makes a shadow a matter of one look-up.

#include "Levels/Content_Region.h"

inline constexpr Content_Colour CONTENT_LAMP_COLOUR = Content_Rgb( 0xFFC080 );

class Content_Daylight
{
public:
    // Only what stands on the fine ground, or close by, casts shadows.
    Content_Daylight( const Content_Region& xRegion, const Content_Scene& xScene );
    ~Content_Daylight();

    // Amounts of light, which may be added up. The softness is the radius over which the sun's shadows are blurred.
    Content_Colour GetSunlight( const Mireo_Vector_3& xPoint, const Mireo_Vector_3& xNormal, float fSoftness ) const;
    Content_Colour GetAmbientLight( const Mireo_Vector_3& xPoint, const Mireo_Vector_3& xNormal ) const;

    // What an amount of light does to a texture: 1 leaves it as it is.
    static Content_Colour GetBrightness( const Content_Colour& xLight )
    {
        return { std::sqrt( xLight.r ), std::sqrt( xLight.g ), std::sqrt( xLight.b ), 1 };
    }

    // With the light and the tint in the colours of the vertices.
    Content_Mesh Bake( const Content_Panel& xPanel ) const;
    Content_Mesh Bake( const Content_Piece& xPiece ) const;

private:
    class ShadowMap;

    Content_Colour Shade( const Content_Finish& xFinish, const Mireo_Vector_3& xPoint, const Mireo_Vector_3& xNormal ) const;

    const Content_Air& m_xAir;
    std::vector<ShadowMap> m_axMaps; // the sun's, then the sky's
    std::vector<Content_Lamp> m_axLamps;
};
