#include "Sound/Mireo_Mixer.h"

#include "Core/Mireo_Assert.h"

#include <SDL.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

namespace
{
constexpr int MIXER_BLOCK_FRAMES = 1024;       // 23 ms: short enough for a shot, long enough for a busy machine
constexpr size_t MIXER_EXPECTED_SOURCES = 128; // all voices and streams at once, so that joining allocates nothing
constexpr size_t MIXER_FADE_SAMPLES = Mireo_Mixer::FADE_FRAMES * Mireo_Mixer::CHANNELS;
constexpr Uint32 MIXER_RETRY_MILLISECONDS = 2000; // while there is no device in place of a lost one
constexpr float MIXER_FULL_SCALE = -float( INT16_MIN );
constexpr float MIXER_RECOVERY = 1.0f / ( 0.5f * Mireo_Mixer::SAMPLE_RATE * Mireo_Mixer::CHANNELS ); // gain won back in a sample

struct Mireo_MixerState
{
    Mireo_MixerState() { m_apxSources.reserve( MIXER_EXPECTED_SOURCES ); }

    std::mutex m_xMutex; // guards the next four, and all that a source reads in AddTo
    std::vector<Mireo_MixerSource*> m_apxSources;
    std::array<float, MIXER_FADE_SAMPLES> m_afFadingOut = {}; // of sources that are silent now
    bool m_bMuted = false;
    bool m_bPaused = false;

    // Render's own.
    float m_fOpen = 1.0f; // on its way to 0 while muted or paused
    float m_fGain = 1.0f; // below 1 while shots and blasts add up to more than the device can play

    SDL_AudioDeviceID m_uDevice = 0;
    Uint32 m_uNextTry = 0; // ms
    bool m_bManual = false;
};

// Never destroyed: the device's thread may still run while the process ends, and global objects may own sources.
Mireo_MixerState& GetMixer()
{
    static Mireo_MixerState* const s_pxMixer = new Mireo_MixerState;
    return *s_pxMixer;
}

void FillDevice( void*, Uint8* pucOut, int iBytes )
{
    constexpr int FRAME_BYTES = Mireo_Mixer::CHANNELS * sizeof( int16_t );
    Mireo_Mixer::Render( reinterpret_cast<int16_t*>( pucOut ), iBytes / FRAME_BYTES );
}

SDL_AudioDeviceID OpenDevice() // 0 for none; else it waits to be started
{
    SDL_AudioSpec xWanted{};
    xWanted.freq = Mireo_Mixer::SAMPLE_RATE;
    xWanted.format = AUDIO_S16SYS;
    xWanted.channels = Mireo_Mixer::CHANNELS;
    xWanted.samples = MIXER_BLOCK_FRAMES;
    xWanted.callback = FillDevice;
    return SDL_OpenAudioDevice( nullptr, SDL_FALSE, &xWanted, nullptr, 0 );
}

void PlayFadingOut( std::span<float> afMix )
{
    auto& afFading = GetMixer().m_afFadingOut;
    const size_t uPlayed = std::min( afMix.size(), afFading.size() );
    std::transform( afFading.begin(), afFading.begin() + uPlayed, afMix.begin(), afMix.begin(), std::plus() );
    std::fill( std::shift_left( afFading.begin(), afFading.end(), uPlayed ), afFading.end(), 0.0f );
}

// A sum above full scale would be cut off, which crackles. So everything gets quieter instead, by the first sample that is too
// loud, and then recovers. Returns the gain at the end of the block, to begin the next one with.
float LimitLevel( std::span<float> afMix, float fGain )
{
    float fPeak = MIXER_FULL_SCALE;
    size_t uFirstTooLoud = afMix.size();
    for ( size_t u = 0; u < afMix.size(); ++u )
    {
        const float fLevel = std::abs( afMix[u] );
        fPeak = std::max( fPeak, fLevel );
        if ( fLevel * fGain > MIXER_FULL_SCALE )
            uFirstTooLoud = std::min( uFirstTooLoud, u );
    }
    const float fEndGain = std::min( MIXER_FULL_SCALE / fPeak, fGain + MIXER_RECOVERY * static_cast<float>( afMix.size() ) );
    if ( fGain == 1.0f && fEndGain == 1.0f )
        return 1.0f;

    const float fStep = 1.0f / static_cast<float>( uFirstTooLoud + 1 );
    for ( size_t u = 0; u < afMix.size(); ++u )
        afMix[u] *= std::lerp( fGain, fEndGain, std::min( static_cast<float>( u + 1 ) * fStep, 1.0f ) );
    return fEndGain;
}

int16_t ToOutputSample( float fSum )
{
    const float fClamped = std::clamp( fSum, float( INT16_MIN ), float( INT16_MAX ) );
    return static_cast<int16_t>( fClamped + std::copysign( 0.5f, fClamped ) );
}
}

