#pragma once

// The ground of a region: fine where one can go, and coarse hills around that.

#include "Levels/Content_Region.h"
#include "Levels/Content_Sheet.h"
#include "Levels/Content_Site.h"

// A thing of the plan, at its place.
struct Content_Prop
{
    void ( *m_pfnAdd )( const Content_Site& );
    Mireo_Vector_2 m_xPlace;
    float m_fTurn;
};

class Content_Land
{
public:
    // Adds the ground, the water, and unseen walls at the end of the way.
    Content_Land( const Content_Region& xRegion, Content_Scene& xScene );

    const Content_Region& GetRegion() const { return m_xRegion; }
    float GetHeight( Mireo_Vector_2 xPlace ) const;
    float GetHillsHeight( Mireo_Vector_2 xPlace ) const; // as they are seen: their cells are wide, and cut off what rises between
    bool IsUnderWater( Mireo_Vector_2 xPlace ) const;
    Mireo_Vector_3 GetNormal( Mireo_Vector_2 xPlace ) const; // in the world
    Mireo_Vector_3 GetPoint( Mireo_Vector_2 xPlace ) const
    {
        return { xPlace.x, GetHeight( xPlace ), xPlace.y };
    } // for GetMiddle()

    const Content_Site& GetMiddle() const { return m_xMiddle; } // at the origin; faces south
    Content_Site GetSite( Mireo_Vector_2 xPlace, float fTurn = 0 ) const { return m_xMiddle.At( GetPoint( xPlace ), fTurn ); }

    void AddProps( std::span<const Content_Prop> axProps ) const
    {
        for ( const auto& [pfnAdd, xPlace, fTurn] : axProps )
            pfnAdd( GetSite( xPlace, fTurn ) );
    }

    const Content_Sheet& GetSheet( int iMap ) const { return m_axSheets[iMap]; }

    // Whether bare rock comes through somewhere in that triangle of the fine ground: those are drawn with a texture more.
    bool IsRocky( Mireo_Vector_2 xPlace ) const;

private:
    float Shape( Mireo_Vector_2 xPlace ) const;
    void FindRock();
    int GetTriangle( Mireo_Vector_2 xPlace ) const;
    bool IsCutNorthEast( int iX, int iZ ) const; // a cell of the fine ground, into its two triangles
    Mireo_Vector_2 GetOutward( float fTurn, float fAcross, float fBeyondGround ) const;
    void AddSquare( int iSquare );
    Content_Mesh MakeSquare( int iSquare );
    void ChooseSurface( Content_Solid& xTriangle ) const;
    void AddHills( float fTurn );
    void AddSeam( Content_Mesh& xHills, float fTurn, int iHillCells ) const;
    void AddBarrier( float fTurn ) const;
    void AddWater() const;

    const Content_Region& m_xRegion;
    float m_fCell;
    int m_iPointsAcross, m_iRows;
    Content_Site m_xMiddle;
    std::vector<float> m_afHeights;        // of the fine ground's vertices
    std::vector<Content_Sheet> m_axSheets; // by map
    std::vector<bool> m_abRocky;           // two to a cell
};
