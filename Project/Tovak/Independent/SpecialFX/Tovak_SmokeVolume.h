#pragma once

// A box of smoke, cut into cells as seen from above. Each holds one slowly turning puff, or none.

#include "Core/Mireo_Maths.h"

#include <algorithm>
#include <vector>

class Mireo_RecordCursor;

struct Tovak_SmokeVolume
{
    static constexpr float NO_SMOKE = 1000000.0f; // as a cell's height
    static constexpr float JITTER = 0.75f;        // how far a puff may lie beside its cell's middle

    struct Puff
    {
        float m_fAngle;
        float m_fStir; // radians a second, besides its own turning
    };

    void Fields( Mireo_RecordCursor& xRecord ); // a grid that can't be is reported, and fails the cursor
    void Turn( float fSeconds );
    void Stir( const Mireo_Vector_3& xPoint );

    Mireo_Vector_3 GetPuffPosition( uint32_t uCell ) const;

    // Calls fnVisit( uint32_t uCell ) row by row, for at least those puffs that are so near the point as seen from above.
    template <class Visit> void ForEachPuffNear( const Mireo_Vector_3& xPoint, float fReach, Visit&& fnVisit ) const
    {
        const auto [uFirstColumn, uLastColumn] = GetCellsNear( xPoint.x, fReach, m_xBox.MinX, m_xBox.MaxX, m_usWidth );
        const auto [uFirstRow, uLastRow] = GetCellsNear( xPoint.z, fReach, m_xBox.MinZ, m_xBox.MaxZ, m_usDepth );
        for ( uint32_t uRow = uFirstRow; uRow <= uLastRow; ++uRow )
        {
            for ( uint32_t uCell = uRow * m_usWidth + uFirstColumn; uCell <= uRow * m_usWidth + uLastColumn; ++uCell )
                if ( m_afHeights[uCell] != NO_SMOKE )
                    fnVisit( uCell );
        }
    }

    Mireo_AABB m_xBox = {};
    uint16_t m_usWidth = 0, m_usDepth = 0; // cells along x and z
    std::vector<float> m_afHeights;        // y, row by row
    Mireo_Vector_3 m_xCentre = {};
    float m_fRadius = 1.0f;
    uint32_t m_uID = 0; // smoke managers know it by this

    // Not in its record.
    std::vector<Puff> m_axPuffs;
    float m_fStrength = 0.0f;
    int m_iModuleHint = -1;
    bool m_bSeen = false; // since the last update; out of sight it stands still

private:
    static std::pair<uint32_t, uint32_t> GetCellsNear( float fPlace, float fReach, float fMin, float fMax, uint16_t usCells );
};
