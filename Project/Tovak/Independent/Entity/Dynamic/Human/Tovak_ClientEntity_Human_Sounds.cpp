// The sounds that the events of a human's animations make: steps, cloth, and the handling of his weapon.

#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"

#include "Animation/Mireo_Animation.h"
#include "Core/Mireo_LOS.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Dynamic/Human/Tovak_Human_Layers.h"
#include "Entity/Tovak_Message_Human.h"
#include "Game/Tovak_Game_Core.h"
#include "Los/Tovak_LOS.h"
#include "Rendering/Mireo_Material_System.h"
#include "Sound/Tovak_Sound.h"
#include "SpecialFX/Mireo_Weather_System.h"
#include "SpecialFX/Tovak_Material_System.h"
#include "SpecialFX/Tovak_SpecialFX.h"

namespace
{
// The bits of the animations' markers. The place in a list is the sound's in its table.
constexpr uint32_t EVENT_EITHER_FOOT = 0x3;
constexpr uint32_t s_auFoleyEvents[] = { 0x40, 0x80, 0x100, 0x200, 0x400, 0x800, 0x8000, 0x10000, 0x20000 };
constexpr uint32_t s_auWeaponEvents[] = { 0x1000, 0x2000, 0x4000 };
constexpr uint32_t EVENT_PLANT = 0x40000;
constexpr int FOLEY_PLANT_TRIPWIRE = 9;
constexpr int FOLEY_PLANT_OTHER = 10;

constexpr int FIRST_SPLASH_SOUND = 4316, LAST_SPLASH_SOUND = 4319;
constexpr int FIRST_GEAR_SOUND = 6249, LAST_GEAR_SOUND = 6252;
constexpr int FIRST_STAB_SOUND = 4820, LAST_STAB_SOUND = 4822;
constexpr int WIRE_REEL_SOUND = 5306;
constexpr float STAB_VOLUME = 0.15f;

// A step is the louder the faster he goes. Others are heard well; a player's own steps stay in the background.
constexpr float STEP_VOLUME_PER_SPEED = 0.05f;
constexpr float STEP_QUIETEST = 0.9f, STEP_LOUDEST = 1.4f;
constexpr float STEP_PLAYER_SCALE = 0.85f;
constexpr float STEP_PLAYER_MAX_VOLUME = 0.65f;
constexpr float STEP_OTHERS_SCALE = 2.5f;
constexpr float STEP_PRONE_SCALE = 3.0f;
constexpr float STEP_SPLASH_SCALE = 1.1f;
constexpr float STEP_PITCH_SPREAD = 0.05f;
constexpr float STEP_LOUD_SPEED = 5.0f; // metres a second

constexpr float STEP_RAY_HEIGHT = 0.1f; // metres
constexpr float STEP_RAY_LENGTH = 0.5f;

// Rain turns these to mud and puddles.
constexpr uint8_t MATERIAL_SOFT_IN_RAIN = 10;
constexpr uint8_t MATERIAL_PUDDLED_IN_RAIN = 11;

bool Step_IsWet( int iMaterialID, Tovak_Material_Type eType, const Mireo_Vector_3& xFoot )
{
    if ( iMaterialID != MIREO_MATERIAL_NONE &&
         ( Mireo_Material_System::GetFlags( iMaterialID ) & MIREO_MATERIAL_FLAG_RAIN_SPLASH ) )
        return true;
    return Mireo_Weather_System::s_bRaining && ( eType == MATERIAL_SOFT_IN_RAIN || eType == MATERIAL_PUDDLED_IN_RAIN ) &&
           std::ranges::none_of( Mireo_Weather_System::GetBoxes(),
                                 [&]( const Mireo_WeatherBox& xShelter ) { return xShelter.m_xBox.ContainsPoint( xFoot ); } );
}

Tovak_SoundParams Step_GetSound( float fSpeed, bool bPlayer, bool bProne )
{
    float fVolume = STEP_VOLUME_PER_SPEED * fSpeed * Mireo_Maths::RandomFloatInRange( STEP_QUIETEST, STEP_LOUDEST );
    fVolume = bPlayer ? std::min( fVolume * STEP_PLAYER_SCALE, STEP_PLAYER_MAX_VOLUME ) : fVolume * STEP_OTHERS_SCALE;
    return { .m_fVolume = bProne ? fVolume * STEP_PRONE_SCALE : fVolume,
             .m_fPitch = 1.0f + Mireo_Maths::RandomFloatInRange( -STEP_PITCH_SPREAD, STEP_PITCH_SPREAD ),
             .m_iRangeClass = TOVAK_SOUND_RANGE_BODIES };
}
}

