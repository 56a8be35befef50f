/*
 * Builds the list of objectives from the goals alive at the time and answers questions about it.
 * LoadMissionData empties the list, gathers the goals in order and then hands out texts by walking
 * that order, so the goals must exist before it is called. The list holds plain pointers to goals
 * it doesn't own. A dying goal therefore has its entries removed through RemoveObjectivesOf.
 */
#include "Game/Tovak_Mission_Data.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Game/Tovak_Mission_Goal.h"
#include "Game/Tovak_Mission_System.h"

#include <algorithm>
#include <array>

namespace
{
constexpr int OBJECTIVES_MAX = Tovak_Mission_Data::MAX_OBJECTIVES;
constexpr int OBJECTIVES_TITLE_TO_DESCRIPTION = OBJECTIVES_MAX; // a mission's texts: all titles, then all descriptions

struct Objectives_State
{
    std::array<Tovak_Mission_Objective, OBJECTIVES_MAX> m_axObjectives;
    int m_iCount = 0;
    const Mireo_UnicodeChar* m_pwszDescription = nullptr;
    int m_iSecondText = 0;
};

Objectives_State s_xObjectives;

std::span<Tovak_Mission_Objective> Objectives_GetAll()
{
    return std::span( s_xObjectives.m_axObjectives ).first( s_xObjectives.m_iCount );
}

// A count of zero or less adds nothing, and once the list is full the rest is dropped without a
// report.
void Objectives_Add( Tovak_Mission_Goal* pxGoal, int iTimes )
{
    for ( ; iTimes > 0 && s_xObjectives.m_iCount < OBJECTIVES_MAX; --iTimes )
        s_xObjectives.m_axObjectives[s_xObjectives.m_iCount++].m_pxGoal = pxGoal;
}

void Objectives_Gather()
{
    for ( Tovak_Mission_Goal* pxGoal : Tovak_Mission_Goal::GetAll() )
    {
        // A group's m_iOrder is a count, not a place. A group of 30 or more is passed over whole
        // instead of filling the list.
        if ( pxGoal->m_eKind == TOVAK_GOAL_OBJECTIVE_GROUP && pxGoal->m_iOrder < OBJECTIVES_MAX )
            Objectives_Add( pxGoal, pxGoal->m_iOrder );
    }

    const int iFirstSingle = s_xObjectives.m_iCount;
    for ( Tovak_Mission_Goal* pxGoal : Tovak_Mission_Goal::GetAll() )
    {
        if ( pxGoal->IsSingleObjective() )
            Objectives_Add( pxGoal, 1 );
    }
    // Only the singles are sorted, so the groups stay in front, and equal order numbers stay
    // oldest first. A group of 2 and singles of order 3, 1, 1 give places 0 and 1 to the group, 2
    // and 3 to the ones, 4 to the three. Places are handed out before sorting, so in a full list
    // the youngest singles are missing, not those with the highest numbers.
    std::ranges::stable_sort( Objectives_GetAll().subspan( iFirstSingle ), {},
                              []( const Tovak_Mission_Objective& xObjective ) { return xObjective.m_pxGoal->m_iOrder; } );
}

// Single objectives of one order number are ways to the same end, and share their texts.
void Objectives_GiveTexts( const Mireo_LocalisedTextPage* pxMissionText, int iFirstTitle )
{
    // Starts one too low because the first objective always steps it. With a first title of 100, a
    // group of 2 and singles of order 1, 1, 3 get titles 100, 101, 102, 102, 103, and descriptions
    // 130 to 133. Gaps between order numbers use up no texts.
    int iTitle = iFirstTitle - 1;
    const Tovak_Mission_Goal* pxPrevious = nullptr;
    for ( Tovak_Mission_Objective& xObjective : Objectives_GetAll() )
    {
        if ( !pxPrevious || !pxPrevious->IsSingleObjective() || pxPrevious->m_iOrder != xObjective.m_pxGoal->m_iOrder )
            ++iTitle;
        xObjective.m_pwszTitle = Mireo_LocalisedText::GetPageText( pxMissionText, iTitle );
        xObjective.m_pwszDescription =
            Mireo_LocalisedText::GetPageText( pxMissionText, iTitle + OBJECTIVES_TITLE_TO_DESCRIPTION );
        pxPrevious = xObjective.m_pxGoal;
    }
}
}

void Tovak_Mission_Data::LoadMissionData( int eMission )
{
    FreeObjectives();
    Objectives_Gather();
    // Set before the page is looked for, so it holds even when the texts are missing. The
    // objectives can then still be counted and found.
    s_xObjectives.m_iSecondText = Tovak_Mission_System::GetSecondTextId( eMission );

    const Mireo_LocalisedTextPage* pxMissionText = Tovak_Mission_System::FindTextPage();
    if ( !MIREO_VERIFY( pxMissionText, "Mission text not found" ) )
        return;
    Objectives_GiveTexts( pxMissionText, Tovak_Mission_System::GetObjectiveTextBase( eMission ) );
    s_xObjectives.m_pwszDescription =
        Mireo_LocalisedText::GetPageText( pxMissionText, Tovak_Mission_System::GetDescriptionTextId( eMission ) );
}

void Tovak_Mission_Data::FreeObjectives()
{
    s_xObjectives = {};
}

void Tovak_Mission_Data::RemoveObjectivesOf( const Tovak_Mission_Goal& xGoal )
{
    // Compares addresses only, as the goal is already being destroyed when its destructor calls
    // this. The entries that stay keep their order but move up, so an index or pointer obtained
    // earlier may now mean another objective.
    const auto axRemoved = std::ranges::remove( Objectives_GetAll(), &xGoal, &Tovak_Mission_Objective::m_pxGoal );
    s_xObjectives.m_iCount -= static_cast<int>( axRemoved.size() );
}

int Tovak_Mission_Data::GetNumberOfObjectives()
{
    return s_xObjectives.m_iCount;
}

const Tovak_Mission_Objective* Tovak_Mission_Data::GetObjective( int iIndex )
{
    return iIndex >= 0 && iIndex < s_xObjectives.m_iCount ? &s_xObjectives.m_axObjectives[iIndex] : nullptr;
}

int Tovak_Mission_Data::FindObjectiveByOrder( int iOrder )
{
    for ( int iIndex = 0; iIndex < s_xObjectives.m_iCount; ++iIndex )
    {
        const Tovak_Mission_Goal& xGoal = *GetObjective( iIndex )->m_pxGoal;
        // Groups are passed over because their m_iOrder is a count that could equal the number
        // sought.
        if ( xGoal.IsSingleObjective() && xGoal.m_iOrder == iOrder )
            return iIndex;
    }
    MIREO_FAIL( "Objective not found" );
    return -1;
}

int Tovak_Mission_Data::GetNumberOfCompletedObjectives()
{
    // Counts goals, not texts: two completed goals of one order number count as two.
    return static_cast<int>( std::ranges::count_if( Objectives_GetAll(), []( const Tovak_Mission_Objective& xObjective ) {
        return xObjective.m_pxGoal->IsSingleObjective() && xObjective.m_pxGoal->m_bCompleted;
    } ) );
}

const Mireo_UnicodeChar* Tovak_Mission_Data::GetMissionDescription()
{
    return s_xObjectives.m_pwszDescription;
}

int Tovak_Mission_Data::GetSecondTextId()
{
    return s_xObjectives.m_iSecondText;
}
