// A vehicle's engine is up to five loops, which exist only while it is manned and in play. Every update sets them anew.

#include "Entity/Dynamic/Vehicle/Tovak_ClientEntity_Vehicle.h"

#include "Animation/Mireo_Animation.h"
#include "Entity/Event/Tovak_BulletCamera.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Mission_System.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Sound/Mireo_Sound_System.h"
#include "Sound/Tovak_Sound.h"
#include "Weapons/Tovak_MountedGun_Client.h"

namespace
{
using EngineSounds = Mireo_Sound_System;

constexpr int ENGINE_RANGE_CLASS = 1;
constexpr float ENGINE_NEAR_SHARE = 0.125f;     // of a range: within it a sound has its full volume
constexpr float ENGINE_HANDOVER_SHARE = 0.875f; // of the near sound's range: from there the far one fades

// Missions in which engines carry otherwise.
constexpr int ENGINE_NEAR_TANKS_MISSION = 2;
constexpr int ENGINE_FAR_TRAFFIC_MISSION = 11;
constexpr int ENGINE_FAR_COLUMN_MISSION = 27;

// Metres.
constexpr float ENGINE_HEAVY_NEAR_RANGE = 15.0f, ENGINE_HEAVY_NEAR_RANGE_WIDE = 20.0f;
constexpr float ENGINE_TANK_EXTRA_RANGE = 15.0f;

constexpr float ENGINE_HEAVY_FAR_VOLUME = 0.65f;
constexpr float ENGINE_FULL_DRIVE_SPEED = 1.0f; // metres a second; up to there the idling fades into the driving
constexpr float ENGINE_LOWEST_DRIVE_PITCH = 0.85f, ENGINE_MOST_PITCH_RISE = 0.6f;
constexpr float ENGINE_IDLE_WAVER = 0.05f;
constexpr float ENGINE_BULLET_CAMERA_PITCH = 0.3f;

constexpr float ENGINE_TRACK_VOLUME = 0.9f, ENGINE_TRACK_PITCH = 0.75f;
constexpr float ENGINE_TRACK_SILENT_SPEED = 0.25f, ENGINE_TRACK_FADE_SPEEDS = 1.5f;

constexpr Tovak_MountedGun_Client::Sounds ENGINE_TURRET_SOUNDS = { 7005, 7005, 30.0f, 3.0f, 0.6f, 0.8f, 0.8f };

// Bits of an animation's markers, and what they sound like.
constexpr uint32_t ENGINE_MARKER_STEPS = 0x3, ENGINE_MARKER_DOOR_OPENS = 1 << 19, ENGINE_MARKER_DOOR_SHUTS = 1 << 20;
constexpr int ENGINE_DOOR_OPENS_ENTRY = 11, ENGINE_DOOR_SHUTS_ENTRY = 12;
constexpr int s_aiEngineFirstStepSounds[] = { 6213, 6249 }; // each of four

bool Engine_IsMission( int iMission )
{
    return Tovak_Mission_System::GetCurrentMission() == iMission;
}

float Engine_GetPitchFactor()
{
    return Tovak_BulletCamera::IsRunning() ? ENGINE_BULLET_CAMERA_PITCH : 1.0f;
}

void Engine_ForEach( std::span<const int> aiSounds, auto fnUse )
{
    for ( const int iSound : aiSounds )
    {
        if ( iSound != MIREO_INVALID_HANDLE )
            fnUse( iSound );
    }
}
}

void Tovak_ClientEntity_Vehicle::StartSounds()
{
    if ( !Tovak_Game_Client::IsInitialised() )
        return;

    for ( int iSound = 0; iSound < TOVAK_NUM_ENGINE_SOUNDS; ++iSound )
    {
        int& iHandle = m_aiSounds[iSound];
        const int iSoundID = m_xPresentation.m_aiSounds[iSound];
        if ( iHandle != MIREO_INVALID_HANDLE || iSoundID == MIREO_SID_NO_SOUND || !EngineSounds::IsSoundLoaded( iSoundID ) )
            continue;

        const auto [fInner, fOuter] =
            GetSoundRange( static_cast<Tovak_EngineSound>( iSound ), m_eKind == TOVAK_VEHICLE_CLASS_PLANE );
        iHandle = EngineSounds::Create3DSound( iSoundID, GetPosition(), fOuter, fInner, true );
        if ( iHandle != MIREO_INVALID_HANDLE )
        {
            EngineSounds::SetSoundVolume( iHandle, 0.0f );
            EngineSounds::SetSoundOcclusion( iHandle, false );
            if ( !EngineSounds::PlaySound( iHandle, true ) )
                EngineSounds::DestroySound( iHandle );
        }
        MIREO_ASSERT( iHandle != MIREO_INVALID_HANDLE, "Failed to start vehicle sound" );
    }
    if ( Tovak_MountedGun_Client* const pxTurret = GetTurretSound() )
        pxTurret->StartSounds( GetPosition(), ENGINE_TURRET_SOUNDS );
}

