#pragma once

// One channel of sound, -1 to 1. Times are seconds, pitches hertz. The steps change the wave and can be chained:
//     Content_Wave::Noise( 0.4f, SEED ).LowPass( 900 ).Decay( 0.002f, 0.05f ).Reverberate( 0.8f, 0.3f ).Normalise( 0.9f )

#include "Toolkit/Content_Recycler.h"

#include <concepts>
#include <cstdint>
#include <span>
#include <vector>

class Content_Wave
{
public:
    static constexpr int RATE = 22050; // samples a second

    explicit Content_Wave( float fSeconds = 0 ); // silence
    static Content_Wave Noise( float fSeconds, uint32_t uSeed );
    static Content_Wave Tone( float fSeconds, float fPitch ) { return Sweep( fSeconds, fPitch, fPitch ); }
    static Content_Wave Sweep( float fSeconds, float fFromPitch, float fToPitch );
    // The first level is that of the pitch itself.
    static Content_Wave Harmonics( float fSeconds, float fPitch, std::span<const float> afLevels );

    // Replaces every sample by fnChange( fTime, fSample ).
    Content_Wave& Change( std::invocable<float, float> auto fnChange );

    Content_Wave& Decay( float fAttack, float fHalfLife ); // of something struck; ends in silence
    Content_Wave& Fade( float fIn, float fOut );
    Content_Wave& LowPass( float fPitch );
    Content_Wave& HighPass( float fPitch );
    Content_Wave& BandPass( float fPitch, float fSharpness ); // 1 is wide, 30 rings
    Content_Wave& Overdrive( float fGain );
    Content_Wave& Reverberate( float fSeconds, float fLevel ); // grows by the time that it takes to die away
    Content_Wave& Add( const Content_Wave& xOther, float fStart = 0, float fLevel = 1 ); // grows as needed
    Content_Wave& Loop( float fSeconds ); // what sounds beyond that time is added to the start, so that the seam can't be heard
    Content_Wave& Cut( float fSeconds );  // what sounds beyond that time is lost
    Content_Wave& Normalise( float fPeak );
    Content_Wave& Level( float fEffectiveValue ); // as Normalise, but by power: layers of noise balance only so
    Content_Wave& Resample( float fSpeed ) { return Resample( fSpeed, fSpeed ); } // 1.1: faster, higher, from a smaller throat
    Content_Wave& Resample( float fFromSpeed, float fToSpeed );                   // it changes evenly on the way
    // Times a random line between 1 - depth and 1, which ends as it began.
    Content_Wave& Waver( uint32_t uSeed, float fPerSecond, float fDepth );

    float GetPeak() const; // never quite 0
    float GetSeconds() const { return float( m_afSamples.size() ) / RATE; }
    std::vector<int16_t> GetSamples() const;
    std::vector<uint8_t> Encode( int iRate = RATE ) const; // a .wav file; a lower rate loses what is above half of it

    // As long as the left; the right is at least that. Left first.
    static std::vector<int16_t> ToStereoAtDoubleRate( std::span<const int16_t> asLeft, std::span<const int16_t> asRight );

private:
    enum Band
    {
        BAND_LOW,
        BAND_MIDDLE,
        BAND_HIGH,
    };

    Content_Wave& Filter( Band eBand, float fPitch, float fSharpness );

    std::vector<float, Content_Recycler<float>> m_afSamples;
};

Content_Wave& Content_Wave::Change( std::invocable<float, float> auto fnChange )
{
    for ( size_t u = 0; u < m_afSamples.size(); ++u )
    {
        m_afSamples[u] = fnChange( float( u ) / RATE, m_afSamples[u] );
    }
    return *this;
}
