/*
 * Keeps a grid of smoke puffs turning and lets whoever passes through speed them up. Fields passes
 * the grid and its heights through the record; m_axPuffs has no part in that, and must hold one
 * puff for each cell before Stir runs. Stir adds to the stir of the puffs around a point, and Turn
 * caps it and lets it die down. A puff's place isn't stored, but worked out from its cell whenever
 * it is asked for.
 */
#include "SpecialFX/Tovak_SmokeVolume.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Core/Mireo_RecordCursor.h"

namespace
{
constexpr uint32_t SMOKE_MAX_CELLS = 1000000;
constexpr float SMOKE_HEIGHT_JITTER = 0.3f;
constexpr float SMOKE_STIR_RATE = 0.2f; // radians a second: of a puff at rest, and what a passing man adds in a frame
constexpr float SMOKE_CALMING = 0.15f;  // of stir, in a second
constexpr float SMOKE_MAX_STIR = 1.0f, SMOKE_MAX_STIR_SPREAD = 0.1f;
constexpr float SMOKE_STIR_REACH = 4.0f; // metres

// From -1 to 1, and always the same for a cell.
float Smoke_GetJitter( uint32_t uCell, uint32_t uAxisKey )
{
    constexpr uint32_t uKEPT_BITS = 0x7F000000;
    const uint32_t uSeed = 7 * uCell * uAxisKey;
    const uint32_t uHash = ( ~uSeed << 16 ) + ( ~uSeed >> 16 ) + uSeed;
    // Seven bits of the hash count, so there are 128 steps. Cell 0 has seed 0 and hash 0xFFFFFFFF,
    // which gives 1 on each axis.
    return 2 * static_cast<float>( uHash >> 1 & uKEPT_BITS ) / uKEPT_BITS - 1;
}
}

void Tovak_SmokeVolume::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_xBox, m_usWidth, m_usDepth );
    const uint32_t uArraySize = uint32_t{ m_usWidth } * m_usDepth;
    // Checked before the heights are taken, as it bounds their number: 1000 by 999 cells pass,
    // 1000 by 1000 don't. The product of two 16-bit numbers fits into 32 bits.
    if ( !MIREO_VERIFY( uArraySize > 0 && uArraySize < SMOKE_MAX_CELLS, "" ) )
        return xRecord.Fail();
    xRecord.Array( m_afHeights, uArraySize );
    xRecord.Field( m_xCentre, m_fRadius, m_uID );
}

void Tovak_SmokeVolume::Turn( float fSeconds )
{
    for ( size_t uCell = 0; uCell < m_axPuffs.size(); ++uCell )
    {
        if ( m_afHeights[uCell] == NO_SMOKE )
            continue;

        auto& [fAngle, fStir] = m_axPuffs[uCell];
        fStir = fStir > SMOKE_MAX_STIR ? SMOKE_MAX_STIR - Mireo_Platform_Maths::RandomUnit() * SMOKE_MAX_STIR_SPREAD
                                       : std::max( fStir - fSeconds * SMOKE_CALMING, 0.0f );
        // Neighbours in a row turn opposite ways. fmod keeps the angle within one turn of zero.
        fAngle = std::fmod( fAngle + fSeconds * ( SMOKE_STIR_RATE + fStir ) * ( uCell % 2 ? -1.0f : 1.0f ), Mireo_Maths::Deg360 );
    }
}

void Tovak_SmokeVolume::Stir( const Mireo_Vector_3& xPoint )
{
    constexpr float fREACH_SQUARED = SMOKE_STIR_REACH * SMOKE_STIR_REACH;
    if ( Mireo_Platform_Maths::DistanceSquaredToBox( m_xBox.Grown( JITTER ), { xPoint.x, m_xBox.MinY, xPoint.z } ) >
         fREACH_SQUARED )
        return;

    ForEachPuffNear( xPoint, SMOKE_STIR_REACH, [&]( uint32_t uCell ) {
        // Height counts here, unlike in the test above. At 2 metres the nearness is 1 - 4 / 16 =
        // 0.75, which adds 0.15.
        const float fNearness = 1 - ( GetPuffPosition( uCell ) - xPoint ).MagnitudeSquared() / fREACH_SQUARED;
        m_axPuffs[uCell].m_fStir += std::max( fNearness, 0.0f ) * SMOKE_STIR_RATE;
    } );
}

Mireo_Vector_3 Tovak_SmokeVolume::GetPuffPosition( uint32_t uCell ) const
{
    const float fAcross = ( static_cast<float>( uCell % m_usWidth ) + 0.5f ) / m_usWidth;
    const float fAlong = ( static_cast<float>( uCell / m_usWidth ) + 0.5f ) / m_usDepth;
    return { Mireo_Maths::Lerp( m_xBox.MinX, m_xBox.MaxX, fAcross ) + Smoke_GetJitter( uCell, 111111 ) * JITTER,
             m_afHeights[uCell] + Smoke_GetJitter( uCell, 346272 ) * SMOKE_HEIGHT_JITTER,
             Mireo_Maths::Lerp( m_xBox.MinZ, m_xBox.MaxZ, fAlong ) + Smoke_GetJitter( uCell, 62234 ) * JITTER };
}

std::pair<uint32_t, uint32_t> Tovak_SmokeVolume::GetCellsNear( float fPlace, float fReach, float fMin, float fMax,
                                                               uint16_t usCells )
{
    const float fLast = static_cast<float>( usCells - 1 );
    const auto fnCellAt = [&]( float fAt ) {
        const float fCell = ( fAt - fMin ) / ( fMax - fMin ) * usCells;
        return static_cast<uint32_t>( fCell > 0.0f ? std::min( fCell, fLast ) : 0.0f ); // also for what is no number
    };
    // With 10 cells from 0 to 40, place 20 and reach 4 give 15.25 and 24.75, and so cells 3 to 6.
    return { fnCellAt( fPlace - fReach - JITTER ), fnCellAt( fPlace + fReach + JITTER ) };
}
