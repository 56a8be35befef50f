#pragma once

// A message between machines: these bits, zeros up to the next byte, then the data. What has its default is left out.
//
//     id:8   1 [sub id:7]   1 [To:guid]   1 [From:guid]   1 time:32   1 [data size:11]
//     guid = range:2, then the value in 2, 12, 18 or 24 bits
//
// Ids and sub ids travel with the gap between the engine's and the game's closed.

#include "Core/Mireo_Types.h"

#include <span>

class Mireo_BitPacker;
class Mireo_BitUnpacker;
class Mireo_Message;

class Mireo_MessageHeader
{
public:
    static constexpr uint32_t MSG_ID_BITS = 8;
    static constexpr uint32_t SUB_ID_BITS = 7;
    static constexpr uint32_t DATA_SIZE_BITS = 11;
    static constexpr uint32_t MAX_DATA_SIZE = ( 1u << DATA_SIZE_BITS ) - 1;
    static constexpr uint32_t MAX_HEADER_SIZE = 15; // bytes

    Mireo_MessageHeader() = default;
    explicit Mireo_MessageHeader( const Mireo_Message& xMessage );

    bool CanTravel() const;         // every field fits its bits
    uint32_t GetPackedSize() const; // bytes, with the data

    // The bytes written. 0, and nothing written, when they don't fit or the message can't travel; only the latter is reported.
    static uint32_t Pack( std::span<uint8_t> aucDestination, const Mireo_Message& xMessage );

    // The first byte of the data, all of which is there; null when the bytes end too early.
    static const uint8_t* Unpack( std::span<const uint8_t> aucSource, Mireo_MessageHeader& xHeader );

    // The message of this header, which borrows its data.
    Mireo_Message ToMessage( const uint8_t* pucData, bool bReliable ) const;

    static void WriteGuid( uint32_t uGuid, Mireo_BitPacker& xPacker );
    static void WriteMsgID( uint16_t usMsgID, Mireo_BitPacker& xPacker );
    static void WriteSubID( uint16_t usSubID, Mireo_BitPacker& xPacker );
    static uint32_t ReadGuid( Mireo_BitUnpacker& xUnpacker );
    static uint16_t ReadMsgID( Mireo_BitUnpacker& xUnpacker );
    static uint16_t ReadSubID( Mireo_BitUnpacker& xUnpacker );

    bool operator==( const Mireo_MessageHeader& ) const = default;

    uint16_t m_usMsgID = 0;
    uint16_t m_usSubID = 0;
    uint32_t m_uTo = MIREO_GUID_UNREGISTERED;
    uint32_t m_uFrom = MIREO_GUID_UNREGISTERED;
    float m_fSentTime = 0.0f;
    uint32_t m_uDataSize = 0;

private:
    void Write( Mireo_BitPacker& xPacker ) const;
};
