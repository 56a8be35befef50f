#pragma once

#include <cstdint>

// Connections between machines over reliable datagrams, and the handshake that admits them.
class Mireo_GameSpy_GT2
{
public:
    static void SetPort( uint16_t usPort );
    static void SetPassword( const char* szPassword );
};