void Tovak_ClientEntity_Human::UpdateFootsteps( float fSpeed ) const
{
    if ( !( m_pxPrimaryAnim->GetMarkerFlags() & EVENT_EITHER_FOOT ) || Mireo_Timers::GetGameFrameTime() == 0.0f )
        return;

    const Mireo_Vector_3 xFoot = GetPosition();
    constexpr Mireo_Vector_3 UP = { 0.0f, -1.0f, 0.0f };
    const int iMaterialID = Mireo_LOS::FindGround( xFoot, STEP_RAY_HEIGHT, STEP_RAY_LENGTH ).m_sMaterialID;
    const Tovak_Material_Type eGround = Tovak_Material_System::GetMaterialType( iMaterialID );
    const bool bWet = Step_IsWet( iMaterialID, eGround, xFoot + UP * STEP_RAY_HEIGHT );
    const bool bProne = m_ePosture == TOVAK_HUMAN_POSTURE_PRONE;

    const bool bWades = eGround == TOVAK_MATERIAL_WATER;
    int iSoundID = 0, iEffect = 0;
    Tovak_Material_System::GetFootstepSound( bWades ? TOVAK_MATERIAL_BED : eGround, bProne, bWet, iSoundID, iEffect );
    if ( iEffect != 0 )
        Tovak_SpecialFX::CreateExplosion( bWades ? Tovak_LOS::FindWaterSurface( GetHeadPoint(), xFoot ) : xFoot, iEffect, UP,
                                          false );

    Tovak_SoundParams xSound = Step_GetSound( fSpeed, IsPlayer(), bProne );
    Tovak_Sound::PlaySoundAtPosition( iSoundID, xFoot, xSound );
    ReportFootstep( iSoundID, fSpeed );

    const int iGear = Mireo_Maths::RandomIntInRange( FIRST_GEAR_SOUND, LAST_GEAR_SOUND );
    if ( IsLocalPlayer() )
        Tovak_Sound::PlaySound( iGear, xSound.m_fVolume, xSound.m_fPitch );
    else
        Tovak_Sound::PlaySoundAtPosition( iGear, xFoot, xSound );

    if ( HasAnimFlag( TovakHuman_LayingWire ) && ( m_uMotionDirection & ( TOVAK_ANIMFLAG_FORWARD | TOVAK_ANIMFLAG_BACK ) ) )
        Tovak_Sound::PlaySoundAtPosition( WIRE_REEL_SOUND, xFoot, xSound );

    xSound.m_fVolume *= STEP_SPLASH_SCALE;
    if ( bWet && !bProne )
        Tovak_Sound::PlaySoundAtPosition( Mireo_Maths::RandomIntInRange( FIRST_SPLASH_SOUND, LAST_SPLASH_SOUND ), xFoot, xSound );
}

void Tovak_ClientEntity_Human::ReportFootstep( int iSoundID, float fSpeed ) const
{
    // The AI hears only a few sounds at a time: a marching column must not deafen it to a shot.
    if ( !IsPlayer() && !Tovak_Sound::GetAudibleSounds().empty() )
        return;

    const int iLoudness = fSpeed > STEP_LOUD_SPEED ? 3 : m_ePosture == TOVAK_HUMAN_POSTURE_STAND ? 2 : 1;
    Tovak_Sound::ReportAudibleSound(
        { .m_iLoudness = iLoudness, .m_uSourceGUID = GetGuid(), .m_xPosition = GetPosition(), .m_eSoundID = iSoundID } );
}

void Tovak_ClientEntity_Human::UpdateAnimEventSounds()
{
    const bool bStabs = m_eEquippedWeapon == TOVAK_ITEM_KNIFE && m_pxLayers->m_xAim.GetMarkerFlags( m_pxPrimaryAnim.get() ) != 0;
    if ( !std::exchange( m_pxLayers->m_bStabHeard, bStabs ) && bStabs )
    {
        Mireo_Vector_3 xBlade;
        GetMuzzlePoint( xBlade, nullptr, 0 );
        Tovak_Sound::PlaySoundAtPosition( Mireo_Maths::RandomIntInRange( FIRST_STAB_SOUND, LAST_STAB_SOUND ), xBlade,
                                          { .m_fVolume = STAB_VOLUME, .m_iRangeClass = TOVAK_SOUND_RANGE_BODIES } );
    }

    // Of the layers too: that is where he reloads.
    const uint32_t uEvents = m_pxPrimaryAnim->GetAllMarkerFlags() & ~EVENT_EITHER_FOOT;
    if ( uEvents == 0 || Mireo_Timers::GetGameFrameTime() == 0.0f )
        return;

    const bool bOwn = IsLocalPlayer();
    for ( int iFoley = 0; iFoley < std::ssize( s_auFoleyEvents ); ++iFoley )
    {
        if ( uEvents & s_auFoleyEvents[iFoley] )
            Tovak_Sound::PlaySoundFromTable( iFoley, GetPosition(), bOwn );
    }
    for ( int iAction = 0; iAction < std::ssize( s_auWeaponEvents ); ++iAction )
    {
        if ( uEvents & s_auWeaponEvents[iAction] )
            Tovak_Sound::PlayWeaponHandlingSound( iAction, Tovak_Item_Type{ m_eEquippedWeapon }, GetPosition(), m_ePosture,
                                                  bOwn );
    }
    if ( uEvents & EVENT_PLANT )
        Tovak_Sound::PlaySoundFromTable(
            m_eEquippedWeapon == TOVAK_ITEM_TRIPWIRE_GRENADE ? FOLEY_PLANT_TRIPWIRE : FOLEY_PLANT_OTHER, GetPosition(), bOwn );
}

bool Tovak_ClientEntity_Human::IsLocalPlayer() const
{
    return IsPlayer() && Tovak_Game_Core::FindPlayerByGuid( GetGuid() );
}
