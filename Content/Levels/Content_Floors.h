#pragma once

// A scene's solids cut into upright columns, and the floors that a man can reach in them. Places and heights are the region's.

#include "Levels/Content_Region.h"

class Content_Floors
{
public:
    static constexpr float CELL = 0.25f; // metres
    static constexpr int NONE = -1;
    static constexpr int SIDES = 4; // east, north, west, south

    // The part of a floor that lies in one column.
    struct Cell
    {
        int m_iColumn;
        float m_fHeight;
        float m_fCeiling;
        std::array<int, SIDES> m_aiNeighbours = { NONE, NONE, NONE, NONE };
        float m_fClearance = 0; // from its middle to the nearest wall or drop, at least

        bool HasRoomForBody() const { return m_fClearance > CELL; }
    };

    // Only what is reached from the ground at the origin is kept.
    Content_Floors( const Content_Region& xRegion, std::span<const Content_Solid> axSolids );

    std::span<const Cell> GetCells() const { return m_axCells; }
    Mireo_Vector_2 GetPlace( int iCell ) const;
    int Find( Mireo_Vector_2 xPlace, float fHeight ) const; // the floor nearest to that height, or NONE

    // Where a straight walk ends; NONE when a body can't make it.
    int Walk( int iFrom, Mireo_Vector_2 xTo ) const;
    bool IsStraightWalk( int iFrom, int iTo ) const { return Walk( iFrom, GetPlace( iTo ) ) == iTo; }

    bool IsSolid( Mireo_Vector_2 xPlace, float fHeight ) const;

    // Calls fnVisit( cell, metres ) for the up to eight cells around.
    void ForEachAround( int iCell, auto fnVisit ) const
    {
        for ( int iSide = 0; iSide < SIDES; ++iSide )
        {
            const int iNext = m_axCells[iCell].m_aiNeighbours[iSide];
            if ( iNext == NONE )
                continue;
            fnVisit( iNext, CELL );
            if ( const int iCorner = m_axCells[iNext].m_aiNeighbours[( iSide + 1 ) % SIDES]; iCorner != NONE )
                fnVisit( iCorner, CELL * 1.41421356f );
        }
    }

private:
    // Those of a column are a list from the bottom up.
    struct Span
    {
        float m_fBottom, m_fTop;
        bool m_bWalkable; // on top
        int m_iAbove = NONE;
        int m_iCell = NONE;
    };

    int FindColumn( Mireo_Vector_2 xPlace ) const;
    void AddTriangle( const std::array<Mireo_Vector_3, 3>& axCorners, bool bWalkable );
    void AddSpan( int iColumn, Span xSpan );
    int Reach( int iColumn, float fFromHeight, float fFromCeiling );
    void FloodFrom( int iFirst );
    void MeasureClearances();

    Mireo_Vector_2 m_xCorner;
    int m_iAcross, m_iRows;
    std::vector<int> m_aiLowestSpans; // by column
    std::vector<Span> m_axSpans;
    std::vector<Cell> m_axCells;
};
