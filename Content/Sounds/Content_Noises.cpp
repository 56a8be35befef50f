#include "Sounds/Content_Noises.h"

#include "Core/Mireo_Maths.h"
#include "Toolkit/Content_Noise.h"

static constexpr float NOISES_HALF_LIVES = 8; // after so many a sound is gone

Content_Wave Content_MakeThump( float fFromPitch, float fToPitch, float fHalfLife )
{
    return Content_Wave::Sweep( NOISES_HALF_LIVES * fHalfLife, fFromPitch, fToPitch ).Decay( 0.002f, fHalfLife );
}

Content_Wave Content_MakeHiss( uint32_t uSeed, float fPitch, float fSharpness, float fHalfLife, float fAttack )
{
    const float fDetune = Content_Random( uSeed ).Between( 0.88f, 1.12f );
    return Content_Wave::Noise( fAttack + NOISES_HALF_LIVES * fHalfLife, uSeed )
        .BandPass( fPitch * fDetune, fSharpness )
        .Decay( fAttack, fHalfLife )
        .Normalise( 1 );
}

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

Content_Wave Content_MakeBell( uint32_t uSeed )
{
    constexpr float PITCH = 294, SWING = 1.1f; // seconds
    Content_Wave xStroke = Content_MakeHiss( uSeed, 2400, 2, 0.006f ).Normalise( 0.5f ), xPeal;
    for ( const float fPartial : { 0.5f, 1.0f, 1.2f, 1.5f, 2.0f, 2.67f, 4.0f } ) // the hum, the minor third, the nominal ...
        xStroke.Add( Content_MakeThump( PITCH * fPartial, PITCH * fPartial, 0.4f / std::max( fPartial, 1.0f ) ), 0, 0.4f );
    for ( int i = 0; i < 4; ++i )
        xPeal.Add( xStroke, SWING * float( i ), i % 2 ? 0.85f : 1 );
    return xPeal;
}

Content_Wave Content_MakeKnock( uint32_t uSeed, float fPitch )
{
    return Content_MakeRing( fPitch, 0.014f )
        .Add( Content_MakeHiss( uSeed, 3 * fPitch, 2, 0.004f ), 0, 0.5f )
        .Reverberate( 0.2f, 0.15f );
}

Content_Wave Content_MakeChime( float fFirstPitch, float fSecondPitch )
{
    return Content_MakeRing( fFirstPitch, 0.04f )
        .Add( Content_MakeRing( fSecondPitch, 0.06f ), 0.07f )
        .Reverberate( 0.4f, 0.25f );
}

Content_Wave Content_MakeShot( uint32_t uSeed, float fWeight )
{
    return Content_MakeHiss( uSeed, 3200, 0.5f, 0.006f, 0.0002f )
        .Add( Content_MakeHiss( uSeed + 1, 650 / std::sqrt( fWeight ), 0.6f, 0.035f * fWeight ) )
        .Add( Content_MakeThump( 170, 40, 0.03f * fWeight ), 0, 0.8f )
        .Overdrive( 3 )
        .Add( Content_MakeHiss( uSeed + 2, 320, 0.7f, 0.13f * fWeight, 0.06f ), 0.03f, 0.2f ) // rolls round the hills
        .Reverberate( 0.7f * fWeight, 0.25f );
}

Content_Wave Content_MakeExplosion( uint32_t uSeed, float fBrightness )
{
    return Content_MakeHiss( uSeed, 1400, 0.4f, 0.05f )
        .Add( Content_MakeHiss( uSeed + 1, 110, 0.6f, 0.3f, 0.01f ), 0, 1.3f )
        .Add( Content_MakeThump( 90, 22, 0.14f ) )
        .Overdrive( 3 )
        .LowPass( fBrightness )
        .Reverberate( 0.8f, 0.3f );
}

Content_Wave Content_MakeRicochet( uint32_t uSeed )
{
    const float fPitch = Content_Random( uSeed ).Between( 2600, 4200 );
    return Content_MakeThump( fPitch, fPitch / 4, 0.07f )
        .Change( []( float fTime, float fSample ) { return fSample * ( 0.4f + 0.2f * std::sin( fTime * 700 ) ); } ) // it tumbles
        .Add( Content_MakeHiss( uSeed, 2500, 1, 0.008f ) );
}

