#pragma once

// The things that stand in the posters' landscapes, seen from the side. Each stands on the origin and reaches a little below
// it, so that it can be set on a slope. Sizes are those at which they suit the middle distance of a poster.

#include "Toolkit/Content_Shape.h"

class Content_Random;

struct Content_Silhouette
{
    Content_Shape m_xBody;
    Content_Shape m_xRoofs;                // what catches the light of the sky
    std::vector<Mireo_Vector_2> m_axLamps; // lit windows

    void Add( Content_Silhouette xOther, Mireo_Vector_2 xPlace, float fScale = 1 );
};

// One unit high.
Content_Shape Content_ShapePine( Content_Random& xRandom, int iTiers );
Content_Shape Content_ShapePoplar( Content_Random& xRandom );
Content_Shape Content_ShapeOak( Content_Random& xRandom, int iForks );
Content_Shape Content_ShapeMarksman(); // looks to the left
Content_Shape Content_ShapeBird( float fWingLift );

Content_Silhouette Content_ShapeHouse( Content_Random& xRandom );
Content_Silhouette Content_ShapeChurch();
Content_Silhouette Content_ShapeSawmill();
Content_Silhouette Content_ShapeWatchtower();
Content_Silhouette Content_ShapeTollTower();
Content_Shape Content_ShapeArches( int iArches, float fSpan, float fHeight ); // its top lies on the origin, and starts there
