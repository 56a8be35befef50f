#pragma once

// A soldier who has heard a step or a stone, or glimpsed something: he stops and turns to it, walks a little way towards it,
// looks about, and goes back to what he was doing. If it happens again meanwhile, he raises the alarm.

#include "Ai/Tovak_AI_Clock.h"
#include "Ai/Tovak_AI_Part.h"

class Tovak_AI_Suspicious : public Tovak_AI_Part
{
public:
    using Tovak_AI_Part::Tovak_AI_Part;

    void Fields( Mireo_RecordCursor& xRecord );

    void Enter();
    void Update();
    void OnStimulus( const Tovak_AI_MemoryRecord& xStimulus ); // in any calm state

private:
    // The soldier's m_eAIAliveSuspiciousState.
    enum Step : int32_t
    {
        STEP_WONDER,
        STEP_APPROACH,
        STEP_LOOK_ABOUT
    };

    void StartWondering();
    void Approach();

    Mireo_Vector_3 m_xPlace = {};
    Tovak_AI_Timer m_xStep;
    Tovak_AI_Timer m_xPatience;
    Tovak_AI_Stopwatch m_xSinceFirstStimulus;
};
