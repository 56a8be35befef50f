/*
 * Adds several guns, a recoil and a ground shake to the common vehicle. Angles arrive from updates
 * or SetGunAngles, wait in the mounted guns and reach the body in UpdateWeaponAnims. The first
 * gun's rotation also chooses the recoil when a shell is fired. Render shakes nearby players at
 * intervals for as long as the tank is alive and visible.
 */
#include "Entity/Dynamic/Vehicle/Tovak_ClientEntity_Tank.h"

#include "Animation/Mireo_Animation.h"
#include "Animation/Tovak_Animation_Vehicle.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Entity/Tovak_Message_Vehicle.h"
#include "Game/Tovak_Game_Core.h"
#include "Network/Tovak_MsgID.h"

void Tovak_ClientEntity_Tank::Render()
{
    constexpr float SHAKE_INTERVAL = 0.2f, SHAKE_SHARE_OF_HEARING = 1.0f / 3.0f;
    constexpr int SHAKE_STRENGTH = 1;

    Tovak_ClientEntity_Vehicle::Render();
    if ( IsDead() || IsHidden() || Tovak_Game_Core::IsCutscenePlaying() )
        return;
    // The timer stands still while the tank is hidden or a cutscene plays. At 30 frames a second,
    // 0.2 seconds comes to a shake about every sixth frame.
    m_fShakeTimer -= Mireo_Timers::GetGameFrameTime();
    if ( m_fShakeTimer > 0.0f )
        return;

    m_fShakeTimer = SHAKE_INTERVAL;
    for ( int iPlayer = 0; iPlayer < Tovak_Game_Core::GetNumberOfPlayers(); ++iPlayer )
    {
        // The shake reaches a third as far as the drive sound: 30 metres if that is heard at 90.
        if ( Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::GetPlayer( iPlayer ) )
            pxPlayer->ApplyExplosionShake( GetPosition(), GetDriveSoundRange() * SHAKE_SHARE_OF_HEARING, SHAKE_STRENGTH );
    }
}

void Tovak_ClientEntity_Tank::UpdateWeaponAnims()
{
    for ( int iGun = 0; iGun < Tovak_Message_Tank::NUM_GUNS; ++iGun )
        m_axGuns[iGun].UpdateAnimations( *m_pxPrimaryAnim, Tovak_Animation_Vehicle::GetTurretRotateAnim( m_iVehicleType, iGun ),
                                         Tovak_Animation_Vehicle::GetTurretPitchAnim( m_iVehicleType, iGun ) );
}

void Tovak_ClientEntity_Tank::ResetAnims()
{
    Tovak_ClientEntity_Vehicle::ResetAnims();
    for ( Tovak_MountedGun_Client& xGun : m_axGuns )
        xGun.Reset();
}

bool Tovak_ClientEntity_Tank::HandleMessage( const Mireo_Message* pxMessage )
{
    // The first byte is read as an item only once the message is known to report fire. Other guns'
    // shots cause no recoil, nor does a shell from a dead tank.
    if ( pxMessage &&
         ( pxMessage->GetMsgID() == TOVAK_MSG_FIRE_NOTIFY || pxMessage->GetMsgID() == TOVAK_MSG_FIRE_NOTIFY_TRACER ) &&
         pxMessage->GetReader().Read<uint8_t>() == TOVAK_ITEM_SHELL && !IsDead() )
        Recoil();
    // The base class gets the message in any case, because the recoil is only an addition to its
    // handling of the shot.
    return Tovak_ClientEntity_Vehicle::HandleMessage( pxMessage );
}

void Tovak_ClientEntity_Tank::Recoil()
{
    constexpr int aeBY_QUARTER[] = { TOVAK_ANIM_VEHICLE_RECOIL_FRONT, TOVAK_ANIM_TANK_RECOIL_RIGHT, TOVAK_ANIM_TANK_RECOIL_BACK,
                                     TOVAK_ANIM_TANK_RECOIL_LEFT };
    // Rounds to the nearest quarter turn. 100 degrees gives 1, the right; 350 degrees gives 4,
    // which the remainder brings back to 0, the front.
    PlayVehicleAnim( aeBY_QUARTER[std::lround( m_axGuns[0].GetRotation() / Mireo_Maths::Deg90 ) % std::ssize( aeBY_QUARTER )],
                     false );
}

void Tovak_ClientEntity_Tank::ReadClientUpdate( const Mireo_Message& xMessage )
{
    Tovak_Message_Tank xUpdate;
    if ( !ReadUpdate( xMessage, xUpdate ) )
        return;
    ApplyVehicleUpdate( xUpdate.m_xVehicle, xMessage.m_fSentTime );
    // Each gun gets the sending time, so it can tell these angles from newer ones.
    for ( int iGun = 0; iGun < Tovak_Message_Tank::NUM_GUNS; ++iGun )
        m_axGuns[iGun].SetAngles( xUpdate.m_afRotations[iGun], xUpdate.m_afElevations[iGun], xMessage.m_fSentTime );
}

// By the clock of the updates, or one of the two sources would always seem old.
void Tovak_ClientEntity_Tank::SetGunAngles( int iGun, float fRotation, float fElevation )
{
    // A gun number out of range is ignored without a report.
    if ( iGun >= 0 && iGun < Tovak_Message_Tank::NUM_GUNS )
        m_axGuns[iGun].SetAngles( fRotation, fElevation, Mireo_Timers::GetNetworkTime() );
}

bool Tovak_ClientEntity_Tank::GetMuzzlePoint( Mireo_Vector_3& xPosition, Mireo_Matrix_3x3* pxOrientation, int iMuzzle ) const
{
    // The second muzzle has its own marker, looked up on each call, and fails if the model lacks
    // it. Any other index is treated as the main muzzle, which has a cache and a fallback.
    return iMuzzle == 1 ? FindMarker( "muz2", xPosition, pxOrientation )
                        : Tovak_ClientEntity_Vehicle::GetMuzzlePoint( xPosition, pxOrientation, 0 );
}