Content_Wave Content_MakeImpact( uint32_t uSeed, float fPitch, float fSharpness )
{
    return Content_MakeHiss( uSeed, fPitch, fSharpness, 0.018f + 0.001f * fSharpness )
        .Add( Content_MakeHiss( uSeed + 1, 3 * fPitch, 0.8f, 0.004f ), 0, 0.6f )
        .Add( Content_MakeThump( 160, 60, 0.014f ), 0, 0.6f );
}

Content_Wave Content_MakeShatter( uint32_t uSeed )
{
    Content_Random xRandom( uSeed );
    Content_Wave xShatter = Content_MakeHiss( uSeed, 5000, 0.8f, 0.025f );
    for ( float fTime = 0; fTime < 0.45f; fTime += xRandom.Between( 0.01f, 0.07f ) )
    {
        xShatter.Add( Content_MakeRing( xRandom.Between( 2200, 6500 ), 0.02f ), fTime, 0.5f - fTime );
    }
    return xShatter;
}

Content_Wave Content_MakeSplash( uint32_t uSeed )
{
    Content_Random xRandom( uSeed );
    Content_Wave xSplash = Content_MakeHiss( uSeed, 1800, 0.7f, 0.05f, 0.012f );
    for ( float fTime = 0.02f; fTime < 0.25f; fTime += xRandom.Between( 0.02f, 0.07f ) )
    {
        const float fBubble = xRandom.Between( 400, 1100 );
        xSplash.Add( Content_MakeThump( fBubble, 2 * fBubble, 0.009f ), fTime, 0.3f );
    }
    return xSplash;
}

Content_Wave Content_MakeStep( uint32_t uSeed, float fPitch, float fSharpness )
{
    return Content_MakeHiss( uSeed, fPitch, fSharpness, 0.014f, 0.004f ) // the heel, then the sole
        .Add( Content_MakeThump( 110, 60, 0.014f ), 0, 0.7f )
        .Add( Content_MakeHiss( uSeed + 1, 1.5f * fPitch, fSharpness, 0.02f, 0.012f ), 0.06f, 0.45f );
}

static Content_Wave& Content_Noises_Flutter( Content_Wave&& xWave, uint32_t uSeed, float fPerSecond )
{
    return xWave.Change(
        [=]( float fTime, float fSample ) { return fSample * Content_Noise{ uSeed }.Smooth( fTime * fPerSecond, 0 ); } );
}

Content_Wave Content_MakeRustle( uint32_t uSeed, float fSeconds )
{
    return Content_Noises_Flutter( Content_Wave::Noise( fSeconds, uSeed ), uSeed, 26 )
        .BandPass( 1900, 0.7f )
        .Fade( fSeconds * 0.3f, fSeconds * 0.6f );
}

Content_Wave Content_MakeMechanism( uint32_t uSeed, int iClicks, float fPitch )
{
    Content_Random xRandom( uSeed );
    Content_Wave xMechanism;
    for ( int i = 0; i < iClicks; ++i )
    {
        const float fTime = float( i ) * 0.15f + xRandom.Between( 0, 0.04f ), fClick = fPitch * xRandom.Between( 0.7f, 1.3f );
        xMechanism.Add( Content_MakeHiss( uSeed + i, 2 * fClick, 2, 0.006f, 0.03f ), fTime, 0.2f ); // slides home
        xMechanism.Add( Content_MakeHiss( uSeed + i, fClick, 5, 0.008f ).Add( Content_MakeRing( fClick, 0.008f ), 0, 0.3f ),
                        fTime + 0.035f );
    }
    return xMechanism;
}

// Gives a buzz or a hiss the colour of a mouth that is half open.
static Content_Wave Content_Noises_Speak( Content_Wave xSource, float fPitch )
{
    Content_Wave xVowel = Content_Wave( xSource ).BandPass( fPitch, 5 );
    return xVowel.Add( Content_Wave( xSource ).BandPass( 1.8f * fPitch, 6 ), 0, 0.6f )
        .Add( xSource.BandPass( 2500, 7 ), 0, 0.2f );
}

