#pragma once

// A soldier who carries out a goal of the level, and reports to it: when he has arrived, or when he is done. A goal that is done,
// or that he can't reach, is cleared whole, so that it can be given again. Where he ends is his new post.

#include "Ai/Tovak_AI_Clock.h"
#include "Ai/Tovak_AI_MovementRequest.h"
#include "Ai/Tovak_AI_Part.h"

struct GenericGoalData;

class Tovak_AI_Goal : public Tovak_AI_Part
{
public:
    using Tovak_AI_Part::Tovak_AI_Part;

    void Enter();
    void BreakIn(); // while he moves too
    void Update();

private:
    enum class Step
    {
        SET_OFF,
        UNDER_WAY,
        ATTACHED,
        STAYING
    };

    void UpdateGoTo();
    bool UpdateUse(); // false when the target has no director
    void UpdateFollow();
    void BeginStay();
    void Guard();

    void Move( const Mireo_Vector_3& xTo, Tovak_AI_MoveCallback eOnTheWay );
    Tovak_AI_MoveCallback GetWayCallback() const;
    void Report();
    void Finish( bool bDone );
    GenericGoalData& GetGoal() const;

    Step m_eStep = Step::SET_OFF;
    int m_iFailures = 0;
    bool m_bReported = false; // to the present goal, which he may take up several times
    Tovak_AI_Timer m_xStay;
};
