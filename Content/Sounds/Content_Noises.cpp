/*
 * Builds short sounds out of two simple parts: a thump, which is a tone that dies away, and a
 * hiss, which is a band of noise that does the same. Rings stack thumps, grains scatter hisses,
 * and the things further down add such parts at chosen times and levels, then finish with an echo
 * or close into a loop. Nothing is kept between calls: variation comes from the seed alone. Random
 * numbers are drawn from a stream in sequence, so a draw that is added, dropped or moved changes
 * every later one, and with it the sound that a seed stands for.
 */
#include "Sounds/Content_Noises.h"

#include "Core/Mireo_Maths.h"
#include "Toolkit/Content_Noise.h"

#include <cmath>

// Eight halvings leave 1/256 of the level, some 48 dB down, so the cut at the end is not heard.
static constexpr float NOISES_HALF_LIVES = 8; // after so many a sound is gone

Content_Wave Content_MakeThump( float fFromPitch, float fToPitch, float fHalfLife )
{
    return Content_Wave::Sweep( NOISES_HALF_LIVES * fHalfLife, fFromPitch, fToPitch ).Decay( 0.002f, fHalfLife );
}

// The attack is added to the length, so that the tail still gets its full eight half-lives.
// Normalise comes last because filter and decay both change the level; callers can then weigh
// hisses against each other by the level they pass to Add.
Content_Wave Content_MakeHiss( uint32_t uSeed, float fPitch, float fSharpness, float fHalfLife, float fAttack )
{
    const float fDetune = Content_Random( uSeed ).Between( 0.88f, 1.12f );
    return Content_Wave::Noise( fAttack + NOISES_HALF_LIVES * fHalfLife, uSeed )
        .BandPass( fPitch * fDetune, fSharpness )
        .Decay( fAttack, fHalfLife )
        .Normalise( 1 );
}

// Higher overtones are weaker and die sooner, both by their own ratio: with a half-life of 0.014 s
// the one at 2.76 has about 0.005 s and 0.36 of the level. A tone at or above half the sample rate
// would fold back as a false lower one, so it is left out; if even fPitch is that high, the wave
// stays empty.
Content_Wave Content_MakeRing( float fPitch, float fHalfLife )
{
    Content_Wave xRing;
    for ( const float fOvertone : { 1.0f, 2.76f, 5.4f } ) // those of a bar
    {
        if ( fPitch * fOvertone < Content_Wave::RATE / 2 )
        {
            xRing.Add( Content_MakeThump( fPitch * fOvertone, fPitch * fOvertone, fHalfLife / fOvertone ), 0, 1 / fOvertone );
        }
    }
    return xRing;
}

Content_Wave Content_MakeGrains( uint32_t uSeed, const Content_Grit& x )
{
    Content_Random xRandom( uSeed );
    uint32_t uGrain = Content_Scramble( uSeed ); // else the next seed would draw nearly the same ones
    Content_Wave xGrains;
    // The factor is centred on 1, so m_fPerSecond is about the mean rate while the gaps stay
    // irregular.
    for ( float fTime = 0; fTime < x.m_fSeconds; fTime += xRandom.Between( 0.1f, 1.9f ) / x.m_fPerSecond )
    {
        // Declared one after the other, these draws have a fixed order. As arguments of one call
        // they would not, and a seed could sound different with another compiler.
        const float fPitch = x.m_fPitch * xRandom.Between( 0.62f, 1.6f ),
                    fHalfLife = x.m_fHalfLife * xRandom.Between( 0.6f, 1.5f );
        // Rises from 0 at the start to 1 in the middle and falls again. fTime has to stay within
        // the length: pow with a fractional exponent gives NaN for a negative sine.
        const float fSwell = std::pow( std::sin( Mireo_Maths::Pi * fTime / x.m_fSeconds ), 0.7f );
        // The cube makes most grains faint and a few loud: a draw of 0.5 gives 0.125.
        xGrains.Add( Content_MakeHiss( ++uGrain, fPitch, x.m_fSharpness, fHalfLife, 0.0007f ), fTime,
                     fSwell * std::pow( xRandom.Between( 0.1f, 1 ), 3.0f ) );
    }
    return xGrains;
}

