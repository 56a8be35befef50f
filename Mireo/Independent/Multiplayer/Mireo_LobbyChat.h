#pragma once

// What the lobby's pages show of the room that the player is in: who is there, and the last lines of chat. The lobby fills it,
// and empties it when he goes to another room. Main thread only.

#include "Core/Mireo_Types.h"

#include <string>

inline constexpr int uMIREO_CHAT_HISTORY_MAX_MESSAGES = 16;

class Mireo_LobbyChat
{
public:
    static constexpr int MAX_USERS = 64;
    static constexpr size_t MAX_NAME_LENGTH = 31;
    static constexpr size_t MAX_LINE_LENGTH = 255; // with the name before it

    static void Initialise();
    static void Shutdown(); // harmless when it isn't there
    static void Clear();

    static void AddMessage( const std::u16string& xNickname, const std::u16string& xText, bool bPrivate = false );
    static int GetNumMessages();
    static const Mireo_UnicodeChar* GetMessage( int iMessage ); // 0 is the newest

    // False when he is there already, or nobody more has room. Who was there first doesn't come.
    static bool AddUser( const std::u16string& xName, bool bComes = true );
    static bool RemoveUser( const std::u16string& xName );
    static int GetNumUsers();
    static const Mireo_UnicodeChar* GetUser( int iUser );

    // What is said in the chat for whoever comes and goes; nothing while empty.
    static inline std::u16string s_xJoinedText, s_xLeftText;
};
