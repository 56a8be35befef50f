#pragma once

// Reports a game's statistics to the matchmaking service.
class Mireo_GameSpy_StatLogging
{
public:
    static void Connect();
    static bool NewGame();
    static bool SendSnapshot( bool bFinal );
    static void EndGame();
    static void Shutdown();
};
