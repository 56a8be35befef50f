// The fields of update records: registration, change tests and encodings.

#include "Core/Mireo_BitPacker.h"
#include "Network/Mireo_NetMsg.h"
#include "Support/Test_Support.h"
#include "Support/Test_Vectors.h"

using testing::ElementsAre;

namespace
{
using Bytes = std::vector<uint8_t>;

template <class T> uint8_t* AsRecord( T& xValue )
{
    return reinterpret_cast<uint8_t*>( &xValue );
}

class UpdateFields : public testing::Test
{
protected:
    // The only field of a new type.
    template <class T> Mireo_NetMsgField Make( const std::function<void( Mireo_NetMsg& )>& fnRegister )
    {
        // Message ID, class, number of fields and size of the record. The field is returned as a
        // copy and so outlives this local type.
        Mireo_NetMsg xType( 20, 7, 1, sizeof( T ) );
        fnRegister( xType );
        xType.EndRegistration();
        return *xType.GetField( 0 );
    }

    template <class T>
    Mireo_NetMsgField Make( Mireo_FieldType eType, Mireo_ThresholdType eThreshold = Mireo_Threshold_AnyChange,
                            float fValue = 0.5f )
    {
        return Make<T>( [&]( Mireo_NetMsg& xType ) { xType.RegisterField( eType, 0, sizeof( T ) * 8, 1, eThreshold, fValue ); } );
    }

    // 'x' for each value after the first that counts as a change, '.' for the others.
    template <class T> std::string Changes( Mireo_ThresholdType eThreshold, float fValue, std::vector<T> axValues )
    {
        const Mireo_NetMsgField xField = Make<T>( Mireo_FieldTypeOf<T>, eThreshold, fValue );
        std::string xChanges;
        // TestForChange stores a value that counts as changed in the record it compares with, so
        // axValues[0] moves along. From 5 with a threshold of 1: 5.9 is near enough, 6.1 is not
        // and becomes the new mark, 5.2 is only 0.9 from it, 5 is 1.1 away.
        for ( T& xValue : std::span( axValues ).subspan( 1 ) )
            xChanges += xField.TestForChange( AsRecord( xValue ), AsRecord( axValues[0] ) ) ? 'x' : '.';
        return xChanges;
    }

    // Encodes, counts the bits, then decodes into xArrived. What the caller puts there beforehand
    // shows which bytes decoding leaves alone. m_aucWire keeps the bytes of the last call, filled
    // up to a whole byte, for a look at the layout.
    template <class T> T Transmit( const Mireo_NetMsgField& xField, T xValue, uint32_t uExpectedBits, T xArrived = {} )
    {
        EXPECT_TRUE( xField.CanEncode( AsRecord( xValue ) ) );
        Mireo_BitPacker xPacker( 32 );
        xField.Encode( AsRecord( xValue ), xPacker );
        EXPECT_EQ( xPacker.GetNumBitsWritten(), uExpectedBits );
        m_aucWire.assign( xPacker.GetData().begin(), xPacker.GetData().end() );

        Mireo_BitUnpacker xUnpacker( m_aucWire );
        xField.Decode( xUnpacker, AsRecord( xArrived ) );
        EXPECT_EQ( xUnpacker.GetNumBitsRead(), uExpectedBits );
        return xArrived;
    }

    template <class T> static void ExpectOutOfRange( const Mireo_NetMsgField& xField, T xValue, const char* szReport )
    {
        EXPECT_FALSE( xField.CanEncode( AsRecord( xValue ) ) );
        EXPECT_REPORT( szReport );
    }

    Bytes m_aucWire;
};
}

