/*
 * Makes sounds as mono samples in floating point, shapes them and converts them to 16 bits.
 * Generators start from silence and fill it; most effects replace sample by sample through Change
 * and return the wave, so that calls can be chained in the order in which they should be heard.
 * Several carry a phase, level or filter state from one sample to the next and so depend on Change
 * going from first to last. Samples may exceed 1 along the way and are limited in GetSamples.
 */
#include "Toolkit/Content_Wave.h"

#include "Core/Mireo_RecordCursor.h"
#include "Toolkit/Content_Colour.h"
#include "Toolkit/Content_Noise.h"

#include <cmath>
#include <numbers>

static constexpr float CONTENT_WAVE_FLAT_SHARPNESS = 0.707f; // a filter without a peak
static constexpr float CONTENT_WAVE_CLICK_SECONDS = 0.005f;  // a fade this long is enough to end without a click

// Added where a signal dies away in a loop, which would otherwise reach the tiny numbers that processors are slow with.
static constexpr float CONTENT_WAVE_FLOOR = 1e-12f;

static size_t Content_Wave_CountSamples( float fSeconds )
{
    return size_t( std::lround( fSeconds * Content_Wave::RATE ) );
}

static float Content_Wave_Sine( double dTurns )
{
    // Whole turns are dropped while still in double, as a float would lose the fraction in a long
    // sound.
    return std::sin( 2 * std::numbers::pi_v<float> * float( dTurns - double( int64_t( dTurns ) ) ) );
}

Content_Wave::Content_Wave( float fSeconds ) : m_afSamples( Content_Wave_CountSamples( fSeconds ) ) {}

Content_Wave Content_Wave::Noise( float fSeconds, uint32_t uSeed )
{
    Content_Random xRandom( uSeed );
    return Content_Wave( fSeconds ).Change( [&]( float, float ) { return xRandom.Between( -1, 1 ); } );
}

Content_Wave Content_Wave::Sweep( float fSeconds, float fFromPitch, float fToPitch )
{
    // The pitch grows by the same factor per sample, so from 100 to 400 it passes 200 half way.
    // Both pitches must be above zero.
    const double dGrowth = std::pow( double( fToPitch / fFromPitch ), 1.0 / ( fSeconds * RATE ) );
    double dTurns = 0, dStep = double( fFromPitch ) / RATE;
    return Content_Wave( fSeconds ).Change( [&]( float, float ) {
        dStep *= dGrowth;
        // The phase is summed up rather than computed from the time, so the changing pitch causes
        // no jumps.
        return Content_Wave_Sine( dTurns += dStep );
    } );
}

Content_Wave Content_Wave::Harmonics( float fSeconds, float fPitch, std::span<const float> afLevels )
{
    constexpr uint32_t CYCLE_BITS = 11, CYCLE_SAMPLES = 1 << CYCLE_BITS;
    std::vector<float> afCycle( CYCLE_SAMPLES );
    // The first level is that of the pitch itself. Harmonics from half the rate upwards are left
    // out, since they would come back as wrong, lower tones.
    for ( size_t uHarmonic = 1; uHarmonic <= afLevels.size() && float( uHarmonic ) * fPitch < RATE / 2; ++uHarmonic )
    {
        for ( size_t u = 0; u < CYCLE_SAMPLES; ++u )
        {
            afCycle[u] += afLevels[uHarmonic - 1] * Content_Wave_Sine( double( uHarmonic * u ) / CYCLE_SAMPLES );
        }
    }
    // The 32 bits of the phase span one cycle and the top 11 pick the sample. A pitch of a quarter
    // of the rate gives a step of 2^30, which is 512 of the 2048 samples.
    const uint32_t uStep = uint32_t( 0x1p32 * fPitch / RATE ); // the phase runs over once a cycle
    uint32_t uPhase = 0;
    return Content_Wave( fSeconds ).Change( [&]( float, float ) { return afCycle[( uPhase += uStep ) >> ( 32 - CYCLE_BITS )]; } );
}

Content_Wave& Content_Wave::Decay( float fAttack, float fHalfLife )
{
    // The factor per sample that halves the level after fHalfLife seconds; three half-lives after
    // the attack an eighth is left.
    const float fKept = std::exp2( -1 / ( fHalfLife * RATE ) );
    float fLevel = 1;
    Change( [&]( float fTime, float fSample ) {
        fLevel = fTime > fAttack ? fLevel * fKept + CONTENT_WAVE_FLOOR : 1;
        return fSample * fLevel;
    } );
    // The level above stays at 1 during the attack, and the rise comes from this fade. It also
    // ends the sound over its last eighth, so 2 seconds fade out over 0.25.
    return Fade( fAttack, std::max( GetSeconds() / 8, CONTENT_WAVE_CLICK_SECONDS ) );
}

