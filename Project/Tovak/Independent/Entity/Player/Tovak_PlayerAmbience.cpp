#include "Entity/Player/Tovak_PlayerAmbience.h"

#include "Camera/Tovak_Camera_Curves.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Event/Tovak_ServerEntity_Event_IntermittentSound.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Sound/Mireo_Sound_System.h"
#include "Sound/Mireo_StreamingBackgroundSound_System.h"
#include "SpecialFX/Mireo_Weather_System.h"

namespace
{
constexpr std::array<int, 2> s_aiAmbienceRainSounds = { 6500, 6501 };         // moving, at rest
constexpr std::array<int, 3> s_aiAmbienceRustleSounds = { 6401, 6400, 6402 }; // from slow to fast

constexpr float AMBIENCE_RAIN_FADE_SECONDS = 0.5f;
constexpr float AMBIENCE_RAIN_VOLUME = 0.35f;
constexpr float AMBIENCE_RAIN_VOLUME_PER_SPEED = 0.15f;
constexpr float AMBIENCE_STILL_SPEED = 0.01f;
constexpr float AMBIENCE_RUSTLE_VOLUME_PER_SPEED = 0.7f;

// Deafness counts down: the background sinks until HELD, stays low until RECOVERING, and is back at 0.
constexpr float AMBIENCE_DEAFNESS_START = 0.65f;
constexpr float AMBIENCE_DEAFNESS_HELD = 0.5f;
constexpr float AMBIENCE_DEAFNESS_RECOVERING = 0.4f;
constexpr float AMBIENCE_DEAF_VOLUME = 0.7f;

constexpr float AMBIENCE_OPENING_VOLUME = 0.5f; // while a mission begins
constexpr float AMBIENCE_OPENING_SECONDS = 3.0f;
constexpr float AMBIENCE_OPENING_RISE = 0.25f; // a second
constexpr float AMBIENCE_FIRST_PERSON_VOLUME = 0.75f;
constexpr float AMBIENCE_INDOOR_VOLUME = 0.85f;
constexpr float AMBIENCE_PAUSED_VOLUME = 0.3f;
}

template <size_t uCOUNT>
void Tovak_PlayerAmbience::Loops<uCOUNT>::Play( const std::array<int, uCOUNT>& aiSoundIDs,
                                                const std::array<float, uCOUNT>& afVolumes )
{
    const bool bStarting = !std::exchange( m_bPlaying, true );
    if ( bStarting )
    {
        std::ranges::transform( aiSoundIDs, m_aiHandles.begin(), Mireo_Sound_System::CreateSound );
        if ( std::ranges::count( m_aiHandles, MIREO_INVALID_HANDLE ) > 0 )
            return Stop();
    }
    for ( size_t uLoop = 0; uLoop < uCOUNT; ++uLoop )
    {
        Mireo_Sound_System::SetSoundVolume( m_aiHandles[uLoop], afVolumes[uLoop] );
        if ( bStarting )
            Mireo_Sound_System::PlaySound( m_aiHandles[uLoop], true );
    }
}

template <size_t uCOUNT> void Tovak_PlayerAmbience::Loops<uCOUNT>::Stop()
{
    if ( !std::exchange( m_bPlaying, false ) )
        return;
    for ( int& iHandle : m_aiHandles )
    {
        if ( iHandle != MIREO_INVALID_HANDLE )
            Mireo_Sound_System::DestroySound( iHandle );
    }
}

template class Tovak_PlayerAmbience::Loops<2>;
template class Tovak_PlayerAmbience::Loops<3>;

void Tovak_PlayerAmbience::Update( const Circumstances& xNow )
{
    const bool bPaused = Tovak_Game_Core::IsPaused();
    UpdateRain( xNow );
    UpdateRustle( bPaused ? 0.0f : xNow.m_fSpeed );

    float fVolume = UpdateDeafness();
    if ( !Tovak_Game_Mode::IsGameNetworked() )
    {
        const float fRisingSeconds = std::max( Mireo_Timers::GetTotalGameTime() - AMBIENCE_OPENING_SECONDS, 0.0f );
        fVolume = std::min( fVolume, AMBIENCE_OPENING_VOLUME + fRisingSeconds * AMBIENCE_OPENING_RISE );
    }
    fVolume *= ( xNow.m_bFirstPerson ? AMBIENCE_FIRST_PERSON_VOLUME : 1.0f ) *
               ( xNow.m_bInsideBuilding ? AMBIENCE_INDOOR_VOLUME : 1.0f );
    Mireo_StreamingBackgroundSound_System::SetVolumeScale( bPaused ? AMBIENCE_PAUSED_VOLUME : fVolume );
}