Content_Wave Content_MakeDrops( uint32_t uSeed, float fSeconds, int iPower )
{
    // copysign gives back the sign that abs took, so even powers work too. At power 5 a sample of
    // 0.9 becomes 0.59, but one of 0.5 only 0.03.
    return Content_Wave::Noise( fSeconds, uSeed ).Change( [=]( float, float fSample ) {
        return std::copysign( std::pow( std::abs( fSample ), float( iPower ) ), fSample );
    } );
}

Content_Wave Content_FilterLoop( const Content_Wave& xLoop, float fPitch, float fSharpness )
{
    constexpr float RINGS_FOR = 0.5f;
    const float fSeconds = xLoop.GetSeconds();
    // Works on a copy, so a caller can take several bands from one loop. The silence added behind
    // it gives the filter room to ring out, and Loop brings that tail back over the start, where
    // the filter had begun from rest.
    return Content_Wave( xLoop )
        .Add( Content_Wave( RINGS_FOR ), fSeconds )
        .BandPass( fPitch, fSharpness )
        .Loop( fSeconds )
        .Level( 1 );
}

Content_Wave Content_MakeKnock( uint32_t uSeed, float fPitch )
{
    return Content_MakeRing( fPitch, 0.014f )
        .Add( Content_MakeHiss( uSeed, 3 * fPitch, 2, 0.004f ), 0, 0.5f )
        .Reverberate( 0.2f, 0.15f );
}

Content_Wave Content_MakeChime( float fFirstPitch, float fSecondPitch )
{
    // The second note enters when the first has fallen to about 0.3 of its level.
    return Content_MakeRing( fFirstPitch, 0.04f )
        .Add( Content_MakeRing( fSecondPitch, 0.06f ), 0.07f )
        .Reverberate( 0.4f, 0.25f );
}

// The pane gives way, and its pieces fall.
Content_Wave Content_MakeShatter( uint32_t uSeed )
{
    constexpr float SECONDS = 0.8f, PIECES_PER_SECOND = 150, LOWEST = 3000, HIGHEST = 9000;
    Content_Random xRandom( uSeed );
    Content_Wave xShatter = Content_MakeHiss( uSeed, 4000, 0.6f, 0.02f, 0.0005f ).Normalise( 2 );
    for ( float fTime = 0; fTime < SECONDS; fTime += xRandom.Between( 0.1f, 1.9f ) / PIECES_PER_SECOND )
    {
        // Spreads the pitches evenly by interval, not by hertz: a draw of 0.5 gives about 5200,
        // not 6000.
        const float fPitch = LOWEST * std::pow( HIGHEST / LOWEST, xRandom.Between( 0, 1 ) );
        const float fLevel = std::pow( xRandom.Between( 0.2f, 1 ), 2.0f ) * ( 1 - fTime / SECONDS );
        const float fHalfLife = 0.02f * xRandom.Between( 0.4f, 1.6f );
        Content_Wave xPiece = Content_MakeHiss( ++uSeed, 6000, 0.7f, 0.0015f, 0.0002f ).Normalise( 0.4f );
        for ( const float fOvertone : { 1.0f, 1.63f, 2.31f } )
        {
            const float fTone = fPitch * fOvertone;
            if ( fTone < Content_Wave::RATE / 2 )
                xPiece.Add( Content_MakeThump( fTone, fTone, fHalfLife / fOvertone ), 0, 0.5f / fOvertone );
        }
        xShatter.Add( xPiece, fTime, fLevel );
    }
    return xShatter.Reverberate( 0.3f, 0.08f );
}

Content_Wave Content_MakeRustle( uint32_t uSeed, float fSeconds )
{
    // The two fades take 95 per cent of the length, so they never overlap.
    return Content_MakeDrops( uSeed, fSeconds, 5 )
        .BandPass( 2400, 0.5f )
        .Waver( uSeed, 20, 0.8f )
        .Fade( 0.4f * fSeconds, 0.55f * fSeconds );
}

