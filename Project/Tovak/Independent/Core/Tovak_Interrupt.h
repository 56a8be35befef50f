#pragma once

// Conditions that stop the player with a message. One is current at a time, and the menu system shows it.

class Tovak_Interrupt
{
public:
    static void Update();
    static bool CanClearCurrent();
    static void ClearCurrent();
    static int DismissCurrent(); // gives its kind
};
