#pragma once

// The game's side of the chat: draws the line that is being typed, and asks the player's profile whether words are masked.

class Tovak_Multiplayer_Comms_System
{
public:
    static void Install(); // once, at start-up

private:
    static void UpdateDisplay();
    static void DrawDisplay();
    static bool IsProfanityFilterOn(); // also when nobody's profile can be asked
};
