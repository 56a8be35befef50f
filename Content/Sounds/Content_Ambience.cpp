/*
 * Makes the background loops out of nothing but calculation and writes each as a stereo WAV file.
 * A row of s_axAmbienceLoops names a steady air, an event and their measures; Ambience_Make lays
 * the air under both ears, strews the events over it, closes the loop and sets its level. Most
 * events are built from Ambience_MakeNote, a short gliding tone. They take their chances from one
 * generator per loop, so the order of the draws decides how a loop sounds.
 */
#include "Sounds/Content_Ambience.h"

#include "Content_Output.h"
#include "Core/Mireo_Maths.h"
#include "Media/Content_MovieWriter.h"
#include "Sounds/Content_Noises.h"
#include "Toolkit/Content_Noise.h"

#include <array>
#include <cmath>

namespace
{
// What passes over the land must not come round again too soon; what patters evenly may.
constexpr float AMBIENCE_SECONDS = 48, AMBIENCE_SHORT_SECONDS = 24;

// Its pitch goes from the first over the second to the third.
Content_Wave Ambience_MakeNote( float fSeconds, const std::array<float, 3>& afPitches, float fTrillsPerSecond = 0 )
{
    // The trill sways the pitch by 3 per cent either way. At 0 trills per second its sine stays 0
    // and the pitch is plain.
    constexpr float TURN = 2 * Mireo_Maths::Pi, TRILL = 0.03f, OVERTONE = 0.12f;
    float fTurns = 0;
    return Content_Wave( fSeconds ).Change( [&]( float fTime, float ) {
        const float fPast = fTime / fSeconds;
        // With 2400, 3600 and 2100 Hz the note is at 3000 after a quarter of its time, at 3600 in
        // the middle and at 2850 after three quarters.
        const float fPitch = fPast < 0.5f ? std::lerp( afPitches[0], afPitches[1], 2 * fPast )
                                          : std::lerp( afPitches[1], afPitches[2], 2 * fPast - 1 );
        // Turns are summed sample by sample, because a sine of pitch times time would jump about
        // while the pitch glides. The samples must therefore be visited in order.
        fTurns += fPitch * ( 1 + TRILL * std::sin( TURN * fTrillsPerSecond * fTime ) ) / Content_Wave::RATE;
        // The half sine starts and ends at zero, so notes don't click. Its power of 0.7 makes them
        // swell and fade faster and stay loud longer.
        return ( std::sin( TURN * fTurns ) + OVERTONE * std::sin( 2 * TURN * fTurns ) ) *
               std::pow( std::sin( Mireo_Maths::Pi * fPast ), 0.7f );
    } );
}

// Two notes, over and over.
Content_Wave Ambience_MakeTit( Content_Random& xRandom )
{
    const float fHigh = xRandom.Between( 4300, 5600 ), fLow = fHigh * xRandom.Between( 0.68f, 0.8f );
    Content_Wave xSong;
    // Zero counts too, so there are at least three pairs. Their starts are fixed by i, and going
    // backwards changes nothing in the sound.
    for ( int i = 2 + xRandom.Below( 4 ); i >= 0; --i )
    {
        xSong.Add( Ambience_MakeNote( 0.085f, { 0.95f * fHigh, fHigh, 0.97f * fHigh } ), 0.27f * float( i ) );
        // The low note begins 0.025 s after the high one has ended and is over at 0.22 s, which
        // leaves 0.05 s until the next pair.
        xSong.Add( Ambience_MakeNote( 0.11f, { 1.05f * fLow, fLow, 0.93f * fLow } ), 0.27f * float( i ) + 0.11f, 0.8f );
    }
    return xSong;
}

// A few slow notes, and a twitter.
Content_Wave Ambience_MakeBlackbird( Content_Random& xRandom )
{
    Content_Wave xSong;
    for ( int i = 4 + xRandom.Below( 3 ); i > 0; --i )
    {
        const float fPitch = xRandom.Between( 1900, 3200 ), fSeconds = xRandom.Between( 0.1f, 0.24f );
        const float fFrom = fPitch * xRandom.Between( 0.85f, 1.15f ), fTo = fPitch * xRandom.Between( 0.85f, 1.15f );
        const float fTrills = xRandom.Between( 18, 30 ), fPause = xRandom.Between( 0.02f, 0.08f );
        // Placed by the song's present end, so here, unlike in the tit's song, the notes must be
        // added in the order they are heard.
        xSong.Add( Ambience_MakeNote( fSeconds, { fFrom, fPitch, fTo }, fTrills ), xSong.GetSeconds() + fPause );
    }
    for ( int i = 0; i < 6; ++i )
    {
        const float fPitch = xRandom.Between( 4500, 7000 );
        xSong.Add( Ambience_MakeNote( 0.035f, { 1.2f * fPitch, fPitch, 0.85f * fPitch } ), xSong.GetSeconds() + 0.015f, 0.5f );
    }
    return xSong;
}

// Four in ten are tits, the others blackbirds. The echo comes last, over the whole song, and sets
// it at a distance.
Content_Wave Ambience_MakeBirdSong( Content_Random& xRandom )
{
    Content_Wave xSong = xRandom.Chance( 0.4f ) ? Ambience_MakeTit( xRandom ) : Ambience_MakeBlackbird( xRandom );
    return xSong.Reverberate( 0.8f, 0.2f );
}

Content_Wave Ambience_MakeCreak( Content_Random& xRandom )
{
    // The seed is drawn as well, so that the knocks differ in more than pitch.
    return Content_MakeKnock( uint32_t( xRandom.Between( 0, 1000 ) ), xRandom.Between( 140, 300 ) );
}

// The rocks answer.
Content_Wave Ambience_MakeChough( Content_Random& xRandom )
{
    const float fPitch = xRandom.Between( 2600, 3300 );
    Content_Wave xCalls;
    // At least one call. Each rises by half and falls below where it began, for 3000 Hz from 2400
    // over 3600 to 2100, and the quick trill roughens it.
    for ( int i = xRandom.Below( 3 ); i >= 0; --i )
        xCalls.Add( Ambience_MakeNote( 0.22f, { 0.8f * fPitch, 1.2f * fPitch, 0.7f * fPitch }, 45 ),
                    xCalls.GetSeconds() + xRandom.Between( 0.1f, 0.25f ) );
    return xCalls.Reverberate( 1.5f, 0.4f );
}

// High and short, with a splash: lower ones are ducks.
Content_Wave Ambience_MakeDrip( Content_Random& xRandom )
{
    const float fPitch = xRandom.Between( 1400, 3600 );
    // The pitch serves as the splash's seed too, which gives drops of different pitch different
    // splashes.
    return Content_MakeThump( fPitch, 1.25f * fPitch, 0.006f )
        .Add( Content_MakeHiss( uint32_t( fPitch ), 3500, 0.6f, 0.0015f, 0.0002f ), 0, 0.5f );
}

// Both ears have the same gusts, of different noise.
template <int iPITCH> Content_Wave Ambience_MakeWind( uint32_t uSeed, float fSeconds )
{
    // The pitch is a template argument so that each wind is a plain function with the two
    // parameters the table's pointer takes.
    return Content_MakeGusts( uSeed, 1, fSeconds, iPITCH );
}

// A loop's recipe. m_fSeconds is its length, m_fMeanPause the mean time in seconds from one
// event's start to the next; it must be above 0, or Ambience_Make would never get to the end.
struct Ambience_Loop
{
    const char* m_szFile;
    float m_fSeconds;
    Content_Wave ( *m_pfnMakeAir )( uint32_t uSeed, float fSeconds );
    Content_Wave ( *m_pfnMakeEvent )( Content_Random& ); // now and then, from anywhere between left and right
    float m_fMeanPause;
    float m_fLevel; // effective
};

// clang-format off
constexpr Ambience_Loop s_axAmbienceLoops[] =
{   // file                     seconds                 air                     event                pause  level
    { CONTENT_AMBIENCE_MORNING, AMBIENCE_SECONDS,       Ambience_MakeWind<135>, Ambience_MakeBirdSong, 2.5f, 0.014f },
    { CONTENT_AMBIENCE_ROOM,    AMBIENCE_SHORT_SECONDS, Ambience_MakeWind<110>, Ambience_MakeCreak,    5,    0.009f },
    { CONTENT_AMBIENCE_HEIGHTS, AMBIENCE_SECONDS,       Ambience_MakeWind<150>, Ambience_MakeChough,   9,    0.025f },
    { CONTENT_AMBIENCE_RAIN,    AMBIENCE_SHORT_SECONDS, Content_MakeRain,       Ambience_MakeDrip,     0.3f, 0.018f },
    { CONTENT_AMBIENCE_ROOF,    AMBIENCE_SHORT_SECONDS, Content_MakeRainOnRoof, Ambience_MakeCreak,    5,    0.014f },
};
// clang-format on

std::vector<uint8_t> Ambience_Make( const Ambience_Loop& x )
{
    // Matters only in proportion to the events' loudness of 0.15 to 0.6, since the level of the
    // whole is set at the end.
    constexpr float AIR = 0.15f;
    // Begun anew for each loop, so that a new row in the table leaves the other loops as they
    // were.
    Content_Random xRandom( 1 );
    Content_Wave xLeft = x.m_pfnMakeAir( 20, x.m_fSeconds ).Level( AIR ),
                 xRight = x.m_pfnMakeAir( 30, x.m_fSeconds ).Level( AIR );
    // The first event comes at once. With a mean pause of 2.5 s the next follow after 0.75 to 4.25
    // s, about 19 in 48 s. Events may overlap.
    for ( float fTime = 0; fTime < x.m_fSeconds; fTime += x.m_fMeanPause * xRandom.Between( 0.3f, 1.7f ) )
    {
        const Content_Wave xEvent = x.m_pfnMakeEvent( xRandom );
        const float fLoudness = xRandom.Between( 0.15f, 0.6f ), fPan = xRandom.Between( 0, 1 );
        // The two shares add up to the loudness: 0.4 at a pan of 0.25 gives 0.3 on the left and
        // 0.1 on the right.
        xLeft.Add( xEvent, fTime, fLoudness * ( 1 - fPan ) );
        xRight.Add( xEvent, fTime, fLoudness * fPan );
    }
    // An event near the end runs past the loop's length, and Loop brings the wave back to it. The
    // level is set afterwards, so that it holds for what is really heard.
    const std::vector<int16_t> asLeft = xLeft.Loop( x.m_fSeconds ).Level( x.m_fLevel ).GetSamples(),
                               asRight = xRight.Loop( x.m_fSeconds ).Level( x.m_fLevel ).GetSamples();
    return Content_MovieWriter::EncodeWav( Content_Wave::ToStereoAtDoubleRate( asLeft, asRight ) );
}
}

void Content_WriteAmbience( Content_Output& xOutput )
{
    for ( const Ambience_Loop& xLoop : s_axAmbienceLoops )
        xOutput.Write( xLoop.m_szFile, Ambience_Make( xLoop ) );
}
