// The life of the system, and of the sounds that play.

#include "Sound/Mireo_Sound_State.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Sound/Mireo_MetaMusic_System.h"
#include "Sound/Mireo_Music.h"
#include "Sound/Mireo_Phonon.h"
#include "Sound/Mireo_StreamingBackgroundSound_System.h"

// Takes each sound from creation to release and drives the other sound players once a frame. A
// created sound gets a handle, which is its slot in the active table, and names a loaded sound; it
// holds a voice only once StartVoice has given it one. Handles, voices and voices per loaded sound
// are all limited, so a create or a play can be refused. FindSound checks a handle before its slot
// is changed. Update refreshes the placed sounds, and destroys those that were let go and have
// ended.
Mireo_Sound_State g_xSoundState;

namespace
{
void ( *s_pfnSoundDeviceFailed )() = nullptr;

// The sound's own pitch and the global one are stored apart and multiplied here: 1.2 under a
// global 0.5 gives 0.6, but stays 1.2 for a sound that keeps its pitch. Paused voices are passed
// over until ResumeSound calls this again.
void Sound_ApplyPitch( const Mireo_ActiveSound& xSound )
{
    if ( xSound.HasVoice() && !xSound.m_bPaused )
        Mireo_DirectSound::SetSoundPitch( xSound.m_iPlayingSoundHandle,
                                          xSound.m_fPitch * ( xSound.m_bKeepsPitch ? 1.0f : g_xSoundState.m_fGlobalPitch ) );
}

void Sound_ChangeGlobalPitch( float fPitch )
{
    // The new value is stored before the walk, since Sound_ApplyPitch reads it from the state. An
    // unchanged pitch touches no voice, so Update can call this every frame.
    if ( std::exchange( g_xSoundState.m_fGlobalPitch, fPitch ) != fPitch )
        g_xSoundState.m_xHandles.ForEachActive( []( int iHandle ) { Sound_ApplyPitch( g_xSoundState.m_axActive[iHandle] ); } );
}

void Sound_UpdateActiveSound( int iHandle )
{
    Mireo_ActiveSound& xSound = g_xSoundState.m_axActive[iHandle];
    // Without a voice a sound doesn't count as playing, so one that was let go before it ever
    // started is destroyed here too.
    if ( xSound.m_bFinishedWith && !xSound.IsPlaying() )
        Mireo_Sound_System::DestroySound( iHandle );
    else if ( xSound.m_bUse3dVol )
        g_xSoundState.Update3DSound( xSound );
}

void Sound_UnloadAll( bool bOnlyOfLevel )
{
    // The ids are gathered first, because erasing an entry while walking the map would invalidate
    // the iterator.
    std::vector<int> aiSoundIDs;
    for ( const auto& [iSoundID, iLoaded] : g_xSoundState.m_xLoadedIndexOfID )
    {
        if ( !bOnlyOfLevel || g_xSoundState.m_axLoaded[iLoaded].m_bOfLevel )
            aiSoundIDs.push_back( iSoundID );
    }
    std::ranges::for_each( aiSoundIDs, Mireo_Sound_System::UnloadSound );
}
}

// ---- Life ----

void Mireo_Sound_System::SetDeviceFailedHandler( void ( *pfnHandler )() )
{
    s_pfnSoundDeviceFailed = pfnHandler;
}

void Mireo_Sound_System::Initialise()
{
    if ( !Mireo_PlatformSound::PlatformInitialise() && s_pfnSoundDeviceFailed )
        s_pfnSoundDeviceFailed();
    if ( s_xProjectHooks.m_pfnLoadSoundBank )
        s_xProjectHooks.m_pfnLoadSoundBank();
    // Set only after the bank hook has run, so that whatever the hook loads still finds it false.
    g_xSoundState.m_bRecordLevelSounds = true;
}

void Mireo_Sound_System::Shutdown()
{
    // Reset takes the playing sounds and those of the level, and the next line the loaded sounds
    // that outlast a level. The state is cleared last, because all these steps work on its tables.
    Reset();
    Sound_UnloadAll( false );
    Mireo_PlatformSound::PlatformShutdown();
    g_xSoundState = {};
}

void Mireo_Sound_System::Reset()
{
    ReleaseFinishedSounds();
    // The phonons' sounds and those already let go are gone by now, so a handle that is left is
    // still held by somebody. If the assert lets the program go on, the walk below destroys these
    // as well.
    MIREO_ASSERT( g_xSoundState.m_xHandles.GetNumActive() == 0,
                  "Mireo_Sound_System Reset or Shutdown called while external sound handles remain" );
    Mireo_Phonon::Reset();
    Mireo_StreamingBackgroundSound_System::Reset();
    Mireo_Music::Reset();
    Mireo_MetaMusic_System::Reset();

    // Before the unload, for a sound that plays refers to its loaded sound by index.
    g_xSoundState.m_xHandles.ForEachActive( []( int iHandle ) { DestroySound( iHandle ); } );
    Sound_UnloadAll( true );
    Mireo_PlatformSound::PlatformReset();
    g_xSoundState.m_bPitchFollowsGameSpeed = true;
}

