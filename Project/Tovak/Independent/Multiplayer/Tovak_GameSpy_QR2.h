#pragma once

// What a hosted game tells the matchmaking service about itself.
class Tovak_GameSpy_QR2
{
public:
    static void SetDistribution( const char* szDistribution );
};
