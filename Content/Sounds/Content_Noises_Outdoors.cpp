// Weather, water, animals and what hangs in the wind.

#include "Sounds/Content_Noises.h"

#include "Core/Mireo_Maths.h"
#include "Toolkit/Content_Noise.h"

#include <cmath>

namespace
{
constexpr float OUTDOORS_LOOP_SECONDS = 10; // who stands beside it must not hear it come round

Content_Wave Outdoors_MakeRain( uint32_t uSeed, float fSeconds, int iPower, float fPitch, float fSharpness )
{
    return Content_FilterLoop( Content_MakeDrops( uSeed, fSeconds, iPower ), fPitch, fSharpness );
}

// What sets one animal's voice apart from another's. The course of pitch and loudness over a call
// comes from whoever calls Outdoors_MakeCall.
struct Throat
{
    float m_fBreath, m_fRough;                    // noise in its buzz; how far its pitch shakes
    std::array<float, 3> m_afPitches, m_afLevels; // of its resonances
    float m_fSharpness;
};

// Pitch and level are told by how much of the call has passed, from 0 to 1.
Content_Wave Outdoors_MakeCall( uint32_t uSeed, float fSeconds, const Throat& xThroat, auto fnGetPitch, auto fnGetLevel )
{
    constexpr float SHAKES_PER_SECOND = 90;
    // The phase is carried from sample to sample as a fraction of a turn, and each sample moves it
    // on by pitch / RATE. So the pitch may change at any moment without a jump in the wave, but
    // only if Change visits the samples in order.
    float fPhase = 0;
    const Content_Wave xBuzz = Content_Wave::Noise( fSeconds, uSeed ).Change( [&]( float fTime, float fNoise ) {
        const float fShake = 2 * Content_Noise{ uSeed }.Smooth( fTime * SHAKES_PER_SECOND, 0 ) - 1;
        const float fPitch = fnGetPitch( fTime / fSeconds ) * ( 1 + xThroat.m_fRough * fShake );
        fPhase = std::fmod( fPhase + fPitch / Content_Wave::RATE, 1.0f );
        // A sawtooth from -1 to 1 is rich in overtones, so each resonance finds something to let
        // through.
        return 2 * fPhase - 1 + xThroat.m_fBreath * fNoise;
    } );
    Content_Wave xCall;
    // BandPass changes the wave it is called on, so each resonance filters its own copy of the
    // buzz. One after another they would leave only what all three let through.
    for ( size_t u = 0; u < xThroat.m_afPitches.size(); ++u )
        xCall.Add( Content_Wave( xBuzz ).BandPass( xThroat.m_afPitches[u], xThroat.m_fSharpness ), 0, xThroat.m_afLevels[u] );
    return xCall.Change( [&]( float fTime, float fSample ) { return fSample * fnGetLevel( fTime / fSeconds ); } );
}
}

Content_Wave Content_MakeRain( uint32_t uSeed, float fSeconds )
{
    return Outdoors_MakeRain( uSeed, fSeconds, 61, 3500, 0.5f )
        .Add( Outdoors_MakeRain( uSeed + 1, fSeconds, 15, 3500, 0.5f ), 0, 0.8f );
}

Content_Wave Content_MakeRainOnRoof( uint32_t uSeed, float fSeconds )
{
    return Outdoors_MakeRain( uSeed, fSeconds, 61, 900, 1 )
        .Add( Outdoors_MakeRain( uSeed + 1, fSeconds, 61, 2070, 1 ), 0, 0.7f )
        .Add( Outdoors_MakeRain( uSeed + 2, fSeconds, 15, 3500, 0.5f ) );
}

Content_Wave Content_MakeWater( uint32_t uSeed, float fSeconds, float fBubblesPerSecond, float fPitch )
{
    Content_Random xRandom( uSeed );
    Content_Wave xBubbles;
    // The factor centres on 1, so the rate holds while the gaps stay uneven: at 120 a second they
    // run from 0.8 to 16 ms. The rate must be above zero, for a negative one would turn time back
    // and the loop would not end.
    for ( float fTime = 0; fTime < fSeconds; fTime += xRandom.Between( 0.1f, 1.9f ) / fBubblesPerSecond )
    {
        const float fBubble = 300 * std::pow( 5.0f, xRandom.Between( 0, 1 ) ), fRise = xRandom.Between( 1.1f, 1.6f );
        const float fLoudness = xRandom.Between( 0.1f, 1 ), fPeriods = xRandom.Between( 3, 9 );
        // Length is told in periods, so a high bubble is over sooner: 3 periods last 10 ms at 300
        // and 2 ms at 1500. Squaring the loudness makes faint ones fainter: 0.5 becomes 0.25.
        xBubbles.Add( Content_MakeThump( fBubble, fBubble * fRise, fPeriods / fBubble ), fTime, fLoudness * fLoudness );
    }
    return Content_FilterLoop( Content_MakeDrops( uSeed, fSeconds, 5 ), fPitch, 0.5f )
        .Add( xBubbles.Loop( fSeconds ).Level( 1 ) );
}

