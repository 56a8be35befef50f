#pragma once

// The chat of a network game: the line that a player types, and the filter that masks listed words in what others read. The game
// draws the line, and shows what arrives. Main thread only.

#include "Core/Mireo_Types.h"

#include <array>

enum Mireo_ChatMode : int
{
    MIREO_CHAT_EVERYBODY,
    MIREO_CHAT_TEAM,
    MIREO_CHAT_ONE_PLAYER // whose name stands at the line's beginning
};

// What the game adds. Any may be null.
struct Mireo_ChatHooks
{
    void ( *m_pfnUpdateDisplay )() = nullptr; // once a frame, open or not
    void ( *m_pfnDrawDisplay )() = nullptr;
    bool ( *m_pfnIsFilterOn )() = nullptr;
};

class Mireo_Multiplayer_Comms_System
{
public:
    static constexpr int MAX_LINE_SIZE = 256; // characters, with the terminator

    static void LoadWordList(); // once, at start-up
    static void Shutdown();
    static void Initialise(); // with the players of a game

    static void Update();
    static void Draw();

    // Nothing while a line is open; a new one begins empty.
    static void StartTyping( uint32_t uPlayer, Mireo_ChatMode eMode );
    static float GetSendDelay(); // seconds until the next line may be sent

    // Only a line to one player needs a recipient. False when it can't be sent.
    static bool SendText( uint32_t uSender, Mireo_ChatMode eMode, const Mireo_UnicodeChar* wszText,
                          uint32_t uRecipient = MIREO_GUID_UNREGISTERED );

    // The keys are the line's own while it is open, and until the key that closed it is up: Escape must not open a menu as well.
    static bool IsTyping() { return s_bTyping; }
    static bool IsLineOpen();

    // For the display. The cursor is an index into the text.
    static Mireo_ChatMode GetMode();
    static const Mireo_UnicodeChar* GetText();
    static int GetCursor();
    static bool IsCursorShown();

    // Masks the listed words in place; says whether the last word was one.
    static bool FilterWords( Mireo_UnicodeChar* wszText );
    static void AddFilteredWord( uint32_t uHashID );
    static bool IsFilteredWord( uint32_t uHashID );

    static inline Mireo_ChatHooks s_xHooks;
    static inline bool s_bTyping = false;

private:
    static bool OnKey( int iKey );
    static void Close();
    static bool SendTypedLine();
};
