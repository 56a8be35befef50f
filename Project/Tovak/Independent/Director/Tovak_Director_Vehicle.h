#pragma once

// Belongs to a vehicle: it leads its crew to their seats, keeps them there, and lets them out. The argument of RequestAttach is
// the seat that is wanted; when that is taken he gets the first free one.
//
// The vehicle's own list of seats holds those who are inside, alive or dead, and is kept by the director. Whoever stands in that
// list without his knowing, as a level's crew does, is taken over as seated in the next frame. Nobody gets out before the vehicle
// has stopped, which it must do when Update says so.

#include "Director/Tovak_Director.h"
#include "Entity/Dynamic/Vehicle/Tovak_VehicleState.h"

class Tovak_ServerEntity_Vehicle;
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

    // ---- Life ----

    explicit Tovak_Director_Vehicle( uint32_t uVehicleGuid ) : Tovak_Director( uVehicleGuid ) {}

    static void ResetStatics() {} // at the start of a level; it has none

    void SetVehicleType( int iVehicleType ) { m_iVehicleType = iVehicleType; }

    // ---- Frame ----

    void GetPuppetInstructions( Tovak_ServerEntity_Human& xHuman, PuppetStruct& xInstructions ) override;
    void OnPuppetInstructionsDone( uint32_t uGuid ) override;

    // ---- Events ----

    bool RequestAttach( uint32_t uGuid, int iWantedSeat ) override;
    bool RequestDetach( uint32_t uGuid, int iArgument ) override;
    void OnActorHurt( uint32_t /*uGuid*/ ) override {} // it sees that for itself
    void OnActorKilled( uint32_t /*uGuid*/ ) override {}

    // At once, also in the vehicle's list; he need not exist yet. Whoever sat there is let go where he is.
    void SetSeatOccupant( int iSeat, uint32_t uGuid );
    void ApplyDamageToPassengers( const Tovak_ImpactData& xImpact );
    void OnVehicleDisabled(); // the crew gets out in a few seconds, and nobody gets in again; a tank's stays

    // ---- Questions ----

    bool Update() const; // is it ready to drive?
    Tovak_Seat_Status GetSeatStatus( int iSeat ) const;
    int GetNumSeats() const;
    bool IsAnybodyGettingOut() const; // of a tank

    Tovak_Action_Type GetAction( bool /*bAskerIsFree*/ ) const override { return {}; } // none
    bool IsBusy() const override { return false; }
    bool IsVehicleDirector() const override { return true; }

private:
    using Human = Tovak_ServerEntity_Human;
    using Vehicle = Tovak_ServerEntity_Vehicle;

    struct Seat
    {
        bool IsInside() const { return m_eStatus == TOVAK_SEAT_SEATED || m_eStatus == TOVAK_SEAT_DEAD || m_bWaiting; }
        bool IsClimbing() const { return m_eStatus == TOVAK_SEAT_GETTING_IN || m_eStatus == TOVAK_SEAT_GETTING_OUT; }

        uint32_t m_uGuid = MIREO_GUID_UNREGISTERED;
        Tovak_Seat_Status m_eStatus = TOVAK_SEAT_EMPTY;
        float m_fSeconds = 0.0f;    // in that status
        bool m_bWantsOut = false;   // as soon as he is seated
        bool m_bWaiting = false;    // he is to get out, but still sits
        bool m_bInstructed = false; // he has the instructions of that status
        int m_iDoor = ANY_SEAT;     // the seat by whose door he gets out, if it isn't his own
    };

    void StateFields( Mireo_RecordCursor& xRecord ) override;

    void Process() override;
    void UpdateSeat( Vehicle& xVehicle, int iSeat );
    void DropClimber( Vehicle& xVehicle, int iSeat, Human& xHuman );
    void SitDown( Vehicle& xVehicle, int iSeat, Human& xHuman );
    void UpdateInside( Vehicle& xVehicle, int iSeat, Human& xHuman );
    void UpdateDoors( Vehicle& xVehicle ) const;
    PuppetStruct GetInstructions( const Vehicle& xVehicle, int iSeat, const Human& xHuman ) const;

    void SetStatus( int iSeat, Tovak_Seat_Status eStatus );
    void BeginTransfer( Vehicle& xVehicle, int iSeat, bool bEntering );
    void Unseat( int iSeat );
    void Vacate( int iSeat );

    Vehicle* FindVehicle() const;
    int FindSeat( uint32_t uGuid ) const; // ANY_SEAT for none
    int GetDoor( int iSeat ) const { return m_axSeats[iSeat].m_iDoor == ANY_SEAT ? iSeat : m_axSeats[iSeat].m_iDoor; }
    int GetTransferAnim( int iSeat, bool bEntering ) const;
    bool HasClimbedIn( int iSeat, const Human& xHuman ) const;
    bool IsDoorTaken( int iSeat ) const;
    bool IsCrewReady() const;
    bool IsTank() const;
    bool IsCrewLeaving() const { return m_bDisabled && m_fCrewSeconds <= 0.0f; }

    int32_t m_iVehicleType = 0;
    std::array<Seat, TOVAK_MAX_SEATS> m_axSeats;
    float m_fReadySeconds = 0.0f; // for which the crew has been ready
    bool m_bDisabled = false;
    float m_fCrewSeconds = 0.0f; // then: until the crew leaves
};
