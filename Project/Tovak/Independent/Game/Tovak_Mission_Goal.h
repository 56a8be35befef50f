#pragma once

// What the list of objectives knows of a goal of the level. The server's goal entities derive from it: for as long as one lives
// it is among the level's goals, and when it goes, its objectives go with it.

#include <cstdint>
#include <span>

// Other kinds steer soldiers, and are no objectives.
enum Tovak_Goal_Kind : int32_t
{
    TOVAK_GOAL_OBJECTIVE = 3,
    TOVAK_GOAL_OTHER_OBJECTIVE = 4, // the action prompts don't count it
    TOVAK_GOAL_OBJECTIVE_GROUP = 6
};

class Tovak_Mission_Goal
{
public:
    Tovak_Mission_Goal( Tovak_Goal_Kind eKind, int iOrder );
    ~Tovak_Mission_Goal();
    Tovak_Mission_Goal( const Tovak_Mission_Goal& ) = delete;
    Tovak_Mission_Goal& operator=( const Tovak_Mission_Goal& ) = delete;

    static std::span<Tovak_Mission_Goal* const> GetAll(); // oldest first

    bool IsSingleObjective() const { return m_eKind == TOVAK_GOAL_OBJECTIVE || m_eKind == TOVAK_GOAL_OTHER_OBJECTIVE; }

    Tovak_Goal_Kind m_eKind;
    int32_t m_iOrder; // its place in the list; of a group, how many objectives it stands for
    bool m_bCompleted = false;
};
