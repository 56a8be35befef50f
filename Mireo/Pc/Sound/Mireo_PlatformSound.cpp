/*
 * Turns the sound system's volumes, pans and reverb types into the units of Mireo_DirectSound, and
 * plays streams as movies of which the sound is wanted. A slot is free while it has no movie;
 * opening fills it, paused, and the calls that play, stop or move it work on that movie.
 * PlatformUpdate must keep coming, as it decodes the frames that are due and pauses a stream at
 * its end. Voices get their volume on a decibel curve, streams as a plain product of category and
 * stream volume.
 */
#include "Sound/Mireo_PlatformSound.h"

#include "Core/Mireo_Assert.h"
#include "Rendering/Mireo_Movie.h"
#include "Sound/Mireo_DirectSound.h"
#include "Sound/Mireo_SoundBuffer.h"

#include <cmath>

namespace
{
// The curve gives -6000 here, that is -60 dB, so the step down to silence is too faint to matter.
constexpr float PLATFORMSOUND_LEAST_VOLUME = 0.01f;         // from here down: silence
// HundredthsToGain takes 2000 for a factor of ten, so 3000 makes the gain the volume to the power
// of 1.5: half volume is heard at about 0.35.
constexpr float PLATFORMSOUND_HUNDREDTHS_PER_DECADE = 3000; // of a decibel
constexpr int PLATFORMSOUND_WIDEST_PAN = 1200;              // the far ear still hears a quarter
constexpr float PLATFORMSOUND_LEAST_STREAM_VOLUME = 100;    // of Mireo_Movie::NORMAL_VOLUME
// More than one, so that a stream can catch up after a slow update; limited, so that catching up
// can't hold the main thread for long.
constexpr int PLATFORMSOUND_STREAM_FRAMES_PER_UPDATE = 3;

// Milliseconds and mix.
constexpr std::pair<float, float> s_axReverbPresets[NUM_REVERB_TYPES] = { { 0.001f, 0.0f }, { 500, 0.3f }, { 750, 0.4f },
                                                                          { 1000, 0.5f },   { 500, 0.6f }, { 750, 0.6f },
                                                                          { 500, 0.7f } };

struct Mireo_PlatformStreamSlot : Mireo_PlatformSound::StreamStatus
{
    // Must run again whenever the stream's own volume or that of its category changes, since the
    // movie only gets the finished product. The result is held between the least stream volume and
    // NORMAL, so a volume of 0 still sets 100.
    void ApplyVolume() const
    {
        constexpr float NORMAL = Mireo_Movie::NORMAL_VOLUME;
        const float fVolume = Mireo_Sound_System::GetCategoryVolume( m_eCategory ) * m_fVolume * NORMAL;
        m_pxMovie->SetVolume(
            static_cast<int>( std::lround( std::fmin( std::fmax( fVolume, PLATFORMSOUND_LEAST_STREAM_VOLUME ), NORMAL ) ) ) );
    }

    void Pause( bool bPaused )
    {
        m_bPaused = bPaused;
        m_pxMovie->Pause( bPaused );
    }

    // Frames count from 1 here: the last one has the number GetNumFrames. A loop is never at its
    // end.
    bool IsAtEnd() const { return !m_bLooping && m_pxMovie->GetCurrentFrame() == m_pxMovie->GetNumFrames(); }

    // Decodes what is due, a few frames at most. At the last frame it pauses instead of calling
    // NextFrame, so the current frame stays the last and IsAtEnd stays true until the stream is
    // moved, reopened or set to loop.
    void Service()
    {
        for ( int i = 0; i < PLATFORMSOUND_STREAM_FRAMES_PER_UPDATE && m_pxMovie->IsFrameDue(); ++i )
        {
            m_pxMovie->DoFrame();
            if ( IsAtEnd() )
                Pause( true );
            else
                m_pxMovie->NextFrame();
        }
        MIREO_ASSERT( !m_pxMovie->IsSoundCutShort(), "The stream %s is damaged", m_xFile.c_str() );
    }

