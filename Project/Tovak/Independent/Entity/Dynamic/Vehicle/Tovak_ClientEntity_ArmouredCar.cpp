/*
 * Splits each update between the turret and the wheeled vehicle, both stamped with the time it was
 * sent. The angles only reach the body when UpdateWeaponAnims applies them to the turret's two
 * animations.
 */
#include "Entity/Dynamic/Vehicle/Tovak_ClientEntity_ArmouredCar.h"

#include "Animation/Mireo_Animation.h"
#include "Animation/Tovak_Animation_Vehicle.h"
#include "Entity/Tovak_Message_Vehicle.h"

void Tovak_ClientEntity_ArmouredCar::ReadClientUpdate( const Mireo_Message& xMessage )
{
    Tovak_Message_ArmouredCar xUpdate;
    // An update that cannot be read changes neither the turret nor the vehicle.
    if ( !ReadUpdate( xMessage, xUpdate ) )
        return;
    SetGunAngles( xUpdate.m_fRotation, xUpdate.m_fElevation, xMessage.m_fSentTime );
    ApplyVehicleUpdate( xUpdate.m_xVehicle, xMessage.m_fSentTime );
}

void Tovak_ClientEntity_ArmouredCar::UpdateWeaponAnims()
{
    m_xTurret.UpdateAnimations( *m_pxPrimaryAnim, Tovak_Animation_Vehicle::GetTurretRotateAnim( m_iVehicleType, 0 ),
                                Tovak_Animation_Vehicle::GetTurretPitchAnim( m_iVehicleType, 0 ) );
}

void Tovak_ClientEntity_ArmouredCar::ResetAnims()
{
    m_xTurret.Reset();
    Tovak_ClientEntity_WheeledVehicle::ResetAnims();
}