// Others may well remain: over a restart the players keep theirs.
void Mireo_Sound_System::ReleaseFinishedSounds()
{
    Mireo_Phonon::DestroySounds();
    g_xSoundState.m_xHandles.ForEachActive( []( int iHandle ) {
        if ( g_xSoundState.m_axActive[iHandle].m_bFinishedWith )
            DestroySound( iHandle );
    } );
}

// Listeners first, for all else hears through them; the meta-music before the music that it directs.
void Mireo_Sound_System::Update()
{
    if ( g_xSoundState.m_bUseAutomaticSoundCentre )
        g_xSoundState.UpdateListenersFromCameras();
    g_xSoundState.UpdateReverbFromModules();

    Mireo_Phonon::Update();
    Mireo_MetaMusic_System::Update();
    Mireo_Music::Update();
    Mireo_StreamingBackgroundSound_System::Update();

    // After the players, so that a sound they create in this frame is also brought up to date in
    // it.
    g_xSoundState.m_xHandles.ForEachActive( Sound_UpdateActiveSound );
    if ( g_xSoundState.m_bPitchFollowsGameSpeed )
        Sound_ChangeGlobalPitch( Mireo_Timers::GetTimeScale() );
    Mireo_PlatformSound::PlatformUpdate();
}

// ---- All sounds ----

void Mireo_Sound_System::PauseAllSounds()
{
    g_xSoundState.m_xHandles.ForEachActive( PauseSound );
}

void Mireo_Sound_System::ResumeAllSounds()
{
    // Pauses aren't counted or remembered by cause: this also resumes a sound that was paused on
    // its own before PauseAllSounds.
    g_xSoundState.m_xHandles.ForEachActive( ResumeSound );
}

void Mireo_Sound_System::SetCategoryVolume( Mireo_Sound_Category eCategory, float fVolume )
{
    g_xSoundState.m_afCategoryVolume[eCategory] = fVolume;
    Mireo_PlatformSound::PlatformSetCategoryVolume( eCategory, fVolume );
}

float Mireo_Sound_System::GetCategoryVolume( Mireo_Sound_Category eCategory )
{
    return g_xSoundState.m_afCategoryVolume[eCategory];
}

void Mireo_Sound_System::SetGlobalPitch( bool bFollowGameSpeed, float fPitch )
{
    g_xSoundState.m_bPitchFollowsGameSpeed = bFollowGameSpeed;
    // fPitch is ignored here; the next Update takes the pitch from the time scale.
    if ( bFollowGameSpeed )
        return;
    Sound_ChangeGlobalPitch( fPitch );
    Mireo_PlatformSound::PlatformUpdate();
}

void Mireo_Sound_System::SetSoundOutputType( Mireo_Sound_OutputType eType )
{
    g_xSoundState.m_eSoundOutputType = eType;
}

void Mireo_Sound_System::SetReverbType( int iType )
{
    // The range check comes first, so an invalid type leaves the stored one as it was. The
    // platform hears only of a change.
    if ( MIREO_VERIFY( iType >= 0 && iType < NUM_REVERB_TYPES, "invalid reverb type" ) &&
         std::exchange( g_xSoundState.m_iReverbType, iType ) != iType )
        Mireo_PlatformSound::PlatformSetReverbType( iType );
}

// ---- Voices ----

Mireo_ActiveSound* Mireo_Sound_State::FindSound( int iHandle )
{
    // The handle alone isn't enough: the slot must also name a loaded sound, as GetInfo and the
    // voice counts use that index unchecked.
    const bool bInUse = m_xHandles.IsValidHandle( iHandle ) && m_axActive[iHandle].m_iLoadedSoundIndex != MIREO_INVALID_HANDLE;
    return MIREO_VERIFY( bInUse, "invalid handle" ) ? &m_axActive[iHandle] : nullptr;
}

