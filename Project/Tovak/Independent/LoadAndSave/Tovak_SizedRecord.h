#pragma once

// A part in the middle of a longer record: its version, its size, then what fnFields( cursor ) lists. A reader that meets another
// version steps over the part and answers false, so that what follows it is still found.

#include "Core/Mireo_RecordCursor.h"

template <class Fields> bool Tovak_SizedRecord( Mireo_RecordCursor& xRecord, uint32_t uVersion, Fields&& fnFields )
{
    const bool bKnown = xRecord.Version( uVersion ) == uVersion;
    if ( xRecord.IsReading() )
    {
        Mireo_RecordCursor xPart = xRecord.SubCursor( xRecord.Read<uint32_t>() );
        if ( bKnown )
            fnFields( xPart );
        if ( xPart.HasFailed() )
            xRecord.Fail();
        return bKnown;
    }

    Mireo_RecordCursor xMeter = Mireo_RecordCursor::Meter();
    fnFields( xMeter );
    xRecord.Write( xMeter.GetPosition() );
    fnFields( xRecord );
    return true;
}
