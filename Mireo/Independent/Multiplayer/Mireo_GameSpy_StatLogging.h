#pragma once

// Reports a game's figures (Mireo_Network_StatLogging) to the online service, under the account that is logged in.
class Mireo_GameSpy_StatLogging
{
public:
    static void Connect();
    static bool NewGame();

    // Waits for the service, two seconds at most. False when it didn't take the report; the reason is logged.
    static bool SendSnapshot( bool bFinal );

    static void EndGame();
    static void Shutdown();

    static std::string BuildSnapshot(); // "\key\value\key\value..."
};
