#pragma once

// The core's states of a network game, and the figures that are drawn over one.

class Tovak_Core_Network
{
public:
    // From the first player's profile.
    static inline bool s_bShowLatency = false;
    static inline bool s_bShowBandwidth = false;
};
