/*
 * Stamps records with the game clock, works out their age from it, and stores and reads them by
 * that age.
 */
#include "Ai/Tovak_AI_MemoryRecord.h"

#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_Timers.h"

Tovak_AI_MemoryRecord Tovak_AI_MemoryRecord::Now( uint32_t uGuid, const Mireo_Vector_3& xPosition, Tovak_AI_RecordKind eKind )
{
    return { uGuid, Mireo_Timers::GetTotalGameTime(), eKind, FLAG_VALID, xPosition };
}

void Tovak_AI_MemoryRecord::Fields( Mireo_RecordCursor& xRecord )
{
    float fAge = IsValid() ? GetAge() : 0.0f;
    xRecord.Field( m_uGuid, fAge, m_eKind, m_uFlags, m_xPosition );
    if ( !xRecord.IsReading() )
        return;

    // The clock may stand elsewhere on reading: an age of 5 s read at 100 s gives a time of 95 s.
    // A negative age counts as 0, and a kind out of range empties the record.
    m_fTime = Mireo_Timers::GetTotalGameTime() - std::max( fAge, 0.0f );
    if ( !IsValid() || m_eKind <= TOVAK_AI_RECORD_NONE || m_eKind >= TOVAK_AI_NUM_RECORD_KINDS )
        Reset();
}

float Tovak_AI_MemoryRecord::GetAge() const
{
    return Mireo_Timers::GetTotalGameTime() - m_fTime;
}

float Tovak_AI_MemoryRecord::GetSecondsSinceMadeOut() const
{
    return Mireo_Timers::GetTotalGameTime() - m_fTimeMadeOut;
}
