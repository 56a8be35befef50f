#pragma once

// The figures of a game that are reported to the online service: of the game itself, of a team or of a player.
//
//     Start, NewGame, SetInt and its like, EndGame, TakeAnswer, Shutdown
//
// A name that is set again keeps its first value. Main thread only.

#include "Core/Mireo_Types.h"

#include <optional>
#include <string>
#include <variant>
#include <vector>

class Mireo_Network_StatLogging
{
public:
    static constexpr size_t MAX_KEY_LENGTH = 31;
    static constexpr size_t MAX_VARIABLES = 256;
    static constexpr int NO_TEAM = -1;

    struct Variable
    {
        std::string m_xKey; // with the prefix that tells its owner
        size_t m_uPrefixLength = 0;
        std::variant<int, const char*> m_xValue; // a text is read when the report is built
        uint32_t m_uPlayer = MIREO_GUID_UNREGISTERED;
        int m_iTeam = NO_TEAM;
        bool m_bTeamNumbered = false; // set by SetInt and SetString
    };

    static void Start();
    static void NewGame();

    // False for a name that has a value, and for one too many.
    static bool SetInt( const char* szName, int iValue, uint32_t uPlayer = MIREO_GUID_UNREGISTERED, int iTeam = NO_TEAM );
    static bool SetString( const char* szName, const char* szText, uint32_t uPlayer = MIREO_GUID_UNREGISTERED,
                           int iTeam = NO_TEAM );
    static bool SetPlayerInt( const char* szName, int iValue, uint32_t uPlayer );

    static void EndGame();                   // sends the report
    static std::optional<bool> TakeAnswer(); // to be asked every frame; once: whether the service has taken it
    static void Shutdown();

    static const std::vector<Variable>& GetVariables();
};
