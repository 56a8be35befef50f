#pragma once

// A soldier who carries out a goal of the level, and reports to it: when he has arrived, or when he is done. A goal that is done,
// or that he can't reach, is cleared whole, so that it can be given again. Where he ends is his new post.
//
// A goal for when he is idle leaves him to himself when there is an enemy: he is alerted like anybody else, keeps within a leash
// of the place, and afterwards takes the goal up again. Any other holds him as long as it lasts, and at best he fires on the way
// and from where he stands; but who is sent after an enemy has done his duty once he sees him.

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

    bool GoesOnDespite( const Tovak_AI_MemoryRecord& xStimulus ) const;

    // Where a fight may lead him: to the place, or to what comes nearest to it.
    Mireo_Vector_3 KeepWithinLeash( const Mireo_Vector_3& xPlace ) const;

private:
    enum class Step
    {
        SET_OFF,
        UNDER_WAY,
        ATTACHED,
        STAYING
    };

    void UpdateGoTo( const Mireo_Vector_3& xPlace );
    bool UpdateUse(); // false when the target has no director
    void UpdateFollow();
    void BeginStay();
    void Guard();

    void Move( const Mireo_Vector_3& xTo, Tovak_AI_MoveCallback eOnTheWay );
    Tovak_AI_MoveCallback GetWayCallback() const;
    bool IsHunt() const; // it makes him follow an enemy
    void Report();
    void Finish( bool bDone );
    GenericGoalData& GetGoal() const;

    Step m_eStep = Step::SET_OFF;
    int m_iFailures = 0;
    // Of the present goal, which he may take up several times.
    bool m_bReported = false;
    bool m_bHasArrived = false;
    Mireo_Vector_3 m_xPost = {}; // there; before that, how far he has got
    Tovak_AI_Timer m_xStay;
    Tovak_AI_Timer m_xNextLook;
};
