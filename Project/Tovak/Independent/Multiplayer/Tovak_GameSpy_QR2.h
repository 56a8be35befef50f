#pragma once

// What a hosted game tells the matchmaking service about itself.
class Tovak_GameSpy_QR2
{
public:
    static int GetGameVersionNumber() { return 3; } // only machines of one version play together
    static void SetDistribution( const char* szDistribution );
    static const char* GetGameName();
};