Content_Wave Content_MakeVoice( uint32_t uSeed, float fSeconds, float fPitch )
{
    float fPhase = 0;
    Content_Wave xBuzz = Content_Wave::Noise( fSeconds, uSeed ).Change( [&]( float fTime, float fNoise ) {
        const float fWaver = 0.2f * Content_Noise{ uSeed }.Smooth( fTime * 30, 0 );
        fPhase = std::fmod( fPhase + fPitch * ( 1.1f + fWaver - 0.5f * fTime / fSeconds ) / Content_Wave::RATE, 1.0f );
        return fPhase - 0.5f + 0.25f * fNoise;
    } );
    return Content_Noises_Speak( xBuzz, Content_Random( uSeed ).Between( 520, 720 ) ).Fade( 0.025f, fSeconds * 0.7f );
}

Content_Wave Content_MakeRush( uint32_t uSeed, float fPitch, float fSharpness )
{
    constexpr float SECONDS = 3, OVERLAP = 0.5f;
    return Content_Wave::Noise( SECONDS + OVERLAP, uSeed )
        .BandPass( fPitch, fSharpness )
        .Change( []( float fTime, float fSample ) { // where the ends overlap it is their powers that add up
            return fSample * std::sqrt( std::clamp( std::min( fTime, SECONDS + OVERLAP - fTime ) / OVERLAP, 0.0f, 1.0f ) );
        } )
        .Loop( SECONDS );
}

Content_Wave Content_MakeTicking()
{
    return Content_MakeRing( 2100, 0.004f ).Add( Content_MakeRing( 1700, 0.004f ), 0.5f ).Loop( 1 );
}

Content_Wave Content_MakeWhiz( uint32_t uSeed )
{
    const float fPitch = Content_Random( uSeed ).Between( 2400, 3800 );
    return Content_MakeHiss( uSeed, fPitch, 3, 0.012f, 0.05f )
        .Add( Content_MakeHiss( uSeed + 1, fPitch / 2, 3, 0.025f, 0.02f ), 0.04f, 0.7f )
        .Add( Content_MakeHiss( uSeed + 2, 5000, 0.6f, 0.002f, 0.0002f ), 0.05f );
}

Content_Wave Content_MakeDebris( uint32_t uSeed, float fSeconds )
{
    Content_Random xRandom( uSeed );
    Content_Wave xDebris = Content_MakeHiss( uSeed, 300, 0.6f, fSeconds / NOISES_HALF_LIVES, 0.01f );
    for ( float fTime = 0; fTime < fSeconds; fTime += xRandom.Between( 0.01f, 0.09f ) )
        xDebris.Add( Content_MakeHiss( ++uSeed, xRandom.Between( 400, 2600 ), 2, 0.008f ), fTime,
                     0.7f * ( 1 - fTime / fSeconds ) );
    return xDebris;
}

Content_Wave Content_MakeEngine( uint32_t uSeed, int iStrokesPerSecond, float fBrightness )
{
    const float fStroke = 1.0f / float( iStrokesPerSecond ), fHalfLife = std::min( fStroke / 3, 0.04f );
    Content_Random xRandom( uSeed );
    Content_Wave xEngine;
    for ( int i = 0; i < iStrokesPerSecond; ++i )
    {
        xEngine.Add(
            Content_MakeThump( 110, 70, fHalfLife ).Add( Content_MakeHiss( uSeed + i, fBrightness, 0.8f, fHalfLife ), 0, 0.45f ),
            float( i ) * fStroke, xRandom.Between( 0.7f, 1 ) );
    }
    return xEngine.HighPass( 25 ).Loop( 1 );
}