Content_Wave& Content_Wave::Fade( float fIn, float fOut )
{
    const float fEnd = GetSeconds();
    return Change( [=]( float fTime, float fSample ) {
        // With a length of 0 the comparison fails for times inside the wave, so Content_SmoothStep
        // isn't called with an empty range. Where both fades overlap they multiply.
        return fSample * ( fTime < fIn ? Content_SmoothStep( 0, fIn, fTime ) : 1 ) *
               ( fEnd - fTime < fOut ? Content_SmoothStep( 0, fOut, fEnd - fTime ) : 1 );
    } );
}

// A state variable filter of second order: two integrators in a loop give all three bands at once.
Content_Wave& Content_Wave::Filter( Band eBand, float fPitch, float fSharpness )
{
    // The tangent grows without bound towards half the rate, so the pitch is held at 0.49 of it.
    const float fGain = std::tan( std::numbers::pi_v<float> * std::min( fPitch / RATE, 0.49f ) ), fDamping = 1 / fSharpness;
    const float fScale = 1 / ( 1 + fGain * ( fGain + fDamping ) );
    float fMiddleState = 0, fLowState = 0;
    return Change( [&]( float, float fSample ) {
        // The high band depends on the other two, which depend on it; fScale is the solution of
        // that loop, so no sample of delay is needed. The states must be updated after all three
        // bands are known.
        const float fHigh = ( fSample + CONTENT_WAVE_FLOOR - ( fGain + fDamping ) * fMiddleState - fLowState ) * fScale;
        const float fMiddle = fGain * fHigh + fMiddleState, fLow = fGain * fMiddle + fLowState;
        fMiddleState = fGain * fHigh + fMiddle;
        fLowState = fGain * fMiddle + fLow;
        // The middle band peaks at fSharpness, so the damping brings it back to a level of 1 at
        // fPitch.
        return eBand == BAND_LOW ? fLow : eBand == BAND_HIGH ? fHigh : fMiddle * fDamping;
    } );
}

Content_Wave& Content_Wave::LowPass( float fPitch )
{
    return Filter( BAND_LOW, fPitch, CONTENT_WAVE_FLAT_SHARPNESS );
}

Content_Wave& Content_Wave::HighPass( float fPitch )
{
    return Filter( BAND_HIGH, fPitch, CONTENT_WAVE_FLAT_SHARPNESS );
}

Content_Wave& Content_Wave::BandPass( float fPitch, float fSharpness )
{
    return Filter( BAND_MIDDLE, fPitch, fSharpness );
}

Content_Wave& Content_Wave::Overdrive( float fGain )
{
    // Bends towards 1 without reaching it: a sample of 1 with a gain of 3 becomes 0.75, while
    // quiet ones are raised by nearly the full gain.
    return Change( [=]( float, float fSample ) { return fSample * fGain / ( 1 + std::abs( fSample * fGain ) ); } );
}

