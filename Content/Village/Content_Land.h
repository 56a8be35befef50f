#pragma once

// The lie of the land: level in the village, rolling around it, hills beyond, and a brook to the south. Places on the land are
// metres east and north of the village's middle; heights are metres above it.

#include "Village/Content_Site.h"

inline constexpr Mireo_Vector_3 CONTENT_VILLAGE_MIDDLE = { 40, 0, -132 }; // in the world; the middle of the mission's map

inline constexpr float CONTENT_PLAY_REACH = 56;    // how far from the middle one can go, on either axis
inline constexpr float CONTENT_VILLAGE_REACH = 64; // the fine ground ends here
inline constexpr float CONTENT_LAND_REACH = 256;
inline constexpr float CONTENT_WATER_LEVEL = -0.8f;

// The fine ground is a square of squares. Each has a map of its own, and is a module of the level.
inline constexpr int CONTENT_SQUARES_ACROSS = 4, CONTENT_SQUARES = CONTENT_SQUARES_ACROSS * CONTENT_SQUARES_ACROSS;
inline constexpr float CONTENT_SQUARE_SIZE = 2 * CONTENT_VILLAGE_REACH / CONTENT_SQUARES_ACROSS;
inline constexpr int CONTENT_GROUND_MAPS = CONTENT_SQUARES + 1; // the last shows all the land

Content_Rectangle Content_GetMapArea( int iMap ); // a little more than its square, for the filter to read
Mireo_Vector_3 Content_GetWorldPoint( Mireo_Vector_2 xPlace, float fHeight );

// Metres from the edge; negative upon it.
float Content_GetDistanceToRoad( Mireo_Vector_2 xPlace );
float Content_GetDistanceToPaving( Mireo_Vector_2 xPlace );
float Content_GetDistanceToWater( Mireo_Vector_2 xPlace );

class Content_Land
{
public:
    explicit Content_Land( Content_Scene& xScene ); // adds the ground, the water, and unseen walls at the end of the way

    float GetHeight( Mireo_Vector_2 xPlace ) const;
    Mireo_Vector_3 GetNormal( Mireo_Vector_2 xPlace ) const; // in the world
    Mireo_Vector_3 GetPoint( Mireo_Vector_2 xPlace ) const
    {
        return { xPlace.x, GetHeight( xPlace ), xPlace.y };
    } // for GetMiddle()

    const Content_Site& GetMiddle() const { return m_xMiddle; } // faces south
    Content_Site GetSite( Mireo_Vector_2 xPlace, float fTurn = 0 ) const { return m_xMiddle.At( GetPoint( xPlace ), fTurn ); }

private:
    Content_Vertex MakeVertex( Mireo_Vector_2 xPlace, int iMap ) const;
    void AddSquare( int iSquare ) const;
    void AddHills( float fTurn ) const;
    void AddWater() const;

    Content_Site m_xMiddle;
    std::vector<float> m_afHeights; // of the fine ground's vertices
};
