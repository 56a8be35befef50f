#pragma once

// A soldier who knows of nothing: he walks his patrol points, or else keeps his post, which is where he stood when he last had
// nothing to do. After an alarm he goes back to it.

#include "Ai/Tovak_AI_Clock.h"
#include "Ai/Tovak_AI_MovementRequest.h"
#include "Ai/Tovak_AI_Part.h"

class Tovak_AI_Idle : public Tovak_AI_Part
{
public:
    using Tovak_AI_Part::Tovak_AI_Part;

    void Fields( Mireo_RecordCursor& xRecord );

    void Enter();
    void Update();

    void NotePost();   // where he first finds himself
    void ForgetPost(); // the next place is his new one

    // Sets off for the next patrol point; false when he has none.
    bool WalkPatrol( Tovak_AI_MoveCallback eOnTheWay );
    void OnPatrolPointReached();

private:
    enum class Errand : int32_t
    {
        NONE,
        RETURN_DUE,
        RETURNING,
        PATROLLING
    };

    void KeepPost();

    Mireo_Vector_3 m_xPost = {};
    Mireo_Vector_3 m_xPostFacing = {}; // zero: he has no post yet
    Errand m_eErrand = Errand::NONE;
    Tovak_AI_Timer m_xNextLook;
    bool m_bLookingAside = true;
};
