#pragma once

// A director's orders to a body that he leads. The body clears each task as it carries it out, and tells the director when none
// is left: so a director writes the tasks of a step once, and then leaves them alone.

#include "Animation/Tovak_AnimStates.h"
#include "Core/Mireo_Maths.h"

// Stored in saves.
// clang-format off
enum Tovak_PuppetFlag : uint32_t
{
    // Tasks
    TOVAK_PUPPET_USE_POSITION              = 0x1,     // go there; never with ALLOW_POSITION_CONTROL
    TOVAK_PUPPET_USE_ORIENTATION           = 0x2,     // turn so, once he is near; never with ALLOW_ORIENTATION_CONTROL
    TOVAK_PUPPET_WAIT_FOR_ANIM             = 0x4,     // until the client half has played the animation to its end
    TOVAK_PUPPET_WAIT_FOR_ARRIVAL          = 0x8,
    TOVAK_PUPPET_WAIT_FOR_IDLE             = 0x10,    // until the client half has done with its weapon
    TOVAK_PUPPET_EVERY_TASK                = 0x1F,

    TOVAK_PUPPET_RELEASE                   = 0x20,
    TOVAK_PUPPET_ALLOW_POSITION_CONTROL    = 0x40,    // his AI or his player moves him
    TOVAK_PUPPET_ALLOW_ORIENTATION_CONTROL = 0x80,
    TOVAK_PUPPET_LATCHED                   = 0x100,   // sets the human's m_bPuppetFlagLatched
    TOVAK_PUPPET_HIDE_ARMED_ITEM           = 0x200,
    TOVAK_PUPPET_LAYING_WIRE               = 0x400,
    TOVAK_PUPPET_SLOW_APPROACH             = 0x800,   // walks the last steps to the very place
    TOVAK_PUPPET_END_ROUTE                 = 0x1000,  // with WAIT_FOR_ARRIVAL: arriving ends the move of his AI
    TOVAK_PUPPET_EMPTY_HANDS               = 0x2000,  // not for players
    TOVAK_PUPPET_NO_ITEM_OFFERS            = 0x4000,
    TOVAK_PUPPET_SHOWN_TO_CLIENTS          = 0x8000,  // travels as TovakHuman_PuppetBit15
    TOVAK_PUPPET_SNAP_BODY                 = 0x10000, // the dead and wounded are put in place at once

    TOVAK_PUPPET_FREE = TOVAK_PUPPET_ALLOW_POSITION_CONTROL | TOVAK_PUPPET_ALLOW_ORIENTATION_CONTROL
};
// clang-format on

// As it is made, it is that of a body which nobody leads.
struct PuppetStruct
{
    bool HasFlag( uint32_t uAnyOf ) const { return m_uFlags & uAnyOf; }
    void ClearFlags( uint32_t uFlags ) { m_uFlags &= ~uFlags; }
    bool IsComplete() const { return !HasFlag( TOVAK_PUPPET_EVERY_TASK ); }

    Mireo_Vector_3 m_xPosition = {};
    Mireo_Matrix_3x3 m_xOrientation = MIREO_IDENTITY_3X3; // only the heading counts
    int m_eAnim = TOVAK_ANIM_NULL;
    uint32_t m_uFlags = TOVAK_PUPPET_FREE;
};
