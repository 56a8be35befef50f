/*
 * Keeps the list of living goals, which the constructor adds to and the destructor takes from.
 */
#include "Game/Tovak_Mission_Goal.h"

#include "Game/Tovak_Mission_Data.h"

#include <vector>

namespace
{
std::vector<Tovak_Mission_Goal*> s_apxLevelGoals;
}

Tovak_Mission_Goal::Tovak_Mission_Goal( Tovak_Goal_Kind eKind, int iOrder ) : m_eKind( eKind ), m_iOrder( iOrder )
{
    s_apxLevelGoals.push_back( this );
}

Tovak_Mission_Goal::~Tovak_Mission_Goal()
{
    std::erase( s_apxLevelGoals, this );
    // The objectives point at the goal too, and would otherwise outlive it.
    Tovak_Mission_Data::RemoveObjectivesOf( *this );
}

std::span<Tovak_Mission_Goal* const> Tovak_Mission_Goal::GetAll()
{
    return s_apxLevelGoals;
}
