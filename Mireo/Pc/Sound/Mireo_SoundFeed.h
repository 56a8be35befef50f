#pragma once

// Streamed sound: frames in the mixer's own format are pushed ahead of time and played in order. When it runs dry it is silent
// and its count of played frames stands still, which makes that count a movie's clock. The last frames before that fade out.

#include "Sound/Mireo_Mixer.h"

#include <limits>
#include <vector>

class Mireo_SoundFeed final : public Mireo_MixerSource
{
public:
    static constexpr int CAPACITY = 2 * Mireo_Mixer::SAMPLE_RATE; // frames that can wait: so long may the main thread stall
    static constexpr int NORMAL_VOLUME = 32768;
    static constexpr int64_t NO_END = std::numeric_limits<int64_t>::max();

    Mireo_SoundFeed();
    ~Mireo_SoundFeed();

    void Push( const int16_t* psFrames, int iFrames ); // at most GetRoom frames
    void Clear( int64_t llFrames = 0 );                // drops what waits; both counts start again from here
    void SetPaused( bool bPaused );
    void SetVolume( int iVolume );
    void SetEnd( int64_t llFrames ); // frames from this count on keep waiting

    int GetRoom() const;
    int64_t GetPushed() const;
    int64_t GetPlayed() const;

private:
    void AddTo( std::span<float> afMix ) override;
    void FallSilent();

    std::vector<int16_t> m_asRing;
    int64_t m_llPushed = 0, m_llPlayed = 0, m_llEnd = NO_END;
    float m_fVolume = 1.0f;
    float m_fGain = 0.0f; // as heard: on its way to the volume
    bool m_bPaused = false;
};
