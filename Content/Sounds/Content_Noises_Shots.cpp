// Shots, blasts, and what they strike.

#include "Sounds/Content_Noises.h"

#include "Core/Mireo_Maths.h"
#include "Toolkit/Content_Noise.h"

#include <cmath>

// Normalise comes last, so a caller's level for the tail holds whatever the filter and the decay
// took away.
static Content_Wave Content_Shots_MakeTail( uint32_t uSeed, float fSeconds, float fPitch, float fHalfLife, float fFadesIn )
{
    return Content_Wave::Noise( fSeconds, uSeed )
        .BandPass( fPitch, 0.5f )
        .Decay( 0, fHalfLife )
        .Fade( fFadesIn, 0.2f )
        .Normalise( 1 );
}

static Content_Wave Content_Shots_Make( uint32_t uSeed, float fWeight, float fTailLevel )
{
    // A shot uses this seed and the two after it. Unscrambled, shots 7 and 8 would share two of
    // their three noises.
    uSeed = Content_Scramble( uSeed );
    Content_Random xRandom( uSeed );
    Content_Wave xShot = Content_MakeHiss( uSeed, 2500, 0.5f, 0.002f, 0.0002f ).Normalise( 0.53f );
    // Weight makes the body deeper and longer: 1 gives 550 and 21 ms, 4 gives 275 and 84 ms. It
    // must be above zero.
    xShot.Add( Content_MakeHiss( uSeed + 1, 550 / std::sqrt( fWeight ), 0.6f, 0.021f * fWeight, 0.0005f ) )
        .Add( Content_MakeThump( 150, 45, 0.02f * fWeight ), 0, 0.05f )
        .Normalise( 1 )
        .Overdrive( 4.5f );
    Content_Wave xTail = Content_Shots_MakeTail( uSeed + 2, 1.8f * fWeight, 1270, 0.18f * fWeight, 0.02f );
    // The tail joins after Overdrive, which would lift so weak a sound towards the blast. It joins
    // while still bright: the LowPass below changes xTail itself, so only the three echoes are
    // dull. In the other order the tail would be dull too.
    xShot.Add( xTail, 0.012f, fTailLevel );
    xTail.LowPass( 900 );
    // Even with 15 percent of play the echoes keep their order: the first has come by 0.15
    // seconds, the second falls between 0.2 and 0.28, the third not before 0.34.
    for ( const auto& [fAfter, fLevel] : { std::pair( 0.13f, 0.3f ), { 0.24f, 0.2f }, { 0.41f, 0.15f } } )
        xShot.Add( xTail, fAfter * xRandom.Between( 0.85f, 1.15f ), fTailLevel * fLevel );
    return xShot.Reverberate( 0.7f * fWeight, 0.05f );
}

// The tail is 30 dB weaker than the blast, but bright and long: it tells how large the land is.
Content_Wave Content_MakeShot( uint32_t uSeed, float fWeight )
{
    return Content_Shots_Make( uSeed, fWeight, 0.034f );
}

// The next shot cuts it off, so its tail must be heard at once.
Content_Wave Content_MakeShotOfBurst( uint32_t uSeed, float fWeight )
{
    // 0.2 is 14 dB below the blast, and nearly six times the tail of a single shot.
    return Content_Shots_Make( uSeed, fWeight, 0.2f );
}

// Its roar is short: a longer or more even one is surf. The echo, which is a sound of its own, gives it size.
Content_Wave Content_MakeBlast( uint32_t uSeed )
{
    // Overdrive makes overtones of its own, so LowPass has to follow it. The tail joins between
    // the two and is not driven.
    return Content_MakeHiss( uSeed, 1500, 0.4f, 0.004f, 0.0003f )
        .Normalise( 0.45f )
        .Add( Content_MakeHiss( uSeed + 1, 265, 0.5f, 0.043f, 0.004f ) )
        .Add( Content_MakeThump( 80, 25, 0.03f ), 0, 0.45f )
        .Normalise( 1 )
        .Overdrive( 2.7f )
        .Add( Content_Shots_MakeTail( uSeed + 2, 2.2f, 185, 0.25f, 0.03f ), 0.03f, 0.065f )
        .LowPass( 6000 )
        .Reverberate( 0.8f, 0.08f );
}

