#pragma once

// The client half of everything that has seats.

#include "Entity/Dynamic/Tovak_ClientEntity_Actor.h"

class Tovak_ClientEntity_Vehicle : public Tovak_ClientEntity_Actor
{
public:
    static inline Mireo_HashedList<Tovak_ClientEntity_Vehicle> s_xVehicleList;
    static Tovak_ClientEntity_Vehicle* FindByGuid( uint32_t uGuid ) { return s_xVehicleList.FindObject( uGuid ); }

    bool IsVehicle() const override { return true; }

    // Against the body of whoever sits there; a hit names him.
    bool LineCheckSeat( int iSeat, const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput ) const;
};
