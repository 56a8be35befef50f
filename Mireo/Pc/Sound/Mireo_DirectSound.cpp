/*
 * Keeps wave data by loaded index and buffers by voice index in one static state, and passes the
 * commands for a voice on to its buffer. A sound must be in memory before CreateSound can make a
 * voice of it, and the calls that steer a voice need it to exist. A replaceable sound is at first
 * only a file name, an offset and a size, and is later read through the same LoadSound as the
 * rest. Pause and zero pitch are separate holds on a voice, which goes on once neither is left.
 */
#include "Sound/Mireo_DirectSound.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Types.h"
#include "FileAccess/Mireo_FileAccess.h"
#include "Sound/Mireo_Sound_System.h"
#include "Sound/Mireo_WaveReader.h"

#include <cmath>
#include <optional>
#include <string>

namespace
{
constexpr float DIRECTSOUND_SHORTEST_REVERB = 0.001f, DIRECTSOUND_LONGEST_REVERB = 3000.0f; // milliseconds

struct Mireo_DirectSound_LoadedSound
{
    // Null while the data is not in memory, which is what HasSoundData tests.
    std::shared_ptr<const Mireo_Wave> m_pxWave;

    // Where a replaceable one lies; the others have size 0.
    std::string m_xFile;
    // A size above 0 is the mark of a replaceable sound; SetReplaceableSound refuses 0 for that
    // reason to hold.
    uint32_t m_uByteOffset = 0, m_uFileSize = 0;
};

struct Mireo_DirectSound_ActiveSound
{
    explicit Mireo_DirectSound_ActiveSound( std::shared_ptr<const Mireo_Wave> pxWave ) : m_xBuffer( std::move( pxWave ) ) {}

    // Only what was stopped here goes on afterwards: a sound that had ended would start again.
    void ApplyHold()
    {
        // Either hold is enough to stop the buffer. The |= keeps an earlier true when a second
        // hold stops it again, so the sound still goes on after both have ended.
        if ( m_bPaused || m_bStoppedByZeroPitch )
            m_bInterrupted |= m_xBuffer.Stop();
        else if ( std::exchange( m_bInterrupted, false ) )
            m_xBuffer.Play( m_bLooping );
    }

    Mireo_SoundBuffer m_xBuffer;
    // The voice's own volume without the master volume, so that SetMasterVolume can form the sum
    // anew.
    int m_iVolume = 0;
    bool m_bLooping = false, m_bPaused = false, m_bStoppedByZeroPitch = false, m_bInterrupted = false;
};

struct DirectSound_State
{
    Mireo_DirectSound_LoadedSound m_axLoadedSounds[MIREO_MAX_NUMBER_OF_LOADED_SOUNDS];
    std::optional<Mireo_DirectSound_ActiveSound> m_axActiveSounds[MIREO_DIRECTX_MAX_NUMBER_OF_ACTIVE_SOUNDS];
    std::string m_xReplaceableSoundFile;
    int m_iMasterVolume = 0;
    Mireo_DirectSound::Reverb m_xReverb = {};
};
DirectSound_State s_xDirectSound;

// Null for a slot without a voice, so callers must test it. The pointer holds until the slot is
// destroyed or created again. The index itself is not checked.
Mireo_DirectSound_ActiveSound* DirectSound_GetVoice( int iVoice )
{
    auto& xVoice = s_xDirectSound.m_axActiveSounds[iVoice];
    return MIREO_VERIFY( xVoice.has_value(), "null buffer" ) ? &*xVoice : nullptr;
}

// The value is clamped as well as asserted, so what gets stored lies between SILENT and 0.
int DirectSound_CheckVolume( int iVolume )
{
    MIREO_ASSERT( iVolume >= Mireo_SoundBuffer::SILENT && iVolume <= 0, "invalid volume for DS" );
    return std::clamp( iVolume, Mireo_SoundBuffer::SILENT, 0 );
}

bool DirectSound_CheckReplaceable( int iLoaded )
{
    return MIREO_VERIFY( !s_xDirectSound.m_xReplaceableSoundFile.empty(), "replaceable sounds were not initialised." ) &&
           MIREO_VERIFY( s_xDirectSound.m_axLoadedSounds[iLoaded].m_uFileSize > 0, "invalid replaceable sound" );
}
}

