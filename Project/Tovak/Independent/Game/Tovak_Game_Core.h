#pragma once

// Runs a game once its level is loaded: the local players, the frame and the pauses.

class Tovak_Game_Core
{
public:
    static inline bool s_bInputHeld = false; // the game's key queries answer nothing
};