    std::unique_ptr<Mireo_Movie> m_pxMovie;
    Mireo_Sound_Category m_eCategory = MIREO_SOUND_CATEGORY_MASTER;
};
Mireo_PlatformStreamSlot s_axStreamSlots[MIREO_PC_MAX_CONCURRENT_SOUNDSTREAMS];

// For calls that need an open stream: on a free slot it reports the mistake and returns null, and
// the caller then does nothing. The index itself isn't checked.
Mireo_PlatformStreamSlot* PlatformSound_GetOpenSlot( int iSlot )
{
    return MIREO_VERIFY( s_axStreamSlots[iSlot].m_pxMovie, "" ) ? &s_axStreamSlots[iSlot] : nullptr;
}

// From 0 to 1 into hundredths of a decibel: 1 gives 0, 0.5 gives -903, 0.1 gives -3000. Anything
// above 1 counts as 1, and the test for the least volume keeps 0 away from the logarithm.
int PlatformSound_ToHundredths( float fVolume )
{
    return fVolume > PLATFORMSOUND_LEAST_VOLUME
               ? static_cast<int>( PLATFORMSOUND_HUNDREDTHS_PER_DECADE * std::log10( std::min( fVolume, 1.0f ) ) )
               : Mireo_SoundBuffer::SILENT;
}
}

bool Mireo_PlatformSound::PlatformInitialise()
{
    return Mireo_DirectSound::Initialise();
}

void Mireo_PlatformSound::PlatformShutdown()
{
    Mireo_DirectSound::Shutdown();
    // An empty slot in its place destroys the movie and resets the status.
    for ( Mireo_PlatformStreamSlot& xSlot : s_axStreamSlots )
        xSlot = {};
}

void Mireo_PlatformSound::PlatformReset()
{
    Mireo_DirectSound::FreeReplaceableSounds();
}

void Mireo_PlatformSound::PlatformUpdate()
{
    Mireo_Mixer::Update();
    for ( Mireo_PlatformStreamSlot& xSlot : s_axStreamSlots )
    {
        if ( xSlot.m_pxMovie )
            xSlot.Service();
    }
}

void Mireo_PlatformSound::PlatformSetSoundVolumeAndPan( int iVoice, float fVolume, float fPan )
{
    // A volume out of range is still passed on, as the conversion limits it. A pan out of range is
    // dropped, and the voice keeps the one it had.
    MIREO_ASSERT( fVolume >= 0.0f && fVolume <= 1.0f, "volume out of range" );
    Mireo_DirectSound::SetSoundVolume( iVoice, PlatformSound_ToHundredths( fVolume ) );
    // Pan 0 gives -1200, 0.25 gives -600, 0.5 gives 0 and 1 gives 1200.
    if ( MIREO_VERIFY( fPan >= 0.0f && fPan <= 1.0f, "pan out of range" ) )
        Mireo_DirectSound::SetSoundPan( iVoice,
                                        static_cast<int>( 2 * PLATFORMSOUND_WIDEST_PAN * fPan ) - PLATFORMSOUND_WIDEST_PAN );
}

// The streams read their category's volume from the sound system and not from fVolume, so the new
// value must be stored there before this call. Of the voices, only the master volume is dealt with
// here.
void Mireo_PlatformSound::PlatformSetCategoryVolume( Mireo_Sound_Category eCategory, float fVolume )
{
    if ( eCategory == MIREO_SOUND_CATEGORY_MASTER )
        Mireo_DirectSound::SetMasterVolume( PlatformSound_ToHundredths( fVolume ) );
    for ( const Mireo_PlatformStreamSlot& xSlot : s_axStreamSlots )
    {
        if ( xSlot.m_pxMovie )
            xSlot.ApplyVolume();
    }
}

void Mireo_PlatformSound::PlatformSetReverbType( int iType )
{
    Mireo_DirectSound::SetReverb( s_axReverbPresets[iType].first, s_axReverbPresets[iType].second );
}

// ---- Streams ----

bool Mireo_PlatformSound::PlatformOpenStream( int iSlot, const char* szFile, Mireo_Sound_Category eCategory )
{
    // Opened before the slot is touched: on failure, whatever the slot held plays on.
    std::unique_ptr<Mireo_Movie> pxMovie = Mireo_Movie::Open( szFile );
    if ( !pxMovie )
        return false;

    Mireo_PlatformStreamSlot& xSlot = s_axStreamSlots[iSlot] = { { .m_xFile = szFile }, std::move( pxMovie ), eCategory };
    // The status says paused from the start, but the movie has yet to be told.
    xSlot.Pause( true );
    xSlot.ApplyVolume();
    return true;
}

