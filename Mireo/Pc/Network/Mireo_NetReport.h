#pragma once

// The datagrams between a game server and the online service. They go through the game's own socket, so that the service learns
// how the server is reached, and keeps the way through its router open.
//
//     report     FE FD 'H'   u32 token, u32 second token, own address, key 0 value 0 ...   every 20 s, and when a key changes
//     receipt    FE FD 'T'   u32 token, u32 the report's digest, the server's address as the service sees it
//     test       FE FD 'D'   u32 token, u32 second token   from another port: whoever repeats it takes datagrams of strangers
//     call       FE FD 'N'   u32 token, u32 cookie         a player wants to join, and the way there must be negotiated
//
// A server is listed once its report has the token of the last receipt, which only its own address can know. One without keys
// says goodbye.

#include "Network/Mireo_NetAddress.h"
#include "Network/Mireo_NetQuery.h"

struct Mireo_NetReport
{
    enum Kind : uint8_t
    {
        REPORT = 'H',
        RECEIPT = 'T',
        TEST = 'D',
        CALL = 'N'
    };

    static constexpr char FIRST_BYTES[] = "\xFE\xFDH"; // of a report

    std::vector<uint8_t> Write() const; // keys that don't fit are left out, the last first
    static std::optional<Mireo_NetReport> Read( Mireo_NetQuery::Bytes aucDatagram );
    static uint32_t GetDigest( Mireo_NetQuery::Bytes aucReport ); // of the whole datagram

    Kind m_eKind = REPORT;
    uint32_t m_uToken = 0;
    uint32_t m_uNumber = 0; // the second token, the digest, or the cookie
    Mireo_NetAddress m_xAddress;
    Mireo_NetQuery::Keys m_axKeys;
};
