#pragma once

// The small motions of soldiers who stand about. They share a few timers, and each is offered only some of their turns, so that
// neighbours seldom move together. Without a client half on this machine nobody fidgets.

#include "Ai/Tovak_AI_Clock.h"
#include "Ai/Tovak_AI_Part.h"
#include "Animation/Tovak_AnimStates.h"

class Tovak_AI_FidgetSystem : public Tovak_AI_Part
{
public:
    static void Update(); // every frame, on the server

    using Tovak_AI_Part::Tovak_AI_Part;

    void UpdateSoldier();

    // Asks for an animation, and withdraws it when it has played.
    void Play( int eAnim, float fLongestSeconds );

private:
    bool IsAtLeisure() const;
    int ChooseFidget() const;

    int m_eAnim = TOVAK_ANIM_NULL;
    Tovak_AI_Timer m_xLimit;
};
