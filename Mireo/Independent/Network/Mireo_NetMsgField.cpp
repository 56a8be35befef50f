/*
 * Decides when a member of an update record has changed enough to be sent, and turns it into bits
 * and back. The table s_axFieldTypes says how each field type is read and which sizes and
 * thresholds suit it. Validate holds a field against that table; the other functions index the
 * table and shift by the field's sizes without checking again, so it must have passed first.
 * Encode likewise relies on CanEncode for the value. Nothing on the wire marks where a field
 * starts, so Decode must take exactly the bits that Encode wrote, field by field in the same
 * order.
 */
#include "Network/Mireo_NetMsgField.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_BitPacker.h"
#include "Core/Mireo_Maths.h"

#include <algorithm>
#include <cstring>

namespace
{
enum class Field_Value
{
    Integer,
    Float,
    Vector,
    Euler,
    Quat
};

struct Field_TypeInfo
{
    Field_Value m_eValue;
    uint32_t m_uStorageBits; // 0: the field's choice, up to a word
    bool m_bAllowsMagnitude;
    bool m_bAllowsNotEqual;
};

// clang-format off
constexpr Field_TypeInfo s_axFieldTypes[] =
{   //                      bits  magnitude  not equal
    { Field_Value::Integer,    8, false,     false }, // char
    { Field_Value::Integer,    8, false,     false }, // uchar
    { Field_Value::Integer,   16, false,     true  }, // short
    { Field_Value::Integer,   16, false,     true  }, // ushort
    { Field_Value::Integer,   32, false,     false }, // int
    { Field_Value::Integer,   32, false,     false }, // uint
    { Field_Value::Float,     32, true,      true  }, // float
    { Field_Value::Vector,    96, true,      false }, // Vector_3
    { Field_Value::Euler,     96, true,      false }, // Euler_3
    { Field_Value::Quat,     128, true,      false }, // Quat
    { Field_Value::Quat,     128, true,      false }, // UprightQuat
    { Field_Value::Vector,    96, true,      false }, // CompressedPosition
    { Field_Value::Float,     32, true,      true  }, // CompressedFloat
    { Field_Value::Integer,    0, false,     true  }, // uint_bits
    { Field_Value::Integer,    0, false,     true  }, // int_bits
};
// clang-format on
static_assert( std::size( s_axFieldTypes ) == NUM_MIREO_NETMSG_FIELD_TYPES, "one row per field type, in enum order" );

constexpr uint32_t FIELD_WORD_BITS = 32;

// An upright quaternion: the heading in steps of a full turn, and below it the sign of y.
constexpr uint32_t FIELD_HEADING_STEPS = 0x8000;
constexpr float FIELD_MAX_TILT = 1e-6f;

// A coordinate, from the lowest bit up: sign, whole units, sixteenths.
constexpr uint32_t FIELD_WHOLE_BITS[] = { 9, 5, 9 }; // x, y, z
constexpr uint32_t FIELD_FRACTION_BITS = 4;
constexpr float FIELD_FRACTION_STEPS = 1 << FIELD_FRACTION_BITS;

uint32_t GetStorageBytes( const Mireo_NetMsgField& xField )
{
    return xField.m_uStorageBits / uMIREO_NETMSG_BITS_PER_BYTE;
}

// Records may lie at any address. An integer that is stored in less than a word is filled up with zeros.
template <class T> T LoadField( const Mireo_NetMsgField& xField, const uint8_t* pucRecord )
{
    T xValue = {};
    // The smaller size counts, so a caller may ask for a wider type than the member. Nothing
    // extends the sign: an int8_t of -1 loads as 255 on a little-endian machine.
    std::memcpy( &xValue, pucRecord + xField.m_uOffset, std::min<size_t>( sizeof( T ), GetStorageBytes( xField ) ) );
    return xValue;
}

template <class T> void StoreField( const Mireo_NetMsgField& xField, uint8_t* pucRecord, const T& xValue )
{
    // Writes all of T, so T must be no larger than the member.
    std::memcpy( pucRecord + xField.m_uOffset, &xValue, sizeof( T ) );
}

// ---- Change tests ----

bool ExceedsThreshold( float fA, float fB, float fThreshold )
{
    return std::abs( fA - fB ) > fThreshold;
}

bool ExceedsThreshold( const Mireo_Vector_3& xA, const Mireo_Vector_3& xB, float fThresholdSquared )
{
    // Both sides are squares: with a threshold of 5, kept as 25, a move by (3, 4, 0) gives 9 + 16
    // = 25 and counts. Reaching the threshold is enough here, whereas a float must go beyond it.
    return ( xA - xB ).MagnitudeSquared() >= fThresholdSquared;
}

bool ExceedsThreshold( const Mireo_Euler_3& xA, const Mireo_Euler_3& xB, float fThreshold )
{
    // Angles don't wrap here: going from just under a full turn to 0 counts as a large change.
    return ExceedsThreshold( xA.x, xB.x, fThreshold ) || ExceedsThreshold( xA.y, xB.y, fThreshold ) ||
           ExceedsThreshold( xA.z, xB.z, fThreshold );
}

bool ExceedsThreshold( const Mireo_Quat& xA, const Mireo_Quat& xB, float fThreshold )
{
    // A quaternion and its negative are the same rotation, so the sign of the dot product is
    // dropped. For unit quaternions it is the cosine of half the angle between them: a threshold
    // of 0.01 lets about 16 degrees pass before the field is sent.
    return std::abs( Mireo_Quat::DotProduct( xA, xB ) ) < 1.0f - fThreshold;
}

template <class T> bool HasValueChanged( const Mireo_NetMsgField& xField, const uint8_t* pucCurrent, const uint8_t* pucLastSent )
{
    const T xCurrent = LoadField<T>( xField, pucCurrent );
    const T xLastSent = LoadField<T>( xField, pucLastSent );
    switch ( xField.m_eThreshold )
    {
    case Mireo_Threshold_ConstantValue: return false;
    case Mireo_Threshold_AnyChange: return xCurrent != xLastSent;
    case Mireo_Threshold_Magnitude:
        if constexpr ( !std::is_integral_v<T> )
            return ExceedsThreshold( xCurrent, xLastSent, xField.m_fThreshold );
        break;
    // The last sent value plays no part, so a value that stays different passes every test, not
    // just the first.
    case Mireo_Threshold_NotEqual:
        if constexpr ( std::is_integral_v<T> )
            return xCurrent != 0;
        else if constexpr ( std::is_same_v<T, float> )
            return xCurrent != xField.m_fThreshold;
        break;
    default: break;
    }
    // Magnitude for an integer and NotEqual for a vector, Euler or quaternion end here.
    // CheckThreshold asserts against them but doesn't refuse the field, so it counts as unchanged.
    MIREO_FAIL( "unhandled threshold type" );
    return false;
}

bool HasFieldChanged( const Mireo_NetMsgField& xField, const uint8_t* pucCurrent, const uint8_t* pucLastSent )
{
    switch ( s_axFieldTypes[xField.m_eType].m_eValue )
    {
    case Field_Value::Integer: return HasValueChanged<uint32_t>( xField, pucCurrent, pucLastSent );
    case Field_Value::Float: return HasValueChanged<float>( xField, pucCurrent, pucLastSent );
    case Field_Value::Vector: return HasValueChanged<Mireo_Vector_3>( xField, pucCurrent, pucLastSent );
    case Field_Value::Euler: return HasValueChanged<Mireo_Euler_3>( xField, pucCurrent, pucLastSent );
    case Field_Value::Quat: return HasValueChanged<Mireo_Quat>( xField, pucCurrent, pucLastSent );
    }
    return false;
}

// ---- Encodings ----

// Whole bytes first; what is left over are the low bits of the next.
void PackBytes( const uint8_t* pucBytes, uint32_t uBits, Mireo_BitPacker& xPacker )
{
    // With 10 bits the first byte goes whole and the second gives its 2 low bits. These are the 10
    // lowest bits of a number only if its lowest byte is stored first.
    for ( uint32_t uDone = 0; uDone < uBits; uDone += uMIREO_NETMSG_BITS_PER_BYTE )
        xPacker.Pack( *pucBytes++, std::min( uBits - uDone, uMIREO_NETMSG_BITS_PER_BYTE ) );
}

void UnpackBytes( Mireo_BitUnpacker& xUnpacker, uint8_t* pucBytes, uint32_t uBits )
{
    // Bytes beyond the sent bits aren't touched. When 10 bits arrive for a 32-bit member, its
    // upper two bytes must already be 0 in the record, as CanEncode demanded of the sender's.
    for ( uint32_t uDone = 0; uDone < uBits; uDone += uMIREO_NETMSG_BITS_PER_BYTE )
        *pucBytes++ = static_cast<uint8_t>( xUnpacker.Unpack( std::min( uBits - uDone, uMIREO_NETMSG_BITS_PER_BYTE ) ) );
}

bool IsUpright( const Mireo_Quat& xQuat )
{
    // A NaN in x or z already fails the comparisons. The dot product catches y and w, since a
    // heading that isn't a number can't be converted to a step.
    return std::abs( xQuat.x ) < FIELD_MAX_TILT && std::abs( xQuat.z ) < FIELD_MAX_TILT &&
           std::isfinite( Mireo_Quat::DotProduct( xQuat, xQuat ) );
}

void PackUprightQuat( const Mireo_Quat& xQuat, Mireo_BitPacker& xPacker )
{
    const auto& [fX, fY, fZ, fW] = xQuat;
    // This is twice the angle that y and w hold, between minus and plus half a turn. For y =
    // -0.7071 and w = 0.7071 it is a quarter turn back, which becomes three quarters of a turn:
    // about step 24576.
    float fHeading = std::atan2( 2.0f * ( fW * fY + fX * fZ ), 1.0f - 2.0f * ( fX * fX + fY * fY ) );
    if ( fHeading < 0.0f )
        fHeading += Mireo_Maths::Deg360;

    // Just short of a full turn may round up to one.
    const uint32_t uStep = static_cast<uint32_t>( fHeading / Mireo_Maths::Deg360 * FIELD_HEADING_STEPS ) % FIELD_HEADING_STEPS;
    // A quaternion and its negative give the same step; the low bit tells the receiver which of
    // them it was. With y at 0 the bit is 0, and w arrives positive.
    const uint16_t usWord = static_cast<uint16_t>( uStep << 1 | ( fY < 0.0f ) );
    PackBytes( reinterpret_cast<const uint8_t*>( &usWord ), sizeof( usWord ) * uMIREO_NETMSG_BITS_PER_BYTE, xPacker );
}

Mireo_Quat UnpackUprightQuat( Mireo_BitUnpacker& xUnpacker )
{
    uint16_t usWord = 0;
    UnpackBytes( xUnpacker, reinterpret_cast<uint8_t*>( &usWord ), sizeof( usWord ) * uMIREO_NETMSG_BITS_PER_BYTE );

    const float fHalfHeading = static_cast<float>( usWord >> 1 ) / FIELD_HEADING_STEPS * Mireo_Maths::Pi;
    const float fSign = ( usWord & 1 ) ? -1.0f : 1.0f;
    // Half the heading is less than half a turn, where the sine isn't negative, so fSign alone
    // decides the sign of y. Step 24576 means 135 degrees, and with the bit set (0.7071, -0.7071)
    // becomes y = -0.7071, w = 0.7071 again.
    return { 0.0f, fSign * std::sin( fHalfHeading ), 0.0f, fSign * std::cos( fHalfHeading ) };
}

bool IsPositionInRange( const Mireo_Vector_3& xPosition )
{
    const auto fnFits = [&]( int iAxis ) {
        // The limit itself is out: 512 would need a tenth bit. A NaN fails the comparison too.
        return std::abs( xPosition[iAxis] ) < static_cast<float>( 1 << FIELD_WHOLE_BITS[iAxis] );
    };
    return MIREO_VERIFY( fnFits( 0 ), "position X out of range" ) && MIREO_VERIFY( fnFits( 1 ), "position Y out of range" ) &&
           MIREO_VERIFY( fnFits( 2 ), "position Z out of range" );
}

void PackPosition( const Mireo_Vector_3& xPosition, Mireo_BitPacker& xPacker )
{
    for ( int iAxis = 0; iAxis < 3; ++iAxis )
    {
        // Cuts towards zero, so a coordinate loses less than a sixteenth. For -3.7 this is 59:
        // fraction 11, whole units 3 and a set sign bit, which arrive as -3.6875.
        const uint32_t uSixteenths = static_cast<uint32_t>( std::abs( xPosition[iAxis] ) * FIELD_FRACTION_STEPS );
        xPacker.Pack( uSixteenths % ( 1 << FIELD_FRACTION_BITS ), FIELD_FRACTION_BITS );
        xPacker.Pack( uSixteenths >> FIELD_FRACTION_BITS, FIELD_WHOLE_BITS[iAxis] );
        xPacker.Pack( xPosition[iAxis] < 0.0f, 1 );
    }
}

Mireo_Vector_3 UnpackPosition( Mireo_BitUnpacker& xUnpacker )
{
    Mireo_Vector_3 xPosition;
    for ( int iAxis = 0; iAxis < 3; ++iAxis )
    {
        // Read in a statement of its own, because the operands of the sum below have no fixed
        // order of evaluation, and the fraction comes first on the wire.
        const float fFraction = static_cast<float>( xUnpacker.Unpack( FIELD_FRACTION_BITS ) ) / FIELD_FRACTION_STEPS;
        const float fSize = static_cast<float>( xUnpacker.Unpack( FIELD_WHOLE_BITS[iAxis] ) ) + fFraction;
        xPosition[iAxis] = xUnpacker.Unpack( 1 ) ? -fSize : fSize;
    }
    return xPosition;
}

// In doubles, for a float can't count to 2^31.
double GetLastStep( const Mireo_NetMsgField& xField )
{
    // 8 bits give 255. HasValidSizes allows at most 31, since shifting a 32-bit number by 32 is
    // undefined.
    return ( 1u << xField.m_uSentBits ) - 1;
}

void PackCompressedFloat( const Mireo_NetMsgField& xField, float fValue, Mireo_BitPacker& xPacker )
{
    const double dMin = xField.m_fMinValue;
    // Cuts down to a step, and needs a value within the range. With 8 bits from 0 to 100, 50 gives
    // 127.5 and so step 127, which arrives as about 49.8; 0.1 gives step 0, is raised to 1 below
    // and arrives as about 0.39.
    const uint32_t uStep = static_cast<uint32_t>( ( fValue - dMin ) / ( xField.m_fMaxValue - dMin ) * GetLastStep( xField ) );

    // Only the minimum itself arrives as the minimum: the last bit of health must not look like none.
    xPacker.Pack( uStep == 0 && fValue != xField.m_fMinValue ? 1 : uStep, xField.m_uSentBits );
}

float UnpackCompressedFloat( const Mireo_NetMsgField& xField, Mireo_BitUnpacker& xUnpacker )
{
    const double dShare = xUnpacker.Unpack( xField.m_uSentBits ) / GetLastStep( xField );
    // std::lerp is exact at both ends, so step 0 gives the minimum itself and the last step the
    // maximum.
    return static_cast<float>( std::lerp( double{ xField.m_fMinValue }, double{ xField.m_fMaxValue }, dShare ) );
}

// ---- Registration ----

bool IsBitField( const Mireo_NetMsgField& xField )
{
    return s_axFieldTypes[xField.m_eType].m_uStorageBits == 0;
}

bool HasValidSizes( const Mireo_NetMsgField& xField )
{
    const uint32_t uBits = xField.m_uStorageBits;
    const bool bStorageFits = IsBitField( xField ) ? uBits <= FIELD_WORD_BITS && uBits % uMIREO_NETMSG_BITS_PER_BYTE == 0
                                                   : uBits == s_axFieldTypes[xField.m_eType].m_uStorageBits;
    // A bit field without storage passes the test above, but then its limit is 0 and no number of
    // sent bits fits.
    const uint32_t uMaxSentBits = xField.m_eType == Mireo_FieldType_CompressedFloat ? FIELD_WORD_BITS - 1 : uBits;
    return MIREO_VERIFY( bStorageFits, "invalid size for field type" ) &&
           MIREO_VERIFY( xField.m_uSentBits > 0 && xField.m_uSentBits <= uMaxSentBits, "invalid number of bits" );
}

void CheckThreshold( const Mireo_NetMsgField& xField )
{
    const Field_TypeInfo& xType = s_axFieldTypes[xField.m_eType];
    const float fThreshold = xField.m_fThreshold;

    MIREO_ASSERT( ( xField.m_eThreshold != Mireo_Threshold_Magnitude || xType.m_bAllowsMagnitude ) &&
                      ( xField.m_eThreshold != Mireo_Threshold_NotEqual || xType.m_bAllowsNotEqual ),
                  "not supported" );

    // At 0, mere rounding in the dot product could pass for a change; from 1 on, no dot product
    // could fall below the limit. This is asked of a quaternion whatever its threshold type, so
    // the default of 0 won't do.
    if ( xType.m_eValue == Field_Value::Quat )
        MIREO_ASSERT( fThreshold > 0.0f && fThreshold < 1.0f, "invalid threshold for quat" );
    else if ( xField.m_eType == Mireo_FieldType_CompressedFloat )
        MIREO_ASSERT( fThreshold >= 0.0f && fThreshold < xField.m_fMaxValue - xField.m_fMinValue, "invalid threshold" );
    else if ( IsBitField( xField ) )
        MIREO_ASSERT( fThreshold == 0.0f, "invalid threshold" );
    else if ( xType.m_eValue == Field_Value::Integer && xField.m_eThreshold == Mireo_Threshold_NotEqual )
        MIREO_ASSERT( fThreshold == 0.0f, "only supporting != 0" );
}
}