void Tovak_ClientEntity_Vehicle::UpdateSounds()
{
    const bool bPlane = m_eKind == TOVAK_VEHICLE_CLASS_PLANE;
    const bool bEmpty = std::ranges::count( m_auPassengers, MIREO_GUID_UNREGISTERED ) == TOVAK_MAX_SEATS;
    if ( IsDead() || ( !bPlane && ( IsOutOfPlay() || bEmpty ) ) )
        return DestroySounds();

    StartSounds();
    if ( bPlane )
        UpdatePlaneEngine();
    else
        UpdateEngine();

    Engine_ForEach( m_aiSounds, [&]( int iSound ) { EngineSounds::SetSoundPosition( iSound, GetPosition() ); } );
    if ( const Tovak_MountedGun_Client* const pxTurret = GetTurretSound() )
        pxTurret->SetSoundPosition( GetPosition() );
}

void Tovak_ClientEntity_Vehicle::UpdateEngine() const
{
    const float fTrackShare = std::clamp( ( m_fSpeed - ENGINE_TRACK_SILENT_SPEED ) / ENGINE_TRACK_FADE_SPEEDS, 0.0f, 1.0f );
    SetSound( TOVAK_ENGINE_TRACK, ENGINE_TRACK_VOLUME * fTrackShare, ENGINE_TRACK_PITCH );

    const float fNear = GetEngineVolume();
    const float fFar =
        fNear * ( !IsHeavy() ? 1.0f : ENGINE_HEAVY_FAR_VOLUME * ( Engine_IsMission( ENGINE_NEAR_TANKS_MISSION ) ? 0.5f : 1.0f ) );
    const bool bDriving = m_fSpeed > ENGINE_FULL_DRIVE_SPEED;
    const float fDriveShare = std::min( std::abs( m_fSpeed ) / ENGINE_FULL_DRIVE_SPEED, 1.0f );
    const float fRise =
        std::clamp( m_xPresentation.m_fPitchPerSpeed * ( m_fSpeed - ENGINE_FULL_DRIVE_SPEED ), 0.0f, ENGINE_MOST_PITCH_RISE );
    const float fDrivePitch = m_xPresentation.m_fPitch * ( bDriving ? ENGINE_LOWEST_DRIVE_PITCH + fRise : 1.0f );

    for ( const auto& [eIdle, eDrive, fVolume] : { std::tuple{ TOVAK_ENGINE_IDLE, TOVAK_ENGINE_DRIVE, fNear },
                                                   std::tuple{ TOVAK_ENGINE_IDLE_FAR, TOVAK_ENGINE_DRIVE_FAR, fFar } } )
    {
        const float fIdlePitch =
            bDriving ? 1.0f + Mireo_Maths::RandomFloatInRange( -ENGINE_IDLE_WAVER, ENGINE_IDLE_WAVER ) : m_xPresentation.m_fPitch;
        SetSound( eIdle, bDriving ? fVolume : fVolume * ( 1.0f - fDriveShare ), fIdlePitch * Engine_GetPitchFactor() );
        SetSound( eDrive, fVolume * fDriveShare, fDrivePitch * Engine_GetPitchFactor() );
    }
}

// Its loops are kept, and only paused.
void Tovak_ClientEntity_Vehicle::UpdatePlaneEngine()
{
    const bool bSilent = IsOutOfPlay() || !HasLivingDriver();
    Engine_ForEach( m_aiSounds, bSilent ? EngineSounds::PauseSound : EngineSounds::ResumeSound );

    const float fPitch = m_xPresentation.m_fPitch * ( m_xPresentation.m_fPitchPerSpeed * m_fSpeed + ENGINE_LOWEST_DRIVE_PITCH );
    for ( const Tovak_EngineSound eSound : { TOVAK_ENGINE_DRIVE, TOVAK_ENGINE_DRIVE_FAR } )
        SetSound( eSound, bSilent ? 0.0f : GetEngineVolume(), bSilent ? 1.0f : fPitch * Engine_GetPitchFactor() );
}

void Tovak_ClientEntity_Vehicle::SetSound( Tovak_EngineSound eSound, float fVolume, float fPitch ) const
{
    const int iHandle = m_aiSounds[eSound];
    if ( iHandle == MIREO_INVALID_HANDLE )
        return;
    const auto [fInner, fOuter] = GetSoundRange( eSound, true );
    EngineSounds::SetSoundVolume( iHandle, fVolume );
    EngineSounds::SetSoundPitch( iHandle, fPitch );
    EngineSounds::SetSoundRanges( iHandle, fInner, fOuter );
}

