#pragma once

// What the stored forms of options, profiles and saves have in common.
//
// Their Fields functions read, write and measure alike. They answer false when the record is refused (a version that isn't known,
// which is reported) or cut short; what follows it can't be found then, so the caller gives up too.

#include "Core/Mireo_RecordCursor.h"

#include <initializer_list>

// A marker word and the version behind it. The oldest records had neither: they are version 0, and nothing is read.
inline uint32_t Tovak_MarkedVersion( Mireo_RecordCursor& xRecord, uint32_t uMarker, uint32_t uNewest )
{
    if ( xRecord.IsReading() && xRecord.Peek<uint32_t>() != uMarker )
        return 0;
    xRecord.Field( uMarker );
    return xRecord.Version( uNewest );
}

// One word of flags, the first in bit 0. A null leaves its bit out.
inline void Tovak_FlagWord( Mireo_RecordCursor& xRecord, std::initializer_list<bool*> apbFlags )
{
    uint32_t uWord = 0;
    for ( uint32_t uBit = 0; const bool* pbFlag : apbFlags )
        uWord |= uint32_t( pbFlag && *pbFlag ) << uBit++;

    xRecord.Field( uWord );
    if ( !xRecord.IsReading() )
        return;
    for ( bool* pbFlag : apbFlags )
    {
        if ( pbFlag )
            *pbFlag = uWord & 1;
        uWord >>= 1;
    }
}

// A number that is forced into its range as it is read.
template <class T>
void Tovak_BoundedField( Mireo_RecordCursor& xRecord, T& xValue, std::type_identity_t<T> xLeast, std::type_identity_t<T> xMost )
{
    xRecord.Field( xValue );
    if ( xRecord.IsReading() )
        xValue = std::clamp( xValue, xLeast, xMost );
}

// A text of at most uLONGEST characters in a field of uFIELD, whatever the size of the array that holds it.
template <size_t uFIELD, size_t uLONGEST, size_t uSIZE>
void Tovak_WideTextField( Mireo_RecordCursor& xRecord, char16_t ( &wszText )[uSIZE] )
{
    static_assert( uLONGEST < uFIELD && uLONGEST < uSIZE, "room for the terminator" );
    char16_t wszField[uFIELD] = {};
    std::copy_n( wszText, uLONGEST, wszField );
    xRecord.FixedText( wszField );
    if ( xRecord.IsReading() )
        std::fill( std::copy_n( wszField, uLONGEST, wszText ), std::end( wszText ), u'\0' );
}
