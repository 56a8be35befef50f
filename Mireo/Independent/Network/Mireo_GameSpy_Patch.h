#pragma once

// Asks the online service whether there is a newer version of the game. One question at a time: Start, then Poll every frame
// until there is an answer.

#include <optional>
#include <string>

class Mireo_GameSpy_Patch
{
public:
    struct Answer
    {
        bool m_bAvailable = false;
        std::string m_xVersion;
        std::string m_xAddress; // where the updater gets it
    };

    static bool Start( const char* szGameName, int iVersion ); // false when the question can't be sent
    static std::optional<Answer> Poll();
};
