#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_SimpleVehicle.h"

#include "Core/Mireo_Timers.h"
#include "Director/Tovak_Director_Vehicle.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_Human.h"
#include "Sound/Tovak_Sound.h"

Tovak_ServerEntity_SimpleVehicle::~Tovak_ServerEntity_SimpleVehicle() = default;

void Tovak_ServerEntity_SimpleVehicle::Fields( Mireo_RecordCursor& xRecord )
{
    constexpr uint32_t VERSION = 0, LONG_TRUCK_VERSION = 1;
    constexpr size_t LONG_TRUCK_BYTES = 8;

    const uint32_t uVersion = xRecord.Version( VERSION );
    if ( IsTruck() && uVersion == LONG_TRUCK_VERSION )
        xRecord.Skip( LONG_TRUCK_BYTES );
    else
        MIREO_ASSERT( uVersion == VERSION, IsTruck()         ? "Invalid chunk version in truck entity"
                                           : IsArmouredCar() ? "Invalid chunk version in ArmouredCar entity"
                                                             : "Bad chunk version" );
    Tovak_ServerEntity_Vehicle::Fields( xRecord );
}

// ---- Truck ----

Tovak_ServerEntity_Truck::Tovak_ServerEntity_Truck( uint32_t uGuid )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_SimpleVehicle( TOVAK_VEHICLE_CLASS_TRUCK )
{
}

float Tovak_ServerEntity_Truck::GetWeaponDamageScale( Tovak_Attachment_Type eHitAttachment ) const
{
    return eHitAttachment == TOVAK_HIT_FUEL_TANKS || eHitAttachment == TOVAK_HIT_FUEL_CAP ? 2.0f : 1.0f;
}

// ---- Train ----

Tovak_ServerEntity_Train::Tovak_ServerEntity_Train( uint32_t uGuid )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_SimpleVehicle( TOVAK_VEHICLE_CLASS_TRAIN )
{
}

void Tovak_ServerEntity_Train::Process()
{
    constexpr float INTERVAL = 1.0f; // seconds
    constexpr int LOUDNESS = 5, SOUND_ID = 7040;

    if ( CanUpdate() && IsInAction() )
    {
        m_fSoundTimer -= Mireo_Timers::GetGameFrameTime();
        if ( m_fSoundTimer <= 0.0f )
        {
            Tovak_Sound::ReportAudibleSound( { INTERVAL, LOUDNESS, m_uGuid, GetPosition(), SOUND_ID } );
            m_fSoundTimer += INTERVAL;
        }
    }
    Tovak_ServerEntity_Vehicle::Process();
}

// ---- Artillery ----

Tovak_ServerEntity_Artillery::Tovak_ServerEntity_Artillery( uint32_t uGuid )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_SimpleVehicle( TOVAK_VEHICLE_CLASS_TOWED_GUN )
{
}

// The dead gunner of an anti-aircraft gun makes room for another.
void Tovak_ServerEntity_Artillery::Process()
{
    constexpr float FADE_SECONDS = 15.0f;

    Tovak_ServerEntity_Vehicle::Process();
    Tovak_ServerEntity_Human* const pxGunner = Tovak_ServerEntity_Human::FindByGuid( m_auSeats[TOVAK_DRIVERS_SEAT] );
    if ( m_eVehicleType != TOVAK_VEHICLE_AAGUN || !pxGunner || !pxGunner->IsDestroyed() )
        return;

    if ( pxGunner->IsInactive() )
        m_pxDirectorVehicle->SetSeatOccupant( TOVAK_DRIVERS_SEAT, MIREO_GUID_UNREGISTERED );
    else
        pxGunner->StartFadeOut( FADE_SECONDS );
}
