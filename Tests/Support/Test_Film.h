#pragma once

// A small film whose every picture and sample tells where it stands.

#include <cstdint>
#include <vector>

struct Test_Film
{
    static constexpr int WIDTH = 36, HEIGHT = 20; // rows of an awkward length
    static constexpr int FRAMES = 10, FRAMES_PER_SECOND = 25;
    static constexpr int SAMPLES_PER_FRAME = 44100 / FRAMES_PER_SECOND, SAMPLES = FRAMES * SAMPLES_PER_FRAME;

    // The upper half of a picture is red by its number, the lower half blue. The left samples count up from 1, the right down.
    static std::vector<uint8_t> Encode( bool bWithSound = true );

    static int GetFrameOf( uint32_t uTopPixel ); // from 1
};