// Echoes that repeat at four unrelated intervals, duller each time, and are then smeared.
Content_Wave& Content_Wave::Reverberate( float fSeconds, float fLevel )
{
    constexpr size_t auEchoDelays[] = { 811, 1063, 1291, 1567 }, auSmearDelays[] = { 241, 89, 37 }; // samples
    constexpr float LEVEL_AT_END = 0.001f, BRIGHTNESS = 0.6f, SMEAR = 0.6f;

    Content_Wave xTail( GetSeconds() + fSeconds );
    // Silence is appended so that the echoes have room to die away after the sound itself.
    m_afSamples.resize( xTail.m_afSamples.size() );
    for ( const size_t uDelay : auEchoDelays )
    {
        // Chosen so that an echo has fallen to a thousandth after fSeconds, whatever its interval.
        // If three intervals fit in, each round keeps 0.1. The mixing below dulls the sound
        // further.
        const float fKept = std::pow( LEVEL_AT_END, float( uDelay ) / ( fSeconds * RATE ) );
        auto afLine = m_afSamples;
        float fEcho = 0;
        for ( size_t u = uDelay; u < afLine.size(); ++u )
        {
            fEcho = Content_Mix( fEcho, afLine[u - uDelay] + CONTENT_WAVE_FLOOR, BRIGHTNESS );
            afLine[u] += fEcho * fKept;
            // The tail collects the echoes alone; the dry sound stays in this wave and is joined
            // by Add, so fLevel sets their balance.
            xTail.m_afSamples[u] += fEcho / std::size( auEchoDelays );
        }
    }
    for ( const size_t uDelay : auSmearDelays )
    {
        auto afLine = xTail.m_afSamples;
        for ( size_t u = uDelay; u < afLine.size(); ++u )
        {
            // An all-pass filter: it spreads the echoes in time but leaves the level of every
            // pitch alone. The first uDelay samples can be skipped, as the tail is silent until
            // the shortest echo at 811.
            afLine[u] += SMEAR * afLine[u - uDelay];
            xTail.m_afSamples[u] = afLine[u - uDelay] - SMEAR * afLine[u];
        }
    }
    Add( xTail, 0, fLevel );

    // Takes off the end that is below a thousandth of the peak, so the wave is often shorter than
    // the room made for it.
    const float fInaudible = LEVEL_AT_END * GetPeak();
    while ( !m_afSamples.empty() && std::abs( m_afSamples.back() ) < fInaudible )
    {
        m_afSamples.pop_back();
    }
    return *this;
}

Content_Wave& Content_Wave::Add( const Content_Wave& xOther, float fStart, float fLevel )
{
    const size_t uStart = Content_Wave_CountSamples( fStart );
    // Grows the wave with silence if the other one ends later, and never shortens it.
    m_afSamples.resize( std::max( m_afSamples.size(), uStart + xOther.m_afSamples.size() ) );
    for ( size_t u = 0; u < xOther.m_afSamples.size(); ++u )
    {
        m_afSamples[uStart + u] += xOther.m_afSamples[u] * fLevel;
    }
    return *this;
}

Content_Wave& Content_Wave::Loop( float fSeconds )
{
    const size_t uLength = Content_Wave_CountSamples( fSeconds );
    for ( size_t u = uLength; u < m_afSamples.size(); ++u )
    {
        // What rings on past the end is laid over the beginning, as if the previous round were
        // still sounding: with a length of 1000, sample 2300 is added to 300. A shorter wave is
        // filled up with silence.
        m_afSamples[u % uLength] += m_afSamples[u];
    }
    m_afSamples.resize( uLength );
    return *this;
}

Content_Wave& Content_Wave::Cut( float fSeconds )
{
    m_afSamples.resize( Content_Wave_CountSamples( fSeconds ) );
    return *this;
}

Content_Wave& Content_Wave::Normalise( float fPeak )
{
    // The peak is taken once, before any sample changes.
    return Change( [fGain = fPeak / GetPeak()]( float, float fSample ) { return fSample * fGain; } );
}

Content_Wave& Content_Wave::Level( float fEffectiveValue )
{
    // Starting above zero keeps the division below valid for silence. A constant 0.5 has an
    // effective value of 0.5, so a request for 0.25 halves it.
    double dPower = CONTENT_WAVE_FLOOR;
    for ( const float fSample : m_afSamples )
    {
        dPower += double( fSample ) * fSample / double( m_afSamples.size() );
    }
    return Change( [fGain = fEffectiveValue / float( std::sqrt( dPower ) )]( float, float fSample ) { return fSample * fGain; } );
}

Content_Wave& Content_Wave::Resample( float fFromSpeed, float fToSpeed )
{
    const auto afSource = std::move( m_afSamples );
    m_afSamples.clear();
    // Stops while there is still a right neighbour to mix with, so a source of one sample or none
    // gives an empty wave. A speed of 2 halves the length and raises the pitch by an octave.
    // Speeds must be above zero for the loop to end.
    for ( double dPosition = 0; dPosition + 1 < double( afSource.size() ); )
    {
        const size_t u = size_t( dPosition );
        m_afSamples.push_back( std::lerp( afSource[u], afSource[u + 1], float( dPosition - double( u ) ) ) );
        dPosition += std::lerp( fFromSpeed, fToSpeed, float( dPosition / double( afSource.size() ) ) );
    }
    return *this;
}

