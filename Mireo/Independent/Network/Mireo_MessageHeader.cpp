/*
 * Turns a message into a bit-packed header followed by its data, and back. Pack checks that the
 * fields can be represented, works out the size, lets Write fill a bit packer and then copies
 * header and data to the destination. Unpack reads the same fields in the same order and returns
 * where the data starts, from which ToMessage makes a message again. Write, Unpack and
 * GetPackedSize describe one layout, so a change to one of them must be made in all three.
 */
#include "Network/Mireo_MessageHeader.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_BitPacker.h"
#include "Network/Mireo_Message.h"

#include <bit>

namespace
{
constexpr uint32_t HEADER_TIME_BITS = 32;
// For the sub id, To, From, the sent time and the data size, in that order.
constexpr uint32_t HEADER_PRESENCE_BITS = 5;
constexpr uint32_t HEADER_GUID_RANGE_BITS = 2;

struct MessageHeader_GuidRange
{
    uint32_t m_uHighest;
    uint32_t m_uBits;
};

// The index of a range travels in front of the value. GetGuidRange takes the first range that
// holds a guid, so the highest values must rise: 3 goes in range 0 with 2 bits, 4 in range 1 with
// 12.
constexpr MessageHeader_GuidRange s_axGuidRanges[] = { { 3, 2 }, { 2047, 12 }, { 262143, 18 }, { 16777215, 24 } };
static_assert( std::size( s_axGuidRanges ) == 1u << HEADER_GUID_RANGE_BITS, "any range that is read exists" );
constexpr uint32_t HEADER_MAX_GUID = std::end( s_axGuidRanges )[-1].m_uHighest;

// On the wire the game's ids follow the engine's directly.
struct MessageHeader_IDSpace
{
    uint32_t m_uEngineCount;
    uint32_t m_uBits;

    uint32_t GetGap() const { return MIREO_MSG_PROJECT_START - m_uEngineCount; }
    uint32_t Encode( uint16_t usID ) const { return usID < MIREO_MSG_PROJECT_START ? usID : usID - GetGap(); }
    uint16_t Decode( uint32_t uCode ) const { return static_cast<uint16_t>( uCode < m_uEngineCount ? uCode : uCode + GetGap() ); }
    // An id in the gap encodes as itself but decodes to one beyond the gap, so the round trip
    // rejects it; the shift rejects a code too large for the bits.
    bool Holds( uint16_t usID ) const { return Encode( usID ) >> m_uBits == 0 && Decode( Encode( usID ) ) == usID; }
};

constexpr uint32_t HEADER_ENGINE_SUB_IDS = 35;
constexpr MessageHeader_IDSpace s_xMsgIDs = { MIREO_MSG_ENGINE_COUNT, Mireo_MessageHeader::MSG_ID_BITS };
// Codes 0 to 34 are the engine's sub ids; 35 stands for MIREO_MSG_PROJECT_START, and 7 bits leave
// the game 93 codes, 35 to 127.
constexpr MessageHeader_IDSpace s_xSubIDs = { HEADER_ENGINE_SUB_IDS, Mireo_MessageHeader::SUB_ID_BITS };

uint32_t GetGuidRange( uint32_t uGuid )
{
    uint32_t uRange = 0;
    // A guid above the last range still gets the last index, so CanTravel must have refused it
    // before it is written.
    while ( uRange + 1 < std::size( s_axGuidRanges ) && uGuid > s_axGuidRanges[uRange].m_uHighest )
        ++uRange;
    return uRange;
}

uint32_t GetAddressBits( uint32_t uGuid )
{
    return uGuid == MIREO_GUID_UNREGISTERED ? 0 : HEADER_GUID_RANGE_BITS + s_axGuidRanges[GetGuidRange( uGuid )].m_uBits;
}

bool WritePresence( bool bPresent, Mireo_BitPacker& xPacker )
{
    xPacker.Pack( bPresent, 1 );
    return bPresent;
}
}