Content_Wave Content_MakeStream( uint32_t uSeed )
{
    Content_Random xRandom( uSeed );
    Content_Wave xWater = Content_MakeRush( uSeed, 1100, 0.6f ).Normalise( 1 );
    const float fSeconds = xWater.GetSeconds();
    for ( float fTime = 0; fTime < fSeconds; fTime += xRandom.Between( 0.01f, 0.06f ) )
    {
        const float fBubble = xRandom.Between( 450, 1600 );
        xWater.Add( Content_MakeThump( fBubble, 2 * fBubble, 0.007f ), fTime, xRandom.Between( 0.1f, 0.45f ) );
    }
    return xWater.Loop( fSeconds );
}

// It swells with every stride: a steady hiss would sound like a fault.
Content_Wave Content_MakeClothInMotion( uint32_t uSeed )
{
    constexpr int STRIDES = 7;
    constexpr float STRIDE_SECONDS = 0.38f;
    Content_Wave xCloth;
    for ( int i = 0; i < STRIDES; ++i )
        xCloth.Add( Content_MakeRustle( uSeed * STRIDES + i, 1.2f * STRIDE_SECONDS ), float( i ) * STRIDE_SECONDS );
    return xCloth.Loop( STRIDES * STRIDE_SECONDS );
}

static Content_Wave Content_Noises_CallOutdoors( uint32_t uSeed, int iCalls, float fSeconds, float fPitch, float fInterval )
{
    Content_Wave xCalls;
    for ( int i = 0; i < iCalls; ++i )
        xCalls.Add( Content_MakeVoice( uSeed + i, fSeconds, fPitch ).Normalise( 1 ).Overdrive( 4 ), float( i ) * fInterval );
    return xCalls.Reverberate( 0.9f, 0.3f );
}

Content_Wave Content_MakeCrow( uint32_t uSeed )
{
    return Content_Noises_CallOutdoors( uSeed, 3, 0.3f, 520, 0.48f ).HighPass( 700 );
}

Content_Wave Content_MakeBark( uint32_t uSeed )
{
    return Content_Noises_CallOutdoors( uSeed, 2, 0.14f, 290, 0.33f ).LowPass( 1600 );
}

// It sticks and slips, ever faster, and once more as it swings back.
Content_Wave Content_MakeCreak( uint32_t uSeed )
{
    Content_Random xRandom( uSeed );
    Content_Wave xCreak;
    for ( const float fStart : { 0.0f, 0.75f } )
    {
        const float fPitch = xRandom.Between( 560, 760 );
        for ( float fTime = 0, fPause = 0.03f; fTime < 0.5f; fTime += fPause, fPause *= 0.96f )
            xCreak.Add( Content_MakeRing( fPitch * ( 1 + 0.5f * fTime ), 0.006f ), fStart + fTime,
                        0.4f + 0.6f * std::sin( fTime / 0.5f * Mireo_Maths::Deg180 ) );
    }
    return xCreak.BandPass( 1500, 0.7f ).Reverberate( 0.4f, 0.2f );
}

Content_Wave Content_MakeThunder( uint32_t uSeed )
{
    constexpr float SECONDS = 3;
    Content_Random xRandom( uSeed );
    Content_Wave xThunder = Content_MakeExplosion( uSeed, 900 );
    for ( float fTime = 0.2f; fTime < SECONDS - 0.8f; fTime += xRandom.Between( 0.15f, 0.45f ) )
        xThunder.Add( Content_MakeExplosion( uSeed + uint32_t( 100 * fTime ), 260 ), fTime, 0.9f - fTime / SECONDS );
    return xThunder.LowPass( 1200 );
}

Content_Wave Content_MakeSaw( uint32_t uSeed )
{
    constexpr float SECONDS = 6;
    constexpr int TEETH_A_SECOND = 64;
    Content_Wave xSaw;
    for ( float fTime = 0; fTime < SECONDS; ++fTime )
        xSaw.Add( Content_MakeEngine( uSeed, TEETH_A_SECOND, 2600 ), fTime );
    const Content_Wave xCut =
        Content_Wave::Noise( 0.6f * SECONDS, uSeed ).BandPass( 1900, 5 ).Fade( 0.5f, 0.8f ).Normalise( 0.8f );
    return xSaw.Normalise( 0.6f ).Add( xCut, 0.15f * SECONDS ).Loop( SECONDS );
}