bool Mireo_DirectSound::Initialise()
{
    // Comes before the mixer, so that GetReverb has valid values even when there is no device.
    SetReverb( DIRECTSOUND_SHORTEST_REVERB, 0.0f );
    return Mireo_Mixer::Initialise();
}

// Only the file name and the master volume go back to their first values; loaded sounds and voices
// are not touched here.
void Mireo_DirectSound::Shutdown()
{
    Mireo_Mixer::Shutdown();
    s_xDirectSound.m_xReplaceableSoundFile.clear();
    s_xDirectSound.m_iMasterVolume = 0;
}

void Mireo_DirectSound::SetMasterVolume( int iVolume )
{
    iVolume = DirectSound_CheckVolume( iVolume );
    // Stores the new volume and compares the old one in one step, so an unchanged volume leaves
    // the buffers alone.
    if ( std::exchange( s_xDirectSound.m_iMasterVolume, iVolume ) == iVolume )
        return;
    for ( auto& xVoice : s_xDirectSound.m_axActiveSounds )
    {
        // Hundredths of a decibel add up: a voice at -600 under a master of -400 plays at -1000.
        if ( xVoice )
            xVoice->m_xBuffer.SetVolume( xVoice->m_iVolume + iVolume );
    }
}

void Mireo_DirectSound::SetReverb( float fDelayTime, float fMix )
{
    constexpr float LEAST_MIX = 0.01f, DECIBELS_PER_DECADE = 48.0f, NO_MIX_DECIBELS = -96.0f, HIGH_FREQUENCY_RATIO = 0.001f;
    MIREO_ASSERT( fDelayTime >= DIRECTSOUND_SHORTEST_REVERB && fDelayTime <= DIRECTSOUND_LONGEST_REVERB,
                  "invalid reverb delay time" );
    MIREO_ASSERT( fMix >= 0.0f && fMix <= 1.0f, "invalid reverb mix" );
    // A mix of 0.5 gives about -14.4 decibels and 0.1 gives -48. At 0.01 the curve reaches -96,
    // the value used from there down, so there is no jump, and the logarithm of 0 is never taken.
    s_xDirectSound.m_xReverb = { 0.0f, fMix > LEAST_MIX ? DECIBELS_PER_DECADE * std::log10( fMix ) : NO_MIX_DECIBELS, fDelayTime,
                                 HIGH_FREQUENCY_RATIO };
}

const Mireo_DirectSound::Reverb& Mireo_DirectSound::GetReverb()
{
    return s_xDirectSound.m_xReverb;
}

// ---- Loaded sounds ----

bool Mireo_DirectSound::LoadSound( std::span<const uint8_t> aucWaveFile, int iLoaded )
{
    Mireo_WaveReader xReader;
    if ( !MIREO_VERIFY( xReader.OpenMemory( aucWaveFile ), "failed to load sound file from resource" ) )
        return false;

    // Only the wave is replaced. The file, offset and size of a replaceable sound stay, so it can
    // be freed and read again.
    s_xDirectSound.m_axLoadedSounds[iLoaded].m_pxWave = Mireo_Wave::Create( xReader.GetFormat(), xReader.GetData() );
    return MIREO_VERIFY( HasSoundData( iLoaded ), "failed to create system RAM buffer for sound" );
}

// Clears the whole entry, so a replaceable sound also loses its place in the file;
// FreeReplaceableSounds keeps that.
void Mireo_DirectSound::FreeSoundData( int iLoaded )
{
    s_xDirectSound.m_axLoadedSounds[iLoaded] = {};
}

