/*
 * Converts wave data to 16-bit samples once, then lets voices add it to the mix at their own
 * pitch, volume and pan. The setters only store targets under the lock; AddTo, which the mixer
 * calls with that lock held, moves the heard gains towards them frame by frame. Positions are
 * fixed-point frame counts, and the samples between two frames are interpolated.
 */
#include "Sound/Mireo_SoundBuffer.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr int POSITION_FRACTION_BITS = 32;
constexpr float POSITION_FRACTION_SCALE = 0x1p-32f;

float HundredthsToGain( int iHundredths )
{
    // The formula would leave a gain of 0.00001 here; silence has to be exactly 0.
    if ( iHundredths <= Mireo_SoundBuffer::SILENT )
        return 0.0f;
    // 2000 hundredths are a factor of ten: -600 gives about 0.5. Values above 0 count as 0, so
    // nothing is amplified.
    return std::pow( 10.0f, float( std::min( iHundredths, 0 ) ) / 2000.0f );
}

// Bytes are unsigned with silence at 128; words are signed and little-endian.
int16_t ReadWaveSample( const uint8_t* pucSample, size_t uBytes )
{
    // A byte of 0 becomes -32768 and 255 becomes 32512. For words the cast brings back the sign:
    // FF FF is 65535 before it and -1 after.
    return static_cast<int16_t>( uBytes == 1 ? ( pucSample[0] - 128 ) * 256 : pucSample[0] | pucSample[1] << 8 );
}
}

std::shared_ptr<const Mireo_Wave> Mireo_Wave::Create( const Mireo_WaveFormat& xFormat, std::span<const uint8_t> aucData )
{
    const bool bKnown = xFormat.m_usFormatTag == Mireo_WaveFormat::TAG_PCM &&
                        ( xFormat.m_usChannels == 1 || xFormat.m_usChannels == 2 ) &&
                        ( xFormat.m_usBitsPerSample == 8 || xFormat.m_usBitsPerSample == 16 );
    if ( !bKnown )
        return nullptr;

    const size_t uSampleBytes = xFormat.m_usBitsPerSample / 8;
    // Rounds down, so an incomplete frame at the end is dropped: 10 bytes of 16-bit stereo make 2
    // frames. The limit below lets a frame count fit in the upper 32 bits of a position.
    const size_t uFrames = aucData.size() / ( uSampleBytes * xFormat.m_usChannels );
    if ( uFrames == 0 || uFrames > INT32_MAX )
        return nullptr;

    auto pxWave = std::make_shared<Mireo_Wave>();
    pxWave->m_iChannels = xFormat.m_usChannels;
    // Limited while still unsigned, as a huge rate could turn negative in an int.
    pxWave->m_iFrequency = int( std::min<uint32_t>( xFormat.m_uSamplesPerSecond, Mireo_SoundBuffer::MAX_FREQUENCY ) );
    pxWave->m_asData.resize( uFrames * xFormat.m_usChannels );
    for ( size_t u = 0; u < pxWave->m_asData.size(); ++u )
        pxWave->m_asData[u] = ReadWaveSample( &aucData[u * uSampleBytes], uSampleBytes );
    return pxWave;
}

Mireo_SoundBuffer::Mireo_SoundBuffer( std::shared_ptr<const Mireo_Wave> pxWave ) : m_pxWave( std::move( pxWave ) )
{
    SetFrequency( m_pxWave->m_iFrequency );
    // Last, because Render may call AddTo from here on and needs the wave and the step.
    Join();
}

Mireo_SoundBuffer::~Mireo_SoundBuffer()
{
    // Must come before Leave: the fade-out takes its frames from this voice while it is still
    // whole.
    Stop();
    Leave();
}

void Mireo_SoundBuffer::Play( bool bLooping )
{
    const auto xLock = Lock();
    m_bPlaying = true;
    m_bLooping = bLooping;
}

bool Mireo_SoundBuffer::Stop()
{
    const auto xLock = Lock();
    if ( !m_bPlaying )
        return false;

    // The fade-out takes frames through AddTo, which moves the position and may even run to the
    // end and reset it. Putting it back lets Play go on at the very frame where the sound was
    // stopped.
    const uint64_t ullPosition = m_ullPosition;
    if ( m_fLeftGain + m_fRightGain > 0.0f ) // else nothing of it has been heard yet
        FadeOut();
    m_ullPosition = ullPosition;
    // From zero, a resumed voice glides up instead of jumping in.
    m_fLeftGain = m_fRightGain = 0.0f;
    m_bPlaying = false;
    return true;
}

