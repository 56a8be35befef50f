#pragma once

// The server half of everything that has seats.

#include "Animation/Tovak_Vehicle_Type.h"
#include "Entity/Dynamic/Tovak_ServerEntity_Actor.h"

class Tovak_ServerEntity_Vehicle : public Tovak_ServerEntity_Actor
{
public:
    static constexpr int NUM_SEATS = 8;

    ~Tovak_ServerEntity_Vehicle() override = 0;

    static inline Mireo_HashedList<Tovak_ServerEntity_Vehicle> s_xVehicleList;
    static Tovak_ServerEntity_Vehicle* FindByGuid( uint32_t uGuid ) { return s_xVehicleList.FindObject( uGuid ); }

    void SetBurning();

    bool IsVehicle() const override { return true; }
    Tovak_Vehicle_Type GetVehicleType() const;
    uint32_t GetSeatOccupant( int iSeat ) const; // MIREO_GUID_UNREGISTERED for an empty seat
};
