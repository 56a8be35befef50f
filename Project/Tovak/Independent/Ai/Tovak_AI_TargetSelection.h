#pragma once

// Picks from a soldier's memory the enemy whom he fights, and makes him the target record of his AI system, which calls Update.

#include "Ai/Tovak_AI_Clock.h"
#include "Ai/Tovak_AI_Memory.h"

class Tovak_AI_TargetSelection
{
public:
    explicit Tovak_AI_TargetSelection( uint32_t uOwnerGuid ) : m_uOwnerGuid( uOwnerGuid ) {}

    void Update();

    // What every soldier goes by: who hit him, then players, the near before the far, and tanks only with a launcher.
    Tovak_AI_TargetParams GetSoldierParams() const;

private:
    uint32_t m_uOwnerGuid;
    Tovak_AI_Stopwatch m_xSinceChange;
};
