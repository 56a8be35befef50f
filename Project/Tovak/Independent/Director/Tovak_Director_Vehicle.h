#pragma once

// Belongs to a vehicle: it leads its crew to their seats, keeps them there, and lets them out. The argument of RequestAttach is
// the seat that is wanted.

#include "Director/Tovak_Director.h"

struct Tovak_ImpactData;

// Stored in records.
enum Tovak_Seat_Status : int32_t
{
    TOVAK_SEAT_EMPTY,
    TOVAK_SEAT_APPROACHING,
    TOVAK_SEAT_GETTING_IN,
    TOVAK_SEAT_SEATED,
    TOVAK_SEAT_GETTING_OUT,
    TOVAK_SEAT_STEPPING_CLEAR,
    TOVAK_SEAT_DEAD,
};

class Tovak_Director_Vehicle final : public Tovak_Director
{
public:
    static constexpr int ANY_SEAT = -1;

    explicit Tovak_Director_Vehicle( uint32_t uVehicleGuid ) : Tovak_Director( uVehicleGuid ) {}

    void GetPuppetInstructions( Tovak_ServerEntity_Human& xHuman, PuppetStruct& xInstructions ) override;
    void OnPuppetInstructionsDone( uint32_t uGuid ) override;

    bool RequestAttach( uint32_t uGuid, int iArgument ) override;
    bool RequestDetach( uint32_t uGuid, int iArgument ) override;
    void OnActorHurt( uint32_t uGuid ) override;
    void OnActorKilled( uint32_t uGuid ) override;

    Tovak_Action_Type GetAction( bool /*bAskerIsFree*/ ) const override { return {}; } // none
    bool IsVehicleDirector() const override { return true; }

    static void ResetStatics() {} // at the start of a level; it has none

    void SetVehicleType( int iVehicleType ) { m_iVehicleType = iVehicleType; }
    void SetSeatOccupant( int iSeat, uint32_t uGuid );
    void ApplyDamageToPassengers( const Tovak_ImpactData& xImpact );
    void OnVehicleDisabled(); // the crew gets out in a few seconds

    bool Update() const; // is it ready to drive?
    Tovak_Seat_Status GetSeatStatus( int iSeat ) const;
    int GetNumSeats() const;
    bool IsAnybodyGettingOut() const;

private:
    int m_iVehicleType = 0;
};