TEST_F( UpdateFields, ChangesAreMeasuredFromWhatWasLastSent )
{
    using Vector = Mireo_Vector_3;
    const Mireo_Quat xTurned = Mireo_Quat::FromAxisAngle( 0.3f, { 0, 1, 0 } );

    EXPECT_EQ( Changes<float>( Mireo_Threshold_Magnitude, 1, { 5, 5.9f, 6.1f, 5.2f, 5 } ), ".x.x" );
    EXPECT_EQ( Changes<float>( Mireo_Threshold_AnyChange, 1, { 5, 5, 5.1f, NAN, NAN } ), ".xxx" );
    // Here the value is a constant to compare with, not a distance: 5 and 0 differ from 1 and
    // count, while 1 does not, whatever was sent last.
    EXPECT_EQ( Changes<float>( Mireo_Threshold_NotEqual, 1, { 5, 5, 1, 1, 0 } ), "x..x" );
    EXPECT_EQ( Changes<uint32_t>( Mireo_Threshold_AnyChange, 0, { 0, 0, 1u << 31, 1u << 31 } ), ".x." );
    EXPECT_EQ( Changes<uint8_t>( Mireo_Threshold_ConstantValue, 0, { 0, 1 } ), "." );
    EXPECT_EQ( Changes<Vector>( Mireo_Threshold_ConstantValue, 0, { {}, { 9, 9, 9 } } ), "." );
    EXPECT_EQ(
        Changes<Vector>( Mireo_Threshold_Magnitude, 0.01f, { {}, { 0.006f, 0, 0 }, { 0.012f, 0, 0 }, { 0.012f, 0, 0.02f } } ),
        ".xx" );
    // Each angle is held against the threshold by itself: three of 0.09 together would be longer
    // than 0.1.
    EXPECT_EQ( Changes<Mireo_Euler_3>( Mireo_Threshold_Magnitude, 0.1f, { {}, { 0.09f, 0.09f, 0.09f }, { 0, 0, -0.11f } } ),
               ".x" );
    // A quat and its negative are the same rotation, so the magnitude test sees no change. The
    // next line compares the numbers and does.
    EXPECT_EQ( Changes<Mireo_Quat>( Mireo_Threshold_Magnitude, 0.01f, { MIREO_IDENTITY_QUAT, { 0, 0, 0, -1 }, xTurned } ), ".x" );
    EXPECT_EQ( Changes<Mireo_Quat>( Mireo_Threshold_AnyChange, 0.01f, { MIREO_IDENTITY_QUAT, { 0, 0, 0, -1 } } ), "x" );

    const Mireo_NetMsgField xShort = { Mireo_FieldType_short, 2, 16, 16, Mireo_Threshold_NotEqual, 0.0f };
    // The field sits at byte offset 2, so only the second element is looked at. The 3 counts
    // although it was sent last time as well, since it is compared with 0.
    int16_t asCurrent[] = { 1, 3 }, asLastSent[] = { 0, 3 };
    EXPECT_TRUE( xShort.TestForChange( AsRecord( asCurrent ), AsRecord( asLastSent ) ) );
    asCurrent[1] = 0;
    EXPECT_FALSE( xShort.TestForChange( AsRecord( asCurrent ), AsRecord( asLastSent ) ) );
}

TEST_F( UpdateFields, IntegersTravelLowByteFirst )
{
    EXPECT_EQ( Transmit( Make<uint32_t>( Mireo_FieldType_uint ), 0x11223344u, 32 ), 0x11223344u );
    EXPECT_THAT( m_aucWire, ElementsAre( 0x44, 0x33, 0x22, 0x11 ) );

    const Mireo_NetMsgField xBits = Make<uint32_t>( []( Mireo_NetMsg& xType ) {
        xType.RegisterBitField( Mireo_FieldType_uint_bits, 0, 32, 12, 1, Mireo_Threshold_AnyChange );
    } );
    // Twelve bits take two bytes in the record, so decoding clears the four spare bits and leaves
    // the upper half as it was. On the wire the low byte goes first and the last four bits, 0xA,
    // fill the top of the second.
    EXPECT_EQ( Transmit( xBits, 0xABCu, 12, 0xFFFFFFFFu ), 0xFFFF0ABCu );
    EXPECT_THAT( m_aucWire, ElementsAre( 0xBC, 0xA0 ) );
    ExpectOutOfRange( xBits, 0x1000u, "value out of range" );
    // This bit lies above the two bytes that are carried, so the range check has to look at the
    // whole 32-bit field.
    ExpectOutOfRange( xBits, 0x1000000u, "value out of range" );
}

