#pragma once

// How a map lies on a piece of the land. It is unfolded: every part of the piece gets as much of the map as it has surface. Laid
// on from above, a map would be drawn out to streaks wherever the ground is steep.

#include "Core/Mireo_Maths.h"

#include <vector>

class Content_Sheet
{
public:
    // Metres east and north, and up. A metre that is worth more gets more of the map.
    struct Point
    {
        Mireo_Vector_2 m_xPlace;
        float m_fHeight;
        float m_fWorth = 1;
    };

    Content_Sheet( std::vector<Point> axPoints, int iColumns ); // row by row

    Mireo_Vector_2 GetUV( int iPoint ) const;

    // Where the middles of a map's texels lie, row by row.
    std::vector<Mireo_Vector_2> FindPlaces( int iWidth, int iHeight ) const;

private:
    float GetLength( int iFrom, int iTo ) const;
    void Frame( int iFirst, int iStep, int iLast, float Mireo_Vector_2::*pfAxis );
    void Unfold();

    std::vector<Point> m_axPoints;
    int m_iColumns, m_iRows;
    std::vector<Mireo_Vector_2> m_axUVs; // without the map's margin
};
