#pragma once

// The chat line of a network game.

#include "Core/Mireo_Types.h"

enum Mireo_ChatMode : int
{
    MIREO_CHAT_EVERYBODY,
    MIREO_CHAT_TEAM,
    MIREO_CHAT_ONE_PLAYER
};

class Mireo_Multiplayer_Comms_System
{
public:
    // The words that the chat hides, by their hash ids.
    static void ResetNameTree();
    static void AddFilteredWord( uint32_t uHashID );
    static bool IsFilteredWord( uint32_t uHashID );

    static void StartTyping( uint32_t uPlayer, Mireo_ChatMode eMode );
    static float GetSendDelay();                           // seconds until the next line may be sent
    static bool FilterWords( Mireo_UnicodeChar* wszText ); // masks them in place

    // The game core calls these: when its players are made, and in every frame.
    static void Initialise();
    static void Update();
    static void Draw();

    static bool IsTyping() { return s_bTyping; }

    static inline bool s_bTyping = false; // the line is open, and the keys are its own
};