Content_Wave Content_MakeExplosion( uint32_t uSeed, float fBrightness )
{
    // Nothing is normalised before Overdrive, so the three levels also set how hard it is driven:
    // raising one changes the distortion and not just the balance.
    return Content_MakeHiss( uSeed, 1400, 0.4f, 0.05f )
        .Add( Content_MakeHiss( uSeed + 1, 110, 0.6f, 0.3f, 0.01f ), 0, 1.3f )
        .Add( Content_MakeThump( 90, 22, 0.14f ) )
        .Overdrive( 3 )
        .LowPass( fBrightness )
        .Reverberate( 0.8f, 0.3f );
}

// Of hits on what is hard every fourth glances off.
static bool Shots_FliesOn( uint32_t uSeed )
{
    // The seed alone decides, so equal seeds give equal hits: 2, 6 and 10 fly on.
    return uSeed % 4 == 2;
}

// A sheet of another size for each seed: equal hits in a row are a telephone.
Content_Wave Content_MakeHitOnMetal( uint32_t uSeed )
{
    constexpr float OVERTONES[] = { 1, 1.61f, 2.27f, 2.9f, 3.74f, 4.9f, 6.1f };
    constexpr float HIGHEST = 10000;
    const float fPitch = 1270 * Content_Random( uSeed ).Between( 0.75f, 1.5f );
    Content_Wave xHit = Content_MakeHiss( uSeed, 2000, 0.6f, 0.006f, 0.0003f );
    float fLevel = 0.16f;
    // The overtones must stand in rising order, for the loop stops at the first that is too high.
    // Pitches run from about 950 to 1905; above 1639 the last overtone, 6.1 times the pitch, is
    // left out.
    for ( int i = 0; i < int( std::size( OVERTONES ) ) && fPitch * OVERTONES[i] < HIGHEST; ++i, fLevel *= 0.85f )
    {
        const float fTone = fPitch * OVERTONES[i];
        xHit.Add( Content_MakeThump( fTone, fTone, 0.02f / ( 1 + 0.13f * float( i ) ) ), 0, fLevel );
    }
    return Shots_FliesOn( uSeed ) ? xHit.Add( Content_MakeRicochet( uSeed ), 0.01f, 0.3f ) : xHit;
}

Content_Wave Content_MakeHitOnStone( uint32_t uSeed )
{
    Content_Wave xHit = Content_MakeHiss( uSeed, 1500, 0.5f, 0.004f, 0.0003f );
    xHit.Add( Content_MakeGrains( uSeed + 1, { 60, 1500, 0.8f, 0.003f, 0.3f } ), 0.02f, 0.15f ); // splinters
    return Shots_FliesOn( uSeed ) ? xHit.Add( Content_MakeRicochet( uSeed ), 0.01f, 0.4f ) : xHit;
}

Content_Wave Content_MakeKnifeOnStone( uint32_t uSeed )
{
    return Content_MakeHiss( uSeed, 3200, 1.5f, 0.004f, 0.0003f )
        .Add( Content_MakeRing( 2100 * Content_Random( uSeed ).Between( 0.85f, 1.2f ), 0.02f ), 0, 0.3f )
        .Add( Content_MakeHiss( uSeed + 1, 4500, 0.8f, 0.03f, 0.01f ), 0.01f, 0.2f ); // it scrapes along
}

Content_Wave Content_MakeHitOnEarth( uint32_t uSeed )
{
    return Content_MakeHiss( uSeed, 450, 0.7f, 0.006f, 0.0003f )
        .Add( Content_MakeGrains( uSeed + 1, { 120, 900, 0.8f, 0.004f, 0.3f } ), 0.01f, 0.2f )
        .LowPass( 2500 );
}

Content_Wave Content_MakeImpact( uint32_t uSeed, float fPitch, float fSharpness )
{
    return Content_MakeHiss( uSeed, fPitch, fSharpness, 0.018f + 0.001f * fSharpness )
        .Add( Content_MakeHiss( uSeed + 1, 3 * fPitch, 0.8f, 0.004f ), 0, 0.6f )
        .Add( Content_MakeThump( 160, 60, 0.014f ), 0, 0.6f );
}

