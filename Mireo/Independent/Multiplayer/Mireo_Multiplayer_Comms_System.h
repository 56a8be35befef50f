#pragma once

// The chat line of a network game.

class Mireo_Multiplayer_Comms_System
{
public:
    static void ResetNameTree();
    static bool IsTyping() { return s_bTyping; }

    static inline bool s_bTyping = false; // the line is open, and the keys are its own
};
