#include "Entity/Dynamic/Vehicle/Tovak_FireLoop.h"

#include "Core/Mireo_Timers.h"
#include "Entity/Dynamic/Tovak_ClientEntity_Actor.h"
#include "Entity/Event/Tovak_BulletCamera.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Mission_System.h"
#include "Sound/Mireo_Sound_System.h"
#include "Sound/Tovak_Sound.h"
#include "Weapons/Tovak_Inventory.h"

namespace
{
constexpr float FIRE_LOOP_TIME_OUT = 1.0f; // seconds without news of a shot
constexpr float FIRE_LOOP_INTERVAL_SPREAD = 0.05f;

// No two guns sound quite alike, and none the same from shot to shot. A player's own is a little deeper.
constexpr float FIRE_LOOP_PITCH_SPREAD = 0.025f;
constexpr float FIRE_LOOP_PITCH_STEP = 0.005f;
constexpr float FIRE_LOOP_OWN_PITCH_SHIFT = -0.02f;
constexpr float FIRE_LOOP_LOWEST_PITCH = 0.9f;
constexpr float FIRE_LOOP_HIGHEST_PITCH = 1.1f;
constexpr float FIRE_LOOP_LOWEST_VOLUME = 0.9f;

constexpr int s_aiAutomaticFireSounds[] = { 4050, 4060, 4070, 4080 };
constexpr int FIRE_LOOP_SOUND_VARIANTS = 3; // each of them, and those behind it

// The fighting in this mission is heard from far away.
constexpr int FIRE_LOOP_WIDE_MISSION = 6;
constexpr float FIRE_LOOP_WIDE_INNER_RANGE = 8.0f;
constexpr float FIRE_LOOP_WIDE_OUTER_RANGE = 350.0f;

float FireLoop_Spread( float fLargest )
{
    return Mireo_Maths::RandomFloatInRange( -fLargest, fLargest );
}
}

Tovak_FireLoop::~Tovak_FireLoop()
{
    if ( m_iSound != MIREO_INVALID_HANDLE )
        Mireo_Sound_System::DestroySound( m_iSound );
}

void Tovak_FireLoop::Start( int eWeaponType, int iMuzzle, const Mireo_Vector_3& xMuzzle, float fTime )
{
    if ( !MIREO_VERIFY( Tovak_Inventory::IsSidearmOrAutomatic( Tovak_Item_Type{ eWeaponType } ), "Not a machine gun" ) ||
         fTime < m_fTime )
        return;

    const bool bWasRunning = m_iSound != MIREO_INVALID_HANDLE && m_eWeaponType != TOVAK_ITEM_NULL;
    m_fTime = fTime;
    m_iMuzzle = iMuzzle;
    m_eWeaponType = eWeaponType;
    m_fTimeSinceNotified = 0.0f;

    if ( bWasRunning && GoesOnByItself() )
        return;

    const bool bOwn = Tovak_Game_Core::FindPlayerByGuid( m_xOwner.GetGuid() );
    m_fPitch =
        1.0f + FireLoop_Spread( FIRE_LOOP_PITCH_SPREAD ) + ( bOwn ? FIRE_LOOP_OWN_PITCH_SHIFT : -FIRE_LOOP_OWN_PITCH_SHIFT );
    m_fVolume = Mireo_Maths::RandomFloatInRange( FIRE_LOOP_LOWEST_VOLUME, 1.0f );
    PlayShot( xMuzzle );
}

void Tovak_FireLoop::Stop( float fTime )
{
    if ( fTime < m_fTime )
        return;
    m_fTime = fTime;
    m_eWeaponType = TOVAK_ITEM_NULL;
}

void Tovak_FireLoop::Update()
{
    const float fSeconds = Mireo_Timers::GetGameFrameTime();
    m_fTimeSinceNotified += fSeconds;
    if ( m_fTimeSinceNotified > FIRE_LOOP_TIME_OUT )
        m_eWeaponType = TOVAK_ITEM_NULL;
    if ( m_iSound == MIREO_INVALID_HANDLE )
        return;

    if ( m_eWeaponType == TOVAK_ITEM_NULL )
    {
        if ( !Mireo_Sound_System::IsSoundPlaying( m_iSound ) )
            Mireo_Sound_System::DestroySound( m_iSound );
        return;
    }

    m_fTimeToNextShot -= fSeconds;
    if ( m_fTimeToNextShot <= 0.0f && GoesOnByItself() && !Tovak_BulletCamera::IsRunning() )
    {
        Mireo_Vector_3 xMuzzle = m_xOwner.GetPosition();
        m_xOwner.GetMuzzlePoint( xMuzzle, nullptr, m_iMuzzle );
        PlayShot( xMuzzle );
    }
}

// A pistol fires once for each pull of its trigger, and word that it has stopped may come after its next shot would.
bool Tovak_FireLoop::GoesOnByItself() const
{
    return !Tovak_Inventory::IsPistol( Tovak_Item_Type{ m_eWeaponType } ) &&
           !Tovak_Game_Core::FindPlayerByGuid( m_xOwner.GetGuid() );
}

void Tovak_FireLoop::PlayShot( const Mireo_Vector_3& xMuzzle )
{
    if ( m_iSound != MIREO_INVALID_HANDLE )
        Mireo_Sound_System::DestroySound( m_iSound );

    const Tovak_Item_Type eType{ m_eWeaponType };
    m_fPitch = std::clamp( m_fPitch + FireLoop_Spread( FIRE_LOOP_PITCH_STEP ), FIRE_LOOP_LOWEST_PITCH, FIRE_LOOP_HIGHEST_PITCH );
    m_fTimeToNextShot =
        ( Tovak_Inventory::GetFireInterval( eType, m_xOwner.IsPlayer() ) + FireLoop_Spread( FIRE_LOOP_INTERVAL_SPREAD ) ) /
        m_fPitch;

    int iSoundID = Tovak_Inventory::GetFireSoundId( eType );
    Tovak_SoundParams xParams = { .m_fVolume = m_fVolume,
                                  .m_fPitch = m_fPitch,
                                  .m_iRangeClass = TOVAK_SOUND_RANGE_WEAPONS,
                                  .m_piHandle = &m_iSound,
                                  .m_bKeepsPitch = m_xOwner.IsPlayer() }; // as PlayWeaponFireSound
    if ( iSoundID != TOVAK_SID_PISTOL_FIRE && iSoundID != TOVAK_SID_PISTOL_SILENCED_FIRE )
    {
        MIREO_ASSERT( std::ranges::count( s_aiAutomaticFireSounds, iSoundID ), "Wrong machine gun sound" );
        iSoundID += Mireo_Maths::RandomIntInRange( 0, FIRE_LOOP_SOUND_VARIANTS - 1 );
        if ( Tovak_Mission_System::GetCurrentMission() == FIRE_LOOP_WIDE_MISSION )
        {
            xParams.m_fInnerRange = FIRE_LOOP_WIDE_INNER_RANGE;
            xParams.m_fOuterRange = FIRE_LOOP_WIDE_OUTER_RANGE;
        }
    }
    Tovak_Sound::PlaySoundAtPosition( iSoundID, xMuzzle, xParams );
}