bool Mireo_DirectSound::HasSoundData( int iLoaded )
{
    return s_xDirectSound.m_axLoadedSounds[iLoaded].m_pxWave != nullptr;
}

// Only notes the name, which must not be null; the file is first opened by LoadReplaceableSound.
bool Mireo_DirectSound::InitialiseReplaceableSounds( const char* szFileName )
{
    s_xDirectSound.m_xReplaceableSoundFile = szFileName;
    return true;
}

bool Mireo_DirectSound::SetReplaceableSound( int iSoundID, uint32_t uByteOffset, uint32_t uByteSize )
{
    // A size of 0 is refused before RegisterSound is called, so no index is taken for it.
    const int iLoaded = uByteSize > 0 ? Mireo_Sound_System::RegisterSound( iSoundID ) : MIREO_INVALID_HANDLE;
    if ( iLoaded == MIREO_INVALID_HANDLE )
        return false;
    s_xDirectSound.m_axLoadedSounds[iLoaded] = { nullptr, s_xDirectSound.m_xReplaceableSoundFile, uByteOffset, uByteSize };
    return true;
}

bool Mireo_DirectSound::LoadReplaceableSound( int iLoaded )
{
    if ( HasSoundData( iLoaded ) )
        return true;
    if ( !DirectSound_CheckReplaceable( iLoaded ) )
        return false;

    const Mireo_DirectSound_LoadedSound& xSound = s_xDirectSound.m_axLoadedSounds[iLoaded];
    const int iFile = Mireo_FileAccess::OpenFile( xSound.m_xFile.c_str() );
    if ( !MIREO_VERIFY( iFile != MIREO_INVALID_HANDLE, "failed to open file for replaceable sound" ) )
        return false;

    // SkipBytes gets an int, so an offset of 3000000000 is held to 2147483647 instead of turning
    // negative.
    const bool bFound =
        Mireo_FileAccess::SkipBytes( iFile, static_cast<int>( std::min<uint32_t>( xSound.m_uByteOffset, INT32_MAX ) ) );
    const auto aucWaveFile = bFound ? Mireo_FileAccess::ViewBytes( iFile, xSound.m_uFileSize ) : std::nullopt;
    // The bytes are read while the file is still open, and every outcome from here on passes the
    // one CloseFile.
    const bool bLoaded = aucWaveFile && LoadSound( *aucWaveFile, iLoaded );
    Mireo_FileAccess::CloseFile( iFile );
    return bLoaded;
}

bool Mireo_DirectSound::ReplaceSound( int iExistingLoaded, int iNewLoaded )
{
    MIREO_ASSERT( HasSoundData( iExistingLoaded ), "replaced sound not in memory" );
    // With the new sound already in memory there is nothing to read, and the existing one keeps
    // its data.
    if ( !MIREO_VERIFY( !HasSoundData( iNewLoaded ), "sound to replace with is already in memory" ) )
        return true;
    // Checked before the old wave is let go, so a sound that is not replaceable costs the existing
    // one nothing.
    if ( !DirectSound_CheckReplaceable( iNewLoaded ) )
        return false;

    // The old data goes first, so this table never holds both. If the read then fails, neither
    // sound has data.
    s_xDirectSound.m_axLoadedSounds[iExistingLoaded].m_pxWave = nullptr;
    return LoadReplaceableSound( iNewLoaded );
}

void Mireo_DirectSound::FreeReplaceableSounds()
{
    for ( Mireo_DirectSound_LoadedSound& xSound : s_xDirectSound.m_axLoadedSounds )
    {
        if ( xSound.m_uFileSize > 0 )
            xSound.m_pxWave = nullptr;
    }
}

// ---- Voices ----

bool Mireo_DirectSound::CreateSound( int iLoaded, int iVoice )
{
    if ( !HasSoundData( iLoaded ) )
        return false;
    // A voice still in the slot is destroyed, and the new one starts unpaused with a volume of its
    // own of 0. The master volume is not passed on here; SetSoundVolume does that.
    s_xDirectSound.m_axActiveSounds[iVoice].emplace( s_xDirectSound.m_axLoadedSounds[iLoaded].m_pxWave );
    return true;
}