bool Mireo_Sound_State::StartVoice( Mireo_ActiveSound& xSound, const Mireo_SoundMix& xMix )
{
    const int iLoaded = xSound.m_iLoadedSoundIndex, iOwner = m_axLoaded[iLoaded].m_iDataOwner;
    // The limit counts by the sound's own loaded index, even when it plays another's wave. With
    // six voices running, the seventh is refused before a voice is taken from the pool.
    if ( m_aucVoicesOfLoaded[iLoaded] >= MIREO_MAX_VOICES_PER_SOUND || !m_xVoices.AllocateHandle( xSound.m_iPlayingSoundHandle ) )
    {
        ++m_iRefusedPlays;
        return false;
    }

    // Counted before the voice is created, so that ReleaseVoice can undo both steps if that fails.
    ++m_aucVoicesOfLoaded[iLoaded];
    if ( !MIREO_VERIFY(
             Mireo_DirectSound::CreateSound( iOwner != MIREO_INVALID_HANDLE ? iOwner : iLoaded, xSound.m_iPlayingSoundHandle ),
             "PlatformCreateSound failed.\n" ) )
    {
        ReleaseVoice( xSound );
        return false;
    }

    // Must be cleared before Sound_ApplyPitch, which skips paused sounds. Mix and pitch are set
    // before the voice starts, so it is never heard with other values.
    xSound.m_bPaused = false;
    xSound.m_iSilentFrames = 0;
    ApplyMix( xSound, xMix );
    Sound_ApplyPitch( xSound );
    Mireo_DirectSound::PlaySound( xSound.m_iPlayingSoundHandle, xSound.m_bLooping );
    return true;
}

void Mireo_Sound_State::ReleaseVoice( Mireo_ActiveSound& xSound )
{
    if ( !xSound.HasVoice() )
        return;
    Mireo_DirectSound::DestroySound( xSound.m_iPlayingSoundHandle );
    // The exchange marks the sound as voiceless while its number goes back to the pool, so a
    // second call does nothing.
    m_xVoices.ReleaseHandle( std::exchange( xSound.m_iPlayingSoundHandle, MIREO_INVALID_HANDLE ) );
    --m_aucVoicesOfLoaded[xSound.m_iLoadedSoundIndex];
}

void Mireo_Sound_State::ApplyMix( Mireo_ActiveSound& xSound, const Mireo_SoundMix& xMix )
{
    // The sound must have a voice, for its handle goes to the platform unchecked.
    xSound.m_xMix = xMix;
    Mireo_PlatformSound::PlatformSetSoundVolumeAndPan( xSound.m_iPlayingSoundHandle, xMix.m_fVolume, xMix.m_fPan );
}

// ---- Sounds that play ----

int Mireo_Sound_System::CreateSound( int iSoundID )
{
    const auto xFound = g_xSoundState.m_xLoadedIndexOfID.find( iSoundID );
    if ( xFound == g_xSoundState.m_xLoadedIndexOfID.end() )
    {
        if ( s_pfnUnknownSoundObserver && iSoundID != MIREO_SID_NO_SOUND )
            s_pfnUnknownSoundObserver( iSoundID );
        return MIREO_INVALID_HANDLE;
    }

    int iHandle;
    if ( !g_xSoundState.m_xHandles.AllocateHandle( iHandle ) )
    {
        ++g_xSoundState.m_iRefusedPlays;
        return MIREO_INVALID_HANDLE;
    }

    Mireo_ActiveSound& xSound = g_xSoundState.m_axActive[iHandle];
    xSound.m_eSoundID = iSoundID;
    xSound.m_iLoadedSoundIndex = xFound->second;
    // Only after the loaded index is set, or FindSound would reject the handle. Going through the
    // setters brings in the defaults: a loaded volume of 0.8 makes m_fVolume 0.8.
    SetSoundVolume( iHandle, 1.0f );
    SetSoundPitch( iHandle, 1.0f );
    return iHandle;
}

bool Mireo_Sound_System::PlaySound( int iHandle, bool bLooping )
{
    Mireo_ActiveSound* const pxSound = g_xSoundState.FindSound( iHandle );
    if ( !pxSound )
        return false;

    // A loop that was paused out of hearing counts as started, and waits like all others.
    if ( pxSound->HasVoice() || ( pxSound->m_bLooping && pxSound->m_bPaused && pxSound->m_bUse3dVol ) )
        return true;

    pxSound->m_bLooping = bLooping;
    const Mireo_SoundMix xMix = g_xSoundState.CalculateMix( *pxSound );
    // A placed sound that can't be heard takes no voice. For a loop that counts as success, while
    // a single play is lost and gives false.
    if ( pxSound->m_bUse3dVol && xMix.m_fVolume == 0.0f )
        return bLooping;
    return g_xSoundState.StartVoice( *pxSound, xMix );
}