// It tumbles, and is short and never a clean tone: else it is a bird, or an alarm.
Content_Wave Content_MakeRicochet( uint32_t uSeed )
{
    constexpr float SECONDS = 0.45f, TURN = 2 * Mireo_Maths::Pi;
    Content_Random xRandom( uSeed );
    const float fPitch = xRandom.Between( 1800, 3000 ), fTumbles = xRandom.Between( 28, 45 );
    float fTurns = 0, fShake = 0;
    // The strike is added after the fade, which would otherwise swallow its first 30 ms.
    return Content_Wave( SECONDS )
        .Change( [&]( float fTime, float ) {
            const float fPast = fTime / SECONDS;
            // Falls to 0.3 of where it began: 3000 passes about 1614 at half time and nears 900 at
            // the end, wobbling by 4 percent either way as it tumbles.
            fTurns += fPitch * ( 1 - 0.7f * std::pow( fPast, 0.6f ) ) * ( 1 + 0.04f * std::sin( TURN * fTumbles * fTime ) ) /
                      Content_Wave::RATE;
            // The angle wanders by a random step of up to half a radian at each sample, and the
            // steps add up. This is what keeps the tone from being clean.
            fShake += xRandom.Between( -0.5f, 0.5f );
            return std::sin( TURN * fTurns + fShake ) * std::exp( -3.5f * fPast );
        } )
        .Fade( 0.03f, 0.2f )
        .Normalise( 0.5f )
        .Add( Content_MakeHiss( uSeed, 2200, 0.6f, 0.004f, 0.0003f ) );
}

Content_Wave Content_MakeWhiz( uint32_t uSeed )
{
    return Content_MakeHiss( uSeed, 4500, 0.5f, 0.0012f, 0.0001f )
        .Add( Content_MakeHiss( uSeed + 1, 2500, 1, 0.025f, 0.01f ), 0.004f, 0.2f ) // the air behind it
        .Reverberate( 0.3f, 0.1f );
}

// It howls deeper as it comes nearer. A clear whistle would be a bird.
Content_Wave Content_MakeIncomingShell( uint32_t uSeed )
{
    constexpr float SECONDS = 0.65f, FROM = 1350, TO = 420;
    const float fDetune = Content_Random( uSeed ).Between( 0.85f, 1.15f );
    float fTurns = 0;
    // The air grows with the square of time and the tone with time itself: halfway they stand at a
    // quarter and a half of their end. Level then sets the loudness of each.
    const auto fnApproach = [&]( float fTime, float fSample ) { return fSample * fTime * fTime; };
    return Content_Wave::Noise( SECONDS, uSeed )
        .LowPass( 280 )
        .Level( 1 )
        .Change( [&]( float fTime, float fAir ) {
            // Falls by equal ratios: 1350 at first, 753 halfway, 420 at the end, all times
            // fDetune.
            fTurns += fDetune * FROM * std::pow( TO / FROM, fTime / SECONDS ) / Content_Wave::RATE;
            return std::sin( 2 * Mireo_Maths::Pi * fTurns ) * ( 1 + 1.2f * fAir ) * fTime;
        } )
        .Level( 1 )
        .Add( Content_Wave::Noise( SECONDS, uSeed + 1 ).BandPass( 760, 0.5f ).Change( fnApproach ).Level( 1 ), 0, 0.3f )
        .Fade( 0.05f, 0.02f );
}

Content_Wave Content_MakeBurstTyre( uint32_t uSeed )
{
    return Content_MakeHiss( uSeed, 500, 0.6f, 0.012f, 0.0005f )
        .Add( Content_MakeHiss( uSeed + 1, 3000, 0.6f, 0.12f, 0.02f ), 0.01f, 0.25f )
        .Reverberate( 0.3f, 0.05f );
}

Content_Wave Content_MakeDebris( uint32_t uSeed, float fSeconds )
{
    Content_Random xRandom( uSeed );
    Content_Wave xDebris = Content_MakeHiss( uSeed, 300, 0.6f, fSeconds / 8, 0.01f );
    // About 20 pieces a second, each with a seed of its own, and weaker the later they fall: 0.7
    // at first, 0.35 halfway.
    for ( float fTime = 0; fTime < fSeconds; fTime += xRandom.Between( 0.01f, 0.09f ) )
        xDebris.Add( Content_MakeHiss( ++uSeed, xRandom.Between( 400, 2600 ), 2, 0.008f ), fTime,
                     0.7f * ( 1 - fTime / fSeconds ) );
    return xDebris;
}