TEST_F( UpdateFields, HeadingsTravelInSixteenBits )
{
    const Mireo_NetMsgField xField = Make<Mireo_Quat>( Mireo_FieldType_UprightQuat );
    EXPECT_EQ( Transmit( xField, MIREO_IDENTITY_QUAT, 16 ), MIREO_IDENTITY_QUAT );
    EXPECT_THAT( m_aucWire, ElementsAre( 0, 0 ) );
    // The same turn as with both signs reversed, a little more than a quarter. The angle 2 *
    // atan2( 0.7072, 0.7070 ) is about 0.00028 radians over it, or three steps of 1/65536 turn,
    // which gives 0x4003.
    Transmit( xField, Mireo_Quat{ 0, -0.7072f, 0, -0.7070f }, 16 );
    EXPECT_THAT( m_aucWire, ElementsAre( 0x03, 0x40 ) );

    for ( float fAngle = -12.0f; fAngle < 12.0f; fAngle += 0.37f )
    {
        const Mireo_Quat xQuat = Mireo_Quat::FromAxisAngle( fAngle, { 0, 1, 0 } );
        const Mireo_Quat xArrived = Transmit( xField, xQuat, 16 );
        EXPECT_NEAR( xArrived.y, xQuat.y, 1e-4f );
        EXPECT_NEAR( xArrived.w, xQuat.w, 1e-4f );
    }

    // Just short of a full turn.
    EXPECT_EQ( Transmit( xField, Mireo_Quat{ 0, 1e-9f, 0, -1 }, 16 ), MIREO_IDENTITY_QUAT );
    ExpectOutOfRange( xField, Mireo_Quat::FromAxisAngle( 0.1f, { 1, 0, 0 } ), "not an upright quat" );
    ExpectOutOfRange( xField, Mireo_Quat{ 0, NAN, 0, 1 }, "not an upright quat" );
}

TEST_F( UpdateFields, PositionsTravelInSixteenths )
{
    using Vector = Mireo_Vector_3;
    const Mireo_NetMsgField xField = Make<Vector>( Mireo_FieldType_CompressedPosition );
    // The fraction is cut toward zero: 3.3 is 52.8 sixteenths, of which 52 are kept, so 3.25
    // arrives. Each axis is sent as four bits of sixteenths, the whole part and a sign. With nine
    // bits for the whole part of X and Z and five for Y this makes 14 + 10 + 14 = 38.
    EXPECT_EQ( Transmit( xField, Vector{ -3.3f, 31.99f, 511.97f }, 38 ), ( Vector{ -3.25f, 31.9375f, 511.9375f } ) );
    EXPECT_THAT( m_aucWire, ElementsAre( 0b0100'0000, 0b00011'1'11, 0b11'11111'0, 0b1111'1111, 0b11111'0'00 ) );

    // The limits themselves are refused: 512 would need a tenth bit, 32 a sixth.
    ExpectOutOfRange( xField, Vector{ -512, 0, 0 }, "position X out of range" );
    ExpectOutOfRange( xField, Vector{ 0, 32, 0 }, "position Y out of range" );
    ExpectOutOfRange( xField, Vector{ 0, 0, NAN }, "position Z out of range" );
}

TEST_F( UpdateFields, OnlyTheMinimumOfACompressedFloatArrivesAsTheMinimum )
{
    const auto fnMake = [&]( uint32_t uBits ) {
        return Make<float>( [=]( Mireo_NetMsg& xType ) {
            xType.RegisterCompressedFloatField( Mireo_FieldType_CompressedFloat, 0, 32, uBits, 0, 100, 1,
                                                Mireo_Threshold_AnyChange );
        } );
    };
    // Seven bits give 127 steps of about 0.787. 50 falls at 63.5 and is cut to 63. 0.1 would be
    // cut to 0, but it is raised to 1, since 0 is kept for the exact minimum.
    for ( const auto& [fValue, iStep] : { std::pair{ 0.0f, 0 }, { 0.1f, 1 }, { 50.0f, 63 }, { 100.0f, 127 } } )
    {
        EXPECT_FLOAT_EQ( Transmit( fnMake( 7 ), fValue, 7 ), iStep * 100.0f / 127 );
        EXPECT_THAT( m_aucWire, ElementsAre( iStep << 1 ) );
    }
    EXPECT_EQ( Transmit( fnMake( 31 ), 100.0f, 31 ), 100.0f );
    ExpectOutOfRange( fnMake( 7 ), 100.5f, "out of range" );
}

