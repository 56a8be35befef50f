#pragma once

// Finds the format and the samples in the bytes of a wave file. The bytes are borrowed.

#include "Sound/Mireo_SoundBuffer.h"

class Mireo_WaveReader
{
public:
    bool OpenMemory( std::span<const uint8_t> aucFile ); // false unless both are there, and whole

    const Mireo_WaveFormat& GetFormat() const { return m_xFormat; }
    std::span<const uint8_t> GetData() const { return m_aucData; }

private:
    Mireo_WaveFormat m_xFormat;
    std::span<const uint8_t> m_aucData;
};