// Two pieces of metal that meet.
static Content_Wave Content_Noises_MakeClick( uint32_t uSeed, float fPitch )
{
    Content_Random xRandom( uSeed );
    Content_Wave xClick = Content_MakeHiss( uSeed, fPitch, 0.7f, 0.0039f, 0.0003f );
    for ( const float fOvertone : { 0.6f, 0.88f, 1.25f, 1.54f, 2.34f } )
    {
        const float fTone = fPitch * fOvertone * xRandom.Between( 0.95f, 1.05f ),
                    fHalfLife = 0.009f * xRandom.Between( 0.6f, 1.2f );
        if ( fTone < Content_Wave::RATE / 2 )
            xClick.Add( Content_MakeThump( fTone, fTone, fHalfLife ), 0, 0.11f * xRandom.Between( 0.4f, 1 ) );
    }
    return xClick;
}

// Each part slides, strikes, and settles.
Content_Wave Content_MakeMechanism( uint32_t uSeed, int iClicks, float fPitch )
{
    Content_Random xRandom( uSeed );
    Content_Wave xMechanism;
    float fTime = 0;
    for ( int i = 0; i < iClicks; ++i )
    {
        // Scrambled for the same reason as in Content_MakeGrains: parts count upwards from here.
        const uint32_t uPart = Content_Scramble( uSeed ) + uint32_t( i );
        const float fClick = fPitch * xRandom.Between( 0.7f, 1.3f ), fSlides = xRandom.Between( 0.05f, 0.12f );
        xMechanism.Add( Content_Wave::Noise( fSlides, uPart )
                            .BandPass( 1.2f * fClick, 4 )
                            .Waver( uPart, 150, 0.9f )
                            .Fade( 0.3f * fSlides, 0.01f )
                            .Normalise( 0.4f ),
                        fTime );
        fTime += fSlides;
        xMechanism.Add( Content_Noises_MakeClick( uPart, fClick ), fTime, xRandom.Between( 0.5f, 1 ) );
        // Drawn in a statement of its own, since the next call draws a level as well. At most 0.06
        // s, it ends before the next part, which starts at least 0.1 s after the strike.
        const float fSettles = xRandom.Between( 0.02f, 0.06f );
        xMechanism.Add( Content_Noises_MakeClick( uPart + 1, 1.2f * fClick ), fTime + fSettles, xRandom.Between( 0.2f, 0.6f ) );
        fTime += xRandom.Between( 0.1f, 0.2f );
    }
    return xMechanism;
}

// Steel that slides in steel, and stops against wood: the long ways end in the louder blows.
Content_Wave Content_MakeBoltAction( uint32_t uSeed )
{
    struct Part
    {
        float m_fSlides, m_fPitch, m_fLevel, m_fPause;
    };
    Content_Wave xBolt;
    float fTime = 0;
    // The blows fall at 0.03, 0.17, 0.34 and 0.41 s. One row has to name Part, for the list takes
    // its type from it.
    for ( const auto& [fSlides, fPitch, fLevel, fPause] : { Part{ 0.03f, 2600, 0.45f, 0.03f },
                                                            { 0.11f, 2100, 0.9f, 0.07f },
                                                            { 0.10f, 2700, 1.0f, 0.04f },
                                                            { 0.03f, 3000, 0.5f, 0 } } )
    {
        ++uSeed;
        xBolt.Add( Content_Wave::Noise( fSlides, uSeed )
                       .BandPass( 2.2f * fPitch, 1.5f )
                       .Waver( uSeed, 180, 0.8f )
                       .Fade( 0.5f * fSlides, 0.005f )
                       .Normalise( 0.35f * fLevel ),
                   fTime );
        fTime += fSlides;
        xBolt.Add( Content_Noises_MakeClick( uSeed, fPitch ), fTime, fLevel )
            .Add( Content_MakeHiss( uSeed, 420, 1.2f, 0.008f, 0.0005f ), fTime, 0.15f * fLevel ); // with more of it, it is a shot
        fTime += fPause;
    }
    return xBolt;
}