bool Mireo_SoundBuffer::IsPlaying() const
{
    const auto xLock = Lock();
    return m_bPlaying;
}

void Mireo_SoundBuffer::SetVolume( int iHundredths )
{
    const auto xLock = Lock();
    m_fVolume = HundredthsToGain( iHundredths );
}

void Mireo_SoundBuffer::SetPan( int iHundredths )
{
    const auto xLock = Lock();
    // At most one side is lowered: 600 gives the left a gain of about 0.5 and leaves the right at
    // 1, as positive values are cut to 0.
    m_fPanLeft = HundredthsToGain( -std::max( iHundredths, 0 ) );
    m_fPanRight = HundredthsToGain( iHundredths );
}

void Mireo_SoundBuffer::SetFrequency( int iHertz )
{
    const uint64_t ullHertz = std::clamp( iHertz, MIN_FREQUENCY, MAX_FREQUENCY );
    const auto xLock = Lock();
    // A wave of 22,050 Hz moves half a frame per frame of output, 0x80000000; one of 44,100 Hz a
    // whole one, 1 << 32.
    m_ullStep = ( ullHertz << POSITION_FRACTION_BITS ) / Mireo_Mixer::SAMPLE_RATE;
}

void Mireo_SoundBuffer::AddTo( std::span<float> afMix )
{
    if ( !m_bPlaying )
        return;

    const size_t uChannels = m_pxWave->m_iChannels;
    const size_t uRight = uChannels - 1; // one channel is heard in full on both sides
    const int16_t* const psFirst = m_pxWave->m_asData.data();
    const int16_t* const psLast = psFirst + m_pxWave->m_asData.size() - uChannels;
    // What the last frame is blended with: the first one in a loop, so that the seam is smooth, or
    // itself in a shot, so that nothing beyond the data is read.
    const int16_t* const psAfterLast = m_bLooping ? psFirst : psLast;
    const uint64_t ullEnd = uint64_t( m_pxWave->m_asData.size() / uChannels ) << POSITION_FRACTION_BITS;
    const float fLeftTo = m_fVolume * m_fPanLeft, fRightTo = m_fVolume * m_fPanRight;

    // Some end in the middle of a swing.
    const uint64_t ullFadeFrom = m_bLooping ? ullEnd : ullEnd - std::min( ullEnd, m_ullStep * Mireo_Mixer::FADE_FRAMES );

    // A shot begins as sharply as it was made. A loop has no beginning.
    if ( m_ullPosition == 0 && !m_bLooping )
    {
        // Skips the glide, which would blunt the attack.
        m_fLeftGain = fLeftTo;
        m_fRightGain = fRightTo;
    }

    for ( size_t uOut = 0; uOut < afMix.size(); uOut += Mireo_Mixer::CHANNELS )
    {
        const int16_t* const psFrom = psFirst + ( m_ullPosition >> POSITION_FRACTION_BITS ) * uChannels;
        const int16_t* const psTo = psFrom == psLast ? psAfterLast : psFrom + uChannels;
        // The cast keeps the lower 32 bits, the fraction. At position 2.25, with samples of 100
        // and 200 in frames 2 and 3, the result is 125.
        const float fBetween = float( uint32_t( m_ullPosition ) ) * POSITION_FRACTION_SCALE;
        afMix[uOut] += m_fLeftGain * ( psFrom[0] + fBetween * ( psTo[0] - psFrom[0] ) );
        afMix[uOut + 1] += m_fRightGain * ( psFrom[uRight] + fBetween * ( psTo[uRight] - psFrom[uRight] ) );

        // A shot starts to fade FADE_FRAMES steps before its end, or at once if it is shorter. A
        // loop never gets there, as its position stays below ullEnd.
        const bool bEnds = m_ullPosition >= ullFadeFrom;
        m_fLeftGain = Glide( m_fLeftGain, bEnds ? 0.0f : fLeftTo );
        m_fRightGain = Glide( m_fRightGain, bEnds ? 0.0f : fRightTo );
        m_ullPosition += m_ullStep;
        if ( m_ullPosition < ullEnd )
            continue;
        if ( !m_bLooping )
        {
            // Back to the start for the next Play. The rest of the mix stays as it is.
            m_ullPosition = 0;
            m_fLeftGain = m_fRightGain = 0.0f;
            m_bPlaying = false;
            return;
        }
        // A remainder and not a subtraction, as one step can be longer than a very short loop: up
        // to about 2.27 frames at the highest pitch.
        m_ullPosition %= ullEnd;
    }
}