// The points are spread evenly over the wave, so that a loop's seam can't be heard.
Content_Wave& Content_Wave::Waver( uint32_t uSeed, float fPerSecond, float fDepth )
{
    // Rounded to whole points, at least one: 2 seconds at 3.3 per second make 7, or 3.5 per
    // second. The end then falls on point 7, which wraps to point 0.
    const int iPoints = std::max( 1, int( std::lround( GetSeconds() * fPerSecond ) ) );
    const float fPointsPerSecond = float( iPoints ) / std::max( GetSeconds(), 1.0f / RATE );
    return Change( [=]( float fTime, float fSample ) {
        const float fPlace = fTime * fPointsPerSecond;
        const int iPoint = int( fPlace );
        const float fAtPoint = Content_CellValue( iPoint % iPoints, 0, uSeed ),
                    fAtNext = Content_CellValue( ( iPoint + 1 ) % iPoints, 0, uSeed );
        return fSample * ( 1 - fDepth * std::lerp( fAtPoint, fAtNext, fPlace - float( iPoint ) ) );
    } );
}

float Content_Wave::GetPeak() const
{
    // Never returns zero, so that callers can divide by it.
    float fLoudest = CONTENT_WAVE_FLOOR;
    for ( const float fSample : m_afSamples )
    {
        fLoudest = std::max( fLoudest, std::abs( fSample ) );
    }
    return fLoudest;
}

std::vector<int16_t> Content_Wave::GetSamples() const
{
    std::vector<int16_t> asSamples( m_afSamples.size() );
    // Limited first, because a louder sample wouldn't fit into 16 bits; 1 becomes 32767 and -1
    // becomes -32767.
    std::ranges::transform( m_afSamples, asSamples.begin(),
                            []( float f ) { return int16_t( std::clamp( f, -1.0f, 1.0f ) * INT16_MAX ); } );
    return asSamples;
}

std::vector<uint8_t> Content_Wave::Encode( int iRate ) const
{
    // The first size counts everything after itself: 4 bytes for WAVE, 8 + 16 for the format and 8
    // for the head of the data, which makes 36, plus the samples.
    constexpr uint32_t FORMAT_BYTES = 16, BYTES_BEFORE_SAMPLES = 36;
    constexpr uint16_t FORMAT_PCM = 1, CHANNELS = 1, SAMPLE_BYTES = 2;
    // Another rate is reached on a copy: half of RATE means reading at a speed of 2.
    const std::vector<int16_t> asSamples =
        iRate == RATE ? GetSamples() : Content_Wave( *this ).Resample( float( RATE ) / float( iRate ) ).GetSamples();
    const uint32_t uRate = uint32_t( iRate ), uDataBytes = uint32_t( asSamples.size() ) * SAMPLE_BYTES;
    std::vector<uint8_t> aucFile;
    Mireo_RecordCursor xFile = Mireo_RecordCursor::Writer( aucFile );
    xFile.WriteArray( std::string_view( "RIFF" ) );
    xFile.Write( BYTES_BEFORE_SAMPLES + uDataBytes );
    xFile.WriteArray( std::string_view( "WAVEfmt " ) );
    xFile.Write( FORMAT_BYTES );
    xFile.Write( std::array<uint16_t, 2>{ FORMAT_PCM, CHANNELS } );
    xFile.Write( std::array<uint32_t, 2>{ uRate, uRate * SAMPLE_BYTES } );
    xFile.Write( std::array<uint16_t, 2>{ SAMPLE_BYTES, 8 * SAMPLE_BYTES } );
    xFile.WriteArray( std::string_view( "data" ) );
    xFile.Write( uDataBytes );
    xFile.WriteArray( asSamples );
    return aucFile;
}

std::vector<int16_t> Content_Wave::ToStereoAtDoubleRate( std::span<const int16_t> asLeft, std::span<const int16_t> asRight )
{
    std::vector<int16_t> asStereo;
    asStereo.reserve( 4 * asLeft.size() );
    for ( size_t u = 0; u < asLeft.size(); ++u )
    {
        // Each sample is preceded by its midpoint with the one before, so 100 followed by 200
        // gives 150, 200. Both sides must be equally long, as the left one sets the count.
        const size_t uBefore = ( u > 0 ? u : asLeft.size() ) - 1; // a loop has no seam
        const auto fnBetween = [=]( std::span<const int16_t> as ) { return int16_t( ( as[uBefore] + as[u] ) / 2 ); };
        for ( const int16_t sSample : { fnBetween( asLeft ), fnBetween( asRight ), asLeft[u], asRight[u] } )
        {
            asStereo.push_back( sSample );
        }
    }
    return asStereo;
}
