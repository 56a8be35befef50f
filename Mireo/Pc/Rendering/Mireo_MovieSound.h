#pragma once

// A movie's sound in the mixer's format, round after round, each cut or filled with silence to the same length. Only for
// Mireo_Movie.

#include "Rendering/Mireo_MovieTrack.h"
#include "Sound/Mireo_SoundFeed.h"

class Mireo_MovieSound
{
public:
    // Without a track it is all silence.
    Mireo_MovieTrack& GetTrack() { return m_xTrack; }
    Mireo_SoundFeed& GetFeed() { return m_xFeed; }

    void GoTo( int64_t llFrame );                        // in the first round
    void Fill( int64_t llRoundFrames, int64_t llUntil ); // as far as the feed has room, but not beyond this count of its frames
    int64_t GetFramesMissing() const { return m_llFramesMissing; } // of this round so far: silence stands for them

private:
    struct Format
    {
        int m_iSampleFormat = -1, m_iSampleRate = 0, m_iChannels = 0;
        bool operator==( const Format& ) const = default;
    };

    void StartRound();
    std::span<int16_t> Read( std::span<int16_t> asOut );
    std::span<int16_t> Resample( const uint8_t* const* ppucPlanes, int iFrames, std::span<int16_t> asOut );
    void PrepareResampler( const Format& xFormat );

    Mireo_MovieTrack m_xTrack;
    Mireo_SoundFeed m_xFeed;
    Mireo_MediaPointer<SwrContext> m_pxResampler; // also keeps what was decoded and is not pushed yet
    Format m_xFormat;
    int64_t m_llFramesMissing = 0;
};
