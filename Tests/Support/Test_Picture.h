#pragma once

// A picture in memory that can be saved to look at. Free of GoogleTest: the driver uses it too.

#include <cstdint>
#include <filesystem>
#include <vector>

constexpr uint32_t BLACK = 0xFF000000, WHITE = 0xFFFFFFFF, GREY = 0xFF808080, RED = 0xFFFF0000, GREEN = 0xFF00FF00,
                   BLUE = 0xFF0000FF;

struct Test_Picture
{
    int m_iWidth = 0;
    int m_iHeight = 0;
    std::vector<uint32_t> m_auPixels; // 0xAARRGGBB, top row first

    // What the player sees: the render device's last frame, after gamma. Empty without a device.
    static Test_Picture FromScreen();

    uint32_t At( int iX, int iY ) const { return m_auPixels.at( static_cast<size_t>( iY ) * m_iWidth + iX ); }

    // Makes the folders on the way. False for an empty picture, or when the file can't be written.
    bool SavePng( const std::filesystem::path& xPath ) const;
};
