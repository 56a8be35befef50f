#pragma once

// MIREO_MSG_CLIENTUPDATE of the bullet camera: all from which both halves work out the same flight. Times are real seconds.

#include "Core/Mireo_Maths.h"

#include <algorithm>

class Mireo_NetMsg;

struct Tovak_Message_BulletCam
{
    static constexpr float SLOWEST_BULLET = 60.0f; // metres a second
    static constexpr float LONGEST_FLIGHT = 3.0f;
    static constexpr float AFTERMATH = 1.5f; // it stays to see the victim fall

    static constexpr uint32_t GetNumFields() { return 4; }
    static void RegisterFields( Mireo_NetMsg& xType );

    float GetDistance() const { return ( m_xEnd - m_xOrigin ).Magnitude(); }
    Mireo_Vector_3 GetDirection() const { return ( m_xEnd - m_xOrigin ).Normalised(); }
    float GetSpeed() const { return std::max( SLOWEST_BULLET, GetDistance() / LONGEST_FLIGHT ); }
    float GetFlightTime() const { return GetDistance() / GetSpeed(); }
    float GetDuration() const { return GetFlightTime() + AFTERMATH; }

    void CreatePath() const; // the one tracking path

    Mireo_Vector_3 m_xOrigin = {};
    Mireo_Vector_3 m_xEnd = {};
    int32_t m_iPathType = 0;
    int32_t m_iVictimGuid = 0;
};
static_assert( sizeof( Tovak_Message_BulletCam ) == 32 );
