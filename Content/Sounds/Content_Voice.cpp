#include "Sounds/Content_Voice.h"

#include "Sounds/Content_Noises.h"

#include <flite/flite.h>

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <mutex>
#include <span>

extern "C" cst_voice* register_cmu_us_awb( const char* szFolder );
extern "C" cst_voice* register_cmu_us_rms( const char* szFolder );

// The model's samples without the silence around them.
static std::span<const int16_t> Voice_Trim( const cst_wave& xRead )
{
    constexpr int SILENCE = INT16_MAX / 100;
    const std::span<const int16_t> asRead( xRead.samples, size_t( xRead.num_samples ) );
    const auto fnIsHeard = []( int16_t s ) { return std::abs( int( s ) ) > SILENCE; };
    const auto pFirst = std::ranges::find_if( asRead, fnIsHeard );
    const auto pEnd = std::find_if( asRead.rbegin(), std::make_reverse_iterator( pFirst ), fnIsHeard ).base();
    return { pFirst, pEnd };
}

// Played faster, a voice comes from a smaller throat. What that does to its pace and pitch is undone beforehand.
Content_Wave Content_Speak( const Content_Speaker& xSpeaker, const std::string& xWords )
{
    constexpr float EDGE = 0.005f; // seconds
    const float fThroat = xSpeaker.m_fThroat;

    // The models keep their settings, and what they are reading, to themselves.
    static std::mutex s_xMutex;
    const std::lock_guard xLock( s_xMutex );
    static cst_voice* const s_apxModels[] = { register_cmu_us_awb( nullptr ), register_cmu_us_rms( nullptr ) };

    cst_voice* const pxModel = s_apxModels[xSpeaker.m_eModel];
    feat_set_float( pxModel->features, "duration_stretch", xSpeaker.m_fStretch * fThroat );
    if ( xSpeaker.m_fPitch > 0 )
    {
        feat_set_float( pxModel->features, "int_f0_target_mean", xSpeaker.m_fPitch / fThroat );
        feat_set_float( pxModel->features, "int_f0_target_stddev", xSpeaker.m_fMelody / fThroat );
    }
    std::srand( 1 ); // the models draw their breath from it: the same words give the same samples
    const std::unique_ptr<cst_wave, decltype( &delete_wave )> pxRead( flite_text_to_wave( xWords.c_str(), pxModel ),
                                                                      delete_wave );
    const std::span<const int16_t> asRead = Voice_Trim( *pxRead );

    size_t u = 0;
    return Content_Wave( float( asRead.size() ) / Content_Wave::RATE )
        .Change( [&]( float, float ) { return float( asRead[u++] ); } )
        .Resample( fThroat * float( pxRead->sample_rate ) / Content_Wave::RATE )
        .Fade( EDGE, EDGE )
        .Normalise( 1 );
}

// Who shouts is as loud in the middle of his voice as in his chest, and in each syllable; and the square answers.
Content_Wave Content_CallOut( const Content_Speaker& xSpeaker, const std::string& xWords )
{
    const Content_Wave xSpeech = Content_Speak( xSpeaker, xWords );
    return Content_Wave( xSpeech )
        .HighPass( 350 )
        .Add( Content_Wave( xSpeech ).BandPass( 1500, 0.7f ), 0, 1.2f )
        .Add( Content_Wave( xSpeech ).BandPass( 2900, 0.9f ) )
        .Normalise( 1 )
        .Overdrive( 2 )
        .LowPass( 5500 )
        .HighPass( 200 )
        .Reverberate( 0.6f, 0.07f )
        .Normalise( 1 )
        .Overdrive( 0.7f ); // it must be understood over music
}

// The models hardly stop for breath: so each sentence is read by itself.
Content_Wave Content_Narrate( const std::string& xWords )
{
    constexpr float BREATH = 0.4f, NEXT_PARAGRAPH = 0.5f; // seconds
    constexpr float LOUDNESS = 0.1f;
    Content_Wave xStory;
    for ( size_t uStart = 0, uEnd = 0; uStart < xWords.size(); uStart = uEnd )
    {
        uEnd = std::min( xWords.find_first_of( ".!?", uStart ), xWords.size() - 1 ) + 1;
        const float fPause = xStory.GetSeconds() == 0 ? 0 : BREATH + ( xWords[uStart] == '\n' ? NEXT_PARAGRAPH : 0 );
        xStory.Add( Content_Speak( CONTENT_NARRATOR_VOICE, xWords.substr( uStart, uEnd - uStart ) ).Level( LOUDNESS ),
                    xStory.GetSeconds() + fPause );
    }
    return xStory.HighPass( 70 ).Reverberate( 0.35f, 0.06f ).Normalise( 1 );
}

Content_Wave Content_SpeakByRadio( const Content_Speaker& xSpeaker, const std::string& xWords, uint32_t uSeed )
{
    constexpr float KEY_PRESSED = 0.02f, SPEAKS = 0.15f, TAIL = 0.07f; // seconds
    const Content_Wave xSpeech = Content_Speak( xSpeaker, xWords ).HighPass( 400 ).Normalise( 1 ).Overdrive( 2.5f );
    const float fEnd = SPEAKS + xSpeech.GetSeconds();
    return Content_Wave::Noise( fEnd + TAIL, uSeed )
        .Change( [=]( float fTime, float fSample ) { return fSample * ( fTime < fEnd ? 0.02f : 0.2f ); } )
        .Add( Content_MakeHiss( uSeed + 1, 1800, 1, 0.006f ), KEY_PRESSED, 0.5f )
        .Add( xSpeech, SPEAKS )
        .HighPass( 350 )
        .HighPass( 350 )
        .LowPass( 3400 )
        .LowPass( 3400 )
        .Normalise( 1 )
        .Overdrive( 1.5f );
}

Content_Wave Content_MakeCry( const Content_Speaker& xSpeaker, const std::string& xSound, float fLastPitch )
{
    Content_Wave xCry = Content_Speak( xSpeaker, xSound ).Resample( 1.1f, fLastPitch ).HighPass( 250 );
    xCry.Add( Content_Wave( xCry ).BandPass( 1300, 0.8f ) );
    return xCry.Normalise( 1 ).Overdrive( 3 ).LowPass( 5500 ).Fade( 0.004f, 0.4f * xCry.GetSeconds() ).Reverberate( 0.4f, 0.1f );
}

// Air in a mouth that is half open.
Content_Wave Content_MakeBreath( uint32_t uSeed, float fSeconds, float fPitch, float fSwells, float fDies )
{
    const Content_Wave xAir = Content_Wave::Noise( fSeconds, uSeed );
    return Content_Wave( xAir )
        .BandPass( fPitch, 5 )
        .Add( Content_Wave( xAir ).BandPass( 1.8f * fPitch, 6 ), 0, 0.6f )
        .Add( Content_Wave( xAir ).BandPass( 2500, 7 ), 0, 0.2f )
        .Fade( fSwells, fDies );
}
