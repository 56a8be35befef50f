#pragma once

// What the server half of a vehicle tells its client halves.

#include "Core/Mireo_Types.h"

class Mireo_RecordCursor;

struct Tovak_Message_Vehicle
{
    // Each of a vehicle's door states has a bit among its state flags. Any other state is reported.
    static bool GetDoorAnimBit( uint32_t uStateFlags, int eDoorAnim );
    static void SetDoorAnimBit( uint32_t& uStateFlags, int eDoorAnim, bool bSet );
};

// TOVAK_MSG_VEHICLE_PASSENGER: somebody gets in or out.
struct Tovak_Message_VehiclePassenger
{
    void Fields( Mireo_RecordCursor& xRecord );

    uint32_t m_uStateFlags = 0;
    uint32_t m_uPassenger = MIREO_GUID_UNREGISTERED;
    int32_t m_iSeat = 0;
    uint16_t m_usAnim = 0; // the human's
};
