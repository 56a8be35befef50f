#pragma once

// Opens a way through the routers between a client and a server who were given the same cookie.

#include "Network/Mireo_NetAddress.h"

#include <span>

class Mireo_NetSocket;

class Mireo_GameSpy_NatNeg
{
public:
    enum Side : uint8_t // sent to the service
    {
        CLIENT,
        SERVER
    };
    using Completion = void ( * )( bool bSuccess, Mireo_NetAddress xOther );

    static bool Begin( Mireo_NetSocket& xSocket, uint32_t uCookie, Side eSide, Completion pfnCompletion = nullptr );
    static void Process( Mireo_NetAddress xFrom, std::span<const uint8_t> aucDatagram );
    static void Think();
};
