/*
 * Gives the parts of the mind short ways to reach the soldier, his fellow parts and his place in
 * the world. Everything is looked up through m_xSystem at each call and nothing is kept here, so
 * the answers follow whatever the system holds at that moment.
 */
#include "Ai/Tovak_AI_Part.h"

#include "Ai/Mireo_AI_Navigation_System.h"
#include "Ai/Tovak_AI_Mind.h"

Tovak_ServerEntity_BadGuy& Tovak_AI_Part::GetSoldier() const
{
    return static_cast<Tovak_ServerEntity_BadGuy&>( m_xSystem.GetOwner() );
}

Tovak_AI_Mind& Tovak_AI_Part::GetMind() const
{
    return *m_xSystem.GetMind();
}

Tovak_AI_Memory& Tovak_AI_Part::GetMemory() const
{
    return *m_xSystem.GetMemory();
}

Tovak_AI_Movement& Tovak_AI_Part::GetMovement() const
{
    return GetMind().m_xMovement;
}

const Tovak_AI_MemoryRecord& Tovak_AI_Part::GetTarget() const
{
    return m_xSystem.GetTargetRecord();
}

const Mireo_Vector_3& Tovak_AI_Part::GetPosition() const
{
    return m_xSystem.GetOwner().GetPosition();
}

Mireo_Vector_3 Tovak_AI_Part::GetForward() const
{
    return m_xSystem.GetOwner().GetOrientation().GetColumn( 2 );
}

float Tovak_AI_Part::GetDistanceTo( const Mireo_Vector_3& xPoint ) const
{
    return ( xPoint - GetPosition() ).Magnitude();
}

// The result is the filled front of asRoom, not a copy, so it lasts no longer than the caller's
// array.
std::span<const int16_t> Tovak_AI_Part::FindWaypointsInReach( float fRange, std::span<int16_t> asRoom, float fOffWaypoint ) const
{
    const int iHere = Mireo_AI_Navigation_System::FindNearestWaypoint( GetPosition(), fOffWaypoint );
    return asRoom.first( Mireo_AI_Path_Search::FindInRange( iHere, fRange, asRoom ) );
}
