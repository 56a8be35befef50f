#include "Los/Tovak_Space_Partitioning_LOS.h"

#include "Los/Tovak_Space_Partitioning_ObjectMap.h"

#include <algorithm>
#include <limits>

namespace
{
using WalkedMap = Tovak_Space_Partitioning_ObjectMap;

// A ray's way across the columns, or across the rows. Distances are the ray's own, so they compare with those of its hits.
class WalkAxis
{
public:
    WalkAxis( float fStart, float fCellsPerMetre, int iNumberOfCells )
        : m_fStart( fStart ), m_fCellsPerMetre( fCellsPerMetre ), m_fMetresPerCell( 1.0f / fCellsPerMetre ),
          m_iNumberOfCells( iNumberOfCells )
    {
        if ( std::abs( m_fMetresPerCell ) < MIREO_LOS_MAX_DISTANCE )
            m_iStep = fCellsPerMetre > 0.0f ? 1 : -1;
    }

    // Narrows the stretch to what lies on the map, its edges included. False when nothing is left.
    bool ClipAxis( float& fEnter, float& fLeave ) const
    {
        if ( !std::isfinite( m_fStart ) || !std::isfinite( m_fCellsPerMetre ) )
            return false;
        if ( m_iStep == 0 )
            return m_fStart >= 0.0f && m_fStart <= static_cast<float>( m_iNumberOfCells );

        fEnter = std::max( fEnter, GetDistanceToLine( m_iStep > 0 ? 0 : m_iNumberOfCells ) );
        fLeave = std::min( fLeave, GetDistanceToLine( m_iStep > 0 ? m_iNumberOfCells : 0 ) );
        return fEnter <= fLeave;
    }

    void BeginAt( float fDistance )
    {
        const float fLastCell = static_cast<float>( m_iNumberOfCells - 1 );
        m_iCell = static_cast<int>( std::clamp( m_fStart + fDistance * m_fCellsPerMetre, 0.0f, fLastCell ) );
        if ( m_iStep != 0 )
            FindExit();
    }

    // False at the edge of the map.
    bool StepToNextCell()
    {
        m_iCell += m_iStep;
        FindExit();
        return m_iCell >= 0 && m_iCell < m_iNumberOfCells;
    }

    int GetCell() const { return m_iCell; }
    float GetExit() const { return m_fExit; } // where the ray leaves that cell

private:
    float GetDistanceToLine( int iLine ) const { return ( static_cast<float>( iLine ) - m_fStart ) * m_fMetresPerCell; }
    void FindExit() { m_fExit = GetDistanceToLine( m_iStep > 0 ? m_iCell + 1 : m_iCell ); }

    float m_fStart; // in cells
    float m_fCellsPerMetre;
    float m_fMetresPerCell;
    int m_iNumberOfCells;
    int m_iStep = 0;
    int m_iCell = 0;
    float m_fExit = std::numeric_limits<float>::infinity();
};

// fnTestCell gets the list of every cell on the way that has one, and may lower fNearest.
template <class TestCell> void WalkMap( const Mireo_LOS_InputData& xInput, const float& fNearest, TestCell&& fnTestCell )
{
    const Mireo_Vector_2 xStart = WalkedMap::ToMapPoint( xInput.m_xStart );
    const Mireo_Vector_2 xDirection = WalkedMap::ToMapVector( xInput.m_xDirection );
    WalkAxis xColumns( xStart.x, xDirection.x, TOVAK_SPACE_PARTITIONING_MAP_COLUMNS );
    WalkAxis xRows( xStart.y, xDirection.y, TOVAK_SPACE_PARTITIONING_MAP_ROWS );

    float fEnter = 0.0f;
    float fLeave = fNearest;
    if ( !xColumns.ClipAxis( fEnter, fLeave ) || !xRows.ClipAxis( fEnter, fLeave ) )
        return;
    xColumns.BeginAt( fEnter );
    xRows.BeginAt( fEnter );

    // An object reaches over many cells, so its hit may lie beyond this one, and behind another's: go on as far as the hit.
    WalkedMap::BeginQuery();
    for ( bool bGoOn = true; bGoOn; )
    {
        if ( const WalkedMap::Node* const pxHead = WalkedMap::GetCellList( xColumns.GetCell(), xRows.GetCell() ) )
            fnTestCell( pxHead );

        if ( xRows.GetExit() < xColumns.GetExit() )
            bGoOn = xRows.GetExit() < fNearest && xRows.StepToNextCell();
        else
            bGoOn = xColumns.GetExit() < fNearest && xColumns.StepToNextCell();
    }
}
}

void Tovak_Space_Partitioning_LOS::SetMapBounds( const Mireo_AABB& xBounds )
{
    WalkedMap::SetBounds( xBounds );
}

void Tovak_Space_Partitioning_LOS::MainWalk( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput,
                                             bool bBlockersOnly )
{
    WalkMap( xInput, xOutput.m_fDistanceToIntersection,
             [&]( const WalkedMap::Node* pxHead ) { WalkedMap::TestCellList( pxHead, xInput, xOutput, bBlockersOnly ); } );
}

void Tovak_Space_Partitioning_LOS::BulletWalk( const Mireo_LOS_InputData& xInput, float& fRange )
{
    WalkMap( xInput, fRange, [&]( const WalkedMap::Node* pxHead ) { WalkedMap::TestCellListBullet( pxHead, xInput, fRange ); } );
}
