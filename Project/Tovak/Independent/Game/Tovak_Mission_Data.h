#pragma once

// The current mission's objectives, made from the goals of the loaded level: those of the groups first, then the single ones by
// their order numbers. Goals beyond the last place are left out. Texts are null when their page is missing.

#include "Core/Mireo_Types.h"

class Tovak_Mission_Goal;

struct Tovak_Mission_Objective
{
    const Mireo_UnicodeChar* m_pwszTitle = nullptr;
    const Mireo_UnicodeChar* m_pwszDescription = nullptr;
    Tovak_Mission_Goal* m_pxGoal = nullptr; // never null in the list
};

class Tovak_Mission_Data
{
public:
    static constexpr int MAX_OBJECTIVES = 30;

    static void LoadMissionData( int eMission );
    static void FreeObjectives();
    static void RemoveObjectivesOf( const Tovak_Mission_Goal& xGoal );

    static int GetNumberOfObjectives();
    static const Tovak_Mission_Objective* GetObjective( int iIndex ); // null when there is none

    // Of the single objectives.
    static int FindObjectiveByOrder( int iOrder ); // the index of the first; -1 and a report when there is none
    static int GetNumberOfCompletedObjectives();

    static const Mireo_UnicodeChar* GetMissionDescription();
    static int GetSecondTextId();
};
