#pragma once

// One voice: a sound in memory with its own position, volume, pan and pitch. Values beyond their range are clamped to it.

#include "Sound/Mireo_Mixer.h"

#include <memory>
#include <vector>

// The head of a wave file's format chunk.
struct Mireo_WaveFormat
{
    static constexpr uint16_t TAG_PCM = 1;

    uint16_t m_usFormatTag = TAG_PCM;
    uint16_t m_usChannels = 0;
    uint32_t m_uSamplesPerSecond = 0;
    uint32_t m_uBytesPerSecond = 0;
    uint16_t m_usBlockAlign = 0;
    uint16_t m_usBitsPerSample = 0;
};

// A sound in memory. It never changes, and lives as long as a voice plays it.
struct Mireo_Wave
{
    // Null unless the data is at least one frame of PCM, 8 or 16 bits, 1 or 2 channels. Keeps a copy.
    static std::shared_ptr<const Mireo_Wave> Create( const Mireo_WaveFormat& xFormat, std::span<const uint8_t> aucData );

    std::vector<int16_t> m_asData;
    int m_iChannels;
    int m_iFrequency;
};

class Mireo_SoundBuffer final : public Mireo_MixerSource
{
public:
    static constexpr int SILENT = -10000; // hundredths of a decibel
    static constexpr int MIN_FREQUENCY = 100, MAX_FREQUENCY = 100000;

    // Stopped, at full volume and the pitch of the wave. Nothing is copied or allocated.
    explicit Mireo_SoundBuffer( std::shared_ptr<const Mireo_Wave> pxWave );
    ~Mireo_SoundBuffer();

    void Play( bool bLooping ); // goes on where it was stopped; one that ran to its end starts again
    bool Stop();                // true when it was playing
    bool IsPlaying() const;
    const Mireo_Wave& GetWave() const { return *m_pxWave; }

    void SetVolume( int iHundredths ); // SILENT to 0
    void SetPan( int iHundredths );    // -10000 to 10000: negative lowers the right side by so much, positive the left
    void SetFrequency( int iHertz );

private:
    void AddTo( std::span<float> afMix ) override;

    std::shared_ptr<const Mireo_Wave> m_pxWave;
    uint64_t m_ullPosition = 0; // frames, with 32 bits of fraction
    uint64_t m_ullStep = 0;     // the same, per frame of output
    float m_fVolume = 1.0f, m_fPanLeft = 1.0f, m_fPanRight = 1.0f;
    float m_fLeftGain = 0.0f, m_fRightGain = 0.0f; // as heard: on their way to what the three above ask for
    bool m_bPlaying = false, m_bLooping = false;
};
