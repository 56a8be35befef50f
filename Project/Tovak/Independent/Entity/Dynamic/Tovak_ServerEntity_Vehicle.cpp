/*
 * Keeps a vehicle's seats and door bits for its director, and lists the vehicle by guid for as
 * long as it exists. Seating takes two independent calls: SetSeatOccupant changes the table that
 * the lookups read, while SetPassenger only tells the clients. Door changes send nothing
 * themselves.
 */
#include "Entity/Dynamic/Tovak_ServerEntity_Vehicle.h"

#include "Director/Tovak_Director_Vehicle.h"
#include "Entity/Tovak_Message_Vehicle.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"

Tovak_ServerEntity_Vehicle::Tovak_ServerEntity_Vehicle()
    : m_pxDirectorVehicle( std::make_unique<Tovak_Director_Vehicle>( m_uGuid ) )
{
    // The array has no initialiser of its own, so without this the seats would hold garbage
    // instead of reading as empty.
    m_auSeats.fill( MIREO_GUID_UNREGISTERED );
    s_xVehicleList.Add( this );
}

Tovak_ServerEntity_Vehicle::~Tovak_ServerEntity_Vehicle()
{
    s_xVehicleList.Remove( this );
}

void Tovak_ServerEntity_Vehicle::SetBurning()
{
    MIREO_PENDING( "set the vehicle burning" );
}

// ---- Seats ----

void Tovak_ServerEntity_Vehicle::SetSeatOccupant( uint32_t uGuid, int iSeat )
{
    // The unregistered guid is accepted here, since that is how a seat is emptied.
    if ( MIREO_VERIFY( Tovak_IsSeat( iSeat ), "Seat number failed sanity check." ) )
        m_auSeats[iSeat] = uGuid;
}

void Tovak_ServerEntity_Vehicle::SetPassenger( uint32_t uGuid, int iSeat, int eAnim )
{
    if ( !MIREO_VERIFY( Tovak_IsSeat( iSeat ), "Bad seat number" ) ||
         !MIREO_VERIFY( uGuid != MIREO_GUID_UNREGISTERED, "Unregistered passenger guid" ) ||
         !MIREO_VERIFY( eAnim != TOVAK_ANIM_NULL, "Null vehicle enter/exit anim" ) )
        return;

    // The flags go along as they are now, so a door bit must be set before this call to travel
    // with it.
    const Tovak_Message_VehiclePassenger xPassenger = { m_xVehicleStateFlags, uGuid, iSeat, static_cast<uint16_t>( eAnim ) };
    SendMessage( Mireo_Network::CreateMessage( TOVAK_MSG_VEHICLE_PASSENGER, xPassenger ), MIREO_DEST_CLIENT_ENTITY );
}

void Tovak_ServerEntity_Vehicle::SetDoorOpen( int eDoorAnim, bool bOpen )
{
    Tovak_Message_Vehicle::SetDoorAnimBit( m_xVehicleStateFlags, eDoorAnim, bOpen );
}

uint32_t Tovak_ServerEntity_Vehicle::GetSeatOccupant( int iSeat ) const
{
    return MIREO_VERIFY( Tovak_IsSeat( iSeat ), "Bad seat number" ) ? m_auSeats[iSeat] : MIREO_GUID_UNREGISTERED;
}

int Tovak_ServerEntity_Vehicle::FindSeatOfGuid( uint32_t uGuid ) const
{
    const auto puFound = std::ranges::find( m_auSeats, uGuid );
    // An empty seat holds the unregistered guid, so searching for that would otherwise return the
    // first empty seat.
    return uGuid != MIREO_GUID_UNREGISTERED && puFound != m_auSeats.end() ? static_cast<int>( puFound - m_auSeats.begin() )
                                                                          : NO_SEAT;
}

Tovak_Director* Tovak_ServerEntity_Vehicle::GetDirector() const
{
    return m_pxDirectorVehicle.get();
}
