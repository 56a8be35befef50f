/*
 * Carries a movement request into or out of a record through one list of fields, so that reading
 * and writing keep the same order, with enum values out of range replaced both ways and the speed
 * and wait limited only after reading.
 */
#include "Ai/Tovak_AI_MovementRequest.h"

#include "Core/Mireo_RecordCursor.h"

namespace
{
constexpr float REQUEST_LEAST_SPEED_FACTOR = 0.25f;
constexpr float REQUEST_LONGEST_WAIT_SECONDS = 10000.0f;

template <class Enum> void RequestEnumField( Mireo_RecordCursor& xRecord, Enum& eValue, Enum eCount, Enum eDefault )
{
    xRecord.Field( eValue );
    // The count itself is refused as well: a gait of 3 becomes TOVAK_GAIT_JOG.
    if ( eValue < 0 || eValue >= eCount )
        eValue = eDefault;
}
}

void Tovak_AI_MovementRequest::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_xTarget, m_iCoverKind, m_uTargetGuid, m_fWaitSeconds, m_fSpeedFactor );
    RequestEnumField( xRecord, m_eMode, TOVAK_NUM_MOVE_MODES, TOVAK_MOVE_DEFAULT );
    RequestEnumField( xRecord, m_eGait, TOVAK_NUM_GAITS, TOVAK_GAIT_JOG );
    RequestEnumField( xRecord, m_eUpdate, TOVAK_NUM_MOVE_CALLBACKS, TOVAK_CALLBACK_NONE );
    RequestEnumField( xRecord, m_eArrival, TOVAK_NUM_MOVE_CALLBACKS, TOVAK_CALLBACK_NONE );
    for ( bool* const pbFlag : { &m_bRun, &m_bAfresh, &m_bInvestigate, &m_bRoughPlace } )
        xRecord.ByteFlag( *pbFlag );

    if ( xRecord.IsReading() )
    {
        // A stored factor of 0 comes back as 0.25, so he still gets on.
        m_fSpeedFactor = std::clamp( m_fSpeedFactor, REQUEST_LEAST_SPEED_FACTOR, 1.0f );
        m_fWaitSeconds = std::clamp( m_fWaitSeconds, 0.0f, REQUEST_LONGEST_WAIT_SECONDS );
    }
}
