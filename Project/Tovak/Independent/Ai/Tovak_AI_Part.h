#pragma once

// The base of every part of a soldier's mind: its way to the others, and to him. Not to be used while he is being made or
// destroyed.

#include <cstdint>
#include <span>

class Tovak_AI_Memory;
class Tovak_AI_Mind;
class Tovak_AI_Movement;
class Tovak_AI_System;
class Tovak_ServerEntity_BadGuy;
struct Mireo_Vector_3;
struct Tovak_AI_MemoryRecord;

class Tovak_AI_Part
{
public:
    explicit Tovak_AI_Part( Tovak_AI_System& xSystem ) : m_xSystem( xSystem ) {}
    Tovak_AI_Part( const Tovak_AI_Part& ) = delete;
    Tovak_AI_Part& operator=( const Tovak_AI_Part& ) = delete;

protected:
    ~Tovak_AI_Part() = default;

    Tovak_ServerEntity_BadGuy& GetSoldier() const;
    Tovak_AI_Mind& GetMind() const;
    Tovak_AI_Memory& GetMemory() const;
    Tovak_AI_Movement& GetMovement() const;
    const Tovak_AI_MemoryRecord& GetTarget() const;

    const Mireo_Vector_3& GetPosition() const;
    Mireo_Vector_3 GetForward() const;
    float GetDistanceTo( const Mireo_Vector_3& xPoint ) const;

    // Those to which he would walk no farther, the nearest first. The first of all must be no more than fOffWaypoint away.
    std::span<const int16_t> FindWaypointsInReach( float fRange, std::span<int16_t> asRoom, float fOffWaypoint = 2.0f ) const;

    Tovak_AI_System& m_xSystem;
};