Mireo_MessageHeader::Mireo_MessageHeader( const Mireo_Message& xMessage )
    : m_usMsgID( xMessage.GetMsgID() ), m_usSubID( xMessage.GetSubID() ), m_uTo( xMessage.m_uTo ), m_uFrom( xMessage.m_uFrom ),
      m_fSentTime( xMessage.m_fSentTime ), m_uDataSize( xMessage.GetDataSize() )
{
}

bool Mireo_MessageHeader::CanTravel() const
{
    return s_xMsgIDs.Holds( m_usMsgID ) && s_xSubIDs.Holds( m_usSubID ) && m_uTo <= HEADER_MAX_GUID &&
           m_uFrom <= HEADER_MAX_GUID && m_uDataSize <= MAX_DATA_SIZE;
}

uint32_t Mireo_MessageHeader::GetPackedSize() const
{
    // With a sub id, 10 bytes of data and both guids unregistered: 8 + 5 + 32 + 7 + 11 = 63 bits,
    // so 8 bytes of header and 18 in all. The most is 115 bits, which makes the 15 bytes of
    // MAX_HEADER_SIZE.
    const uint32_t uBits = MSG_ID_BITS + HEADER_PRESENCE_BITS + HEADER_TIME_BITS + ( m_usSubID != 0 ? SUB_ID_BITS : 0 ) +
                           GetAddressBits( m_uTo ) + GetAddressBits( m_uFrom ) + ( m_uDataSize != 0 ? DATA_SIZE_BITS : 0 );
    return ( uBits + 7 ) / 8 + m_uDataSize;
}

uint32_t Mireo_MessageHeader::Pack( std::span<uint8_t> aucDestination, const Mireo_Message& xMessage )
{
    const Mireo_MessageHeader xHeader( xMessage );
    if ( !MIREO_VERIFY( xHeader.CanTravel(), "message can't cross the network (ID: %d Sub ID: %d To: %u From: %u Size: %u)",
                        xHeader.m_usMsgID, xHeader.m_usSubID, xHeader.m_uTo, xHeader.m_uFrom, xHeader.m_uDataSize ) )
        return 0;

    const uint32_t uPackedSize = xHeader.GetPackedSize();
    if ( uPackedSize > aucDestination.size() )
        return 0;

    // One packer for each thread, so that packing needs no lock; it keeps the previous header
    // until Reset.
    static thread_local Mireo_BitPacker s_xPacker( MAX_HEADER_SIZE );
    s_xPacker.Reset();
    xHeader.Write( s_xPacker );
    const std::span<const uint8_t> aucHeader = s_xPacker.GetData();
    // Catches a Write that no longer matches GetPackedSize, by which Mireo_MessageBuffer decides
    // whether a message still fits.
    if ( !MIREO_VERIFY( aucHeader.size() + xHeader.m_uDataSize == uPackedSize, "bytes written doesn't match predicted value" ) )
        return 0;

    std::ranges::copy( xMessage.GetBytes(), std::ranges::copy( aucHeader, aucDestination.begin() ).out );
    return uPackedSize;
}

void Mireo_MessageHeader::Write( Mireo_BitPacker& xPacker ) const
{
    WriteMsgID( m_usMsgID, xPacker );
    if ( WritePresence( m_usSubID != 0, xPacker ) )
        WriteSubID( m_usSubID, xPacker );
    if ( WritePresence( m_uTo != MIREO_GUID_UNREGISTERED, xPacker ) )
        WriteGuid( m_uTo, xPacker );
    if ( WritePresence( m_uFrom != MIREO_GUID_UNREGISTERED, xPacker ) )
        WriteGuid( m_uFrom, xPacker );
    WritePresence( true, xPacker );
    xPacker.Pack( std::bit_cast<uint32_t>( m_fSentTime ), HEADER_TIME_BITS );
    if ( WritePresence( m_uDataSize != 0, xPacker ) )
        xPacker.Pack( m_uDataSize, DATA_SIZE_BITS );
}

