#pragma once

// What the writer and the reader of update packages share. A package is a byte that counts its entries, then these as one row of
// bits, then zeros up to the next byte. What has its default is left out.
//
//     entry       = 1 [id:8]   1 [sub id:7]   1 (guid | player:5)   fields   was idle:1
//     time offset = 1  0:8     milliseconds:10                      for the entries that follow
//     fields      = 31:5, then all values   |   for each that is sent index:5 value, then 30:5
//
// The default id is MIREO_MSG_CLIENTUPDATE, the default sub id the players' classification. "Was idle" says that the entity's
// previous update had nothing to tell.

#include <cstdint>

class Mireo_NetMsg;

class Mireo_NetMsg_Package
{
public:
    static constexpr uint32_t COUNT_BITS = 8;
    static constexpr uint32_t PLAYER_BITS = 5; // from MIREO_GUID_PLAYER_START on
    static constexpr uint16_t TIME_OFFSET_ID = 0;
    static constexpr uint32_t TIME_OFFSET_BITS = 10;
    static constexpr float MSECS_PER_SECOND = 1000.0f;

    static constexpr uint32_t FIELD_INDEX_BITS = 5;
    static constexpr uint32_t END_OF_FIELDS = 30;
    static constexpr uint32_t FULL_UPDATE = 31;

    // Has the entity system register it at its first use. Null for a message that is not replicated.
    static Mireo_NetMsg* FindOrRegisterType( uint16_t usMsgID, uint16_t usSubID );
};