Content_Wave Content_MakeStream( uint32_t uSeed )
{
    return Content_MakeWater( uSeed, OUTDOORS_LOOP_SECONDS, 120, 1200 );
}

Content_Wave Content_MakeFire( uint32_t uSeed )
{
    constexpr float CRACKS_PER_SECOND = 42, HALF_LIFE = 0.0046f, FLICKERS = 19;
    Content_Random xRandom( uSeed );
    Content_Wave xFire( OUTDOORS_LOOP_SECONDS );
    // Each crack counts this seed up by one. Were it not scrambled, a fire with the next seed
    // would have the same hisses one crack earlier, and the first two cracks would share their
    // seeds with the noises below.
    uint32_t uCrack = Content_Scramble( uSeed );
    for ( float fTime = 0; fTime < OUTDOORS_LOOP_SECONDS; fTime += xRandom.Between( 0.1f, 1.9f ) / CRACKS_PER_SECOND )
    {
        const float fPitch = 500 * std::pow( 10.0f, xRandom.Between( 0, 1 ) ), fHalfLife = HALF_LIFE * xRandom.Between( 0.5f, 2 );
        const float fLevel = std::pow( xRandom.Between( 0.1f, 1 ), 4.3f ); // most are faint
        xFire.Add( Content_MakeHiss( ++uCrack, fPitch, 0.8f, fHalfLife, 0.0003f ), fTime, fLevel );
    }
    const auto fnNoise = [&]( uint32_t uNoise, float fPitch ) {
        return Content_FilterLoop( Content_Wave::Noise( OUTDOORS_LOOP_SECONDS, uNoise ), fPitch, 0.5f )
            .Waver( uNoise, FLICKERS, 0.7f );
    };
    // The cracks are brought to 1 before the noises join, so 0.021 and 0.024 are measured against
    // the loudest crack, however the draws fell.
    return xFire.Loop( OUTDOORS_LOOP_SECONDS )
        .Normalise( 1 )
        .Add( fnNoise( uSeed + 1, 325 ), 0, 0.021f )
        .Add( fnNoise( uSeed + 2, 3000 ), 0, 0.024f );
}

// Air, a moan at two edges, leaves, and what one rather feels. It swells slowly and deeply: steady noise is a machine.
Content_Wave Content_MakeGusts( uint32_t uSeed, uint32_t uGusts, float fSeconds, float fPitch )
{
    Content_Wave xWind;
    // The first row names the type and the braced rows take it over. All bands but the one at 2700
    // move with fPitch: 400 gives 400, 2320, 3520 and 200. Each takes the next seed for its noise,
    // yet all share the seeds of the two wavers, so the whole wind swells together.
    for ( const auto& [fBand, fSharpness, fLevel] : { std::tuple( fPitch, 1.5f, 1.0f ),
                                                      { 5.8f * fPitch, 4.7f, 0.11f },
                                                      { 8.8f * fPitch, 4.7f, 0.07f },
                                                      { 2700.0f, 0.6f, 0.12f },
                                                      { 0.5f * fPitch, 0.6f, 0.5f } } )
        xWind.Add( Content_FilterLoop( Content_Wave::Noise( fSeconds, ++uSeed ), fBand, fSharpness )
                       .Waver( uGusts, 0.45f, 0.8f )
                       .Waver( uGusts + 1, 1.4f, 0.45f ),
                   0, fLevel );
    return xWind;
}