// Fills xHeader even when it returns null, so the fields count only together with a data pointer.
const uint8_t* Mireo_MessageHeader::Unpack( std::span<const uint8_t> aucSource, Mireo_MessageHeader& xHeader )
{
    Mireo_BitUnpacker xUnpacker( aucSource );
    xHeader.m_usMsgID = ReadMsgID( xUnpacker );
    xHeader.m_usSubID = xUnpacker.Unpack( 1 ) ? ReadSubID( xUnpacker ) : 0;
    xHeader.m_uTo = xUnpacker.Unpack( 1 ) ? ReadGuid( xUnpacker ) : MIREO_GUID_UNREGISTERED;
    xHeader.m_uFrom = xUnpacker.Unpack( 1 ) ? ReadGuid( xUnpacker ) : MIREO_GUID_UNREGISTERED;
    const bool bHasSentTime = xUnpacker.Unpack( 1 );
    MIREO_ASSERT( bHasSentTime, "omitting sent time not supported yet" );
    xHeader.m_fSentTime = std::bit_cast<float>( xUnpacker.Unpack( HEADER_TIME_BITS ) );
    xHeader.m_uDataSize = xUnpacker.Unpack( 1 ) ? xUnpacker.Unpack( DATA_SIZE_BITS ) : 0;

    const uint32_t uHeaderSize = ( xUnpacker.GetNumBitsRead() + 7 ) / 8;
    // The failure is tested first, because the subtraction is unsigned and would wrap if the
    // header ran past the end of the source.
    if ( xUnpacker.HasFailed() || xHeader.m_uDataSize > aucSource.size() - uHeaderSize )
        return nullptr;
    return aucSource.data() + uHeaderSize;
}

Mireo_Message Mireo_MessageHeader::ToMessage( const uint8_t* pucData, bool bReliable ) const
{
    Mireo_Message xMessage( m_usMsgID, m_usSubID, { pucData, m_uDataSize } );
    xMessage.m_uTo = m_uTo;
    xMessage.m_uFrom = m_uFrom;
    xMessage.m_fSentTime = m_fSentTime;
    xMessage.m_bReliable = bReliable;
    return xMessage;
}

void Mireo_MessageHeader::WriteGuid( uint32_t uGuid, Mireo_BitPacker& xPacker )
{
    const uint32_t uRange = GetGuidRange( uGuid );
    xPacker.Pack( uRange, HEADER_GUID_RANGE_BITS );
    xPacker.Pack( uGuid, s_axGuidRanges[uRange].m_uBits );
}

void Mireo_MessageHeader::WriteMsgID( uint16_t usMsgID, Mireo_BitPacker& xPacker )
{
    xPacker.Pack( s_xMsgIDs.Encode( usMsgID ), MSG_ID_BITS );
}

void Mireo_MessageHeader::WriteSubID( uint16_t usSubID, Mireo_BitPacker& xPacker )
{
    xPacker.Pack( s_xSubIDs.Encode( usSubID ), SUB_ID_BITS );
}

uint32_t Mireo_MessageHeader::ReadGuid( Mireo_BitUnpacker& xUnpacker )
{
    const uint32_t uRange = xUnpacker.Unpack( HEADER_GUID_RANGE_BITS );
    return xUnpacker.Unpack( s_axGuidRanges[uRange].m_uBits );
}

uint16_t Mireo_MessageHeader::ReadMsgID( Mireo_BitUnpacker& xUnpacker )
{
    return s_xMsgIDs.Decode( xUnpacker.Unpack( MSG_ID_BITS ) );
}

uint16_t Mireo_MessageHeader::ReadSubID( Mireo_BitUnpacker& xUnpacker )
{
    return s_xSubIDs.Decode( xUnpacker.Unpack( SUB_ID_BITS ) );
}