void Mireo_Sound_System::FinishedWithSound( int& iHandle )
{
    if ( !MIREO_VERIFY( iHandle != MIREO_INVALID_HANDLE, "Finished with sound can't take invalid handle" ) )
        return;
    // The caller's handle is cleared at once, and the sound now belongs to Update. Play it first,
    // or the next Update destroys it unheard.
    if ( Mireo_ActiveSound* const pxSound = g_xSoundState.FindSound( std::exchange( iHandle, MIREO_INVALID_HANDLE ) ) )
    {
        MIREO_ASSERT( !pxSound->m_bLooping, "looping sounds must have external handle" );
        pxSound->m_bFinishedWith = true;
    }
}

void Mireo_Sound_System::DestroySound( int& iHandle )
{
    if ( iHandle == MIREO_INVALID_HANDLE )
        return;
    if ( Mireo_ActiveSound* const pxSound = g_xSoundState.FindSound( iHandle ) )
    {
        // The voice goes first, since its count is found through the loaded index that the next
        // line wipes. The wipe also leaves a fresh slot for the next CreateSound, which sets only
        // a few fields.
        g_xSoundState.ReleaseVoice( *pxSound );
        *pxSound = {};
        g_xSoundState.m_xHandles.ReleaseHandle( iHandle );
    }
    iHandle = MIREO_INVALID_HANDLE;
}

void Mireo_Sound_System::PauseSound( int iHandle )
{
    Mireo_ActiveSound* const pxSound = g_xSoundState.FindSound( iHandle );
    // The flag is set even without a voice, which is how PlaySound knows a paused loop that is out
    // of hearing. A second pause doesn't reach the device, and one resume undoes both.
    if ( pxSound && !std::exchange( pxSound->m_bPaused, true ) && pxSound->HasVoice() )
        Mireo_DirectSound::PauseSound( pxSound->m_iPlayingSoundHandle );
}

void Mireo_Sound_System::ResumeSound( int iHandle )
{
    Mireo_ActiveSound* const pxSound = g_xSoundState.FindSound( iHandle );
    if ( pxSound && std::exchange( pxSound->m_bPaused, false ) && pxSound->HasVoice() )
    {
        Sound_ApplyPitch( *pxSound ); // the global one may have changed meanwhile
        Mireo_DirectSound::ResumeSound( pxSound->m_iPlayingSoundHandle );
    }
}

void Mireo_Sound_System::SetSoundVolume( int iHandle, float fVolume )
{
    Mireo_ActiveSound* const pxSound = g_xSoundState.FindSound( iHandle );
    if ( !pxSound )
        return;
    // Capped after the loaded factor: 1.5 times 0.5 gives 0.75, but 1.5 times 0.8 gives 1, not
    // 1.2.
    pxSound->m_fVolume = std::min( fVolume * g_xSoundState.GetInfo( *pxSound ).m_fDefaultVolume, 1.0f );
    // A placed sound gets its new volume with the next Update instead, where its mix is worked out
    // anyway.
    if ( pxSound->HasVoice() && !pxSound->m_bUse3dVol )
        Mireo_Sound_State::ApplyMix( *pxSound, g_xSoundState.CalculateMix( *pxSound ) );
}

void Mireo_Sound_System::SetSoundPitch( int iHandle, float fPitch )
{
    if ( Mireo_ActiveSound* const pxSound = g_xSoundState.FindSound( iHandle ) )
    {
        pxSound->m_fPitch = fPitch * g_xSoundState.GetInfo( *pxSound ).m_fDefaultPitch;
        Sound_ApplyPitch( *pxSound );
    }
}

void Mireo_Sound_System::KeepSoundPitch( int iHandle )
{
    // This alone doesn't touch a running voice; it counts from the next time the pitch is applied,
    // so set it before playing.
    if ( Mireo_ActiveSound* const pxSound = g_xSoundState.FindSound( iHandle ) )
        pxSound->m_bKeepsPitch = true;
}

bool Mireo_Sound_System::IsSoundPlaying( int iHandle )
{
    // Asks the handle list directly instead of FindSound, so polling a handle that has gone gives
    // false without a report.
    return g_xSoundState.m_xHandles.IsValidHandle( iHandle ) && g_xSoundState.m_axActive[iHandle].IsPlaying();
}

int Mireo_Sound_System::GetSoundId( int iHandle )
{
    return g_xSoundState.m_xHandles.IsValidHandle( iHandle ) ? g_xSoundState.m_axActive[iHandle].m_eSoundID : MIREO_SID_NO_SOUND;
}

bool Mireo_Sound_System::PlayOneShotSound( int iSoundID, float fVolume )
{
    return PlayOneShot3DSound( iSoundID, nullptr, MIREO_SOUND_OWN_RANGE, MIREO_SOUND_OWN_RANGE, fVolume, 1.0f );
}
