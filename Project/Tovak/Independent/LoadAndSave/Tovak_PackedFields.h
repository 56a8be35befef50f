#pragma once

// The short forms in which saves keep numbers, GUIDs and flags. Like the cursor's own functions, each reads, writes or measures.
// Writing what was read gives the same bytes again, however often a game is saved and loaded.

#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_Types.h"

#include <initializer_list>
#include <limits>

// Clamped to the range. What lies within one step of 0 comes back as 0.
template <Mireo_OneOf<uint8_t, uint16_t> Stored>
void Tovak_PackedFloat( Mireo_RecordCursor& xRecord, float& fValue, double fLow, double fHigh )
{
    // Of a step. Without it a value that was read, and rounded to a float, would often be cut to the step below.
    constexpr double ROUNDING_ALLOWANCE = 1.0 / 64;
    constexpr double STEPS = std::numeric_limits<Stored>::max();

    const double fShare = std::fmin( std::fmax( ( fValue - fLow ) / ( fHigh - fLow ), 0.0 ), 1.0 );
    Stored uSteps = static_cast<Stored>( fShare * STEPS + ROUNDING_ALLOWANCE );
    xRecord.Field( uSteps );
    if ( !xRecord.IsReading() )
        return;

    const double fStep = ( fHigh - fLow ) / STEPS;
    const double fRead = fLow + uSteps * fStep;
    fValue = std::abs( fRead ) < fStep ? 0.0f : static_cast<float>( fRead );
}

inline void Tovak_PackedVector( Mireo_RecordCursor& xRecord, Mireo_Vector_3& xValue, double fLow, double fHigh )
{
    for ( int iAxis = 0; iAxis < 3; ++iAxis )
        Tovak_PackedFloat<uint16_t>( xRecord, xValue[iAxis], fLow, fHigh );
}

// Clamped to what the type holds.
template <Mireo_OneOf<int8_t, int16_t> Stored> void Tovak_PackedInt( Mireo_RecordCursor& xRecord, int& iValue )
{
    using Limits = std::numeric_limits<Stored>;
    Stored iStored = static_cast<Stored>( std::clamp<int>( iValue, Limits::min(), Limits::max() ) );
    xRecord.Field( iStored );
    if ( xRecord.IsReading() )
        iValue = iStored;
}

// 16 bits, for the first GUIDs of each range. One that they can't hold comes back as nobody's, never as another's.
inline void Tovak_PackedGuid( Mireo_RecordCursor& xRecord, uint32_t& uGuid )
{
    struct Range
    {
        uint32_t m_uFirstGuid, m_uFirstStored, m_uCount;
    };
    constexpr Range axRANGES[] = { { 0, 0, 1024 }, { 100000, 1024, 8192 }, { 150000, 9216, 8192 }, { 200000, 17408, 48128 } };

    uint16_t usStored = MIREO_GUID_UNREGISTERED;
    for ( const Range& xRange : axRANGES )
    {
        if ( uGuid - xRange.m_uFirstGuid < xRange.m_uCount )
            usStored = static_cast<uint16_t>( uGuid - xRange.m_uFirstGuid + xRange.m_uFirstStored );
    }
    xRecord.Field( usStored );
    for ( const Range& xRange : axRANGES )
    {
        if ( xRecord.IsReading() && usStored >= xRange.m_uFirstStored )
            uGuid = usStored - xRange.m_uFirstStored + xRange.m_uFirstGuid;
    }
}

// One bit each, from the lowest up; null is a bit without meaning. Reading leaves those from iBitsPresent on as they are.
template <std::unsigned_integral Stored>
void Tovak_PackedFlags( Mireo_RecordCursor& xRecord, std::initializer_list<bool*> apbFlags,
                        int iBitsPresent = std::numeric_limits<Stored>::digits )
{
    const int iBits = std::min( static_cast<int>( apbFlags.size() ), iBitsPresent );
    Stored uWord = 0;
    for ( int iBit = 0; iBit < iBits; ++iBit )
    {
        if ( const bool* const pbFlag = apbFlags.begin()[iBit]; pbFlag && *pbFlag )
            uWord |= static_cast<Stored>( 1u << iBit );
    }
    xRecord.Field( uWord );
    for ( int iBit = 0; iBit < iBits; ++iBit )
    {
        if ( bool* const pbFlag = apbFlags.begin()[iBit] )
            *pbFlag = uWord >> iBit & 1;
    }
}