// A small bell: a low one is taken for music. Each partial is two tones that beat, for no bell is quite round.
Content_Wave Content_MakeBell( uint32_t uSeed )
{
    struct Partial
    {
        float m_fTimesPrime, m_fLevel, m_fHalfLife;
    };
    constexpr Partial PARTIALS[] = { { 0.5f, 0.35f, 1.8f },   { 1, 0.6f, 0.9f },      { 1.19f, 0.8f, 0.8f },
                                     { 1.5f, 0.3f, 0.45f },   { 2, 1, 0.55f },        { 2.51f, 0.35f, 0.3f },
                                     { 2.66f, 0.35f, 0.28f }, { 3.01f, 0.5f, 0.25f }, { 4.17f, 0.4f, 0.16f },
                                     { 5.43f, 0.25f, 0.1f },  { 6.8f, 0.15f, 0.06f } };
    constexpr float PRIME = 466, SWING = 1.8f, SECONDS = 9.5f, DIES_AWAY = 2.5f;
    Content_Random xRandom( uSeed );
    Content_Wave xStroke = Content_MakeHiss( uSeed, 3000, 0.7f, 0.004f ).Normalise( 0.3f );
    for ( const auto& [fTimesPrime, fLevel, fHalfLife] : PARTIALS )
    {
        // The second tone lies this much higher, so the pair swells and sinks once in 0.9 to 2.5
        // seconds. Each has half the level, and together they reach fLevel.
        const float fPitch = PRIME * fTimesPrime, fBeat = xRandom.Between( 0.4f, 1.1f );
        xStroke.Add( Content_MakeThump( fPitch, fPitch, fHalfLife ), 0, fLevel / 2 )
            .Add( Content_MakeThump( fPitch + fBeat, fPitch + fBeat, fHalfLife ), 0, fLevel / 2 );
    }
    Content_Wave xPeal( SECONDS );
    // Strokes fall at 0, 1.8, 3.6 and 5.4 seconds. A fifth at 7.2 would begin inside the fade,
    // which starts at 7.
    for ( int i = 0; float( i ) * SWING < SECONDS - DIES_AWAY; ++i )
        xPeal.Add( xStroke, SWING * float( i ), i % 2 ? 0.85f : 1 );
    // The deepest partial of the last stroke still rings at 9.5 seconds, so the end has to be
    // faded, and the cut must come first to say where the end is.
    return xPeal.Cut( SECONDS ).Fade( 0, DIES_AWAY ).Reverberate( 1, 0.15f );
}

Content_Wave Content_MakeCrow( uint32_t uSeed )
{
    constexpr Throat THROAT = { 0.45f, 0.05f, { 1800, 3240, 4860 }, { 1, 0.6f, 0.3f }, 4 };
    const auto fnGetPitch = []( float f ) {
        // Starts at 408, stands at 480 halfway and sinks to 360. Outside 0 to 1 the sine is
        // negative and its root is not a number.
        return 480 * ( 0.85f + 0.2f * std::sqrt( std::sin( Mireo_Maths::Pi * f ) ) - 0.1f * f );
    };
    const auto fnGetLevel = []( float f ) { return std::min( 1.0f, 10 * f ) * std::pow( 1 - f, 0.3f ); };
    Content_Wave xCaws;
    // Normalise comes before Overdrive, so each caw is driven equally hard whatever its noise
    // gave. At 0.36 seconds each and 0.6 apart they leave 0.24 of quiet.
    for ( int i = 0; i < 3; ++i )
        xCaws.Add( Outdoors_MakeCall( uSeed + i, 0.36f, THROAT, fnGetPitch, fnGetLevel )
                       .Fade( 0.01f, 0.06f )
                       .Normalise( 1 )
                       .Overdrive( 2.5f ),
                   0.6f * float( i ) );
    return xCaws.Reverberate( 0.9f, 0.1f );
}

Content_Wave Content_MakeBark( uint32_t uSeed )
{
    constexpr Throat THROAT = { 0.11f, 0.055f, { 1160, 2320, 4180 }, { 1, 0.65f, 0.33f }, 1.9f };
    Content_Random xRandom( uSeed );
    Content_Wave xBarks;
    float fTime = 0;
    for ( int i = 0; i < 4; ++i )
    {
        const float fHighest = 790 * xRandom.Between( 0.95f, 1.05f );
        // Climbs from 0.35 of the highest pitch to all of it in the first quarter, then sinks to
        // 0.62: 790 gives 277, 790 and 490. Both branches give 1 at 0.25, so the pitch does not
        // jump there.
        const auto fnGetPitch = [=]( float f ) {
            return fHighest * ( f < 0.25f ? 0.35f + 0.65f * std::sin( 2 * Mireo_Maths::Pi * f )
                                          : 1 - 0.38f * std::pow( ( f - 0.25f ) / 0.75f, 1.5f ) );
        };
        const auto fnGetLevel = []( float f ) { return std::min( 1.0f, 20 * f ) * std::exp( -1.75f * f ); };
        xBarks.Add( Outdoors_MakeCall( uSeed + i, 0.1f, THROAT, fnGetPitch, fnGetLevel )
                        .Fade( 0.003f, 0.04f )
                        .Normalise( 1 )
                        .Overdrive( 1.25f ),
                    fTime );
        fTime += 0.47f * xRandom.Between( 0.9f, 1.1f );
    }
    return xBarks.Reverberate( 0.8f, 0.13f );
}

