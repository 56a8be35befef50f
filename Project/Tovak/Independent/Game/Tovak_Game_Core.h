#pragma once

// Runs a game once its level is loaded: the local players, the frame and the pauses.

class Tovak_Game_Core
{
public:
    static bool IsMapScreenOpen();
    static void RequestResume();
    static bool IsStarted() { return s_bStarted; }

    static inline bool s_bStarted = false;   // a game runs, paused or not
    static inline bool s_bInputHeld = false; // the game's key queries answer nothing
};
