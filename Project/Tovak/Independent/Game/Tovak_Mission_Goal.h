#pragma once

// What the list of objectives, the briefing and the HUD know of a game event of the level. The server's game events derive from
// it: for as long as one lives it is among the level's goals, and when it goes, its objectives go with it.

#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"

#include <span>

// They stand in records.
enum Tovak_Goal_Kind : int32_t
{
    TOVAK_GOAL_NONE,
    TOVAK_GOAL_MISSION_COMPLETED,
    TOVAK_GOAL_MISSION_FAILED,
    TOVAK_GOAL_OBJECTIVE,
    TOVAK_GOAL_OTHER_OBJECTIVE, // secondary: neither the action prompts nor an automatic end count it
    TOVAK_GOAL_HUD_ICON,
    TOVAK_GOAL_OBJECTIVE_GROUP // only reserves texts
};

class Tovak_Mission_Goal
{
public:
    Tovak_Mission_Goal( Tovak_Goal_Kind eKind, int iOrder );
    virtual ~Tovak_Mission_Goal();
    Tovak_Mission_Goal( const Tovak_Mission_Goal& ) = delete;
    Tovak_Mission_Goal& operator=( const Tovak_Mission_Goal& ) = delete;

    static std::span<Tovak_Mission_Goal* const> GetAll(); // oldest first

    bool IsSingleObjective() const { return m_eKind == TOVAK_GOAL_OBJECTIVE || m_eKind == TOVAK_GOAL_OTHER_OBJECTIVE; }
    bool IsOpen() const { return !m_bCompleted && !m_bFailed; }
    bool IsSameObjective( const Tovak_Mission_Goal& xOther ) const // it may have several places, one of them shown
    {
        return IsSingleObjective() && xOther.IsSingleObjective() && m_iOrder == xOther.m_iOrder;
    }
    virtual bool IsVisible() const { return true; }
    bool IsMarkerShown() const { return m_bMarkerShown && IsOpen() && IsVisible(); }
    virtual uint32_t GetGoalGuid() const { return MIREO_GUID_UNREGISTERED; }
    virtual Mireo_Vector_3 GetGoalPosition() const { return {}; }

    Tovak_Goal_Kind m_eKind;
    int32_t m_iOrder; // its place in the list; of a group, how many objectives it stands for
    bool m_bCompleted = false;
    bool m_bFailed = false;
    bool m_bMarkerShown = true; // the compass points at it while it is open
};
