#pragma once

// Encodes films and long sounds into the bytes of files that Mireo_Movie plays. The same input gives the same bytes in every run;
// no bytes mean failure. Sound is 16-bit stereo at 44,100 Hz, left first.

#include <cstdint>
#include <functional>
#include <span>
#include <vector>

struct Content_Film
{
    int m_iWidth = 640, m_iHeight = 480; // even numbers
    int m_iFramesPerSecond = 25;
    int m_iFrames = 0;

    // Paints frame 0, 1, ... as 0xAARRGGBB, top row first; alpha is ignored. The pixels still hold the frame before.
    std::function<void( int iFrame, std::span<uint32_t> auPixels )> m_fnPaint;

    std::span<const int16_t> m_asSound; // empty: no sound track; what outlasts the pictures is left out
};

class Content_MovieWriter
{
public:
    static constexpr int SAMPLE_RATE = 44100;

    static std::vector<uint8_t> EncodeAvi( const Content_Film& xFilm ); // Motion JPEG and PCM

    // Both keep the exact length, so that a loop closes.
    static std::vector<uint8_t> EncodeWav( std::span<const int16_t> asSound ); // ADPCM: 44 KB a second, quick to write
    static std::vector<uint8_t> EncodeOgg( std::span<const int16_t> asSound ); // Vorbis: about 14 KB a second, and sounds better
};