TEST_F( UpdateFields, TypesAreFoundByTheirClassOrStandForAll )
{
    struct Record
    {
        float m_fSpeed;
        uint16_t m_ausSeats[3];
    };
    Mireo_NetMsg xGeneral( 20, 0, 4, sizeof( Record ) );
    xGeneral.Register( &Record::m_fSpeed, Mireo_Threshold_Magnitude, 1.0f );
    xGeneral.Register( &Record::m_ausSeats, Mireo_Threshold_NotEqual );
    // One float and three shorts make four fields and 10 bytes, which alignment rounds up to 12.
    // The last short begins at 4 + 2 * 2 = 8.
    EXPECT_EQ( xGeneral.EndRegistration(), 12u );
    EXPECT_EQ( xGeneral.GetField( 3 )->m_uOffset, 8u );

    Mireo_NetMsg xOneByte( 20, 8, 1, 1 );
    xOneByte.RegisterBitField( Mireo_FieldType_uint_bits, 0, 8, 1, 1, Mireo_Threshold_AnyChange );
    EXPECT_EQ( xOneByte.EndRegistration(), 4u );

    // Class 0 serves a class without a type of its own, so 7 finds the general type and 8 its own.
    // Another message ID finds neither.
    EXPECT_EQ( Mireo_NetMsg::FindNetMsgObject( 20, 7 ), &xGeneral );
    EXPECT_EQ( Mireo_NetMsg::FindNetMsgObject( 20, 8 ), &xOneByte );
    EXPECT_EQ( Mireo_NetMsg::FindNetMsgObject( 38, 8 ), nullptr );
}

TEST_F( UpdateFields, MistakesOfARegistrationAreReportedAndNoFieldLeavesItsRecord )
{
    // Each row is made to draw one report. In the fourth, two fields are announced and one is
    // registered; in the sixth, 32 bits from byte 2 end at byte 6 of a record of 4.
    const struct
    {
        uint32_t m_uFields, m_uDataSize;
        Mireo_FieldType m_eType;
        uint32_t m_uOffset, m_uBits, m_uCount;
        Mireo_ThresholdType m_eThreshold;
        const char* m_szReport;
    } axCases[] = {
        { 1, 255, Mireo_FieldType_uchar, 254, 8, 1, Mireo_Threshold_AnyChange, "too big to be registered" },
        { 30, 32, Mireo_FieldType_uchar, 0, 8, 30, Mireo_Threshold_AnyChange, "too many fields" },
        { 1, 8, Mireo_FieldType_int, 0, 32, 2, Mireo_Threshold_AnyChange, "too many fields registered" },
        { 2, 4, Mireo_FieldType_int, 0, 32, 1, Mireo_Threshold_AnyChange, "didn't register all fields" },
        { 1, 8, Mireo_FieldType_int, 0, 32, 1, Mireo_Threshold_AnyChange, "data offsets and struct size do not match" },
        { 1, 4, Mireo_FieldType_int, 2, 32, 1, Mireo_Threshold_AnyChange, "outside the data" },
        { 1, 4, Mireo_FieldType_int, 0, 32, 0, Mireo_Threshold_AnyChange, "invalid array size" },
        { 1, 4, Mireo_FieldType_Quat, 0, 32, 1, Mireo_Threshold_AnyChange, "invalid size for field type" },
        { 1, 16, Mireo_FieldType_Quat, 0, 128, 1, Mireo_Threshold_AnyChange, "invalid threshold for quat" },
        { 1, 4, Mireo_FieldType_int, 0, 32, 1, Mireo_Threshold_NotEqual, "not supported" },
        { 1, 4, Mireo_FieldType_int, 0, 32, 1, NUM_MIREO_NETMSG_THRESHOLD_TYPES, "invalid threshold type" },
        { 1, 4, Mireo_FieldType_int_bits, 0, 32, 1, Mireo_Threshold_AnyChange, "invalid case" },
        { 1, 4, NUM_MIREO_NETMSG_FIELD_TYPES, 0, 32, 1, Mireo_Threshold_AnyChange, "invalid field type" },
    };
    for ( const auto& xCase : axCases )
    {
        Mireo_NetMsg xType( 20, 7, xCase.m_uFields, xCase.m_uDataSize );
        xType.RegisterField( xCase.m_eType, xCase.m_uOffset, xCase.m_uBits, xCase.m_uCount, xCase.m_eThreshold );
        // Called even after a refused field, since a missing one shows only at the end. Whatever
        // was left registered must still lie inside the record, as encoding goes by these offsets.
        xType.EndRegistration();
        EXPECT_REPORT( xCase.m_szReport );
        for ( const Mireo_NetMsgField& xField : xType.GetFields() )
            EXPECT_LE( xField.GetEnd(), xType.GetDataSize() );
    }
}