bool Mireo_NetMsgField::Validate() const
{
    // The type is tested first because the later checks use it as an index into the table.
    if ( !MIREO_VERIFY( m_eType < NUM_MIREO_NETMSG_FIELD_TYPES, "invalid field type" ) ||
         !MIREO_VERIFY( m_eThreshold < NUM_MIREO_NETMSG_THRESHOLD_TYPES, "invalid threshold type" ) || !HasValidSizes( *this ) ||
         !MIREO_VERIFY( m_eType != Mireo_FieldType_CompressedFloat || m_fMinValue < m_fMaxValue, "invalid range" ) )
        return false;

    CheckThreshold( *this );
    return true;
}

bool Mireo_NetMsgField::TestForChange( const uint8_t* pucCurrent, uint8_t* pucLastSent ) const
{
    if ( !HasFieldChanged( *this, pucCurrent, pucLastSent ) )
        return false;
    // Copied only after a change has passed, so slow drift adds up: with a magnitude of 0.1 and
    // steps of 0.04, the third step makes 0.12 and is sent. The value is kept as stored, not as
    // the receiver will decode it.
    std::copy( pucCurrent + m_uOffset, pucCurrent + GetEnd(), pucLastSent + m_uOffset );
    return true;
}

bool Mireo_NetMsgField::CanEncode( const uint8_t* pucRecord ) const
{
    switch ( m_eType )
    {
    case Mireo_FieldType_UprightQuat:
        return MIREO_VERIFY( IsUpright( LoadField<Mireo_Quat>( *this, pucRecord ) ), "not an upright quat" );
    case Mireo_FieldType_CompressedPosition: return IsPositionInRange( LoadField<Mireo_Vector_3>( *this, pucRecord ) );
    case Mireo_FieldType_CompressedFloat: {
        const float fScaledCurValue = LoadField<float>( *this, pucRecord );
        return MIREO_VERIFY( fScaledCurValue >= m_fMinValue && fScaledCurValue <= m_fMaxValue, "float value out of range" );
    }
    case Mireo_FieldType_uint_bits:
    case Mireo_FieldType_int_bits:
        // Loaded as 64 bits because all 32 may be sent, and a 32-bit value can't be shifted by 32.
        // With 5 sent bits 31 passes and 32 doesn't. A negative number has its top storage bit
        // set, so it passes only if all its bits are sent.
        return MIREO_VERIFY( LoadField<uint64_t>( *this, pucRecord ) >> m_uSentBits == 0, "value out of range" );
    default: return true;
    }
}

