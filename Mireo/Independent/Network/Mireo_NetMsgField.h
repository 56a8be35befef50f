#pragma once

// One member of an update record: where it lies, when it has changed enough to be sent, and how it looks on the wire.

#include <cstdint>

class Mireo_BitPacker;
class Mireo_BitUnpacker;

// Signed and unsigned are treated alike. Unless more is said, a field travels as its bytes, the first one first.
enum Mireo_FieldType : uint8_t
{
    Mireo_FieldType_char,
    Mireo_FieldType_uchar,
    Mireo_FieldType_short,
    Mireo_FieldType_ushort,
    Mireo_FieldType_int,
    Mireo_FieldType_uint,
    Mireo_FieldType_float,
    Mireo_FieldType_Vector_3,
    Mireo_FieldType_Euler_3,
    Mireo_FieldType_Quat,
    Mireo_FieldType_UprightQuat,        // a heading only, in 16 bits
    Mireo_FieldType_CompressedPosition, // in sixteenths and 38 bits: x and z within 512 of the origin, y within 32
    Mireo_FieldType_CompressedFloat,    // in even steps from a minimum to a maximum
    Mireo_FieldType_uint_bits,          // only the low bits; the others must be 0
    Mireo_FieldType_int_bits,
    NUM_MIREO_NETMSG_FIELD_TYPES
};

// When a field is sent between two full updates.
enum Mireo_ThresholdType : uint8_t
{
    Mireo_Threshold_ConstantValue, // never
    Mireo_Threshold_AnyChange,
    Mireo_Threshold_Magnitude, // when it has moved so far from what was last sent; for quaternions that is 1 - |dot|
    Mireo_Threshold_NotEqual,  // as long as it differs from the threshold, which for an integer is 0
    NUM_MIREO_NETMSG_THRESHOLD_TYPES
};

inline constexpr uint32_t uMIREO_NETMSG_BITS_PER_BYTE = 8;

// Its functions take the first byte of a whole record.
struct Mireo_NetMsgField
{
    // Reports whatever doesn't go together. False when the field can't be used at all.
    bool Validate() const;

    // If so, the current value becomes the last sent one.
    bool TestForChange( const uint8_t* pucCurrent, uint8_t* pucLastSent ) const;

    bool CanEncode( const uint8_t* pucRecord ) const; // reports a value that its bits can't hold
    void Encode( const uint8_t* pucRecord, Mireo_BitPacker& xPacker ) const;
    void Decode( Mireo_BitUnpacker& xUnpacker, uint8_t* pucRecord ) const;
    bool IsFinite( const uint8_t* pucRecord ) const; // an integer always is

    uint32_t GetEnd() const { return m_uOffset + m_uStorageBits / uMIREO_NETMSG_BITS_PER_BYTE; }

    Mireo_FieldType m_eType;
    uint32_t m_uOffset; // bytes
    uint32_t m_uStorageBits;
    uint32_t m_uSentBits; // the storage bits, but for bit fields and compressed floats
    Mireo_ThresholdType m_eThreshold;
    float m_fThreshold;       // squared for vectors and positions
    float m_fMinValue = 0.0f; // of a compressed float
    float m_fMaxValue = 0.0f;
};
