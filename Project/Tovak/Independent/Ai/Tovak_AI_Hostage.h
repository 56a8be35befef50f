#pragma once

// One whom a player leads: an enemy held up from behind, or a friend to be escorted. He waits and follows in turn, as he is told.
// The player's first link names him while he is led, and the second as well while he follows. A friend keeps his links while he
// is alerted: he fights beside the player, and then comes along again.

#include "Ai/Tovak_AI_Clock.h"
#include "Ai/Tovak_AI_Part.h"
#include "Core/Mireo_Types.h"

class Tovak_ServerEntity_Human;

class Tovak_AI_Hostage : public Tovak_AI_Part
{
public:
    using Tovak_AI_Part::Tovak_AI_Part;

    void Enter( uint32_t uCaptorGuid );
    void End(); // only the links and the raised hands: the caller chooses his next state

    void WatchCaptor(); // every frame, whatever his state, and even when he is dead
    void Update();

    Mireo_Vector_3 KeepWithinLeash( const Mireo_Vector_3& xPlace ) const; // where he may go while he fights

private:
    bool CanBeTakenBy( const Tovak_ServerEntity_Human& xPlayer ) const;
    bool IsEscort() const;
    bool IsFighting() const; // for a friend who leads him
    void FightOrFollow( const Tovak_ServerEntity_Human& xFriend );
    void Obey( Tovak_ServerEntity_Human& xCaptor );
    void GoFree();

    Tovak_AI_Stopwatch m_xSinceNear;
    bool m_bWatching = false; // m_xSinceNear runs; not yet in a game that was just loaded
};