void Mireo_PlatformSound::PlatformPlayStream( int iSlot, bool bLooping )
{
    if ( auto* const pxSlot = PlatformSound_GetOpenSlot( iSlot ) )
    {
        // Needed in both places: IsAtEnd goes by the slot's flag, the movie by its own.
        pxSlot->m_bLooping = bLooping;
        pxSlot->m_pxMovie->SetLooping( bLooping );
        pxSlot->Pause( false );
    }
}

void Mireo_PlatformSound::PlatformStopStream( int iSlot )
{
    if ( auto* const pxSlot = PlatformSound_GetOpenSlot( iSlot ) )
    {
        pxSlot->Pause( true );
        pxSlot->m_pxMovie->GoTo( 0.0f );
    }
}

void Mireo_PlatformSound::PlatformPauseStream( int iSlot )
{
    if ( auto* const pxSlot = PlatformSound_GetOpenSlot( iSlot ) )
        pxSlot->Pause( true );
}

void Mireo_PlatformSound::PlatformResumeStream( int iSlot )
{
    if ( auto* const pxSlot = PlatformSound_GetOpenSlot( iSlot ) )
        pxSlot->Pause( false );
}

void Mireo_PlatformSound::PlatformCloseStream( int iSlot )
{
    s_axStreamSlots[iSlot] = {};
}

void Mireo_PlatformSound::PlatformSetStreamVolume( int iSlot, float fVolume )
{
    MIREO_ASSERT( fVolume >= 0.0f && fVolume <= 1.0f, "invalid volume" );
    if ( auto* const pxSlot = PlatformSound_GetOpenSlot( iSlot ) )
    {
        // Kept in the slot, so that a later change of the category volume can be multiplied with
        // it again.
        pxSlot->m_fVolume = fVolume;
        pxSlot->ApplyVolume();
    }
}

bool Mireo_PlatformSound::PlatformHasStreamFinished( int iSlot )
{
    // A free slot counts as finished, so a caller that waits for the end can't hang on a closed
    // stream.
    return !s_axStreamSlots[iSlot].m_pxMovie || s_axStreamSlots[iSlot].IsAtEnd();
}

float Mireo_PlatformSound::PlatformGetStreamPosition( int iSlot )
{
    const Mireo_Movie* const pxMovie = s_axStreamSlots[iSlot].m_pxMovie.get();
    // Moves in steps of whole frames and equals the length at the last one.
    return pxMovie ? pxMovie->GetSecondsPerFrame() * static_cast<float>( pxMovie->GetCurrentFrame() ) : 0.0f;
}

void Mireo_PlatformSound::PlatformSetStreamPosition( int iSlot, float fSeconds )
{
    if ( auto* const pxSlot = PlatformSound_GetOpenSlot( iSlot ) )
        pxSlot->m_pxMovie->GoTo( fSeconds );
}

float Mireo_PlatformSound::PlatformGetStreamLength( int iSlot )
{
    const Mireo_Movie* const pxMovie = s_axStreamSlots[iSlot].m_pxMovie.get();
    return pxMovie ? pxMovie->GetSecondsPerFrame() * static_cast<float>( pxMovie->GetNumFrames() ) : 0.0f;
}

std::string Mireo_PlatformSound::PlatformGetStreamingBackgroundFileName( const std::string& xFile )
{
    // Keeps what follows the last separator. Without one, find_last_of gives npos, and adding 1
    // wraps it to 0, so the whole name is kept.
    const std::string xStereo = "Sounds\\Streams\\Stereo Indoor Wavs\\" + xFile.substr( xFile.find_last_of( "/:\\" ) + 1 );
    std::string xPath;
    return Mireo_Movie::Find( xStereo.c_str(), xPath ) ? xStereo : xFile;
}

const Mireo_PlatformSound::StreamStatus& Mireo_PlatformSound::GetStreamStatus( int iSlot )
{
    // Refers to the slot itself, so what the caller sees changes with later calls.
    return s_axStreamSlots[iSlot];
}
