#pragma once

#include <optional>
#include <string>

// Reports a game's figures (Mireo_Network_StatLogging) to the online service, under the account that is logged in.
class Mireo_GameSpy_StatLogging
{
public:
    static void Connect();
    static bool NewGame();

    static void SendSnapshot( bool bFinal );
    static std::optional<bool> TakeAnswer(); // to be asked every frame; once: whether it took the report. If not, see the log.

    static void EndGame();
    static void Shutdown(); // gives a report that is on its way two seconds more

    static std::string BuildSnapshot(); // "\key\value\key\value..."
};
