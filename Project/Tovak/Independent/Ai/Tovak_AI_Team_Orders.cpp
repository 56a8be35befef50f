/*
 * Passes a team order through a record cursor field by field, so the sequence of calls is the
 * layout of the record, and afterwards replaces a kind or move mode that is out of range.
 */
#include "Ai/Tovak_AI_Team_Orders.h"

#include "Ai/Tovak_AI_MovementRequest.h"
#include "Core/Mireo_Assert.h"
#include "LoadAndSave/Tovak_PackedFields.h"

namespace
{
constexpr uint32_t TEAM_ORDERS_VERSION = 2;
constexpr uint32_t TEAM_ORDERS_VERSION_WITH_SHORT_WAYPOINTS = 2; // the first had 32 bits for each
}

// The header repeats this number as a plain 2; if the two ever differ, the build stops here.
static_assert( Tovak_AI_Team_Orders::DEFAULT_MOVE_MODE == TOVAK_MOVE_DEFAULT );

void Tovak_AI_Team_Orders::Fields( Mireo_RecordCursor& xRecord )
{
    const uint32_t uVersion = xRecord.Version( TEAM_ORDERS_VERSION );
    if ( xRecord.HasFailed() || !MIREO_VERIFY( uVersion <= TEAM_ORDERS_VERSION, "Incompatible version for tovak chunk" ) ||
         !MIREO_VERIFY( uVersion > 0, "Unkown chunk version!" ) )
        return xRecord.Fail();

    xRecord.Field( m_eKind, m_uTargetGuid, m_eMoveMode, m_fHealthAtReset, m_xPosition, m_iWaypoint );
    const uint32_t uLength = xRecord.Count( m_asRoute.size(), sizeof( int16_t ) );
    Tovak_PackedFlags<uint32_t>( xRecord, { &m_bRun, &m_bHoldFire, &m_bFailed, &m_bActive, &m_bSucceeded } );

    if ( uVersion >= TEAM_ORDERS_VERSION_WITH_SHORT_WAYPOINTS )
    {
        xRecord.Array( m_asRoute, uLength );
        // Keeps the record at a multiple of four bytes: three waypoints take 6, so 2 more are
        // skipped; four take 8, and none are.
        xRecord.Skip( uLength % 2 * sizeof( int16_t ) );
    }
    else
    {
        // Must have its full length first, since the loop fills elements in place.
        m_asRoute.resize( uLength );
        for ( int16_t& sWaypoint : m_asRoute )
            xRecord.FieldAs<int32_t>( sWaypoint );
    }

    // Only the kind is reset; the other fields stay as they came.
    if ( !MIREO_VERIFY( m_eKind >= 0 && m_eKind < TOVAK_NUM_ORDER_KINDS, "Unknown Command" ) )
        m_eKind = TOVAK_ORDER_NONE;
    if ( m_eMoveMode < 0 || m_eMoveMode >= TOVAK_NUM_MOVE_MODES )
        m_eMoveMode = DEFAULT_MOVE_MODE;
}
