#include "Sounds/Content_Noises.h"

#include "Core/Mireo_Maths.h"
#include "Toolkit/Content_Noise.h"

#include <cmath>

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

Content_Wave Content_MakeGrains( uint32_t uSeed, const Content_Grit& x )
{
    Content_Random xRandom( uSeed );
    uint32_t uGrain = Content_Scramble( uSeed ); // else the next seed would draw nearly the same ones
    Content_Wave xGrains;
    for ( float fTime = 0; fTime < x.m_fSeconds; fTime += xRandom.Between( 0.1f, 1.9f ) / x.m_fPerSecond )
    {
        const float fPitch = x.m_fPitch * xRandom.Between( 0.62f, 1.6f ),
                    fHalfLife = x.m_fHalfLife * xRandom.Between( 0.6f, 1.5f );
        const float fSwell = std::pow( std::sin( Mireo_Maths::Pi * fTime / x.m_fSeconds ), 0.7f );
        xGrains.Add( Content_MakeHiss( ++uGrain, fPitch, x.m_fSharpness, fHalfLife, 0.0007f ), fTime,
                     fSwell * std::pow( xRandom.Between( 0.1f, 1 ), 3.0f ) );
    }
    return xGrains;
}

Content_Wave Content_FilterLoop( const Content_Wave& xLoop, float fPitch, float fSharpness )
{
    constexpr float RINGS_FOR = 0.5f;
    const float fSeconds = xLoop.GetSeconds();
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
    return Content_MakeRing( fFirstPitch, 0.04f )
        .Add( Content_MakeRing( fSecondPitch, 0.06f ), 0.07f )
        .Reverberate( 0.4f, 0.25f );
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

Content_Wave Content_MakeTicking()
{
    return Content_MakeRing( 2100, 0.004f ).Add( Content_MakeRing( 1700, 0.004f ), 0.5f ).Loop( 1 );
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
