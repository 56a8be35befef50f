#pragma once

// The server half of everything that has seats.

#include "Animation/Tovak_Vehicle_Type.h"
#include "Entity/Dynamic/Tovak_ServerEntity_Actor.h"
#include "Entity/Dynamic/Tovak_VehicleState.h"

#include <memory>

class Tovak_Director_Vehicle;

class Tovak_ServerEntity_Vehicle : public Tovak_ServerEntity_Actor
{
public:
    static constexpr int NUM_SEATS = TOVAK_MAX_SEATS;
    static constexpr int NO_SEAT = -1;

    ~Tovak_ServerEntity_Vehicle() override = 0;

    static inline Mireo_HashedList<Tovak_ServerEntity_Vehicle> s_xVehicleList;
    static Tovak_ServerEntity_Vehicle* FindByGuid( uint32_t uGuid ) { return s_xVehicleList.FindObject( uGuid ); }

    void SetBurning();

    // For its director.
    void SetSeatOccupant( uint32_t uGuid, int iSeat );
    void SetPassenger( uint32_t uGuid, int iSeat, int eAnim ); // its client half shows him getting in or out
    void SetDoorOpen( int eDoorAnim, bool bOpen );
    virtual bool IsMainGunCentred() const { return true; } // else a tank's hatch is blocked

    bool IsVehicle() const override { return true; }
    Tovak_Vehicle_Type GetVehicleType() const { return m_eVehicleType; }
    uint32_t GetSeatOccupant( int iSeat ) const; // MIREO_GUID_UNREGISTERED for an empty seat
    int FindSeatOfGuid( uint32_t uGuid ) const;
    Tovak_Director* GetDirector() const override;
    Tovak_Director* GetSecondaryDirector() const override { return GetDirector(); }

protected:
    Tovak_ServerEntity_Vehicle();

    Tovak_Vehicle_Type m_eVehicleType = TOVAK_VEHICLE_NULL;
    std::array<uint32_t, NUM_SEATS> m_auSeats;
    uint32_t m_xVehicleStateFlags = 0; // Tovak_VehicleStateFlag
    const std::unique_ptr<Tovak_Director_Vehicle> m_pxDirectorVehicle;
};
