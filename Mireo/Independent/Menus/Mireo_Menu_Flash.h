#pragma once

// How a highlighted item goes back and forth between two colours: smoothly, or by blinking.

#include <cstdint>

class Mireo_Menu_Flash
{
public:
    static constexpr float SHORTEST_PERIOD = 0.15f; // seconds; a shorter one is raised to it

    void Set( bool bFlashing, bool bSmooth, float fPeriod );
    bool IsFlashing() const { return m_bFlashing; }
    bool IsSmooth() const { return m_bSmooth; }

    // The resting colour when it isn't flashing. The time is that of any clock, in seconds.
    uint32_t GetColour( uint32_t uRestingColour, uint32_t uFlashColour, float fTime ) const;

private:
    float m_fRate = 2.0f; // 1 / period
    bool m_bFlashing = false;
    bool m_bSmooth = false;
};

// The colours of an item that is drawn in one: all ARGB.
struct Mireo_Menu_Colours
{
    // A pulse goes by the real time, and so goes on over a paused game; blinking goes by the game time.
    uint32_t Get( bool bHighlighted, const Mireo_Menu_Flash& xFlash ) const;

    uint32_t m_uNormal = 0xFFFFFFFF;
    uint32_t m_uHighlighted = 0xFFFFFFFF;
    uint32_t m_uFlash = 0xFFFFFFFF;
};
