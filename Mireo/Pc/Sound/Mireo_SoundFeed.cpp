/*
 * Keeps pushed frames in a ring until the mixer plays them. The counts of pushed and played frames
 * run on past the ring's size; their remainder gives the place in it, and their difference is what
 * waits. Push moves one count on the main thread and AddTo the other on the device's, both under
 * the lock.
 */
#include "Sound/Mireo_SoundFeed.h"

#include "Core/Mireo_Assert.h"

#include <algorithm>

namespace
{
constexpr int FEED_CHANNELS = Mireo_Mixer::CHANNELS;

// Splits a stretch of frames where the ring wraps: fnRun( first sample in the ring, first sample of the stretch, samples ).
template <class Run> void ForEachRingRun( int64_t llFirstFrame, int iFrames, Run fnRun )
{
    // With 88,200 frames of capacity, 500 frames from 88,000 on make a run of 200 up to the end
    // and one of 300 from the start. Without a wrap the second run is empty.
    const int iStart = int( llFirstFrame % Mireo_SoundFeed::CAPACITY );
    const int iBeforeWrap = std::min( iFrames, Mireo_SoundFeed::CAPACITY - iStart );
    fnRun( iStart * FEED_CHANNELS, 0, iBeforeWrap * FEED_CHANNELS );
    fnRun( 0, iBeforeWrap * FEED_CHANNELS, ( iFrames - iBeforeWrap ) * FEED_CHANNELS );
}
}

Mireo_SoundFeed::Mireo_SoundFeed() : m_asRing( CAPACITY * FEED_CHANNELS )
{
    Join();
}

Mireo_SoundFeed::~Mireo_SoundFeed()
{
    SetPaused( true );
    Leave();
}

void Mireo_SoundFeed::Push( const int16_t* psFrames, int iFrames )
{
    // GetRoom takes the lock itself, so it has to be asked before Push does. Room can only grow in
    // between, as Render just takes frames out. A push that doesn't fit is dropped whole.
    if ( !MIREO_VERIFY( iFrames >= 0 && iFrames <= GetRoom(), "no room in the sound feed" ) )
        return;

    const auto xLock = Lock();
    ForEachRingRun( m_llPushed, iFrames,
                    [&]( int iRing, int iFrom, int iSamples ) { std::copy_n( psFrames + iFrom, iSamples, &m_asRing[iRing] ); } );
    m_llPushed += iFrames;
}

void Mireo_SoundFeed::Clear( int64_t llFrames )
{
    const auto xLock = Lock();
    // First, while the old counts still lead to the frames that are to fade.
    FallSilent();
    m_llPushed = m_llPlayed = llFrames;
}

void Mireo_SoundFeed::SetPaused( bool bPaused )
{
    const auto xLock = Lock();
    // Before the flag is set, as AddTo gives nothing once paused.
    if ( bPaused )
        FallSilent();
    m_bPaused = bPaused;
}

void Mireo_SoundFeed::SetVolume( int iVolume )
{
    const auto xLock = Lock();
    // 16384 gives a gain of 0.5. There is no upper limit: more than NORMAL_VOLUME amplifies.
    m_fVolume = float( std::max( iVolume, 0 ) ) / NORMAL_VOLUME;
}

void Mireo_SoundFeed::SetEnd( int64_t llFrames )
{
    const auto xLock = Lock();
    m_llEnd = llFrames;
}

int Mireo_SoundFeed::GetRoom() const
{
    const auto xLock = Lock();
    return CAPACITY - int( m_llPushed - m_llPlayed );
}

int64_t Mireo_SoundFeed::GetPushed() const
{
    const auto xLock = Lock();
    return m_llPushed;
}

int64_t Mireo_SoundFeed::GetPlayed() const
{
    const auto xLock = Lock();
    return m_llPlayed;
}

// Needs the lock. The played count is put back after the fade-out, so a movie's clock doesn't
// jump, and after a pause those frames are played again, gliding up from zero.
void Mireo_SoundFeed::FallSilent()
{
    const int64_t llPlayed = m_llPlayed;
    FadeOut();
    m_llPlayed = llPlayed;
    m_fGain = 0.0f;
}

void Mireo_SoundFeed::AddTo( std::span<float> afMix )
{
    if ( m_bPaused )
        return;

    const int64_t llPlayable = std::min( m_llPushed, m_llEnd ) - m_llPlayed;
    // Zero when the end has been set before what was already played.
    const int iFrames = int( std::clamp<int64_t>( llPlayable, 0, std::ssize( afMix ) / FEED_CHANNELS ) );
    ForEachRingRun( m_llPlayed, iFrames, [&]( int iRing, int iTo, int iSamples ) {
        for ( int i = 0; i < iSamples; i += FEED_CHANNELS )
        {
            // Counts this frame too. With 300 playable, the gain starts down at frame 80, where
            // 220 are left, and reaches 0 with the last. If more is pushed in time, it climbs
            // again.
            const int64_t llLeft = llPlayable - ( iTo + i ) / FEED_CHANNELS;
            m_fGain = Glide( m_fGain, llLeft > Mireo_Mixer::FADE_FRAMES ? m_fVolume : 0.0f );
            afMix[iTo + i] += m_fGain * m_asRing[iRing + i];
            afMix[iTo + i + 1] += m_fGain * m_asRing[iRing + i + 1];
        }
    } );
    m_llPlayed += iFrames;
}