void Mireo_DirectSound::DestroySound( int iVoice )
{
    s_xDirectSound.m_axActiveSounds[iVoice].reset();
}

void Mireo_DirectSound::PlaySound( int iVoice, bool bLooping )
{
    if ( auto* const pxVoice = DirectSound_GetVoice( iVoice ) )
    {
        // Kept for ApplyHold, which has to start the buffer again in the same way.
        pxVoice->m_bLooping = bLooping;
        pxVoice->m_xBuffer.Play( bLooping );
    }
}

void Mireo_DirectSound::PauseSound( int iVoice )
{
    if ( auto* const pxVoice = DirectSound_GetVoice( iVoice ) )
    {
        MIREO_ASSERT( !pxVoice->m_bPaused, "sound already paused" );
        pxVoice->m_bPaused = true;
        pxVoice->ApplyHold();
    }
}

void Mireo_DirectSound::ResumeSound( int iVoice )
{
    if ( auto* const pxVoice = DirectSound_GetVoice( iVoice ) )
    {
        MIREO_ASSERT( pxVoice->m_bPaused, "sound not paused" );
        pxVoice->m_bPaused = false;
        // The sound stays stopped while its pitch is still 0.
        pxVoice->ApplyHold();
    }
}

bool Mireo_DirectSound::IsSoundPlaying( int iVoice )
{
    const auto* const pxVoice = DirectSound_GetVoice( iVoice );
    // A held sound has a stopped buffer, so the buffer alone would report it as ended.
    return pxVoice && ( pxVoice->m_bInterrupted || pxVoice->m_xBuffer.IsPlaying() );
}

void Mireo_DirectSound::SetSoundVolume( int iVoice, int iVolume )
{
    if ( auto* const pxVoice = DirectSound_GetVoice( iVoice ) )
    {
        pxVoice->m_iVolume = DirectSound_CheckVolume( iVolume );
        pxVoice->m_xBuffer.SetVolume( pxVoice->m_iVolume + s_xDirectSound.m_iMasterVolume );
    }
}

void Mireo_DirectSound::SetSoundPan( int iVoice, int iPan )
{
    MIREO_ASSERT( iPan >= Mireo_SoundBuffer::SILENT && iPan <= -Mireo_SoundBuffer::SILENT, "invalid pan for DS" );
    if ( auto* const pxVoice = DirectSound_GetVoice( iVoice ) )
        pxVoice->m_xBuffer.SetPan( iPan );
}

void Mireo_DirectSound::SetSoundPitch( int iVoice, float fPitch )
{
    auto* const pxVoice = DirectSound_GetVoice( iVoice );
    // The comparison is false for NaN too, so that is refused like a negative pitch.
    if ( !pxVoice || !MIREO_VERIFY( fPitch >= 0.0f, "pitch must be positive" ) )
        return;

    // Zero is never handed on as a frequency; the hold below stands in for it.
    if ( fPitch > 0.0f )
    {
        // A pitch of 0.5 on a wave of 22050 Hz gives 11025. The limit is applied before the cast,
        // as a float too large for an int has no defined result.
        const float fFrequency = fPitch * static_cast<float>( pxVoice->m_xBuffer.GetWave().m_iFrequency );
        pxVoice->m_xBuffer.SetFrequency( static_cast<int>( std::fmin( fFrequency, Mireo_SoundBuffer::MAX_FREQUENCY ) ) );
    }
    // IsSoundPlaying also counts an interrupted sound, so setting 0 twice keeps the hold. The
    // frequency is set above, before ApplyHold can start the buffer again.
    pxVoice->m_bStoppedByZeroPitch = fPitch == 0.0f && IsSoundPlaying( iVoice );
    pxVoice->ApplyHold();
}
