#pragma once

// How two machines behind routers find a way to each other: both ask the online service, which has heard both, and then send to
// each other until they are heard. All of it goes through the game's sockets, for which the routers open the way.
//
//     ASK     to the service: u32 token, and from the player who joins the server's address
//     TOKEN   from the service: the token to ask with, which only this address can know
//     MEET    from the service: the other's address
//     HELLO   to the other, until he says HEARD

#include "Network/Mireo_NetAddress.h"

#include <optional>
#include <span>
#include <vector>

struct Mireo_NatMessage
{
    enum Step : uint8_t
    {
        ASK,
        TOKEN,
        MEET,
        HELLO,
        HEARD
    };

    static constexpr char FIRST_BYTES[] = "\xFD\xFC\x1E\x66\x6A\xB2";

    std::vector<uint8_t> Write() const;
    static std::optional<Mireo_NatMessage> Read( std::span<const uint8_t> aucDatagram );

    Step m_eStep;
    uint32_t m_uCookie = 0; // of this negotiation, from the player who joins
    uint32_t m_uToken = 0;
    Mireo_NetAddress m_xAddress;
};