void Tovak_ClientEntity_Vehicle::PlayMarkerSounds() const
{
    const uint32_t uMarkers = m_pxPrimaryAnim->GetAllMarkerFlags();
    if ( uMarkers & ENGINE_MARKER_DOOR_OPENS )
        Tovak_Sound::PlaySoundFromTable( ENGINE_DOOR_OPENS_ENTRY, GetPosition(), false );
    if ( uMarkers & ENGINE_MARKER_DOOR_SHUTS )
        Tovak_Sound::PlaySoundFromTable( ENGINE_DOOR_SHUTS_ENTRY, GetPosition(), false );
    if ( !( uMarkers & ENGINE_MARKER_STEPS ) )
        return;

    const Tovak_SoundParams xParams = { .m_fPitch = Mireo_Maths::RandomFloatInRange( 0.9f, 1.1f ),
                                        .m_iRangeClass = TOVAK_SOUND_RANGE_BODIES };
    for ( const int iFirst : s_aiEngineFirstStepSounds )
        Tovak_Sound::PlaySoundAtPosition( iFirst + Mireo_Maths::RandomIntInRange( 0, 3 ), GetPosition(), xParams );
}

void Tovak_ClientEntity_Vehicle::DestroySounds()
{
    Engine_ForEach( m_aiSounds, []( int iSound ) { EngineSounds::DestroySound( iSound ); } );
    m_aiSounds.fill( MIREO_INVALID_HANDLE );
    if ( Tovak_MountedGun_Client* const pxTurret = GetTurretSound() )
        pxTurret->StopSounds();
}

void Tovak_ClientEntity_Vehicle::OnHide()
{
    Engine_ForEach( m_aiSounds, EngineSounds::PauseSound );
    if ( const Tovak_MountedGun_Client* const pxTurret = GetTurretSound() )
        pxTurret->PauseSounds();
}

void Tovak_ClientEntity_Vehicle::OnShow()
{
    Engine_ForEach( m_aiSounds, EngineSounds::ResumeSound );
    if ( const Tovak_MountedGun_Client* const pxTurret = GetTurretSound() )
        pxTurret->ResumeSounds();
}

// ---- Questions ----

float Tovak_ClientEntity_Vehicle::GetDriveSoundRange() const
{
    return m_xPresentation.m_fDriveRange +
           ( IsTank() && Engine_IsMission( ENGINE_NEAR_TANKS_MISSION ) ? ENGINE_TANK_EXTRA_RANGE : 0.0f );
}

// With the level's scales.
Tovak_ClientEntity_Vehicle::SoundRange Tovak_ClientEntity_Vehicle::GetSoundRange( Tovak_EngineSound eSound, bool bRunning ) const
{
    const float fScale = Engine_IsMission( ENGINE_FAR_COLUMN_MISSION )                  ? ( IsHeavy() ? 1.5f : 2.5f )
                         : Engine_IsMission( ENGINE_FAR_TRAFFIC_MISSION ) && !IsHeavy() ? 2.7f
                                                                                        : 1.0f;
    const float fDrive = GetDriveSoundRange();
    const float fFar = m_xPresentation.m_fFarRange + fDrive - m_xPresentation.m_fDriveRange;
    const float fIdle = fDrive * m_xPresentation.m_fIdleRangeShare;
    const float fHeavyNear =
        Engine_IsMission( ENGINE_NEAR_TANKS_MISSION ) ? ENGINE_HEAVY_NEAR_RANGE_WIDE : ENGINE_HEAVY_NEAR_RANGE;

    SoundRange xRange;
    switch ( eSound )
    {
    case TOVAK_ENGINE_IDLE: xRange = { IsHeavy() ? ENGINE_HEAVY_NEAR_RANGE : fIdle * ENGINE_NEAR_SHARE, fIdle }; break;
    case TOVAK_ENGINE_IDLE_FAR: xRange = { fIdle * ENGINE_HANDOVER_SHARE, fFar * m_xPresentation.m_fIdleRangeShare }; break;
    case TOVAK_ENGINE_DRIVE_FAR: xRange = { ( bRunning ? fDrive * ENGINE_HANDOVER_SHARE : fFar ) * fScale, fFar * fScale }; break;
    default: xRange = { ( IsHeavy() ? fHeavyNear : fDrive * ENGINE_NEAR_SHARE ) * fScale, fDrive * fScale };
    }
    Tovak_Sound::GetSoundRanges( m_xPresentation.m_aiSounds[eSound], ENGINE_RANGE_CLASS, xRange.m_fInner, xRange.m_fOuter,
                                 xRange.m_fInner, xRange.m_fOuter );
    return xRange;
}

float Tovak_ClientEntity_Vehicle::GetEngineVolume() const
{
    return std::min( m_xPresentation.m_fBaseVolume + m_xPresentation.m_fVolumePerSpeed * std::abs( m_fSpeed ),
                     m_xPresentation.m_fMaxVolume );
}

bool Tovak_ClientEntity_Vehicle::IsHeavy() const
{
    return m_iVehicleType == TOVAK_VEHICLE_T34 || m_iVehicleType == TOVAK_VEHICLE_KINGTIGER ||
           m_iVehicleType == TOVAK_VEHICLE_TIGER || m_iVehicleType == TOVAK_VEHICLE_IS_2;
}

bool Tovak_ClientEntity_Vehicle::IsOutOfPlay() const
{
    return IsHidden() || !Tovak_Game_Core::IsStarted() || Tovak_Game_Core::IsPaused() || Tovak_Game_Core::IsCutscenePlaying();
}
