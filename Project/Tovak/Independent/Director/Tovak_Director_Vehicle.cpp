#include "Director/Tovak_Director_Vehicle.h"

#include "Core/Mireo_Assert.h"

void Tovak_Director_Vehicle::GetPuppetInstructions( Tovak_ServerEntity_Human&, PuppetStruct& )
{
    MIREO_PENDING( "give the instructions for riding in a vehicle" );
}

void Tovak_Director_Vehicle::OnPuppetInstructionsDone( uint32_t )
{
    MIREO_PENDING( "go on to the next step of riding in a vehicle" );
}

bool Tovak_Director_Vehicle::RequestAttach( uint32_t, int )
{
    return MIREO_PENDING( "begin riding in a vehicle" );
}

bool Tovak_Director_Vehicle::RequestDetach( uint32_t, int )
{
    return MIREO_PENDING( "end riding in a vehicle" );
}

void Tovak_Director_Vehicle::OnActorHurt( uint32_t )
{
    MIREO_PENDING( "answer a hit during riding in a vehicle" );
}

void Tovak_Director_Vehicle::OnActorKilled( uint32_t )
{
    MIREO_PENDING( "break off riding in a vehicle" );
}

void Tovak_Director_Vehicle::SetSeatOccupant( int, uint32_t )
{
    MIREO_PENDING( "seat a human" );
}

void Tovak_Director_Vehicle::ApplyDamageToPassengers( const Tovak_ImpactData& )
{
    MIREO_PENDING( "hurt the passengers" );
}

void Tovak_Director_Vehicle::OnVehicleDisabled()
{
    MIREO_PENDING( "start the crew timer" );
}

bool Tovak_Director_Vehicle::Update() const
{
    return MIREO_PENDING( "tell whether the crew is ready" );
}

Tovak_Seat_Status Tovak_Director_Vehicle::GetSeatStatus( int ) const
{
    return MIREO_PENDING( "tell the state of a seat" );
}

int Tovak_Director_Vehicle::GetNumSeats() const
{
    return MIREO_PENDING( "count the seats" );
}

bool Tovak_Director_Vehicle::IsAnybodyGettingOut() const
{
    return MIREO_PENDING( "tell whether somebody gets out" );
}