void Tovak_PlayerAmbience::UpdateRain( const Circumstances& xNow )
{
    if ( !Mireo_Weather_System::s_bRaining || Mireo_Sound_System::s_bAmbientSoundsSuppressed )
        return m_xRain.Stop();
    if ( Tovak_Game_Core::IsPaused() )
        return m_xRain.Play( s_aiAmbienceRainSounds, {} );

    if ( std::exchange( m_bSheltered, xNow.m_bSheltered ) != xNow.m_bSheltered )
        m_fRainFadeSeconds = AMBIENCE_RAIN_FADE_SECONDS;
    m_fRainFadeSeconds = std::max( m_fRainFadeSeconds - Mireo_Timers::GetFrameTime(), 0.0f );
    const float fFadeLeft = m_fRainFadeSeconds / AMBIENCE_RAIN_FADE_SECONDS;

    const float fVolume = std::min( 1.0f, ( AMBIENCE_RAIN_VOLUME + AMBIENCE_RAIN_VOLUME_PER_SPEED * xNow.m_fSpeed ) *
                                              ( m_bSheltered ? fFadeLeft : 1.0f - fFadeLeft ) );
    const float fMoving = std::clamp( Tovak_SmootherStep( std::min( xNow.m_fSpeed, 1.0f ) ), 0.0f, 1.0f );
    m_xRain.Play( s_aiAmbienceRainSounds, { fVolume * std::sqrt( fMoving ), fVolume * std::sqrt( 1.0f - fMoving ) } );
}

// Up to a metre a second, each of the three hands over to the next.
void Tovak_PlayerAmbience::UpdateRustle( float fSpeed )
{
    const float fVolume = std::clamp( ( fSpeed - AMBIENCE_STILL_SPEED ) * AMBIENCE_RUSTLE_VOLUME_PER_SPEED, 0.0f, 1.0f );
    const float fAngle = std::min( fSpeed, 1.0f ) * Mireo_Maths::Pi;
    const auto fnShare = [fVolume]( float fShare ) { return fVolume * std::max( fShare, 0.0f ); };
    m_xRustle.Play( s_aiAmbienceRustleSounds,
                    { fnShare( std::cos( fAngle ) ), fnShare( std::sin( fAngle ) ), fnShare( -std::cos( fAngle ) ) } );
}

// Gives the volume of the background.
float Tovak_PlayerAmbience::UpdateDeafness()
{
    constexpr float SINKING_SECONDS = AMBIENCE_DEAFNESS_START - AMBIENCE_DEAFNESS_HELD;
    if ( Tovak_ServerEntity_Event_IntermittentSound::IsActive() )
    {
        if ( m_fDeafness == 0.0f )
            m_fDeafness = AMBIENCE_DEAFNESS_START;
        else if ( m_fDeafness < AMBIENCE_DEAFNESS_RECOVERING )
            m_fDeafness = AMBIENCE_DEAFNESS_START - SINKING_SECONDS * ( 1.0f - m_fDeafness / AMBIENCE_DEAFNESS_RECOVERING );
        m_fDeafness = std::max( m_fDeafness, AMBIENCE_DEAFNESS_HELD );
    }
    m_fDeafness = std::max( m_fDeafness - Mireo_Timers::GetFrameTime(), 0.0f );

    const float fDepth = std::min(
        { ( AMBIENCE_DEAFNESS_START - m_fDeafness ) / SINKING_SECONDS, m_fDeafness / AMBIENCE_DEAFNESS_RECOVERING, 1.0f } );
    return Mireo_Maths::Lerp( 1.0f, AMBIENCE_DEAF_VOLUME, fDepth );
}
