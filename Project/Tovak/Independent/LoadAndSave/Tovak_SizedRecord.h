#pragma once

// A part in the middle of a longer record: its version, its size, then what fnFields( cursor, version ) lists. A reader that
// meets a version outside the two steps over the part and answers false, so that what follows it is still found.

#include "Core/Mireo_RecordCursor.h"

template <class Fields>
bool Tovak_SizedRecord( Mireo_RecordCursor& xRecord, uint32_t uOldest, uint32_t uNewest, Fields&& fnFields )
{
    const uint32_t uVersion = xRecord.Version( uNewest );
    const bool bKnown = uVersion >= uOldest && uVersion <= uNewest;
    if ( xRecord.IsReading() )
    {
        Mireo_RecordCursor xPart = xRecord.SubCursor( xRecord.Read<uint32_t>() );
        if ( bKnown )
            fnFields( xPart, uVersion );
        if ( xPart.HasFailed() )
            xRecord.Fail();
        return bKnown;
    }

    Mireo_RecordCursor xMeter = Mireo_RecordCursor::Meter();
    fnFields( xMeter, uNewest );
    xRecord.Write( xMeter.GetPosition() );
    fnFields( xRecord, uNewest );
    return true;
}
