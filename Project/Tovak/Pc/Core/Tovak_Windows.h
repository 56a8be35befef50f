#pragma once

// The spine of the process: the command line, start-up, the main loop and shutdown, each once and in this order.

#include <cstddef>
#include <span>
#include <string>

inline constexpr size_t uTOVAK_WINDOWS_MAX_IP_LEN = 32; // with the terminator

class Tovak_Windows
{
public:
    static void SetStartupData( std::span<const char* const> aszArguments ); // those after the program's name
    static void ParseCommandLine();
    static void Initialise();
    static void MainLoop();
    static void Shutdown();

    // One pass of the main loop; false once the game has quit. The driver runs it at its own pace.
    static bool RunFrame();

    // What the command line asks for. The front end takes up a request and clears it.
    static inline bool s_bWindowed = false;
    static inline bool s_bRequestHost = false;
    static inline bool s_bRequestJoin = false;
    static inline char s_szJoinIP[uTOVAK_WINDOWS_MAX_IP_LEN] = {};
    static inline char s_szCommandLineName[32] = {};
    static inline int s_iMapID = -1;
    static inline int s_iGameTypeID = -1;

private:
    static void InitialiseSystems();
    static void ReadRegistry();
    static void LoadLanguageText();

    static inline std::string s_xCommandLine;
    static inline unsigned int s_uLanguage = 0;
};
