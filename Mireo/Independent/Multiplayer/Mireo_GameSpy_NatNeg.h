#pragma once

// Opens a way through the routers between a player and the server that he joins (Network/Mireo_NatMessage.h), for the game's
// socket. Both ends need the online service for it. It takes 5 seconds at most.

#include "Network/Mireo_NetAddress.h"

#include <span>

class Mireo_GameSpy_NatNeg
{
public:
    using Completion = void ( * )( bool bSuccess, Mireo_NetAddress xServer );

    static void Join( Mireo_NetAddress xServer, Completion pfnCompletion ); // named as the service lists it
    static void Answer( uint32_t uCookie );                                 // the server's part, when the service has called it
    static void Stop();                                                     // no completion follows

    static void Process( Mireo_NetAddress xFrom, std::span<const uint8_t> aucDatagram );
    static void Think();
};
