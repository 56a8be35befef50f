#pragma once

// What the records of the level's objects and events have in common. One that can't be accepted fails its cursor without a word:
// whoever builds the entity then reports it, once, and makes nothing.

#include "Game/Tovak_Record_Parts.h"

// The version word that opens a class's part. False when the record has failed, here or earlier.
[[nodiscard]] inline bool Tovak_OpenRecordPart( Mireo_RecordCursor& xRecord, uint32_t uVersion = 0 )
{
    if ( !xRecord.Marker( uVersion ) )
        xRecord.Fail();
    return !xRecord.HasFailed();
}

// A condition on what has just been read.
inline void Tovak_RequireOfRecord( Mireo_RecordCursor& xRecord, bool bCondition )
{
    if ( xRecord.IsReading() && !bCondition )
        xRecord.Fail();
}

// A number, or an enum, with its bounds included. One that is out of range becomes the least: the entity lives on for a moment.
template <class T>
void Tovak_CheckedField( Mireo_RecordCursor& xRecord, T& xValue, std::type_identity_t<T> xLeast, std::type_identity_t<T> xMost )
{
    xRecord.Field( xValue );
    if ( !xRecord.IsReading() || ( xValue >= xLeast && xValue <= xMost ) )
        return;

    xValue = xLeast;
    xRecord.Fail();
}

inline void Tovak_NonNegativeField( Mireo_RecordCursor& xRecord, float& fValue )
{
    Tovak_CheckedField( xRecord, fValue, 0.0f, Mireo_Maths::LargeFloat );
}
