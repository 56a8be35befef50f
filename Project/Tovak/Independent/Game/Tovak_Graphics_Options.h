#pragma once

// The graphics settings of a profile.

#include <cstdint>

class Mireo_RecordCursor;

struct Tovak_Graphics_Options
{
    static constexpr int NUMBER_OF_PRESETS = 5;
    static constexpr int MAX_TEXTURE_DETAIL = 2;
    static constexpr int MAX_ANTIALIASING = 4;
    static constexpr int MAX_BRIGHTNESS = 100;
    static constexpr int MIN_WIDTH = 640;
    static constexpr int MIN_HEIGHT = 480;

    // The size that a new player gets on a screen of that size: with a graphics card all of it, else a familiar one of its shape,
    // which the processor draws fast enough. Too small a screen changes nothing.
    void FitToScreen( int iWidth, int iHeight, bool bGraphicsCard );
    void FitToDesktop(); // in the Pc folder: to the device's screen

    // The quality only: not size, brightness or m_iPreset. Any other number changes nothing.
    void ApplyPreset( int iPreset );

    // In the Pc folder. What the device can't do is lowered to what it can, the antialiasing in the record too. False: it refuses
    // to show the picture in this size, and uses its smallest.
    [[nodiscard]] bool ApplyToDevice();
    void ApplyToDeviceOrTell(); // a refusal becomes a notice in the menus
    void ReadFromDevice();      // all but m_iPreset, m_bWidescreen and m_bExtra

    static constexpr bool IsWide( int iWidth, int iHeight ) { return 2 * iWidth > 3 * iHeight; } // nearer to 16:9 than to 4:3

    bool Fields( Mireo_RecordCursor& xRecord );
    bool operator==( const Tovak_Graphics_Options& ) const = default;

    int32_t m_iTextureDetail = MAX_TEXTURE_DETAIL;
    int32_t m_iAntialiasing = 0; // none, 2, 4, 6, 8 samples
    int32_t m_iBrightness = 50;  // percent
    int32_t m_iAnisotropy = 2;
    int32_t m_iWidth = 1024;
    int32_t m_iHeight = 768;
    int32_t m_iPreset = 0; // the choice that the menu shows, 0 to 7
    bool m_bShadows = true;
    bool m_bWidescreen = false; // the sizes that the menu offers
    bool m_bGlow = true;
    bool m_bExtra = true; // the trail, the scope's blur and the drops on its lens
};
