#pragma once

// What the game draws besides its menus and HUD: the network's figures over a game, and the icons that stand in texts.

class Tovak_Core_Network
{
public:
    static void InstallTextIcons(); // before the font system starts
    static void RenderNetworkStats();

    static inline bool s_bShowFrameRate = false;

    // From the first player's profile.
    static inline bool s_bShowLatency = false;
    static inline bool s_bShowBandwidth = false;
};