void Mireo_Mixer::SetManual( bool bManual )
{
    GetMixer().m_bManual = bManual;
}

bool Mireo_Mixer::Initialise()
{
    Mireo_MixerState& xMixer = GetMixer();
    if ( xMixer.m_bManual || xMixer.m_uDevice )
        return true;

    if ( SDL_InitSubSystem( SDL_INIT_AUDIO ) != 0 )
    {
        Mireo_DebugPrintf( "No sound system: %s\n", SDL_GetError() );
        return false;
    }

    xMixer.m_uDevice = OpenDevice();
    if ( !xMixer.m_uDevice )
    {
        Mireo_DebugPrintf( "No sound device: %s\n", SDL_GetError() );
        SDL_QuitSubSystem( SDL_INIT_AUDIO );
        return false;
    }
    SDL_PauseAudioDevice( xMixer.m_uDevice, SDL_FALSE );
    return true;
}

void Mireo_Mixer::Shutdown()
{
    if ( const SDL_AudioDeviceID uDevice = std::exchange( GetMixer().m_uDevice, 0 ) )
    {
        SDL_CloseAudioDevice( uDevice );
        SDL_QuitSubSystem( SDL_INIT_AUDIO );
    }
}

void Mireo_Mixer::Update()
{
    Mireo_MixerState& xMixer = GetMixer();
    if ( !xMixer.m_uDevice || SDL_GetAudioDeviceStatus( xMixer.m_uDevice ) != SDL_AUDIO_STOPPED ||
         !SDL_TICKS_PASSED( SDL_GetTicks(), xMixer.m_uNextTry ) )
        return;

    // The lost one is the clock of sounds and films until there is another.
    xMixer.m_uNextTry = SDL_GetTicks() + MIXER_RETRY_MILLISECONDS;
    if ( const SDL_AudioDeviceID uDevice = OpenDevice() )
    {
        SDL_CloseAudioDevice( std::exchange( xMixer.m_uDevice, uDevice ) );
        SDL_PauseAudioDevice( uDevice, SDL_FALSE );
    }
}

void Mireo_Mixer::SetMuted( bool bMuted )
{
    const std::lock_guard xLock( GetMixer().m_xMutex );
    GetMixer().m_bMuted = bMuted;
}

void Mireo_Mixer::SetPaused( bool bPaused )
{
    const std::lock_guard xLock( GetMixer().m_xMutex );
    GetMixer().m_bPaused = bPaused;
}

void Mireo_Mixer::Render( int16_t* psOut, int iFrames )
{
    Mireo_MixerState& xMixer = GetMixer();
    std::array<float, MIXER_BLOCK_FRAMES * CHANNELS> afBlock;
    for ( int iLeft = iFrames; iLeft > 0; iLeft -= MIXER_BLOCK_FRAMES )
    {
        const std::span afMix( afBlock.data(), std::min( iLeft, MIXER_BLOCK_FRAMES ) * CHANNELS );
        std::ranges::fill( afMix, 0.0f );
        {
            const std::lock_guard xLock( xMixer.m_xMutex );
            PlayFadingOut( afMix );
            if ( !xMixer.m_bPaused || xMixer.m_fOpen > 0.0f )
                std::ranges::for_each( xMixer.m_apxSources, [&]( Mireo_MixerSource* pxSource ) { pxSource->AddTo( afMix ); } );

            const float fOpenTo = xMixer.m_bMuted || xMixer.m_bPaused ? 0.0f : 1.0f;
            for ( size_t u = 0; u < afMix.size(); u += CHANNELS )
            {
                xMixer.m_fOpen = Mireo_MixerSource::Glide( xMixer.m_fOpen, fOpenTo );
                afMix[u] *= xMixer.m_fOpen;
                afMix[u + 1] *= xMixer.m_fOpen;
            }
        }
        xMixer.m_fGain = LimitLevel( afMix, xMixer.m_fGain );
        psOut = std::ranges::transform( afMix, psOut, ToOutputSample ).out;
    }
}

void Mireo_MixerSource::Join()
{
    const auto xLock = Lock();
    GetMixer().m_apxSources.push_back( this );
}

void Mireo_MixerSource::Leave()
{
    const auto xLock = Lock();
    std::erase( GetMixer().m_apxSources, this );
}

void Mireo_MixerSource::FadeOut()
{
    auto& afFading = GetMixer().m_afFadingOut;
    std::array<float, MIXER_FADE_SAMPLES> afNext = {};
    AddTo( afNext );
    float fGain = 1.0f;
    for ( size_t u = 0; u < afNext.size(); u += Mireo_Mixer::CHANNELS )
    {
        fGain = Glide( fGain, 0.0f );
        afFading[u] += afNext[u] * fGain;
        afFading[u + 1] += afNext[u + 1] * fGain;
    }
}

std::unique_lock<std::mutex> Mireo_MixerSource::Lock()
{
    return std::unique_lock( GetMixer().m_xMutex );
}
