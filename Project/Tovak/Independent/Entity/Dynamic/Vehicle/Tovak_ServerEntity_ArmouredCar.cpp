#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_ArmouredCar.h"

#include "Ai/Tovak_AI_Memory.h"
#include "Ai/Tovak_AI_System.h"
#include "Ai/Tovak_AI_Tuning.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_Human.h"
#include "Entity/Dynamic/Vehicle/Tovak_ClientEntity_ArmouredCar.h"
#include "Entity/Tovak_Message_Vehicle.h"
#include "LoadAndSave/Tovak_Core_Save_Data.h"
#include "Network/Mireo_Network.h"

namespace
{
constexpr float ARMOURED_CAR_MOST_ELEVATION = Mireo_Maths::Pi / 6; // up and down
constexpr float ARMOURED_CAR_TURRET_RATE = 0.5f;                   // radians a second
constexpr uint32_t ARMOURED_CAR_ROUNDS = 1000;
}

Tovak_ServerEntity_ArmouredCar::Tovak_ServerEntity_ArmouredCar( uint32_t uGuid )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_SimpleVehicle( TOVAK_VEHICLE_CLASS_ARMOURED_CAR ),
      m_pxGun( std::make_unique<Tovak_Weapon_System_MountedGun>( m_uGuid ) )
{
    m_pxGun->SetRotationLimits( 0.0f, Mireo_Maths::Deg360 );
    m_pxGun->SetElevationLimits( -ARMOURED_CAR_MOST_ELEVATION, ARMOURED_CAR_MOST_ELEVATION );
    m_pxGun->m_fRotationRate = m_pxGun->m_fElevationRate = ARMOURED_CAR_TURRET_RATE;
    m_pxGun->m_bUnlimitedBullets = true;
    m_pxGun->AddItems( TOVAK_ITEM_AMMO_BELT, ARMOURED_CAR_ROUNDS );
    m_pxGun->AddItems( TOVAK_ITEM_MG42, 1, TOVAK_PLACEMENT_EQUIP, TOVAK_FULL_MAGAZINE );
}

void Tovak_ServerEntity_ArmouredCar::ReadChunk( Mireo_RecordCursor& xRecord )
{
    Tovak_ServerEntity_SimpleVehicle::ReadChunk( xRecord );
    m_xBursts = { .m_bInBurst = true };
    if ( Tovak_Core_Save_Data::IsRestoringSavedGame() )
        m_xTruce.Start( Tovak_AI_Tuning::LONGEST_TRUCE_SECONDS );
}

void Tovak_ServerEntity_ArmouredCar::Process()
{
    Tovak_ServerEntity_SimpleVehicle::Process();
    if ( IsInactive() || IsHeldStill() )
        return;
    if ( IsDestroyed() || HasLostCrew() )
        return m_pxGun->ClearTarget();

    // Right after a load it has no client half yet to show a shot.
    auto* const pxShown = dynamic_cast<Tovak_ClientEntity_ArmouredCar*>( Tovak_ClientEntity_Vehicle::FindByGuid( m_uGuid ) );
    m_pxGun->PlaceMuzzle( *this );
    if ( ChooseTarget() && pxShown && m_xTruce.IsOver() && m_pxGun->IsAimedAtTarget() &&
         m_xBursts.Advance( *m_pxGun, m_pxAISystem.get() ) )
        m_pxGun->RequestPrimaryFire();
    m_pxGun->Update();

    if ( pxShown )
        pxShown->SetGunAngles( GetTurretRotation(), GetTurretElevation(), Mireo_Timers::GetNetworkTime() );
}

bool Tovak_ServerEntity_ArmouredCar::HasLostCrew() const
{
    return HasStateFlag( TOVAK_VEHICLE_CREWED ) && std::ranges::none_of( m_auSeats, []( uint32_t uSeated ) {
               const Tovak_ServerEntity_Human* const pxSeated = Tovak_ServerEntity_Human::FindByGuid( uSeated );
               return pxSeated && !pxSeated->IsDying();
           } );
}

bool Tovak_ServerEntity_ArmouredCar::ChooseTarget()
{
    const Tovak_AI_TargetParams xParams = { .m_uCurrentTarget = m_pxGun->GetTarget(),
                                            .m_fCurrentTargetWeight = 1.0f,
                                            .m_fInFrontWeight = 20.0f,
                                            .m_fHumanWeight = 30.0f,
                                            .m_fLauncherWeight = 100.0f };
    m_pxAISystem->UpdateSenses();

    bool bVisible = false;
    Tovak_AI_MemoryRecord xTarget;
    if ( !m_pxAISystem->GetMemory()->ChooseBestTarget( xParams, bVisible, xTarget ) )
    {
        m_xBursts.Wait();
        m_pxGun->ClearTarget();
        return false;
    }

    if ( bVisible )
        m_pxGun->SetTarget( xTarget.m_uGuid );
    else
        m_pxGun->SetTargetPosition( xTarget.m_xPosition );
    return bVisible;
}

void Tovak_ServerEntity_ArmouredCar::Update()
{
    const Tovak_Message_ArmouredCar xUpdate = { PackUpdate(), GetTurretRotation(), GetTurretElevation() };
    SendClientUpdate( Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, xUpdate, m_usClassification ) );
}

Mireo_Matrix_3x3 Tovak_ServerEntity_ArmouredCar::GetAimOrientation() const
{
    return m_pxGun->IsMuzzleStale() ? GetOrientation() : m_pxGun->GetMuzzleOrientation();
}