// A tone that is squeezed out of it, unsteady and breaking up, as it swings there and back.
Content_Wave Content_MakeSqueak( uint32_t uSeed )
{
    constexpr float LOWEST = 1526, HIGHEST = 2077, SHAKES = 0.08f, SHAKES_PER_SECOND = 71, STUTTERS = 0.36f, HISS = 0.06f,
                    SWING = 0.75f;
    constexpr float OVERTONES[] = { 1, 0.56f, 0.31f, 0.18f, 0.1f };
    Content_Random xRandom( uSeed );
    Content_Wave xSqueak;
    for ( int iSwing = 0; iSwing < 2; ++iSwing )
    {
        const float fSeconds = 0.5f * xRandom.Between( 0.8f, 1.2f ), fPitch = LOWEST * xRandom.Between( 0.92f, 1.08f );
        // Two swings use four seeds: the shakes take uSeed and uSeed + 1, the stutters the two
        // after. With only 1 added, the second swing would shake to the noise by which the first
        // had stuttered.
        const Content_Noise xShakes{ uSeed + iSwing }, xStutters{ uSeed + iSwing + 2 };
        float fTurns = 0;
        const Content_Wave xTone = Content_Wave::Noise( fSeconds, uSeed + iSwing ).Change( [&]( float fTime, float fNoise ) {
            // Goes 0, 1, 0 over the tone, and both pitch and loudness follow it: the pitch climbs
            // by 2077 / 1526, or 1.36 times, and comes back.
            const float fSwell = std::sin( Mireo_Maths::Pi * fTime / fSeconds );
            fTurns += fPitch * std::pow( HIGHEST / LOWEST, fSwell ) *
                      ( 1 + SHAKES * ( 2 * xShakes.Smooth( fTime * SHAKES_PER_SECOND, 0 ) - 1 ) ) / Content_Wave::RATE;
            float fSample = 0;
            for ( int i = 0; i < int( std::size( OVERTONES ) ); ++i )
                fSample += OVERTONES[i] * std::sin( 2 * Mireo_Maths::Pi * fTurns * float( i + 1 ) + float( i + 1 ) );
            fSample *= 1 - STUTTERS * xStutters.Smooth( fTime * 45, 0 );
            return ( fSample + HISS * fNoise ) * std::sqrt( fSwell );
        } );
        xSqueak.Add( xTone, SWING * float( iSwing ), xRandom.Between( 0.6f, 1 ) );
    }
    return xSqueak.Reverberate( 0.4f, 0.12f );
}

// It rolls for as long as it covers a shot, and so deep that one understands what is said meanwhile.
Content_Wave Content_MakeThunder( uint32_t uSeed )
{
    constexpr float ROLLS = 4, BRIGHTEST = 2500;
    Content_Random xRandom( uSeed );
    Content_Wave xThunder = Content_MakeExplosion( uSeed, BRIGHTEST );
    for ( float fTime = 0.2f; fTime < ROLLS; fTime += xRandom.Between( 0.15f, 0.45f ) )
    {
        const float fAway = fTime / ROLLS;
        // Rolls lie at least 0.15 seconds apart, so their seeds differ by about 15 or more, while
        // an explosion uses two in a row: no roll repeats another's noise. Halfway the brightness
        // is 380 and the level 0.6.
        xThunder.Add( Content_MakeExplosion( uSeed + uint32_t( 100 * fTime ), std::lerp( 500.0f, 260.0f, fAway ) ), fTime,
                      std::lerp( 0.75f, 0.45f, fAway ) );
    }
    return xThunder.LowPass( BRIGHTEST );
}