void Mireo_NetMsgField::Encode( const uint8_t* pucRecord, Mireo_BitPacker& xPacker ) const
{
    switch ( m_eType )
    {
    case Mireo_FieldType_UprightQuat: return PackUprightQuat( LoadField<Mireo_Quat>( *this, pucRecord ), xPacker );
    case Mireo_FieldType_CompressedPosition: return PackPosition( LoadField<Mireo_Vector_3>( *this, pucRecord ), xPacker );
    case Mireo_FieldType_CompressedFloat: return PackCompressedFloat( *this, LoadField<float>( *this, pucRecord ), xPacker );
    // Only here and in a compressed float does m_uSentBits count; an upright quaternion takes 16
    // bits and a position 38, whatever it says.
    default: return PackBytes( pucRecord + m_uOffset, m_uSentBits, xPacker );
    }
}

void Mireo_NetMsgField::Decode( Mireo_BitUnpacker& xUnpacker, uint8_t* pucRecord ) const
{
    switch ( m_eType )
    {
    case Mireo_FieldType_UprightQuat: return StoreField( *this, pucRecord, UnpackUprightQuat( xUnpacker ) );
    case Mireo_FieldType_CompressedPosition: return StoreField( *this, pucRecord, UnpackPosition( xUnpacker ) );
    case Mireo_FieldType_CompressedFloat: return StoreField( *this, pucRecord, UnpackCompressedFloat( *this, xUnpacker ) );
    default: return UnpackBytes( xUnpacker, pucRecord + m_uOffset, m_uSentBits );
    }
}

bool Mireo_NetMsgField::IsFinite( const uint8_t* pucRecord ) const
{
    // Integers must leave before the load below: 0xFFFFFFFF, a valid uint32_t, would read as a
    // NaN.
    if ( s_axFieldTypes[m_eType].m_eValue == Field_Value::Integer )
        return true;

    // The longest of them; the rest of a shorter one reads as 0.
    const auto [fX, fY, fZ, fW] = LoadField<Mireo_Quat>( *this, pucRecord );
    return std::isfinite( fX ) && std::isfinite( fY ) && std::isfinite( fZ ) && std::isfinite( fW );
}