// Its butt strikes the ground, then its barrel, and all that is loose on it rattles.
Content_Wave Content_MakeFallingGun( uint32_t uSeed )
{
    constexpr float BARREL_AFTER = 0.12f;
    Content_Wave xGun = Content_MakeHiss( uSeed, 330, 0.8f, 0.01f, 0.0005f );
    xGun.Add( Content_Noises_MakeClick( uSeed, 1300 ), 0, 0.5f )
        .Add( Content_MakeHiss( uSeed + 1, 500, 0.8f, 0.008f, 0.0005f ), BARREL_AFTER, 0.6f )
        .Add( Content_Noises_MakeClick( uSeed + 1, 2200 ), BARREL_AFTER, 0.55f );
    // Three rattles, at 0.17, 0.22 and 0.27 s, with a level of 1/4, 1/8 and 1/12.
    for ( int i = 0; i < 3; ++i )
        xGun.Add( Content_Noises_MakeClick( uSeed + 2 + uint32_t( i ), 3200 ), BARREL_AFTER + 0.05f * float( i + 1 ),
                  0.25f / float( i + 1 ) );
    return xGun;
}

// It jumps, ever faster.
Content_Wave Content_MakeShellCase( uint32_t uSeed )
{
    Content_Random xRandom( uSeed );
    Content_Wave xCase;
    float fTime = 0, fPause = 0.13f, fLevel = 1;
    for ( int i = 0; i < 5; ++i )
    {
        Content_Wave xJump = Content_MakeHiss( uSeed + i, 5000, 0.7f, 0.0015f, 0.0002f ).Normalise( 0.18f );
        // The tones stay within 3 per cent, so that all jumps belong to one case. They are not
        // checked against half the sample rate: the highest reaches about 8500 Hz.
        for ( const float fTone : { 4420.0f, 5790.0f, 8260.0f } )
        {
            const float fPitch = fTone * xRandom.Between( 0.97f, 1.03f ), fHalfLife = 0.035f * xRandom.Between( 0.4f, 1 );
            xJump.Add( Content_MakeThump( fPitch, fPitch, fHalfLife ), 0, xRandom.Between( 0.1f, 0.5f ) );
        }
        xCase.Add( xJump, fTime, fLevel );
        fTime += fPause;
        // The second jump comes at 0.13 s, the third between 0.195 and 0.228 s.
        fPause *= xRandom.Between( 0.5f, 0.75f );
        fLevel *= 0.6f;
    }
    return xCase;
}

// A latch, the panel, and the latch again.
Content_Wave Content_MakeDoor( uint32_t uSeed )
{
    return Content_MakeHiss( uSeed, 1800, 1, 0.004f, 0.0005f )
        .Normalise( 0.45f )
        .Add( Content_MakeHiss( uSeed + 1, 248, 0.8f, 0.02f, 0.002f ), 0.035f )
        .Add( Content_MakeHiss( uSeed + 2, 2600, 1, 0.004f, 0.0005f ), 0.05f, 0.3f )
        .Reverberate( 0.25f, 0.15f );
}

Content_Wave Content_MakeTicking()
{
    const auto fnMakeTick = []( uint32_t uSeed ) {
        return Content_MakeHiss( uSeed, 2600, 2, 0.002f, 0.0003f )
            .Add( Content_MakeHiss( uSeed + 1, 4200, 3, 0.0015f, 0.0003f ), 0.018f, 0.4f );
    };
    // Two slightly different ticks, half a second apart, in a loop of exactly one second. The
    // seeds are fixed, so the result is the same at every call.
    return fnMakeTick( 7200 ).Add( fnMakeTick( 7201 ), 0.5f ).Loop( 1 );
}

// It swells with every stride: a steady hiss would sound like a fault.
Content_Wave Content_MakeClothInMotion( uint32_t uSeed )
{
    constexpr int STRIDES = 7;
    constexpr float STRIDE_SECONDS = 0.38f;
    Content_Wave xCloth;
    // Multiplying gives each seed seven of its own: 1 uses 7 to 13, 2 uses 14 to 20. A rustle
    // lasts 0.456 s and overlaps the next stride; the last one runs past the end, and Loop carries
    // it over to the start.
    for ( int i = 0; i < STRIDES; ++i )
        xCloth.Add( Content_MakeRustle( uSeed * STRIDES + i, 1.2f * STRIDE_SECONDS ), float( i ) * STRIDE_SECONDS );
    return xCloth.Loop( STRIDES * STRIDE_SECONDS );
}
